/*
 * Reads a start value through one delegate, blends it with the end value and writes the result
 * through another, so one class serves all kinds of values. Normally Prepare reads the start when
 * the delay ends; From reads it at once instead. Blends holds the interpolations that callers pass
 * in.
 */
using System.Numerics;

namespace Orrin.Engine.Tweens;

/// <summary>Interpolates between two values.</summary>
internal delegate T Blend<T>(T from, T to, float progress);

/// <summary>Changes a value of an object from its present value to another, or only passes changing values to a callback.</summary>
internal sealed class ValueTween<TOwner, T>(
    TOwner owner, EngineObject? target, Func<TOwner, T> read, Action<TOwner, T> write, T to, double seconds, Blend<T> blend)
        : Tween(target, seconds)
{
    private T _from = default!;
    private T _to = to;
    private bool _isReversed;

    private object Owner => owner!;

    private Delegate Writer => write;

    /// <summary>
    /// Compares the write delegates to tell values apart: tweens of the same owner replace each
    /// other only if they write through an equal delegate. Without an owner, as in a wait, nothing
    /// is replaced.
    /// </summary>
    internal override bool ChangesSameValue(Tween other) =>
        owner is not null && other is ValueTween<TOwner, T> value && ReferenceEquals(value.Owner, Owner) && value.Writer == Writer;

    public override Tween From()
    {
        // Must be set before StoreValues, which swaps the ends by it. It also keeps Prepare from
        // reading again, when the value has already jumped.
        _isReversed = true;
        StoreValues();
        Apply(0);
        return this;
    }

    private protected override void Prepare()
    {
        if (!_isReversed)
            StoreValues();
    }

    private protected override void Apply(double progress) => write(owner, blend(_from, _to, (float)progress));

    private void StoreValues()
    {
        _from = read(owner);
        if (_isReversed)
            (_from, _to) = (_to, _from);
    }
}

internal static class Blends
{
    public static readonly Blend<float> Float = static (from, to, progress) => from + (to - from) * progress;
    /// <summary>
    /// Decimal keeps the difference of two distant longs from overflowing. From 10 to 20, progress
    /// 0.26 gives 10 + 3 = 13.
    /// </summary>
    public static readonly Blend<long> Whole = static (from, to, progress) => progress >= 1 ? to
        : from + (long)Math.Round((to - (decimal)from) * (decimal)progress);
    public static readonly Blend<Vector2> Vector2 = static (from, to, progress) => from + (to - from) * progress;
    public static readonly Blend<Vector3> Vector3 = static (from, to, progress) => from + (to - from) * progress;
    public static readonly Blend<Color> Color = Engine.Color.Lerp;
    public static readonly Blend<Quaternion> Turn = static (from, to, progress) => Quaternion.Slerp(from, to, progress);
}
