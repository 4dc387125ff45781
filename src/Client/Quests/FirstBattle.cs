using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>The first battle, whose guides teach how to fight.</summary>
public sealed class FirstBattle : RoleFeature
{
    /// <summary>The quest of the guide for leaps.</summary>
    private const int LeapGuideTask = 309015;

    private const string ModelTimer = "CheckNpc";
    private const string AttackEndTimer = "CancelWarningSkillStop";
    private const string ReportTimer = "CancelWarningSkillStop2";
    private const double CheckIntervalSeconds = 0.1;
    private const int MaxChecks = 600;

    /// <summary>Whether the player has finished the guide for leaps.</summary>
    public static bool KnowsLeaps => ObjectManager.mRole?.Get<QuestLog>().taskCompleteRecordData.CheckTaskComplete(LeapGuideTask) == true;

    /// <summary>The warning for the attack that the player has to dodge.</summary>
    private Node? _guideShanbiEff;

    /// <summary>Ends the attack that the player has to dodge; null if there is none.</summary>
    public Action? CancelWarningSkillStopAction { get; set; }

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_START_SCENE, ShowMainPanelShanBi);

    public override void OnReady()
    {
        if (!GameSceneManager.bInBattleGuideScene())
            return;
        Role.Get<QuestLog>().taskCompleteRecordData.Changed.Add(this, _ => CheckGuideMark());
        CheckGuideMark();
    }

    public override void OnLeave()
    {
        foreach (string timer in (string[])[ModelTimer, AttackEndTimer, ReportTimer])
            TimerManager.Destroy(timer);
        CancelWarningSkillStopAction?.Invoke();
        EffectControl.DestroyEffect(_guideShanbiEff);

        // The demonstration of leaps would go on in the next scene.
        Instance.Get<QinggongShowControl>().OrNull()?.Clear();
    }

    /// <summary>Called when the role enters the scene of the first battle.</summary>
    public void Enter()
    {
        TaskRecordData quests = Role.Get<QuestLog>().taskRecordData;
        if (quests.GetMainTask() is { IsMain: true } task)
        {
            QuestLog.OnLogicSwitchGroup(task.taskNo);
            QuestLog.OnLogicSwitchScene(task.taskNo);
        }
        if (quests.GetTaskById(LeapGuideTask).isRuning)
            GuideQingGongEnd();
        PlayerMainPanel.Get<TeachingBlock>()?.InitBattleGuide();
        InitQGShow();
    }

    public static void SkipBattleGuide() => Send(StartSceneMsg.START_SCENE_SKIP_START_SCENE);

    /// <summary>Called when the player dodges. Soon ends the enemy's attack, and then tells the server.</summary>
    public void CancelWarningSkillStop()
    {
        TimerManager.AddDelayTimer(AttackEndTimer, 1, _ => CancelWarningSkillStopAction?.Invoke());
        TimerManager.AddDelayTimer(ReportTimer, 2, static _ => Send(StartSceneMsg.START_SCENE_CANCEL_WARING_SKILL_STOP));
    }

    /// <summary>Tells the server that the player has used the potion.</summary>
    public static void CancelControlHpStop() => Send(StartSceneMsg.START_SCENE_CANCEL_CONTROL_HP_STOP);

    /// <summary>Tells the server that the guide for leaps is over.</summary>
    public void GuideQingGongEnd() => Send(StartSceneMsg.START_SCENE_FORCE_LOCATE_POS);

    /// <summary>Prepares the demonstration that teaches leaps.</summary>
    public void InitQGShow()
    {
        if (World.Current.Find("GameControl").OrNull()?.GetOrAddComponent<QinggongShowControl>() is not { } show)
            return;
        show.CanChangeStageCallback = ShowQGGuide;
        Instance.Set(show);
    }

    private static void Send(StartSceneMsg message) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_STARTSCENE, message);

    /// <summary>Hides the role's mark during the first lessons.</summary>
    private void CheckGuideMark()
    {
        bool isShown = Role.Get<QuestLog>().taskCompleteRecordData.CheckTaskComplete(GameConfigManager.GetIntVal("BattleGuideOpenTask"));
        float scale = TemplateManager.GetTemplateData<MarkData>()?.Find(Role.TextOf(ObjPropDefine.PropActiveMarker))?.runScale ?? 1;
        if (Role.moMark != null)
            Role.moMark.LocalScale = new(isShown ? scale : 0);
    }

    private void ShowBattleGuideShanbiEff() =>
        EffectControl.LoadEffectAsset(GameConfigManager.GetStrVal("BattleGuideShanWarning"), loaded =>
        {
            EffectControl.DestroyEffect(_guideShanbiEff);
            _guideShanbiEff = loaded[0] as Node;
            if (HasEnded)
                EffectControl.DestroyEffect(_guideShanbiEff);
            else if (_guideShanbiEff != null)
                _guideShanbiEff.Position = Role.Position;
        }, ignore: true);

    private void ShowQGGuide(int stage) => PlayerMainPanel.Get<TeachingBlock>()?.ShowQGGuide((QinggongStage)stage);

    private void ShowMainPanelShanBi(MessageValues message)
    {
        switch (message.Int())
        {
            case 0:
                var (npcId, skill) = (message.Text(), message.Text());
                if (!UIManager.HasPanel<PlayerMainPanel>())
                    UIManager.CreatePanel<PlayerMainPanel>();
                UIManager.CallPanelFunc<PlayerMainPanel>((main, _) => PlayerMainPanel.Get<TeachingBlock>()?.ShowShanbiBtn());
                WhenModelLoaded(npcId, boss => ShowAttackToDodge(boss, skill));
                break;
            case 2:
                WhenModelLoaded(message.Text(), target => PlayerMainPanel.Get<TeachingBlock>()?.ShowYingJiSkill(target));
                break;
            case 3:
                SystemPrompt.ShowMsgBox("", TextManager.GetString(TeachingBlock.SkipQuestion), PromptType.Style.CANCEL_OK,
                    funOk: _ => SkipBattleGuide());
                break;
        }
    }

    /// <summary>Waits until an object and its model are there, but no longer than a minute.</summary>
    private static void WhenModelLoaded(string ident, Action<CGameObject> act)
    {
        int remainingChecks = MaxChecks;
        TimerManager.AddTimerRepeat(ModelTimer, CheckIntervalSeconds, _ =>
        {
            if (ObjectManager.FindObject(ident) is { frameEvt: not null } found)
            {
                TimerManager.Destroy(ModelTimer);
                act(found);
            }
            else if (--remainingChecks == 0)
            {
                TimerManager.Destroy(ModelTimer);
            }
        });
    }

    private void ShowAttackToDodge(CGameObject boss, string skill)
    {
        if (Instance.Get<FirstPersonCameraControl>().OrNull() is { } view)
            view.TurnTo(boss.Position);
        (boss as CNpcObject)?.PlayBossWarningSkill(skill);
        ShowBattleGuideShanbiEff();

        // A change of the boss's fight state ends the attack, too. The first value doesn't count as a change.
        boss.Changes(ObjPropDefine.PropFightState).Add(this, _ => CancelWarningSkillStopAction?.Invoke());
        CancelWarningSkillStopAction = () =>
        {
            CancelWarningSkillStopAction = null;
            EffectControl.DestroyEffect(_guideShanbiEff);
            EffectControl.DestroyObjectEffect(boss);
            if (boss.frameEvt is { } events)
                events.bIgnoreEvent = true;
            boss.ap?.ResetAnimator();
        };
    }
}
