using System.Numerics;
using System.Runtime.InteropServices;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Drawing;

/// <summary>Draws a world into a window, camera by camera: those with a texture as their target first, then by depth.</summary>
public sealed class Painter : IDisposable
{
    /// <summary>The number of frames without use after which a scene texture is released.</summary>
    private const int MaxUnusedFrames = 30;

    private readonly GraphicsDevice _device;
    private readonly World _world;
    private readonly Constants _constants;
    private readonly DrawSequence _scene;
    private readonly SunShadow _shadow;
    private readonly PicturePainter _pictures;

    /// <summary>One for each size and format that cameras need, with the last frame that used it.</summary>
    private readonly List<(RenderTexture Picture, long LastFrame)> _sceneTextures = [];
    private long _drawnFrames;
    private readonly List<Camera> _cameras = [];

    public Painter(GameWindow window, World world) : this(window.Device, world)
    {
    }

    public Painter(GraphicsDevice device, World world)
    {
        _device = device;
        _world = world;
        _constants = new(device);
        _scene = new(device, _constants);
        _shadow = new(device, _constants);
        Pictures.Painter = _pictures = new(device);
        world.Drawn.RenderNow = Draw;
        world.At(FrameStage.Drawing, DrawFrame);
    }

    /// <summary>Skips drawing while everything else goes on. A frame for <see cref="Pictures.CaptureNext"/> is still drawn.</summary>
    public bool IsPaused { get; set; }

    /// <summary>The draw calls for scenes, windows and shadows in the last frame.</summary>
    public int CallCount { get; private set; }

    public void Dispose()
    {
        _world.Drawn.RenderNow = null;
        Pictures.Painter = null;
        IsPaused = true;
    }

    private void DrawFrame()
    {
        _device.FreeRetired();
        if (IsPaused && _pictures.OnNextPicture == null)
            return;
        Pictures.BeginFrame();
        _drawnFrames++;
        ReleaseUnused(unusedFor: MaxUnusedFrames);
        CallCount = 0;
        _cameras.Clear();
        _cameras.AddRange(_world.Drawn.Cameras);
        _cameras.Sort(static (a, b) => (a.Target == null, a.Depth).CompareTo((b.Target == null, b.Depth)));
        foreach (var camera in _cameras)
            if (camera.IsLive)
                Draw(camera);
        var receive = _pictures.OnNextPicture;
        _pictures.OnNextPicture = null;
        receive?.Invoke(Pictures.CaptureScreen());
    }

    /// <summary>An error in one camera's picture must not prevent those of the others, or a screenshot.</summary>
    private void Draw(Camera camera)
    {
        try
        {
            DrawPicture(camera);
        }
        catch (Exception error)
        {
            Faults.Report(error, $"the picture of {camera.Node.Path}");
        }

        Camera.Drawing = null;
    }

    private void DrawPicture(Camera camera)
    {
        // The target texture has been destroyed, and its picture doesn't belong on the screen.
        if (!ReferenceEquals(camera.Target, null) && camera.Target.IsDestroyed)
            return;
        var rect = camera.PixelRect;
        var area = new PixelArea((int)rect.X, (int)rect.Y, (int)rect.Width, (int)rect.Height);
        if (camera.Mask == 0 || area.Width < 1 || area.Height < 1)
            return;
        Camera.Drawing = camera;
        _constants.Clear();
        var sun = SunOf(camera);
        var frame = FrameConstants.Of(camera, sun, _world.Atmosphere, _world.Clock.Time);
        // A variant, since some devices compute both branches of a condition and most skies have no clouds.
        Shader.SetGlobalSwitch("OVERCAST", frame.LowFogParams.Z > 0);
        var lap = FrameCosts.Begin();
        bool hasShadow = _shadow.Gather(camera, sun, _world.Drawn.Renderers);
        if (hasShadow)
            _shadow.SetShaderValues(ref frame, sun!);
        lap.End("lists of the shadow");
        Gather(camera, frame.ViewProjection, hasShadow && Screen.IsScenePlain ? _shadow : null);
        lap.End("lists of the picture");
        _scene.BuildCalls();
        lap.End("order and bones");
        int block = _constants.Begin();
        MemoryMarshal.Write(MemoryMarshal.AsBytes(_constants.Add(Marshal.SizeOf<FrameConstants>() / 16)), in frame);
        _constants.Upload();
        lap.End("constants sent");

        _shadow.Draw();
        lap.End("calls for the shadow");
        DrawScene(camera, area, block);
        lap.End("calls for the picture");
        CallCount += _scene.CallCount + _shadow.CallCount;
    }

