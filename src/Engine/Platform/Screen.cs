using Orrin.Engine.Drawing;

namespace Orrin.Engine.Platform;

/// <summary>The size of the game's picture in pixels, and how it is drawn.</summary>
public static class Screen
{
    public static int Width { get; private set; } = 1136;

    public static int Height { get; private set; } = 640;

    /// <summary>The system's scale for texts and controls.</summary>
    public static float Scale { get; private set; } = 1;

    /// <summary>The resolution of the 3D picture relative to the screen, along one side. Windows always have the full resolution.</summary>
    public static float SceneScale => Math.Min(SceneScaleLimit, AffordableSceneScale);

    /// <summary>The highest <see cref="SceneScale"/> that the settings allow.</summary>
    public static float SceneScaleLimit
    {
        get;
        set => field = Math.Clamp(value, 0.1f, 1);
    } = 1;

    /// <summary>Limits <see cref="SceneScale"/> on slow machines.</summary>
    public static float AffordableSceneScale
    {
        get;
        set => field = Math.Clamp(value, 0.1f, 1);
    } = 1;

    /// <summary>Samples for each pixel of the 3D picture, for antialiasing; 1 turns it off.</summary>
    public static int SceneSamples { get; set; } = 4;

    /// <summary>Whether the 3D picture leaves out expensive details, such as normal maps and soft shadows.</summary>
    public static bool IsScenePlain
    {
        get;
        set => Shader.SetGlobalSwitch("PLAIN", field = value);
    }

    /// <summary>Whether the pictures must be cheap, since the processor draws them and somebody waits for them.</summary>
    public static bool IsSoftwareRendered
    {
        get;
        internal set => Shader.SetGlobalSwitch("ONE_TEXTURE", field = value);
    }

    /// <summary>The highest number of frames a second; 0 leaves it to the display.</summary>
    public static int TargetFrameRate { get; set; }

    /// <summary>Whether <see cref="Hurry"/> applies to the next frame.</summary>
    public static bool IsHurried { get; internal set; }

    /// <summary>Raised when the size or the scale has changed.</summary>
    public static event Action? Resized;

    /// <summary>
    /// Starts the next frame at once, whatever the display and the frame rate say: for loading in small steps, one in each frame.
    /// </summary>
    public static void Hurry() => IsHurried = true;

    public static void CancelHurry() => IsHurried = false;

    public static void Resize(int width, int height, float scale = 1)
    {
        if (width <= 0 || height <= 0 || (width, height, scale) == (Width, Height, Scale))
            return;
        (Width, Height, Scale) = (width, height, scale);
        Resized?.Invoke();
    }
}
