using System.Linq;
using System.Numerics;
using Orrin.Engine;

namespace Orrin.Packer.Modelling;

/// <summary>A point of a surface that is being painted.</summary>
/// <param name="U">Around the patch, or across an open one, 0 to 1.</param>
/// <param name="V">Along it, 0 to 1.</param>
/// <param name="Light">Ambient light: 0 in a fold, 1 in the open.</param>
public readonly record struct Spot(float U, float V, Vector3 Position, Vector3 Normal, float Light);

/// <summary>The colour of a surface at a point, without light and shade.</summary>
public delegate Color Paint(Spot spot);

/// <summary>
/// A parametric surface: a function from u and v, each from 0 to 1, to a position. Characters, their clothes and weapons are made of these.
/// </summary>
public sealed class Patch(Func<float, float, Vector3> shape, int columns, int rows)
{
    public Func<float, float, Vector3> Shape => shape;

    /// <summary>The u of the mesh's columns. Evenly spaced by default; closer ones give more detail.</summary>
    public float[] ColumnStops { get; init; } = Even(columns);

    public float[] RowStops { get; init; } = Even(rows);

    public required Paint Paint { get; init; }

    public required Skin Skin { get; init; }

    /// <summary>Makes the other side visible.</summary>
    public bool Flipped { get; init; }

    /// <summary>The direction that the visible side of an open surface faces. By default, a surface is visible from outside.</summary>
    public Vector3? Facing { get; init; }

    /// <summary>The density of its texture relative to other patches.</summary>
    public float Detail { get; init; } = 1;

    public bool BlocksLight { get; init; } = true;

    /// <summary>The strength of the baked shade. Faces look better with less.</summary>
    public float ShadeStrength { get; init; } = 1;

    /// <summary>Within this distance of other patches it takes over their normals, so that the surfaces seem to grow together.</summary>
    public float BlendDistance { get; init; }

    /// <summary>Blends the normals with those of a sphere. Without it, a small nose looks like a smudge.</summary>
    public (Vector3 Centre, float Weight) Rounded { get; init; }

    public static float[] Even(int cells) => [.. Enumerable.Range(0, cells + 1).Select(i => i / (float)cells)];
}
