/*
 * Turns two kinds of server message into chat lines, banners, message boxes and gain notices.
 * OnEnter registers a handler for each kind, and the first number of a message picks the case. A
 * message is read like a tape: each read moves on to the next value, so the reads must keep the
 * order in which the server wrote them. Most system texts arrive as a text key followed by its
 * values, which Format joins into the finished text. The second handler deals with timed notices
 * and the charge rebate, whose state is kept in Payments.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Chat;

/// <summary>Handles system messages, such as chat lines, broadcasts, gains, message boxes, and scheduled notices.</summary>
public sealed class SystemNews : RoleFeature
{
    private const string SystemName = "System";
    /// <summary>
    /// Values of the last number that ShowRareItem reads before it picks a link. With any other
    /// value there is no link, and so no chat line.
    /// </summary>
    private const int ItemLink = 1;
    private const int EquipLink = 2;

    /// <summary>The answer that another account has taken the rebate already.</summary>
    private const int RebateTaken = 1;

    /// <summary>
    /// Text key of a gain to the name of the currency it adds. ShowGain looks up the keys and
    /// IsGainAnnounced searches the values, so a new entry changes both. Copper is missing because
    /// ShowGain passes it to AddExpOrCopper, and IsGainAnnounced therefore tests for it separately.
    /// </summary>
    private static readonly Dictionary<string, string> s_currencies = new()
    {
        ["sys_add_public_office"] = "CapitalExploit",
        ["sys_add_smelt"] = "CapitalSmelt",
        ["sys_add_guild"] = "CapitalGuild",
        ["sys_add_silver"] = "CapitalSilver",
        ["sys_add_battle_soul"] = "CapitalBattleSoul",
        ["sys_add_chivalry"] = "CapitalChivalry",
        ["sys_add_trade_silver"] = "CapitalTradeSilver",
        ["sys_add_campvalue"] = "CapitalCampvalue",
        ["sys_add_fro_score"] = "FrontierScore",
    };

    /// <summary>Raised with the text key of a notice from the server, which may answer a request.</summary>
    public Listeners<string> Answered { get; } = new();

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, OnMsgChatSystemCallBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_GMCC, OnMsgGmcc);
    }

    /// <summary>
    /// A type without a case is dropped silently, with the rest of its values unread.
    /// </summary>
    private void OnMsgChatSystemCallBack(MessageValues message)
    {
        switch ((TIPSTYPE)message.Int())
        {
            case TIPSTYPE.TIPSTYPE_GMINFO_MESSAGE:
                // This text comes ready to show and isn't a key, so it doesn't go through Format.
                // One value before it is skipped.
                ChatModule.AddSysInfos(ChatType.System, SystemName, message.Skip().AnyText());
                break;
            case TIPSTYPE.TIPSTYPE_NORMAL_CHAT_MESSAGE:
                ChatModule.AddSysInfos(ChatType.System, SystemName, Format(message));
                break;
            case TIPSTYPE.TIPSTYPE_SPECIAL_ITEM_MESSAGE:
                ShowPlayerNews(message);
                break;
            case TIPSTYPE.TIPSTYPE_SPECIAL_EVENT_BROAD_MESSAGE:
                ShowBroadcast(message, static (tips, text) => tips.AddBroadText(text));
                break;
            case TIPSTYPE.TIPSTYPE_IMPORTANT_EVENT_BROAD_MESSAGE:
                ShowBroadcast(message, static (tips, text) => tips.AddImportantBroadText(text));
                break;
            case TIPSTYPE.TIPSTYPE_CAPITAL_EXP_PROMPT_MESSAGE:
                ShowGain(message);
                break;
            case TIPSTYPE.TIPSTYPE_SYSFUNCTION_PROMPT_MESSAGE:
                // The key is read here by itself because it is needed twice: to build the text,
                // and afterwards for the listeners of Answered, who compare keys and not
                // translated text.
                string answer = message.Text();
                SystemText.ShowNoneSystemText(Format(answer, message));
                Answered.Raise(answer);
                break;
            case TIPSTYPE.TIPSTYPE_GREAT_EVENT_BROAD_MESSAGE:
                ShowBroadcast(message, static (tips, text) => tips.AddGreatBroadText(text));
                break;
            case TIPSTYPE.TIPSTYPE_SHOW_WINDOW_MESSAGE:
                SystemPrompt.ShowMsgBox("", Format(message));
                break;
            case TIPSTYPE.TIPSTYPE_EVENT_CHAT_BROAD_MESSAGE:
                ShowBroadcast(message, static (tips, text) => tips.AddBroadcastText(text), TextManager.TranslateNation);
                break;
            case TIPSTYPE.TIPSTYPE_DANAMIC_EVENT_BROAD_MESSAGE:
                // Unlike ShowBroadcast, this puts the line in the system channel and not in the
                // world or country channel. The text is formatted once and used twice, since the
                // values can't be read again.
                string news = Format(message);
                ChatModule.AddSysInfos(ChatType.System, SystemName, news);
                Show(news, static (tips, text) => tips.AddBroadcastText(text));
                break;
            case TIPSTYPE.TIPSTYPE_TEAM_CHAT_SYSTEM_PROMPT:
                ChatModule.AddSpeechInfos(ChatType.Team_System, "", Format(message), time: UtilTools.GetTotleSeconds());
                break;
        }
    }

    /// <summary>Reads the key of a text and its values.</summary>
    private static string Format(MessageValues message) => Format(message.Text(), message);

    private static string Format(string key, MessageValues message)
    {
        // Takes all values that are left, so the key and anything else needed must have been read
        // before. Nothing can be read from the message afterwards.
        string[] values = [.. message.Rest(message.AnyText)];
        // The first value of this text is a number that stands for the VIP level, and players
        // should see the level's name. The length check covers a message that has no values.
        if (key == "vip_player_online" && values.Length > 0)
            values[0] = UtilTools.GetVipName(CGameObject.GetClientVip(UtilTools.IntParse(values[0])));
        return TextManager.GetString(key, values);
    }

    /// <summary>Shows a broadcast, also in the chat.</summary>
    private static void ShowBroadcast(MessageValues message, Action<SystemText, string> show, Func<string, string?>? translate = null)
    {
        // The declarations run from left to right, so the key is read before Format takes the
        // rest.
        string key = message.Text(), text = Format(key, message);
        // Without a translator, or when it returns null, the formatted text stays as it is.
        text = translate?.Invoke(text) ?? text;
        Show(text, show);
        ChatModule.SendToChannelBySystem(key == "ui_form_dead_manager_5" ? ChatType.Country : ChatType.World, text);
    }

    private static void Show(string text, Action<SystemText, string> show)
    {
        // An empty text shows no banner and doesn't create the panel either.
        if (text.Length == 0)
            return;
        // The panel must exist before the call below, which reaches it by type. It is created at
        // the first notice that needs it.
        if (!UIManager.HasPanel(nameof(SystemText)))
            UIManager.CreatePanel<SystemText>();
        UIManager.CallPanelFunc<SystemText>((tips, _) => show((SystemText)tips, text));
    }

    /// <summary>A player has found or reached something rare. The chat line has a link.</summary>
    private static void ShowPlayerNews(MessageValues message)
    {
        // These four values, in this order, begin the message for every key. What follows them
        // depends on the key, so the cases read on from there.
        string key = message.Text(), what = TextManager.GetUIString(message.AnyText()), name = message.AnyText();
        int vip = message.Int();
        switch (key)
        {
            case "sys_info_vip_upgrade":
                Announce(TextManager.GetString(key, what, name, UtilTools.GetVipName(CGameObject.GetClientVip(vip))),
                    "ChatLinkAppendUrlVip", "PayShoppingPanel:1");
                break;
            // The condition itself reads the skin's id. That happens after the key has matched, so
            // the other cases don't lose a value. A skin without a template fails the condition,
            // and then nothing is shown.
            case "sys_info_unlock_marker_skin" when message.AnyText() is var id
                && TemplateManager.GetTemplateData<MarkApperanceData>()?.Find(id) is not null:
                Announce(TextManager.GetString(key, ChatModule.GenerateVipName(vip, name), TextManager.GetString(id)),
                    "ChatLinkAppendUrlRideSkin", "MarkerPanel");
                break;
            case "sys_RareItems_1":
                ShowRareItem(message.Skip(), key, what, name);
                break;
        }
    }

    private static void Announce(string text, string linkFormat, string target)
    {
        // The link is added to the chat line alone; the banner below shows the plain text. The
        // target names the panel to open, with an optional argument after a colon, as in
        // "PayShoppingPanel:1".
        ChatModule.SendToChannelBySystem(ChatType.World,
            text + UtilTools.FormatWith(TextManager.GetUIString(linkFormat), (int)UrlType.Link, target));
        Show(text, static (tips, news) => tips.AddImportantBroadText(news));
    }

    private static void ShowRareItem(MessageValues message, string key, string what, string name)
    {
        // A tuple is evaluated from left to right, so this reads the id, then the quality, then
        // the kind of link.
        var (id, quality, kind) = (message.Text(), message.Int(), message.Int());
        string colour = UtilsProp.GetItemColorNoAlpha(quality), item = TextManager.GetNameString(id);
        // An equipment link needs three more values, which EquipUrl reads from the same message.
        // They are read for this kind alone.
        string? link = kind switch
        {
            ItemLink => ChatModule.GetItemUrl(id),
            EquipLink => EquipUrl(message, id, quality),
            _ => null,
        };
        // The banner further down appears with or without a link; the chat line needs one. "{0}"
        // is passed as a value so that the finished text still has a placeholder, where the link
        // can go.
        if (link != null)
            ChatModule.AddUrl(UrlAddWay.AddToChatPanel, UrlType.Equip, TextManager.GetString("sys_RareItem_Url", what, name, "{0}"),
                link, item, colour, ChatType.World);
        Show(TextManager.GetString(key, what, name, colour, item), static (tips, news) => tips.AddImportantBroadText(news));
    }

    private static string EquipUrl(MessageValues message, string id, int quality)
    {
        // The message has the stars last, while GetEquipUrl takes them before the two texts.
        // Swapping reads to match the call would mix up the values.
        var (added, special, stars) = (message.Text(), message.Text(), message.Int());
        return ChatModule.GetEquipUrl(id, quality, stars, added, special, 0);
    }

    /// <summary>Whether the server announces gains of a currency by itself.</summary>
    internal static bool IsGainAnnounced(string currency) => currency == "CapitalCopper" || s_currencies.ContainsValue(currency);

    private static void ShowGain(MessageValues message)
    {
        string key = message.Text();
        long amount = UtilTools.LongParse(message.AnyText());
        // Amounts below 1 are ignored, and so is a gain that arrives while the pick-up panel
        // doesn't exist: it isn't kept for later.
        if (amount < 1 || UIManager.GetPanelScript<ItemPickPanel>() is not { } gains)
            return;
        // Experience and copper share a method and differ by its last argument, 0 or 1. Friendship
        // has one more value in the message. Other keys go through the table: "sys_add_silver"
        // with "500" adds 500 of "CapitalSilver". A key found nowhere shows nothing.
        if (key is "sys_add_exp" or "sys_add_copper")
            gains.AddExpOrCopper(amount, key == "sys_add_exp" ? 0 : 1);
        else if (key == "sys_add_friendship")
            gains.AddFriendShipItem("FriendShip", message.AnyText(), (int)amount);
        else if (s_currencies.TryGetValue(key, out string? currency))
            gains.AddItem(currency, amount, 0);
    }

    private void OnMsgGmcc(MessageValues message)
    {
        switch ((GmccS2CMsg)message.Int())
        {
            case GmccS2CMsg.GMCC_S2C_ADD_NOTICE:
                // The loop ends at the announced count or at the end of the message, whichever
                // comes first. A notice with empty content ends it too: if the second of three is
                // empty, the first is added and the third isn't read.
                for (int remaining = message.Int(); remaining > 0 && message.HasMore; remaining--)
                    if (ReadNotice(message) is { Content.Length: > 0 } notice)
                        ChatModule.AddGMCCInfos(notice);
                    else
                        return;
                break;
            case GmccS2CMsg.GMCC_S2C_DELETE_NOTICE:
                ChatModule.DelGMCCInfo(message.Long());
                break;
            case GmccS2CMsg.GMCC_S2C_PICK_PAYED_REBATE:
                ShowRebateResult(message.Int());
                break;
            // The amount of gold comes before the type of the rebate. The type also decides
            // whether the button is visible: NONE hides it.
            case GmccS2CMsg.GMCC_S2C_PAYED_REBATE_NOTIFY:
                (Payments.backGoldNums, Payments.payRebateType) = (message.Int(), (PayRebateType)message.Int());
                PlayerMainPanel.Get<GiftButtons>()?.ShowChargePayBackBtnState(Payments.payRebateType != PayRebateType.NONE);
                break;
        }
    }

    /// <summary>
    /// The arguments are evaluated in the order written, which must stay the order of the values in
    /// the message.
    /// </summary>
    private static GMCCInfo ReadNotice(MessageValues message) =>
        new(message.Long(), message.WideText(), message.Int(), message.Int(), message.Int(), message.Int(), message.Long());

    private static void ShowRebateResult(int result)
    {
        // The panel closes whatever the result is; the text below then tells the player how it
        // went.
        UIManager.HidePanel<ChargePayBackPanel>();
        SystemText.ShowNoneSystemText(
            TextManager.GetUIString(result switch
            {
                0 => "ChargePayBackAwardSuccess",
                RebateTaken => "AnotherAccountHasAward",
                _ => "ChargePayBackPanel_Desc006"
            }), isSystem: true);
        // With 0 or RebateTaken there is nothing left to collect, so the type is cleared and the
        // button goes. After another result both stay as they are.
        if (result is not (0 or RebateTaken))
            return;
        Payments.payRebateType = PayRebateType.NONE;
        PlayerMainPanel.Get<GiftButtons>()?.ShowChargePayBackBtnState(false);
    }
}
