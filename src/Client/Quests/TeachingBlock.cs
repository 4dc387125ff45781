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
/// The main window of the first battle. It shows little but the skills, which are unlocked with the quests of that battle. The guide for
/// leaps also appears in other scenes.
/// </summary>
public sealed class TeachingBlock() : ModeBlock(MainMode.FirstBattle)
{
    private const string LightningEffect = "EScene_Lightning01";
    private const string StartLightningTimer = "StartLightning";
    private const string FlashTimer = nameof(FlashTimer);
    private const string UnlockTimer = "openingSkill";
    private const string LandingTimer = nameof(LandingTimer);
    private const string RefusalTimer = nameof(RefusalTimer);
    private const string UnlockEffect = "EUI_Unlock003";
    private const double LightningIntervalSeconds = 5;
    private const double UnlockDelaySeconds = 1;
    private const double LandingCheckSeconds = 0.3;

    /// <summary>The indices of buttons in the panel of skills.</summary>
    private const int DodgeButton = 5, LeapButton = 6, EmergencyButton = 8;

    /// <summary>The key of the question whether to skip the first battle.</summary>
    public const string SkipQuestion = "ConfirmSkilBattleGuide";

    private const int DodgeGuideId = 8, EmergencyGuideId = 19;

    /// <summary>The first step about leaps in the dodge guide. It belongs to <see cref="QinggongStage.Sprint"/>.</summary>
    private const int SprintStep = 2;

    /// <summary>The quest that unlocks the first row of <see cref="s_unlockedSkills"/>.</summary>
    private const int FirstTaskId = 309004;

    private static readonly int[][] s_unlockedSkills = [[0], [1], [2, 3, 4, DodgeButton]];

    private static readonly string[] s_hiddenPanels = ["RightTopPanel", "Center", "LeftCenterPanel", "CenterBottom", "CenterTop",
        "ExpSlider", "BuffMainContainer", "LeftTopPanel", "map"];

    private static readonly Vector3 s_lightningPosition = new(-87, -47, -85);

    /// <summary>The buttons that appear with an effect; null outside the first battle.</summary>
    private List<Node>? _pendingSkills;

    private int _skillIndex;
    private Node? _eSceneLightning01;
    private GuideStepContainer? _shanbiGuide;
    private GuideStepContainer? _yingJiGuide;

    /// <summary>The stage of the demonstration to which a click on the leap button leads.</summary>
    private QinggongStage _nextStage;

    protected internal override void Enter(CRoleObject role, MainMode mode) => role.Get<FirstBattle>().Enter();

    protected override void Exit()
    {
        _pendingSkills = null;
        SetCameraButton(true);
    }

    /// <summary>Prepares the main window for the first battle.</summary>
    public void InitBattleGuide()
    {
        Hide([.. s_hiddenPanels.Select(Need), Need("ride")]);
        Show(Need("SkipBattle"));
        SetCameraButton(false);
        InitBattleGuideSkillBtn();
        (_skillIndex, _pendingSkills) = (0, []);
        EffectControl.LoadEffectAsset(LightningEffect, OnLightning, ignore: true);
    }

    /// <summary>Starts the guide for dodging.</summary>
    public void ShowShanbiBtn()
    {
        ShowSkillPanel(DodgeButton, effect: true);
        ShowGuideStep(ref _shanbiGuide, DodgeGuideId, 1, step => EndGuide(ref _shanbiGuide, step));
    }

    /// <summary>Starts the guide for the potion.</summary>
    public void ShowYingJiSkill(CGameObject obj)
    {
        ShowSkillPanel(EmergencyButton, effect: true);
        ShowGuideStep(ref _yingJiGuide, EmergencyGuideId, 1, step => EndGuide(ref _yingJiGuide, step));
    }

