/*
 * Publishes two distance fogs and a height fog as shader globals, anew in each frame, for
 * materials that apply fog while they are drawn. SetSwitches turns the settings and modes into
 * shader switches, and FogRange packs densities and ranges. Globals are shared, so of two enabled
 * components the one that runs last decides.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>
/// Selects which of a fog's two switches is on; the packed parameters hold the values for both
/// modes.
/// </summary>
public enum MatFogMode
{
    LINEAR = 0,
    EXP = 1,
}

/// <summary>Sets the fog of materials that compute their own. No material of the game does yet.</summary>
public sealed class GlobalFogInMat : Component
{
    public const string DISTANCE_FOG_LINEAR_MACRO = "_DISTANCE_FOG_LINEAR";
    public const string DISTANCE_FOG_EXP_MACRO = "_DISTANCE_FOG_EXP";
    public const string SECOND_DISTANCE_FOG_MACRO = "_SECOND_DISTANCE_FOG";
    public const string HEIGHT_FOG_LINEAR_MACRO = "_HEIGHT_FOG_LINEAR";
    public const string HEIGHT_FOG_EXP_MACRO = "_HEIGHT_FOG_EXP";

    private static readonly Color s_grey = new(0.5f, 0.5f, 0.5f);

    public bool useDistanceFog = true;
    public MatFogMode distantFogMode = MatFogMode.LINEAR;
    public Color distanceFogColor = s_grey;
    public float distanceFogDensity = 0.01f;
    public float distanceFogStart;
    public float distanceFogEnd = 100;
    public bool useSecondDistanceFog;
    public Color secondDistanceFogColor = s_grey;
    public float secondDistanceFogDensity = 0.01f;
    public bool useHeightFog = true;
    public MatFogMode heightFogMode = MatFogMode.LINEAR;
    public Color heightFogColor = s_grey;
    public float heightFogDensity = 0.01f;
    public float height = 1;
    public float heightFogStart;
    public float heightFogEnd = 100;

    protected override void OnFrame()
    {
        SetSwitches(useDistanceFog, useSecondDistanceFog, useHeightFog);
        var globals = Shader.Globals;
        globals.Set("_DistanceFogColor", distanceFogColor);
        // The defaults of 0.01, 0 and 100 give about 0.012 and 0.0144 for the densities, -0.01 for
        // the scale and 1 for the offset.
        globals.Set("_SceneFogParams", FogRange.Of(distanceFogDensity, distanceFogStart, distanceFogEnd));
        globals.Set("_SecDistanceFogColor", secondDistanceFogColor);
        // The second fog is exponential only, so it needs just the scaled density in Y; the equal
        // start and end leave the range at 0.
        globals.Set("_SecDistanceFogDensity", FogRange.Of(secondDistanceFogDensity, 0, 0).Y);
        globals.Set("_HeightFogColor", heightFogColor);
        globals.Set("_HeightParams", new Vector4(height, 0, 0, 0));
        globals.Set("_HeightSceneFogParams", FogRange.Of(heightFogDensity, heightFogStart, heightFogEnd));
    }

    /// <summary>
    /// The values may stay behind, but the switches are global and would keep the fog on.
    /// </summary>
    protected override void OnDisabled() => SetSwitches(false, false, false);

    /// <summary>
    /// The modes come from the fields, so a false argument turns off both switches of its fog
    /// whatever the mode.
    /// </summary>
    private void SetSwitches(bool byDistance, bool second, bool byHeight)
    {
        Shader.SetGlobalSwitch(DISTANCE_FOG_LINEAR_MACRO, byDistance && distantFogMode == MatFogMode.LINEAR);
        Shader.SetGlobalSwitch(DISTANCE_FOG_EXP_MACRO, byDistance && distantFogMode == MatFogMode.EXP);
        // Doesn't depend on the first distance fog, so it can be on alone.
        Shader.SetGlobalSwitch(SECOND_DISTANCE_FOG_MACRO, second);
        Shader.SetGlobalSwitch(HEIGHT_FOG_LINEAR_MACRO, byHeight && heightFogMode == MatFogMode.LINEAR);
        Shader.SetGlobalSwitch(HEIGHT_FOG_EXP_MACRO, byHeight && heightFogMode == MatFogMode.EXP);
    }
}
