using Orrin.Engine.Drawing;

namespace Orrin.Engine.Platform;

/// <summary>Size of the picture that players see, in pixels. The window keeps it true; without a window it is what tests set.</summary>
public static class Screen
{
    public static int Width { get; private set; } = 1136;

    public static int Height { get; private set; } = 640;

    /// <summary>How much larger than usual the system shows texts and controls.</summary>
    public static float Scale { get; private set; } = 1;

    /// <summary>Pixels of the 3D picture for each of the screen, along one side. Windows always keep the full resolution.</summary>
    public static float SceneScale => Math.Min(SceneLimit, SceneEase);

    /// <summary>The finest <see cref="SceneScale"/> that the player wants, 1 for all of the screen's pixels.</summary>
    public static float SceneLimit
    {
        get;
        set => field = Math.Clamp(value, 0.1f, 1);
    } = 1;

    /// <summary>The finest <see cref="SceneScale"/> that the machine keeps up with.</summary>
    public static float SceneEase
    {
        get;
        set => field = Math.Clamp(value, 0.1f, 1);
    } = 1;

    /// <summary>Points in each pixel that smooth the edges of the 3D picture; 1 leaves them rough.</summary>
    public static int SceneSamples { get; set; } = 4;

    /// <summary>
    /// The 3D picture leaves out what costs much and is seen little: bumps and gloss, soft shadows, shadows of what moves.
    /// </summary>
    public static bool IsScenePlain
    {
        get;
        set => Shader.SetGlobalSwitch("PLAIN", field = value);
    }

    /// <summary>There is no graphics card.</summary>
    public static bool IsDrawnByProcessor
    {
        get;
        internal set => Shader.SetGlobalSwitch("ONE_TEXTURE", field = value);
    }

    /// <summary>Frames a second at most; 0 leaves it to the display.</summary>
    public static int TargetFrameRate { get; set; }

    /// <summary>Somebody has called <see cref="Hurry"/> in this frame.</summary>
    public static bool IsHurried { get; internal set; }

    /// <summary>After the size or the scale changed.</summary>
    public static event Action? Resized;

    /// <summary>
    /// Lets the next frame follow this one at once, whatever the display and the frame rate say: for loading that goes
    /// on a little in each frame.
    /// </summary>
    public static void Hurry() => IsHurried = true;

    /// <summary>Takes back the hurry of this frame: the loading waits for the player.</summary>
    public static void Rest() => IsHurried = false;

    public static void Resize(int width, int height, float scale = 1)
    {
        if (width <= 0 || height <= 0 || (width, height, scale) == (Width, Height, Scale))
            return;
        (Width, Height, Scale) = (width, height, scale);
        Resized?.Invoke();
    }
}
