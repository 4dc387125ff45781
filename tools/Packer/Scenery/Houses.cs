using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>Everything with a roof.</summary>
internal static class Houses
{
    private static readonly Color s_stone = Rgb(0xC2B9A8);
    private static readonly Color s_lacquer = Rgb(0x9A3B2B);
    private static readonly Color s_oak = Rgb(0x9B6E4A);
    private static readonly Color s_plaster = Rgb(0xF2E8D4);

    public static readonly Dictionary<string, Prop> All = new()
    {
        ["Cottage"] = House(new(7, 5, 2.7f) { Thatched = true, Frame = s_oak }),
        ["House"] = House(new(9, 6.4f, 3.1f) { Frame = s_oak }),
        ["Inn"] = House(new(11, 7.5f, 3.2f) { Storeys = 2, Frame = s_lacquer }),
        ["Pavilion"] = new(solid => Pavilion(solid, 4.4f)) { Size = StaticUnitType.Large, Decks = [Platform(5.2f, 5.2f, 0.45f)], Blocks = Corners(1.9f, 1.9f, 0.5f) },
    };

    /// <param name="Width">Of the walls.</param>
    /// <param name="Height">Of a storey.</param>
    private sealed record Plan(float Width, float Depth, float Height)
    {
        public int Storeys { get; init; } = 1;

        public bool Thatched { get; init; }

        public required Color Frame { get; init; }

        public Color Tiles { get; init; } = Rgb(0x5E7480);

        public float Plinth { get; init; } = 0.45f;
    }

    private static Prop House(Plan plan) => new(solid => Build(solid, plan))
    {
        Size = StaticUnitType.Large,
        Blocks = [new(0, 0, plan.Width + 0.9f, plan.Depth + 0.9f)],
        Room = plan.Width * 0.75f,
    };

    private static Deck Platform(float width, float depth, float height) => new(new(0, 0, width, depth), (_, _) => height);

    private static Footprint[] Corners(float x, float z, float size) => [new(-x, -z, size, size), new(x, -z, size, size), new(-x, z, size, size), new(x, z, size, size)];

    private static void Build(Solid solid, Plan plan)
    {
        // The foundation reaches below the ground for houses on slopes.
        solid.At(0, -2, 0, () => solid.Box(plan.Width + 1, plan.Plinth + 2, plan.Depth + 1, Strip.Masonry, s_stone));
        solid.At(0, 0, -plan.Depth / 2 - 0.8f, () => solid.Box(1.9f, plan.Plinth * 0.5f, 0.8f, Strip.Plain, s_stone));
        float y = plan.Plinth, shrink = 0;
        for (int storey = 0; storey < plan.Storeys; storey++)
        {
            var (width, depth) = (plan.Width - shrink, plan.Depth - shrink);
            bool isTop = storey == plan.Storeys - 1;
            solid.At(0, y, 0, () => Storey(solid, plan, width, depth, hasDoor: storey == 0));
            y += plan.Height;
            var roof = new Roof(width + 2.4f, depth + 2.4f, isTop ? depth * 0.36f + 0.6f : 1.1f, isTop ? width - depth * 0.35f : width - 0.4f)
            {
                Color = plan.Thatched ? Rgb(0xC9A869) : plan.Tiles,
                Cover = plan.Thatched ? Strip.Thatch : Strip.Roof,
                Lift = plan.Thatched ? 0.15f : 0.7f,
            };
            solid.At(0, y - 0.25f, 0, () => roof.Build(solid));
            (y, shrink) = (y + 0.55f, shrink + 1.8f);
        }
    }

    private static void Storey(Solid solid, Plan plan, float width, float depth, bool hasDoor)
    {
        float height = plan.Height;
        for (int side = 0; side < 4; side++)
        {
            var (length, away) = side % 2 == 0 ? (width, depth / 2) : (depth, width / 2);
            bool isFront = side == 0;
            // Turning by 90 degrees brings the front to the next side.
            solid.At(Vector3.Zero, side * -90, () => Wall(solid, plan, length, away, height, hasDoor && isFront, hasWindows: side != 2 || plan.Storeys > 1));
        }
    }

