using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;

namespace Orrin.Client.Role;

/// <summary>
/// The role's leaps. <see cref="YMoveControl"/> knows their order and height. This part decides when a leap may begin, sets the speed, and
/// reports each stage to the server, which then takes the energy for it.
/// </summary>
public partial class CRoleObject
{
    public const string QinggongTimer = "QinggongTimer";

    /// <summary>The number of frames for which the button must be held to start a sprint.</summary>
    private const int SprintDelay = 10;

    /// <summary>Whether the scene allows leaps.</summary>
    public bool canUseQinggong = true;

    /// <summary>Whether a scripted flight moves the role.</summary>
    public bool isQinggongShowtime;

    /// <summary>Whether the role runs along a wall.</summary>
    public bool isWallUp;

    public int lastQinggongEnergy;
    public int maxQinggongEnergy;

    /// <summary>The height at which the role began to glide.</summary>
    public float startFlowDownHeight;

    public readonly UserDelegate startQinggongCallback = new();
    public readonly UserDelegate endQinggongCallback = new();

    private bool _lockQinggong;

    /// <summary>The active <see cref="QinggongLockType"/>s, one bit for each.</summary>
    private int _leapLocks;
    private bool _isSprint;
    private int _sprintPerUseStrength;
    private int _pressDelayNum;

    /// <summary>Reasons for which the role can't leap.</summary>
    public enum QinggongLockType
    {
        FightStateLock = 0,
        HangUpLock = 1,
        EscortLock = 2,
        Max = 3,
    }

    public int LastQinggongEnergy => lastQinggongEnergy;

    public int MaxQinggongEnergy => maxQinggongEnergy;

    /// <summary>The last stage that the role has entered.</summary>
    public QinggongStage QingGongState { get; private set; }

    public bool Sprint => _isSprint;

    /// <summary>Whether the role leaps, glides or falls. A sprint doesn't count, since it is on the ground.</summary>
    public bool IsInAir => Leaps is { } leaps && leaps.CheckQingGonging() && !leaps.CheckQinggongSprint();

    private YMoveControl? Leaps => mDynamicUnit?.yMoveControl;

    private bool MayLeap => canUseQinggong && !IsPlaySkill && CanUseSkill;

    private UserDelegate.OnCallBack[] LeapCallbacks => [EndQinggong, EnterFlowDown, EnterQinggongState, EndAttackDown];

    public override void InitYMoveControl()
    {
        base.InitYMoveControl();
        startQinggongCallback.AppendCalls(StartQinggongEffectOnWater);
        endQinggongCallback.AppendCalls(EndQinggongEffectOnWater);
        if (mDynamicUnit is not { } unit)
            return;
        unit.canQinggong = unit.canSwim = true;
        unit.InitYMoveControl(((RoleJob)job).ToString(), isRole: true);
        Array.ForEach(LeapCallbacks, callback => Leaps?.qinggongCallback.AppendCalls(callback));
        TimerManager.AddTimerRepeat(QinggongTimer, 1, _ => SprintUseStrength());
        HangUpManager.hangupCallback = LockQinggong;
    }

    /// <summary>Handles the leap button. False if it had no effect.</summary>
    public bool CastQinggong(BtnEventType btnEvent)
    {
        if (isQinggongShowtime || Leaps is not { } leaps)
            return false;
        if (btnEvent == BtnEventType.Up && leaps.CheckQinggongSprint())
        {
            EndSprint(leaps);
            return true;
        }
        if (!MayLeap || _lockQinggong)
            return false;
        if (btnEvent == BtnEventType.Press)
            return !leaps.CheckQingGonging() && HasStrengthToSprint(leaps) && ++_pressDelayNum > SprintDelay && BeginSprint(leaps);
        BeginLeap(leaps);
        return true;
    }

    /// <summary>Does the next leap of a scripted flight.</summary>
    public bool CastQinggong(bool startSprint)
    {
        if (!MayLeap || Leaps is not { } leaps)
            return false;
        leaps.StopMineFixedUpdate(false);
        if (startSprint)
        {
            leaps.ResetActionQue(true);
            return BeginSprint(leaps);
        }
        _isSprint = false;
        BeginLeap(leaps);
        return true;
    }

