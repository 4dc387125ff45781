/*
 * Sells one gift for each day and shows the chosen one in detail. ShowSevenDayItem draws the seven
 * cells, and ShowItems draws the choice and keeps it in _curSelect, which Ask then buys. The
 * answer to a purchase only shows the gains or an error. The bought marks follow from the role's
 * SevenDayGiftAward property, whose change draws both parts again.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.SevenDayMsg;

namespace Orrin.Client.Features.Activities;

/// <summary>A discounted gift for each of the first seven days. Each can be bought once, from its day until the sale ends.</summary>
[Page(typeof(SevenDayAwardPanel), SevenDayAwardPanel.SubPanelType.SevenDayGift, "SevenDayItemPanel_Title")]
public sealed class SevenDayItemPanel : Page
{
    private const int Days = 7;
    /// <summary>
    /// Discount is the share of the full price still to be paid, in tenths. At 3 the tag says 100 -
    /// 30 = 70, and a price of 30 gives an old price of 30 * 10 / 3 = 100.
    /// </summary>
    private const int FullPriceTenths = 10;

    private TplSevenDayGiftItem? _curSelect;

    private static TplSevenDayGiftItem? GiftOf(int day) => TemplateManager.GetTemplateData<SevenDayGiftItemData>()?.Find(day);

    /// <summary>
    /// Day 1 is the lowest bit: a value of 5, binary 101, means that days 1 and 3 are bought.
    /// Without a role nothing counts as bought.
    /// </summary>
    private static bool IsBought(int day) => ((ObjectManager.mRole?.Get<SevenDays>().SevenDayGiftAward ?? 0) >> (day - 1) & 1) != 0;

    protected override void OnInit()
    {
        BindButton("BuytBtn", Ask);
        for (int day = 1; day <= Days; day++)
        {
            int chosen = day;
            BindButton(Need<Button>($"DayItem{day}"), () => ShowItems(chosen));
        }
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<SevenDays>().PurchaseSevenDayCallBack.Add(this, OnPurchase);
        role.Changes(ObjPropDefine.SevenDayGiftAward).Add(this, _ => SevenDayGiftAwardCallBack());
        // Forgetting the gift makes ShowItems fill the award cells again, since OnHide has
        // recycled them.
        _curSelect = null;
        ShowSevenDayItem(role);
        // Starts with the earliest day not yet bought, even if it is not open yet, or with day 1
        // if all are bought.
        ShowItems(Enumerable.Range(1, Days).FirstOrDefault(static day => !IsBought(day), 1));
    }

    protected override void OnHide()
    {
        for (int day = 1; day <= Days; day++)
            AwardCells.Recycle(Need($"DayItem{day}/Icon"));
        AwardCells.Recycle(Need("AwardItems"));
    }

    protected override void OnClose() => OnHide();

    /// <summary>
    /// The id ends at the first colon; without a colon it is the whole text.
    /// </summary>
    private static string ItemOf(TplSevenDayGiftItem gift) => gift.GiftID.Split(':')[0];

    private void ShowSevenDayItem(CRoleObject role)
    {
        for (int day = 1; day <= Days; day++)
        {
            if (GiftOf(day) is not { } gift)
                continue;
            Node cell = Need($"DayItem{day}");
            BindText(cell.Find("indexDay")!.GetComponent<Text>(), $"SevenBuyGiftPanel_DayTitle0{day}");
            BindTextFormat(cell.FindChild("Discount/Text")!.GetComponent<Text>(), "SevenBuyGiftPanel_DiscountTag",
                100 - (gift.Discount * 100 / FullPriceTenths));
            AwardCells.Show(cell.Find("Icon")!, [new PackDataViewBaseItem { itemInfo = UtilsProp.GetItemInfo(ItemOf(gift), 0) }]);
            cell.Find("notOpen")!.Active = role.OnCreateDay < day;
            cell.Find("GotBg")!.Active = IsBought(day);
            cell.Find("BuyStateTag")!.Active = !IsBought(day) && role.OnCreateDay >= day && IsOnSale(role);
        }
    }

    /// <summary>
    /// The sale ends before the set day: a setting of 10 gives day 8 as the last day of sale.
    /// </summary>
    private static bool IsOnSale(CRoleObject role) => role.OnCreateDay < GameConfigManager.GetIntVal("SevenDayActivityCloseDays") - 1;

    private void ShowItems(int day)
    {
        if (GiftOf(day) is not { } gift || ObjectManager.mRole is not { } role)
            return;
        for (int other = 1; other <= Days; other++)
            Need($"DayItem{other}/Selected").Active = other == day;
        bool isBought = IsBought(day);
        Need("BuytBtn").Active = !isBought;
        Need<Button>("BuytBtn").Usable = role.OnCreateDay >= day && IsOnSale(role);
        Need("HaveBuyedBtn").Active = isBought;
        BindTextFormat(Need<Text>("BuytBtn/Text"), "SevenBuyGiftPanel_BuytBtnText", gift.Discount);
        // The lower limit of 1 prevents a division by zero. Whole numbers are divided, so a
        // fraction is cut off.
        BindText("OldPrice", $"{gift.Price * FullPriceTenths / Math.Max(1, gift.Discount)}");
        BindText("Cost", $"{gift.Price}");
        if (_curSelect != gift)
            AwardCells.Show(Need("AwardItems"), AwardManager.ActivityToAward(gift.Items));
        _curSelect = gift;
    }

    private void SevenDayGiftAwardCallBack()
    {
        if (!IsOpened || ObjectManager.mRole is not { } role || _curSelect is not { } shown)
            return;
        ShowSevenDayItem(role);
        // A gift's id is also its day, so the chosen day stays chosen after the redraw.
        ShowItems(shown.ID);
    }

    private void Ask()
    {
        if (_curSelect is not { } gift)
            return;
        // The gift is captured before the question, so choosing another day meanwhile does not
        // change what is bought. The money is checked only in the callback, when the role may be
        // gone; that counts as not enough.
        SystemPrompt.ShowMsgBox("", TextManager.GetUIString("PurchaseSevenDayGiftTip"), PromptType.Style.CANCEL_OK, _ =>
        {
            if (ObjectManager.mRole?.Get<Purse>()
                .HaveEnoughMoney(MoneyRecordData.CapitalType.CAPITAL_Gold, gift.Price, jumpTo: true, showTip: true) == true)
                SevenDays.BuyGift(gift);
        });
    }

    private void OnPurchase((EmSevenGiftResult Result, int Gift) answer)
    {
        if (answer.Result is EmSevenGiftResult.EM_SEVEN_GIFT_SUCCEED)
        {
            if (GiftOf(answer.Gift) is { } gift)
                Gains.ShowPickedUp(AwardManager.ActivityToAward(gift.Items)
                    .Where(static item => item.itemInfo?.itemType != (int)ItemInfoType.Capital));
        }
        else if (answer.Result is not EmSevenGiftResult.EM_SEVEN_GIFT_NO_INDEX)
            SystemText.ShowNoneSystemText(TextManager.GetSysString($"{answer.Result}") ?? "", isSystem: true);
    }
}
