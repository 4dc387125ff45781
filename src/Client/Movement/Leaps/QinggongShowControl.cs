using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Movement.Leaps;

/// <summary>Lets the role fly from one place to another, leap by leap, as a table tells.</summary>
public sealed class QinggongShowControl : Component
{
    public enum QingGongMode
    {
        CloudIsle = 0,
        Guide = 1,
        None = 2,
    }

    private const int FirstLeap = (int)QinggongStage.FirstUp;
    private const int FirstAfterSprint = (int)QinggongStage.Sprint;
    private const string LandingBlow = "10110a";

    /// <summary>Asks the player for the next leap, by its number.</summary>
    public Action<int>? CanChangeStageCallback;

    private float[] _seconds = [];
    private Vector3 _direction;
    private bool _isSpecial;
    private bool _isAutomatic;
    private QingGongMode _mode = QingGongMode.None;
    private Action? _whenOver;

    private bool _isOn;
    private int _index;
    private int _stage;

    /// <summary>Seconds until the next leap; null while the player is waited for.</summary>
    private float? _left;

    private int NextStage => (_isSpecial ? FirstAfterSprint : FirstLeap) + _index;

    public void SetDatas(string id, QingGongMode mode)
    {
        if (TemplateManager.GetTemplateData<QingGongConfigData>()?.GetDataByID(id) is not { } row)
        {
            LogSystem.LogError("无轻功配置 ", id);
            return;
        }

        _mode = mode;
        (_isSpecial, _isAutomatic) = (row.IsSpec == 1, row.IsAuto == 1);
        _seconds = [.. UtilTools.FormatStringDot(row.TimeList).Select(text => UtilTools.FloatParse(text)).Take(_isSpecial ? 6 : 4)];
        var (start, end) = (UtilTools.ParseVector3(row.StartPos), UtilTools.ParseVector3(row.EndPos));
        _direction = MathUtils.ComputerDirection(end, start);
        if (ObjectManager.mRole?.mDynamicUnit is { } unit)
            unit.LookAt(unit.position + _direction);
    }

    public void SetMode(QingGongMode mode) => _mode = mode;

    public void Showtime(Action? completeCallback)
    {
        if (_seconds.Length == 0 || ObjectManager.mRole is not { } role)
            return;
        role.isQinggongShowtime = true;
        (_isOn, _index, _stage, _left, _whenOver) = (true, 0, 0, null, completeCallback);
        if (_isAutomatic && !GameSceneManager.bInBattleGuideScene())
            PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(false);
        UIManager.HoldJoystick(typeof(QinggongShowControl));
        Advance(role);
    }

    /// <summary>Begins a leap, or ends the show after the last one.</summary>
    public void GotoNextStage(int stage)
    {
        if (!_isOn || stage == _stage || ObjectManager.mRole is not { } role)
            return;
        _stage = stage;
        if (_index >= _seconds.Length || _seconds[_index] < 0)
        {
            Finish(role);
            return;
        }
        role.ForceChangeMoveDir(_direction);
        _left = _seconds[_index];
        role.CastQinggong(startSprint: stage == (int)QinggongStage.Sprint);
    }

    /// <summary>The player has had enough of it: comes down at once.</summary>
    public void End()
    {
        if (_isOn && ObjectManager.mRole is { } role)
            Finish(role);
    }

    /// <summary>Ends a show without its last blow, and gives the player his hands back.</summary>
    public void Clear()
    {
        Instance.Clean<QinggongShowControl>();
        (CanChangeStageCallback, _whenOver) = (null, null);
        if (_isOn && ObjectManager.mRole is { } role)
            LetGo(role);
        _isOn = false;
        _seconds = [];
    }

    protected override void OnCreated() => Instance.Set(this);

    protected override void OnFixedStep()
    {
        if (!_isOn || _left is null)
            return;
        _left -= (float)Clock.StepLength;
        if (_left > 0 || ObjectManager.mRole is not { } role)
            return;
        _index++;
        _left = null;
        Advance(role);
    }

    private void Advance(CRoleObject role)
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
        _isOn = false;
        LetGo(role);
        if (role.IsInAir)
            SkillControl.PressSkill(LandingBlow);
        if (_mode == QingGongMode.Guide && GameSceneManager.bInBattleGuideScene())
            role.Get<FirstBattle>().GuideQingGongEnd();
        else if (_mode == QingGongMode.CloudIsle)
        {
            role.ShowChangeGroupEff(true, true);
            FindRoadTool.FindRoadAfterTeleport();
        }
        var whenOver = _whenOver;
        _whenOver = null;
        whenOver?.Invoke();
    }

    private static void LetGo(CRoleObject role)
    {
        role.mDynamicUnit?.yMoveControl?.StopMineFixedUpdate(false);
        role.StopSprint();
        role.isQinggongShowtime = false;
        if (!GameSceneManager.bInBattleGuideScene())
            PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(true);
        UIManager.FreeJoystick(typeof(QinggongShowControl));
    }
}
