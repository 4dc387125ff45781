using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>The first fight, which shows how to play.</summary>
public sealed class FirstBattle : RoleFeature
{
    /// <summary>The quest in which the guide to leaping ends.</summary>
    private const int LeapGuideTask = 309015;

    private const string CheckNpc = "CheckNpc";
    private const string DodgedBlow = "CancelWarningSkillStop";
    private const string Dodged = "CancelWarningSkillStop2";
    private const double CheckPeriod = 0.1;
    private const int MostChecks = 600;

    /// <summary>The player knows how leaps follow one another.</summary>
    public static bool HasFlown => ObjectManager.mRole?.Get<QuestLog>().taskCompleteRecordData.CheckTaskComplete(LeapGuideTask) == true;

    /// <summary>Warns of the blow.</summary>
    private Node? _guideShanbiEff;

    /// <summary>Ends the blow that the player is to dodge; null while there is none.</summary>
    public Action? CancelWarningSkillStopAction { get; set; }

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_START_SCENE, ShowMainPanelShanBi);

    public override void OnReady()
    {
        if (!GameSceneManager.bInBattleGuideScene())
            return;
        Role.Get<QuestLog>().taskCompleteRecordData.Changed.Add(this, _ => CheckGuideMark());
        CheckGuideMark();
    }

    /// <summary>The show of leaps outlives the scenes, and would go on with the next role.</summary>
    public override void OnLeave()
    {
        foreach (string timer in (string[])[CheckNpc, DodgedBlow, Dodged])
            TimerManager.Destroy(timer);
        CancelWarningSkillStopAction?.Invoke();
        EffectControl.DestroyEffect(_guideShanbiEff);
        Instance.Get<QinggongShowControl>().OrNull()?.Clear();
    }

    /// <summary>The role stands where it is taught to fight and to leap.</summary>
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

    /// <summary>The player has dodged as the first battle teaches: it goes on.</summary>
    public void CancelWarningSkillStop()
    {
        TimerManager.AddDelayTimer(DodgedBlow, 1, _ => CancelWarningSkillStopAction?.Invoke());
        TimerManager.AddDelayTimer(Dodged, 2, static _ => Send(StartSceneMsg.START_SCENE_CANCEL_WARING_SKILL_STOP));
    }

    /// <summary>The player has drunk the potion as the first battle teaches.</summary>
    public static void CancelControlHpStop() => Send(StartSceneMsg.START_SCENE_CANCEL_CONTROL_HP_STOP);

    /// <summary>Tells the server that the guide to leaping is over.</summary>
    public void GuideQingGongEnd() => Send(StartSceneMsg.START_SCENE_FORCE_LOCATE_POS);

    /// <summary>Begins the show that teaches leaping.</summary>
    public void InitQGShow()
    {
        if (World.Current.Find("GameControl").OrNull()?.GetOrAddComponent<QinggongShowControl>() is not { } show)
            return;
        show.CanChangeStageCallback = ShowQGGuide;
        Instance.Set(show);
    }

    private static void Send(StartSceneMsg message) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_STARTSCENE, message);

    /// <summary>Nobody sees the role's mark before the battle is won.</summary>
    private void CheckGuideMark()
    {
        bool isWon = Role.Get<QuestLog>().taskCompleteRecordData.CheckTaskComplete(GameConfigManager.GetIntVal("BattleGuideOpenTask"));
        float scale = TemplateManager.GetTemplateData<MarkData>()?.Find(Role.TextOf(ObjPropDefine.PropActiveMarker))?.runScale ?? 1;
        if (Role.moMark != null)
            Role.moMark.LocalScale = new(isWon ? scale : 0);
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

    private void ShowMainPanelShanBi(MessageValues read)
    {
        switch (read.Int())
        {
            case 0:
                var (who, skill) = (read.Text(), read.Text());
                if (!UIManager.HasPanel<PlayerMainPanel>())
                    UIManager.CreatePanel<PlayerMainPanel>();
                UIManager.CallPanelFunc<PlayerMainPanel>((main, _) => PlayerMainPanel.Get<TeachingBlock>()?.ShowShanbiBtn());
                WhenModelIsThere(who, boss => ShowBlowToDodge(boss, skill));
                break;
            case 2:
                WhenModelIsThere(read.Text(), target => PlayerMainPanel.Get<TeachingBlock>()?.ShowYingJiSkill(target));
                break;
            case 3:
                SystemPrompt.ShowMsgBox("", TextManager.GetString(TeachingBlock.SkipQuestion), PromptType.Style.CANCEL_OK,
                    funOk: _ => SkipBattleGuide());
                break;
        }
    }

    /// <summary>The object may still be to come, and its model too. After a minute nobody waits any more.</summary>
    private static void WhenModelIsThere(string ident, Action<CGameObject> act)
    {
        int left = MostChecks;
        TimerManager.AddTimerRepeat(CheckNpc, CheckPeriod, _ =>
        {
            if (ObjectManager.FindObject(ident) is { frameEvt: not null } found)
            {
                TimerManager.Destroy(CheckNpc);
                act(found);
            }
            else if (--left == 0)
            {
                TimerManager.Destroy(CheckNpc);
            }
        });
    }

    private void ShowBlowToDodge(CGameObject boss, string skill)
    {
        if (Instance.Get<FirstPersonCameraControl>().OrNull() is { } view)
            view.TurnTo(boss.Position);
        (boss as CNpcObject)?.PlayBossWarningSkill(skill);
        ShowBattleGuideShanbiEff();

        // Whoever doesn't wait for the blow has a fight.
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
