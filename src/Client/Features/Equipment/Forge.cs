using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Equipment;

/// <summary>What the player does to the slots of his equipment, and how the server answers.</summary>
public sealed class Forge : RoleFeature
{
    public readonly EquipRecordData equipRecordData = new();
    public readonly RefineApplyRecordData refineApplyRecordData = new();
    public readonly RecastRecordData recastRecordData = new();

    /// <summary>The level of the furnace.</summary>
    public int smeltLevel => Role.IntOf(ObjPropDefine.PropSmeltLevel, 0);

    public override void OnEnter()
    {
        Mirror(Instance.Get<RoleEquipDataView>()!);
        Mirror(equipRecordData);
        Mirror(refineApplyRecordData);
        Mirror(recastRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STRENTHEN, StrengthenCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_FORGING, OnCastMessageCallback);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, OnRecastMessageCallback);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STARUPGRADE, OnStarUpgradeMessageCallback);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SOUL_INLAY, OnMsgEnchanting);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ITEM_COMPOSE, OnMsgComposeResult);
    }

    /// <summary>How far a piece of that quality can be strengthened.</summary>
    public static int GetEquipStrenMaxLv(string equipItemId, int quality)
        => TemplateManager.GetTemplateData<BuildStrLevelConfigData>()?.Find(UtilsProp.GetItemInfo(equipItemId, 0)?.iLimitLevel ?? 0) is not { } caps ? 0 : quality switch
        {
            1 => caps.Green,
            2 => caps.Blue,
            3 => caps.Purple,
            4 => caps.Orange,
            5 => caps.Red,
            _ => 0,
        };

    /// <summary>Strengthens a slot if the piece in it and the role's level allow more.</summary>
    public void StrengthenRequest(StrengthenPage.EQUIP_STRENGTHEN_TYPE type, int slot)
    {
        if (RoleEquipmentInfo.GetEquipDataByIndex(slot)?.itemInfo is not EquipItemInfo piece)
            return;
        int level = RoleEquipmentInfo.GetEquipBoxLvByIndex(slot);
        if (level < (piece.strEquipType == "Wing" ? Role.mLevel : GetEquipStrenMaxLv(piece.strID, piece.iColorLevel)))
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STRENGTHEN, (int)type, slot);
        else
            SystemText.ShowNoneSystemText(TextManager.GetUIString("Equip_Tip7"), isSystem: true);
    }

    /// <summary>Puts a piece from the bag on.</summary>
    public static void OnLogicDressEquip(PackDataViewBaseItem item, int equipIndex) => GameCommand.SendCustom(
        CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX,
        item.index, DataViewRecordNameDefine.RoleEquipDataViewId, equipIndex);

    /// <summary>Puts a soul from the bag into a slot.</summary>
    public static void OnLogicEnchanting(int bagIndex, int equipIndex) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, 1, bagIndex, equipIndex);

    /// <summary>Which properties of a slot the player has locked against refining.</summary>
    public RefineApplyRecordItem GetRefineItemByEquipIndex(int equipIndex) => refineApplyRecordData.GetValue(equipIndex);

    /// <summary>Which properties of a slot the player has locked against recasting.</summary>
    public RecastRecordItem GetRecastItemByEquipIndex(int equipIndex) => recastRecordData.GetValue(equipIndex);

    /// <summary>Tells of luck: of one step how many levels it gained, of several steps how many they were and how many levels came besides.</summary>
    private static void StrengthenCallBack(MessageValues read)
    {
        int first = read.Int();
        if (!read.HasMore && first >= 2)
            Tell("StrengthenPanel_Crit", first);
        else if (read.HasMore && read.Int() is >= 1 and var lucky)
            Tell("StrengthenPanel_Crit2", lucky, first);
    }

    private static void Tell(string key, params object?[] values) => SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString(key), values), isSystem: true);

    private void OnCastMessageCallback(MessageValues read) => Unbuilt.Here();

    private void OnRecastMessageCallback(MessageValues read) => Unbuilt.Here();

    private void OnStarUpgradeMessageCallback(MessageValues read) => Unbuilt.Here();

    private void OnMsgEnchanting(MessageValues read) => Unbuilt.Here();

    private void OnMsgComposeResult(MessageValues read) => Unbuilt.Here();
}
