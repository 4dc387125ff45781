/*
 * Flies the role through a chain of leaps, each lasting as long as the table says. SetDatas must
 * load a row before Showtime starts the chain. From then on StartNextLeap either goes straight to
 * GotoNextStage or, in a manual flight, asks through CanChangeStageCallback and waits until
 * GotoNextStage is called. OnFixedStep counts the leap down and moves on to the next. Finish, End
 * and Clear hand the role back through ReleaseRole.
 */
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Movement.Leaps;

/// <summary>A scripted flight of the role from one place to another: a chain of leaps whose timing comes from a table.</summary>
public sealed class QinggongShowControl : Component
{
    public enum QingGongMode
    {
        CloudIsle = 0,
        Guide = 1,
        None = 2,
    }

    private const int FirstLeap = (int)QinggongStage.FirstUp;
    private const int FirstSpecialStage = (int)QinggongStage.Sprint;
    private const string LandingSkill = "10110a";

    /// <summary>Asks the player to continue. Argument: the number of the next stage.</summary>
    public Action<int>? CanChangeStageCallback;

    /// <summary>
    /// Seconds per leap, indexed by _index. A negative entry ends the flight at that point.
    /// </summary>
    private float[] _leapSeconds = [];
    private Vector3 _direction;
    private bool _isSpecial;
    private bool _isAutomatic;
    private QingGongMode _mode = QingGongMode.None;
    private Action? _onEnd;

    private bool _isRunning;
    private int _index;
    private int _currentStage;

    /// <summary>The time until the next leap; null while waiting for the player.</summary>
    private float? _secondsLeft;

    /// <summary>
    /// With _index 2, a normal flight gives 1 + 2 = 3 (ThirdUp) and a special one 5 + 2 = 7
    /// (SpeSecondUp).
    /// </summary>
    private int NextStage => (_isSpecial ? FirstSpecialStage : FirstLeap) + _index;

    /// <summary>
    /// Loads the flight and turns the role towards it. An unknown id is logged and leaves the
    /// previous data as they were.
    /// </summary>
    public void SetDatas(string id, QingGongMode mode)
    {
        if (TemplateManager.GetTemplateData<QingGongConfigData>()?.GetDataByID(id) is not { } row)
        {
            LogSystem.LogError("无轻功配置 ", id);
            return;
        }

        _mode = mode;
        (_isSpecial, _isAutomatic) = (row.IsSpec == 1, row.IsAuto == 1);
        // A normal flight has the stages 1 to 4 and a special one 5 to 10, so further times are
        // dropped.
        _leapSeconds = [.. UtilTools.FormatStringDot(row.TimeList).Select(text => UtilTools.FloatParse(text)).Take(_isSpecial ? 6 : 4)];
        var (start, end) = (UtilTools.ParseVector3(row.StartPos), UtilTools.ParseVector3(row.EndPos));
        _direction = MathUtils.ComputerDirection(end, start);
        if (ObjectManager.mRole?.mDynamicUnit is { } unit)
            unit.LookAt(unit.position + _direction);
    }

    public void SetMode(QingGongMode mode) => _mode = mode;

    public void Showtime(Action? completeCallback)
    {
        // Without loaded times or a role nothing starts, and completeCallback isn't called.
        if (_leapSeconds.Length == 0 || ObjectManager.mRole is not { } role)
            return;
        role.isQinggongShowtime = true;
        (_isRunning, _index, _currentStage, _secondsLeft, _onEnd) = (true, 0, 0, null, completeCallback);
        if (_isAutomatic && !GameSceneManager.bInBattleGuideScene())
            PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(false);
        UIManager.HoldJoystick(typeof(QinggongShowControl));
        StartNextLeap(role);
    }

    /// <summary>Starts a leap, or ends the flight after the last one.</summary>
    public void GotoNextStage(int stage)
    {
        // Repeating the current stage is ignored, so a second press can't restart the leap or its
        // countdown.
        if (!_isRunning || stage == _currentStage || ObjectManager.mRole is not { } role)
            return;
        _currentStage = stage;
        // With times 0.5, 0.6, -1 the third call finishes the flight instead of leaping. Past the
        // last entry it finishes too, which in a manual flight takes one more call from the
        // player.
        if (_index >= _leapSeconds.Length || _leapSeconds[_index] < 0)
        {
            Finish(role);
            return;
        }
        role.ForceChangeMoveDir(_direction);
        _secondsLeft = _leapSeconds[_index];
        role.CastQinggong(startSprint: stage == (int)QinggongStage.Sprint);
    }

    /// <summary>Ends the flight early.</summary>
    public void End()
    {
        if (_isRunning && ObjectManager.mRole is { } role)
            Finish(role);
    }

    /// <summary>Cancels the flight without the landing skill, and returns control to the player.</summary>
    public void Clear()
    {
        Instance.Clean<QinggongShowControl>();
        (CanChangeStageCallback, _onEnd) = (null, null);
        // The role is released only if the flight still holds it; Finish has already done so
        // otherwise.
        if (_isRunning && ObjectManager.mRole is { } role)
            ReleaseRole(role);
        _isRunning = false;
        _leapSeconds = [];
    }

    protected override void OnCreated() => Instance.Set(this);

    protected override void OnFixedStep()
    {
        if (!_isRunning || _secondsLeft is null)
            return;
        _secondsLeft -= (float)Clock.StepLength;
        // If the role is missing when the time runs out, the countdown stays expired and this is
        // tried again at the next step.
        if (_secondsLeft > 0 || ObjectManager.mRole is not { } role)
            return;
        _index++;
        // Null stops the countdown until GotoNextStage sets the time of the next leap.
        _secondsLeft = null;
        StartNextLeap(role);
    }

    private void StartNextLeap(CRoleObject role)
    {
        if (_isAutomatic)
        {
            GotoNextStage(NextStage);
            return;
        }
        role.ForceStopQinggong();
        CanChangeStageCallback?.Invoke(NextStage);
    }

    private void Finish(CRoleObject role)
    {
        _isRunning = false;
        ReleaseRole(role);
        if (role.IsInAir)
            SkillControl.PressSkill(LandingSkill);
        if (_mode == QingGongMode.Guide && GameSceneManager.bInBattleGuideScene())
            role.Get<FirstBattle>().GuideQingGongEnd();
        else if (_mode == QingGongMode.CloudIsle)
        {
            role.ShowChangeGroupEff(true, true);
            FindRoadTool.FindRoadAfterTeleport();
        }
        var onEnd = _onEnd;
        // Cleared before the call, so that the callback can start another flight without losing
        // that flight's own callback.
        _onEnd = null;
        onEnd?.Invoke();
    }

    /// <summary>
    /// Undoes what Showtime took: the flight flag, the joystick and, outside the battle guide
    /// scene, the skill buttons.
    /// </summary>
    private static void ReleaseRole(CRoleObject role)
    {
        role.mDynamicUnit?.yMoveControl?.StopMineFixedUpdate(false);
        role.StopSprint();
        role.isQinggongShowtime = false;
        if (!GameSceneManager.bInBattleGuideScene())
            PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(true);
        UIManager.FreeJoystick(typeof(QinggongShowControl));
    }
}
