using System.Numerics;

namespace Orrin.Client.Units.Mounts;

/// <summary>A wheel that turns with the distance it has rolled. Its radius is its height in its parent.</summary>
public sealed class Wheel : Component
{
    private Vector3 _last;
    private float _angle;

    protected override void OnLateFrame()
    {
        float rolled = Vector3.Dot(Node.Position - _last, Node.Parent!.Forward);
        _last = Node.Position;
        _angle = (_angle + rolled / Node.LocalPosition.Y) % MathF.Tau;
        Node.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, _angle);
    }
}
