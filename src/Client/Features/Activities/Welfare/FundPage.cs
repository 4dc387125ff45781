/*
 * Shows the fund's price, purchase button and payout rows, and redraws them when the fund flags or
 * the player's level change. Ask leads through the VIP check, a confirmation and the money check
 * to Fund.Buy, while a row's button calls Fund.Draw. Neither updates the page itself; the redraw
 * comes from the changed role property.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Activities;

/// <summary>The growth fund, with its purchase and its payouts.</summary>
[Page(typeof(WonderfulActivityPanel), DynamicActType.Fundation, "WelfarePanel_Fundation", Order = 4,
    RedDot = RedPointTiperManager.RedPointTippperKind.FundationRedPiontTipper)]
public sealed class FundPage : Page
{
    private NodeCopies _rows = null!;

    private static int Price => GameConfigManager.GetIntVal("FundPrice");

    protected override void OnInit()
    {
        _rows = new(Need("ReturnAwardItem"));
        BindButton(Need<Button>("Top/buyBtn"), Ask);
    }

    protected override void OnRole(CRoleObject role)
    {
        // Flags decide what is bought or taken and the level decides what is reached, so either
        // can move a row to another state.
        role.Changes(ObjPropDefine.PlayerFundFlag).Add(this, Show);
        role.Changes(ObjPropDefine.PropLevel).Add(this, Show);
        Show(role);
    }

    /// <summary>
    /// The argument only fits the listener's signature; the state is read from the current role.
    /// </summary>
    private void Show(CGameObject changed)
    {
        if (ObjectManager.mRole?.Get<Fund>() is not { } fund)
            return;
        Need("Top/buyBtn").Active = Need("Top/Coin").Active = Need("Top/Price").Active = !fund.IsBought;
        Need("HaveBuyedBtn").Active = fund.IsBought;
        BindText("Top/Price", $"{Price}");
        // Before the purchase, rows are sorted by level alone. Afterwards, available ones come
        // first, then those not reached, then taken ones. If level 10 is taken, 20 available and
        // 30 not reached, the order is 20, 30, 10.
        _rows.Show([.. fund.Items
            .OrderBy(row => !fund.IsBought ? 0 : fund.StateOf(row) switch { FundState.Available => 0, FundState.NotReached => 1, _ => 2 })
            .ThenBy(static row => row.Level)], (node, row) =>
            {
                var state = fund.StateOf(row);
                BindTextFormat(node.Find("awardDesc")!.GetComponent<Text>(), "FoundationPanel_LevelConditionDesc", row.Level);
                node.Find("MoneyNum")!.GetComponent<Text>()!.Content = $"{row.Gold:N0}";
                node.Find("receiveBtn")!.Active = state == FundState.Available;
                node.Find("haveReceiveBtn")!.Active = state == FundState.Taken;
                node.Find("notComnpleteBtn")!.Active = state == FundState.NotReached;
                // For an unbought fund, StateOf gives Taken for reached rows. This button then
                // carries the receive text, and a press tells the player to purchase the fund.
                BindText(node.Find("haveReceiveBtn/Text")!.GetComponent<Text>(),
                    fund.IsBought ? "FoundationPanel_HaveReceivedBtnText" : "FoundationPanel_ReceiveBtnText");
                BindButton(node.Find("receiveBtn")!.GetComponent<Button>(), () => Fund.Draw(row), coolTime: 0.5f);
                BindButton(node.Find("haveReceiveBtn")!.GetComponent<Button>(), () =>
                {
                    if (!fund.IsBought)
                        ShowTipText("FoundationPanel_PurchaseFund");
                });
            });
    }

    private static void Ask()
    {
        // The fund is bought only once, so a press after the purchase does nothing.
        if (ObjectManager.mRole is not { } role || role.Get<Fund>().IsBought)
            return;
        int vip = GameConfigManager.GetIntVal("VipLevelFund");
        // A player below the required VIP level gets a prompt that leads to the VIP shop instead
        // of the purchase prompt.
        if (role.VipLevel < vip)
            SystemPrompt.ShowMsgBox("", UtilTools.FormatWith(TextManager.GetUIString("FoundationPanel_ConditionOfVipTip"), vip),
                PromptType.Style.CANCEL_OK,
                static _ => PayShoppingPanel.Show(ShopPanelTab.VIP), sureText: TextManager.GetUIString("FoundationPanel_ToVipBtn") ?? "",
                cancelText: TextManager.GetUIString("FoundationPanel_NotToVipBtn") ?? "");
        else
            SystemPrompt.ShowMsgBox("", UtilTools.FormatWith(TextManager.GetUIString("FoundationPanel_PurchaseFundTip"), Price),
                PromptType.Style.CANCEL_OK, _ =>
                {
                    // The price is read again at confirmation. Fund.Buy is also passed to the
                    // money check, and is called directly only if that returns true.
                    if (role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold, Price, jumpTo: true, Fund.Buy, showTip: true))
                        Fund.Buy();
                });
    }
}
