using System.Linq;
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;

namespace Orrin.Packer.Scenery;

/// <summary>A rectangle on the ground, in the coordinates of the prop that it belongs to.</summary>
internal readonly record struct Footprint(float X, float Z, float Width, float Depth)
{
    public bool Contains(Vector2 point) => MathF.Abs(point.X - X) <= Width / 2 && MathF.Abs(point.Y - Z) <= Depth / 2;
}

/// <summary>A part of a prop that can be walked on.</summary>
/// <param name="Height">The height above the prop's origin, by x and z.</param>
/// <param name="IsUpper">Whether units can also walk below it.</param>
internal sealed record Deck(Footprint Area, Func<float, float, float> Height, bool IsUpper = false);

/// <summary>A kind of object with which scenes are furnished.</summary>
internal sealed record Prop
{
    private readonly Lazy<Solid> _solid;
    private readonly Lazy<Mesh> _mesh;

    /// <param name="shape">Builds its geometry.</param>
    public Prop(Action<Solid> shape) => (_solid, _mesh) = (new(() => Make(shape)), new(() => Make(shape).Build("")));

    /// <summary>The size class, which decides from how far it is seen.</summary>
    public StaticUnitType Size { get; init; } = StaticUnitType.Medium;

    /// <summary>The areas where nobody can walk.</summary>
    public Footprint[] Blocks { get; init; } = [];

    public Deck[] Decks { get; init; } = [];

    /// <summary>Its blocks can be jumped over.</summary>
    public bool IsLow { get; init; }

    /// <summary>Whether all props of this kind in a region are merged into a few meshes.</summary>
    public bool IsMerged { get; init; }

    /// <summary>The template of an effect that belongs to it, such as fire.</summary>
    public string Effect { get; init; } = "";

    /// <summary>The radius around its centre that woods and groups leave free, if its blocks and decks don't reach further.</summary>
    public float Clearance { get; init; }

    public Solid Solid => _solid.Value;

    public float ClearRadius => Math.Max(Clearance, Blocks.Concat(Decks.Select(deck => deck.Area))
        .Select(area => MathF.Max(MathF.Abs(area.X) + area.Width / 2, MathF.Abs(area.Z) + area.Depth / 2)).DefaultIfEmpty(0.5f).Max());

    /// <summary>The mesh with baked shade.</summary>
    public Mesh Mesh => _mesh.Value;

    private static Solid Make(Action<Solid> shape)
    {
        var solid = new Solid();
        shape(solid);
        return solid;
    }
}
