using Orrin.Client.Features.PkModes;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Battles;

/// <summary>The names of nations, the role's relations to others, and some records and requests about nations and fights.</summary>
public sealed class Camps : RoleFeature
{
    public readonly ScenePKModeRecordData scenePkModeRecordData = new();
    public readonly SpyActiveRewardRecordData spyActiveRewardRecordData = new();

    /// <summary>The flags in the scene, by the server to which they belong.</summary>
    public Dictionary<int, CNpcObject> multiObjNpcDic { get; } = [];

    public override void OnEnter()
    {
        Mirror(scenePkModeRecordData);
        Mirror(spyActiveRewardRecordData);
    }

    /// <summary>Requests a change to the other nation.</summary>
    public static void OnLogicChangeCampRequest() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMSG_CHANGE_CAMP,
            MessageDefine.ChangeCampCustomMsg.CHANGE_CAMP_CUSTOMMSG_BEGIN_CHANGE);

    /// <summary>The full name of a nation, by default of the role's own.</summary>
    public static string GetNationNameByIndex(int nation = -1) =>
        TextManager.GetUIString($"Nation{(nation == -1 ? ObjectManager.mRole?.Nation : nation)}") ?? "";

    /// <summary>The short name of a nation.</summary>
    public static string GetCampName(int camp) => TextManager.GetString($"CharacterPanel_Nation_{camp}") ?? "";

    public MessageDefine.CampRela GetRelationShip(CGameObject cObj) => CampManager.GetNationRelaByScene(Role, cObj);

    public static void OnLogicLoopupCampInfo() =>
        SendToOffices(MessageDefine.CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_state);

    public static void OnLogicLoopupKingSkill1State() =>
        SendToOffices(MessageDefine.CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_grant_state);

    public static void OnLogicLoopupKingSkill2State() =>
        SendToOffices(MessageDefine.CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_country_fate_state);

    /// <summary>Requests the treasury's auctions that the player has won.</summary>
    public static void OnLogicQuestSelfAuction() => GameCommand.SendCustom(
        CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY,
        MessageDefine.EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_MY_LIST_REQ);

    private static void SendToOffices(MessageDefine.CSNationOfficialModuleMsg message) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, message);
}
