/*
 * Scales the angles by progress before making a rotation, so 360 degrees is a full turn;
 * interpolated quaternions would stand still.
 */
using System.Numerics;

namespace Orrin.Engine.Tweens;

internal sealed class TurnTween(Node node, Vector3 degrees, double seconds) : Tween(node, seconds)
{
    private Quaternion _start;

    private protected override void Prepare() => _start = node.LocalRotation;

    private protected override void Apply(double progress) => node.LocalRotation = _start * Angles.FromEuler(degrees * (float)progress);
}
