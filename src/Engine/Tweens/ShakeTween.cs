using System.Numerics;

namespace Orrin.Engine.Tweens;

internal sealed class ShakeTween(Node node, double seconds, Vector3 strength, int swings, float randomness) : Tween(node, seconds)
{
    private readonly Vector3[] _turns = new Vector3[Math.Max(2, (int)(swings * seconds) + 1)];
    private Vector3 _place;

    internal override bool ChangesSame(Tween other) => other is ShakeTween shake && ReferenceEquals(shake.Target, Target);

    /// <summary>The next shake begins where this one did.</summary>
    internal override void GiveWay()
    {
        base.GiveWay();
        node.LocalPosition = _place;
    }

    private protected override void Begin()
    {
        _place = node.LocalPosition;
        float angle = Random.Shared.NextSingle() * 360;
        for (int i = 1; i < _turns.Length - 1; i++)
        {
            angle += 180 + (Random.Shared.NextSingle() * 2 - 1) * randomness;
            var (y, x) = MathF.SinCos(angle * Angles.DegreesToRadians);
            _turns[i] = new Vector3(x, y, x) * strength * (1 - i / (float)_turns.Length);
        }
    }

    private protected override void Show(double progress)
    {
        float turn = (float)Math.Clamp(progress, 0, 1) * (_turns.Length - 1);
        int last = Math.Min((int)turn, _turns.Length - 2);
        node.LocalPosition = _place + Vector3.Lerp(_turns[last], _turns[last + 1], turn - last);
    }
}
