using Orrin.Client.Features;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Features.PkModes;
using Orrin.Client.Features.Rivals;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Platform;
using Orrin.Framework.Values;

namespace Orrin.Client.MainView;

/// <summary>The buttons for riding and for the fight mode.</summary>
public sealed class RideButtons : MainBlock
{
    /// <summary>A public scene in which the fight mode can't be changed.</summary>
    private const int PeacefulScene = 613;
    private const int RideSound = 119;
    private const int NoSound = 0;

    private static readonly GameKey s_ride = new("Ride", "gets on the mount, or off it", Key.R);

    private static bool IsPublicScene => CampManager.GetSceneType() == (int)CampManager.SceneAttackType.SCENE_ATTACK_PUBLIC_SCENE;

    /// <summary>Shows the button for riding if that is possible here.</summary>
    public void CanShowRideBtn() => Need("ride").Active =
        Instance.Get<MountDataView>()!.mountDataViewObjectItems.Count > 0
        && Mounts.CanRideInScene
        && Role is not { bKidnap: true };

    /// <summary>Gets on the mount or off it. Players on an escort cart are told that they can't ride.</summary>
    /// <param name="pressed">Whether the player has pressed the button.</param>
    public void OnRideBtnClick(bool pressed)
    {
        if (Role is not { } role)
            return;
        if (role.mDataObject?.QueryPropObject(ObjPropDefine.PropLinkNpc, out ObjectID npc) == true && npc != ObjectID.zero)
            ShowTipText("CanNotGoMountWhenEscortTip");
        else
            role.Get<Mounts>().OnRideBtnClick(pressed);
    }

    public void ShowRideBtnState(bool riding)
    {
        Need<Button>("ride").IsChosen = riding;
        PlayerMainPanel.Get<PhotoMode>()?.takePhotoPanel.OrNull()?.SetMountBtnState(riding);
    }

    public void ShowPkModeButton() => Need("PKModeBtnbg").Active = IsPublicScene && GameSceneManager.sceneID != PeacefulScene;

    public void SetSelectedPkMode(string spriteName) => Need<UISprite>("PKModeBtn").spriteName = spriteName;

    /// <summary>Shows whether the role attacks the flags of other guilds.</summary>
    public void SetAttackFlagMode(bool flag) => Need<Text>("FlagState/Text").Content = flag ? "ON" : "OFF";

    public void SetAttackFlagState(bool isShown) => Need("FlagState").Active = isShown;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("ride"), PressRide, soundIndex: NoSound);
        BindKey(s_ride, Need<Button>("ride"));
        BindButton(Need<Button>("PKModeBtnbg"), ChoosePkMode);
        Instance.Get<MountDataView>()!.Changed.Add(this, _ => CanShowRideBtn());
    }

    protected internal override void OnReady(CRoleObject role)
    {
        ShowPkModeButton();
        Observe(role, ObjPropDefine.PropKidnap, CanShowRideBtn);
        Observe(role, ObjPropDefine.PKModel, () => SetSelectedPkMode(GameConfigManager.GetStrVal($"PKMode{role.pkModel}")));
        Observe(role, ObjPropDefine.IsAttackGuildFlag,
            () => SetAttackFlagMode(role.Get<GuildFlags>().IsAttackGuildFlag == 1 && GameSceneManager.bInNightCity()));
    }

    /// <summary>Plays no sound when the role gets on, because it whistles for its mount.</summary>
    private void PressRide()
    {
        if (Role is { isOnMount: true })
            SoundControl.PlayUIAudio(RideSound);
        OnRideBtnClick(true);
    }

    private static void ChoosePkMode()
    {
        if (!IsPublicScene)
            ShowFailureText("CantSelectPkMode");
        else if (Role?.mLevel <= GameConfigManager.GetIntVal("NewPlayerProtectLv"))
            ShowFailureText("CantSelectPkModeBelowLevel30");
        else if (Role?.Get<Duels>().bPVP == true)
            ShowFailureText("CantSelectPkMode");
        else
            UIManager.CreatePanel<PKModeSelectPanel>();
    }
}
