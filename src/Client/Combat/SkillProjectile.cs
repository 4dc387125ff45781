using System.Numerics;
using Orrin.Client.Presentation;

namespace Orrin.Client.Combat;

/// <summary>Moves an effect to a point. The projectiles of the player's role hit everybody in their way.</summary>
public sealed class SkillProjectile : Component
{
    private const int PointsOfPiece = 4;
    private const float LeastSpeed = 1;

    private readonly HashSet<CGameObject> _hitList = [];
    private readonly List<CGameObject> _attackedTargets = [];

    private FarSkillAttack? _fsa;
    private SkillProjectileInfo _info = new();
    private SkillInfo? _skill;
    private bool _bMainPlayer;
    private Vector3 _start;
    private Vector3 _targetLocation;
    private Vector3[] _middlePoints = [];
    private double _time;
    private double _length;
    private bool _hasTurned;
    private bool _isOut;

    /// <summary>The number of the current skill's last hit, from 0, counted for all its projectiles together.</summary>
    public static int hitIndex { get; set; } = -1;

    /// <summary>Whether it waits in the air until it is released.</summary>
    public bool IsWaiting => _isOut && !Enabled;

    public void Prepare(FarSkillAttack thrower, SkillProjectileInfo info, SkillInfo? skill, bool isMine, Vector3 target, Vector3[] curve)
    {
        (_fsa, _info, _skill, _bMainPlayer) = (thrower, info, skill, isMine);
        (_targetLocation, _middlePoints) = (target, curve);
        (_isOut, Enabled) = (true, false);
    }

    /// <summary>Starts the flight.</summary>
    public void MakeActive()
    {
        _hitList.Clear();
        (_start, _time, _hasTurned, Enabled) = (Node.Position, 0, false, true);
        _length = Vector3.Distance(_start, _targetLocation) / Math.Max(_info.projectileMoveSpeed, LeastSpeed);
        if (_targetLocation != _start)
            Node.LookAt(_targetLocation);
    }

    /// <summary>Ends the flight. Further calls do nothing.</summary>
    public void End()
    {
        if (!_isOut)
            return;
        (_isOut, Enabled) = (false, false);
        _fsa.OrNull()?.Forget(this);
        EffectControl.DestroyEffect(Node);
    }

    protected override void OnFrame()
    {
        if (!_isOut || _info.bezierT == BezierT.None)
            return;
        _time += World.Clock.FrameTime;
        float progress = _length > 0 ? (float)Math.Min(_time / _length, 1) : 1;
        bool isStraight = _info.bezierT == BezierT.LinearBezier;
        if (isStraight)
            Node.Position = Vector3.Lerp(_start, _targetLocation, progress * (2 - progress)); // slower and slower
        else
            FollowCurve(progress);

        if (_info.bFlyBack && !_hasTurned && progress > 0.5f)
        {
            // On the way back it can hit the same targets again.
            _hasTurned = true;
            _hitList.Clear();
        }
        if (isStraight || _info.bFlyBack || progress >= 1)
            CheckCollision();
        if (progress >= 1 && _isOut)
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
        int pieces = _middlePoints.Length / PointsOfPiece;
        float place = progress * pieces;
        int piece = Math.Min((int)place, pieces - 1);
        var points = _middlePoints.AsSpan(piece * PointsOfPiece, PointsOfPiece);
        float t = place - piece, left = 1 - t;
        var next = left * left * left * points[0] + 3 * left * left * t * points[1] + 3 * left * t * t * points[2] + t * t * t * points[3];
        if (next != Node.Position)
            Node.LookAt(next);
        Node.Position = next;
    }

    private void CheckCollision()
    {
        if (!_bMainPlayer)
            return;
        if (ObjectManager.mRole is not { Dead: false } role)
        {
            End();
            return;
        }

        _attackedTargets.Clear();
        foreach (var met in SkillProcessControl.GetSkillTarget(_info.skillRange, Node.Position, Node.Forward, _skill, role))
            if (_hitList.Add(met))
                _attackedTargets.Add(met);
        if (_attackedTargets.Count == 0)
            return;
        SkillProcessControl.ReportProjectile(role, _attackedTargets, _skill, _info.skillRange);
        if (_info.destroyProjectileOnHit)
            Arrive();
    }
}