    /// <summary>Stops the role in the air.</summary>
    public bool ForceStopQinggong()
    {
        if (!MayLeap || _lockQinggong)
            return false;
        Leaps?.StopMineFixedUpdate(true);
        autoControl = false;
        ReportStop();
        return true;
    }

    public void ForceChangeMoveDir(Vector3 dir) => mRoleControl.OrNull()?.ForceChangeMoveDir(dir);

    /// <summary>Forbids leaping for a reason, or ends that. In a fight it is always forbidden.</summary>
    public void LockQinggong(QinggongLockType type, bool real)
    {
        _leapLocks = real ? _leapLocks | 1 << (int)type : _leapLocks & ~(1 << (int)type);
        _lockQinggong = _leapLocks != 0 || fightState != 0;
        mPlayerMainPanel.OrNull()?.SetQinggongBtnState(
            _lockQinggong ? MainView.PlayerMainPanel.QinggongBtnState.Lock : MainView.PlayerMainPanel.QinggongBtnState.Unlock);
    }

    public void UnLockQinggong() => (_leapLocks, _lockQinggong) = (0, false);

    private void LockQinggong(int type, bool real) => LockQinggong((QinggongLockType)type, real);

    private void OnQinggongEnergyChange()
    {
        Read(ObjPropDefine.PropFlyEnergy, ref lastQinggongEnergy);
        Read(ObjPropDefine.PropMaxFlyEnergy, ref maxQinggongEnergy);
    }

    private bool HasStrengthToSprint(YMoveControl leaps) =>
        lastQinggongEnergy > (leaps.GetQinggongInfo(QinggongStage.Sprint)?.useStrengthValue ?? 0);

    /// <summary>
    /// Ends a sprint with a leap. If the role can't leap now, it stops on the ground, which <see cref="StopSprint"/> reports to the server.
    /// </summary>
    private void EndSprint(YMoveControl leaps)
    {
        leaps.ResetActionQue(true);
        _isSprint = false;
        if (MayLeap && !_lockQinggong)
            BeginLeap(leaps);
        StopSprint();
    }

    /// <summary>Stops the role where its sprint has taken it.</summary>
    internal void StopSprint()
    {
        if (Leaps is not { } leaps || !leaps.CheckQinggongSprint())
            return;
        leaps.ResetActionQue(true);
        leaps.ResetData();
        AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
        EndQinggong(QinggongCallbackType.NormalEndCallback, false);
    }

    private bool BeginSprint(YMoveControl leaps)
    {
        BreakOffOtherEffect();
        EnterQinggongState(QinggongCallbackType.EnterStageCallback, leaps.ForceToState(QinggongStage.Sprint, this));
        return true;
    }

    private void BeginLeap(YMoveControl leaps)
    {
        BreakOffOtherEffect();
        if (leaps.Action(lastQinggongEnergy, this) is not { } stage)
            return;
        if (stage.type is QinggongStage.FirstUp or QinggongStage.SpeFirstUp)
            startQinggongCallback.ExecuteCalls(stage);
        JoyControl = autoControl = false;
        ReportStop();
    }

    private void BreakOffOtherEffect()
    {
        _pressDelayNum = 0;
        Get<Mounts>().DownMount(false, false);
        BreakCaiJi();
        frameEvt.OrNull()?.SetEffect(this);
    }

    /// <summary>Ends a sprint when the role has no energy left.</summary>
    private void SprintUseStrength()
    {
        if (_isSprint && lastQinggongEnergy < _sprintPerUseStrength && Leaps is { } leaps)
            EndSprint(leaps);
    }

