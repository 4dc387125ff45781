using System.Numerics;

namespace Orrin.Client.Presentation;

/// <summary>Packs density and range for <see cref="GlobalFog"/> and <see cref="GlobalFogInMat"/>.</summary>
internal static class FogRange
{
    // These turn powers of e into powers of 2, which the shaders compute.
    private const float SquaredExpFactor = 1.2011224f;
    private const float ExpFactor = 1.442695f;

    /// <summary>
    /// X and Y are the densities for squared and plain exponential fog, Z and W map the start to 1 and the end to 0. Z and W are 0 if
    /// start and end are equal, or if the fog isn't linear.
    /// </summary>
    public static Vector4 Of(float density, float start, float end, bool isLinear = true)
    {
        float range = isLinear && MathF.Abs(end - start) > 0.0001f ? 1 / (end - start) : 0;
        return new(density * SquaredExpFactor, density * ExpFactor, -range, end * range);
    }
}
