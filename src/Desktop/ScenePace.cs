using System.Diagnostics;
using Orrin.Engine.Platform;

namespace Orrin.Desktop;

/// <summary>Where the processor draws, the 3D picture gets as fine as a playable pace allows. Windows stay sharp.</summary>
internal sealed class ScenePace
{
    /// <summary>Frames a second below which the picture gets coarser.</summary>
    private const double Slow = 18;

    /// <summary>Above this many the next finer picture still isn't slow.</summary>
    private const double Quick = 26;

    /// <summary>Some seconds in a row must agree, or each hitch would change the picture.</summary>
    private const int Patience = 2;

    private static readonly float[] s_scales = [0.5f, 0.6f, 0.7f, 0.85f, 1];

    private readonly Stopwatch _since = Stopwatch.StartNew();
    private int _frames;
    private int _step = 2;
    private int _trend;

    /// <param name="isLoading">Then most frames aren't drawn, which says nothing of the pace.</param>
    public void CountFrame(bool isLoading)
    {
        if (isLoading)
        {
            _frames = 0;
            _since.Restart();
            return;
        }

        _frames++;
        double seconds = _since.Elapsed.TotalSeconds;
        if (seconds < 1)
            return;
        double pace = _frames / seconds;
        (_frames, _trend) = (0, pace < Slow ? Math.Min(_trend, 0) - 1 : pace > Quick ? Math.Max(_trend, 0) + 1 : 0);
        _since.Restart();
        if (Math.Abs(_trend) >= Patience)
            (_step, _trend) = (Math.Clamp(_step + Math.Sign(_trend), 0, s_scales.Length - 1), 0);
        Screen.AffordableSceneScale = s_scales[_step];
    }
}
