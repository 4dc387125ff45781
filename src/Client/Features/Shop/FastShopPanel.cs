/*
 * Sells one good, either for silver through Shops or for gold through Mall, depending on the
 * SalePlace of its template. Offer must come first: it stores the good and the request, then asks
 * for the price. The answer arrives in OnGoods or OnPrices, and both end in ShowPrice, which sets
 * the range of the picker and unlocks the button. Buy then sends the purchase, exchanges gold
 * first or opens another window. A successful purchase reaches Complete, which closes the window
 * and runs the stored callback.
 */
using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>Sells an item that the player needs for an action. The action can continue after the purchase.</summary>
public sealed class FastShopPanel : PanelLogic
{
    private FastShopTpl _good = new();
    private NormalItem? _cell;
    private QuantityPicker _number = null!;
    private Action? _onComplete;
    /// <summary>
    /// The total the player needs, including what is already in the bag.
    /// </summary>
    private int _requiredCount;
    /// <summary>
    /// How many can still be bought; int.MaxValue means that there is no limit.
    /// </summary>
    private int _remaining;
    /// <summary>
    /// The price of one piece. It is 0 until the price of the current good has arrived.
    /// </summary>
    private long _price;
    /// <summary>
    /// Set while this window waits for its own exchange, so that OnExchanged knows that a purchase
    /// has to follow.
    /// </summary>
    private bool _isExchanging;

    /// <summary>Where an item is sold.</summary>
    public enum EnumSalePlace
    {
        None = 0,

        /// <summary>The trading shop, for silver.</summary>
        Commerce = 1,

        /// <summary>The mall, for gold.</summary>
        Shop = 2,
    }

    /// <summary>
    /// Decides the currency, the source of the price and which events count. A good with any other
    /// sale place is handled as one for gold.
    /// </summary>
    private bool IsForSilver => _good.SalePlace == (int)EnumSalePlace.Commerce;

    private static CRoleObject Role => ObjectManager.mRole!;

    private static MoneyRecordData Money => Role.Get<Purse>().moneyData;

    private CapitalType PaymentCurrency => IsForSilver ? CapitalType.CAPITAL_TRADE_SILVER : CapitalType.CAPITAL_BIND_GOLD;

    private long OwnedAmount => Money.SpendableOf(PaymentCurrency);

    private long Cost => _price * _number.Value;

    /// <param name="needNum">How many the player needs to have in the end.</param>
    /// <param name="complete">Called after the player has bought some.</param>
    [OpenWith]
    public void Offer(string itemId, int needNum, Action? complete)
    {
        // A good without a template, a sale place or a known item can't be shown, so the window
        // closes and the callback is not stored.
        if (ObjectManager.mRole is null
            || TemplateManager.GetTemplateData<FastShopData>()?.Find(itemId) is not { SalePlace: not (int)EnumSalePlace.None } good
            || UtilsProp.GetItemInfo(itemId, 0) is not { } item)
        {
            HideSelf();
            return;
        }

        (_good, _requiredCount, _onComplete, _isExchanging) = (good, needNum, complete, false);
        // Needs _good to be set already, because the icon and the toggle depend on its currency.
        ShowItem(item);
        Need<Button>("btnBuy").Usable = false;
        // Mall prices are requested each time. Market prices are reused until their next refresh
        // time; OnPrices is then called directly, as no request is sent that could raise the
        // event.
        var market = Role.Get<Shops>();
        if (!IsForSilver)
            Role.Get<Mall>().OnQueryShops();
        else if (market.nextRefreshTime > UtilTools.GetUTCTime())
            OnPrices(market);
        else
            market.RequestPrices();
    }

