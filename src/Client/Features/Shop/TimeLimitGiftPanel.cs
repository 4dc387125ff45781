/*
 * Lists the limited gifts of the current day and lets the player buy them. The role's flags decide
 * which can still be bought: ShowGiftList turns them into CanBuy, sorts the gifts and has
 * ShowGiftItem fill a row for each. Buying only sends a request; the row changes when the flags
 * change or when RefreshItemState is called. The panel hides itself when the sale ends.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>Gifts that are sold for a short time. Each can be bought once.</summary>
public sealed class TimeLimitGiftPanel : PanelLogic
{
    /// <summary>
    /// The first value of the request that Buy sends, ahead of the gift's day and index.
    /// </summary>
    private const int BuyGift = 1;

    /// <summary>The first gift's bit among the role's flags: it is set while the gift can be bought.</summary>
    private const int GiftIndexOfPlayerGlobalFlag = 3;

    private NodeCopies _gifts = null!;
    /// <summary>
    /// The gifts in the order shown. Row n of _gifts shows entry n, and RefreshItemState relies on
    /// that.
    /// </summary>
    private List<TplLimitGift> _shown = [];

    /// <summary>Called when the player has bought a gift.</summary>
    public void RefreshItemState(int day, int index)
    {
        // Finds -1 if the gift isn't in the list, for example before the first draw; the call then
        // does nothing. A gift that is found stays in its row until ShowGiftList sorts again.
        int row = _shown.FindIndex(gift => gift.Day == day && gift.Index == index);
        if (row >= 0)
            ShowState(_gifts.All[row], canBuy: false);
    }

    protected override void OnInit()
    {
        _gifts = new(Need("Gift"), Need("Gifts"));
        BindButton(Need<Button>("BG"), HideSelf);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Changes(ObjPropDefine.PropPlayerGlobalFlag).Add(this, changed => ShowGiftList((CRoleObject)changed));
        ShowGiftList(role);
        CountDown.Until(
            Need<Text>("ActivityTime"), Payments.saleEnd, static remaining => UtilTools.FormatWith(
                TextManager.GetUIString("TimeLimitGiftPanel_TimeRemaining"), UtilTools.ChangeSecsToTime(remaining)), HideSelf);
    }

    protected override void OnClose(bool forceClose)
    {
        foreach (Node gift in _gifts.All)
        {
            AwardCells.Recycle(gift.Find("GiftItemIcon")!);
            AwardCells.Recycle(gift.Find("Content")!);
        }
    }

    private void ShowGiftList(CRoleObject role)
    {
        // The position in the unsorted list chooses the bit, so this must come before sorting.
        // With flags 0b1110001, gift 0 reads bit 3 and is bought, and gift 1 reads bit 4 and is
        // for sale.
        long flags = role.LongOf(ObjPropDefine.PropPlayerGlobalFlag);
        List<TplLimitGift> gifts = TemplateManager.GetTemplateData<LimitGiftData>()?.GetLimitGiftList(Payments.day) ?? [];
        foreach (var (giftIndex, gift) in gifts.Index())
            gift.CanBuy = (flags >> (giftIndex + GiftIndexOfPlayerGlobalFlag) & 1) != 0;
        // Puts the gifts for sale first. The sort is stable, so within both groups the table's
        // order remains.
        _shown = [.. gifts.OrderByDescending(static gift => gift.CanBuy)];
        _gifts.Show(_shown, ShowGiftItem);
    }

    private void ShowGiftItem(Node node, TplLimitGift gift)
    {
        TextOf("TitleText").Content = UtilTools.FormatWith(TextManager.GetUIString("TimeLimitGiftPanel_Title"), gift.Discount);
        // The discount is given in tenths of the price still to pay: 8 shows as 20 percent off.
        TextOf("discount").Content = UtilTools.FormatWith(TextManager.GetUIString("PayShoppingPanel_Discount"), 100 - (gift.Discount * 10));
        (TextOf("OldPrice").Content, TextOf("Cost").Content) = ($"{gift.Price}", $"{gift.RealPrice}");
        AwardCells.Show(node.Find("GiftItemIcon")!, [new() { itemInfo = UtilsProp.GetItemInfo(gift.GiftId, 0) }]);
        AwardCells.Show(node.Find("Content")!, AwardManager.ActivityToAward(gift.Items));
        ShowState(node, gift.CanBuy);
        BindButton(node.Find("BuyGiftBtn")!.GetComponent<Button>(), () => Buy(gift));

        Text TextOf(string path) => node.FindChild(path)!.GetComponent<Text>()!;
    }

    private static void ShowState(Node node, bool canBuy)
    {
        (node.Find("BuyGiftBtn")!.Active, node.Find("HaveBuyGiftBtn")!.Active) = (canBuy, !canBuy);
        // Shows how many of the one allowed purchase are used: 0 of 1, or 1 of 1.
        node.Find("BuyLimitedDesc")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
            TextManager.GetUIString("TimeLimitGiftPanel_BuyLimitedDesc"), canBuy ? 0 : 1, 1);
    }

    /// <summary>
    /// The money is checked only after the player confirms, so it counts what the purse holds then.
    /// Without a role the comparison with true fails and nothing is sent.
    /// </summary>
    private void Buy(TplLimitGift gift) =>
        SystemPrompt.ShowMsgBox("", TextManager.GetUIString("TimeLimitPurchaseTip"), PromptType.Style.CANCEL_OK, _ =>
        {
            if (ObjectManager.mRole?.Get<Purse>()
                .HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, gift.RealPrice, jumpTo: true, showTip: true) == true)
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_LIMIT_GIFT, BuyGift, gift.Day, gift.Index);
        }, owner: this);
}
