/*
 * Shows one recipe and sends the request to compose it. Show sets the entry, and the numbers
 * owned, possible and chosen are worked out from it, the bag, the toggle and the input field
 * whenever they are needed, so there is no stored count to keep up to date. After a change,
 * LimitCount corrects the field and RefreshComposeCnt redraws the costs and buttons and calls
 * CountChanged. The owner of the entries can then ask UsedOf how many of each are used up.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using JewelComposeInfo = Orrin.Client.Messages.MessageDefine.JewelComposeInfo;

namespace Orrin.Client.Features.Equipment;

/// <summary>The product of an item, with its price and the number of items that it needs. The player can compose several.</summary>
[Layout("ComposePanel/NormalRoot/Right/ComposePanel")]
public sealed class ComposeDetail : SubPanelLogic
{
    /// <summary>
    /// The two cells are kept between calls of Show and given back in OnHide.
    /// </summary>
    private NormalItem? _material;
    private NormalItem? _product;
    private ComposeEntry? _entry;

    /// <summary>Whether bound and unbound items are used separately. Not for gems: their request can't say which are used.</summary>
    private bool IsSeparate => Need("Toggle").Active && Need<Toggle>("Toggle").IsOn;

    /// <summary>
    /// "is var" is always true and only names the bag. Unless the kinds are separate, bound and
    /// unbound items count together.
    /// </summary>
    private int Owned => _entry is not { } entry ? 0
        : Instance.Get<PackageDataView>()! is var bag && !IsSeparate ? bag.GetPackItemCountByItemId(entry.Item.strID)
            : entry.IsBound ? bag.GetBindPackItemCountByItemId(entry.Item.strID) : bag.GetUnBindPackItemCountByItemId(entry.Item.strID);

    /// <summary>The largest number for which the player has the items, from 1 to <see cref="Limits.ComposeCount"/>.</summary>
    private int Limit => _entry is { } entry ? Math.Clamp(Owned / Math.Max(1, entry.Needed), 1, Limits.ComposeCount) : 1;

    /// <summary>Called when the number or the used items may have changed.</summary>
    public Action? CountChanged { get; set; }

    /// <summary>
    /// With 17 items and 5 needed, Limit is 3 if ComposeCount allows it, so 9 becomes 3 and 0
    /// becomes 1. With only 3 items it is still 1, so a count of 1 doesn't prove that the items
    /// suffice.
    /// </summary>
    private int Count => Math.Clamp(TemplateUtilTools.IntParse(Need<InputField>("InputField").Text), 1, Limit);

    /// <summary>
    /// How many of an entry's items are used for the chosen number of products. Unless bound and unbound items are used separately, the
    /// bound ones are used first.
    /// </summary>
    public int UsedOf(ComposeEntry entry)
    {
        // Entries of another item, and those with a slot above 0, have no part in the composition.
        if (_entry is not { } shown || entry.Item.strID != shown.Item.strID || entry.Slot > 0)
            return 0;
        // Capped because Count is at least 1 even when the player owns too few.
        int used = Math.Min(shown.Needed * Count, Owned);
        if (IsSeparate)
            return entry.IsBound == shown.IsBound ? used : 0;
        // If 10 are used and 4 of the item are bound, the bound entry gets 4 and the unbound one
        // 6, so the two add up to what is used.
        int bound = Math.Min(used, Instance.Get<PackageDataView>()!.GetBindPackItemCountByItemId(entry.Item.strID));
        return entry.IsBound ? bound : used - bound;
    }

    public void FollowMoney(CRoleObject role) =>
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER).Add(this, _ => RefreshComposeCnt());

    public void Show(ComposeEntry entry)
    {
        // Compared before _entry is replaced. Showing the same entry again keeps the player's
        // number and toggle.
        bool isNewEntry = _entry?.Key != entry.Key;
        _entry = entry;
        base.Open();
        NormalItem.Show(ref _material, Need("FragFrame"), new() { itemInfo = entry.Item, showLink = true, bEnough = true });
        if (UtilsProp.GetItemInfo(entry.Recipe.ID, 0) is { } product)
        {
            NormalItem.Show(ref _product, Need("ComposeFrame"), new() { itemInfo = product, showTip = true });
            Need<Text>("ComposeName").Content = UtilsProp.GetColorName(product);
            bool isLevelTooLow = product.iLimitLevel > ObjectManager.mRole?.mLevel;
            Need<Text>("ComposeLevel").Content = isLevelTooLow
                ? LabelTool.RedString(UtilTools.FormatWith(TextManager.GetUIString("EquipTipPanel_Lv"), product.iLimitLevel))
                : "";
        }
        if (isNewEntry)
        {
            Need("Toggle").Active = entry.Item is not JewelItemInfo
                && Bag.CheckTradable(entry.Item.strID, entry.Item.iColorLevel, isEquip: false);
            // Set silently, so the toggle's handler doesn't run while the fields are only partly
            // reset; the refresh follows below.
            Need<Toggle>("Toggle").SetSilently(false);
            BindText(Need<Text>("Toggle/Label"), entry.IsBound ? "ComposePanel_Toggle1" : "ComposePanel_Toggle2");
            Need<InputField>("InputField").Text = "1";
        }
        // The bag may have changed even for the same entry, so the number is corrected before the
        // costs are drawn.
        LimitCount();
        RefreshComposeCnt();
    }

    protected override void OnInit()
    {
        // Count and Limit are read inside the lambdas, at the press and not when the buttons are
        // bound.
        BindButton(Need<Button>("composeBtn"), () => OnComposeCallBack(Count), coolTime: 0.3f);
        BindButton(Need<Button>("allComposeBtn"), () => OnComposeCallBack(Limit), coolTime: 0.3f);
        BindToggle(Need<Toggle>("Toggle"), _ =>
        {
            LimitCount();
            RefreshComposeCnt();
        });
        // While the player types, only the costs are refreshed, as Count clamps the number anyway.
        // The text itself is corrected when typing ends, so a half-typed number isn't overwritten.
        Need<InputField>("InputField").Changed.Add(_ => RefreshComposeCnt());
        Need<InputField>("InputField").Ended.Add(_ => LimitCount());
    }

    protected override void OnHide()
    {
        NormalItem.Recycle(ref _material);
        NormalItem.Recycle(ref _product);
    }

    /// <summary>Corrects the shown number to a possible one.</summary>
    private void LimitCount() => Need<InputField>("InputField").Text = $"{Count}";

    private void RefreshComposeCnt()
    {
        // The input and money listeners can call this before an entry has been shown.
        if (_entry is not { } entry)
            return;
        // Count never exceeds what the items allow, except that it is at least 1. So Owned is
        // below needed only when a single product can't be made, and one test serves both buttons.
        int needed = entry.Needed * Count;
        Need<Text>("needNum").Content = UtilTools.FormatWith(TextManager.GetUIString("Compose_Item"),
            UtilTools.BuildConsumeString(Owned, needed));
        _material.OrNull()?.RefreshLink(Owned >= needed);
        // Multiplied as long, since count times price can exceed an int.
        Need<Text>("One/money").Content = PriceRow.TextOf(CapitalType.CAPITAL_COPPER, (long)Count * entry.Recipe.ConsumeCapital);
        Need<Text>("All/money").Content = PriceRow.TextOf(CapitalType.CAPITAL_COPPER, (long)Limit * entry.Recipe.ConsumeCapital);
        (Need<Button>("composeBtn").Usable, Need<Button>("allComposeBtn").Usable) = (Owned >= needed, Owned >= needed);
        CountChanged?.Invoke();
    }

    private void OnComposeCallBack(int count)
    {
        // The price is worked out as long and capped, because the check takes an int: 3 products
        // at 1,000,000,000 are checked as 2,147,483,647 instead of wrapping to a negative price.
        if (_entry is not { } entry || ObjectManager.mRole is not { } role || count < 1
            || !role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_COPPER,
                (int)Math.Min(int.MaxValue, (long)count * entry.Recipe.ConsumeCapital), jumpTo: true, showTip: true))
            return;
        int used = entry.Needed * count;
        // A gem is requested by its index and the number used. With separate kinds, one of the two
        // numbers is 0: 10 bound items are sent as 10 and 0, 10 unbound ones as 0 and 10.
        // Otherwise only the total is sent.
        if (entry.Item is JewelItemInfo gem)
            Forge.OnLogicComposeGem(((JewelItemInfo)UtilsProp.GetItemInfo(entry.Recipe.ID, 0)!).Index, count,
                [new JewelComposeInfo { jewelIndex = gem.Index, jewelNum = used }], null);
        else if (IsSeparate)
            Forge.OnLogicComposeItem(entry.Item.strID, entry.IsBound ? used : 0, entry.IsBound ? 0 : used);
        else
            Forge.OnLogicComposeItem(entry.Item.strID, used);
    }
}
