using System.Linq;
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;

namespace Orrin.Packer.Scenery;

/// <summary>A rectangle around a place, seen from above, in units of the thing that it belongs to.</summary>
internal readonly record struct Footprint(float X, float Z, float Width, float Depth)
{
    public bool Contains(Vector2 place) => MathF.Abs(place.X - X) <= Width / 2 && MathF.Abs(place.Y - Z) <= Depth / 2;
}

/// <summary>A part of a thing that one can walk on.</summary>
/// <param name="Height">Above the thing's foot, by x and z.</param>
/// <param name="IsUpper">One can also walk below.</param>
internal sealed record Deck(Footprint Area, Func<float, float, float> Height, bool IsUpper = false);

/// <summary>A kind of thing that stands in scenes.</summary>
/// <param name="Shape">Builds it.</param>
internal sealed record Prop(Action<Solid> Shape)
{
    private readonly Lazy<Solid> _solid = new(() => Make(Shape));
    private readonly Lazy<Mesh> _mesh = new(() => Make(Shape).Build(""));

    /// <summary>How far it is seen.</summary>
    public StaticUnitType Size { get; init; } = StaticUnitType.Medium;

    /// <summary>Where nobody can walk.</summary>
    public Footprint[] Blocks { get; init; } = [];

    public Deck[] Decks { get; init; } = [];

    /// <summary>Only somebody who leaps gets over it.</summary>
    public bool IsLow { get; init; }

    /// <summary>All things of these kinds in a region are shown as one.</summary>
    public bool IsMerged { get; init; }

    /// <summary>What moves about it, such as its smoke: a template of content/Prefabs.</summary>
    public string Effect { get; init; } = "";

    /// <summary>How far plants keep away from its middle; by its blocks and decks unless it says so.</summary>
    public float Room { get; init; }

    public Solid Solid => _solid.Value;

    public float Reach => Math.Max(Room, Blocks.Concat(Decks.Select(deck => deck.Area))
        .Select(area => MathF.Max(MathF.Abs(area.X) + area.Width / 2, MathF.Abs(area.Z) + area.Depth / 2)).DefaultIfEmpty(0.5f).Max());

    /// <summary>With baked shade.</summary>
    public Mesh Mesh => _mesh.Value;

    private static Solid Make(Action<Solid> shape)
    {
        var solid = new Solid();
        shape(solid);
        return solid;
    }
}
