using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Engine.Drawing.Effects;
using Orrin.Framework;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Combat;

/// <summary>Moves an effect in a straight line to a point each time it is shown. No effect uses it.</summary>
public sealed class Bullet : Component, IEffectPart
{
    private const float HeadHeight = 1.8f;

    private bool _isFlying;
    private Vector3 _targetPosition;

    /// <summary>Moves the start, along the effect's own axes.</summary>
    public Vector3 mOffsetPos { get; set; }

    public bool bSetOffsetY { get; set; } = true;

    /// <summary>
    /// The target position unless it flies to <see cref="mTarget"/>. If <see cref="TargetIsObj"/> is true, zero stands for straight ahead.
    /// </summary>
    public Vector3 mTarVec { get; set; }

    /// <summary>If false, it flies to <see cref="mTarVec"/> even if there is a <see cref="mTarget"/>.</summary>
    public bool TargetIsObj { get; set; } = true;

    public float Speed { get; set; } = 35;

    public float mfAttackDistance { get; set; } = 10;

    /// <summary>Whether the effect ends when it arrives.</summary>
    public bool AutoDestory { get; set; } = true;

    [NotStored]
    public CGameObject? mTarget { get; set; }

    /// <summary>Called once, when it arrives.</summary>
    public Action? Complete;
    public Action<CGameObject?>? CompleteWithParams;

    /// <summary>A point in front of a node, at the height of a head.</summary>
    public static Vector3 GetNoTargetDist(Node? node, float distance) =>
        node.OrNull()?.ToWorldPoint(new(0, HeadHeight, distance)) ?? Vector3.Zero;

    public static Vector3 GetNoTargetDist(Quaternion rotation, Vector3 position, Vector3 direction) =>
        position + Vector3.Transform(direction, rotation);

    public void Restart() => _isFlying = false;

    protected override void OnFrame()
    {
        if (!_isFlying)
            Aim();
        float step = Speed * (float)World.Clock.FrameTime;
        if (!MathUtils.Distance2DLessEqual(Node.Position, _targetPosition, step))
        {
            Node.Position += Node.Forward * step;
            return;
        }

        Node.Position = _targetPosition;
        Arrive();
    }

    private void Aim()
    {
        _isFlying = true;
        if (bSetOffsetY)
            Node.Position += new Vector3(0, HeadHeight, 0);
        Node.Position = Node.ToWorldPoint(mOffsetPos);
        _targetPosition = !TargetIsObj ? mTarVec
            : mTarget != null ? mTarget.Position + new Vector3(0, HeadHeight, 0)
            : mTarVec != default ? mTarVec
            : GetNoTargetDist(Node, mfAttackDistance);
        Node.LookAt(_targetPosition);
    }

    private void Arrive()
    {
        var (complete, completeWithParams, target) = (Complete, CompleteWithParams, mTarget);
        (Complete, CompleteWithParams, mTarget) = (null, null, null);
        complete?.Invoke();
        completeWithParams?.Invoke(target);
        if (AutoDestory)
            EffectControl.DestroyEffect(Node);
    }
}
