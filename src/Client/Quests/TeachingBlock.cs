using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Guides;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Weather;

namespace Orrin.Client.Quests;

/// <summary>
/// The main window where a new player is taught to fight: nothing but his skills, which come one by one with the quests of that battle.
/// Quests that show how to leap do so in every scene.
/// </summary>
public sealed class TeachingBlock() : ModeBlock(MainMode.FirstBattle)
{
    private const string Lightning = "EScene_Lightning01";
    private const string StartLightningTimer = "StartLightning";
    private const string StartLightningDelay = nameof(StartLightningDelay);
    private const string OpeningSkill = "openingSkill";
    private const string AutoFindRoad = nameof(AutoFindRoad);
    private const string LeapsRefused = nameof(LeapsRefused);
    private const string UnlockEffect = "EUI_Unlock003";
    private const double LightningPeriod = 5;
    private const double OpeningSeconds = 1;
    private const double WalkDelay = 0.3;

    /// <summary>Of the skills' panel: which of its children are meant.</summary>
    private const int Dodge = 5, Leap = 6, Emergency = 8;

    /// <summary>The key of what is asked before the first battle is skipped.</summary>
    public const string SkipQuestion = "ConfirmSkilBattleGuide";

    private const int DodgeGuide = 8, EmergencyGuide = 19;

    /// <summary>The step of the dodge's guide that speaks of it.</summary>
    private const int FirstLeap = 2;

    /// <summary>The quest that opens the first of <see cref="s_opened"/>.</summary>
    private const int FirstTask = 309004;

    private static readonly int[][] s_opened = [[0], [1], [2, 3, 4, Dodge]];

    private static readonly string[] s_panels = ["RightTopPanel", "Center", "LeftCenterPanel", "CenterBottom", "CenterTop", "ExpSlider",
        "BuffMainContainer", "LeftTopPanel", "map"];

    private static readonly Vector3 s_sky = new(-87, -47, -85);

    /// <summary>Skills that wait for the light that unlocks them; null where nobody is taught.</summary>
    private List<Node>? _openingSkill;

    private int _skillIndex;
    private Node? _eSceneLightning01;
    private GuideStepContainer? _shanbiGuide;
    private GuideStepContainer? _yingJiGuide;

    /// <summary>The leap that a show waits for.</summary>
    private QinggongStage _currentStage;

    protected internal override void Enter(CRoleObject role, MainMode mode) => role.Get<FirstBattle>().Enter();

    protected override void Exit()
    {
        _openingSkill = null;
        SetCameraButton(true);
    }

    /// <summary>Puts away what a first fight doesn't need.</summary>
    public void InitBattleGuide()
    {
        Hide([.. s_panels.Select(Need), Need("ride")]);
        Show(Need("SkipBattle"));
        SetCameraButton(false);
        InitBattleGuideSkillBtn();
        (_skillIndex, _openingSkill) = (0, []);
        EffectControl.LoadEffectAsset(Lightning, OnLightning, ignore: true);
    }

    /// <summary>Teaches to dodge.</summary>
    public void ShowShanbiBtn()
    {
        ShowSkillPanel(Dodge, effect: true);
        Teach(ref _shanbiGuide, DodgeGuide, 1, step => EndGuide(ref _shanbiGuide, step));
    }

    /// <summary>Teaches the skill for emergencies.</summary>
    public void ShowYingJiSkill(CGameObject obj)
    {
        ShowSkillPanel(Emergency, effect: true);
        Teach(ref _yingJiGuide, EmergencyGuide, 1, step => EndGuide(ref _yingJiGuide, step));
    }

