/*
 * Turns a skill's projectile settings into effect nodes that fly. ExecuteProjectile stores the
 * caster and calls Shoot, which fixes each projectile's course as a Shot and launches it at once
 * or queues it for OnFrame. Launch loads the effect; once it has arrived, StartFlight places the
 * node, prepares its SkillProjectile and sets it off, except with WaitOrderShoot, where it stays
 * until ShootOrder. Caster and skill are fields that all shots share and that are read at launch,
 * not stored in the Shot.
 */
using System.Numerics;
using Orrin.Client.Presentation;

namespace Orrin.Client.Combat;

/// <summary>Shoots the projectiles of a model's skills. When the component ends, all projectiles that are still flying end too.</summary>
public sealed class FarSkillAttack : Component
{
    /// <summary>Projectiles that are released later wait at this distance from the caster.</summary>
    private const float WaitingDistance = 1.5f;

    /// <summary>
    /// A projectile that returns flies in a curve. The curve's control points are at the maximum flight distance, divided by this.
    /// </summary>
    private const float ControlPointDivisor = 1.5f;

    private const float MaxControlPointHeight = 2.5f;

    private readonly List<SkillProjectile> _projectiles = [];
    /// <summary>
    /// Times are absolute, on World.Clock. OnFrame looks only at the first entry, so a shot leaves
    /// after those queued before it.
    /// </summary>
    private readonly List<(double Time, Shot Shot)> _pendingShots = [];

    /// <summary>Increased when all projectiles are ended, so that those that are still loading are dropped.</summary>
    private int _generation;

    private Node _casterNode = null!;
    private CGameObject? _caster;
    private bool _isOwnRole;
    private SkillInfo? _skillInfo;

    /// <summary>The course of one projectile.</summary>
    /// <param name="ControlPoint">The control point of a curve.</param>
    /// <param name="Start">The start, if the projectile doesn't start at the caster.</param>
    private sealed record Shot(SkillProjectileInfo Info, Vector3 Forward, Vector3 Target, Vector3 ControlPoint = default,
        Vector3? Start = null);

    /// <summary>Shoots the projectiles of a skill.</summary>
    public void ExecuteProjectile(SkillProjectileInfo info, CGameObject caster, CGameObject? target, bool isMine)
    {
        if (caster.mVisualTrans.OrNull() is not { } body)
            return;
        // Projectiles of an earlier skill that were never released would otherwise go off with the
        // next ShootOrder.
        EndWaiting();
        (_casterNode, _caster, _isOwnRole) = (body, caster, isMine);
        Shoot(info, caster.Position, caster.Forward,
            info.projectileMoveMethod == ProjectileMoveMethod.DirectToTarget ? target ?? FindTarget(info) : target);
    }

    /// <summary>Shoots the projectiles of a model in a window. They hit nothing.</summary>
    public void ExecuteProjectile(SkillProjectileInfo info, Node caster)
    {
        (_casterNode, _caster, _isOwnRole) = (caster, null, false);
        Shoot(info, caster.Position, caster.Forward, null);
    }

    /// <summary>Releases the projectiles that are waiting.</summary>
    public void ShootOrder()
    {
        foreach (var waiting in _projectiles.FindAll(static projectile => projectile.IsWaiting))
            waiting.MakeActive();
    }

    public void EndAll()
    {
        // Effects that are still loading are not in _projectiles. Their callbacks hold the old
        // number, see the difference and destroy the node.
        _generation++;
        _pendingShots.Clear();
        // Loops over a copy, because a call of Remove during End would change the list and break
        // the enumeration.
        foreach (var projectile in _projectiles.ToArray())
            projectile.End();
        _projectiles.Clear();
    }

    protected override void OnFrame()
    {
        while (_pendingShots.Count > 0 && _pendingShots[0].Time <= World.Clock.Time)
        {
            var shot = _pendingShots[0].Shot;
            _pendingShots.RemoveAt(0);
            Launch(shot);
        }
    }

    protected override void OnDestroyed() => EndAll();

    internal void Remove(SkillProjectile projectile) => _projectiles.Remove(projectile);

    /// <summary>Ends the projectiles that are still waiting for their release.</summary>
    private void EndWaiting()
    {
        foreach (var waiting in _projectiles.FindAll(static projectile => projectile.IsWaiting))
            waiting.End();
    }

