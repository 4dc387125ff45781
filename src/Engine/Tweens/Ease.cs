namespace Orrin.Engine.Tweens;

/// <summary>The curves by which tweens gain and lose speed.</summary>
public enum Ease
{
    Linear,
    QuadIn,
    QuadOut,
    QuadInOut,
    CubicIn,
    CubicOut,
    CubicInOut,
    QuartIn,
    QuartOut,
    QuartInOut,
    QuintIn,
    QuintOut,
    QuintInOut,
    SineIn,
    SineOut,
    SineInOut,
    ExpoIn,
    ExpoOut,
    ExpoInOut,
    CircIn,
    CircOut,
    CircInOut,

    /// <summary>Goes back a little first.</summary>
    BackIn,

    /// <summary>Goes beyond its end and comes back.</summary>
    BackOut,
    BackInOut,
}

public static class EaseExtensions
{
    /// <summary>The progress of the value at a part of the time. Both go from 0 to 1, but the value may pass these limits.</summary>
    public static float At(this Ease ease, float time)
    {
        if (ease == Ease.Linear)
            return time;
        int family = ((int)ease - 1) / 3, variant = ((int)ease - 1) % 3;
        return variant switch
        {
            0 => In(family, time),
            1 => 1 - In(family, 1 - time),
            _ => time < 0.5f ? In(family, time * 2) / 2 : 1 - In(family, 2 - time * 2) / 2,
        };
    }

    private static float In(int family, float time) => family switch
    {
        0 => time * time,
        1 => time * time * time,
        2 => time * time * time * time,
        3 => time * time * time * time * time,
        4 => 1 - MathF.Cos(time * MathF.PI / 2),
        5 => time <= 0 ? 0 : MathF.Pow(2, 10 * (time - 1)),
        6 => 1 - MathF.Sqrt(Math.Max(0, 1 - time * time)),
        _ => time * time * (2.70158f * time - 1.70158f),
    };
}
