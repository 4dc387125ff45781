using Orrin.Client.App;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Scene;

namespace Orrin.Client.Role;

/// <summary>Connects the role with the main window, which changes with the kind of scene.</summary>
public partial class CRoleObject
{
    /// <summary>The main window; null until the role is about to be ready.</summary>
    public PlayerMainPanel? mPlayerMainPanel;

    /// <summary>Allows or forbids leaping, and updates the button.</summary>
    public void CanUseQinggong(bool real)
    {
        canUseQinggong = real;
        mPlayerMainPanel.OrNull()?.SetQinggongBtnState(
            real ? PlayerMainPanel.QinggongBtnState.CanUse : PlayerMainPanel.QinggongBtnState.NoCanUse);
    }

    private void SetUpMainWindow() => UIManager.CallPanelFunc<PlayerMainPanel>(OnCallPlayerMainViewPanel);

    private void OnCallPlayerMainViewPanel(PanelLogic? view, object?[] args)
    {
        if (_hasLeft || view.OrNull() is not PlayerMainPanel window)
            return;
        Run(
        [
            window.Reset,
            window.OnRoleEnter,
            window.InitMainViewRedPoint,
            () => window.UpdateFuncActivityPreBtn(Get<Functions>().nextFa),
            UpdateDownloadPanel,
            () => EnterMode(window, MainModes.Current),
            () => GameSceneManager.scene?.ResetStaticInitsCheckPos(),
        ]);
    }

    private void EnterMode(PlayerMainPanel window, MainMode mode)
    {
        CanUseQinggong(mode.AllowsLeaps());
        window.EnterMode(this, mode);
    }

    private void UpdateDownloadPanel()
    {
        UIManager.HidePanel<DownloadPanel>();
        if (!GameSceneManager.bInBattleGuideScene() && (IntOf(ObjPropDefine.DlcAward, 0) == 0 || !DLCManager.IsClientDLCCompleted()))
            UIManager.CreatePanel<DownloadPanel>();
    }
}
