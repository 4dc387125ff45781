/*
 * Shows four amounts: three fields have a fixed currency, while Coin follows _shownCurrency. When
 * the role is set, OnRole registers ShowMoney for the fixed currencies and ChangeCapitalType does
 * so for Coin. A change in any of them redraws all four fields. Opening slides the bar to
 * VisibleY, and MineHide sends it back to HiddenY.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>
/// The bar with the player's money, which the window manager shows over windows that need it. One of its fields can show any currency.
/// </summary>
public sealed class MoneyTitlePanel : PanelLogic
{
    private const float VisibleY = -2;
    private const float HiddenY = 40;
    private const double SlideSeconds = 0.6;

    private CapitalType _shownCurrency;

    /// <summary>Sets the currency of the field that can show any.</summary>
    public void ChangeCapitalType(CapitalType type)
    {
        _shownCurrency = type;
        Need<UISprite>("Root/Coin/Icon").spriteName = Purse.GetCapitalIcon(type);
        // Without a role nothing is registered, and ShowMoney below displays 0.
        ObjectManager.mRole?.Get<Purse>().moneyData.Amounts(type).Add(this, ShowMoney);
        ShowMoney(0);
    }

    /// <summary>Hides the bar, so that it can slide in again.</summary>
    public void MineHide()
    {
        Slide(HiddenY);
        HideAndStayLoaded();
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("Root/Money/btnAddCount"), Purse.GotoPayShopPanel);
        BindButton(Need<Button>("Root/Silver/btnAddCount"), static () => Exchange(CapitalType.CAPITAL_TRADE_SILVER));
        BindButton(Need<Button>("Root/Coin/btnAddCount"), ShowHowToGetMore);
        // Starts at the hidden position, so that the first opening has a way to slide: from 40 to
        // -2.
        Need("Root").Area!.AnchoredPosition = new(0, HiddenY);
        Node.Active = false;
    }

    protected override void OnOpen(params object?[] showParams) => Slide(VisibleY);

    protected override void OnRole(CRoleObject role)
    {
        foreach (CapitalType type in (CapitalType[])[CapitalType.CAPITAL_Gold,
            CapitalType.CAPITAL_TRADE_SILVER, CapitalType.CAPITAL_BIND_GOLD])
            role.Get<Purse>().moneyData.Amounts(type).Add(this, ShowMoney);
        // Registers the fourth field and also draws all amounts for the first time. Coin returns
        // to copper whenever a role is set.
        ChangeCapitalType(CapitalType.CAPITAL_COPPER);
    }

    private static void Exchange(CapitalType currency) =>
        UIManager.CreatePanel<ExchangePanel>(window => window.Exchange(currency, 0, null));

    private void ShowHowToGetMore()
    {
        // Copper can be exchanged directly. For another currency the tip of its item opens, and
        // without such an item the click does nothing.
        if (_shownCurrency == CapitalType.CAPITAL_COPPER)
            Exchange(_shownCurrency);
        else if (UtilsProp.GetItemInfo(Purse.GetCapitalId(_shownCurrency), 0) is { } item)
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(item, withTip: true));
    }

    /// <summary>
    /// Ignores the changed amount and reads the current values again, which is why
    /// ChangeCapitalType can pass 0.
    /// </summary>
    private void ShowMoney(long changed)
    {
        Show("Money", CapitalType.CAPITAL_Gold);
        Show("Silver", CapitalType.CAPITAL_TRADE_SILVER);
        Show("BindGold", CapitalType.CAPITAL_BIND_GOLD);
        Show("Coin", _shownCurrency);
    }

    private void Show(string field, CapitalType type) =>
        Need<Text>($"Root/{field}/Text").ShowAmount(ObjectManager.mRole?.Get<Purse>().moneyData.GetMoneyValueByType(type) ?? 0);

    private void Slide(float to) => Need("Root").Area!.TweenAnchoredY(to, SlideSeconds).WithEase(Ease.BackInOut);
}
