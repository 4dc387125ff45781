using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>The first fight, which shows how to play.</summary>
public sealed class FirstBattle : RoleFeature
{
    /// <summary>The quest in which the guide to leaping ends.</summary>
    private const int LeapGuideTask = 309015;

    private const string CheckNpc = "CheckNpc";
    private const double CheckPeriod = 0.1;
    private const int MostChecks = 600;

    /// <summary>Ends the blow that the player is to dodge; null while there is none.</summary>
    public Action? CancelWarningSkillStopAction { get; set; }

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_START_SCENE, ShowMainPanelShanBi);

    /// <summary>The show of leaps outlives the scenes, and would go on with the next role.</summary>
    public override void OnLeave()
    {
        TimerManager.Destroy(CheckNpc);
        Instance.Get<QinggongShowControl>().OrNull()?.Clear();
    }

    /// <summary>The role stands where it is taught to fight and to leap.</summary>
    public void Enter(PlayerMainPanel window)
    {
        TaskRecordData quests = Role.Get<QuestLog>().taskRecordData;
        if (quests.GetMainTask() is { IsMain: true } task)
        {
            MessageHandler.OnLogicSwitchGroup(task.taskNo);
            MessageHandler.OnLogicSwitchScene(task.taskNo);
        }
        if (quests.GetTaskById(LeapGuideTask).isRuning)
            GuideQingGongEnd();
        PlayerMainPanel.Get<TeachingBlock>()?.InitBattleGuide();
        InitQGShow();
    }

    public static void SkipBattleGuide() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_STARTSCENE, StartSceneMsg.START_SCENE_SKIP_START_SCENE);

    /// <summary>The player has dodged as the first battle teaches: it goes on.</summary>
    public void CancelWarningSkillStop() => Unbuilt.Here();

    /// <summary>Tells the server that the guide to leaping is over.</summary>
    public void GuideQingGongEnd() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_STARTSCENE, StartSceneMsg.START_SCENE_FORCE_LOCATE_POS);

    /// <summary>Begins the show that teaches leaping.</summary>
    public void InitQGShow()
    {
        if (World.Current.Find("GameControl").OrNull()?.GetOrAddComponent<QinggongShowControl>() is not { } show)
            return;
        show.CanChangeStageCallback = ShowQGGuide;
        Instance.Set(show);
    }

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
                SystemPrompt.ShowMsgBox("", TextManager.GetString("ConfirmSkilBattleGuide"), PromptType.Style.CANCEL_OK,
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
        (boss as CNpcObject)?.PlayBossWarningSkill(skill);
        CancelWarningSkillStopAction = () =>
        {
            CancelWarningSkillStopAction = null;
            EffectControl.DestroyObjectEffect(boss);
            if (boss.frameEvt is { } events)
                events.bIgnoreEvent = true;
            boss.ap?.ResetAnimator();
        };
    }
}
