namespace Orrin.Engine.Tweens;

public abstract partial class Tween
{
    /// <summary>Hands over every value on the way from one number to another. It ends with the target.</summary>
    public static Tween Value(float from, float to, double seconds, Action<float> step, EngineObject? target = null) =>
        new ValueTween<Action<float>, float>(step, target, _ => from, static (step, value) => step(value), to, seconds, Blends.Float);

    /// <summary>Hands over whole numbers; the last one is exact.</summary>
    public static Tween Value(long from, long to, double seconds, Action<long> step, EngineObject? target = null) =>
        new ValueTween<Action<long>, long>(step, target, _ => from, static (step, value) => step(value), to, seconds, Blends.Whole);

    /// <summary>Does nothing for a while; its notices come all the same.</summary>
    public static Tween Wait(double seconds, EngineObject? target = null) =>
        new ValueTween<object?, float>(null, target, static _ => 0, static (_, _) => { }, 1, seconds, Blends.Float);

    /// <summary>Stops everything that changes the object, without completing it.</summary>
    public static void Stop(EngineObject target) => TweenRunner.Current.Stop(target);

    /// <summary>Whether something changes the object, or waits to.</summary>
    public static bool IsRunningOn(EngineObject target) => TweenRunner.Current.IsTweening(target);
}
