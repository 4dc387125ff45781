using Orrin.Client.Units;

namespace Orrin.Client.Movement.Leaps;

/// <summary>
/// Decides how high a body is: on the ground, in a leap or while it strikes down from the air. This file holds what the owner asks for, the
/// stages of a leap are in YMoveControl.Stages.cs, the heights of each step in YMoveControl.Heights.cs.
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

    /// <summary>The leaps that are left in this chain.</summary>
    private readonly Queue<QinggongStage> _chain = new();

    private DynamicUnit? _unit;

    /// <summary>Who acts; known once he has leapt.</summary>
    private CGameObject? _actor;
    private string _job = "";
    private bool _isHeld;

    /// <summary>Told the stages of a leap; the first argument is a <see cref="QinggongCallbackType"/>.</summary>
    public UserDelegate qinggongCallback { get; } = new();

    /// <summary>The floor on which the body stands.</summary>
    public int floor { get; private set; }

    /// <summary>Gravity of the leap or fall that is on.</summary>
    public float GravityAcce => _gravity;

    /// <summary>The speed with which the leap began.</summary>
    public float OriRate { get; private set; }

    public void Init(DynamicUnit unit, bool isRole, string job)
    {
        (_unit, _job) = (unit, job);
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

    /// <summary>Stands on the ground, with all leaps before it.</summary>
    public void ResetData()
    {
        moveStage = YMoveStage.Normal;
        curQinggongStage = _next = QinggongStage.Normal;
        _canStrikeDown = false;
        ResetActionQue(isSpec: false);
        _effects.Show(QinggongEffectType.None, _actor);
    }

    /// <summary>Begins the chain of leaps anew.</summary>
    /// <param name="isSpec">The chain that follows a sprint.</param>
    public void ResetActionQue(bool isSpec)
    {
        _isAfterSprint = isSpec;
        _chain.Clear();
        foreach (var stage in isSpec ? s_leapsAfterSprint : s_leaps)
            _chain.Enqueue(stage);
    }

    /// <summary>Holds the body at its height, or lets it go on.</summary>
    public void StopMineFixedUpdate(bool real) => _isHeld = real;

    public bool CheckQingGonging() => moveStage == YMoveStage.Qinggong;

    public bool CheckQinggongWallUp() => CheckQingGonging() && curQinggongStage == QinggongStage.WallUp;

    public bool CheckQinggongSprint() => CheckQingGonging() && curQinggongStage == QinggongStage.Sprint;

    /// <summary>The chain that follows a sprint is on.</summary>
    public bool CheckInSpecQinggong() => _isAfterSprint && curQinggongStage != QinggongStage.AutoJump;

    /// <summary>High enough for a blow from the air.</summary>
    public bool CanAttackDown() => curQinggongStage != QinggongStage.GetReady && _canStrikeDown;

    public bool CanJumpWall() => _unit?.isFaceToWall == true;

    public QinggongInfo? GetQinggongInfo(QinggongStage stage) => ObjectManager.GetQinggongInfo(_job, stage, isShow: false);

    /// <summary>Begins the next leap of the chain. Null when there is none, or the strength that is left doesn't suffice.</summary>
    public QinggongInfo? Action(int remainderStrengthValue, CGameObject obj)
    {
        _actor = obj;
        if (!_chain.TryPeek(out var stage) || GetQinggongInfo(stage) is not { } leap
            || remainderStrengthValue < leap.useStrengthValue || !MayFollow())
            return null;
        _chain.Dequeue();
        return GotoNextQinggongState(stage) ? leap : null;
    }

    /// <summary>Begins a leap from the ground or out of a fall.</summary>
    public QinggongInfo? Action(QinggongStage nextState)
    {
        if (_unit is { isMainUint: true })
            _actor ??= ObjectManager.mRole;
        return IsOnGroundOrFalling && GotoNextQinggongState(nextState) ? GetQinggongInfo(nextState) : null;
    }

    /// <summary>Begins a stage without getting ready for it.</summary>
    public QinggongInfo? ForceToState(QinggongStage state, CGameObject obj)
    {
        _actor = obj;
        if (!Enter(state))
            return null;
        moveStage = YMoveStage.Qinggong;
        return GetQinggongInfo(state);
    }

    /// <summary>Gets ready for a stage. A leap that the job doesn't have is refused: the body would wait for it in the air.</summary>
    public bool GotoNextQinggongState(QinggongStage nextState)
    {
        if (nextState is not (QinggongStage.Normal or QinggongStage.Sprint) && GetQinggongInfo(nextState) is null)
            return false;
        moveStage = YMoveStage.Qinggong;
        _next = nextState;
        return Enter(QinggongStage.GetReady);
    }

    /// <summary>Shows a stage of another player's leap.</summary>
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

    /// <summary>Plays the animation of the stage that is on.</summary>
    public void SyncAnim() => Play(curQinggongStage);

    public void SetEffectState(QinggongEffectType type) => _effects.Show(type, _actor);

    /// <summary>Whether the leap that is on lets another one follow now.</summary>
    private bool MayFollow()
    {
        if (_next == QinggongStage.Normal || IsOnGroundOrFalling)
            return true;
        return curQinggongStage != QinggongStage.GetReady && GetQinggongInfo(_next)?.canBreakOff == true;
    }
}
