/*
 * Sends short requests to the server, each a custom header followed by one number that tells the
 * requests under that header apart. The questions about nation offices go through AskOffices; the
 * others name their own header. Nothing is returned, so any answer has to arrive as a separate
 * message.
 */
namespace Orrin.Client.Messages;

// What the main window asks about nations and the war at the border.
public static partial class MessageHandler
{
    public static void OnLogicLoopupCampInfo() => AskOffices(MessageDefine.CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_state);

    public static void OnLogicLoopupKingSkill1State() =>
        AskOffices(MessageDefine.CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_grant_state);

    public static void OnLogicLoopupKingSkill2State() =>
        AskOffices(MessageDefine.CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_country_fate_state);

    public static void OnLogicBorderOffVehicle() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BORDER, (int)MessageDefine.ENetClientFrontierMsg.C2S_FRONTIER_GET_DOWN_VEHICLE);

    /// <summary>Which auctions of the treasury the player has won.</summary>
    public static void OnLogicQuestSelfAuction() => GameCommand.SendCustom(
        CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY, (int)MessageDefine.EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_MY_LIST_REQ);

    /// <summary>
    /// Keeps the header in one place and accepts only questions of its own enum; the cast sends the
    /// plain number.
    /// </summary>
    private static void AskOffices(MessageDefine.CSNationOfficialModuleMsg question) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, (int)question);
}
