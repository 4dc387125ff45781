/*
 * Hosts the pages listed in ShopPanelTab and shows how much the player owns of four currencies.
 * Show opens it at a page number, while ShowGood and the two links create the window first and
 * then have the mall or trading page select an item. OnRole fills the money texts, and the add
 * buttons lead to the exchange or to the Charge page. GameOrrin.BShield is true while the window
 * is open, so both OnHide and OnClose reset it.
 */
using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Money;
using Orrin.Client.Quests.Links;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>The window with the mall, the trading shop and other pages about money.</summary>
public sealed class PayShoppingPanel : FramePanel
{
    /// <summary>
    /// Pairs the name of a text node with the currency that OnRole shows in it. A name that isn't
    /// in the layout makes OnRole fail.
    /// </summary>
    [NodeName]
    private static readonly (string Text, CapitalType Currency)[] s_money =
    [
        ("copper", CapitalType.CAPITAL_COPPER), ("silver", CapitalType.CAPITAL_TRADE_SILVER), ("gold", CapitalType.CAPITAL_Gold),
        ("BindGoldText", CapitalType.CAPITAL_BIND_GOLD),
    ];

    /// <summary>Leads to the page that sells an item.</summary>
    public static readonly LinkTarget Goods = new("MallGood", static link => ShowGood(0, link.ItemId));

    /// <inheritdoc cref="Goods"/>
    public static readonly LinkTarget MarketGoods = new(
        "MarketGood", static link =>
            UIManager.CreatePanel<PayShoppingPanel>(window => window.Pages!.Open<CommercePage>(market => market.SelectItem(link.ItemId))));

    /// <summary>
    /// The enum's number serves as the page index here, in Pages.Open and in SetDot, so renumbering
    /// ShopPanelTab affects them all.
    /// </summary>
    public static void Show(ShopPanelTab tab = ShopPanelTab.Shop) => Open<PayShoppingPanel>((int)tab);

    /// <summary>Opens the mall and selects a good or, if that isn't sold, a category.</summary>
    public static void ShowGood(int category, string strId) =>
        UIManager.CreatePanel<PayShoppingPanel>(window => window.Pages!.Open<MallPage>(mall => mall.Choose(category, strId)));

    protected override void OnInit()
    {
        base.OnInit();
        BindButton(Need<Button>("btnAddCount"), static () => Exchange(CapitalType.CAPITAL_COPPER));
        BindButton(Need<Button>("btnAddSilver"), static () => Exchange(CapitalType.CAPITAL_TRADE_SILVER));
        // Gold isn't exchanged like copper and silver: its button switches to a page of this same
        // window.
        BindButton(Need<Button>("btnAddGold"), () => Pages!.Open((int)ShopPanelTab.Charge));
        BindButton(Need<Button>("GotoShop"), static () => UIManager.CreatePanel<ShopPanel>());
    }

    /// <summary>The screen isn't darkened while the player reads.</summary>
    protected override void OnOpen(params object?[] showParams) => GameOrrin.BShield = true;

    protected override void OnRole(CRoleObject role)
    {
        foreach (var (text, currency) in s_money)
            Node.FindChild(text)!.GetComponent<Text>()!.ShowOwned(currency);
    }

    /// <summary>
    /// Checked each frame, so the dot follows the tipper without an event. A missing tipper or
    /// child gives null, which counts as no dot.
    /// </summary>
    protected override void OnFrame() => Pages!.SetDot(
        (int)ShopPanelTab.VIP,
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.MallRedPointTipper)
            ?.GetChild<VipItemRedPointTipper>(0)?.ShowRed == true);

    /// <summary>If the revive window is open, it is visible again.</summary>
    protected override void OnHide()
    {
        GameOrrin.BShield = false;
        if (UIManager.GetPanelScript<DeadPromptPanel>() is { } prompt && prompt.IsShow())
            prompt.Node.Active = true;
    }

    protected override void OnClose(bool forceClose) => GameOrrin.BShield = false;

    private static void Exchange(CapitalType currency) =>
        UIManager.CreatePanel<ExchangePanel>(window => window.Exchange(currency, 0, null));
}
