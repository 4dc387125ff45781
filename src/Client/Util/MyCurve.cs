using System.Numerics;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Util;

/// <summary>How a floating text of this template moves. The scale and its curve have no effect.</summary>
public sealed class MyCurve : Component
{
    public Vector2 OffSet;
    public float scale = 1;
    public Curve positionCurve = new();
    public Curve scaleCurve = new();

    /// <summary>The duration of the movement in seconds.</summary>
    public float time = 1;
}
