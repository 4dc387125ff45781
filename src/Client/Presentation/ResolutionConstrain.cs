using System.Numerics;
using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>
/// Keeps the picture of the world from getting finer than the quality allows. Windows always have the screen's full resolution.
/// </summary>
public sealed class ResolutionConstrain
{
    /// <summary>Screens with fewer pixels are never limited.</summary>
    private const int LeastWidePixels = 1920 * 1080;
    private const int LeastHighPixels = 1536 * 1152;
    private const float HighRatio = 4 / 3f;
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

    /// <summary>What the world is drawn at.</summary>
    public Vector2 CurrentResolution => new Vector2(Screen.Width, Screen.Height) * Screen.SceneScale;

    public int width => (int)CurrentResolution.X;

    public int height => (int)CurrentResolution.Y;

    /// <summary>Sets how fine the picture may get, also after the window has changed its size.</summary>
    public void UpdateResolution(ResolutionType rType)
    {
        float ratio = Screen.Width / (float)Screen.Height;
        bool isHigh = MathF.Abs(ratio - HighRatio) <= MathF.Abs(ratio - WideRatio);
        int widest = (isHigh, rType) switch
        {
            (_, ResolutionType.None) => 0,
            _ when Screen.Width * Screen.Height < (isHigh ? LeastHighPixels : LeastWidePixels) => Screen.Width,
            (true, ResolutionType.High) => 2048,
            (true, _) => 1536,
            (false, ResolutionType.High) => 1920,
            (false, ResolutionType.Low) => 1280,
            (false, _) => 1136,
        };
        if (widest == 0)
            return;
        _limit = rType;
        Screen.SceneScaleLimit = Math.Min(1, widest / (float)Screen.Width);

        // A page may show the old picture, while the world behind it can't be seen.
        ScreenCapturer.RenderScreenCapTexture(true);
    }
}
