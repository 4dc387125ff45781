/*
 * Shows what an upgrade costs: one cell per item and a line for the currency. Show stores the
 * price and builds the cells, and events from the bag and the purse then refresh the figures
 * without a new call. The cells come from a pool and go back to it on hiding, so the next Show
 * builds them again even for the same items.
 */
using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>A price: items from the bag, and an amount of a currency.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/RefineBottom/RefinePart/Top/ItemGrid")]
public sealed class PriceRow : SubPanelLogic
{
    private readonly List<NormalItem> _cells = [];
    private CapitalType _currency;
    private long _amount;
    /// <summary>
    /// The text from which the present cells were built; it only counts while there are cells.
    /// </summary>
    private string _items = "";

    /// <param name="items">Items as "id:count,id:count".</param>
    public void Show(CapitalType currency, long amount, string items)
    {
        (_currency, _amount) = (currency, amount);
        // Comes before the early return, because the amount or the currency can change while the
        // items stay the same.
        ShowMoney();
        // OnBagChanged keeps the cells up to date. New cells would flicker.
        if (items == _items && _cells.Count > 0)
            return;
        _items = items;
        NormalItem.Recycle(_cells);
        foreach (PackDataViewBaseItem item in AwardManager.ConvertToList(items))
        {
            bool isEnough = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(item.itemInfo!.strID) >= item.stackNumber;
            var cell = UIManager.LoadCommonUIs<NormalItem>(Resources.PoolManagerUtils.PoolKey.Prefab_NormalItem);
            // An item whose cell can't be loaded is left out, and the others still appear.
            if (cell == null)
                continue;
            cell.Open(new NormalItem.NormalItemParam
            {
                itemInfo = item.itemInfo,
                needCount = item.stackNumber,
                showLink = true,
                bEnough = isEnough
            });
            cell.AddTo(Need("Items"));
            _cells.Add(cell);
        }
    }

    /// <summary>The amount as text, in red if the player can't pay it.</summary>
    public static string TextOf(CapitalType currency, long amount)
    {
        string text = amount.ToString("N0", CultureInfo.InvariantCulture);
        // Without a role the comparison with null is false, so the text stays plain. An amount of
        // 1500 gives "1,500" whatever the system's culture.
        return ObjectManager.mRole?.Get<Purse>().moneyData.SpendableOf(currency) < amount ? LabelTool.RedString(text) : text;
    }

    protected override void OnInit() => Instance.Get<PackageDataView>()!.Changed.Add(this, OnBagChanged);

    protected override void OnOpen(params object?[] args)
    {
        // Listens to all currencies, because a later Show can switch to another one while the row
        // is open.
        foreach (CapitalType currency in CurrencyInfo.All.Keys)
            ObjectManager.mRole?.Get<Purse>().moneyData.Amounts(currency).Add(this, OnMoneyChanged);
    }

    protected override void OnHide() => NormalItem.Recycle(_cells);

    private void OnMoneyChanged(long amount) => ShowMoney();

    private void ShowMoney()
    {
        // A price of 0 hides the currency line, which leaves a price in items only.
        Need("Capital").Active = _amount > 0;
        Need<UISprite>("Capital/Icon").spriteName = _currency == CapitalType.CAPITAL_SMELT ? "flame" : Purse.GetCapitalIcon(_currency);

        // Most money bars lack the other currencies, so the owned amount is shown here.
        bool isInBar = _currency is CapitalType.CAPITAL_COPPER or CapitalType.CAPITAL_Gold or CapitalType.CAPITAL_BIND_GOLD
            or CapitalType.CAPITAL_TRADE_SILVER;
        Need<Text>("Capital/Num").Content = isInBar ? TextOf(_currency, _amount)
            : UtilTools.BuildConsumeString(ObjectManager.mRole?.Get<Purse>().moneyData.GetMoneyValueByType(_currency) ?? 0, _amount);
    }

    private void OnBagChanged(BagChange news)
    {
        // Only the counts and links change here. The needed amount stays in the cell's own
        // parameters, so the price text isn't parsed again.
        foreach (NormalItem cell in _cells)
        {
            cell.SetNeedCount();
            cell.RefreshLink(Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(cell.param.itemInfo!.strID) >= cell.param.needCount);
        }
    }
}
