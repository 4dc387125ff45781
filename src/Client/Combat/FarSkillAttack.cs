using System.Numerics;
using Orrin.Client.Presentation;

namespace Orrin.Client.Combat;

/// <summary>Shoots the projectiles of a model's skills. When the component ends, all projectiles that are still flying end too.</summary>
public sealed class FarSkillAttack : Component
{
    /// <summary>How far in front of the caster those projectiles wait that are released later.</summary>
    private const float WaitingDistance = 1.5f;

    /// <summary>The part of a flight there and back at which the curve is widest.</summary>
    private const float Widest = 1.5f;

    private const float Arch = 2.5f;

    private readonly List<SkillProjectile> _skillProjectiles = [];
    private readonly List<(double Time, Shot Shot)> _due = [];

    /// <summary>Goes up when all projectiles are ended, so that those that are still loading are dropped.</summary>
    private int _ends;

    private Node _owner = null!;
    private CGameObject? _cObj;
    private bool _bMyRole;
    private SkillInfo? _skillInfo;

    /// <summary>The course of one projectile.</summary>
    /// <param name="Middle">The point at which a curve bends.</param>
    /// <param name="Place">Where it starts, if not at the caster's hand.</param>
    private sealed record Shot(SkillProjectileInfo Info, Vector3 Forward, Vector3 Target, Vector3 Middle = default, Vector3? Place = null);

    /// <summary>Shoots the projectiles of a skill.</summary>
    public void ExecuteProjectile(SkillProjectileInfo info, CGameObject caster, CGameObject? target, bool isMine)
    {
        if (caster.mVisualTrans.OrNull() is not { } body)
            return;
        EndWaiting();
        (_owner, _cObj, _bMyRole) = (body, caster, isMine);
        Shoot(info, caster.Position, caster.Forward,
            info.projectileMoveMethod == ProjectileMoveMethod.DirectToTarget ? target ?? FindTarget(info) : target);
    }

    /// <summary>The same for a model in a window, where nobody can be hit.</summary>
    public void ExecuteProjectile(SkillProjectileInfo info, Node caster)
    {
        (_owner, _cObj, _bMyRole) = (caster, null, false);
        Shoot(info, caster.Position, caster.Forward, null);
    }

    /// <summary>Releases the projectiles that are waiting.</summary>
    public void ShootOrder()
    {
        foreach (var waiting in _skillProjectiles.FindAll(static projectile => projectile.IsWaiting))
            waiting.MakeActive();
    }

    /// <summary>Ends all projectiles.</summary>
    public void EndAll()
    {
        _ends++;
        _due.Clear();
        foreach (var projectile in _skillProjectiles.ToArray())
            projectile.End();
        _skillProjectiles.Clear();
    }

    protected override void OnFrame()
    {
        while (_due.Count > 0 && _due[0].Time <= World.Clock.Time)
        {
            var shot = _due[0].Shot;
            _due.RemoveAt(0);
            Launch(shot);
        }
    }

    protected override void OnDestroyed() => EndAll();

    internal void Forget(SkillProjectile projectile) => _skillProjectiles.Remove(projectile);

    /// <summary>Ends the waiting projectiles, which nothing will release any more.</summary>
    private void EndWaiting()
    {
        foreach (var waiting in _skillProjectiles.FindAll(static projectile => projectile.IsWaiting))
            waiting.End();
    }

    private CGameObject? FindTarget(SkillProjectileInfo info) =>
        _bMyRole && SkillControl.GetSkillInfo(info.skillId) is { } skill ? SkillControl.CheckAtkobj(skill) : null;

    private void Shoot(SkillProjectileInfo info, Vector3 from, Vector3 facing, CGameObject? target)
    {
        _skillInfo = SkillControl.GetSkillInfo(info.skillId);
        var forward = Vector3.Normalize(info.lockProjectileUpDown ? facing with { Y = 0 } : facing);
        double delay = info.projectileMoveMethod == ProjectileMoveMethod.WaitOrderShoot ? 0 : info.projectileCreateDelay;
        for (int i = 0; i < info.maxEffects; i++)
        {
            var shot = Aim(info, from, forward, target, i);
            if (delay <= 0)
                Launch(shot);
            else
                _due.Add((World.Clock.Time + delay, shot));
            delay += info.projectileMoveMethod == ProjectileMoveMethod.WaitOrderShoot ? 0 : info.projectileCreateDelayBetween;
        }
    }