    private void DrawScene(Camera camera, PixelArea area, int frameBlock)
    {
        var target = camera.Target.OrNull();
        bool hasEffects = _pictures.FindEffects(camera);
        bool needsPicture = hasEffects
            || (target == null && !camera.IsOrthographic && camera.Clear is CameraClear.Sky or CameraClear.Color);
        var picture = needsPicture ? SceneTextureFor(area, camera.HasHighRange ? TextureFormat.HalfRgba : TextureFormat.Rgba) : target;
        if (needsPicture)
            _device.SetTarget(picture!.PrepareSceneTarget(_device));
        else
            _device.SetTarget(target == null ? 0 : target.PrepareSceneTarget(_device));

        var drawn = needsPicture ? new PixelArea(0, 0, picture!.Width, picture.Height) : area;
        _device.SetViewport(drawn);
        ClearFor(camera, drawn);
        _device.SetConstants(ConstantSlots.Frame, _constants.Buffer, frameBlock, Marshal.SizeOf<FrameConstants>());
        _device.SetTexture(TextureSlots.Shadow, _shadow.Texture);
        _scene.Draw();
        if (picture == null)
            return;
        picture.Finish(_device, withDepth: camera.HasDepthTexture);
        if (!needsPicture)
            return;
        _device.SetTexture(TextureSlots.SceneDepth, picture.Depth!.Prepare(_device));
        _pictures.Finish(picture, target, area);
    }

    /// <summary>The texture into which a scene is drawn first: antialiasing, effects and a lower resolution all need one.</summary>
    private RenderTexture SceneTextureFor(PixelArea area, TextureFormat format)
    {
        int width = Math.Max(1, (int)(area.Width * Screen.SceneScale)), height = Math.Max(1, (int)(area.Height * Screen.SceneScale));
        for (int i = 0; i < _sceneTextures.Count; i++)
        {
            var picture = _sceneTextures[i].Picture;
            if ((picture.Width, picture.Height, picture.Format, picture.Samples) != (width, height, format, Screen.SceneSamples))
                continue;
            _sceneTextures[i] = (picture, _drawnFrames);
            return picture;
        }

        // While a window is being resized each frame needs another size.
        ReleaseUnused(unusedFor: 1);
        _sceneTextures.Add((new(width, height, format: format, name: "scene") { Samples = Screen.SceneSamples }, _drawnFrames));
        return _sceneTextures[^1].Picture;
    }

    private void ReleaseUnused(int unusedFor)
    {
        for (int i = _sceneTextures.Count - 1; i >= 0; i--)
        {
            if (_sceneTextures[i].LastFrame >= _drawnFrames - unusedFor)
                continue;
            _sceneTextures[i].Picture.Release();
            _sceneTextures.RemoveAt(i);
        }
    }

    private void Gather(Camera camera, in Matrix4x4 projection, SunShadow? shadow)
    {
        var frustum = new Frustum(projection);
        int mask = camera.Mask;
        _scene.Begin(camera, default, shadow);
        foreach (var renderer in _world.Drawn.Renderers)
        {
            if ((mask >> renderer.Node.Layer & 1) == 0 || !renderer.ShowsAnything
                || !(renderer.IsAlwaysDrawn || frustum.MaySee(renderer.Bounds)))
                continue;
            renderer.LastSeenFrame = _world.Clock.FrameCount;
            renderer.Collect(_scene);
        }

        for (int i = 0; i < camera.Widgets.Count; i++)
            _scene.Add(camera.Widgets[i], i);
        if (camera.Clear == CameraClear.Sky && _world.Atmosphere.Sky.OrNull() is { } sky)
            _scene.AddSky(sky);
    }

    private void ClearFor(Camera camera, PixelArea area)
    {
        if (camera.Clear == CameraClear.Nothing)
            return;
        // The scissor keeps the rest of the picture when the camera fills only a part.
        _device.SetScissor(area);
        _device.Clear(camera.Clear == CameraClear.Depth ? null : camera.Background, depth: true);
        _device.SetScissor(null);
    }

    /// <summary>
    /// The strongest light that shares a layer with the camera. Lights below the camera's root node come first: models that windows show
    /// have their own.
    /// </summary>
    private Light? SunOf(Camera camera)
    {
        Light? best = null;
        (bool SharesRoot, float Strength) bestRank = default;
        foreach (var light in _world.Drawn.Lights)
        {
            if ((light.Mask & camera.Mask) == 0)
                continue;
            var rank = (RootOf(light.Node) == RootOf(camera.Node), light.Intensity);
            if (best != null && rank.CompareTo(bestRank) <= 0)
                continue;
            (best, bestRank) = (light, rank);
        }

        return best;
    }

    private static Node RootOf(Node node)
    {
        while (node.Parent != null)
            node = node.Parent;
        return node;
    }
}
