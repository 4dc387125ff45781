/*
 * Turns button events, steps of scripted flights and falling energy into leaps and sprints. Both
 * CastQinggong overloads lead to BeginLeap, BeginSprint or EndSprint, which drive the
 * YMoveControl; its qinggongCallback comes back into the methods of LeapCallbacks. There the
 * speed, the control flags and QingGongState follow the stage, and the server is told.
 * InitYMoveControl has to run first, since nothing leaps without a LeapControl, and
 * ReleaseYMoveControl takes the callbacks off again when the role leaves.
 */
using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;

namespace Orrin.Client.Role;

/// <summary>
/// The role's leaps. <see cref="YMoveControl"/> knows their order and height. This part handles the leap button, sets the speed, and
/// reports the leaps to the server, which manages the energy for them.
/// </summary>
public partial class CRoleObject
{
    public const string QinggongTimer = "QinggongTimer";

    /// <summary>A sprint starts after more <see cref="BtnEventType.Press"/> events than this.</summary>
    private const int SprintDelayFrames = 10;

    /// <summary>False in scenes without leaps, and during duels.</summary>
    public bool canUseQinggong = true;

    /// <summary>Whether the role is in a scripted flight.</summary>
    public bool isQinggongShowtime;

    /// <summary>Whether the role runs up a wall.</summary>
    public bool isWallUp;

    public int lastQinggongEnergy;
    public int maxQinggongEnergy;

    /// <summary>The height at which the role began to fall.</summary>
    public float startFlowDownHeight;

    public readonly UserDelegate startQinggongCallback = new();
    public readonly UserDelegate endQinggongCallback = new();

    private bool _isLeapLocked;

    /// <summary>The active <see cref="QinggongLockType"/>s, one bit for each.</summary>
    private int _leapLocks;
    /// <summary>
    /// While this is true, OnPropMoveSpeedChange ignores new speeds and SprintUseStrength watches
    /// the energy.
    /// </summary>
    private bool _isSprinting;
    private int _sprintEnergyCost;
    private int _pressedFrames;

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

    /// <summary>The current leap or sprint, also during the fall after it.</summary>
    public QinggongStage QingGongState { get; private set; }

    public bool Sprint => _isSprinting;

    /// <summary>Whether the role is in a leap, up to its landing. Sprints and plunging attacks don't count.</summary>
    public bool IsInAir => LeapControl is { } leapControl && leapControl.CheckQingGonging() && !leapControl.CheckQinggongSprint();

    private YMoveControl? LeapControl => mDynamicUnit?.yMoveControl;

    private bool CanLeap => canUseQinggong && !IsPlaySkill && CanUseSkill;

