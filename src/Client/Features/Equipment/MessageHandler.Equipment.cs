using Orrin.Client.Features.Character;

namespace Orrin.Client.Messages;

// What the player wants done with his equipment.
public static partial class MessageHandler
{
    /// <summary>Puts a piece from the bag on.</summary>
    public static void OnLogicDressEquip(PackDataViewBaseItem item, int equipIndex) => GameCommand.SendCustom(
        CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX,
        item.index, DataViewRecordNameDefine.RoleEquipDataViewId, equipIndex);

    /// <summary>Puts a soul from the bag into a slot.</summary>
    public static void OnLogicEnchanting(int bagIndex, int equipIndex) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, 1, bagIndex, equipIndex);
}
