using Orrin.Engine.Platform;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// Counts the frames per second. Seconds in which the game was loading are left out, since not all frames are drawn then.
/// </summary>
internal sealed class FrameRateCounter
{
    private readonly List<double> _rates = [];
    private double _start = -1;
    private int _frames;
    private bool _hasLoaded;

    public void Count(double now)
    {
        if (_start < 0)
            _start = now;
        _frames++;
        _hasLoaded |= Screen.IsHurried;
        if (now - _start < 1)
            return;
        if (!_hasLoaded)
            _rates.Add(_frames / (now - _start));
        (_start, _frames, _hasLoaded) = (now, 0, false);
    }

    public override string ToString()
    {
        if (_rates.Count == 0)
            return "too short to measure";
        _rates.Sort();
        return $"{_rates[_rates.Count / 2]:0} frames per second in the median of {_rates.Count} seconds, {_rates[0]:0} in the slowest";
    }
}