    /// <summary>
    /// A show waits for the player's next leap, which a button takes. The steps of the dodge's guide after its first one speak of that;
    /// whoever has flown out of the first battle only hears of the first leap, where he can still say no.
    /// </summary>
    public void ShowQGGuide(QinggongStage stage)
    {
        _currentStage = stage;
        int step = (int)stage - 3;
        bool isKnown = step > FirstLeap && !GameSceneManager.bInBattleGuideScene() && FirstBattle.HasFlown;
        if (!isKnown && (step <= 1 || !Teach(ref _shanbiGuide, DodgeGuide, step, EndLeapGuide)))
            LogSystem.LogWarning($"QingGongStage:{step}");
        ShowSkillPanel(Leap, effect: false);
    }

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("SkipBattle"), () => TryClose());
        BindButton(Need<Button>("QingGongShow"), TakeLeap);
        BindKey(GameKey.Named("Leap")!, Need<Button>("QingGongShow"));
    }

    /// <summary>There is no menu yet that Escape could open, but a way out.</summary>
    protected internal override bool TryClose()
    {
        if (!Need("SkipBattle").Active)
            return false;
        WayOut.Ask(SkipQuestion, FirstBattle.SkipBattleGuide);
        return true;
    }

    protected internal override void OnReady(CRoleObject role) => role.Get<QuestLog>().taskRecordData.Changed.Add(this, news =>
    {
        if (news.Mode == RecordMode.ADD)
            OnNewTaskQG(news.Item);
    });

    protected internal override void OnLeave()
    {
        TimerManager.Destroy(AutoFindRoad);
        TimerManager.Destroy(OpeningSkill);
        TimerManager.Destroy(LeapsRefused);
        Need("QingGongShow").Active = false;
        EndGuide(ref _shanbiGuide, _shanbiGuide);
        EndGuide(ref _yingJiGuide, _yingJiGuide);
        StopLightning();
    }

    /// <summary>Shows a step that belongs to no guide of the server; false when there is none.</summary>
    private static bool Teach(ref GuideStepContainer? shown, int guide, int number, Action<GuideStepContainer> over)
    {
        if (Role is not { } role || Guide.Find(guide, number) is not { } step)
            return false;
        shown?.OnRemove();
        shown = GuideStepContainer.Of(step, role);
        shown.Over = over;
        shown.Start();
        return true;
    }

    private static void EndGuide(ref GuideStepContainer? shown, GuideStepContainer? ended)
    {
        ended?.OnRemove();
        if (shown == ended)
            shown = null;
    }

    private static void SetCameraButton(bool isShown)
    {
        if (Instance.Get<FirstPersonCameraControl>().OrNull() is { } view)
            view.bShowResetCam = isShown;
    }

    /// <summary>Who comes back has the skills of the quests that he knows.</summary>
    private void InitBattleGuideSkillBtn()
    {
        Hide([.. Need("RightBottomPanel").Children]);
        if (Role?.Get<QuestLog>() is not { } quests)
            return;
        foreach (int done in quests.taskCompleteRecordData.GetAllData().Keys)
            OpenSkillByTask(done, effect: false);
        foreach (int task in quests.taskRecordData.GetAllData().Keys)
            OpenSkillByTask(task, effect: false);
    }

    private void OpenSkillByTask(int task, bool effect)
    {
        if (task - FirstTask is >= 0 and var row && row < s_opened.Length)
            foreach (int skill in s_opened[row])
                ShowSkillPanel(skill, effect);
    }

    /// <param name="effect">It comes with a light, a moment later.</param>
    private void ShowSkillPanel(int index, bool effect, bool open = true)
    {
        var skills = Need("RightBottomPanel");
        if (index >= skills.ChildCount)
            return;
        if (effect)
        {
            if (_openingSkill == null)
                return;
            _openingSkill.Add(skills.GetChild(index));
            EffectControl.LoadEffectAsset(UnlockEffect, OnEffectedLoaded, ignore: true);
        }
        else if (index == Leap)
        {
            Need("QingGongShow").Unhide(this);
            Need("QingGongShow").Active = true;
        }
        else if (open)
        {
            skills.GetChild(index).Unhide(this);
        }
        else
        {
            Hide(skills.GetChild(index));
        }
    }

    /// <summary>All that wait come together, after the last light.</summary>
    private void OnEffectedLoaded(params object?[] args)
    {
        if (_openingSkill == null || _skillIndex >= _openingSkill.Count)
            return;
        TimerManager.Destroy(OpeningSkill);
        TimerManager.AddDelayTimer(OpeningSkill, OpeningSeconds, _ => _openingSkill?.ForEach(skill => skill.Unhide(this)));
        if (args[0] is Node light && light != null)
            light.Position = _openingSkill[_skillIndex].Position;
        _skillIndex++;
    }

    private void SetAllSkills(bool open)
    {
        for (int skill = 0; skill <= Dodge; skill++)
            ShowSkillPanel(skill, effect: false, open);
    }

    private void OnNewTaskQG(TaskRecordItem row)
    {
        // Whoever hasn't done what the last lesson asked for is past it all the same.
        if (GameSceneManager.bInBattleGuideScene())
        {
            Role?.Get<FirstBattle>().CancelWarningSkillStopAction?.Invoke();
            EndGuide(ref _shanbiGuide, _shanbiGuide);
            EndGuide(ref _yingJiGuide, _yingJiGuide);
        }
        OpenSkillByTask(row.taskNo, effect: true);
        if (row.Template is { ShowQG.Length: > 0 } task && Role is { } role)
            ShowLeaps(task, role);
        if (row.taskNo == GameConfigManager.GetIntVal("BattleGuideShanBiTask"))
            ShowShanbiBtn();
    }

    private void ShowLeaps(Task quest, CRoleObject role)
    {
        if (Instance.Get<QinggongShowControl>().OrNull() is null)
            role.Get<FirstBattle>().InitQGShow();
        if (Instance.Get<QinggongShowControl>().OrNull() is { } leaps)
        {
            leaps.SetDatas(quest.ShowQG + (RoleJob)role.job, QinggongShowControl.QingGongMode.Guide);
            leaps.Showtime(() => OnLeapsShown(role, quest.ID));
            role.UnLockQinggong();
        }
        if (!GameSceneManager.bInBattleGuideScene())
            return;
        SetAllSkills(false);
        ShowSkillPanel(Emergency, effect: false, open: false);
        role.JoyControl = false;
        role.HideRoleArrow();
    }

    /// <summary>The player has pressed the button, and it goes, or he has sent the hint away: then he wants no more leaps.</summary>
    private void EndLeapGuide(GuideStepContainer over)
    {
        EndGuide(ref _shanbiGuide, over);
        TimerManager.AddDelayTimer(LeapsRefused, 0, _ =>
        {
            if (!Need("QingGongShow").Active)
                return;
            Need("QingGongShow").Active = false;
            Instance.Get<QinggongShowControl>().OrNull()?.End();
        });
    }

    private void TakeLeap()
    {
        Need("QingGongShow").Active = false;
        if (Role is not { } role || Instance.Get<QinggongShowControl>().OrNull() is not { } leaps)
            return;
        role.JoyControl = true;
        if (GameSceneManager.bInBattleGuideScene() && _currentStage is QinggongStage.Sprint or QinggongStage.SpeFiveUp)
            SystemSetting.ChangeCameraView(_currentStage == QinggongStage.Sprint ? EnumView.Free : EnumView.Fixed);
        leaps.GotoNextStage((int)_currentStage);
    }

    /// <summary>Goes on with the quest that has begun with them.</summary>
    private void OnLeapsShown(CRoleObject role, int quest)
    {
        role.JoyControl = true;
        SetAllSkills(true);
        if (GameSceneManager.bInBattleGuideScene())
            TaskTipPanel.ShowTaskTip("talk_UI_309015", closed: null, auto: true, delay: 0);
        else
            TimerManager.AddTimerRepeat(AutoFindRoad, WalkDelay, _ => WalkOn(role, quest));
    }

    /// <summary>Whoever still comes down can't walk yet.</summary>
    private static void WalkOn(CRoleObject role, int quest)
    {
        if (role.IsInAir)
            return;
        TimerManager.Destroy(AutoFindRoad);
        if (PlayerMainPanel.Get<QuestTracker>() is { } tracker)
            (tracker.fastTaskInfos.GetValueOrDefault($"{quest}") ?? tracker.GetMainTaskInfo())?.OnClick();
    }

    private void OnLightning(params object?[] args)
    {
        StopLightning();
        _eSceneLightning01 = args[0] as Node;
        if (_eSceneLightning01 == null || _openingSkill == null)
        {
            StopLightning();
            return;
        }
        _eSceneLightning01.Position = s_sky;
        TimerManager.AddTimerRepeat(StartLightningTimer, LightningPeriod,
            _ => TimerManager.AddDelayTimer(StartLightningDelay, Random.Shared.Next(1, 4), _ => Flash()));
    }

    private void Flash()
    {
        if (_eSceneLightning01 == null)
            StopLightning();
        else
            _eSceneLightning01.GetComponentBelow<LightningCurve>().OrNull()?.StartLighning();
    }

    private void StopLightning()
    {
        TimerManager.Destroy(StartLightningTimer);
        TimerManager.Destroy(StartLightningDelay);
        EffectControl.DestroyEffect(_eSceneLightning01);
        _eSceneLightning01 = null;
    }
}
