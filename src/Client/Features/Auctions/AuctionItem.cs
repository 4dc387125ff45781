using Orrin.Client.Features.Character;

namespace Orrin.Client.Features;

/// <summary>An offer in the auction house. Times are the server's, in seconds since 1970.</summary>
public sealed class AuctionItem(string itemID, int price, int totleNum, int sellNum, string package)
{
    private readonly PackDataViewBaseItem _item = ItemParcel.HandlePropJson(package, itemID);

    /// <summary>0 in the list of the player's own offers, which are identified by their stalls.</summary>
    public long auctionID { get; init; }

    /// <summary>Until then the item is only on display.</summary>
    public long canBuyTime { get; init; }

    /// <summary>The stall of one of the player's own offers, from 1.</summary>
    public int putOnIndex { get; init; }

    public long putOffTime { get; init; }

    public string itemID { get; } = itemID;
    public int price { get; } = price;
    public int totleNum { get; } = totleNum;
    public int sellNum { get; } = sellNum;
    public int Left => totleNum - sellNum;
    public ItemInfo? itemInfo => _item.itemInfo;

    public string Name => itemInfo is null ? itemID : UtilsProp.GetColorName(itemInfo);

    /// <summary>The required level of equipment that the player can't wear yet, otherwise empty.</summary>
    public string LevelNote => itemInfo is EquipItemInfo piece && piece.iLimitLevel > ObjectManager.mRole?.mLevel
        ? LabelTool.RedString(UtilTools.FormatWith(TextManager.GetUIString("EquipTipPanel_Lv"), piece.iLimitLevel))
        : "";

    public void ShowTip() => Character.ShowTip.ShowItemDetailTip(_item);
}

/// <summary>A past sale. The house itself buys under the name "SYSNAME".</summary>
public sealed record AuctionResult(string ItemId, int Price, int Count, long Time, string Buyer, int Quality, int RealTotalPrice);
