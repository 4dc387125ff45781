namespace Orrin.Engine.Tweens;

public abstract partial class Tween
{
    /// <summary>Passes the values from one number to another to a callback. It ends when the target is destroyed.</summary>
    public static Tween Value(float from, float to, double seconds, Action<float> step, EngineObject? target = null) =>
        new ValueTween<Action<float>, float>(step, target, _ => from, static (step, value) => step(value), to, seconds, Blends.Float);

    /// <summary>The same with integers. The end value is reached exactly.</summary>
    public static Tween Value(long from, long to, double seconds, Action<long> step, EngineObject? target = null) =>
        new ValueTween<Action<long>, long>(step, target, _ => from, static (step, value) => step(value), to, seconds, Blends.Whole);

    /// <summary>Only waits, and calls its callbacks.</summary>
    public static Tween Wait(double seconds, EngineObject? target = null) =>
        new ValueTween<object?, float>(null, target, static _ => 0, static (_, _) => { }, 1, seconds, Blends.Float);

    /// <summary>Stops all tweens of the object, without completing them.</summary>
    public static void Stop(EngineObject target) => TweenRunner.Current.Stop(target);

    /// <summary>Whether the object has tweens, also delayed ones.</summary>
    public static bool IsRunningOn(EngineObject target) => TweenRunner.Current.IsTweening(target);
}
