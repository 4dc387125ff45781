using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>Damped oscillations of the camera. Several add up.</summary>
internal sealed class CameraShake
{
    private readonly List<(Shake Shake, float Time)> _shakes = [];

    /// <param name="WindowShare">The part of the movement that the windows follow; 0 keeps them still.</param>
    public readonly record struct Shake(
        int Count, Vector3 Amplitude, Vector3 Angles, float Strength, float Speed, float Decay, float WindowShare, Action? Ended);

    /// <summary>How far the windows are off their position.</summary>
    public Vector2 WindowOffset { get; private set; }

    public void Start(Shake shake) => _shakes.Add((shake, 0));

    public void Stop()
    {
        _shakes.Clear();
        WindowOffset = default;
    }

    /// <summary>How far the camera is off its position and its angles after this step.</summary>
    public (Vector3 Position, Vector3 Angles) Advance(float seconds)
    {
        Vector3 position = default, angles = default;
        WindowOffset = default;
        for (int i = _shakes.Count - 1; i >= 0; i--)
        {
            var (shake, time) = _shakes[i];
            time += seconds;
            float cycles = time * shake.Speed / MathF.Tau;
            if (cycles >= shake.Count || shake.Speed <= 0)
            {
                _shakes.RemoveAt(i);
                shake.Ended?.Invoke();
                continue;
            }
            _shakes[i] = (shake, time);
            float strength = MathF.Sin(cycles * MathF.Tau) * shake.Strength * MathF.Pow(1 - shake.Decay, (int)cycles);
            position += shake.Amplitude * strength;
            angles += shake.Angles * strength;
            WindowOffset += new Vector2(shake.Amplitude.X, shake.Amplitude.Y) * (strength * shake.WindowShare);
        }
        return (position, angles);
    }
}
