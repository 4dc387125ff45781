using Orrin.Client.Features.Equipment;
using static Orrin.Client.Features.Equipment.EquipTipPanel;

namespace Orrin.Client.Features.Character;

/// <summary>Shows an item's tip in the window for its kind.</summary>
public static partial class ShowTip
{
    /// <summary>The window that contains the item.</summary>
    public enum OpenType
    {
        None = 0,

        /// <summary>In a slot of the bag.</summary>
        Package = 1,
        /// <summary>Equipment and bian stones show no tip there.</summary>
        TempPackage = 2,
        ChatDisplay = 3,

        /// <summary>In any other window.</summary>
        Others = 4,
        Mail = 5,
    }

    /// <param name="index">The slot of the bag.</param>
    /// <param name="setLeft">Moves the tip left, beside another window; for equipment, only with <see cref="OpenType.Others"/>.</param>
    /// <param name="showBG">With <paramref name="setLeft"/>, for ordinary items: a click beside the tip closes it.</param>
    public static void ShowItemTip(ItemInfo? item, OpenType openType, int index, bool setLeft, bool showBG)
    {
        PackDataViewBaseItem? own = openType == OpenType.Package ? Instance.Get<PackageDataView>()!.GetPackItemByIndex(index) : null;
        if (item is null || (openType == OpenType.Package && own is null))
            return;
        if (item.IsEquip)
            ShowEquipTip(item, openType, own, setLeft);
        else if (item.IsBianStone)
            ShowStoneTip(item, openType, own, setLeft);
        else if (!UIManager.HasPanel<ItemTipPanel>())
            ShowPlainTip(item, own, setLeft, showBG);
    }

    /// <summary>Shows the tip of an item in an auction.</summary>
    public static void ShowItemDetailTip(PackDataViewBaseItem packItem)
    {
        if (packItem.itemInfo is not { } item)
            return;
        if (item.IsEquip)
            UIManager.CreatePanel<EquipTipPanel>(tip => tip.ShowEquip(packItem, OPENTYPE.BORDERAUCTION, compare: true));
        else if (item.IsBianStone)
            UIManager.CreatePanel<BianstoneTipPanel>(tip => tip.ShowStone(packItem));
        else if (!UIManager.HasPanel<ItemTipPanel>())
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(item));
    }

    private static void ShowEquipTip(ItemInfo item, OpenType openType, PackDataViewBaseItem? own, bool setLeft)
    {
        (PackDataViewBaseItem? shown, OPENTYPE type, bool compares) = openType switch
        {
            OpenType.Mail => (new PackDataViewBaseItem { itemInfo = item }, OPENTYPE.UNKNOWNEQUIP, false),
            OpenType.Others when UIManager.GetPanelScript<AuctionPanel>()?.IsShow() == true =>
                (new PackDataViewEquipmentItem { itemInfo = item }, OPENTYPE.AUCTION, true),
            OpenType.Others => (new PackDataViewBaseItem { itemInfo = item }, OPENTYPE.NORMALTIP, false),
            OpenType.Package when !UIManager.HasPanel<ItemTipPanel>() =>
                (own, UIManager.HasPanel<MountPanel>() ? OPENTYPE.MOUNTBAG : OPENTYPE.PACKPANEL, true),
            _ => (null, OPENTYPE.NONE, false),
        };
        if (shown is null)
            return;
        UIManager.CreatePanel<EquipTipPanel>(tip =>
        {
            tip.ShowEquip(shown, type, compares);
            if (setLeft && openType == OpenType.Others)
                tip.SetLeftHideBG();
        });
    }

    private static void ShowStoneTip(ItemInfo item, OpenType openType, PackDataViewBaseItem? own, bool setLeft)
    {
        if (openType is not (OpenType.Package or OpenType.Others))
            return;
        PackDataViewBaseItem shown = own ?? new PackDataViewBaseItem { itemInfo = item };
        UIManager.CreatePanel<BianstoneTipPanel>(tip =>
        {
            tip.ShowStone(shown);
            if (setLeft)
                tip.SetLeftHideBG();
        });
    }

    private static void ShowPlainTip(ItemInfo item, PackDataViewBaseItem? own, bool setLeft, bool showBG) =>
        UIManager.CreatePanel<ItemTipPanel>(tip =>
        {
            if (own is null)
                tip.RefreshTipPanel(item);
            else
                tip.RefreshTipPanel(own);
            if (setLeft)
                tip.SetLeftHideBG(showBG);
        });
}
