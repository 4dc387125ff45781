using System.Numerics;

namespace Orrin.Engine.Tweens;

/// <summary>Between two values.</summary>
internal delegate T Blend<T>(T from, T to, float part);

/// <summary>Moves one value of an object, or a free one, from where it is to where it should be.</summary>
internal sealed class ValueTween<TOwner, T>(
    TOwner owner, EngineObject? target, Func<TOwner, T> read, Action<TOwner, T> write, T to, double seconds, Blend<T> blend)
        : Tween(target, seconds)
{
    private T _from = default!;
    private T _to = to;
    private bool _isReversed;

    private object Owner => owner!;

    private Delegate Written => write;

    internal override bool ChangesSame(Tween other) =>
        owner is not null && other is ValueTween<TOwner, T> value && ReferenceEquals(value.Owner, Owner) && value.Written == Written;

    public override Tween From()
    {
        _isReversed = true;
        Remember();
        Show(0);
        return this;
    }

    private protected override void Begin()
    {
        if (!_isReversed)
            Remember();
    }

    private protected override void Show(double progress) => write(owner, blend(_from, _to, (float)progress));

    private void Remember()
    {
        _from = read(owner);
        if (_isReversed)
            (_from, _to) = (_to, _from);
    }
}

internal static class Blends
{
    public static readonly Blend<float> Float = static (from, to, part) => from + (to - from) * part;
    public static readonly Blend<long> Whole = static (from, to, part) => part >= 1 ? to
        : from + (long)Math.Round((to - (decimal)from) * (decimal)part);
    public static readonly Blend<Vector2> Vector2 = static (from, to, part) => from + (to - from) * part;
    public static readonly Blend<Vector3> Vector3 = static (from, to, part) => from + (to - from) * part;
    public static readonly Blend<Color> Color = Engine.Color.Lerp;
    public static readonly Blend<Quaternion> Turn = static (from, to, part) => Quaternion.Slerp(from, to, part);
}
