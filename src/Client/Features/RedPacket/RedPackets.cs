/*
 * Keeps the player's red packet state and handles the traffic with the server. Static methods send
 * the requests, and OnMsgRedPacket reads each answer by its leading code and passes it on. A new
 * list goes to the window if there is one; otherwise it sets the notice in the chat lines and may
 * open the window, as BOpenRedPacket says. Answers about taking a share go to the window, and a
 * success is also recorded in _taken, which HasTaken combines with the server's table. News of
 * packets becomes broadcasts and chat lines.
 */
using Orrin.Client.Features.Chat;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.RedPacket;

/// <summary>Red packets: money from players or the game itself. The server divides it among the first players who take a share.</summary>
public sealed class RedPackets : RoleFeature
{
    /// <summary>
    /// Marks a sender as the game itself: RedPacketWords.IsFromGame looks for this text anywhere in
    /// the sender.
    /// </summary>
    public const string SYSTEMREDPACKET = "system_red_packet";
    /// <summary>
    /// For this sender and SYSTEMREDPACKET2, the text of the announcement is a key as a whole.
    /// </summary>
    public const string SYSTEMREDPACKET0 = "system_red_packet_0";
    /// <summary>
    /// For this sender, the text of the announcement is a name and a key, parted by a comma.
    /// </summary>
    public const string SYSTEMREDPACKET1 = "system_red_packet_1";
    public const string SYSTEMREDPACKET2 = "system_red_packet_2";
    public const string SYSTEMREDPACKET3 = "system_red_packet_3";
    /// <summary>
    /// The only sender whose packets count as gold, see RedPacketWords.IsGold.
    /// </summary>
    public const string SYSTEMREDPACKET4 = "system_red_packet_4";

    public readonly TakeRedPacketRecord takeRedPacketRecord = new();

    /// <summary>Packets from which the player has taken a share. The server's table may follow later.</summary>
    private readonly HashSet<string> _taken = [];

    /// <summary>The kind with which <see cref="BOpenRedPacket"/> opens the window.</summary>
    public int rpSearchIndex;

    /// <summary>Whether to open the window when the list arrives.</summary>
    public bool BOpenRedPacket { get; set; }

    [LiveResult]
    private static RedPacketPanel? Window => UIManager.GetPanelScript<RedPacketPanel>().OrNull();

