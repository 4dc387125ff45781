using System.Numerics;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A stage of a dungeon, with its positions parsed.</summary>
public sealed class SecretPassJITData(SecretPassTpl row)
{
    public SecretPassTpl Row => row;

    /// <summary>Where the fight pauses for cutscenes, in order.</summary>
    public Cricle2D[] cgCricle { get; } = Circles(row.CGRectPos, row.CGRectSize);

    /// <summary>The waypoints of auto combat, in order.</summary>
    public Cricle2D[] arrowCricle { get; } = Circles(row.ArrowGuide, row.ArrowRectSize);

    /// <summary>From here the role goes through the open door.</summary>
    public Cricle2D doorCricle { get; } = Circles(row.DoorRectPos, row.DoorRectSize).FirstOrDefault();

    public Vector3 effectPos { get; } = row.oriEffectPos.Length == 0 ? default : TemplateUtilTools.ParseVector3(row.oriEffectPos);

    private static Cricle2D[] Circles(string positions, string sizes) => positions.Length == 0 || sizes.Length == 0 ? [] :
        [.. positions.Split(';').Zip(sizes.Split(';'),
            static (position, size) => new Cricle2D(ParsePoint(position), UtilTools.FloatParse(size)))];

    private static Vector2 ParsePoint(string text) =>
        text.Split(',') is [var x, var z] ? new(UtilTools.FloatParse(x), UtilTools.FloatParse(z)) : default;
}
