using System.Numerics;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A circle on the ground: x and z.</summary>
public readonly record struct Cricle2D(Vector2 pos, float radius)
{
    public bool Contains(Vector2 place) => Vector2.Distance(pos, place) < radius;
}

/// <summary>A stage of a dungeon, with its places read.</summary>
public sealed class SecretPassJITData(SecretPassTpl row)
{
    public SecretPassTpl Row => row;

    /// <summary>Where films begin, in turn.</summary>
    public Cricle2D[] cgCricle { get; } = Circles(row.CGRectPos, row.CGRectSize);

    /// <summary>Where whoever plays by himself goes, in turn.</summary>
    public Cricle2D[] arrowCricle { get; } = Circles(row.ArrowGuide, row.ArrowRectSize);

    /// <summary>From here the role goes through the open door.</summary>
    public Cricle2D doorCricle { get; } = Circles(row.DoorRectPos, row.DoorRectSize).FirstOrDefault();

    public Vector3 effectPos { get; } = row.oriEffectPos.Length == 0 ? default : TemplateUtilTools.ParseVector3(row.oriEffectPos);

    private static Cricle2D[] Circles(string places, string sizes) => places.Length == 0 || sizes.Length == 0 ? [] :
        [.. places.Split(';').Zip(sizes.Split(';'), static (place, size) => new Cricle2D(PointOf(place), UtilTools.FloatParse(size)))];

    private static Vector2 PointOf(string text) =>
        text.Split(',') is [var x, var z] ? new(UtilTools.FloatParse(x), UtilTools.FloatParse(z)) : default;
}
