namespace Orrin.Engine.Windows;

/// <summary>A value that moves to 1 while a state is on, and back to 0 while it is off.</summary>
internal struct Eased
{
    private const double DurationSeconds = 0.12;

    /// <summary>After a pause in painting, the animation must not be skipped.</summary>
    private const double MaxChangePerFrame = 0.25;

    private bool _hasStarted;
    private double _value;
    private double _lastTime;

    /// <summary>The current value. The window is painted again until it reaches the state.</summary>
    public float Follow(bool state, double now, Brush brush)
    {
        double goal = state ? 1 : 0, step = Math.Min(MaxChangePerFrame, (now - _lastTime) / DurationSeconds);
        _lastTime = now;

        // The first value isn't animated.
        _value = _hasStarted ? _value + Math.Clamp(goal - _value, -step, step) : goal;
        _hasStarted = true;
        if (_value != goal)
            brush.PaintAgain();
        return (float)_value;
    }
}
