/*
 * Keeps the packs that the server offers for real money and draws them as a page of
 * WonderfulActivityPanel. DailyGifts replaces its list with each products message and raises
 * Changed; DailyGiftPage listens and redraws its copies of the pack node. The page asks for the
 * list when it gets its role, and the notice of a received product asks again, so the counts come
 * from the server and not from the click on a button.
 */
using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The packs that real money buys once or so a day.</summary>
public sealed class DailyGifts : RoleFeature
{
    /// <param name="Price">As the store counts it.</param>
    /// <param name="Bought">So often today.</param>
    /// <param name="Limit">0 for any number.</param>
    public sealed record Gift(PayShopClientTpl Row, float Price, int Bought, int Limit, string Items)
    {
        /// <summary>
        /// With a limit of 2, a pack is left at 0 and 1 bought and sold out at 2.
        /// </summary>
        public bool IsLeft => Limit == 0 || Bought < Limit;
    }

    public Listeners<DailyGifts> Changed { get; } = new();

    public List<Gift> All { get; private set; } = [];

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_PAY_PRODUCTS_RSP, OnProducts);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_PAY_PRODUCT_RECIVE_NOT, static _ => Payments.OnLogicGetShopList());
    }

    private void OnProducts(MessageValues read)
    {
        var products = read.List(() =>
        {
            // The reads must follow the order of the message, as each one takes the next value.
            // The Skip calls step over values that aren't used here; without them the later fields
            // and products would be read from the wrong places.
            var (id, price, limit) = (read.Text(), read.Float(), read.Int());
            var (bought, items) = (read.Skip().Int(), read.Text());
            read.Skip().Skip();
            return (Row: TemplateManager.GetTemplateData<PayShopClientData>()?.Find(id), price, bought, limit, items);
        });
        // A product without a template row is dropped here, because a null row doesn't match 1.
        // The filter comes after the whole message is read, so a dropped product doesn't upset the
        // reading of the next.
        All = [.. from product in products where product.Row?.IsItem == 1 select new Gift(product.Row, product.price, product.bought, product.limit, product.items)];
        Changed.Raise(this);
    }
}

/// <summary>Offers them.</summary>
[Page(typeof(WonderfulActivityPanel), DynamicActType.DailyGift, "WelfarePanel_DailyGift", Order = 3)]
public sealed class DailyGiftPage : Page
{
    private NodeCopies _gifts = null!;

    protected internal override bool IsThere(CRoleObject role) => role.Get<DailyGifts>().All.Count > 0;

    protected override void OnInit() => _gifts = new(Need("PayGoldItem"), Need("PayGoldItem").Parent!);

    protected override void OnRole(CRoleObject role)
    {
        // What is already known is drawn at once. The answer to the request below arrives later
        // through Changed.
        role.Get<DailyGifts>().Changed.Add(this, RefreshDailyGift);
        RefreshDailyGift(role.Get<DailyGifts>());
        Payments.OnLogicGetShopList();
    }

    protected override void OnClose()
    {
        foreach (var gift in _gifts.All)
            AwardCells.TakeBack(gift.Find("Items")!);
    }

    private void RefreshDailyGift(DailyGifts gifts) => _gifts.Show(gifts.All, (node, gift) =>
    {
        node.Find("Title")!.GetComponent<Text>()!.Content = TextManager.GetNameString(gift.Row.Name) ?? "";
        node.Find("Desc")!.GetComponent<Text>()!.Content = TextManager.GetNameString(gift.Row.Desc) ?? "";
        AwardCells.Show(node.Find("Items")!, AwardManager.ConvertToList(gift.Items));
        var buy = node.Find("RechargeBtn")!.GetComponent<Button>()!;
        buy.Usable = gift.IsLeft;
        node.Find("RechargeBtn/PayMoneyTxt")!.GetComponent<Text>()!.Content = gift.IsLeft
            ? UtilTools.FormatWith(TextManager.GetUIString("RechargePanel_Yuan"), gift.Price.ToString("0.00", CultureInfo.InvariantCulture))
            : TextManager.GetUIString("PayShoppingPanel_HasBuy");
        BindButton(buy, () => Payments.OnLogicShopOrder(gift.Row.ID), coolTime: 2);
    });
}
