using Orrin.Client.Features.Chat;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Links;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The princess's blessing, a lottery: players buy blessings, some of which win, and then collect their awards.</summary>
public sealed class PrincessBlessing : RoleFeature
{
    private const int CollectedState = 2;

    /// <summary>The question whether the player collects the awards. It waits until the player is free, also across scenes.</summary>
    private static Interruptions.Request? s_offer;

    public static readonly LinkTarget Links = new("PrincessWishPanel",
        static _ => WelfarePanel.Show(WelfarePanel.ActivityTab.LimitTime, (int)DynamicActType.DYNAMIC_ACT_TYPE_PRINCESS_BLESS));

    /// <summary>Raised when the server has sent the rules or the player's blessings.</summary>
    public Listeners<PrincessBlessing> Changed { get; } = new();

    /// <summary>Raised with some of the players who have won the main prize, one line for each.</summary>
    public Listeners<List<string>> Winners { get; } = new();

    public PrincessBlessActivityState activityState { get; private set; } = PrincessBlessActivityState.PB_ACT_STATE_UNKNOW;

    /// <summary>The server time, in seconds, at which the current phase ends.</summary>
    public long Until { get; private set; }

    public string BigAward { get; private set; } = "";

    /// <summary>The award for a blessing that hasn't won the main prize.</summary>
    public string NormalAwards { get; private set; } = "";

    /// <summary>The price of one blessing in gold.</summary>
    public int price { get; private set; }

    /// <summary>How many more blessings the player's limit allows.</summary>
    public int maxBuyCount { get; private set; }

    public int myBuyCount { get; private set; }

    /// <summary>The number of the player's blessings that have won.</summary>
    public int luckyAward { get; private set; }

    public bool IsCollected { get; private set; }

    public override void OnEnter()
    {
        const int Message = CallbackDefine.SERVER_CUSTOMMSG_ACT_PRINCESS_BLESS;
        Handle(Message, PrincessBlessCustomS2C.PBS_S2C_BLESS_INFO, PrincessWishInfo);
        Handle(Message, PrincessBlessCustomS2C.PBS_S2C_BIG_REWARD_LIST, message => Winners.Raise(message.List(message.AnyText)));
        Handle(Message, PrincessBlessCustomS2C.PBS_S2C_CONFIG_INFO, PrincessWishConfigInfo);
        Handle(Message, PrincessBlessCustomS2C.PBS_S2C_STATE_NOTICE, ShowPrincessEnter);
        Handle(Message, PrincessBlessCustomS2C.PBS_S2C_APPLY_SUCCESS, Announce);
    }

    public static void OnClientQueryMyBlessInfo() => Send(PrincessBlessCustomC2S.PBS_C2S_QUERY_BLESS);

    public static void OnClientBuyBlees(int num) => Send(PrincessBlessCustomC2S.PBS_C2S_APPLY_BLESS, num);

    public static void OnClientQueryRewardList(int index, int count) =>
        Send(PrincessBlessCustomC2S.PBS_C2S_QUERY_BIG_REWARD_LIST, index, count);

    public static void OnClientGetReward() => Send(PrincessBlessCustomC2S.PBS_C2S_GET_REWARDS);

    public void OnClientQueryBlessConfigInfo()
    {
        activityState = PrincessBlessActivityState.PB_ACT_STATE_UNKNOW;
        Send(PrincessBlessCustomC2S.PBS_C2S_QUERY_CONFIG);
    }

    private static void Send(PrincessBlessCustomC2S subMessage, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, [subMessage, .. values]);

    private void PrincessWishConfigInfo(MessageValues message)
    {
        (activityState, Until) = ((PrincessBlessActivityState)message.Int(), UtilTools.tick + message.Int());
        message.Skip().Skip().Skip();
        (BigAward, NormalAwards, price) = (message.Text(), message.Text(), message.Int());
        Changed.Raise(this);
        OnClientQueryMyBlessInfo();
    }

    private void PrincessWishInfo(MessageValues message)
    {
        (myBuyCount, maxBuyCount) = (message.Int(), Math.Max(0, message.Int()));
        int won = message.Text().Split(',', StringSplitOptions.RemoveEmptyEntries).Length;
        IsCollected = message.Skip().Int() == CollectedState;

        // Once the awards are collected, the server may leave out the winning blessings.
        if (won > 0 || !IsCollected)
            luckyAward = won;
        Changed.Raise(this);
        s_offer?.End();
        if (IsCollected || myBuyCount < 1 || activityState != PrincessBlessActivityState.PB_ACT_STATE_AWARD)
            return;
        string question = luckyAward < 1
            ? UtilTools.FormatWith(TextManager.GetUIString("PrincessNormalAward"), myBuyCount)
            : UtilTools.FormatWith(TextManager.GetUIString("PrincessBigAward"), luckyAward, myBuyCount - luckyAward);
        long end = Until;
        s_offer = Interruptions.Ask(
            Speech.Window,
            () => SystemPrompt.ShowMsgBox("PrincessAwardTip", question, PromptType.Style.OK, static _ => OnClientGetReward()),
            isStillTrue: () => UtilTools.tick < end);
    }

    private void ShowPrincessEnter(MessageValues message)
    {
        var state = (PrincessBlessActivityState)message.Int();
        if (state == PrincessBlessActivityState.PB_ACT_STATE_AWARD
            || (state == PrincessBlessActivityState.PB_ACT_STATE_APPLY && UIManager.HasPanel<WelfarePanel>()))
            OnClientQueryBlessConfigInfo();
        else if (state == PrincessBlessActivityState.PB_ACT_STATE_CLOSE && UIManager.HasPanel<WelfarePanel>())
            SystemPrompt.ShowMsgBox("", TextManager.GetString("PrincessWishPanel_Ranlottery04") ?? "");
    }

    /// <summary>Shows a player's purchase in the chat and as a broadcast.</summary>
    private static void Announce(MessageValues message)
    {
        var (nation, vip, count, name) = (message.Int(), message.Int(), message.Int(), Text.Escape(message.WideText()));
        string line = UtilTools.FormatWith(TextManager.GetSysString("sys_Info_princess_wish_notice"),
            TextManager.GetUIString($"Nation{nation}"), ChatModule.GenerateVipName(vip, name), count)
            + UtilTools.FormatWith(TextManager.GetUIString("ChatLinkAppendUrlPartner"), (int)UrlType.Link, "PrincessWishPanel");
        ChatModule.SendToChannelBySystem(ChatType.System, line);
        SystemText.AddBroadcast(UtilTools.FormatWith(TextManager.GetSysString("sys_tip_princess_wish_notice"), name, count));
    }
}