    private CGameObject? FindTarget(SkillProjectileInfo info) =>
        _isOwnRole && SkillControl.GetSkillInfo(info.skillId) is { } skill ? SkillControl.CheckAtkobj(skill) : null;

    private void Shoot(SkillProjectileInfo info, Vector3 from, Vector3 facing, CGameObject? target)
    {
        _skillInfo = SkillControl.GetSkillInfo(info.skillId);
        // Flattening comes before normalizing, so that the direction has length 1 and can be
        // multiplied by distances: (0, 0.6, 0.8) becomes (0, 0, 1).
        var forward = Vector3.Normalize(info.lockProjectileUpDown ? facing with { Y = 0 } : facing);
        // WaitOrderShoot launches everything at once. Otherwise the delays add up: 0.2 at first
        // and 0.1 between send three projectiles off after 0.2, 0.3 and 0.4 seconds.
        double delay = info.projectileMoveMethod == ProjectileMoveMethod.WaitOrderShoot ? 0 : info.projectileCreateDelay;
        for (int i = 0; i < info.maxEffects; i++)
        {
            // The target position is taken now, so a queued shot is aimed at where the target
            // stood when the skill was used.
            var shot = CreateShot(info, from, forward, target, i);
            if (delay <= 0)
                Launch(shot);
            else
                _pendingShots.Add((World.Clock.Time + delay, shot));
            delay += info.projectileMoveMethod == ProjectileMoveMethod.WaitOrderShoot ? 0 : info.projectileCreateDelayBetween;
        }
    }

    private Shot CreateShot(SkillProjectileInfo info, Vector3 from, Vector3 forward, CGameObject? target, int index)
    {
        float maxDistance = info.maxFlightDistance;
        float angle = AngleOf(info, index);
        switch (info.projectileMoveMethod)
        {
            case ProjectileMoveMethod.AngledFromEach:
                return new(info, Rotate(forward, angle), StartOf(info, forward) + Rotate(forward, angle) * maxDistance);
            case ProjectileMoveMethod.DirectToTarget:
                // With a target, hitHeightPercentage / 100 is added to its height: 150 aims 1.5
                // above its position. Without one, the aim is straight ahead at the skill's range.
                var targetPosition = target != null
                    ? target.Position + new Vector3(0, info.hitHeightPercentage / 100f, 0)
                    : from + forward * (_skillInfo?.AtkDistance ?? maxDistance) + new Vector3(0, info.projectileCreateOffset.Y, 0);
                float distance = target != null ? Vector3.Distance(from, target.Position) : maxDistance;
                // The control point is half the distance away, turned by the angle, so that curves
                // fan out and meet at the target: at distance 8 it is 4 from the caster.
                return new(info, forward, targetPosition, from + Rotate(forward, angle) * (distance * 0.5f));
            case ProjectileMoveMethod.WaitOrderShoot:
                return new(info, forward,
                    from + forward * maxDistance, from + forward * (maxDistance / 2), from + Rotate(forward, angle) * WaitingDistance);
            case ProjectileMoveMethod.UpDown:
                var center = from + forward * (_skillInfo?.AtkDistance ?? maxDistance);
                var start = center + new Vector3(RandomOffset(info), info.height, RandomOffset(info));
                // The target is the random start lowered to the caster's height, so the projectile
                // falls straight down.
                return new(info, -Vector3.UnitY, start with { Y = from.Y }, Start: start);
            default:
                return new(info, forward,
                    target != null && info.bezierT != BezierT.QuadraticBezier ? target.Position : from + forward * maxDistance);
        }
    }

    /// <summary>
    /// Spreads projectiles from minus half of targetingAngle to plus half: 90 degrees and 4
    /// projectiles give -45, -15, 15 and 45. With moveMethod_b_opt the index doesn't count and any
    /// angle in that range can come up. With bRandomAngle each projectile draws its own first
    /// angle, and the steps are still added.
    /// </summary>
    private static float AngleOf(SkillProjectileInfo info, int index)
    {
        int half = info.targetingAngle / 2;
        if (info.moveMethod_b_opt)
            return (Random.Shared.NextSingle() * 2 - 1) * half;
        float firstAngle = info.bRandomAngle ? (Random.Shared.NextSingle() * 2 - 1) * half : -half;
        return firstAngle + (info.maxEffects > 1 ? index * (info.targetingAngle / (info.maxEffects - 1)) : 0);
    }

