using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>
/// The player's mounts: mounting, dismounting, and the server's messages. Mounts.Hints.cs tells what the player can do for them.
/// </summary>
public sealed partial class Mounts : RoleFeature
{
    private const int FailureSound = 121;
    private const int LevelSound = 132;
    private const int StepSound = 133;
    private const string WhistleSound = "whistle";

    /// <summary>How much the player has fed today.</summary>
    public readonly RideFeedNumRecordData rideFeedRecordData = new();

    /// <summary>The skins that the player owns, as the server listed them last.</summary>
    public readonly OrderedDictionary<string, MountSkinItemData> mountSkinItemDatas = [];

    /// <summary>
    /// True if the player wants to ride. The role then mounts by itself, for example in the next scene.
    /// </summary>
    /// <remarks>The session keeps it, since each scene has a new <see cref="Mounts"/>.</remarks>
    public bool needMount
    {
        get => Session.Get<RidingChoice>().WantsToRide;
        set => Session.Get<RidingChoice>().WantsToRide = value;
    }

    /// <summary>The role has requested to mount, and <see cref="DownMount"/> hasn't been called since.</summary>
    private bool _hasRequestedMount;

    /// <summary>Raised when the server has sent the player's skins or unlocked one.</summary>
    public Listeners<Mounts> SkinsChanged { get; } = new();

    /// <summary>How much the mount has been fed for the next star.</summary>
    public int mFeedVal => Role.IntOf(ObjPropDefine.PropCurFeeding, 0);

    /// <summary>Whether roles can ride in the current scene.</summary>
    internal static bool CanRideInScene =>
        TemplateManager.GetTemplateData<MountShowTimeData>()?.canMountScenes.Contains(GameSceneManager.sceneID) == true;

    private static MountDataView MountData => Instance.Get<MountDataView>()!;

