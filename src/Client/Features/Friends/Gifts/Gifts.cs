using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Engine.Platform;

namespace Orrin.Client.Features.Friends;

/// <summary>What friends give each other: flowers, and good words on a round level or power.</summary>
public sealed class Gifts : RoleFeature
{
    /// <summary>In place of a blessing's place.</summary>
    public const int AllBlessings = -1;

    public readonly GiftHistoryRecordData receiveGiftHistory = new(DataViewRecordNameDefine.ReceiveGift);
    public readonly GiftHistoryRecordData sendGiftHistory = new(DataViewRecordNameDefine.SendGift);
    public readonly SendBlessingRecordData sendBlessingRecordData = new();
    public readonly GetBlessingRecordData getbeBlessingRecordData = new();

    /// <summary>The flowers that the role ever got.</summary>
    public int sumFlower;

    /// <summary>Gifts have come that the player hasn't looked at, perhaps while he was away.</summary>
    public bool HasNews => sumFlower > Preferences.GetInt(SeenKey, sumFlower);

    /// <summary>Gifts have come, or the player has looked at them.</summary>
    public Listeners<Gifts> News { get; } = new();

    /// <summary>The flowers that the role got this week.</summary>
    public int weekFlower => Role.IntOf(ObjPropDefine.PropWeekFlower, 0);

    public static int MostSentBlessings => GameConfigManager.GetIntVal("SendBlessMaxTimes");

    public static int MostTakenBlessings => GameConfigManager.GetIntVal("GetBlessMaxTimes");

    /// <summary>Today.</summary>
    public int SentBlessings => Role.IntOf(ObjPropDefine.SendBlessingTimes, 0);

    /// <inheritdoc cref="SentBlessings"/>
    public int TakenBlessings => Role.IntOf(ObjPropDefine.GetBlessingTimes, 0);

    private string SeenKey => "KeySeenFlowers" + Role.Name;

    public bool CanBless => sendBlessingRecordData.Count > 0 && SentBlessings < MostSentBlessings;

    public bool CanTakeBlessing => getbeBlessingRecordData.Count > 0 && TakenBlessings < MostTakenBlessings;

    public override void OnEnter()
    {
        Mirror(receiveGiftHistory);
        Mirror(sendGiftHistory);
        Mirror(sendBlessingRecordData);
        Mirror(getbeBlessingRecordData);
        Follow(ObjPropDefine.PropSumFlower, SumFlowerChanged);
    }

    /// <summary>
    /// What came before the player's first visit from this machine is known to him. Who has got fewer than he has seen is a namesake.
    /// </summary>
    public override void OnReady()
    {
        if (Preferences.GetInt(SeenKey, int.MaxValue) > sumFlower)
            See();
    }

    /// <summary>The player looks at what he has got.</summary>
    public void See()
    {
        if (Preferences.GetInt(SeenKey, -1) == sumFlower)
            return;
        Preferences.Set(SeenKey, sumFlower);
        News.Raise(this);
    }

    /// <param name="index">The place in the list of those whom the player can bless, or <see cref="AllBlessings"/>.</param>
    public static bool OnLogicSendBless(int index) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, MessageDefine.CSBlessSubMsg.C2S_BLESSING_SEND_BLESSING, index);

    /// <param name="index">The place in the list of those who have blessed him, or <see cref="AllBlessings"/>.</param>
    public static bool OnLogicGetBless(int index) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, MessageDefine.CSBlessSubMsg.C2S_BLESSING_GET_BLESSING, index);

    /// <summary>Whether the day allows another one; who has sent enough is told so.</summary>
    public bool MayBless() => SentBlessings < MostSentBlessings || Refuse("MaxSendBlessTip");

    /// <inheritdoc cref="MayBless"/>
    public bool MayTakeBlessing() => TakenBlessings < MostTakenBlessings || Refuse("MaxGetBlessTip");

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
        News.Raise(this);
    }
}
