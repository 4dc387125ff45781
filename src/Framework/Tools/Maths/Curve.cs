/*
 * Interpolates between neighbouring keyframes with a cubic Hermite polynomial; a curve without
 * keys gives 0.
 */
namespace Orrin.Framework.Tools.Maths;

public record struct CurveKey(float Time, float Value, float SlopeIn = 0, float SlopeOut = 0);

/// <summary>A value over time, smooth between its keyframes and constant outside.</summary>
public sealed class Curve
{
    /// <summary>In order of time.</summary>
    public List<CurveKey> Keys { get; set; } = [];

    public float Evaluate(float time)
    {
        if (Keys.Count == 0)
            return 0;
        // With keys in order, the strict comparison keeps length above zero even if two share a
        // time; -1 means no later key.
        int next = Keys.FindIndex(key => key.Time > time);
        if (next <= 0)
            return Keys[next < 0 ? ^1 : 0].Value;

        var (from, to) = (Keys[next - 1], Keys[next]);
        float length = to.Time - from.Time;
        float t = (time - from.Time) / length;
        float rest = 1 - t;
        // Slopes are per unit of time, so length scales them to t.
        return (rest * rest * (((1 + (2 * t)) * from.Value) + (t * length * from.SlopeOut)))
            + (t * t * (((3 - (2 * t)) * to.Value) - (rest * length * to.SlopeIn)));
    }
}
