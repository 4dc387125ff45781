using System.Linq;
using System.Numerics;
using Orrin.Engine;

namespace Orrin.Packer.Modelling;

/// <summary>A point of a surface under the brush.</summary>
/// <param name="U">Around the patch, 0 to 1.</param>
/// <param name="V">Along it, 0 to 1.</param>
/// <param name="Light">What reaches it from all sides: 0 in a fold, 1 in the open.</param>
public readonly record struct Spot(float U, float V, Vector3 Place, Vector3 Normal, float Light);

/// <summary>Colours a surface. Light and shade come on top by themselves.</summary>
public delegate Color Paint(Spot spot);

/// <summary>
/// A piece of a model's surface: a function from the square (u, v) into space, cut into cells. All of a model's surfaces are made of these.
/// </summary>
public sealed class Patch(Func<float, float, Vector3> shape, int columns, int rows)
{
    public Func<float, float, Vector3> Shape => shape;

    /// <summary>Where the columns begin and end. Even by default; closer ones give more detail.</summary>
    public float[] ColumnStops { get; init; } = Even(columns);

    public float[] RowStops { get; init; } = Even(rows);

    public required Paint Paint { get; init; }

    public required Skin Skin { get; init; }

    /// <summary>Shows its other side.</summary>
    public bool Turned { get; init; }

    /// <summary>For a surface that doesn't run around anything: where its front looks.</summary>
    public Vector3? Facing { get; init; }

    /// <summary>Share of the texture that it gets, by its size.</summary>
    public float Detail { get; init; } = 1;

    /// <summary>Shades others and itself.</summary>
    public bool Shades { get; init; } = true;

    /// <summary>How much of the baked shade shows: faces look better with less.</summary>
    public float Shade { get; init; } = 1;

    /// <summary>Within this distance of other patches its light follows theirs, so that the two grow together.</summary>
    public float Blend { get; init; }

    /// <summary>It takes light partly like a ball around a point: a small nose then casts no smudge.</summary>
    public (Vector3 Centre, float Share) Rounded { get; init; }

    public static float[] Even(int cells) => [.. Enumerable.Range(0, cells + 1).Select(i => i / (float)cells)];
}
