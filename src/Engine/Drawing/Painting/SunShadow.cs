using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Runtime.InteropServices;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Drawing;

/// <summary>The shadow map of the sun, around a point ahead of a camera.</summary>
internal sealed class SunShadow(GraphicsDevice device, Constants constants)
{
    private const int MapSize = 2048;

    /// <summary>Half the width of the square with shadows.</summary>
    private const float HalfWidth = 36;

    /// <summary>The step in which the square moves in plain pictures, in pixels of the map.</summary>
    private const int PlainStepPixels = 256;

    /// <summary>Objects up to this distance towards the sun cast shadows.</summary>
    private const float CasterDistance = 120;

    private readonly RenderTexture _map = new(MapSize, MapSize, hasDepth: false, TextureFormat.ShadowDepth, "shadows");
    private readonly DrawSequence _casters = new(device, constants);
    private FrameConstants _frame;
    private Frustum _frustum;

    private (Matrix4x4 View, int CasterHash, bool HasCasters) _mapContent;
    private bool _isMapValid;
    private int _block;
    private bool _hasCasters;

    /// <summary>Bound even without shadows, since shaders need a texture of this kind.</summary>
    public int Texture => _map.Prepare(device);

    public int CallCount => _hasCasters && !_isMapValid ? _casters.CallCount : 0;

    /// <summary>Collects what casts shadows near the camera; false if there is nothing.</summary>
    public bool Gather(Camera camera, [NotNullWhen(true)] Light? sun, ReadOnlySpan<Renderer> renderers)
    {
        _hasCasters = false;
        if (sun == null || sun.Shadows == ShadowKind.None || sun.ShadowStrength <= 0)
            return false;
        _frame.ViewProjection = ViewOf(camera, sun);
        var frustum = _frustum = new Frustum(_frame.ViewProjection);
        int mask = camera.Mask & sun.Mask;
        var hash = new HashCode();
        if (Screen.IsScenePlain)
            foreach (var renderer in renderers)
                if (Casts(renderer))
                    hash.Add(renderer);
        int casterHash = hash.ToHashCode();

        // In plain pictures nothing with bones casts shadows, and the rest counts as immobile. So the map stays valid until its square
        // moves or there are other casters.
        _isMapValid = Screen.IsScenePlain && _mapContent.View == _frame.ViewProjection && _mapContent.CasterHash == casterHash;
        if (_isMapValid)
            return _hasCasters = _mapContent.HasCasters;

        _casters.Begin(camera, ShaderSwitches.DepthOnly);
        foreach (var renderer in renderers)
            if (Casts(renderer))
                renderer.Collect(_casters);
        _casters.BuildCalls();
        _block = constants.Begin();
        MemoryMarshal.Write(MemoryMarshal.AsBytes(constants.Add(Marshal.SizeOf<FrameConstants>() / 16)), in _frame);
        _hasCasters = _casters.CallCount > 0;
        _mapContent = (_frame.ViewProjection, casterHash, _hasCasters);
        return _hasCasters;

        bool Casts(Renderer renderer) => renderer.CastsShadows && !(Screen.IsScenePlain && renderer.BoneCount > 0)
            && (mask >> renderer.Node.Layer & 1) != 0 && frustum.MaySee(renderer.Bounds);
    }

    /// <summary>False for what surely lies outside the map.</summary>
    public bool MayReach(in Bounds box) => _frustum.MaySee(box);

    /// <summary>Tells the camera's shaders how to read the map.</summary>
    public void SetShaderValues(ref FrameConstants frame, Light sun)
    {
        var toTexture = new Matrix4x4(0.5f, 0, 0, 0, 0, 0.5f, 0, 0, 0, 0, 0.5f, 0, 0.5f, 0.5f, 0.5f, 1);
        frame.ShadowProjection = _frame.ViewProjection * toTexture;
        frame.SunDirection.W = Math.Clamp(sun.ShadowStrength, 0, 1);
        frame.ShadowParams = new(HalfWidth, sun.Shadows == ShadowKind.Soft ? 1f / MapSize : 0, sun.ShadowBias, 0);
    }

    public void Draw()
    {
        if (!_hasCasters || _isMapValid)
            return;
        device.SetTarget(_map.PrepareTarget(device));
        device.SetViewport(new(0, 0, MapSize, MapSize));
        device.Clear(null, depth: true);
        device.SetConstants(ConstantSlots.Frame, constants.Buffer, _block, Marshal.SizeOf<FrameConstants>());
        _casters.Draw();
    }

    /// <summary>
    /// A square around a point ahead of the camera. It moves in whole pixels of the map so that edges don't flicker, and in longer steps in
    /// plain pictures, so that the map stays valid.
    /// </summary>
    private static Matrix4x4 ViewOf(Camera camera, Light sun)
    {
        var centre = camera.Node.Position + camera.Node.Forward * (HalfWidth * 0.7f);
        var rotation = Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(sun.Node.Rotation));
        var seen = Vector3.Transform(centre, rotation);
        float step = 2 * HalfWidth / MapSize * (Screen.IsScenePlain ? PlainStepPixels : 1);
        var corner = new Vector3(MathF.Floor(seen.X / step), MathF.Floor(seen.Y / step), MathF.Floor(seen.Z / step)) * step;
        return rotation * Matrix4x4.CreateTranslation(-corner)
            * Projections.Orthographic(HalfWidth, HalfWidth, -CasterDistance, CasterDistance);
    }
}