    public override void OnEnter()
    {
        Mirror(MountData);
        Mirror(rideFeedRecordData);

        // The other messages about mounts aren't needed.
        Handle(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_SKIN_MSG_RES, OnMsgMountSkinList);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_CHANGE_SKIN, OnMsgMountSkinChange);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_UPGRADE_LEVEL, OnMsgMountLevelUp);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_UPGRADE_STEP, OnMsgMountStepUp);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_RIDE_SKIN_UNLOCK, OnMsgMountSkinUnlock);
    }

    public override void OnReady()
    {
        OnLogicMountQuerySkinList(1);
        UpMount();
    }

    /// <summary>Mounts or dismounts, if that is possible now.</summary>
    /// <param name="uiPress">True if the player clicked the button for it, false if an action needs the role on foot.</param>
    public void OnRideBtnClick(bool uiPress)
    {
        if (Role.Dead)
            return;
        if (FindRefusal() is { } reason)
        {
            if (reason.Length > 0)
                ShowNotice(reason, PromptType.Style.FAILED);
            return;
        }

        bool isMounting = !Role.isOnMount;
        if (uiPress)
            needMount = isMounting;
        if (isMounting && uiPress)
            SoundControl.PlayObjectAudio(Role.mVisualTrans, WhistleSound, bCGAudio: false);
        if (isMounting)
            UpMount();
        else
            DownMount(false, false);
    }

    /// <summary>Mounts, if the player wants to ride and the role can. A role on a cart stays there.</summary>
    public void UpMount()
    {
        if (!needMount || !CanRideInScene || Role is not { Dead: false, isOnMount: false, isOnEscort: false, bKidnap: false })
            return;
        _hasRequestedMount = true;
        OnMountRideUPDown(0);
    }

    /// <summary>Dismounts, also if the request to mount hasn't been answered yet.</summary>
    internal void Dismount()
    {
        if (Role.isOnMount || _hasRequestedMount)
            DownMount(false, bForce: true);
    }

    /// <param name="immediately">The mount disappears at once instead of dissolving.</param>
    /// <param name="bForce">Sends the request even if the role doesn't seem to ride.</param>
    public void DownMount(bool immediately, bool bForce)
    {
        if (Role.isOnMount || bForce)
            OnMountRideUPDown(1);
        _hasRequestedMount = false;
        Instance.Get<FirstPersonCameraControl>().OrNull()?.ZoomOutCamera(0.5f, 0);
        if (Role.mDynamicUnit is { } unit)
            unit.isRideMount = false;
        Role.DownMountProcess(immediately);
        Role.PlayFootSound();
    }

    public static void OnLogicMountQuerySkinList(int mountIndex) => Send(C2S_Mount_Sub_Msg.CS_MOUNT_SKIN_MSG_REQ, mountIndex);

    public static void OnLogicMountChhngeSkin(string skinID, int mountIndex) =>
        Send(C2S_Mount_Sub_Msg.CS_MOUNT_CHANGE_SKIN, skinID, mountIndex);

    /// <summary>Feeds the mount.</summary>
    /// <param name="quality">The colour of the food.</param>
    public static void OnMountRaise(int quality) => Send(C2S_Mount_Sub_Msg.CS_MOUNT_SINGLE_FEED, quality);

    /// <summary>Gives the mount several meals of a colour.</summary>
    public static void Feed(int quality, int meals)
    {
        for (int meal = 0; meal < meals; meal++)
            OnMountRaise(quality);
    }

    /// <summary>Requests to mount (0) or to dismount (1).</summary>
    public static void OnMountRideUPDown(int type) => Send(C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN, type);

    public static void OnMountSkillUpgrade(string skillId) => Send(C2S_Mount_Sub_Msg.CS_MOUNT_SKILL_UPGRADE, skillId);

    /// <summary>Marks a new skin as seen.</summary>
    public static void OnMountSkinFlag(string id) => Send(C2S_Mount_Sub_Msg.CS_RIDE_CLEAR_SKIN_FLAG, id);

    public static void OnMountSkillUnlock(string skillId) => Send(C2S_Mount_Sub_Msg.CS_RIDE_SKILL_UNLOCK, skillId);

    public static void OnLockMountSkin(string skinId) => Send(C2S_Mount_Sub_Msg.CS_RIDE_SKIN_UNLOCK, skinId);

    private static void Send(params object[] request) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RIDE, request);

    private void OnMsgMountSkinList(MessageValues message)
    {
        mountSkinItemDatas.Clear();
        for (int left = message.Skip().Int(); left > 0 && message.HasMore; left--)
        {
            var skin = new MountSkinItemData(message.Text(), message.Int(), message.Int());
            mountSkinItemDatas[skin.skinID] = skin;
        }
        SkinsChanged.Raise(this);
    }

    private void OnMsgMountSkinChange(MessageValues message)
    {
        if (ShowResult(message, "MountPanel_ChangeSkin") != true)
            return;
        DownMount(false, false);
        UpMount();
    }

    private void OnMsgMountLevelUp(MessageValues message)
    {
        if (ShowResult(message, "MountPanel_UpgradeLevel") is { } hasSucceeded)
            SoundControl.PlayUIAudio(hasSucceeded ? LevelSound : FailureSound);
    }

    private void OnMsgMountStepUp(MessageValues message)
    {
        if (ShowResult(message, "MountPanel_UpgradeStep") == true)
            SoundControl.PlayUIAudio(StepSound);
    }

    private void OnMsgMountSkinUnlock(MessageValues message) => SkinsChanged.Raise(this);

    private static void ShowNotice(string key, PromptType.Style style) => SystemText.ShowMsgTips(TextManager.GetUIString(key), style);

    /// <summary>Shows the player whether a request has succeeded, and returns it; null for an unknown result.</summary>
    private static bool? ShowResult(MessageValues message, string text)
    {
        var result = (MountOptResult)message.Skip().Int();
        if (!Enum.IsDefined(result))
            return null;
        bool hasSucceeded = result == MountOptResult.MountOpt_Success;
        ShowNotice(text + (hasSucceeded ? "_02" : "_01"), hasSucceeded ? PromptType.Style.SUCCESS : PromptType.Style.FAILED);
        return hasSucceeded;
    }

    /// <summary>Text key of a reason why the role can't mount or dismount now; empty for one that isn't shown, null without one.</summary>
    private string? FindRefusal()
    {
        if (MountData.mountDataViewObjectItems.Count == 0 || Role.mCantMove == 1)
            return "MountPanel_NoGet";
        if (Role.mReadyRide)
            return "MountRidingTip";
        if (Role.IsPlaySkill)
            return "";
        if (Role.mDynamicUnit is { underwater: true })
            return "CantRideMountUnderWater";
        return !Role.isOnMount && Role.fightState >= 1 ? "FightMountRidingTip" : null;
    }

    private sealed class RidingChoice
    {
        public bool WantsToRide { get; set; } = true;
    }
}
