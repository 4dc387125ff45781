using System.Numerics;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Units;

namespace Orrin.Client.Movement.Leaps;

/// <summary>The height in each fixed step.</summary>
public sealed partial class YMoveControl
{
    private const float StepSeconds = (float)Clock.StepLength;

    /// <summary>The rise ends this long before the highest point.</summary>
    private const float ApexSeconds = 0.04f;

    private const float LandingHeight = 0.1f;

    /// <summary>The lowest height for a plunging attack out of a fall.</summary>
    private const float MinPlungeHeight = 1;

    /// <summary>A unit that falls towards a place where it can't stand starts an automatic leap at this height above it.</summary>
    private const float AutoJumpHeight = 2;

    /// <summary>In a leap, a unit gets onto a bridge that is at most twice this far above it.</summary>
    private const float AirborneFloorReach = 0.25f;

    private const float PlungeSeconds = 0.1f;
    private const float DefaultGravity = 9.8f;

    private float _height;

    /// <summary>The highest point of the current curve, and its time.</summary>
    private float _apexHeight;
    private float _apexTime;
    private float _time;
    private float _gravity = DefaultGravity;

    /// <summary>The constant speed up a wall or down in a plunging attack.</summary>
    private float _verticalSpeed;
    private float _wallTop;
    private float _plungeEndHeight;

    /// <summary>Returns the position with its new height. Call it in every fixed step.</summary>
    public Vector3 MineFixedUpdate(Vector3 position)
    {
        if (_unit?.scene is not { } scene || _isHeld)
            return position;
        position.Y = moveStage switch
        {
            YMoveStage.Qinggong => ContinueLeap(position),
            YMoveStage.AttackDown => ContinuePlunge(position),
            _ => _height = GroundAt(position),
        };
        if (!scene.IsValidForUp(position, _unit.CanMoveHeight, _unit.ModelHeight, out float highest))
            position.Y = _height = highest;
        return position;
    }

    private void StartRise(QinggongInfo leap)
    {
        _time = 0;
        _apexTime = Math.Max(leap.perJumpTime - leap.getReadyTime, StepSeconds);
        _apexHeight = _height + leap.perJumpHeight;
        _verticalSpeed = leap.perJumpHeight / _apexTime;
        _wallTop = _height + _unit!.canWallUpHeight + _verticalSpeed * 0.5f;
        _gravity = leap.yUpMoveType == QinggongYMoveUpType.Jump ? 2 * leap.perJumpHeight / (_apexTime * _apexTime) : 0;
        OriRate = _gravity * _apexTime;
    }

    private void StartFall(float gravity)
    {
        (_time, _apexTime, _apexHeight) = (0, 0, _height);
        _gravity = gravity > 0 ? gravity : DefaultGravity;
        OriRate = 0;
    }

    /// <summary>Ends a leap with a plunging attack, which hits the ground a moment later.</summary>
    private void StartPlunge()
    {
        float depth = _height - GroundAt(_unit!.position);
        _verticalSpeed = -depth / PlungeSeconds;
        _plungeEndHeight = Math.Max(-_verticalSpeed * StepSeconds, 0.5f);
        qinggongCallback.ExecuteCalls(QinggongCallbackType.NormalEndCallback, true);
        ResetData();
        moveStage = YMoveStage.AttackDown;
    }

    private float ContinuePlunge(Vector3 position)
    {
        _height += _verticalSpeed * StepSeconds;
        float ground = GroundAt(position with { Y = _height });
        if (_height - ground >= _plungeEndHeight)
            return _height;
        moveStage = YMoveStage.Normal;
        qinggongCallback.ExecuteCalls(QinggongCallbackType.AttackDownEndCallbcak, position with { Y = ground });
        _height = ground;
        // The role couldn't walk away from the top of a stall or a fence.
        TryAutoJump(position);
        return ground;
    }

    private float ContinueLeap(Vector3 position)
    {
        if (curQinggongStage == QinggongStage.GetReady && (_readyTime -= StepSeconds) < 0)
            Enter(_nextStage);

        switch (curQinggongStage)
        {
            case QinggongStage.Sprint:
                if (_actor is { } actor && actor.runT != RunType.FastRun)
                    actor.AnimatorStateChange((int)IdleType.None, (int)RunType.FastRun);
                return _height = GroundAt(position);
            case QinggongStage.Normal or QinggongStage.GetReady:
                return _height;
            case QinggongStage.FlowDown:
                return ContinueFall(position);
            case QinggongStage.WallUp:
                return ContinueClimb();
        }

        if (_apexTime - _time <= ApexSeconds)
        {
            Enter(QinggongStage.FlowDown);
            return _height;
        }
        _time += StepSeconds;
        if (YMoveUpType == QinggongYMoveUpType.Jump)
            FollowCurve();
        // The ground may rise faster than the leap.
        return _height = Math.Max(_height, GroundBelow(position));
    }

    private float ContinueClimb()
    {
        _height += _verticalSpeed * StepSeconds;
        float left = _wallTop - _height;
        if (left < _verticalSpeed * 0.5f)
            _actor?.DoAction(ActionName.AC_QINGGONG_WALLUPEND, 1);
        if (left < LandingHeight)
            Enter(QinggongStage.FlowDown);
        return _height;
    }

    private float ContinueFall(Vector3 position)
    {
        _time += StepSeconds;
        FollowCurve();
        float ground = GroundBelow(position);
        float heightAboveGround = _height - ground;
        AnimateHeight(heightAboveGround);
        if (heightAboveGround < AutoJumpHeight && TryAutoJump(position))
            return _height;
        _canPlunge &= heightAboveGround >= MinPlungeHeight;
        if (heightAboveGround >= LandingHeight)
            return _height;
        Land();
        return _height = ground;
    }

    /// <summary>The animator prepares the landing near the ground.</summary>
    private void AnimateHeight(float heightAboveGround) => _actor?.mAnimator?.SetFloat(ActionName.AC_QINGGONG_HEIGHT, heightAboveGround);

    private void FollowCurve() => _height = _apexHeight - _gravity / 2 * (_time - _apexTime) * (_time - _apexTime);

    /// <summary>Starts an automatic leap at a position where a unit can fly but not stand.</summary>
    private bool TryAutoJump(Vector3 position)
    {
        if (_unit!.scene!.GetFloorCanFlowDown(position with { Y = _height }, _unit.CanMoveHeight, _unit.collisionSize, out int marker)
            || !TerrainConfig.GetWalkMarkForY(marker))
            return false;
        if (!GotoNextQinggongState(QinggongStage.AutoJump))
            return false;
        // The callback is called again when the leap itself starts. This early call lets the role move forward during the wind-up.
        qinggongCallback.ExecuteCalls(QinggongCallbackType.EnterStageCallback, GetQinggongInfo(QinggongStage.AutoJump));
        return true;
    }

    private float GroundAt(Vector3 position) => Sample(position, _unit!.CanMoveHeight);

    /// <summary>The ground below a unit in the air. Its reach is small, so that a leap below a bridge doesn't end on the bridge.</summary>
    private float GroundBelow(Vector3 position) => Sample(position, AirborneFloorReach);

    private float Sample(Vector3 position, float reach)
    {
        if (_unit?.scene is not { } scene)
            return position.Y;
        float height = scene.SampleHeight(position, out int reached, reach, interpolation: true);
        floor = reached;
        return height;
    }
}
