using System.Diagnostics;
using Orrin.Engine.Platform;

namespace Orrin.Desktop;

/// <summary>
/// Without a graphics card, adapts the resolution of the 3D picture to the frame rate. Windows always have the full resolution.
/// </summary>
internal sealed class SceneResolution
{
    /// <summary>In frames per second. Below this rate, the resolution decreases.</summary>
    private const double MinFrameRate = 18;

    /// <summary>Above this rate, the next higher resolution is still fast enough.</summary>
    private const double HighFrameRate = 26;

    /// <summary>
    /// How many seconds in a row must be slow or fast before the resolution changes, so that a single hitch has no effect.
    /// </summary>
    private const int TrendSeconds = 2;

    private static readonly float[] s_scales = [0.5f, 0.6f, 0.7f, 0.85f, 1];

    private readonly Stopwatch _elapsed = Stopwatch.StartNew();
    private int _frames;
    private int _scaleIndex = 2;
    private int _trend;

    /// <param name="isLoading">While loading, most frames aren't drawn, so they aren't counted.</param>
    public void CountFrame(bool isLoading)
    {
        if (isLoading)
        {
            _frames = 0;
            _elapsed.Restart();
            return;
        }

        _frames++;
        double seconds = _elapsed.Elapsed.TotalSeconds;
        if (seconds < 1)
            return;
        double frameRate = _frames / seconds;
        (_frames, _trend) = (0, frameRate < MinFrameRate ? Math.Min(_trend, 0) - 1
            : frameRate > HighFrameRate ? Math.Max(_trend, 0) + 1 : 0);
        _elapsed.Restart();
        if (Math.Abs(_trend) >= TrendSeconds)
            (_scaleIndex, _trend) = (Math.Clamp(_scaleIndex + Math.Sign(_trend), 0, s_scales.Length - 1), 0);
        Screen.AffordableSceneScale = s_scales[_scaleIndex];
    }
}
