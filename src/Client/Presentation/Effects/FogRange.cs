using System.Numerics;

namespace Orrin.Client.Presentation;

/// <summary>How shaders of fog take its density and its range.</summary>
internal static class FogRange
{
    private const float ForSquared = 1.2011224f;
    private const float ForPlain = 1.442695f;

    /// <summary>
    /// Density for both exponential kinds, then what makes 1 of the start and 0 of the end. Equal start and end give no range.
    /// </summary>
    public static Vector4 Of(float density, float start, float end, bool isLinear = true)
    {
        float range = isLinear && MathF.Abs(end - start) > 0.0001f ? 1 / (end - start) : 0;
        return new(density * ForSquared, density * ForPlain, -range, end * range);
    }
}