    protected override void OnInit()
    {
        _number = Need("BG/Num").GetOrAddComponent<QuantityPicker>();
        _number.Init(_ => ShowOwned());
        BindButton(Need<Button>("ClosedBtn"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn2"), HideSelf);
        BindButton(Need<Button>("btnBuy"), Buy, coolTime: 0.3f);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Mall>().payShoppingCallBack.Add(this, OnGoods);
        role.Get<Mall>().onMallBuySuccess.Add(this, _ => Complete(isForSilver: false));
        role.Get<Shops>().commerceListDataOver.Add(this, OnPrices);
        role.Get<Shops>().onCommerceBuySuccess.Add(this, OnCommerceResult);
        role.Get<Shops>().onExchangeSuccess.Add(this, OnExchanged);
    }

    protected override void OnClose(bool forceClose) => NormalItem.Recycle(ref _cell);

    private void ShowItem(ItemInfo item)
    {
        NormalItem.Show(ref _cell, Need("BG/ItemPoint/Place"), new() { itemInfo = item, showTip = true });
        Need<Text>("BG/ItemPoint/Name").Content = UtilsProp.GetColorName(item);
        Need<UISprite>("BG/OwnBG/Icon").spriteName = IsForSilver ? "money_16" : "buff_yuanbao";
        // The toggle matters only for silver, where ExchangeForSilver reads it.
        Need("BG/TradeSilverToggle").Active = IsForSilver;
        // Clears the price of the previous good until ShowPrice sets the new one.
        SetPrice(0);
    }

    private void SetPrice(long price)
    {
        _price = price;
        _number.SetPrices([Need("BG/CostBG")], (PaymentCurrency, price));
    }

    /// <summary>Called when the goods of the mall have arrived, perhaps for another window.</summary>
    private void OnGoods(Mall mall)
    {
        if (IsForSilver)
            return;
        // The mall keeps only goods that are still on sale and suit the role, so the good can be
        // missing although its template exists.
        if (mall.Find(_good.ItemId) is not { } good)
        {
            HideSelf();
            return;
        }
        ShowPrice((good.price, MallCell.RemainingOf(good)?.Remaining ?? int.MaxValue));
    }

    private void OnPrices(Shops market)
    {
        if (IsForSilver)
            ShowPrice(market.GetCommerceInfo(_good.ItemId));
    }

    /// <summary>
    /// Both sources end here. The price is stored before the button is unlocked, and the range is
    /// set before a number is chosen.
    /// </summary>
    private void ShowPrice((long Price, int Remaining) good)
    {
        _remaining = good.Remaining;
        SetPrice(good.Price);
        Need("BG/LimitBg").Active = _remaining < int.MaxValue;
        BindTextFormat(Need<Text>("BG/LimitBg/Title"), "FastShopPanel_Limit", Math.Max(0, _remaining));
        Need<Button>("btnBuy").Usable = _price > 0;
        // The upper end is at least 1 to keep the range valid. With 0 remaining the range is 1 to
        // 1, and Buy then refuses because 1 > 0.
        _number.SetRange(1, Math.Clamp(_remaining, 1, Limits.PurchaseCount));
        // Suggests only what is missing: with 5 required and 2 in the bag, it chooses 3.
        _number.Choose(_requiredCount - Role.Get<Bag>().GetItemCountByItemId(_good.ItemId));
    }

    private void ShowOwned() => Need<Text>("BG/OwnBG/Num").Content = OwnedAmount.ToString("N0", CultureInfo.InvariantCulture);

    /// <summary>First checks whether the player can buy the items at all, so that no gold is exchanged in vain.</summary>
    private void Buy()
    {
        // The order matters: stock and bag space are checked before money, and an exchange starts
        // only when both allow the purchase. The bag is checked here only for silver goods.
        if (_number.Value > _remaining)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("FastShopPanel_Tip"));
        else if (IsForSilver && UtilsProp.GetItemInfo(_good.ItemId, 0) is { } item
            && !Instance.Get<PackageDataView>()!.HasRoomFor(item, _number.Value))
            SystemText.ShowNoneSystemText(TextManager.GetUIString("CommerceResult6"));
        else if (Cost > OwnedAmount && IsForSilver)
            ExchangeForSilver();
        else if (Cost > OwnedAmount)
            Purse.GotoPayShopPanel();
        else if (IsForSilver)
            Role.Get<Shops>().OnCommerceBuy(_good.ItemId, _number.Value);
        else
            Mall.OnLogicShopping(_good.ItemId, _number.Value);
    }

    /// <summary>
    /// Exchanges gold for the missing silver at once, if the player has allowed that and has enough. Otherwise opens the window for
    /// exchanges.
    /// </summary>
    private void ExchangeForSilver()
    {
        // Rounds the gold up so that it covers the missing silver: at a rate of 100, 250 missing
        // silver needs (250 + 99) / 100 = 3 gold, and 200 needs 2. The pattern requires a rate
        // above 0, which also keeps the division valid.
        if (Need<Toggle>("BG/TradeSilverToggle").IsOn
            && Purse.GetExchangeRatio(CapitalType.CAPITAL_Gold, CapitalType.CAPITAL_TRADE_SILVER) is { ExchangeRate: > 0 and var rate } row
            && (Cost - OwnedAmount + rate - 1) / rate is var gold && gold <= Money.SpendableOf(CapitalType.CAPITAL_BIND_GOLD))
        {
            _isExchanging = true;
            Shops.OnLogicExchange(row.ID, (int)gold);
        }
        else
        {
            // Passes on the missing silver, capped because the window takes an int.
            UIManager.CreatePanel<ExchangePanel>(
                window => window.Exchange(CapitalType.CAPITAL_TRADE_SILVER, (int)Math.Min(int.MaxValue, Cost - OwnedAmount), null));
        }
    }

    private void OnExchanged((CapitalType Currency, int Amount) exchange)
    {
        if (_isExchanging && exchange.Currency == CapitalType.CAPITAL_TRADE_SILVER)
            Role.Get<Shops>().OnCommerceBuy(_good.ItemId, _number.Value);
        // Cleared after any exchange, so that a later one made elsewhere doesn't trigger a
        // purchase.
        _isExchanging = false;
    }

    private void OnCommerceResult(EmCommerceResult result)
    {
        // After any other result the window stays open and the callback isn't run.
        if (result == EmCommerceResult.EM_COMMERCE_RESULT_SUCCEED)
            Complete(isForSilver: true);
    }

    private void Complete(bool isForSilver)
    {
        // Both shops report here, so a purchase in the other currency must not complete this
        // offer.
        if (isForSilver != IsForSilver)
            return;
        // Hides first, so that a callback which opens this window again isn't undone.
        HideSelf();
        _onComplete?.Invoke();
    }
}
