/*
 * Fills one row with either an award and its state or goods and their price. Show stores the pair
 * and picks ShowGoods or ShowState by the event's id; both set the shared buttons, so a row can be
 * shown again with other contents. The click handlers are bound once and read the fields at the
 * click, so they act on the latest pair.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;

namespace Orrin.Client.Features.Activities;

/// <summary>A row for an event's award, or for its goods with their price.</summary>
[Layout("WelfareListPage/WelfareItem")]
public sealed class WelfareItem : SubPanelLogic
{
    private WelfareInfo _info = new();
    private WelfareAward _award = new();

    public void Show(WelfareInfo info, WelfareAward award)
    {
        (_info, _award) = (info, award);
        Open();
        bool isShop = MessageDefine.IsLimitTimeShopActivity(info.ID);
        BindText("awardDesc", award.name);
        AwardCells.Show(Need("AwardList"), AwardManager.ConvertToList(award.awardItems));
        foreach (string node in (string[])["Tag", "buyItemBtn", "OldPrice"])
            Node.Find(node)!.Active = isShop;
        if (isShop)
            ShowGoods();
        else
            ShowState();
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("receiveBtn"),
            () => ObjectManager.mRole?.Get<Welfare>().OnLogicRequestGetWelfareAward(_info.ID, _award.ID), coolTime: 0.5f);
        BindButton(Need<Button>("buyItemBtn"), Ask);
    }

    protected override void OnClose() => AwardCells.Recycle(Need("AwardList"));

    private void ShowGoods()
    {
        Need("receiveBtn").Active = Need("notComnpleteBtn").Active = Need("haveReceiveBtn").Active = false;
        // For goods surplusNum counts purchases: a limit of 5 with 2 bought leaves 3, shown as
        // 3/5.
        int left = _award.limitNum - _award.surplusNum;
        Need("haveAwardBtn").Active = left < 1;
        Need("buyItemBtn").Active = left >= 1;
        BindText("buyItemText", $"{_award.Cost:N0}");
        Need<Text>("OldPrice").Content = LabelTool.Strikethrough($"{_award.price:N0}");
        // Turns the price factor into the percentage taken off: 0.8 gives 100 - 80 = 20.
        BindTextFormat(Need<Text>("discount"), "VipRight_Discount", 100 - MathF.Round(_award.discount * 100));
        Need("awardNum").Active = true;
        BindTextFormat(Need<Text>("awardNum"), "Welfare_BuyItem", $"{left}/{_award.limitNum}");
    }

    private void ShowState()
    {
        var welfare = ObjectManager.mRole?.Get<Welfare>();
        // LeftOf already subtracts a claim that the server hasn't answered with new awards.
        int left = welfare?.LeftOf(_info, _award) ?? 0, state = welfare?.dynamicActivityRecordData.GetAwardState(_info.ID, _award.ID) ?? 0;
        // With a total of 10 and none left, state 3 counts as gone, but state 2 still shows the
        // award as taken. A total of 0 is unlimited and never gone.
        bool isGone = _award.totalNum > 0 && left < 1 && state != 2, isShown = _info.awardGrant == 0 && !isGone;
        Need("haveAwardBtn").Active = _info.awardGrant == 0 && isGone;
        Need("notComnpleteBtn").Active = isShown && state == 1;
        Need("haveReceiveBtn").Active = isShown && state == 2;
        Need("receiveBtn").Active = isShown && state == 3;
        Need("awardNum").Active = _award.totalNum > 0;
        BindTextFormat(Need<Text>("awardNum"), "Welfare_AwardNum", $"{left}/{_award.totalNum}");
    }

    /// <summary>
    /// The prompt gets the number still allowed as its upper limit, and the purchase is sent only
    /// through the callback with the chosen count.
    /// </summary>
    private void Ask() => PurchasePromptPanel.Ask(
        TextManager.GetUIString(_award.name) ?? "", _award.Cost, 1, _award.limitNum - _award.surplusNum,
        PurchasePromptPanel.PurchaseT.Normal,
        count => Welfare.OnLogiBuyWelfareAward(_info.ID, _award.ID, count));
}
