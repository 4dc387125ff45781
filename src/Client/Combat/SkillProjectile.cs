/*
 * Flies an effect from its node's position to a target, straight or along a curve, and reports the
 * enemies that the own role's projectiles touch. Prepare stores the data and leaves the projectile
 * waiting; MakeActive then starts the flight. From then on, OnFrame moves it, looks for hits and
 * calls Arrive at the end of the path. Arrive and the death of the role both lead to End, which
 * detaches the projectile from its shooter and destroys its node.
 */
using System.Numerics;
using Orrin.Client.Presentation;

namespace Orrin.Client.Combat;

/// <summary>A flying effect of a skill. Those of other players hit nothing here: the server reports their hits.</summary>
public sealed class SkillProjectile : Component
{
    private const int PointsPerCurveSegment = 4;
    private const float MinSpeed = 1;

    private readonly HashSet<CGameObject> _alreadyHit = [];
    private readonly List<CGameObject> _newTargets = [];

    private FarSkillAttack? _fsa;
    private SkillProjectileInfo _info = new();
    private SkillInfo? _skill;
    private bool _isOwnRole;
    private Vector3 _start;
    private Vector3 _targetPosition;
    private Vector3[] _curvePoints = [];
    private double _elapsedSeconds;
    private double _flightSeconds;
    private bool _hasTurned;
    private bool _isInUse;

    /// <summary>The index of the latest hit by the role's projectiles; -1 when their skill begins.</summary>
    public static int hitIndex { get; set; } = -1;

    /// <summary>Whether it waits in the air until it is released.</summary>
    public bool IsWaiting => _isInUse && !Enabled;

    public void Prepare(FarSkillAttack shooter, SkillProjectileInfo info, SkillInfo? skill, bool isMine, Vector3 target, Vector3[] curve)
    {
        (_fsa, _info, _skill, _isOwnRole) = (shooter, info, skill, isMine);
        (_targetPosition, _curvePoints) = (target, curve);
        (_isInUse, Enabled) = (true, false);
    }

    /// <summary>Starts the flight.</summary>
    public void MakeActive()
    {
        // The start is read here and not in Prepare, so the node may still be moved while the
        // projectile waits.
        _alreadyHit.Clear();
        (_start, _elapsedSeconds, _hasTurned, Enabled) = (Node.Position, 0, false, true);
        // The straight distance sets the time for curves too. A distance of 12 at speed 6 takes 2
        // seconds; at speed 0, MinSpeed applies and it takes 12.
        _flightSeconds = Vector3.Distance(_start, _targetPosition) / Math.Max(_info.projectileMoveSpeed, MinSpeed);
        if (_targetPosition != _start)
            Node.LookAt(_targetPosition);
    }

    /// <summary>Ends the flight. Further calls do nothing.</summary>
    public void End()
    {
        if (!_isInUse)
            return;
        (_isInUse, Enabled) = (false, false);
        _fsa.OrNull()?.Remove(this);
        EffectControl.DestroyEffect(Node);
    }

    protected override void OnFrame()
    {
        if (!_isInUse || _info.bezierT == BezierT.None)
            return;
        _elapsedSeconds += World.Clock.FrameTime;
        // Without any distance, progress is 1 at once, so the projectile arrives in its first
        // frame.
        float progress = _flightSeconds > 0 ? (float)Math.Min(_elapsedSeconds / _flightSeconds, 1) : 1;
        bool isStraight = _info.bezierT == BezierT.LinearBezier;
        if (isStraight)
            Node.Position = Vector3.Lerp(_start, _targetPosition, progress * (2 - progress)); // ease out
        else
            FollowCurve(progress);

        if (_info.bFlyBack && !_hasTurned && progress > 0.5f)
        {
            // On the way back it can hit the same targets again.
            _hasTurned = true;
            _alreadyHit.Clear();
        }
        // A curve that doesn't fly back hits only at its end, while the other flights are checked
        // in each frame.
        if (isStraight || _info.bFlyBack || progress >= 1)
            CheckCollision();
        // CheckCollision may have ended the flight already. Without the second condition, the
        // ground effect would play twice.
        if (progress >= 1 && _isInUse)
            Arrive();
    }

    private void Arrive()
    {
        if (_info.goundEffectId.Length > 0)
            EffectControl.PlayPosEffect(_info.goundEffectId, Node.Position, destroyTime: 2);
        End();
    }

    private void FollowCurve(float progress)
    {
        int segmentCount = _curvePoints.Length / PointsPerCurveSegment;
        float curvePosition = progress * segmentCount;
        // With 8 points there are 2 segments: progress 0.75 gives position 1.5, which is segment 1
        // at t = 0.5. At progress 1 the position equals the segment count, and the limit keeps it
        // in the last segment at t = 1.
        int segment = Math.Min((int)curvePosition, segmentCount - 1);
        var points = _curvePoints.AsSpan(segment * PointsPerCurveSegment, PointsPerCurveSegment);
        float t = curvePosition - segment, rest = 1 - t;
        var next = rest * rest * rest * points[0] + 3 * rest * rest * t * points[1] + 3 * rest * t * t * points[2] + t * t * t * points[3];
        if (next != Node.Position)
            Node.LookAt(next);
        Node.Position = next;
    }

    private void CheckCollision()
    {
        if (!_isOwnRole)
            return;
        if (ObjectManager.mRole is not { Dead: false } role)
        {
            End();
            return;
        }

        _newTargets.Clear();
        // Add returns false for an enemy hit before, so each is reported once until the turn
        // clears the set.
        foreach (var enemy in SkillProcessControl.GetSkillTarget(_info.skillRange, Node.Position, Node.Forward, _skill, role))
            if (_alreadyHit.Add(enemy))
                _newTargets.Add(enemy);
        if (_newTargets.Count == 0)
            return;
        SkillProcessControl.ReportProjectileHits(role, _newTargets, _skill, _info.skillRange);
        if (_info.destroyProjectileOnHit)
            Arrive();
    }
}
