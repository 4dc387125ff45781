using Orrin.Engine.Platform;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// How many pictures a player saw in each second. Seconds in which something loaded are left out: then only some of the frames are drawn.
/// </summary>
internal sealed class Pace
{
    private readonly List<double> _seconds = [];
    private double _begun = -1;
    private int _frames;
    private bool _hasLoaded;

    public void Count(double now)
    {
        if (_begun < 0)
            _begun = now;
        _frames++;
        _hasLoaded |= Screen.IsHurried;
        if (now - _begun < 1)
            return;
        if (!_hasLoaded)
            _seconds.Add(_frames / (now - _begun));
        (_begun, _frames, _hasLoaded) = (now, 0, false);
    }

    public override string ToString()
    {
        if (_seconds.Count == 0)
            return "it was too short for a pace";
        _seconds.Sort();
        return $"{_seconds[_seconds.Count / 2]:0} pictures a second in the middle of {_seconds.Count} seconds, {_seconds[0]:0} in the worst";
    }
}
