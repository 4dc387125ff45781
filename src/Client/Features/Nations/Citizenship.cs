using Orrin.Client.Features.Chat;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Nations;

/// <summary>The role as one of a nation: how both stand, the choice between them, and what officials give to all.</summary>
public sealed class Citizenship : RoleFeature
{
    private Interruptions.Turn? _choice;

    /// <summary>Tells how much of the pull each nation has, in percent.</summary>
    public Listeners<Dictionary<int, float>> CampValue { get; } = new();

    /// <summary>Tells which nations can be chosen.</summary>
    public Listeners<Dictionary<int, MessageDefine.CampChoose>> CampChoices { get; } = new();

    /// <summary>The player has answered where he belongs. Only the server asks again.</summary>
    public bool HasChosen { get; private set; }

    /// <summary>What waits to be given or taken; null for nothing.</summary>
    public CampGift? Gift { get; private set; }

    public Listeners<CampGift?> GiftChanged { get; } = new();

    /// <param name="Category">Whether the role can give something, or gets it.</param>
    /// <param name="Id">A row of the table "CampGift".</param>
    public sealed record CampGift(CampGiftCategory Category, string Giver, int Id);

    public override void OnEnter()
    {
        void On(S2C_Nation_SubMsg about, Action<MessageValues> read) => Hear(CallbackDefine.SERVER_CUSTOMMSG_NATION, about, read);

        On(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_VALUE, read => CampValue.Raise(
            read.List(() => (Nation: read.Int(), Share: read.Float())).ToDictionary(static one => one.Nation, static one => one.Share)));
        On(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_SELECT, read => CampChoices.Raise(
            read.List(
                () => new MessageDefine.CampChoose { campType = (CampType)read.Int(), bChoose = read.Int() == 1, ratio = read.Float() })
                .ToDictionary(static one => (int)one.campType)));
        On(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_GIFT_DATA, OnMsgCampReward);
        On(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_GIFT_GAVE, OnMsgAcceptCampRewardSuccess);
        On(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_GIFT_THANKS, OnMsgThankGuild);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SELECT_CAMP, _ =>
        {
            HasChosen = false;
            OfferChoice();
        });
    }

    /// <summary>The server asks again in the next scene.</summary>
    public override void OnLeave() => _choice?.End();

    /// <summary>The question is answered. Its window stays for its last words.</summary>
    public void NoteChoice()
    {
        HasChosen = true;
        _choice?.End();
    }

    /// <summary>Asks where the player belongs, once he looks at nothing else. The server and a new level both lead here.</summary>
    public void OfferChoice()
    {
        // Some servers count newcomers to a nation before they have chosen.
        int before = Role.Nation;

        // In battles and dungeons time runs out. The server asks again when he comes back.
        bool IsDue() => ObjectManager.mRole?.Nation == before && MainModes.Current == MainMode.Ordinary;
        if (IsDue() && _choice is not { IsOver: false } && !UIManager.HasPanel<CampChoosePanel>())
            _choice = Interruptions.Open<CampChoosePanel>(Speech.Window, isStillTrue: IsDue);
    }

    public static void OnLogicQueryCamp() => Ask(C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_VALUE);

    public static void OnLogicQueryCampChoose() => Ask(C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_SELECT);

    public static void OnLogicSendCampGift(int type) => Ask(C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_OPEN, type);

    public static void OnLogicAcceptCampGift() => Ask(C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_ACCEPT);

    public static string NameOf(int nation) => TextManager.GetUIString($"Nation{nation}") ?? "";

    private static void Ask(C2S_Nation_SubMsg about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMSG_NATION, [about, .. values]);

    private void OnMsgCampReward(MessageValues read)
    {
        var category = (CampGiftCategory)read.Int();
        bool waits = (CampGiftAcceptStates)read.Int() == CampGiftAcceptStates.CAMP_GIFT_STATE_UNACCEPT;
        Gift = !waits ? null
            : category == CampGiftCategory.CAMP_GIFT_CATEGORY_ACCEPT ? new(category, read.WideText(), read.Int())
            : new(category, "", 0);
        GiftChanged.Raise(Gift);
    }

    private static void OnMsgAcceptCampRewardSuccess(MessageValues read)
    {
        string content = UtilTools.FormatWith(TextManager.GetUIString("CampRewardPanel_ReceiveSuccess"), Text.Escape(read.WideText()));
        SystemText.ShowNoneSystemText(content, true);
        ChatModule.SendToChannelBySystem(ChatType.Country, content);
    }

    private static void OnMsgThankGuild(MessageValues read)
    {
        string content = UtilTools.FormatWith(TextManager.GetUIString("ThankGuildStr"), Text.Escape(read.WideText()));
        (string guild, string name) = (read.WideText(), read.WideText());
        (int nation, int job, int sex, int level, int vip) = (read.Int(), read.Int(), read.Int(), read.Int(), read.Int());
        ChatModule.AddSpeechInfos(ChatType.Country, name, content, level, guild, vip,
            modelId: TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(job, sex)?.Id ?? "",
            time: UtilTools.GetTotleSeconds(), ination: nation);
    }
}