    private Shot Aim(SkillProjectileInfo info, Vector3 from, Vector3 forward, CGameObject? target, int index)
    {
        float reach = info.maxFlightDistance;
        float angle = AngleOf(info, index);
        switch (info.projectileMoveMethod)
        {
            case ProjectileMoveMethod.AngledFromEach:
                return new(info, Turned(forward, angle), StartOf(info, forward) + Turned(forward, angle) * reach);
            case ProjectileMoveMethod.DirectToTarget:
                var aim = target != null
                    ? target.Position + new Vector3(0, info.hitHeightPercentage / 100f, 0)
                    : from + forward * (_skillInfo?.AtkDistance ?? reach) + new Vector3(0, info.projectileCreateOffset.Y, 0);
                float way = target != null ? Vector3.Distance(from, target.Position) : reach;
                return new(info, forward, aim, from + Turned(forward, angle) * (way * 0.5f));
            case ProjectileMoveMethod.WaitOrderShoot:
                return new(info, forward,
                    from + forward * reach, from + forward * (reach / 2), from + Turned(forward, angle) * WaitingDistance);
            case ProjectileMoveMethod.UpDown:
                var middle = from + forward * (_skillInfo?.AtkDistance ?? reach);
                var place = middle + new Vector3(Scatter(info), info.height, Scatter(info));
                return new(info, -Vector3.UnitY, place with { Y = from.Y }, Place: place);
            default:
                return new(info, forward,
                    target != null && info.bezierT != BezierT.QuadraticBezier ? target.Position : from + forward * reach);
        }
    }

    private static float AngleOf(SkillProjectileInfo info, int index)
    {
        int half = info.targetingAngle / 2;
        if (info.moveMethod_b_opt)
            return (Random.Shared.NextSingle() * 2 - 1) * half;
        float first = info.bRandomAngle ? (Random.Shared.NextSingle() * 2 - 1) * half : -half;
        return first + (info.maxEffects > 1 ? index * (info.targetingAngle / (info.maxEffects - 1)) : 0);
    }

    private static int Scatter(SkillProjectileInfo info) =>
        info.targetingRadius > 0 ? Random.Shared.Next(-info.targetingRadius, info.targetingRadius) : 0;

    private static Vector3 Turned(Vector3 direction, float degrees) =>
        Vector3.Transform(direction, Quaternion.CreateFromAxisAngle(Vector3.UnitY, degrees * Angles.DegreesToRadians));

    private Vector3 StartOf(SkillProjectileInfo info, Vector3 forward)
    {
        if (info.projectileCreateAtTagged.Length > 0 && _owner.FindTag(info.projectileCreateAtTagged) is { } hand)
            return hand.Position;
        var offset = info.projectileCreateOffset;
        return _owner.Position + _owner.Right * offset.X + Vector3.UnitY * offset.Y + forward * offset.Z;
    }

    private void Launch(Shot shot)
    {
        if (_owner == null)
            return;
        var info = shot.Info;
        string effect = info.effectId;
        if (_cObj?.GetIsEnchantEff(effect) == true && !effect.Contains("+SpecAdd"))
            effect += "+SpecRpl";
        if (EffectControl.GetEffectInfo(effect) == null)
            MissingSkill.Tell(info.Id, $"throws an unknown effect (\"{effect}\")");
        int ends = _ends;
        EffectControl.LoadEffectAsset(effect, args =>
        {
            if (args[0] is not Node node)
                return;
            if (ends != _ends || IsDestroyed || _owner == null)
                EffectControl.DestroyEffect(node);
            else
                Place(node, effect, shot);
        }, ignore: true);
    }

    private void Place(Node node, string effect, Shot shot)
    {
        var info = shot.Info;
        var start = StartOf(info, shot.Forward);
        var target = shot.Target;
        switch (info.projectileMoveMethod)
        {
            case ProjectileMoveMethod.WaitOrderShoot:
                start = shot.Place!.Value with { Y = start.Y };
                break;
            case ProjectileMoveMethod.UpDown:
                start = shot.Place!.Value;
                break;
        }
        if (info.projectileMoveMethod is not (ProjectileMoveMethod.UpDown or ProjectileMoveMethod.DirectToTarget))
            target.Y = start.Y;

        (node.Position, node.Rotation) = (start, Angles.LookAlong(shot.Forward));
        node.SetLayerRecursively(Scene.GameLayer.Layer_Effect);
        var projectile = node.GetOrAddComponent<SkillProjectile>();
        projectile.Prepare(this, info, _skillInfo, _bMyRole, target,
            info.bezierT == BezierT.QuadraticBezier ? Curve(shot, start, target) : []);
        _skillProjectiles.Add(projectile);
        if (_cObj != null)
            EffectControl.AddEffectGo(_cObj, effect, node);
        if (info.projectileMoveMethod != ProjectileMoveMethod.WaitOrderShoot)
            projectile.MakeActive();
    }

    /// <summary>The points of a curve, for pieces that are each defined by four points.</summary>
    private Vector3[] Curve(Shot shot, Vector3 start, Vector3 target)
    {
        if (!shot.Info.bFlyBack)
        {
            var over = shot.Middle with { Y = start.Y + Random.Shared.NextSingle() * Arch };
            return [start, over, over, target];
        }

        int half = shot.Info.targetingAngle / 2;
        float wide = shot.Info.maxFlightDistance / Widest;
        var (right, left) = (start + Turned(shot.Forward, half) * wide, start + Turned(shot.Forward, -half) * wide);
        return [start, right, right, target, target, left, left, start];
    }
}
