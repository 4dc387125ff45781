using Orrin.Client.App;
using Orrin.Client.Features.Partners;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Scene;

namespace Orrin.Client.Role;

/// <summary>How the role makes the main window its own, and how the window changes with the scene.</summary>
public partial class CRoleObject
{
    /// <summary>The main window, null until the role is about to be ready.</summary>
    public PlayerMainPanel? mPlayerMainPanel;

    /// <summary>Allows or forbids leaps in this scene, and shows it on their button.</summary>
    public void CanUseQinggong(bool real)
    {
        canUseQinggong = real;
        mPlayerMainPanel.OrNull()?.SetQinggongBtnState(real ? PlayerMainPanel.QinggongBtnState.CanUse : PlayerMainPanel.QinggongBtnState.NoCanUse);
    }

    private void SetUpMainWindow() => UIManager.CallPanelFunc<PlayerMainPanel>(OnCallPlayerMainViewPanel, GameSceneManager.GetSceneMode());

    private void OnCallPlayerMainViewPanel(PanelLogic? view, object?[] args)
    {
        if (_hasLeft || view.OrNull() is not PlayerMainPanel window || args is not [SceneMode mode, ..])
            return;
        Run(
        [
            window.Reset,
            window.OnRoleEnter,
            () => window.InitFollowRole(Get<Companions>().OnFightPartnerVo),
            window.RegistBorderTaskInfo,
            window.RegistDailyTaskInfo,
            window.InitMainViewRedPoint,
            window.InitFuncActivityRedPoint,
            window.ExitTowerScene,
            window.ExitGuildBossScene,
            window.RefreshAllChatItems,
            window.OpenPowerTip,
            window.ShowMainTaskTip,
            () => window.UpdateFuncActivityPreBtn(Get<Functions>().nextFa),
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
            _ when GameSceneManager.bInBattleGuideScene() => (true, () => Get<FirstBattle>().Enter(window)),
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
}
