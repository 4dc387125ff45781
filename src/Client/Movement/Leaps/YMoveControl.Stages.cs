/*
 * Drives a leap as a state machine over curQinggongStage, with Enter as the gate for stage
 * changes. A leap begins when GotoNextQinggongState stores _nextStage and enters GetReady;
 * ContinueLeap counts _readyTime down once per fixed step and then enters the stored stage. Leap
 * and Fall set up the curve from the shared _height, and Land or a plunge resets everything.
 * Callbacks run synchronously in the middle of these changes, so their place in each method
 * matters.
 */
using Orrin.Client.Units;

namespace Orrin.Client.Movement.Leaps;

/// <summary>The stages of a leap: wind-up, rise, and then either the next leap or the fall.</summary>
public sealed partial class YMoveControl
{
    /// <summary>The upcoming leap during its wind-up, then the current one.</summary>
    private QinggongStage _nextStage;
    private float _readyTime;
    private bool _isAfterSprint;
    /// <summary>
    /// Set at wind-up; ContinueFall clears it once the fall is less than 1 above the ground, and it
    /// stays cleared until the next wind-up.
    /// </summary>
    private bool _canPlunge;

    public YMoveStage moveStage { get; private set; }

    public QinggongStage curQinggongStage { get; private set; }

    public QinggongYMoveUpType YMoveUpType { get; private set; }

    private bool IsOnGroundOrFalling => curQinggongStage is QinggongStage.Normal or QinggongStage.FlowDown;

    /// <summary>False if the stage can't follow the current one.</summary>
    public bool SetYMoveStage(YMoveStage stage)
    {
        switch (stage)
        {
            case YMoveStage.Qinggong when moveStage != YMoveStage.Normal:
            case YMoveStage.AttackDown when moveStage != YMoveStage.Qinggong:
                return false;
            case YMoveStage.AttackDown:
                // StartPlunge sets moveStage itself, after its ResetData has put it back to
                // Normal.
                StartPlunge();
                return true;
            default:
                moveStage = stage;
                return true;
        }
    }

    private bool Enter(QinggongStage stage)
    {
        if (stage == curQinggongStage)
            return false;
        switch (stage)
        {
            case QinggongStage.Normal:
                ResetData();
                // False although the reset happened: ForceToState would otherwise set moveStage
                // back to Qinggong.
                return false;
            case QinggongStage.GetReady:
                GetReady();
                return true;
            case QinggongStage.Sprint:
                curQinggongStage = stage;
                YMoveUpType = QinggongYMoveUpType.None;
                return true;
            case QinggongStage.FlowDown:
                return Fall();
            default:
                // A leap starts only out of a wind-up, so ForceToState can't start one directly.
                return curQinggongStage == QinggongStage.GetReady && Leap(stage);
        }
    }

    private void GetReady()
    {
        curQinggongStage = QinggongStage.GetReady;
        _canPlunge = true;
        _readyTime = 0;
        _actor?.mAnimator?.ResetTrigger(ActionName.AC_QINGGONG_FLOWDOWN);
        if (_nextStage is QinggongStage.FirstUp or QinggongStage.SpeFirstUp && _unit != null)
            _height = GroundAt(_unit.position);
        // With _readyTime still 0, the next ContinueLeap takes it below zero and calls Enter for
        // the stage at once.
        if (_nextStage is QinggongStage.Normal or QinggongStage.Sprint or QinggongStage.FlowDown)
            return;
        _readyTime = GetQinggongInfo(_nextStage)?.getReadyTime ?? 0;
        Play(_nextStage);
    }

    private bool Leap(QinggongStage stage)
    {
        if (GetQinggongInfo(stage) is not { } leap)
            return false;
        curQinggongStage = stage;
        YMoveUpType = leap.yUpMoveType;
        // Must precede the callback, which can then read the new GravityAcce and OriRate.
        StartRise(leap);
        if (stage is QinggongStage.FirstUp or QinggongStage.SpeFirstUp or QinggongStage.WallUp
            || leap.xMoveType != QinggongXMoveUpType.None)
            _effects.Show(leap.effectType, _actor);
        qinggongCallback.ExecuteCalls(QinggongCallbackType.EnterStageCallback, leap);
        return true;
    }

    private bool Fall()
    {
        // Kept because the ending leap supplies the fall's gravity and effect, and the callback
        // receives its stage.
        var before = curQinggongStage;
        if (before is QinggongStage.Normal or QinggongStage.Sprint or QinggongStage.GetReady || GetQinggongInfo(before) is not { } leap)
            return false;
        curQinggongStage = QinggongStage.FlowDown;
        YMoveUpType = QinggongYMoveUpType.Jump;
        StartFall(leap.yMovnDownGravityAcce);
        AnimateHeight(_height - GroundBelow(_unit!.position));
        Play(QinggongStage.FlowDown);
        qinggongCallback.ExecuteCalls(QinggongCallbackType.FlowDownCallback, before, leap.yUpMoveType == QinggongYMoveUpType.Fly);
        _effects.Show(leap.flowDownEffectType, _actor);
        return true;
    }

    private void Land()
    {
        _actor?.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
        // Runs before ResetData, so callbacks still see the ending stage. False marks a landing;
        // StartPlunge passes true.
        qinggongCallback.ExecuteCalls(QinggongCallbackType.NormalEndCallback, false);
        ResetData();
    }

    /// <summary>
    /// Played at wind-up for a leap, not when it rises. Stages without an action of their own, such
    /// as Sprint, get the fall's.
    /// </summary>
    private void Play(QinggongStage stage) => _actor?.DoAction(stage switch
    {
        QinggongStage.FirstUp => ActionName.AC_QINGGONG_FIRSTUP,
        QinggongStage.SecondUp or QinggongStage.AutoJump => ActionName.AC_QINGGONG_SECONDUP,
        QinggongStage.ThirdUp => ActionName.AC_QINGGONG_THIRDUP,
        QinggongStage.FourUp => ActionName.AC_QINGGONG_FOURUP,
        QinggongStage.SpeFirstUp => ActionName.AC_QINGGONG_SPE_FIRSTUP,
        QinggongStage.SpeSecondUp => ActionName.AC_QINGGONG_SPE_SECONDUP,
        QinggongStage.SpeThirdUp => ActionName.AC_QINGGONG_SPE_THIRDUP,
        QinggongStage.SpeFourUp => ActionName.AC_QINGGONG_SPE_FOURUP,
        QinggongStage.SpeFiveUp => ActionName.AC_QINGGONG_SPE_FIVEUP,
        QinggongStage.WallUp => ActionName.AC_QINGGOGN_WALLUP,
        _ => ActionName.AC_QINGGONG_FLOWDOWN,
    }, speed: 1);
}
