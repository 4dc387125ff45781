using System.Numerics;
using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>Limits the resolution of the world by the picture quality. Windows always have the screen's full resolution.</summary>
public sealed class ResolutionConstrain
{
    /// <summary>Wide screens with fewer pixels aren't limited.</summary>
    private const int MinWidePixels = 1920 * 1080;
    private const int MinNarrowPixels = 1536 * 1152;
    private const float NarrowRatio = 4 / 3f;
    private const float WideRatio = 16 / 9f;

    public enum ResolutionType
    {
        None = 0,
        High = 1,
        Low = 2,
        SuperLow = 3,
    }

    private ResolutionType _limit;

    private ResolutionConstrain() => Screen.Resized += () => UpdateResolution(_limit);

    public static ResolutionConstrain Instance { get; } = new();

    /// <summary>The resolution at which the world is drawn.</summary>
    public Vector2 CurrentResolution => new Vector2(Screen.Width, Screen.Height) * Screen.SceneScale;

    public int width => (int)CurrentResolution.X;

    public int height => (int)CurrentResolution.Y;

    /// <summary>Sets the limit, which also holds after the window has been resized. "None" keeps the last one.</summary>
    public void UpdateResolution(ResolutionType rType)
    {
        float ratio = Screen.Width / (float)Screen.Height;
        bool isNarrow = MathF.Abs(ratio - NarrowRatio) <= MathF.Abs(ratio - WideRatio);
        int maxWidth = (isNarrow, rType) switch
        {
            (_, ResolutionType.None) => 0,
            _ when Screen.Width * Screen.Height < (isNarrow ? MinNarrowPixels : MinWidePixels) => Screen.Width,
            (true, ResolutionType.High) => 2048,
            (true, _) => 1536,
            (false, ResolutionType.High) => 1920,
            (false, ResolutionType.Low) => 1280,
            (false, _) => 1136,
        };
        if (maxWidth == 0)
            return;
        _limit = rType;
        Screen.SceneScaleLimit = Math.Min(1, maxWidth / (float)Screen.Width);

        // The last still of the world may have the old size.
        ScreenCapturer.RenderScreenCapTexture(true);
    }
}