    private void EnterQinggongState(params object?[] args)
    {
        if (args is not [QinggongCallbackType.EnterStageCallback, QinggongInfo info, ..])
            return;
        QingGongState = info.type;
        if (info.type is < QinggongStage.FirstUp or > QinggongStage.AutoJump)
            return;

        mfMoveSpeed = info.xMoveRate;
        JoyControl = info.canControl;
        autoControl = info.xMoveType == QinggongXMoveUpType.Auto;
        switch (info.type)
        {
            case QinggongStage.Sprint:
                Get<Mounts>().DownMount(false, false);
                _isSprint = autoControl = true;
                _sprintPerUseStrength = info.useStrengthValue;
                ReportStage(info.type);
                return;
            case QinggongStage.WallUp:
                JoyControl = autoControl = false;
                isWallUp = true;
                ReportStage(info.type);
                return;
            case >= QinggongStage.SpeFirstUp and <= QinggongStage.SpeFiveUp:
                Camera?.SetFixedTarget(true, true);
                break;
            case QinggongStage.AutoJump:
                Camera?.SetFixedTarget(false, true);
                break;
        }
        ReportLeap(info.type);
    }

    private void EnterFlowDown(params object?[] args)
    {
        if (args is not [QinggongCallbackType.FlowDownCallback, QinggongStage stage, _, ..]
            || Leaps?.GetQinggongInfo(stage) is not { } info)
            return;
        mfMoveSpeed = info.xMoveDownRate;
        JoyControl = true;
        isWallUp = false;
        autoControl = info.xMoveDownType == QinggongXMoveDownType.Auto;
        startFlowDownHeight = Position.Y;
        ReportLeap(QinggongStage.FlowDown);
    }

    private void EndQinggong(params object?[] args)
    {
        if (args is not [QinggongCallbackType.NormalEndCallback, bool isBrokenOff, ..])
            return;
        Camera?.SetFixedTarget(false, true);
        JoyControl = true;
        isWallUp = _isSprint = autoControl = false;
        QingGongState = QinggongStage.Normal;
        Read(ObjPropDefine.PropMoveSpeed, ref mfMoveSpeed);
        if (isBrokenOff)
            BreakEffect();
        else
            endQinggongCallback.ExecuteCalls(false);
        ReportStage(QinggongStage.Normal);
        ReportStop();
    }

    /// <summary>Called when an attack from the air has reached the ground.</summary>
    private void EndAttackDown(params object?[] args)
    {
        if (args is not [QinggongCallbackType.AttackDownEndCallbcak, Vector3 place, ..])
            return;
        GameCommand.RequstMove(1, place.X, place.Z, place.X + 0.01f, place.Z + 0.01f, place.Y, 0, FastMotionType.NONE_MOTION_MODE);
        endQinggongCallback.ExecuteCalls();
    }

    private void ReportLeap(QinggongStage stage)
    {
        if (Leaps is { } leaps)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, (int)stage,
                leaps.OriRate, leaps.GravityAcce, Position.Y);
    }

    private void ReportStage(QinggongStage stage) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, (int)stage, 0, 0, Position.Y);

    private void ReportStop()
    {
        Vector3 forward = Forward;
        GameCommand.RequstStop(Position.X, Position.Y, Position.Z, MathF.Atan2(forward.X, forward.Z));
    }

    private void StartQinggongEffectOnWater(params object?[] args)
    {
        if (mDynamicUnit is not { } unit)
            return;
        unit.OnWater();
        if (unit.underwater)
            EffectControl.LoadEffectAsset("EPublic_Water02", loaded => Splash(loaded[0] as Node), ignore: true);
    }

    private void EndQinggongEffectOnWater(params object?[] args) => AsyncTrigger.CreateFrameTrigger(1, _ => StartQinggongEffectOnWater());

    private void Splash(Node? effect)
    {
        if (effect == null || mVisualTrans == null)
            return;
        effect.SetParent(mVisualTrans);
        (effect.LocalPosition, effect.LocalRotation, effect.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }

    private void ReleaseYMoveControl()
    {
        // Without this, neither the server nor the camera would be told about the end.
        if (QingGongState != QinggongStage.Normal)
            ReportStage(QinggongStage.Normal);
        Camera?.SetFixedTarget(false, false);
        Array.ForEach(LeapCallbacks, callback => Leaps?.qinggongCallback.RemoveCalls(callback));
        HangUpManager.hangupCallback = null;
    }
}
