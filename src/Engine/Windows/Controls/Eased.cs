namespace Orrin.Engine.Windows;

/// <summary>A value between 0 and 1 that follows a state in a moment instead of a jump.</summary>
internal struct Eased
{
    private const double Duration = 0.12;

    /// <summary>A window that wasn't painted for a while must not skip the way.</summary>
    private const double LongestStep = 0.25;

    private bool _hasStarted;
    private double _value;
    private double _last;

    /// <summary>The value now; the window is painted again until it has arrived.</summary>
    public float Follow(bool state, double now, Brush brush)
    {
        double goal = state ? 1 : 0, step = Math.Min(LongestStep, (now - _last) / Duration);
        _last = now;

        // What is seen for the first time has nothing to change from.
        _value = _hasStarted ? _value + Math.Clamp(goal - _value, -step, step) : goal;
        _hasStarted = true;
        if (_value != goal)
            brush.PaintAgain();
        return (float)_value;
    }
}
