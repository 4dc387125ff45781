using Orrin.Client.App;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Team;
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
            window.InitMainViewRedPoint,
            () => window.UpdateFuncActivityPreBtn(Get<Functions>().nextFa),
            OfferDownload,
            () => EnterSceneMode(window, mode),
            () => GameSceneManager.scene?.ResetStaticInitsCheckPos(),
        ]);
    }

    private void OfferDownload()
    {
        UIManager.HidePanel<DownloadPanel>();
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
            _ when GameSceneManager.bInTowerScene() => (true, () => { PlayerMainPanel.Get<TowerBlock>()?.EnterTowerScene(); }),
            SceneMode.ScreenSecret or SceneMode.GuardSecret or SceneMode.SneakOnSecretScene => (false, () => { PlayerMainPanel.Get<BossBlock>()?.OpenSecretPanel(false, false); }),
            _ when GameSceneManager.bInDailyZone() => (false, EnterDailyZone),
            SceneMode.Arena => (false, window.EntryArena),
            SceneMode.GuildStation => (true, () => { PlayerMainPanel.Get<GuildBlock>()?.OpenGuildStationPanel(); }),
            _ when GameSceneManager.bInBattleGuideScene() => (true, () => Get<FirstBattle>().Enter(window)),
            SceneMode.TeamWork => (true, EnterTeamZone),
            SceneMode.WorldBoss => (true, () => { PlayerMainPanel.Get<BossBlock>()?.OpenWorldBossPart(); }),
            SceneMode.EnemyChallenge => (false, window.HideRightTopElem),
            SceneMode.BorderAuction => (false, window.OnEnterTimeLimitScene),
            _ when GameSceneManager.bInNightCity() => (false, window.OnEnterNightScene),
            _ when GameSceneManager.bInGuildBossScene() => (true, () => { PlayerMainPanel.Get<GuildBlock>()?.EnterGuildBossScene(); }),
            SceneMode.CrossBattle => (true, window.LoadCrossBattlePart),
            _ => (true, default(Action)),
        };
        CanUseQinggong(true);
        enter?.Invoke();
        if (!leaps)
            CanUseQinggong(false);
    }

    private static void EnterDailyZone()
    {
        PlayerMainPanel.Get<BossBlock>()?.OpenSecretPanel(false, true);
        HangUpManager.SetHangUp();
    }

    private static void EnterTeamZone()
    {
        PlayerMainPanel.Get<BossBlock>()?.OpenSecretPanel(true, false);
        PlayerMainPanel.Get<TeamZone>()?.EnterTeamZone();
    }
}
