using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Engine.Platform;

namespace Orrin.Client.Features.Friends;

/// <summary>Gifts between friends, and blessings for milestones in level or power.</summary>
public sealed class Gifts : RoleFeature
{
    /// <summary>All blessings, where an index is expected.</summary>
    public const int AllBlessings = -1;

    public readonly GiftHistoryRecordData receiveGiftHistory = new(DataViewRecordNameDefine.ReceiveGift);
    public readonly GiftHistoryRecordData sendGiftHistory = new(DataViewRecordNameDefine.SendGift);
    public readonly SendBlessingRecordData sendBlessingRecordData = new();
    public readonly GetBlessingRecordData getbeBlessingRecordData = new();

    /// <summary>All gifts that the role ever got, counted in flowers.</summary>
    public int sumFlower;

    /// <summary>There are gifts that the player hasn't seen. They may have come while the player was offline.</summary>
    public bool HasUnseenGifts => sumFlower > Preferences.GetInt(SeenKey, sumFlower);

    /// <summary>Raised when <see cref="HasUnseenGifts"/> may have changed.</summary>
    public Listeners<Gifts> UnseenChanged { get; } = new();

    /// <summary>The gifts of this week, counted in flowers.</summary>
    public int weekFlower => Role.IntOf(ObjPropDefine.PropWeekFlower, 0);

    public static int MaxSentBlessings => GameConfigManager.GetIntVal("SendBlessMaxTimes");

    public static int MaxTakenBlessings => GameConfigManager.GetIntVal("GetBlessMaxTimes");

    /// <summary>How many blessings the role has sent today.</summary>
    public int SentBlessings => Role.IntOf(ObjPropDefine.SendBlessingTimes, 0);

    /// <summary>How many blessings the role has taken today.</summary>
    public int TakenBlessings => Role.IntOf(ObjPropDefine.GetBlessingTimes, 0);

    private string SeenKey => "KeySeenFlowers" + Role.Name;

    public bool CanBless => sendBlessingRecordData.Count > 0 && SentBlessings < MaxSentBlessings;

    public bool CanTakeBlessing => getbeBlessingRecordData.Count > 0 && TakenBlessings < MaxTakenBlessings;

    public override void OnEnter()
    {
        Mirror(receiveGiftHistory);
        Mirror(sendGiftHistory);
        Mirror(sendBlessingRecordData);
        Mirror(getbeBlessingRecordData);
        Observe(ObjPropDefine.PropSumFlower, SumFlowerChanged);
    }

    /// <summary>
    /// On the first visit from this machine, all gifts count as seen. A stored number above the role's own comes from another role of the
    /// same name.
    /// </summary>
    public override void OnReady()
    {
        if (Preferences.GetInt(SeenKey, int.MaxValue) > sumFlower)
            MarkSeen();
    }

    public void MarkSeen()
    {
        if (Preferences.GetInt(SeenKey, -1) == sumFlower)
            return;
        Preferences.Set(SeenKey, sumFlower);
        UnseenChanged.Raise(this);
    }

    /// <param name="index">The index in the list of blessings to send, or <see cref="AllBlessings"/>.</param>
    public static bool OnLogicSendBless(int index) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, MessageDefine.CSBlessSubMsg.C2S_BLESSING_SEND_BLESSING, index);

    /// <param name="index">The index in the list of blessings to take, or <see cref="AllBlessings"/>.</param>
    public static bool OnLogicGetBless(int index) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, MessageDefine.CSBlessSubMsg.C2S_BLESSING_GET_BLESSING, index);

    /// <summary>Whether today's limit allows another blessing. If not, a notice says so.</summary>
    public bool MayBless() => SentBlessings < MaxSentBlessings || Refuse("MaxSendBlessTip");

    /// <inheritdoc cref="MayBless"/>
    public bool MayTakeBlessing() => TakenBlessings < MaxTakenBlessings || Refuse("MaxGetBlessTip");

    private static bool Refuse(string reason)
    {
        SystemText.ShowNoneSystemText(TextManager.GetUIString(reason), true);
        return false;
    }

    private void SumFlowerChanged()
    {
        if (sumFlower != 0)
            UIManager.GetPanelScript<SystemText>()?.AddEffect("EUI_Gifts02", new(0, -183, 0));
        sumFlower = Role.IntOf(ObjPropDefine.PropSumFlower, 0);
        UnseenChanged.Raise(this);
    }
}
