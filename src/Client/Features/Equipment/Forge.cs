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