    /// <summary>A wall that looks to −z: posts, beams, and between them plaster, windows or the door.</summary>
    private static void Wall(Solid solid, Plan plan, float length, float away, float height, bool hasDoor, bool hasWindows)
    {
        int bays = Math.Max(3, (int)MathF.Round(length / 2.1f) | 1);
        float bay = length / bays;
        for (int i = 0; i < bays; i++)
        {
            float left = -length / 2 + i * bay;
            bool isDoor = hasDoor && i == bays / 2;
            if (isDoor)
                Door(solid, left, bay, height, away);
            else if (hasWindows && (hasDoor || i % 2 == 1))
                Window(solid, left, bay, height, away);
            else
                Panel(solid, left, bay, 0, height, away, Strip.Plaster, s_plaster);
        }
        for (int i = 0; i <= bays; i++)
            solid.At(-length / 2 + i * bay, 0, -away, () => solid.Post(i == 0 || i == bays ? 0.16f : 0.12f, height, Strip.Planks, plan.Frame, 6));
        solid.At(0, height - 0.62f, -away, () => solid.Box(length, 0.14f, 0.2f, Strip.Planks, plan.Frame.Bright(0.9f), hasBottom: true));
        if (!plan.Thatched)
            Panel(solid, -length / 2, length, height - 0.48f, height, away + 0.05f, Strip.Frieze, Color.White);
    }

    private static void Window(Solid solid, float left, float width, float height, float away)
    {
        Panel(solid, left, width, 0, 0.95f, away, Strip.Planks, Rgb(0xB98A62));
        Panel(solid, left, width, 0.95f, height - 0.55f, away - 0.04f, Strip.Lattice, Color.White, repeats: MathF.Round(width / 0.8f) * 0.8f);
        Panel(solid, left, width, height - 0.55f, height, away, Strip.Plaster, s_plaster);
        solid.At(left + width / 2, 0.9f, -away, () => solid.Box(width, 0.1f, 0.18f, Strip.Planks, Rgb(0x8A5A40)));
    }

    private static void Door(Solid solid, float left, float width, float height, float away)
    {
        Panel(solid, left, width, 0, height - 0.55f, away - 0.12f, Strip.Lattice, Rgb(0xD8B890), repeats: 1.6f);
        Panel(solid, left, width, 0, 0.8f, away - 0.1f, Strip.Planks, Rgb(0x8E5A42));
    }

    private static void Panel(Solid solid, float left, float width, float from, float to, float away, Strip strip, Color color, float? repeats = null) =>
        solid.Sheet((u, v) => new(left + u * width, float.Lerp(from, to, v), -away), Math.Max(1, (int)(width / 1.2f)), to - from > 1.2f ? 3 : 1, strip, color,
            new(repeats ?? width, strip == Strip.Plaster || strip == Strip.Lattice ? strip.Height : MathF.Min(to - from, strip.Height)), smooth: false);

    private static void Pavilion(Solid solid, float size)
    {
        solid.At(0, -2, 0, () => solid.Box(size + 0.9f, 2.45f, size + 0.9f, Strip.Masonry, s_stone));
        solid.At(0, 0, -size / 2 - 0.7f, () => solid.Box(1.8f, 0.22f, 0.7f, Strip.Plain, s_stone));
        float post = size / 2 - 0.3f;
        for (int i = 0; i < 4; i++)
        {
            var place = new Vector3(i % 2 == 0 ? -post : post, 0.45f, i < 2 ? -post : post);
            solid.At(place, 0, () => solid.Post(0.15f, 2.9f, Strip.Plain, s_lacquer));
            solid.At(Vector3.Zero, i * 90, () =>
            {
                solid.At(0, 3, -post, () => solid.Box(size - 0.6f, 0.32f, 0.16f, Strip.Frieze, Color.White, hasBottom: true));
                if (i != 0)
                    solid.At(0, 0.45f, -post, () => Railing(solid, size - 0.6f));
            });
        }
        solid.At(0, 3.3f, 0, () => new Roof(size + 1.9f, size + 1.9f, 2.2f, 0) { Lift = 0.9f, Color = Rgb(0x4F7A72) }.Build(solid));
    }

    private static void Railing(Solid solid, float length)
    {
        solid.At(0, 0.42f, 0, () => solid.Box(length, 0.1f, 0.34f, Strip.Planks, s_lacquer, hasBottom: true));
        for (float x = -length / 2 + 0.3f; x < length / 2; x += 0.5f)
            solid.At(x, 0, 0, () => solid.Box(0.07f, 0.44f, 0.07f, Strip.Plain, s_lacquer));
    }
}
