/*
 * Hands colours, ranges and switches for a custom fog to the shaders as globals, late in each
 * frame, so that changed fields take effect without further calls. It draws nothing itself, which
 * is why ChangesPicture is false. Range turns a start and an end into a scale and an offset, and
 * SetSwitches turns the four kinds of fog on or off. Globals outlast the component, so OnDisabled
 * has to clear the switches.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Fog by distance and by height. While it is on it replaces the scene's plain fog.</summary>
public sealed class Fog : PEBase
{
    private static readonly Color s_blue = new(116 / 255f, 129 / 255f, 178 / 255f);
    /// <summary>
    /// The order is that of the arguments to SetSwitches: linear, exponential, squared exponential,
    /// height.
    /// </summary>
    private static readonly string[] s_switches = ["CUSTOM_FOG_LINEAR", "CUSTOM_FOG_EXP", "CUSTOM_FOG_EXP2", "CUSTOM_FOG_HEIGHT"];

    public bool enableLinearFog = true;
    public bool enableExpFog;
    public bool enableExp2Fog;
    public bool enableHeightFog;
    public Color linearFogColor = s_blue;
    public Color expFogColor = s_blue;
    public Color heightFogColor = s_blue;
    public float fogStart = -50;
    public float fogEnd = 1000;

    /// <summary>The scene's own start, before it is fitted to the view distance.</summary>
    public float defaultFogStart;
    public float defaultFogEnd = 1000;
    public float fogHeightStart = 50;
    public float fogHeightEnd = 50;
    public float fogDensity;
    public float linearFogHeightFactor;

    protected override bool ChangesPicture => false;

    /// <summary>
    /// Setting _pFogStart or _pFogEnd overwrites the default too, so that the scene's own value and
    /// the fitted one agree afterwards. The getters read the fitted one.
    /// </summary>
    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Bool("_pLinearFogEnable", () => enableLinearFog, value => enableLinearFog = value),
        PEParameter.Bool("_pExpFogEnable", () => enableExpFog, value => enableExpFog = value),
        PEParameter.Bool("_pHeightFogEnable", () => enableHeightFog, value => enableHeightFog = value),
        PEParameter.Color("_pLinearFogColor", () => linearFogColor, value => linearFogColor = value),
        PEParameter.Color("_pExpFogColor", () => expFogColor, value => expFogColor = value),
        PEParameter.Color("_pHeightFogColor", () => heightFogColor, value => heightFogColor = value),
        PEParameter.Float("_pFogHeightStart", () => fogHeightStart, value => fogHeightStart = value),
        PEParameter.Float("_pFogHeightEnd", () => fogHeightEnd, value => fogHeightEnd = value),
        PEParameter.Float("_pFogStart", () => fogStart, value => fogStart = defaultFogStart = value),
        PEParameter.Float("_pFogEnd", () => fogEnd, value => fogEnd = defaultFogEnd = value),
        PEParameter.Float("_pFogDensity", () => fogDensity, value => fogDensity = value),
        PEParameter.Float("_pLinearFogHeightFactor", () => linearFogHeightFactor, value => linearFogHeightFactor = value),
    ];

    protected override void OnLateFrame()
    {
        var globals = Shader.Globals;
        globals.Set("linearFogColor", linearFogColor);
        globals.Set("expFogColor", expFogColor);
        globals.Set("heightFogColor", heightFogColor);
        // Range leaves X and Y at 0, and the density takes their place. With the start at -50 and
        // the end at 1000, Z is about -0.00095 and W about 0.952, so distance 0 gives 0.952.
        globals.Set("custom_FogParams", Range(fogStart, fogEnd) with { X = fogDensity, Y = fogDensity });
        globals.Set("custom_HeightFogParams", Range(fogHeightStart, fogHeightEnd));
        // Height fog needs a real range. With equal heights, as in the defaults of 50 and 50,
        // Range gives the constant 1 and the switch stays off.
        SetSwitches(enableLinearFog, enableExpFog, enableExp2Fog, enableHeightFog && fogHeightStart != fogHeightEnd);
    }

    protected override void OnDisabled() => SetSwitches(false, false, false, false);

    /// <summary>Factors that map the start to 1 and the end to 0.</summary>
    private static Vector4 Range(float start, float end) =>
        start == end ? new(0, 0, 0, 1) : new(0, 0, -1 / (end - start), end / (end - start));

    /// <summary>
    /// Needs a value for each entry of s_switches; a shorter list fails with an index out of range.
    /// </summary>
    private static void SetSwitches(params ReadOnlySpan<bool> on)
    {
        for (int i = 0; i < s_switches.Length; i++)
            Shader.SetGlobalSwitch(s_switches[i], on[i]);
    }
}
