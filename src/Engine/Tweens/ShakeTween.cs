/*
 * Moves a node's local position along a table of offsets around a stored rest position. Prepare
 * rolls the table once, when the delay ends, and Apply interpolates in it. A newer shake of the
 * same node makes this one restore the rest position before its own Prepare reads it.
 */
using System.Numerics;

namespace Orrin.Engine.Tweens;

internal sealed class ShakeTween(Node node, double seconds, Vector3 strength, int swings, float randomness) : Tween(node, seconds)
{
    /// <summary>
    /// The first and last entries stay zero, so the shake starts and ends at rest.
    /// </summary>
    private readonly Vector3[] _offsets = new Vector3[swings + 2];
    private Vector3 _restPosition;

    internal override bool ChangesSameValue(Tween other) => other is ShakeTween shake && ReferenceEquals(shake.Target, Target);

    /// <summary>Restores the position, so that the next shake starts from there.</summary>
    internal override void StopForNewer()
    {
        base.StopForNewer();
        node.LocalPosition = _restPosition;
    }

    private protected override void Prepare()
    {
        _restPosition = node.LocalPosition;
        float angle = Random.Shared.NextSingle() * 360;
        for (int i = 1; i < _offsets.Length - 1; i++)
        {
            angle += 180 + (Random.Shared.NextSingle() * 2 - 1) * randomness;
            var (y, x) = MathF.SinCos(angle * Angles.DegreesToRadians);
            // Fades with each swing: with 10 swings the factor falls from 11/12 to 2/12.
            _offsets[i] = new Vector3(x, y, x) * strength * (1 - i / (float)_offsets.Length);
        }
    }

    private protected override void Apply(double progress)
    {
        float position = (float)Math.Clamp(progress, 0, 1) * (_offsets.Length - 1);
        // At progress 1 this picks the last pair, so index + 1 stays in the array.
        int index = Math.Min((int)position, _offsets.Length - 2);
        node.LocalPosition = _restPosition + Vector3.Lerp(_offsets[index], _offsets[index + 1], position - index);
    }
}