    public override void OnEnter()
    {
        Mirror(takeRedPacketRecord);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE, OnMsgRedPacket);
    }

    /// <summary>
    /// Fetches the list without opening the window, so that the notice can show packets that are
    /// already waiting.
    /// </summary>
    public override void OnReady() => RequestRedPacket(false);

    /// <summary>
    /// Either source is enough. With the table alone, the refresh right after a successful take
    /// could still show the packet as sealed.
    /// </summary>
    public bool HasTaken(string uid) => _taken.Contains(uid) || takeRedPacketRecord.CheckTakeRP(uid);

    /// <summary>
    /// Resets the state for the next list. The notice is hidden here because the arrival of a list
    /// only ever turns it on, and kind 0 stays chosen if no packet is open to the player.
    /// </summary>
    public void RequestRedPacket(bool bOpenUI)
    {
        BOpenRedPacket = bOpenUI;
        rpSearchIndex = 0;
        ShowNotice(false);
        OnLogicRequstRedPacketList();
    }

    /// <summary>
    /// Unlike RequestRedPacket, leaves the notice and BOpenRedPacket as they are.
    /// </summary>
    public static void OnLogicRequstRedPacketList() => Send(RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_LIST);

    /// <param name="messageStr">The greeting of a packet without a phrase.</param>
    /// <param name="passwordStr">The phrase that others must say. At least one of the two must be empty.</param>
    public static void OnLogicSendRedPacket(SendRPType type, int value, int count, string messageStr, string passwordStr) =>
        Send(RedPacketC2SMsg.RPCS_SEND_RED_PACKET, type, value, count, WideStr.Make(messageStr), WideStr.Make(passwordStr));

    /// <summary>
    /// The phrase is empty for a packet without one. The answer is a success or a failure message,
    /// both handled in OnMsgRedPacket.
    /// </summary>
    public static void OnLogicTakeRedPacket(SendRPType type, string uid, string passwordStr) =>
        Send(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, type, uid, WideStr.Make(passwordStr));

    /// <summary>Requests the shares that were taken.</summary>
    public static void OnLogicRequstRedPacketInfo(SendRPType type, string uid, string passwordStr) =>
        Send(RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_MEM_LIST, type, uid, WideStr.Make(passwordStr));

    /// <summary>Handles a new list of packets, by kind.</summary>
    public void UpdateRedPacketItems(Dictionary<SendRPType, List<RedPacketInfo>> dic)
    {
        if (Window is { } window)
            window.RefreshRPItems(dic);
        else
            ShowNoticeOrWindow(dic);
    }

    /// <summary>
    /// Puts the code in front of the values in one flat list, so taking a share sends code, kind,
    /// uid and phrase.
    /// </summary>
    private static void Send(RedPacketC2SMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, [message, .. values]);

    private static void ShowNotice(bool isShown) => PlayerMainPanel.Get<ChatLines>()?.SetRedPacketTip(isShown);

    private void ShowNoticeOrWindow(Dictionary<SendRPType, List<RedPacketInfo>> dic)
    {
        // Looks through all kinds for a packet with shares left from which the player has taken
        // none. Its kind becomes the tab on which the window opens.
        if (dic.Values.SelectMany(static packets => packets).FirstOrDefault(packet => packet.IsOpenTo(this)) is { } open)
        {
            ShowNotice(true);
            rpSearchIndex = (int)open.type;
        }

        if (BOpenRedPacket)
            UIManager.CreatePanel<RedPacketPanel>(window => window.Show((SendRPType)rpSearchIndex, dic));
        // Cleared after one list, so that later lists set the notice without opening the window
        // again.
        BOpenRedPacket = false;
    }

    private void OnMsgRedPacket(MessageValues message)
    {
        // Each read moves on to the next value, so the reads below must keep the order of the
        // message.
        switch ((RedPacketS2CMsg)message.Int())
        {
            case RedPacketS2CMsg.RPSC_REV_RED_PACKET_LIST:
                // Kinds without packets get no entry in the dictionary.
                UpdateRedPacketItems(message.List(() => ReadPacket(message))
                    .GroupBy(static packet => packet.type)
                    .ToDictionary(static kind => kind.Key, static kind => kind.ToList()));
                break;
            case RedPacketS2CMsg.RPSC_REV_RED_PACKET_MEM_LIST:
                OpenRedPacket(ReadDetails(message));
                break;
            case RedPacketS2CMsg.RPSC_NEW_RED_PACKET_TIPS:
                // C# evaluates arguments from left to right, which keeps the reads in message
                // order.
                OnNewPacket(message.Text(), (SendRPType)message.Int(), message.Int(), message.Int() == 1, message.WideText());
                break;
            case RedPacketS2CMsg.RPSC_TAKE_RED_PACKET_SUC:
                (string taken, string sender) = (message.Text(), message.Text());
                // The sender comes before the count in the message but after it in the parameters,
                // so it was read into a variable first.
                OpenRedPacketSuccess(taken, message.Int(), sender);
                break;
            case RedPacketS2CMsg.RPSC_TAKE_RED_PACKET_FAILED:
                // The reason precedes the uid in this message, so it must be read before the call.
                int reason = message.Int();
                OpenRedPacketFailed(message.Text(), reason);
                break;
            case RedPacketS2CMsg.RPSC_GUILD_KEY_PACKET_REV:
                OnGuildPacket(message.Int(), message.Int(), message.WideText(), message.WideText());
                break;
            case RedPacketS2CMsg.RPSC_SYSTEM_PACKET_KEY:
                OnPhraseSaid(message);
                break;
        }
    }

    // A closed window shows no answers.
    private static void OpenRedPacket(SubRPRankPanel.RPOpenParam details) => Window?.ShowDetails(details);

    private static void OpenRedPacketFailed(string uid, int reason) => Window?.OnFailedTake(uid, reason);

    private void OpenRedPacketSuccess(string uid, int count, string playerName)
    {
        // Must come before the window's call, whose refresh asks HasTaken. It also records the
        // share when the window is closed.
        _taken.Add(uid);
        Window?.OnSuccessTake(uid, count, playerName);
    }

    /// <summary>
    /// Initializers run in the order written, so moving a line here would mix up the values. The
    /// same holds for ReadDetails.
    /// </summary>
    private static RedPacketInfo ReadPacket(MessageValues message) => new()
    {
        uid = message.Text(),
        type = (SendRPType)message.Int(),
        playerName = message.WideText(),
        residualCount = message.Int(),
        messageStr = message.WideText(),
        passwordStr = message.WideText(),
    };

    private static SubRPRankPanel.RPOpenParam ReadDetails(MessageValues message) => new()
    {
        playerName = message.WideText(),
        value = message.Int(),
        messageStr = message.WideText(),
        passwordStr = message.WideText(),
        maxNum = message.Int(),
        curNum = message.Int(),
        listDetailInfos = message.List(() => new SubRPRankPanel.RPDetailInfo(message.WideText(), message.Int())),
        listBestInfos = message.List(() => new SubRPRankPanel.RPDetailInfo(message.WideText(), message.Int())),
    };

    private static void OnNewPacket(string sender, SendRPType kind, int value, bool isOfGame, string text)
    {
        // Without the SystemText panel, or with an invalid text, the method ends with neither a
        // notice nor a new request.
        if (UIManager.GetPanelScript<SystemText>().OrNull() is not { } tips
            || BroadcastOf(sender, kind, value, isOfGame, text) is not { } news)
            return;
        // An empty text skips only the broadcast; the notice below still appears.
        if (news.Length > 0)
        {
            // The effect needs a value of at least the limit: with a limit of 1000, 999 gets none
            // and 1000 gets it.
            string effect = value < GameConfigManager.GetIntVal("RedPacketEffectLimit") ? ""
                : GameConfigManager.GetStrVal("RedPacketEffectID") ?? "";
            tips.AddBroadText(Format("RedPacketPanel_SystemTextBase", (int)kind, news), effect, SystemText.BroadcastType.RedPacket);
        }

        ShowNotice(true);
        // An open window needs a new list to show the packet; otherwise the notice is enough.
        if (Window != null)
            OnLogicRequstRedPacketList();
    }

    /// <summary>The broadcast about a new packet. Empty for some of the game's packets to a nation, null for an invalid text.</summary>
    private static string? BroadcastOf(string sender, SendRPType kind, int value, bool isOfGame, string text)
    {
        bool isForNation = kind == SendRPType.NATION_RED_PACKET;
        // A player's packet: the name is escaped and shown with the amount.
        if (!isOfGame && !RedPacketWords.IsFromGame(sender))
            return Format("RedPacketPanel_SystemTextNormal", Text.Escape(sender), $"{value:N0}");
        // The pattern covers both senders, so isOfGame applies to the two alike.
        if (isOfGame && sender is SYSTEMREDPACKET0 or SYSTEMREDPACKET2)
            return isForNation ? "" : TextManager.GetSysString(text);
        // Senders 0 and 2 have returned above, so this takes the game's other senders except 1,
        // with a text of its own for gold.
        if (isOfGame && sender != SYSTEMREDPACKET1)
            return Format(RedPacketWords.IsGold(sender) ? "RedPacketPanel_GuildTextPassword" : "RedPacketPanel_SystemTextPassword",
                TextManager.GetString(sender), $"{value:N0}");
        // What remains is sender 1, or a game sender without the isOfGame flag. A text such as
        // "Bo,key" fills the text of key with Bo and the amount; any other number of parts gives
        // null, even for a nation.
        return text.Split(',') is not [var name, var key] ? null
            : isForNation ? ""
            : UtilTools.FormatWith(TextManager.GetSysString(key), name, $"{value:N0}");
    }

    /// <summary>Announces a new packet for a guild, with a link for its members.</summary>
    private void OnGuildPacket(int nation, int vip, string sender, string guild)
    {
        (string name, string shownGuild) = (Text.Escape(sender), Text.Escape(guild));
        // Only players of the guild's nation get the chat line with the link, while the broadcast
        // below doesn't depend on the nation.
        if (nation == Role.Nation)
        {
            string news = UtilTools.FormatWith(TextManager.GetSysString("sys_info_guildRedpacket"),
                TextManager.GetUIString($"Nation{nation}"), ChatModule.GenerateVipName(vip, name), shownGuild);
            // The link carries the guild's name as received; the escaped form is only for display.
            ChatModule.SendToChannelBySystem(ChatType.System,
                news + Format("ChatLinkAppendUrlPartner", (int)UrlType.GuildRedPacket, guild));
        }

        SystemText.AddBroadcast(UtilTools.FormatWith(TextManager.GetSysString("sys_info_send_guild_red_packet_suc"), name, shownGuild));
    }

    /// <summary>Players who take a share of a packet with a phrase say it in the chat.</summary>
    private void OnPhraseSaid(MessageValues message)
    {
        (var channel, string said, string speaker, int level, int nation) =
            ((ChatType)message.Int(), message.WideText(), message.WideText(), message.Int(), message.Int());
        (int career, int vip, int sex, int title, string guild) = (message.Int(), message.Int(), message.Int(), message.Int(),
            message.WideText());
        if (nation != Role.Nation)
            return;
        // The last part is the key of a text and the parts before it fill its gaps: "a,b,key" puts
        // a and b into the text of key. Four or more parts give an empty text.
        string text = said.Split(',') switch
        {
            [var key] => TextManager.GetSysString(key),
            [var first, var key] => UtilTools.FormatWith(TextManager.GetSysString(key), Text.Escape(first)),
            [var first, var second, var key] =>
                UtilTools.FormatWith(TextManager.GetSysString(key), Text.Escape(first), Text.Escape(second)),
            _ => "",
        };
        // The speaker's model comes from career and sex, and is left empty if the template has
        // none.
        ChatModule.AddSpeechInfos(
            channel, speaker, text, level, guild, vip, title,
            modelId: TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(career, sex)?.Id ?? "",
            time: UtilTools.GetTotleSeconds(), ination: nation);
    }

    /// <summary>
    /// Takes the pattern from the UI texts; the sys_info texts are looked up with GetSysString
    /// instead.
    /// </summary>
    private static string Format(string key, params object?[] values) => UtilTools.FormatWith(TextManager.GetUIString(key), values);
}
