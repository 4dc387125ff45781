using System.Numerics;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Units;

namespace Orrin.Client.Movement.Leaps;

/// <summary>How the height changes in a step.</summary>
public sealed partial class YMoveControl
{
    private const float Step = (float)Clock.StepLength;

    /// <summary>A leap is over so shortly before its highest point.</summary>
    private const float Apex = 0.04f;

    private const float LandingHeight = 0.1f;

    /// <summary>Below this, a blow from the air makes no sense any more.</summary>
    private const float LowestStrike = 1;

    /// <summary>Above a place where nobody may land, the next leap begins here.</summary>
    private const float EscapeHeight = 2;

    /// <summary>As far as somebody may fall in a step.</summary>
    private const float AirReach = 0.25f;

    private const float StrikeTime = 0.1f;
    private const float EarthGravity = 9.8f;

    private float _height;

    /// <summary>The highest point of the curve that it follows, and when it is there.</summary>
    private float _apexHeight;
    private float _apexTime;
    private float _time;
    private float _gravity = EarthGravity;

    /// <summary>Up a wall or down with a blow, steadily.</summary>
    private float _climbSpeed;
    private float _wallTop;
    private float _strikeEnd;

    /// <summary>The place of the body at its new height. In every fixed step.</summary>
    public Vector3 MineFixedUpdate(Vector3 position)
    {
        if (_unit?.scene is not { } scene || _isHeld)
            return position;
        position.Y = moveStage switch
        {
            YMoveStage.Qinggong => LeapOn(position),
            YMoveStage.AttackDown => StrikeOn(position),
            _ => _height = GroundAt(position),
        };
        if (!scene.IsValidForUp(position, _unit.CanMoveHeight, _unit.ModelHeight, out float highest))
            position.Y = _height = highest;
        return position;
    }

    private void Rise(QinggongInfo leap)
    {
        _time = 0;
        _apexTime = Math.Max(leap.perJumpTime - leap.getReadyTime, Step);
        _apexHeight = _height + leap.perJumpHeight;
        _climbSpeed = leap.perJumpHeight / _apexTime;
        _wallTop = _height + _unit!.canWallUpHeight + _climbSpeed * 0.5f;
        _gravity = leap.yUpMoveType == QinggongYMoveUpType.Jump ? 2 * leap.perJumpHeight / (_apexTime * _apexTime) : 0;
        OriRate = _gravity * _apexTime;
    }

    private void Drop(float gravity)
    {
        (_time, _apexTime, _apexHeight) = (0, 0, _height);
        _gravity = gravity > 0 ? gravity : EarthGravity;
        OriRate = 0;
    }

    /// <summary>Ends a leap with a blow that reaches the ground in a moment.</summary>
    private void StrikeDown()
    {
        float depth = _height - GroundAt(_unit!.position);
        _climbSpeed = -depth / StrikeTime;
        _strikeEnd = Math.Max(-_climbSpeed * Step, 0.5f);
        qinggongCallback.ExecuteCalls(QinggongCallbackType.NormalEndCallback, true);
        ResetData();
        moveStage = YMoveStage.AttackDown;
    }

    private float StrikeOn(Vector3 position)
    {
        _height += _climbSpeed * Step;
        float ground = GroundAt(position with { Y = _height });
        if (_height - ground >= _strikeEnd)
            return _height;
        moveStage = YMoveStage.Normal;
        qinggongCallback.ExecuteCalls(QinggongCallbackType.AttackDownEndCallbcak, position with { Y = ground });
        _height = ground;
        // From the top of a stall or a fence nobody could walk away.
        TryEscape(position);
        return ground;
    }

    private float LeapOn(Vector3 position)
    {
        if (curQinggongStage == QinggongStage.GetReady && (_readyTime -= Step) < 0)
            Enter(_next);

        switch (curQinggongStage)
        {
            case QinggongStage.Sprint:
                if (_actor is { } actor && actor.runT != RunType.FastRun)
                    actor.AnimatorStateChange((int)IdleType.None, (int)RunType.FastRun);
                return _height = GroundAt(position);
            case QinggongStage.Normal or QinggongStage.GetReady:
                return _height;
            case QinggongStage.FlowDown:
                return FallOn(position);
            case QinggongStage.WallUp:
                return ClimbOn();
        }

        if (_apexTime - _time <= Apex)
        {
            Enter(QinggongStage.FlowDown);
            return _height;
        }
        _time += Step;
        if (YMoveUpType == QinggongYMoveUpType.Jump)
            FollowCurve();
        // The ground may rise faster than the leap.
        return _height = Math.Max(_height, GroundBelow(position));
    }

    private float ClimbOn()
    {
        _height += _climbSpeed * Step;
        float left = _wallTop - _height;
        if (left < _climbSpeed * 0.5f)
            _actor?.DoAction(ActionName.AC_QINGGONG_WALLUPEND, 1);
        if (left < LandingHeight)
            Enter(QinggongStage.FlowDown);
        return _height;
    }

    private float FallOn(Vector3 position)
    {
        _time += Step;
        FollowCurve();
        float ground = GroundBelow(position);
        float above = _height - ground;
        ShowHeight(above);
        if (above < EscapeHeight && TryEscape(position))
            return _height;
        _canStrikeDown &= above >= LowestStrike;
        if (above >= LandingHeight)
            return _height;
        Land();
        return _height = ground;
    }

    /// <summary>Near the ground the body gets ready to land.</summary>
    private void ShowHeight(float above) => _actor?.mAnimator?.SetFloat(ActionName.AC_QINGGONG_HEIGHT, above);

    private void FollowCurve() => _height = _apexHeight - _gravity / 2 * (_time - _apexTime) * (_time - _apexTime);

    /// <summary>Leaps again by itself where one can fly but not stand.</summary>
    private bool TryEscape(Vector3 position)
    {
        if (_unit!.scene!.GetFloorCanFlowDown(position with { Y = _height }, _unit.CanMoveHeight, _unit.collisionSize, out int marker)
            || !TerrainConfig.GetWalkMarkForY(marker))
            return false;
        if (!GotoNextQinggongState(QinggongStage.AutoJump))
            return false;
        // Told already now, so that the player is carried on while he gathers himself.
        qinggongCallback.ExecuteCalls(QinggongCallbackType.EnterStageCallback, GetQinggongInfo(QinggongStage.AutoJump));
        return true;
    }

    private float GroundAt(Vector3 position) => Sample(position, _unit!.CanMoveHeight);

    /// <summary>Who leaps below a bridge isn't drawn up to it.</summary>
    private float GroundBelow(Vector3 position) => Sample(position, AirReach);

    private float Sample(Vector3 position, float reach)
    {
        if (_unit?.scene is not { } scene)
            return position.Y;
        float height = scene.SampleHeight(position, out int reached, reach, interpolation: true);
        floor = reached;
        return height;
    }
}
