using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Runtime.InteropServices;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Drawing;

/// <summary>What the sun sees around the place a camera looks at: whatever lies behind something else there is in its shadow.</summary>
internal sealed class SunShadow(GraphicsDevice device, Constants constants)
{
    private const int Size = 2048;

    /// <summary>Half the width of the square that gets shadows.</summary>
    private const float Reach = 36;

    /// <summary>Pixels of the map that a plain picture's square moves at once.</summary>
    private const int PlainStep = 256;

    /// <summary>Things this far towards the sun still throw shadows.</summary>
    private const float Range = 120;

    private readonly RenderTexture _map = new(Size, Size, hasDepth: false, TextureFormat.ShadowDepth, "shadows");
    private readonly DrawSequence _casters = new(device, constants);
    private FrameConstants _frame;
    private Frustum _reach;

    /// <summary>What the map shows.</summary>
    private (Matrix4x4 View, int Things, bool HasCasters) _shown;
    private bool _isFresh;
    private int _block;
    private bool _hasCasters;

    /// <summary>Any texture will do while there are no shadows, but it must be of this kind.</summary>
    public int Texture => _map.Prepare(device);

    public int CallCount => _hasCasters && !_isFresh ? _casters.CallCount : 0;

    /// <summary>Finds what throws shadows near the camera; false when there are none to draw.</summary>
    public bool Gather(Camera camera, [NotNullWhen(true)] Light? sun, ReadOnlySpan<Renderer> renderers)
    {
        _hasCasters = false;
        if (sun == null || sun.Shadows == ShadowKind.None || sun.ShadowStrength <= 0)
            return false;
        _frame.ViewProjection = ViewOf(camera, sun);
        var frustum = _reach = new Frustum(_frame.ViewProjection);
        int mask = camera.Mask & sun.Mask;
        var things = new HashCode();
        if (Screen.IsScenePlain)
            foreach (var renderer in renderers)
                if (Casts(renderer))
                    things.Add(renderer);
        int seen = things.ToHashCode();

        // Plain pictures show only shadows of what stands still, so the map is good until the view leaves its square.
        _isFresh = Screen.IsScenePlain && _shown.View == _frame.ViewProjection && _shown.Things == seen;
        if (_isFresh)
            return _hasCasters = _shown.HasCasters;

        _casters.Begin(camera, ShaderSwitches.DepthOnly);
        foreach (var renderer in renderers)
            if (Casts(renderer))
                renderer.Collect(_casters);
        _casters.Arrange();
        _block = constants.Begin();
        MemoryMarshal.Write(MemoryMarshal.AsBytes(constants.Add(Marshal.SizeOf<FrameConstants>() / 16)), in _frame);
        _hasCasters = _casters.CallCount > 0;
        _shown = (_frame.ViewProjection, seen, _hasCasters);
        return _hasCasters;

        bool Casts(Renderer renderer) => renderer.CastsShadows && !(Screen.IsScenePlain && renderer.BoneCount > 0)
            && (mask >> renderer.Node.Layer & 1) != 0 && frustum.MaySee(renderer.Bounds);
    }

    /// <summary>False for what surely lies outside the map.</summary>
    public bool MayReach(in Bounds box) => _reach.MaySee(box);

    /// <summary>Tells the camera's shaders where to find the shadows.</summary>
    public void Describe(ref FrameConstants frame, Light sun)
    {
        var toTexture = new Matrix4x4(0.5f, 0, 0, 0, 0, 0.5f, 0, 0, 0, 0, 0.5f, 0, 0.5f, 0.5f, 0.5f, 1);
        frame.ShadowProjection = _frame.ViewProjection * toTexture;
        frame.SunDirection.W = Math.Clamp(sun.ShadowStrength, 0, 1);
        frame.ShadowParams = new(Reach, sun.Shadows == ShadowKind.Soft ? 1f / Size : 0, sun.ShadowBias, 0);
    }

    public void Draw()
    {
        if (!_hasCasters || _isFresh)
            return;
        device.SetTarget(_map.PrepareTarget(device));
        device.SetViewport(new(0, 0, Size, Size));
        device.Clear(null, depth: true);
        device.SetConstants(ConstantSlots.Frame, constants.Buffer, _block, Marshal.SizeOf<FrameConstants>());
        _casters.Draw();
    }

    /// <summary>
    /// A square around the point ahead of the camera, moved in whole pixels of the map so that edges don't crawl, and in long
    /// steps where it shall last.
    /// </summary>
    private static Matrix4x4 ViewOf(Camera camera, Light sun)
    {
        var centre = camera.Node.Position + camera.Node.Forward * (Reach * 0.7f);
        var turn = Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(sun.Node.Rotation));
        var seen = Vector3.Transform(centre, turn);
        float step = 2 * Reach / Size * (Screen.IsScenePlain ? PlainStep : 1);
        var corner = new Vector3(MathF.Floor(seen.X / step), MathF.Floor(seen.Y / step), MathF.Floor(seen.Z / step)) * step;
        return turn * Matrix4x4.CreateTranslation(-corner) * Projections.Orthographic(Reach, Reach, -Range, Range);
    }
}
