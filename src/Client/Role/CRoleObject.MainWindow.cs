using Orrin.Client.App;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Scene;

namespace Orrin.Client.Role;

/// <summary>How the role makes the main window its own, and how the window changes with the scene.</summary>
public partial class CRoleObject
{
    /// <summary>The quest in which the guide to leaping ends.</summary>
    private const int LeapGuideTask = 309015;

    /// <summary>The main window, null until the role is about to be ready.</summary>
    public PlayerMainPanel? mPlayerMainPanel;

    /// <summary>The sub-messages of CLIENT_CUSTOMMSG_STARTSCENE.</summary>
    public enum StartSceneMsg
    {
        START_SCENE_CANCEL_WARING_SKILL_STOP = 0,
        START_SCENE_CANCEL_CONTROL_HP_STOP = 1,
        START_SCENE_CHANGE_NCP_RESOURCE = 3,
        START_SCENE_FORCE_LOCATE_POS = 4,
        START_SCENE_SKIP_START_SCENE = 5,
    }

    /// <summary>Allows or forbids leaps in this scene, and shows it on their button.</summary>
    public void CanUseQinggong(bool real)
    {
        canUseQinggong = real;
        mPlayerMainPanel.OrNull()?.SetQinggongBtnState(real ? PlayerMainPanel.QinggongBtnState.CanUse : PlayerMainPanel.QinggongBtnState.NoCanUse);
    }

    /// <summary>Tells the server that the guide to leaping is over.</summary>
    public void GuideQingGongEnd() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_STARTSCENE, (int)StartSceneMsg.START_SCENE_FORCE_LOCATE_POS);

    /// <summary>Begins the show that teaches leaping.</summary>
    public void InitQGShow()
    {
        if (World.Current.Find("GameControl").OrNull()?.GetOrAddComponent<QinggongShowControl>() is not { } show)
            return;
        show.CanChangeStageCallback = ShowQGGuide;
        Instance.Set(show);
    }

    /// <summary>The show outlives the scenes, and would go on with the next role.</summary>
    private static void EndQGShow() => Instance.Get<QinggongShowControl>().OrNull()?.Clear();

    private void ShowQGGuide(int stage) => mPlayerMainPanel.OrNull()?.ShowQGGuide((QinggongStage)stage);

    private void SetUpMainWindow() => UIManager.CallPanelFunc<PlayerMainPanel>(OnCallPlayerMainViewPanel, GameSceneManager.GetSceneMode());

    private void OnCallPlayerMainViewPanel(PanelLogic? view, object?[] args)
    {
        if (_hasLeft || view.OrNull() is not PlayerMainPanel window || args is not [SceneMode mode, ..])
            return;
        Run(
        [
            window.Reset,
            window.OnRoleEnter,
            () => window.InitFollowRole(OnFightPartnerVo),
            window.RegistBorderTaskInfo,
            window.RegistDailyTaskInfo,
            window.InitMainViewRedPoint,
            window.InitFuncActivityRedPoint,
            window.ExitTowerScene,
            window.ExitGuildBossScene,
            window.RefreshAllChatItems,
            window.OpenPowerTip,
            window.ShowMainTaskTip,
            () => window.UpdateFuncActivityPreBtn(nextFa),
            OfferDownload,
            () => EnterSceneMode(window, mode),
            () => GameSceneManager.scene?.ResetStaticInitsCheckPos(),
        ]);
    }

    private void OfferDownload()
    {
        UIManager.HidePanel(UIManager.GetPanelScript<DownloadPanel>());
        if (!GameSceneManager.bInBattleGuideScene() && (IntOf(ObjPropDefine.DlcAward, 0) == 0 || !DLCManager.IsClientDLCCompleted()))
            UIManager.CreatePanel<DownloadPanel>();
    }

    /// <summary>Shows what belongs to the scene. Some scenes are of several kinds: the first that fits counts.</summary>
    private void EnterSceneMode(PlayerMainPanel window, SceneMode mode)
    {
        (bool leaps, Action? enter) = mode switch
        {
            SceneMode.PlunderBattle => (true, window.LoadPlunderBattlePart),
            SceneMode.AreaBattle => (true, window.LoadAreaBattlePart),
            SceneMode.AsuraBattle => (true, window.LoadAsuraBattlePart),
            SceneMode.MeleeBattle => (true, window.LoadMeleeBattlePart),
            _ when GameSceneManager.bInJailScene() => (true, window.EnterJail),
            SceneMode.Border => (true, window.LoadBorderBattlePart),
            _ when GameSceneManager.bInTowerScene() => (true, window.EnterTowerScene),
            SceneMode.ScreenSecret or SceneMode.GuardSecret or SceneMode.SneakOnSecretScene => (false, () => window.OpenSecretPanel(false, false)),
            _ when GameSceneManager.bInDailyZone() => (false, () => EnterDailyZone(window)),
            SceneMode.Arena => (false, window.EntryArena),
            SceneMode.GuildStation => (true, window.OpenGuildStationPanel),
            _ when GameSceneManager.bInBattleGuideScene() => (true, () => EnterBattleGuide(window)),
            SceneMode.TeamWork => (true, () => EnterTeamZone(window)),
            SceneMode.WorldBoss => (true, window.OpenWorldBossPart),
            SceneMode.EnemyChallenge => (false, window.HideRightTopElem),
            SceneMode.BorderAuction => (false, window.OnEnterTimeLimitScene),
            _ when GameSceneManager.bInNightCity() => (false, window.OnEnterNightScene),
            _ when GameSceneManager.bInGuildBossScene() => (true, window.EnterGuildBossScene),
            SceneMode.CrossBattle => (true, window.LoadCrossBattlePart),
            _ => (true, default(Action)),
        };
        CanUseQinggong(true);
        enter?.Invoke();
        if (!leaps)
            CanUseQinggong(false);
    }

    private static void EnterDailyZone(PlayerMainPanel window)
    {
        window.OpenSecretPanel(false, true);
        HangUpManager.SetHangUp();
    }

    private static void EnterTeamZone(PlayerMainPanel window)
    {
        window.OpenSecretPanel(true, false);
        window.EnterTeamZone();
    }

    private void EnterBattleGuide(PlayerMainPanel window)
    {
        if (taskRecordData.GetMainTask() is { IsMain: true } task)
        {
            MessageHandler.OnLogicSwitchGroup(task.taskNo);
            MessageHandler.OnLogicSwitchScene(task.taskNo);
        }
        if (taskRecordData.GetTaskById(LeapGuideTask).isRuning)
            GuideQingGongEnd();
        window.InitBattleGuide();
        InitQGShow();
    }
}
