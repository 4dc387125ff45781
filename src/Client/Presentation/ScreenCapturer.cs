using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>Takes still pictures of what the camera on its node sees, for windows that cover the world.</summary>
public sealed class ScreenCapturer : Component
{
    private static ScreenCapturer? s_current;
    private static RenderTexture? s_screenCapTexture;
    private static bool s_renderScreenCap = true;

    /// <summary>
    /// A picture at half the screen's size; null if there is none. It is taken again if that was requested, otherwise it is the last one.
    /// </summary>
    public static Texture? GetScreenCapTexture()
    {
        if (s_renderScreenCap && s_current != null && s_current.Node.GetComponent<Camera>() is { Mask: not 0 } camera)
            Capture(camera);
        s_renderScreenCap = false;
        return s_screenCapTexture.OrNull();
    }

    /// <summary>Requests a new picture, or keeps the last one.</summary>
    public static void RenderScreenCapTexture(bool real) => s_renderScreenCap = real;

    /// <summary>Releases the picture.</summary>
    public static void Clear()
    {
        s_screenCapTexture.OrNull()?.Release();
        s_screenCapTexture = null;
    }

    protected override void OnEnabled() => s_current = this;

    protected override void OnDestroyed()
    {
        if (!ReferenceEquals(s_current, this))
            return;
        s_current = null;
        Clear();
    }

    private static void Capture(Camera camera)
    {
        var (width, height) = (Math.Max(1, Screen.Width / 2), Math.Max(1, Screen.Height / 2));
        if (s_screenCapTexture == null || s_screenCapTexture.Width != width || s_screenCapTexture.Height != height)
        {
            Clear();
            s_screenCapTexture = new(width, height, name: "behind windows") { Samples = Screen.SceneSamples };
        }

        var target = camera.Target;
        camera.Target = s_screenCapTexture;
        camera.Render();
        camera.Target = target;
    }
}
