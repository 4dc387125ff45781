using Orrin.Client.Features.CampWar;
using Orrin.Client.Records;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.MainView;

// Riding, and whom the role may fight.
public partial class PlayerMainPanel
{
    /// <summary>A public scene in which nobody may choose.</summary>
    private const int PeacefulScene = 613;

    /// <summary>The button for riding is there.</summary>
    public bool OffersRide => Need("ride").ActiveInTree;

    /// <summary>Shows the button for riding if the player can ride here.</summary>
    public void CanShowRideBtn() => Need("ride").Active =
        Instance.Get<MountDataView>()!.mountDataViewObjectItems.Count > 0
        && TemplateManager.GetTemplateData<MountShowTimeData>()?.canMountScenes.Contains(GameSceneManager.sceneID) == true
        && Role is not { bKidnap: true };

    /// <summary>Gets on the mount or off it; who escorts somebody is told to stay on foot.</summary>
    /// <param name="pressed">The player asks for it himself, and not for something that he does on foot.</param>
    public void OnRideBtnClick(bool pressed)
    {
        if (Role is not { } role)
            return;
        if (role.mDataObject?.QueryPropObject(ObjPropDefine.PropLinkNpc, out ObjectID npc) == true && npc != ObjectID.zero)
            Tell("CanNotGoMountWhenEscortTip");
        else
            role.OnRideBtnClick(pressed);
    }

    public void ShowRideBtnState(bool riding)
    {
        Need<Button>("ride").IsChosen = riding;
        takePhotoPanel.OrNull()?.SetMountBtnState(riding);
    }

    public void ShowPkModeButton() => Need("PKModeBtnbg").Active =
        CampManager.GetSceneType() == (int)CampManager.SceneAttackType.SCENE_ATTACK_PUBLIC_SCENE && GameSceneManager.sceneID != PeacefulScene;

    public void SetSelectedPkMode(string spriteName) => Need<UISprite>("PKModeBtn").spriteName = spriteName;

    /// <summary>Whether the role attacks the flags of other guilds.</summary>
    public void SetAttackFlagMode(bool flag) => Need<Text>("FlagState/Text").Content = flag ? "ON" : "OFF";

    public void SetAttackFlagState(bool isShown) => Need("FlagState").Active = isShown;

    private static void Tell(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), true);
}
