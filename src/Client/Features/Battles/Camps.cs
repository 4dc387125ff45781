using Orrin.Client.Features.PkModes;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Battles;

/// <summary>The player's nation, and its battles with the others.</summary>
public sealed class Camps : RoleFeature
{
    public readonly ScenePKModeRecordData scenePkModeRecordData = new();
    public readonly SpyActiveRewardRecordData spyActiveRewardRecordData = new();

    /// <summary>The flags of the scene, by the server for which they stand.</summary>
    public Dictionary<int, CNpcObject> multiObjNpcDic { get; } = [];

    public override void OnEnter()
    {
        Mirror(scenePkModeRecordData);
        Mirror(spyActiveRewardRecordData);
    }

    /// <summary>Leaves the camp for the other one, for the letter of parting in the bag.</summary>
    public static void OnLogicChangeCampRequest() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMSG_CHANGE_CAMP,
            MessageDefine.ChangeCampCustomMsg.CHANGE_CAMP_CUSTOMMSG_BEGIN_CHANGE);

    /// <summary>What the people of a nation call themselves; those of the role's own without a number.</summary>
    public static string GetNationNameByIndex(int nation = -1) =>
        TextManager.GetUIString($"Nation{(nation == -1 ? ObjectManager.mRole?.Nation : nation)}") ?? "";

    /// <summary>What a nation is called, as in lists of players.</summary>
    public static string GetCampName(int camp) => TextManager.GetString($"CharacterPanel_Nation_{camp}") ?? "";

    /// <summary>How an object of the scene stands to the role.</summary>
    public MessageDefine.CampRela GetRelationShip(CGameObject cObj) => CampManager.GetNationRelaByScene(Role, cObj);

    public static void OnLogicLoopupCampInfo() =>
        AskOffices(MessageDefine.CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_state);

    public static void OnLogicLoopupKingSkill1State() =>
        AskOffices(MessageDefine.CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_grant_state);

    public static void OnLogicLoopupKingSkill2State() =>
        AskOffices(MessageDefine.CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_country_fate_state);

    /// <summary>Which auctions of the treasury the player has won.</summary>
    public static void OnLogicQuestSelfAuction() => GameCommand.SendCustom(
        CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY,
        MessageDefine.EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_MY_LIST_REQ);

    private static void AskOffices(MessageDefine.CSNationOfficialModuleMsg question) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, question);
}
