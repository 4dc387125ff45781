using Orrin.Client.Features.Fashion;
using Orrin.Client.Features.Growth;
using Orrin.Client.Presentation;
using Orrin.Client.Records;
using Orrin.Client.Reddot;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Role;

/// <summary>The player's mounts: getting on and off, and how the server answers.</summary>
public partial class CRoleObject
{
    private const int FailureSound = 121;
    private const int LevelSound = 132;
    private const int StepSound = 133;

    /// <summary>The skins that the player owns, as the server listed them last.</summary>
    public readonly OrderedDictionary<string, MessageDefine.MountSkinItemData> mountSkinItemDatas = [];

    /// <summary>The player wants to ride: the role gets on again by itself after a fight, a long way or a change of scene.</summary>
    public bool needMount = true;

    /// <summary>How well the mount is fed.</summary>
    public int mFeedVal;

    private static MountDataView Mounts => Instance.Get<MountDataView>()!;

    /// <summary>Gets on the mount or off it, or tells the player why not.</summary>
    /// <param name="uiPress">The player asks for it himself, and not for something that he does on foot.</param>
    public void OnRideBtnClick(bool uiPress)
    {
        if (Dead)
            return;
        if (WhyNoChangeOfMount() is { } reason)
        {
            if (reason.Length > 0)
                Tell(reason, PromptType.Style.FAILED);
            return;
        }

        bool getsOn = !isOnMount;
        if (uiPress)
            needMount = getsOn;
        if (getsOn)
            UpMount();
        else
            DownMount(false, false);
    }

    /// <summary>Gets on the mount, if the role may and wants to.</summary>
    public void UpMount()
    {
        if (needMount && !Dead && !isOnMount && !bKidnap)
            Messages.MessageHandler.OnMountRideUPDown(0);
    }

    /// <param name="immediately">Without the leap.</param>
    /// <param name="bForce">Tells the server even if the role isn't known to ride.</param>
    public void DownMount(bool immediately, bool bForce)
    {
        if (isOnMount || bForce)
            Messages.MessageHandler.OnMountRideUPDown(1);
        Camera?.ZoomOutCamera(0.5f, 0);
        if (mDynamicUnit is { } unit)
            unit.isRideMount = false;
        DownMountProcess(immediately);
        PlayFootSound();
    }

    internal void OnMsgMountSkinList(ValueList args, int index)
    {
        const int Width = 3;
        mountSkinItemDatas.Clear();
        int end = index + 2 + (args.GetInt32(index + 1) * Width);
        for (int at = index + 2; at < end && at < args.GetCount(); at += Width)
        {
            var skin = new MessageDefine.MountSkinItemData(args.GetString(at), args.GetInt32(at + 1), args.GetInt32(at + 2));
            mountSkinItemDatas[skin.skinID] = skin;
        }
        OnMsgMountSkinUnlock(args, index);
        UIManager.GetPanelScript<MountPanel>()?.SkinChangCallback();
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.MountRedPointTipper)?.ForceRefresh();
    }

    internal void OnMsgMountSkinChange(ValueList args, int index)
    {
        if (TellResult(args, index, "MountPanel_ChangeSkin") != true)
            return;
        DownMount(false, false);
        UpMount();
    }

    internal void OnMsgMountLevelUp(ValueList args, int index)
    {
        if (TellResult(args, index, "MountPanel_UpgradeLevel") is { } hasWorked)
            SoundControl.PlayUIAudio(hasWorked ? LevelSound : FailureSound);
    }

    internal void OnMsgMountStepUp(ValueList args, int index)
    {
        if (TellResult(args, index, "MountPanel_UpgradeStep") == true)
            SoundControl.PlayUIAudio(StepSound);
    }

    internal void OnMsgMountSkinUnlock(ValueList args, int index) => UIManager.GetPanelScript<FashionPanel>()?.SkinChangCallback();

    private static void Tell(string key, PromptType.Style style) => SystemText.ShowMsgTips(TextManager.GetUIString(key), style);

    /// <summary>Tells the player whether it worked; each outcome has its text. Null for an unknown one.</summary>
    private static bool? TellResult(ValueList args, int index, string text)
    {
        var result = (MessageDefine.MountOptResult)args.GetInt32(index + 1);
        if (!Enum.IsDefined(result))
            return null;
        bool hasWorked = result == MessageDefine.MountOptResult.MountOpt_Success;
        Tell(text + (hasWorked ? "_02" : "_01"), hasWorked ? PromptType.Style.SUCCESS : PromptType.Style.FAILED);
        return hasWorked;
    }

    /// <summary>The key of the text that says why the role can't get on or off now; empty when no word is needed, null when it can.</summary>
    private string? WhyNoChangeOfMount()
    {
        if (Mounts.mountDataViewObjectItems.Count == 0 || mCantMove == 1)
            return "MountPanel_NoGet";
        if (mReadyRide)
            return "MountRidingTip";
        if (IsPlaySkill)
            return "";
        if (mDynamicUnit is { underwater: true })
            return "CantRideMountUnderWater";
        return !isOnMount && fightState >= 1 ? "FightMountRidingTip" : null;
    }

    private void OnFeedingChanged()
    {
        Read(ObjPropDefine.PropCurFeeding, ref mFeedVal);
        UIManager.GetPanelScript<MountPanel>()?.MountChageCallback();
    }
}