    /// <summary>
    /// Each callback is called for all events and picks its own by the first argument. Every read
    /// builds new delegates, but those with the same target and method are equal, so
    /// ReleaseYMoveControl can name the ones added earlier.
    /// </summary>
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
        // Has to follow the unit's InitYMoveControl: as long as LeapControl is null, the ?. would
        // skip the callbacks without a word.
        Array.ForEach(LeapCallbacks, callback => LeapControl?.qinggongCallback.AppendCalls(callback));
        TimerManager.AddTimerRepeat(QinggongTimer, 1, _ => SprintUseStrength());
        HangUpManager.hangupCallback = LockQinggong;
    }

    /// <summary>Handles the leap button.</summary>
    public bool CastQinggong(BtnEventType btnEvent)
    {
        if (isQinggongShowtime || LeapControl is not { } leapControl)
            return false;
        // Tested before the locks, so that releasing the button ends a running sprint even if a
        // lock was set in the meantime.
        if (btnEvent == BtnEventType.Up && leapControl.CheckQinggongSprint())
        {
            EndSprint(leapControl);
            return true;
        }
        if (!CanLeap || _isLeapLocked)
            return false;
        // The order of the conditions matters: presses during a leap or without enough energy
        // aren't counted. With a delay of 10, the first ten counted presses return false, and the
        // eleventh makes 11 > 10 and starts the sprint, which sets the count back to 0.
        if (btnEvent == BtnEventType.Press)
            return !leapControl.CheckQingGonging() && HasEnergyToSprint(leapControl) && ++_pressedFrames > SprintDelayFrames
                && BeginSprint(leapControl);
        // Any event but Press gets here, also Up when no sprint is running.
        BeginLeap(leapControl);
        return true;
    }

    /// <summary>The sprint key was released. Without this, several short presses together would start a sprint.</summary>
    internal void ReleaseSprint() => _pressedFrames = 0;

    /// <summary>Does the next leap or sprint of a scripted flight.</summary>
    public bool CastQinggong(bool startSprint)
    {
        // The button overload refuses while isQinggongShowtime is true, so a scripted flight needs
        // this one. It doesn't ask for _isLeapLocked either.
        if (!CanLeap || LeapControl is not { } leapControl)
            return false;
        leapControl.StopMineFixedUpdate(false);
        if (startSprint)
        {
            leapControl.ResetActionQue(true);
            return BeginSprint(leapControl);
        }
        // BeginLeap doesn't clear this flag. Left set after a scripted sprint, it would let the
        // timer end the leap as if it were a sprint.
        _isSprinting = false;
        BeginLeap(leapControl);
        return true;
    }

    /// <summary>Stops the role in the air.</summary>
    public bool ForceStopQinggong()
    {
        if (!CanLeap || _isLeapLocked)
            return false;
        LeapControl?.StopMineFixedUpdate(true);
        autoControl = false;
        ReportStop();
        return true;
    }

    public void ForceChangeMoveDir(Vector3 dir) => mRoleControl.OrNull()?.ForceChangeMoveDir(dir);

    /// <summary>Sets or clears a reason for which the role can't leap.</summary>
    public void LockQinggong(QinggongLockType type, bool real)
    {
        // With one bit for each reason, clearing one keeps the others: EscortLock (4) and
        // FightStateLock (1) make 5, and clearing EscortLock leaves 1, so the role stays locked.
        _leapLocks = real ? _leapLocks | 1 << (int)type : _leapLocks & ~(1 << (int)type);
        _isLeapLocked = _leapLocks != 0 || fightState != 0;
        mPlayerMainPanel.OrNull()?.SetQinggongBtnState(
            _isLeapLocked ? MainView.PlayerMainPanel.QinggongBtnState.Lock : MainView.PlayerMainPanel.QinggongBtnState.Unlock);
    }

    public void UnLockQinggong() => (_leapLocks, _isLeapLocked) = (0, false);

    private void LockQinggong(int type, bool real) => LockQinggong((QinggongLockType)type, real);

    private void OnQinggongEnergyChange()
    {
        // Both values are read here, so the maximum is current even though its own handler stands
        // later in the table.
        Read(ObjPropDefine.PropFlyEnergy, ref lastQinggongEnergy);
        Read(ObjPropDefine.PropMaxFlyEnergy, ref maxQinggongEnergy);
    }

    /// <summary>
    /// Starting takes more than the cost, but SprintUseStrength ends a sprint only below it: at a
    /// cost of 20, 21 starts one, 20 keeps it going and 19 ends it. A missing entry counts as a
    /// cost of 0.
    /// </summary>
    private bool HasEnergyToSprint(YMoveControl leapControl) =>
        lastQinggongEnergy > (leapControl.GetQinggongInfo(QinggongStage.Sprint)?.useStrengthValue ?? 0);

    /// <summary>
    /// Ends a sprint with a leap. If the role can't leap now, it stops on the ground, which <see cref="StopSprint"/> reports to the server.
    /// </summary>
    private void EndSprint(YMoveControl leapControl)
    {
        leapControl.ResetActionQue(true);
        _isSprinting = false;
        if (CanLeap && !_isLeapLocked)
            BeginLeap(leapControl);
        // Also called after BeginLeap, where it acts only if the control still reports a sprint,
        // as when no leap came about.
        StopSprint();
    }

    /// <summary>Ends a sprint without a leap.</summary>
    internal void StopSprint()
    {
        // BreakOff calls this on death, talk and film whatever the role is doing, so without a
        // sprint it must change nothing and report nothing.
        if (LeapControl is not { } leapControl || !leapControl.CheckQinggongSprint())
            return;
        leapControl.ResetActionQue(true);
        leapControl.ResetData();
        AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
        EndQinggong(QinggongCallbackType.NormalEndCallback, false);
    }

    private bool BeginSprint(YMoveControl leapControl)
    {
        StopOtherActions();
        // Calls the handler directly, with arguments in the order that its pattern expects.
        EnterQinggongState(QinggongCallbackType.EnterStageCallback, leapControl.ForceToState(QinggongStage.Sprint, this));
        return true;
    }

    private void BeginLeap(YMoveControl leapControl)
    {
        StopOtherActions();
        // Without a new stage, the method must return before it takes away JoyControl, because no
        // landing would follow to give it back.
        if (leapControl.Action(lastQinggongEnergy, this) is not { } stage)
            return;
        if (stage.type is QinggongStage.FirstUp or QinggongStage.SpeFirstUp)
            startQinggongCallback.ExecuteCalls(stage);
        JoyControl = autoControl = false;
        ReportStop();
    }

    private void StopOtherActions()
    {
        _pressedFrames = 0;
        Get<Mounts>().DownMount(false, false);
        BreakCaiJi();
        frameEvt.OrNull()?.SetEffect(this);
    }

    /// <summary>Ends a sprint when the role has too little energy for it.</summary>
    private void SprintUseStrength()
    {
        if (_isSprinting && lastQinggongEnergy < _sprintEnergyCost && LeapControl is { } leapControl)
            EndSprint(leapControl);
    }

    private void EnterQinggongState(params object?[] args)
    {
        if (args is not [QinggongCallbackType.EnterStageCallback, QinggongInfo info, ..])
            return;
        // Stored before the range check: stages outside it are remembered too, but leave speed and
        // control as they are.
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
                _isSprinting = autoControl = true;
                _sprintEnergyCost = info.useStrengthValue;
                ReportStage(info.type);
                return;
            case QinggongStage.WallUp:
                // Overrides the flags just taken from info. EnterFlowDown or EndQinggong gives
                // control back and clears isWallUp.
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
            || LeapControl?.GetQinggongInfo(stage) is not { } info)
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
        if (args is not [QinggongCallbackType.NormalEndCallback, bool isInterrupted, ..])
            return;
        Camera?.SetFixedTarget(false, true);
        JoyControl = true;
        isWallUp = _isSprinting = autoControl = false;
        QingGongState = QinggongStage.Normal;
        // The stages have overwritten mfMoveSpeed with their own rates. Reading the property also
        // catches up on changes that were ignored during a sprint.
        Read(ObjPropDefine.PropMoveSpeed, ref mfMoveSpeed);
        if (isInterrupted)
            BreakEffect();
        else
            endQinggongCallback.ExecuteCalls(false);
        ReportStage(QinggongStage.Normal);
        ReportStop();
    }

    private void EndAttackDown(params object?[] args)
    {
        if (args is not [QinggongCallbackType.AttackDownEndCallbcak, Vector3 position, ..])
            return;
        // The destination is 0.01 away from the start on both axes, so the two differ: from (10,
        // 20) the move goes to (10.01, 20.01).
        GameCommand.RequstMove(1, position.X, position.Z, position.X + 0.01f, position.Z + 0.01f, position.Y, 0,
            FastMotionType.NONE_MOTION_MODE);
        endQinggongCallback.ExecuteCalls();
    }

    private void ReportLeap(QinggongStage stage)
    {
        if (LeapControl is { } leapControl)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, (int)stage,
                leapControl.OriRate, leapControl.GravityAcce, Position.Y);
    }

    private void ReportStage(QinggongStage stage) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, (int)stage, 0, 0, Position.Y);

    private void ReportStop()
    {
        // The angle is measured from the Z axis towards X, in radians: facing along Z gives 0, and
        // along X about 1.57.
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
        // The effect arrives after loading, when the role may have no visual any more; it is null
        // if the asset isn't a Node.
        if (effect == null || mVisualTrans == null)
            return;
        // The parent comes first, because the local values set next are relative to it.
        effect.SetParent(mVisualTrans);
        (effect.LocalPosition, effect.LocalRotation, effect.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }

    private void ReleaseYMoveControl()
    {
        // Leaving the scene ends a leap.
        if (QingGongState != QinggongStage.Normal)
            ReportStage(QinggongStage.Normal);
        Camera?.SetFixedTarget(false, false);
        Array.ForEach(LeapCallbacks, callback => LeapControl?.qinggongCallback.RemoveCalls(callback));
        // This static callback would otherwise keep the departed role in memory and go on locking
        // its leaps.
        HangUpManager.hangupCallback = null;
    }
}