    /// <summary>
    /// Gives whole units without the upper end: a radius of 3 yields -3 to 2. Next would throw for
    /// a negative radius, which the check turns into 0.
    /// </summary>
    private static int RandomOffset(SkillProjectileInfo info) =>
        info.targetingRadius > 0 ? Random.Shared.Next(-info.targetingRadius, info.targetingRadius) : 0;

    private static Vector3 Rotate(Vector3 direction, float degrees) =>
        Vector3.Transform(direction, Quaternion.CreateFromAxisAngle(Vector3.UnitY, degrees * Angles.DegreesToRadians));

    /// <summary>
    /// A tagged node of the caster wins over the offset, which applies if the tag is empty or not
    /// found. X runs along the caster's right, Y straight up and Z along the given direction.
    /// </summary>
    private Vector3 StartOf(SkillProjectileInfo info, Vector3 forward)
    {
        if (info.projectileCreateAtTagged.Length > 0 && _casterNode.FindTag(info.projectileCreateAtTagged) is { } anchor)
            return anchor.Position;
        var offset = info.projectileCreateOffset;
        return _casterNode.Position + _casterNode.Right * offset.X + Vector3.UnitY * offset.Y + forward * offset.Z;
    }

    private void Launch(Shot shot)
    {
        if (_casterNode == null)
            return;
        var info = shot.Info;
        string effect = info.effectId;
        if (_caster?.GetIsEnchantEff(effect) == true && !effect.Contains("+SpecAdd"))
            effect += "+SpecRpl";
        if (EffectControl.GetEffectInfo(effect) == null)
            MissingSkill.Log(info.Id, $"throws an unknown effect (\"{effect}\")");
        int generation = _generation;
        EffectControl.LoadEffectAsset(effect, args =>
        {
            if (args[0] is not Node node)
                return;
            // The effect can arrive after EndAll, which couldn't reach this node because it isn't
            // in _projectiles yet.
            if (generation != _generation || IsDestroyed || _casterNode == null)
                EffectControl.DestroyEffect(node);
            else
                StartFlight(node, effect, shot);
        }, ignore: true);
    }

    private void StartFlight(Node node, string effect, Shot shot)
    {
        var info = shot.Info;
        // Computed only now, so the projectile starts from where the caster is once the effect has
        // loaded.
        var start = StartOf(info, shot.Forward);
        var target = shot.Target;
        switch (info.projectileMoveMethod)
        {
            case ProjectileMoveMethod.WaitOrderShoot:
                start = shot.Start!.Value with { Y = start.Y };
                break;
            case ProjectileMoveMethod.UpDown:
                start = shot.Start!.Value;
                break;
        }
        // Keeps the flight level at the start height. The two exceptions need the target height
        // that CreateShot gave them.
        if (info.projectileMoveMethod is not (ProjectileMoveMethod.UpDown or ProjectileMoveMethod.DirectToTarget))
            target.Y = start.Y;

        (node.Position, node.Rotation) = (start, Angles.LookAlong(shot.Forward));
        node.SetLayerRecursively(Scene.GameLayer.Layer_Effect);
        var projectile = node.GetOrAddComponent<SkillProjectile>();
        projectile.Prepare(this, info, _skillInfo, _isOwnRole, target,
            info.bezierT == BezierT.QuadraticBezier ? CreateCurve(shot, start, target) : []);
        _projectiles.Add(projectile);
        if (_caster != null)
            EffectControl.AddEffectGo(_caster, effect, node);
        if (info.projectileMoveMethod != ProjectileMoveMethod.WaitOrderShoot)
            projectile.MakeActive();
    }

    /// <summary>The control points of a curve, four for each segment.</summary>
    private Vector3[] CreateCurve(Shot shot, Vector3 start, Vector3 target)
    {
        if (!shot.Info.bFlyBack)
        {
            var controlPoint = shot.ControlPoint with { Y = start.Y + Random.Shared.NextSingle() * MaxControlPointHeight };
            return [start, controlPoint, controlPoint, target];
        }

        int half = shot.Info.targetingAngle / 2;
        float controlDistance = shot.Info.maxFlightDistance / ControlPointDivisor;
        // With a targetingAngle of 60 and a maxFlightDistance of 9, the points are 6 from the
        // start, 30 degrees to either side. The first segment goes out by one, the second comes
        // back by the other and ends at the start.
        var (right, left) = (start + Rotate(shot.Forward, half) * controlDistance, start + Rotate(shot.Forward, -half) * controlDistance);
        return [start, right, right, target, target, left, left, start];
    }
}