    /// <summary>
    /// Shows the button for the next stage of a demonstration of leaps, and the dodge guide's step about this stage. Outside the first
    /// battle, players who know leaps only see the first of these steps, with which they can decline the demonstration.
    /// </summary>
    public void ShowQGGuide(QinggongStage stage)
    {
        _nextStage = stage;
        int step = (int)stage - 3;
        bool isKnown = step > SprintStep && !GameSceneManager.bInBattleGuideScene() && FirstBattle.KnowsLeaps;
        if (!isKnown && (step <= 1 || !ShowGuideStep(ref _shanbiGuide, DodgeGuideId, step, EndLeapGuide)))
            LogSystem.LogWarning($"QingGongStage:{step}");
        ShowSkillPanel(LeapButton, effect: false);
    }

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("SkipBattle"), () => TryClose());
        BindButton(Need<Button>("QingGongShow"), ContinueLeap);
        BindKey(GameKey.Find("Leap")!, Need<Button>("QingGongShow"));
    }

    /// <summary>Escape asks whether to skip the battle, since there is no menu yet.</summary>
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
        TimerManager.Destroy(LandingTimer);
        TimerManager.Destroy(UnlockTimer);
        TimerManager.Destroy(RefusalTimer);
        Need("QingGongShow").Active = false;
        EndGuide(ref _shanbiGuide, _shanbiGuide);
        EndGuide(ref _yingJiGuide, _yingJiGuide);
        StopLightning();
    }

    /// <summary>Shows a single step that the server doesn't track. Returns false if there is no such step.</summary>
    private static bool ShowGuideStep(ref GuideStepContainer? shown, int guide, int number, Action<GuideStepContainer> onDone)
    {
        if (Role is not { } role || Guide.Find(guide, number) is not { } step)
            return false;
        shown?.OnRemove();
        shown = GuideStepContainer.Of(step, role);
        shown.Completed = onDone;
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

    /// <summary>Shows the skills that the player's quests have already unlocked, for instance after a reconnect.</summary>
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
        if (task - FirstTaskId is >= 0 and var row && row < s_unlockedSkills.Length)
            foreach (int skill in s_unlockedSkills[row])
                ShowSkillPanel(skill, effect);
    }

    /// <param name="effect">Whether the button appears with an effect, a moment later.</param>
    private void ShowSkillPanel(int index, bool effect, bool open = true)
    {
        var skills = Need("RightBottomPanel");
        if (index >= skills.ChildCount)
            return;
        if (effect)
        {
            if (_pendingSkills == null)
                return;
            _pendingSkills.Add(skills.GetChild(index));
            EffectControl.LoadEffectAsset(UnlockEffect, OnEffectedLoaded, ignore: true);
        }
        else if (index == LeapButton)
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

    /// <summary>All pending buttons appear together, after the last effect.</summary>
    private void OnEffectedLoaded(params object?[] args)
    {
        if (_pendingSkills == null || _skillIndex >= _pendingSkills.Count)
            return;
        TimerManager.Destroy(UnlockTimer);
        TimerManager.AddDelayTimer(UnlockTimer, UnlockDelaySeconds, _ => _pendingSkills?.ForEach(skill => skill.Unhide(this)));
        if (args[0] is Node light && light != null)
            light.Position = _pendingSkills[_skillIndex].Position;
        _skillIndex++;
    }

    private void SetAllSkills(bool open)
    {
        for (int skill = 0; skill <= DodgeButton; skill++)
            ShowSkillPanel(skill, effect: false, open);
    }

    private void OnNewTaskQG(TaskRecordItem row)
    {
        // A new quest also ends a lesson that the player hasn't finished.
        if (GameSceneManager.bInBattleGuideScene())
        {
            Role?.Get<FirstBattle>().CancelWarningSkillStopAction?.Invoke();
            EndGuide(ref _shanbiGuide, _shanbiGuide);
            EndGuide(ref _yingJiGuide, _yingJiGuide);
        }
        OpenSkillByTask(row.taskNo, effect: true);
        if (row.Template is { ShowQG.Length: > 0 } task && Role is { } role)
            StartLeapDemonstration(task, role);
        if (row.taskNo == GameConfigManager.GetIntVal("BattleGuideShanBiTask"))
            ShowShanbiBtn();
    }

    private void StartLeapDemonstration(Task quest, CRoleObject role)
    {
        if (Instance.Get<QinggongShowControl>().OrNull() is null)
            role.Get<FirstBattle>().InitQGShow();
        if (Instance.Get<QinggongShowControl>().OrNull() is { } demonstration)
        {
            demonstration.SetDatas(quest.ShowQG + (RoleJob)role.job, QinggongShowControl.QingGongMode.Guide);
            demonstration.Showtime(() => OnDemonstrationEnd(role, quest.ID));
            role.UnLockQinggong();
        }
        if (!GameSceneManager.bInBattleGuideScene())
            return;
        SetAllSkills(false);
        ShowSkillPanel(EmergencyButton, effect: false, open: false);
        role.JoyControl = false;
        role.HideRoleArrow();
    }

    /// <summary>
    /// Called when the player has clicked the leap button, which hides it, or has dismissed the hint. If the hint was dismissed, the
    /// demonstration ends.
    /// </summary>
    private void EndLeapGuide(GuideStepContainer step)
    {
        EndGuide(ref _shanbiGuide, step);
        TimerManager.AddDelayTimer(RefusalTimer, 0, _ =>
        {
            if (!Need("QingGongShow").Active)
                return;
            Need("QingGongShow").Active = false;
            Instance.Get<QinggongShowControl>().OrNull()?.End();
        });
    }

    private void ContinueLeap()
    {
        Need("QingGongShow").Active = false;
        if (Role is not { } role || Instance.Get<QinggongShowControl>().OrNull() is not { } demonstration)
            return;
        role.JoyControl = true;
        if (GameSceneManager.bInBattleGuideScene() && _nextStage is QinggongStage.Sprint or QinggongStage.SpeFiveUp)
            SystemSetting.ChangeCameraView(_nextStage == QinggongStage.Sprint ? EnumView.Free : EnumView.Fixed);
        demonstration.GotoNextStage((int)_nextStage);
    }

    /// <summary>
    /// Returns control to the player. Outside of the first battle, the quest that has started the demonstration continues.
    /// </summary>
    private void OnDemonstrationEnd(CRoleObject role, int quest)
    {
        role.JoyControl = true;
        SetAllSkills(true);
        if (GameSceneManager.bInBattleGuideScene())
            TaskTipPanel.ShowTaskTip("talk_UI_309015", closed: null, auto: true, delay: 0);
        else
            TimerManager.AddTimerRepeat(LandingTimer, LandingCheckSeconds, _ => ContinueQuest(role, quest));
    }

    /// <summary>Waits until the role has landed.</summary>
    private static void ContinueQuest(CRoleObject role, int quest)
    {
        if (role.IsInAir)
            return;
        TimerManager.Destroy(LandingTimer);
        if (PlayerMainPanel.Get<QuestTracker>() is { } tracker)
            (tracker.fastTaskInfos.GetValueOrDefault($"{quest}") ?? tracker.GetMainTaskInfo())?.OnClick();
    }

    private void OnLightning(params object?[] args)
    {
        StopLightning();
        _eSceneLightning01 = args[0] as Node;
        if (_eSceneLightning01 == null || _pendingSkills == null)
        {
            StopLightning();
            return;
        }
        _eSceneLightning01.Position = s_lightningPosition;
        TimerManager.AddTimerRepeat(StartLightningTimer, LightningIntervalSeconds,
            _ => TimerManager.AddDelayTimer(FlashTimer, Random.Shared.Next(1, 4), _ => Flash()));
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
        TimerManager.Destroy(FlashTimer);
        EffectControl.DestroyEffect(_eSceneLightning01);
        _eSceneLightning01 = null;
    }
}
