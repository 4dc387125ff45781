/*
 * Asks a question with two possible answers. ShowMsgBox creates the panel and passes the texts and
 * callbacks to Ask, which stores them for the buttons. OnRole keeps the silver and the offer of
 * the card up to date while the question is open.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Dungeons;

/// <summary>Asks to confirm sweeps of a daily dungeon, and offers the card that makes them free.</summary>
public sealed class CardsTipPanel : PanelLogic
{
    private Action? _ok;
    private Action? _cancel;

    public static void ShowMsgBox(string strTitle, string strContent1, string strContent2, Action? funOk, Action? funCancel = null) =>
        UIManager.CreatePanel<CardsTipPanel>(window => window.Ask(strTitle, strContent1, strContent2, funOk, funCancel));

    [OpenWith]
    public void Ask(string title, string cost, string tip, Action? ok, Action? cancel)
    {
        (_ok, _cancel) = (ok, cancel);
        BindText("Title", title);
        BindText("Cost", cost);
        BindText("Tip", tip);
    }

    protected override void OnInit()
    {
        // A press on the mask only closes the panel; unlike BtnCancel, it doesn't run the cancel
        // callback.
        BindButton("MaskImg", HideSelf);
        // The lambda reads the field at the press, so it runs the callback of the latest Ask, not
        // the value from OnInit.
        BindButton("BtnSure", () => Answer(_ok));
        BindButton("BtnCancel", () => Answer(_cancel));
        BindButton("BtnBuy", () => Answer(static () => PayShoppingPanel.Show(ShopPanelTab.Months)));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_TRADE_SILVER).Add(this, _ => ShowSilver(role));
        role.Changes(ObjPropDefine.ForeverCardState).Add(this, _ => ShowCard(role));
        ShowSilver(role);
        ShowCard(role);
    }

    protected override Button FindEscapeButton() => Need<Button>("BtnCancel");

    private void ShowSilver(CRoleObject role) =>
        BindText(Need<Text>("Silver/Text"), $"{role.Get<Purse>().moneyData.MCTradeSilver:N0}", translate: false);

    /// <summary>
    /// A role without the property counts as 0, so the card is offered.
    /// </summary>
    private void ShowCard(CRoleObject role) => Need("BtnBuy").Active = role.IntOf(ObjPropDefine.ForeverCardState, 0) < 1;

    private void Answer(Action? action)
    {
        // Hiding comes first, so an action that opens this panel again isn't undone by its own
        // answer. Without an action, the press just closes it.
        HideSelf();
        action?.Invoke();
    }
}
