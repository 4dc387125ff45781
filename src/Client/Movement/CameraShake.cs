using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>Shakes that add up; each one swings to and fro and dies away.</summary>
internal sealed class CameraShake
{
    private readonly List<(Swing Swing, float Time)> _swings = [];

    /// <param name="Windows">How much of it the windows take part in.</param>
    public readonly record struct Swing(
        int Count, Vector3 Shift, Vector3 Turn, float Strength, float Speed, float Decay, float Windows, Action? Ended);

    /// <summary>How far the windows are from their place.</summary>
    public Vector2 WindowShift { get; private set; }

    public void Start(Swing swing) => _swings.Add((swing, 0));

    public void Stop()
    {
        _swings.Clear();
        WindowShift = default;
    }

    /// <summary>How far the camera is from its place and its angles now.</summary>
    public (Vector3 Shift, Vector3 Turn) Advance(float seconds)
    {
        Vector3 shift = default, turn = default;
        WindowShift = default;
        for (int i = _swings.Count - 1; i >= 0; i--)
        {
            var (swing, time) = _swings[i];
            time += seconds;
            float phase = time * swing.Speed / MathF.Tau;
            if (phase >= swing.Count || swing.Speed <= 0)
            {
                _swings.RemoveAt(i);
                swing.Ended?.Invoke();
                continue;
            }
            _swings[i] = (swing, time);
            float strength = MathF.Sin(phase * MathF.Tau) * swing.Strength * MathF.Pow(1 - swing.Decay, (int)phase);
            shift += swing.Shift * strength;
            turn += swing.Turn * strength;
            WindowShift += new Vector2(swing.Shift.X, swing.Shift.Y) * (strength * swing.Windows);
        }
        return (shift, turn);
    }
}
