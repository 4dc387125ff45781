using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using static Orrin.Data.Protocol.MessageDefine;
using JewelComposeInfo = Orrin.Client.Messages.MessageDefine.JewelComposeInfo;

namespace Orrin.Client.Features.Equipment;

// Requests to the server, which checks prices and levels itself.
public sealed partial class Forge
{
    /// <summary>Equips a piece from the bag.</summary>
    public static void OnLogicDressEquip(PackDataViewBaseItem item, int equipIndex) => GameCommand.SendCustom(
        CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX,
        item.index, DataViewRecordNameDefine.RoleEquipDataViewId, equipIndex);

    /// <summary>Strengthens a slot if its piece, or for wings the role's level, allows it.</summary>
    public void StrengthenRequest(StrengthenPage.EQUIP_STRENGTHEN_TYPE type, int slot)
    {
        if (RoleEquipmentInfo.GetEquipDataByIndex(slot)?.itemInfo is not EquipItemInfo piece)
            return;
        if (RoleEquipmentInfo.GetEquipBoxLvByIndex(slot) < (piece.strEquipType == "Wing"
            ? Role.mLevel
            : GetEquipStrenMaxLv(piece.strID, piece.iColorLevel)))
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STRENGTHEN, (int)type, slot);
        else
            ShowMessage("Equip_Tip7");
    }

    /// <summary>Inserts a soul from the bag into a slot.</summary>
    public static void OnLogicEnchanting(int bagIndex, int equipIndex) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_INLAY, bagIndex, equipIndex);

    /// <summary>Feeds other souls to a slot's soul.</summary>
    public static void OnLogicPerfusion(int equipIndex, string itemId, int itemNum) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_UP, equipIndex, itemId, itemNum);

    /// <summary>Advances a soul to the next class.</summary>
    public static void OnLogicUpEnchant(int equipIndex) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_ADVANCE, equipIndex);

    /// <summary>Learns the skill of a soul.</summary>
    public static void OnLogicActiveEnchEff(int equipIndex) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, MSGTYPE.EQUIP_SOUL_LEARN_SKILL, equipIndex);

    /// <summary>Inserts a gem from the bag into a socket.</summary>
    public static void OnLogicGemMount(int itemIndex, int equipIndex, int emptypos) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY,
            C2S_JEWEL_SubMsg.C2S_JEWEL_SUBMSG_INLAY, itemIndex, equipIndex, emptypos);

    /// <summary>Removes a gem, if the player has enough copper.</summary>
    public static void OnLogicExtireGem(JewelItemInfo? jiInfo, int selectIndex, int gemIndex)
    {
        if (jiInfo is not null && ObjectManager.mRole?.Get<Purse>().moneyData.MCopper >= jiInfo.iExtirpateCost)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY,
                C2S_JEWEL_SubMsg.C2S_JEWEL_SUBMSG_DISMANTLE, selectIndex, gemIndex);
    }

    /// <summary>Forges a piece from a drawing.</summary>
    public static void OnLogicCast(string drawingId) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_FORGING, C2S_Forging_SubMsg.C2S_FORGING_SUBMSG_EXECUTE, drawingId);

    /// <param name="refineType">A <see cref="RefinePage.ChooseRefineType"/>.</param>
    public static void OnLogicRefine(int refineType, int equipIndex)
    {
        Refined.StartRequest(equipIndex);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_Click, refineType, equipIndex);
    }

    public static void OnLogicRefineSave(int equipIndex) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_SAVE_Click, equipIndex);

    public static void OnLogicRecast(int equipIndex)
    {
        Recasted.StartRequest(equipIndex);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, C2S_RECAST_SUBMSG.C2S_RECAST_SUBMSG_RECAST, equipIndex);
    }

    public static void OnLogicRecastSave(int equipIndex) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, C2S_RECAST_SUBMSG.C2S_RECAST_SUBMSG_SAVE, equipIndex);

    /// <summary>Adds a star to the piece in a slot.</summary>
    public static void OnLogicStarUpgrade(int equipIndex) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STARUPGRADE, equipIndex);

    /// <summary>Smelts pieces in the bag by their unique ids, at most <see cref="ForgePanel.MaxCount"/> at a time.</summary>
    public static bool OnLogicSmelt(IEnumerable<string> pieces) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_SMELT, [1, .. pieces]);

    /// <summary>Composes from this number of items, bound ones first.</summary>
    public static void OnLogicComposeItem(string curItemId, int allNum)
    {
        int bound = Math.Min(allNum, Instance.Get<PackageDataView>()!.GetBindPackItemCountByItemId(curItemId));
        OnLogicComposeItem(curItemId, bound, allNum - bound);
    }

    public static void OnLogicComposeItem(string curItemId, int bindNum, int unBindNum) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_COMPOSE_ITEM, curItemId, bindNum, unBindNum);

    /// <param name="outputIdx">The index of the gem to make.</param>
    /// <param name="costList">Gems from the bag.</param>
    /// <param name="buyList">Gems to buy for it.</param>
    public static void OnLogicComposeGem(int outputIdx, int outputNum, List<JewelComposeInfo>? costList, List<JewelComposeInfo>? buyList)
    {
        object[] ListOf(List<JewelComposeInfo>? gems) =>
            [gems?.Count ?? 0, .. (gems ?? []).SelectMany(static gem => (object[])[gem.jewelIndex, gem.jewelNum])];
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY,
            [C2S_JEWEL_SubMsg.C2S_JEWEL_SUBMSG_COMPOSE, outputIdx, outputNum, .. ListOf(costList), .. ListOf(buyList)]);
    }
}
