using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>The player's mounts: getting on and off, and how the server answers. What he could do for them is in Mounts.Hints.cs.</summary>
public sealed partial class Mounts : RoleFeature
{
    private const int FailureSound = 121;
    private const int LevelSound = 132;
    private const int StepSound = 133;
    private const string Whistle = "whistle";

    /// <summary>How much the player has fed today.</summary>
    public readonly RideFeedNumRecordData rideFeedRecordData = new();

    /// <summary>The skins that the player owns, as the server listed them last.</summary>
    public readonly OrderedDictionary<string, MountSkinItemData> mountSkinItemDatas = [];

    /// <summary>The player wants to ride: the role gets on again by itself after a fight, a long way or a change of scene.</summary>
    /// <remarks>Each scene has a new <see cref="Mounts"/>, but he doesn't change his mind at a door.</remarks>
    public bool needMount
    {
        get => Session.Get<Wishes>().Rides;
        set => Session.Get<Wishes>().Rides = value;
    }

    /// <summary>The last that the server has heard is that the role wants to get on.</summary>
    private bool _asksToRide;

    /// <summary>Tells when the player's skins have changed.</summary>
    public Listeners<Mounts> SkinsChanged { get; } = new();

    /// <summary>How well the mount is fed.</summary>
    public int mFeedVal => Role.IntOf(ObjPropDefine.PropCurFeeding, 0);

    /// <summary>Whether this is a scene in which roles ride.</summary>
    internal static bool MayRideHere =>
        TemplateManager.GetTemplateData<MountShowTimeData>()?.canMountScenes.Contains(GameSceneManager.sceneID) == true;

    private static MountDataView Stable => Instance.Get<MountDataView>()!;

    public override void OnEnter()
    {
        Mirror(Stable);
        Mirror(rideFeedRecordData);

        // The other answers change nothing: what they tell also comes with the mounts themselves.
        Hear(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_SKIN_MSG_RES, OnMsgMountSkinList);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_CHANGE_SKIN, OnMsgMountSkinChange);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_UPGRADE_LEVEL, OnMsgMountLevelUp);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_UPGRADE_STEP, OnMsgMountStepUp);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_RIDE_SKIN_UNLOCK, OnMsgMountSkinUnlock);
    }

    public override void OnReady()
    {
        OnLogicMountQuerySkinList(1);
        UpMount();
    }

    /// <summary>Gets on the mount or off it, or tells the player why not.</summary>
    /// <param name="uiPress">The player asks for it himself, and not for something that he does on foot.</param>
    public void OnRideBtnClick(bool uiPress)
    {
        if (Role.Dead)
            return;
        if (WhyNoChangeOfMount() is { } reason)
        {
            if (reason.Length > 0)
                Tell(reason, PromptType.Style.FAILED);
            return;
        }

        bool getsOn = !Role.isOnMount;
        if (uiPress)
            needMount = getsOn;
        if (getsOn && uiPress)
            SoundControl.PlayObjectAudio(Role.mVisualTrans, Whistle, bCGAudio: false);
        if (getsOn)
            UpMount();
        else
            DownMount(false, false);
    }

    /// <summary>Gets on the mount, if the role may and wants to. Nobody leaves a cart for it.</summary>
    public void UpMount()
    {
        if (!needMount || !MayRideHere || Role is not { Dead: false, isOnMount: false, isOnEscort: false, bKidnap: false })
            return;
        _asksToRide = true;
        OnMountRideUPDown(0);
    }

    /// <summary>Goes on foot, also when the mount is only on its way.</summary>
    internal void GetOff()
    {
        if (Role.isOnMount || _asksToRide)
            DownMount(false, bForce: true);
    }

    /// <param name="immediately">Without the leap.</param>
    /// <param name="bForce">Tells the server even if the role isn't known to ride.</param>
    public void DownMount(bool immediately, bool bForce)
    {
        if (Role.isOnMount || bForce)
            OnMountRideUPDown(1);
        _asksToRide = false;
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

    /// <summary>Asks to get on the mount (0) or off it (1).</summary>
    public static void OnMountRideUPDown(int type) => Send(C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN, type);

    public static void OnMountSkillUpgrade(string skillId) => Send(C2S_Mount_Sub_Msg.CS_MOUNT_SKILL_UPGRADE, skillId);

    /// <summary>The player has looked at a new skin.</summary>
    public static void OnMountSkinFlag(string id) => Send(C2S_Mount_Sub_Msg.CS_RIDE_CLEAR_SKIN_FLAG, id);

    public static void OnMountSkillUnlock(string skillId) => Send(C2S_Mount_Sub_Msg.CS_RIDE_SKILL_UNLOCK, skillId);

    public static void OnLockMountSkin(string skinId) => Send(C2S_Mount_Sub_Msg.CS_RIDE_SKIN_UNLOCK, skinId);

    private static void Send(params object[] request) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RIDE, request);

    private void OnMsgMountSkinList(MessageValues read)
    {
        mountSkinItemDatas.Clear();
        for (int left = read.Skip().Int(); left > 0 && read.HasMore; left--)
        {
            var skin = new MountSkinItemData(read.Text(), read.Int(), read.Int());
            mountSkinItemDatas[skin.skinID] = skin;
        }
        SkinsChanged.Raise(this);
    }

    private void OnMsgMountSkinChange(MessageValues read)
    {
        if (TellResult(read, "MountPanel_ChangeSkin") != true)
            return;
        DownMount(false, false);
        UpMount();
    }

    private void OnMsgMountLevelUp(MessageValues read)
    {
        if (TellResult(read, "MountPanel_UpgradeLevel") is { } hasWorked)
            SoundControl.PlayUIAudio(hasWorked ? LevelSound : FailureSound);
    }

    private void OnMsgMountStepUp(MessageValues read)
    {
        if (TellResult(read, "MountPanel_UpgradeStep") == true)
            SoundControl.PlayUIAudio(StepSound);
    }

    private void OnMsgMountSkinUnlock(MessageValues read) => SkinsChanged.Raise(this);

    private static void Tell(string key, PromptType.Style style) => SystemText.ShowMsgTips(TextManager.GetUIString(key), style);

    /// <summary>Tells the player whether it worked; each outcome has its text. Null for an unknown one.</summary>
    private static bool? TellResult(MessageValues read, string text)
    {
        var result = (MountOptResult)read.Skip().Int();
        if (!Enum.IsDefined(result))
            return null;
        bool hasWorked = result == MountOptResult.MountOpt_Success;
        Tell(text + (hasWorked ? "_02" : "_01"), hasWorked ? PromptType.Style.SUCCESS : PromptType.Style.FAILED);
        return hasWorked;
    }

    /// <summary>
    /// The key of the text that says why the role can't get on or off now; empty when no word is needed, null when it can.
    /// </summary>
    private string? WhyNoChangeOfMount()
    {
        if (Stable.mountDataViewObjectItems.Count == 0 || Role.mCantMove == 1)
            return "MountPanel_NoGet";
        if (Role.mReadyRide)
            return "MountRidingTip";
        if (Role.IsPlaySkill)
            return "";
        if (Role.mDynamicUnit is { underwater: true })
            return "CantRideMountUnderWater";
        return !Role.isOnMount && Role.fightState >= 1 ? "FightMountRidingTip" : null;
    }

    private sealed class Wishes
    {
        public bool Rides { get; set; } = true;
    }
}
