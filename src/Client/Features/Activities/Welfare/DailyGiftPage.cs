/*
 * Lists the daily packs from PayProducts, one node copy for each pack, and sends an order when a
 * buy button is pressed. OnRole subscribes, draws what is already known and then requests the shop
 * list, so a later change redraws the page through RefreshDailyGift.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>Gift packs that the player can buy with real money, usually once a day.</summary>
[Page(typeof(WonderfulActivityPanel), DynamicActType.DailyGift, "WelfarePanel_DailyGift", Order = 3)]
public sealed class DailyGiftPage : Page
{
    private NodeCopies _gifts = null!;

    /// <summary>
    /// Without daily packs there is nothing to list, so the page is not available.
    /// </summary>
    protected internal override bool IsAvailable(CRoleObject role) => role.Get<PayProducts>().payDailyInfo.Count > 0;

    protected override void OnInit() => _gifts = new(Need("PayGoldItem"));

    protected override void OnRole(CRoleObject role)
    {
        role.Get<PayProducts>().Changed.Add(this, RefreshDailyGift);
        RefreshDailyGift(role.Get<PayProducts>());
        Payments.OnLogicGetShopList();
    }

    protected override void OnClose()
    {
        // The award cells sit below each copied node and have to be recycled there one by one.
        foreach (var gift in _gifts.All)
            AwardCells.Recycle(gift.Find("Items")!);
    }

    private void RefreshDailyGift(PayProducts products) => _gifts.Show(products.payDailyInfo, (node, gift) =>
    {
        var row = TemplateManager.GetTemplateData<PayShopClientData>()?.Find(gift.productId);
        // A total of 0 means no limit. With a total of 1 and 1 bought, the button is disabled and
        // shows the bought text instead of the price.
        bool isLeft = gift.totalBuyNum == 0 || gift.curBuyNum < gift.totalBuyNum;
        node.Find("Title")!.GetComponent<Text>()!.Content = TextManager.GetNameString(row?.Name) ?? "";
        node.Find("Desc")!.GetComponent<Text>()!.Content = TextManager.GetNameString(row?.Desc) ?? "";
        AwardCells.Show(node.Find("Items")!, gift.subItems);
        var buy = node.Find("RechargeBtn")!.GetComponent<Button>()!;
        buy.Usable = isLeft;
        node.Find("RechargeBtn/PayMoneyTxt")!.GetComponent<Text>()!.Content = isLeft
            ? UtilTools.FormatWith(TextManager.GetUIString("RechargePanel_Yuan"), PayGoldItem.PriceText(gift))
            : TextManager.GetUIString("PayShoppingPanel_HasBuy");
        BindButton(buy, () => Payments.OnLogicShopOrder(gift.productId), coolTime: 2);
    });
}
