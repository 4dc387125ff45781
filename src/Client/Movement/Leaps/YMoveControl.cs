using Orrin.Client.Units;

namespace Orrin.Client.Movement.Leaps;

/// <summary>
/// Controls a unit's height: on the ground, in a leap or in a plunging attack. The stages of a leap are in YMoveControl.Stages.cs, and the
/// height in each step is in YMoveControl.Heights.cs.
/// </summary>
public sealed partial class YMoveControl
{
    private static readonly QinggongStage[] s_leaps =
        [QinggongStage.FirstUp, QinggongStage.SecondUp, QinggongStage.ThirdUp, QinggongStage.FourUp];

    private static readonly QinggongStage[] s_leapsAfterSprint =
    [
        QinggongStage.SpeFirstUp, QinggongStage.SpeSecondUp, QinggongStage.SpeThirdUp, QinggongStage.SpeFourUp, QinggongStage.SpeFiveUp,
    ];

    private readonly LeapEffects _effects = new();

    /// <summary>The remaining leaps of the current combo.</summary>
    private readonly Queue<QinggongStage> _chain = new();

    private DynamicUnit? _unit;

    /// <summary>The unit's game object; null before the first leap or sprint.</summary>
    private CGameObject? _actor;
    private string _career = "";
    private bool _isHeld;

    /// <summary>
    /// Called when a leap starts, falls or ends, and after a plunging attack. The first argument is a <see cref="QinggongCallbackType"/>.
    /// </summary>
    public UserDelegate qinggongCallback { get; } = new();

    /// <summary>The number of the floor below the unit.</summary>
    public int floor { get; private set; }

    /// <summary>Gravity of the current leap or fall.</summary>
    public float GravityAcce => _gravity;

    /// <summary>The initial vertical speed of a <see cref="QinggongYMoveUpType.Jump"/>.</summary>
    public float OriRate { get; private set; }

    public void Init(DynamicUnit unit, bool isRole, string job)
    {
        (_unit, _career) = (unit, job);
        _effects.ReadNames(job);
        ResetData();
    }

    public void Release()
    {
        ResetData();
        _chain.Clear();
        qinggongCallback.ClearCalls();
        (_unit, _actor) = (null, null);
    }

    /// <summary>Puts the unit on the ground, and restarts the combo of leaps.</summary>
    public void ResetData()
    {
        moveStage = YMoveStage.Normal;
        curQinggongStage = _nextStage = QinggongStage.Normal;
        _canPlunge = false;
        ResetActionQue(isSpec: false);
        _effects.Show(QinggongEffectType.None, _actor);
    }

    /// <summary>Restarts the combo of leaps.</summary>
    /// <param name="isSpec">Uses the combo after a sprint.</param>
    public void ResetActionQue(bool isSpec)
    {
        _isAfterSprint = isSpec;
        _chain.Clear();
        foreach (var stage in isSpec ? s_leapsAfterSprint : s_leaps)
            _chain.Enqueue(stage);
    }

    /// <summary>Freezes the unit's height, or releases it.</summary>
    public void StopMineFixedUpdate(bool real) => _isHeld = real;

    public bool CheckQingGonging() => moveStage == YMoveStage.Qinggong;

    public bool CheckQinggongWallUp() => CheckQingGonging() && curQinggongStage == QinggongStage.WallUp;

    public bool CheckQinggongSprint() => CheckQingGonging() && curQinggongStage == QinggongStage.Sprint;

    /// <summary>Whether the combo after a sprint is active. An automatic leap doesn't count.</summary>
    public bool CheckInSpecQinggong() => _isAfterSprint && curQinggongStage != QinggongStage.AutoJump;

    /// <summary>Whether a plunging attack is possible: in a leap, but not during a wind-up, nor near the ground in a fall.</summary>
    public bool CanAttackDown() => curQinggongStage != QinggongStage.GetReady && _canPlunge;

    public bool CanJumpWall() => _unit?.isFaceToWall == true;

    public QinggongInfo? GetQinggongInfo(QinggongStage stage) => ObjectManager.GetQinggongInfo(_career, stage, isShow: false);

    /// <summary>Starts the next leap of the combo, or returns null if that isn't possible now.</summary>
    public QinggongInfo? Action(int remainderStrengthValue, CGameObject obj)
    {
        _actor = obj;
        if (!_chain.TryPeek(out var stage) || GetQinggongInfo(stage) is not { } leap
            || remainderStrengthValue < leap.useStrengthValue || !CanChain())
            return null;
        _chain.Dequeue();
        return GotoNextQinggongState(stage) ? leap : null;
    }

    /// <summary>Starts a leap from the ground or during a fall.</summary>
    public QinggongInfo? Action(QinggongStage nextState)
    {
        if (_unit is { isMainUint: true })
            _actor ??= ObjectManager.mRole;
        return IsOnGroundOrFalling && GotoNextQinggongState(nextState) ? GetQinggongInfo(nextState) : null;
    }

    /// <summary>Starts a stage that has no wind-up, such as a sprint.</summary>
    public QinggongInfo? ForceToState(QinggongStage state, CGameObject obj)
    {
        _actor = obj;
        if (!Enter(state))
            return null;
        moveStage = YMoveStage.Qinggong;
        return GetQinggongInfo(state);
    }

    /// <summary>
    /// Starts the wind-up of a stage. A leap that the career doesn't have is refused, or the unit would wait for it in the air.
    /// </summary>
    public bool GotoNextQinggongState(QinggongStage nextState)
    {
        if (nextState is not (QinggongStage.Normal or QinggongStage.Sprint) && GetQinggongInfo(nextState) is null)
            return false;
        moveStage = YMoveStage.Qinggong;
        _nextStage = nextState;
        return Enter(QinggongStage.GetReady);
    }

    /// <summary>Shows a stage of another character's leap.</summary>
    public void SyncQinggong(QinggongStage state, float jumpHeight, CGameObject obj)
    {
        _actor = obj;
        if (_unit?.fbx.OrNull() is not { ActiveInTree: true })
            _height = jumpHeight;
        if (state == QinggongStage.FlowDown)
            Enter(state);
        else
            GotoNextQinggongState(state);
    }

    /// <summary>Ends another character's sprint. Leaps end when the unit lands.</summary>
    public void SyncEnd()
    {
        if (_nextStage == QinggongStage.Sprint)
            Land();
    }

    /// <summary>Plays the animation of the current stage.</summary>
    public void SyncAnim() => Play(curQinggongStage);

    public void SetEffectState(QinggongEffectType type) => _effects.Show(type, _actor);

    /// <summary>Whether the next leap may start now.</summary>
    private bool CanChain()
    {
        if (_nextStage == QinggongStage.Normal || IsOnGroundOrFalling)
            return true;
        return curQinggongStage != QinggongStage.GetReady && GetQinggongInfo(_nextStage)?.canBreakOff == true;
    }
}
