using Orrin.Client.Features.Chat;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Nations;

/// <summary>The role's nation: the balance between both nations, the choice of one, and the officials' gifts.</summary>
public sealed class Citizenship : RoleFeature
{
    private Interruptions.Request? _choice;

    /// <summary>The balance between the nations, in percent.</summary>
    public Listeners<Dictionary<int, float>> CampValue { get; } = new();

    /// <summary>Both nations, with whether each can be chosen.</summary>
    public Listeners<Dictionary<int, MessageDefine.CampChoose>> CampChoices { get; } = new();

    /// <summary>The player has chosen a nation in this scene. A new question from the server resets it.</summary>
    public bool HasChosen { get; private set; }

    /// <summary>The gift that the player can give or receive, if any.</summary>
    public CampGift? Gift { get; private set; }

    public Listeners<CampGift?> GiftChanged { get; } = new();

    /// <param name="Category">Whether the role gives or receives it.</param>
    /// <param name="Id">The received gift, a row of the table "CampGift".</param>
    public sealed record CampGift(CampGiftCategory Category, string Giver, int Id);

    public override void OnEnter()
    {
        void On(S2C_Nation_SubMsg message, Action<MessageValues> read) => Handle(CallbackDefine.SERVER_CUSTOMMSG_NATION, message, read);

        On(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_VALUE, message => CampValue.Raise(
            message.List(() => (Nation: message.Int(), Share: message.Float())).ToDictionary(static nation => nation.Nation,
                static nation => nation.Share)));
        On(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_SELECT, message => CampChoices.Raise(
            message.List(
                () => new MessageDefine.CampChoose { campType = (CampType)message.Int(), bChoose = message.Int() == 1,
                    ratio = message.Float() })
                .ToDictionary(static nation => (int)nation.campType)));
        On(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_GIFT_DATA, OnMsgCampReward);
        On(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_GIFT_GAVE, OnMsgAcceptCampRewardSuccess);
        On(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_GIFT_THANKS, OnMsgThankGuild);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SELECT_CAMP, _ =>
        {
            HasChosen = false;
            OfferChoice();
        });
    }

    /// <summary>If the player hasn't seen the question, the server asks again.</summary>
    public override void OnLeave() => _choice?.End();

    /// <summary>The player has chosen. The window stays open for its last message.</summary>
    public void OnChosen()
    {
        HasChosen = true;
        _choice?.End();
    }

    /// <summary>Asks for a nation as soon as the player isn't busy.</summary>
    public void OfferChoice()
    {
        // Some servers assign newcomers to a nation before they have chosen.
        int initialNation = Role.Nation;

        // Battles and dungeons have a time limit, so nobody is asked there.
        bool IsDue() => ObjectManager.mRole?.Nation == initialNation && MainModes.Current == MainMode.Ordinary;
        if (IsDue() && _choice is not { IsOver: false } && !UIManager.HasPanel<CampChoosePanel>())
            _choice = Interruptions.Open<CampChoosePanel>(Speech.Window, isStillTrue: IsDue);
    }

    public static void OnLogicQueryCamp() => Send(C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_VALUE);

    public static void OnLogicQueryCampChoose() => Send(C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_SELECT);

    public static void OnLogicSendCampGift(int type) => Send(C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_OPEN, type);

    public static void OnLogicAcceptCampGift() => Send(C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_ACCEPT);

    public static string NameOf(int nation) => TextManager.GetUIString($"Nation{nation}") ?? "";

    private static void Send(C2S_Nation_SubMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMSG_NATION, [message, .. values]);

    private void OnMsgCampReward(MessageValues message)
    {
        var category = (CampGiftCategory)message.Int();
        bool isPending = (CampGiftAcceptStates)message.Int() == CampGiftAcceptStates.CAMP_GIFT_STATE_UNACCEPT;
        Gift = !isPending ? null
            : category == CampGiftCategory.CAMP_GIFT_CATEGORY_ACCEPT ? new(category, message.WideText(), message.Int())
            : new(category, "", 0);
        GiftChanged.Raise(Gift);
    }

    private static void OnMsgAcceptCampRewardSuccess(MessageValues message)
    {
        string content = UtilTools.FormatWith(TextManager.GetUIString("CampRewardPanel_ReceiveSuccess"), Text.Escape(message.WideText()));
        SystemText.ShowNoneSystemText(content, true);
        ChatModule.SendToChannelBySystem(ChatType.Country, content);
    }

    private static void OnMsgThankGuild(MessageValues message)
    {
        string content = UtilTools.FormatWith(TextManager.GetUIString("ThankGuildStr"), Text.Escape(message.WideText()));
        (string guild, string name) = (message.WideText(), message.WideText());
        (int nation, int career, int sex, int level, int vip) = (message.Int(), message.Int(), message.Int(), message.Int(), message.Int());
        ChatModule.AddSpeechInfos(ChatType.Country, name, content, level, guild, vip,
            modelId: TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(career, sex)?.Id ?? "",
            time: UtilTools.GetTotleSeconds(), ination: nation);
    }
}
