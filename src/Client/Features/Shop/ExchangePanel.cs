using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>
/// Exchanges gold for copper or silver, and silver for copper. If it was opened because the player lacked money for something, that goes on
/// afterwards.
/// </summary>
public sealed class ExchangePanel : PanelLogic
{
    private QuantityPicker _number = null!;
    private CapitalType _gained;
    private int _needed;
    private Action? _complete;

    private static Purse Purse => ObjectManager.mRole!.Get<Purse>();

    private bool PaysGold => _gained != CapitalType.CAPITAL_COPPER || Need<Toggle>("BG/ToggleGroup/SilverToggle").IsOn;

    private CapitalType Paid => PaysGold ? CapitalType.CAPITAL_Gold : CapitalType.CAPITAL_TRADE_SILVER;

    private CapitalExchangeTpl? Row => Purse.GetExchangeRatio(Paid, _gained);

    private long Owned => Purse.moneyData.SpendableOf(PaysGold ? CapitalType.CAPITAL_BIND_GOLD : CapitalType.CAPITAL_TRADE_SILVER);

    /// <summary>Opens with a currency to buy.</summary>
    /// <param name="missing">How much the player lacks; 0 if he only wants more.</param>
    /// <param name="complete">Called after the player has bought at least that much.</param>
    [OpenWith]
    public void Exchange(CapitalType gained, int missing, Action? complete)
    {
        (_gained, _complete) = (gained, complete);
        _needed = missing == 0 ? 0 : (int)Math.Min(int.MaxValue, missing + Purse.moneyData.GetMoneyValueByType(gained));
        Need("BG/ToggleGroup").Active = gained == CapitalType.CAPITAL_COPPER;
        Need<Toggle>("BG/ToggleGroup/TradeSilverToggle").IsOn = true;
        if (CountFor(missing) > Owned)
            Need<Toggle>("BG/ToggleGroup/SilverToggle").IsOn = true;
        _number.SetRange(1, Limits.ExchangeAmount);
        _number.Choose(CountFor(missing));
    }

    protected override void OnInit()
    {
        _number = Need("BG/Num").GetOrAddComponent<QuantityPicker>();
        _number.Init(_ => ShowExchangeInfo(), mostTyped: () => Owned);
        BindButton(Need<Button>("ClosedBtn"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn2"), HideSelf);
        BindButton(Need<Button>("BG/btnBuy"), Send, coolTime: 0.3f);
        BindToggle(Need<Toggle>("BG/ToggleGroup/SilverToggle"), SetExchangeCost);
    }

    protected override void OnRole(CRoleObject role) => role.Get<Shops>().onExchangeSuccess.Add(this, OnExchanged);

    /// <summary>How much to pay to get this amount.</summary>
    private int CountFor(int amount) => Row is { ExchangeRate: > 0 } row
        ? (int)Math.Clamp(((long)amount + row.ExchangeRate - 1) / row.ExchangeRate, 1, Limits.ExchangeAmount)
        : 1;

    /// <summary>Changes the currency to pay with. The amount that the player gets stays the same.</summary>
    private void SetExchangeCost(bool paysGold)
    {
        int other = Purse.GetExchangeRatio(paysGold ? CapitalType.CAPITAL_TRADE_SILVER : CapitalType.CAPITAL_Gold, _gained)?.ExchangeRate
            ?? 0;
        _number.Choose(CountFor((int)Math.Min(int.MaxValue, (long)_number.Value * other)));
    }

    private void ShowExchangeInfo()
    {
        Need<UISprite>("BG/ExchangeTip/CurCoin/Icon").spriteName = Purse.ShowCapitalIcon(Paid);
        Need<UISprite>("BG/ExchangeTip/NextCoin/Num/Icon").spriteName = Purse.ShowCapitalIcon(_gained);
        Need<Text>("BG/ExchangeTip/CurCoin/Num").Content = _number.Value > Owned
            ? LabelTool.RedString($"{_number.Value}")
            : $"{_number.Value}";
        Need<Text>("BG/ExchangeTip/NextCoin/Num").Content = UtilsProp.GetBigNum((long)_number.Value * (Row?.ExchangeRate ?? 0));
    }

    private void Send()
    {
        if (!PaysGold && _number.Value > Owned)
            Need<Toggle>("BG/ToggleGroup/SilverToggle").IsOn = true;
        if (Row is not { } row)
            return;
        if (!PaysGold || Purse.HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, _number.Value, jumpTo: true, showTip: true))
            Shops.OnLogicExchange(row.ID, _number.Value);
        else
            HideSelf();
    }

    private void OnExchanged((CapitalType Gained, int Amount) news)
    {
        if (ObjectManager.mRole?.mItemPickPanel.OrNull() is { } notices && CurrencyInfo.All.GetValueOrDefault(news.Gained) is { } currency)
            notices.AddItem(currency.Item, news.Amount, -1);
        Action? complete = _needed > 0 && news.Gained == _gained && Purse.HaveEnoughMoney(_gained, _needed) ? _complete : null;
        HideSelf();
        complete?.Invoke();
    }
}
