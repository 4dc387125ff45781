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
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_FORGING, OnCastMessageCallback);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, OnRecastMessageCallback);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STARUPGRADE, OnStarUpgradeMessageCallback);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SOUL_INLAY, OnMsgEnchanting);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ITEM_COMPOSE, OnMsgComposeResult);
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

    private void OnCastMessageCallback(MessageValues read) => Unbuilt.Here();

    private void OnRecastMessageCallback(MessageValues read) => Unbuilt.Here();

    private void OnStarUpgradeMessageCallback(MessageValues read) => Unbuilt.Here();

    private void OnMsgEnchanting(MessageValues read) => Unbuilt.Here();

    private void OnMsgComposeResult(MessageValues read) => Unbuilt.Here();
}
