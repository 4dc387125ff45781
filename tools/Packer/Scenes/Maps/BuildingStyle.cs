using System.Linq;
using Orrin.Client.Units;
using SkiaSharp;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>The look of a building on a map. Heights are in metres, as drawn on the map.</summary>
/// <param name="Tiles">The colour of the roof, or of the top of things without one.</param>
/// <param name="Roof">The height of the roof; 0 for a flat top.</param>
internal sealed record BuildingStyle(SKColor Wall, SKColor Tiles, float Storey, float Roof, int Storeys = 1)
{
    /// <summary>A model with n storeys is about n + 1 times this high: its foundation and roof count as one more.</summary>
    private const float ModelHeightPerStorey = 4.6f;
    private const int MaxStoreys = 5;

    private static readonly SKColor s_plaster = new(0xF3, 0xE8, 0xCE);
    private static readonly SKColor s_lacquer = new(0xB8, 0x5A, 0x40);
    private static readonly SKColor s_wood = new(0xB0, 0x88, 0x5C);
    private static readonly SKColor s_stone = new(0xCF, 0xC6, 0xB2);

    /// <summary>By the start of the thing's name; the first match applies. No building is drawn for null.</summary>
    private static readonly (string Name, BuildingStyle? Style)[] s_kinds =
    [
        ("TownWall", new(s_stone, new(0xDD, 0xD4, 0xBE), 2.4f, 0)),
        ("YardWall", new(s_plaster, new(0x6C, 0x78, 0x78), 0.8f, 0)),
        ("QuayWall", new(s_stone, s_stone, 0.6f, 0)),
        ("Cottage", new(s_plaster, new(0xC6, 0xA4, 0x68), 2.3f, 1.9f)),
        ("Temple", new(s_lacquer, new(0xD2, 0xA0, 0x4A), 3, 2.6f)),
        ("TeaHouse", new(s_lacquer, new(0x5F, 0x8C, 0x74), 2.6f, 2, 2)),
        ("Inn", new(s_lacquer, new(0x7C, 0x8E, 0x94), 2.9f, 2)),
        ("ShopRed", new(s_lacquer, new(0x7C, 0x8E, 0x94), 2.9f, 2)),
        ("Junk", new(s_wood, new(0xE4, 0xCB, 0x92), 0.9f, 2)),
        ("Boat", new(s_wood, new(0x8C, 0x6A, 0x48), 0.4f, 0)),
        ("Ferry", new(s_wood, new(0x8C, 0x6A, 0x48), 0.4f, 0)),
        ("StallBlue", Awning(new(0x5B, 0x86, 0x9E))),
        ("StallGreen", Awning(new(0x6E, 0x9A, 0x72))),
        ("Stall", Awning(new(0xC4, 0x5A, 0x40))),
        ("Cookshop", Awning(new(0xD2, 0x8A, 0x48))),
        ("Dyer", Awning(new(0xB0, 0x62, 0x72))),
        ("Palisade", new(s_wood, new(0x8C, 0x6A, 0x48), 1.6f, 0)),
        ("FortGate", new(s_wood, new(0x7C, 0x8E, 0x94), 3, 1.8f)),
        ("Watchtower", new(s_wood, new(0x7C, 0x8E, 0x94), 3, 1.8f)),
        ("TentBlue", new(s_plaster, new(0x5B, 0x86, 0x9E), 1.1f, 1.8f)),
        ("Tent", new(s_plaster, new(0xC4, 0x5A, 0x40), 1.1f, 1.8f)),
        ("GorgeGate", new(s_stone, new(0xDD, 0xD4, 0xBE), 3, 0)),
        ("Gallery", new(s_plaster, new(0xD2, 0xA0, 0x4A), 1.6f, 1.4f)),
        ("Cliff", null),
    ];

    public static BuildingStyle? Of(Thing thing)
    {
        if (Array.Find(s_kinds, kind => thing.Name.StartsWith(kind.Name, StringComparison.Ordinal)) is { Name: not null } known)
            return known.Style;
        if (thing.Prop.Size != StaticUnitType.Large || thing.Prop.Blocks.All(static block => block.Width * block.Depth < 4))
            return null;
        int storeys = Math.Clamp((int)MathF.Round(2 * thing.Prop.Mesh.Bounds.Extents.Y / ModelHeightPerStorey) - 1, 1, MaxStoreys);
        return new(s_plaster, new(0x85, 0x95, 0x97), storeys > 2 ? 1.6f : 2.8f, storeys > 2 ? 1.4f : 2, storeys);
    }

    private static BuildingStyle Awning(SKColor cloth) => new(s_wood, cloth, 0.5f, 0);
}
