/*
 * Lets the player choose how much of one currency to spend on another. Exchange sets the bought
 * currency, the balance needed and a first amount; the toggles then decide the payment, from which
 * the rate and the owned amount follow. The chosen number is always in the payment currency, and
 * each change redraws both sides. Send only requests the exchange. OnExchanged reacts to its
 * success, closes the window and may continue the interrupted action.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>
/// Exchanges gold for copper or silver, and silver for copper. If the player lacked money for an action, the action can continue after
/// the exchange.
/// </summary>
public sealed class ExchangePanel : PanelLogic
{
    private QuantityPicker _number = null!;
    private CapitalType _boughtCurrency;
    /// <summary>
    /// The whole balance that the action needs, not the missing part; 0 if nothing has to be paid.
    /// </summary>
    private int _requiredAmount;
    private Action? _onComplete;

    private static Purse Purse => ObjectManager.mRole!.Get<Purse>();

    /// <summary>
    /// SilverToggle being on means paying with gold. Only copper offers the choice; for other
    /// currencies the toggles are hidden and gold pays.
    /// </summary>
    private bool PaysGold => _boughtCurrency != CapitalType.CAPITAL_COPPER || Need<Toggle>("BG/ToggleGroup/SilverToggle").IsOn;

    private CapitalType PaymentCurrency => PaysGold ? CapitalType.CAPITAL_Gold : CapitalType.CAPITAL_TRADE_SILVER;

    private CapitalExchangeTpl? Row => Purse.GetExchangeRatio(PaymentCurrency, _boughtCurrency);

    /// <summary>
    /// The rate is looked up under CAPITAL_Gold, but the amount to spend is read under
    /// CAPITAL_BIND_GOLD, as in the check of Send.
    /// </summary>
    private long OwnedAmount => Purse.moneyData.SpendableOf(PaysGold ? CapitalType.CAPITAL_BIND_GOLD : CapitalType.CAPITAL_TRADE_SILVER);

    /// <summary>Opens with a currency to buy.</summary>
    /// <param name="missing">How much the player lacks; 0 if nothing in particular has to be paid.</param>
    /// <param name="onComplete">Called after the player has bought at least that much.</param>
    [OpenWith]
    public void Exchange(CapitalType boughtCurrency, int missing, Action? onComplete)
    {
        (_boughtCurrency, _onComplete) = (boughtCurrency, onComplete);
        // Lacking 200 with 300 owned gives 500, capped at the largest int.
        _requiredAmount = missing == 0 ? 0 : (int)Math.Min(int.MaxValue, missing + Purse.moneyData.GetMoneyValueByType(boughtCurrency));
        Need("BG/ToggleGroup").Active = boughtCurrency == CapitalType.CAPITAL_COPPER;
        // Silver is tried first. PriceOf depends on the toggles, so they have to be set before the
        // price is compared; if silver falls short, gold takes over.
        Need<Toggle>("BG/ToggleGroup/TradeSilverToggle").IsOn = true;
        if (PriceOf(missing) > OwnedAmount)
            Need<Toggle>("BG/ToggleGroup/SilverToggle").IsOn = true;
        _number.SetRange(1, Limits.ExchangeAmount);
        // Calculated again, since the toggle may have changed the rate. Lacking 250 at a rate of
        // 100 gives 3, and lacking nothing gives 1.
        _number.Choose(PriceOf(missing));
    }

    protected override void OnInit()
    {
        _number = Need("BG/Num").GetOrAddComponent<QuantityPicker>();
        // The limit is a callback, so it follows the currency that is selected at the time.
        _number.Init(_ => ShowExchangeInfo(), maxTyped: () => OwnedAmount);
        BindButton(Need<Button>("ClosedBtn"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn2"), HideSelf);
        BindButton(Need<Button>("BG/btnBuy"), Send, coolTime: 0.3f);
        BindToggle(Need<Toggle>("BG/ToggleGroup/SilverToggle"), SetExchangeCost);
    }

    protected override void OnRole(CRoleObject role) => role.Get<Shops>().onExchangeSuccess.Add(this, OnExchanged);

    /// <summary>What this amount of the bought currency costs, rounded up.</summary>
    private int PriceOf(int amount) => Row is { ExchangeRate: > 0 } row
        ? (int)Math.Clamp(((long)amount + row.ExchangeRate - 1) / row.ExchangeRate, 1, Limits.ExchangeAmount)
        : 1;

    /// <summary>Converts the price to the other currency, so that the player gets about the same amount.</summary>
    private void SetExchangeCost(bool paysGold)
    {
        // The toggle has already switched, so Row gives the new rate and the old one is looked up
        // through the other currency. 30 silver at 100 make 3000 copper, which cost 3 gold at
        // 1000. Without an old rate the amount becomes 1.
        int previousRate = Purse.GetExchangeRatio(
            paysGold ? CapitalType.CAPITAL_TRADE_SILVER : CapitalType.CAPITAL_Gold, _boughtCurrency)?.ExchangeRate ?? 0;
        _number.Choose(PriceOf((int)Math.Min(int.MaxValue, (long)_number.Value * previousRate)));
    }

    private void ShowExchangeInfo()
    {
        Need<UISprite>("BG/ExchangeTip/CurCoin/Icon").spriteName = Purse.ShowCapitalIcon(PaymentCurrency);
        Need<UISprite>("BG/ExchangeTip/NextCoin/Num/Icon").spriteName = Purse.ShowCapitalIcon(_boughtCurrency);
        Need<Text>("BG/ExchangeTip/CurCoin/Num").Content = _number.Value > OwnedAmount
            ? LabelTool.RedString($"{_number.Value}")
            : $"{_number.Value}";
        Need<Text>("BG/ExchangeTip/NextCoin/Num").Content = UtilsProp.GetBigNum((long)_number.Value * (Row?.ExchangeRate ?? 0));
    }

    private void Send()
    {
        // Too little silver switches to gold, and SetExchangeCost, bound to this toggle, converts
        // the amount. Row and the number are read only afterwards, so the same click goes on with
        // gold.
        if (!PaysGold && _number.Value > OwnedAmount)
            Need<Toggle>("BG/ToggleGroup/SilverToggle").IsOn = true;
        if (Row is not { } row)
            return;
        // Silver was checked above, so only gold is checked here. If it is lacking, the window
        // closes without a request.
        if (!PaysGold || Purse.HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, _number.Value, jumpTo: true, showTip: true))
            Shops.OnLogicExchange(row.ID, _number.Value);
        else
            HideSelf();
    }

    private void OnExchanged((CapitalType Currency, int Amount) exchange)
    {
        if (ObjectManager.mRole?.mItemPickPanel.OrNull() is { } notices
            && CurrencyInfo.All.GetValueOrDefault(exchange.Currency) is { } currency)
            notices.AddItem(currency.Item, exchange.Amount, -1);
        // The action continues only if the balance now covers all it needs; after a smaller
        // exchange it is dropped. The window closes before the action runs, so an action that
        // opens it again does not have it closed.
        Action? onComplete = _requiredAmount > 0 && exchange.Currency == _boughtCurrency
            && Purse.HaveEnoughMoney(_boughtCurrency, _requiredAmount)
            ? _onComplete
            : null;
        HideSelf();
        onComplete?.Invoke();
    }
}
