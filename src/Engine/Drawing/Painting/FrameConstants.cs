/*
 * Gathers the values of one camera's picture that shaders share. Of fills in the camera, sun and
 * tints, then the ambient light, then fog from the global shader values, from the atmosphere or
 * not at all. Clouds come last, because they alter the sun, ambient and fog values already stored.
 * The helpers write straight into the struct being built, and whatever none of them sets stays
 * zero.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>The block "Frame" of all shaders: same members, same order as in Frame.glsl.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct FrameConstants
{
    public Matrix4x4 ViewProjection;
    /// <summary>
    /// Of leaves this and ShadowParams at zero.
    /// </summary>
    public Matrix4x4 ShadowProjection;
    public Vector4 CameraPosition;
    public Vector4 CameraRight;
    public Vector4 CameraUp;
    public Vector4 CameraForward;
    public Vector4 Screen;
    public Vector4 SunDirection;
    public Vector4 SunColor;
    public Vector4 AmbientSky;
    public Vector4 AmbientEquator;
    public Vector4 AmbientGround;
    public Vector4 ShadeTint;
    public Vector4 SunnyTint;
    public Vector4 LinearFogColor;
    public Vector4 DenseFogColor;
    public Vector4 LowFogColor;
    /// <summary>
    /// X is the density, Y and Z are the slope and offset of linear fog, and W is 1 for squared
    /// density. (0, 0, 1, 0) means no fog.
    /// </summary>
    public Vector4 FogParams;
    public Vector4 LowFogParams;
    public Vector4 ShadowParams;
    public Vector4 HillShade;
    public Vector4 Subject;

    /// <summary>Cameras below this height draw without fog. They make pictures of models for windows.</summary>
    private const float MinFogHeight = -400;

    /// <summary>The radius of the opening around a camera's subject.</summary>
    public const float SubjectRadius = 3;

    /// <summary>With at least this much ambient light, clouds are as bright as by day.</summary>
    private const float DaylightAmbient = 0.6f;

    private static readonly Vector4 s_cloudColor = new(0.56f, 0.62f, 0.66f, 1);

    /// <summary>
    /// One of these switches is enough for the global values to replace the atmosphere's fog
    /// entirely.
    /// </summary>
    private static readonly ShaderSwitches s_fogSwitches =
        ShaderSwitches.For("CUSTOM_FOG_LINEAR") | ShaderSwitches.For("CUSTOM_FOG_EXP")
        | ShaderSwitches.For("CUSTOM_FOG_EXP2") | ShaderSwitches.For("CUSTOM_FOG_HEIGHT");

    /// <summary>
    /// The time wraps at 3600, and the remainder is taken in double, since a large float would lose
    /// the small steps between pictures. Without a sun, the colour is zero and the direction points
    /// up, so it is still a unit vector. Without a subject, its position is the origin.
    /// </summary>
    public static FrameConstants Of(Camera camera, Light? sun, Atmosphere atmosphere, double time)
    {
        var node = camera.Node;
        var area = camera.PixelRect;
        // Dividing by 360 halves the angle as well as converting it: 60 degrees give tan 30° ≈
        // 0.577, half the picture's height at distance 1.
        float halfHeight = MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        var frame = new FrameConstants
        {
            ViewProjection = camera.View * camera.Projection,
            CameraPosition = new(node.Position, (float)(time % 3600)),
            CameraRight = new(node.Right, halfHeight * camera.Aspect),
            CameraUp = new(node.Up, halfHeight),
            CameraForward = new(node.Forward, camera.Far),
            Screen = new(area.Width, area.Height, 1 / area.Width, 1 / area.Height),
            SunDirection = new(sun == null ? Vector3.UnitY : -sun.Node.Forward, 0),
            SunColor = sun == null ? default : sun.Color.ToVector() * sun.Intensity,
            ShadeTint = Global("coolColor", Vector4.One),
            SunnyTint = Global("warmColor", Vector4.One),
            Subject = new(camera.Subject ?? default, SubjectRadius),
        };
        frame.SetAmbient(atmosphere);
        if (node.Position.Y < MinFogHeight)
            frame.FogParams.Z = 1;
        else if (Shader.GlobalSwitches.HasAny(s_fogSwitches))
            frame.SetGlobalFog();
        else
            frame.SetFog(atmosphere);
        if (atmosphere.HillShade.OrNull() != null && node.Position.Y >= MinFogHeight)
            frame.HillShade = new(1 / atmosphere.HillShadeWidth, Atmosphere.MaxShadeHeight, 0, 0);
        // Must follow the ambient light and fog, which SetClouds reads and scales.
        if (atmosphere.Overcast > 0 && node.Position.Y >= MinFogHeight)
            frame.SetClouds(atmosphere.Overcast);
        return frame;
    }

    private static Vector4 Global(string name, Vector4 otherwise = default) =>
        Shader.Globals.TryGet(name, out Vector4 value) ? value : otherwise;

    private void SetAmbient(Atmosphere atmosphere)
    {
        // Flat light takes the sky colour for all three directions and ignores the other two.
        bool flat = atmosphere.Ambient == AmbientKind.Flat;
        AmbientSky = atmosphere.AmbientSky.ToVector() * atmosphere.AmbientIntensity;
        AmbientEquator = flat ? AmbientSky : atmosphere.AmbientEquator.ToVector() * atmosphere.AmbientIntensity;
        AmbientGround = flat ? AmbientSky : atmosphere.AmbientGround.ToVector() * atmosphere.AmbientIntensity;
    }

    /// <summary>Clouds weaken the sun, make the light greyer and thicken the linear fog.</summary>
    private void SetClouds(float clouds)
    {
        // Taken before the ambient colours are dulled below, so cloud cover doesn't darken its own
        // clouds.
        float light = MathF.Min(1, Vector3.Dot(AmbientSky.AsVector3(), new(0.3f, 0.5f, 0.2f)) / DaylightAmbient);
        // Squaring makes clouds fade faster than the ambient light: at 0.3, light is 0.5 and the
        // clouds keep a quarter of their colour. W is reset because the product scales it too.
        Vector4 cloud = (s_cloudColor * light * light) with { W = 1 };
        // Full cover leaves 28% of the sun's strength.
        SunColor = Grey(SunColor, clouds * 0.6f) * (1 - 0.72f * clouds);
        (AmbientSky, AmbientEquator, AmbientGround) = (Dull(AmbientSky), Dull(AmbientEquator), Dull(AmbientGround));
        (LinearFogColor, DenseFogColor, LowFogColor) = (Cover(LinearFogColor), Cover(DenseFogColor), Cover(LowFogColor));
        // Only the slope grows, so distances shrink: at full cover, fog from 10 to 110 runs from
        // about 3.6 to 39. A slope of 0 stays without linear fog.
        FogParams.Y *= 1 + 1.8f * clouds;
        (LowFogParams.Z, LowFogParams.W) = (clouds, light * light);

        Vector4 Dull(Vector4 light) => Grey(light, clouds * 0.5f) * (1 - 0.16f * clouds);
        Vector4 Cover(Vector4 fog) => Vector4.Lerp(fog, cloud, clouds * 0.85f);
        static Vector4 Grey(Vector4 color, float part) =>
            Vector4.Lerp(color, new(Vector3.Dot(color.AsVector3(), new(0.3f, 0.5f, 0.2f))), part);
    }

    private void SetFog(Atmosphere atmosphere)
    {
        LinearFogColor = DenseFogColor = atmosphere.FogColor.ToVector();
        float range = atmosphere.FogEnd - atmosphere.FogStart;
        // The linear case yields 1 at the start and 0 at the end: 10 to 110 gives -0.01 and 1.1. A
        // range near zero falls through to no fog, which avoids the division.
        FogParams = atmosphere.Fog switch
        {
            FogKind.Linear when MathF.Abs(range) > 0.0001f => new(0, -1 / range, atmosphere.FogEnd / range, 0),
            FogKind.Exponential => new(atmosphere.FogDensity, 0, 1, 0),
            FogKind.ExponentialSquared => new(atmosphere.FogDensity, 0, 1, 1),
            _ => new(0, 0, 1, 0),
        };
    }

    /// <summary>Fog from global shader values, with a switch for each kind. Equal start and end give no fog.</summary>
    private void SetGlobalFog()
    {
        var distance = Global("custom_FogParams");
        var height = Global("custom_HeightFogParams");
        bool squared = Shader.IsGlobalSwitchOn("CUSTOM_FOG_EXP2");
        // The squared switch implies dense fog, even if the plain one is off.
        bool dense = squared || Shader.IsGlobalSwitchOn("CUSTOM_FOG_EXP");
        // The globals hold ready slopes and offsets, which aren't finite if a division by an empty
        // range made them.
        bool linear = Shader.IsGlobalSwitchOn("CUSTOM_FOG_LINEAR") && float.IsFinite(distance.Z) && float.IsFinite(distance.W);
        bool low = Shader.IsGlobalSwitchOn("CUSTOM_FOG_HEIGHT") && float.IsFinite(height.Z) && float.IsFinite(height.W);
        // Unlike the atmosphere's fog, dense and linear fog can be on together here. Each one that
        // is off gets its neutral values.
        FogParams = new(dense ? distance.X : 0, linear ? distance.Z : 0, linear ? distance.W : 1, squared ? 1 : 0);
        LowFogParams = low ? new(height.Z, height.W, 0, 0) : default;
        LinearFogColor = Global("linearFogColor");
        DenseFogColor = Global("expFogColor");
        LowFogColor = Global("heightFogColor");
    }
}
