/*
 * Opens each shop page and purchase panel on its own, fed with sample server data. A stage's Open
 * first calls SampleShops.Enter, which prepares a role, registers answers to shop requests and
 * sends the product list. Stages whose panel needs more then send their own messages, and the
 * panel is created last, so the data has gone out before it draws. The mall, market and shop lists
 * are sent only when the client asks for them. Messages are flat lists of values, so their order
 * and the counts in front of repeated groups must stay in step.
 */
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Shop;

/// <summary>A page of the <see cref="PayShoppingPanel"/>, for a player who has already bought gold.</summary>
public abstract class TreasuryStage(ShopPanelTab tab) : PanelStage
{
    /// <summary>
    /// The subclasses differ only in the tab they pass to the base constructor, so a change here
    /// reaches all the pages of this panel.
    /// </summary>
    protected override void Open()
    {
        SampleShops.Enter();
        PayShoppingPanel.Show(tab);
    }
}

/// <summary>The mall, with clothes, rarities and parcels for a limited time.</summary>
public sealed class MallPageStage() : TreasuryStage(ShopPanelTab.Shop);

/// <summary>The trading shop, with changed prices.</summary>
public sealed class CommercePageStage() : TreasuryStage(ShopPanelTab.Commerce);

public sealed class VipPageStage() : TreasuryStage(ShopPanelTab.VIP);

public sealed class ChargePageStage() : TreasuryStage(ShopPanelTab.Charge);

/// <summary>The cards, of which the player owns one.</summary>
public sealed class CardsPageStage() : TreasuryStage(ShopPanelTab.Months);

/// <summary>The shops for currencies that are earned in the game.</summary>
public sealed class ShopPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleShops.Enter();
        UIManager.CreatePanel<ShopPanel>();
    }
}

public sealed class GoldMallPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleShops.Enter();
        UIManager.CreatePanel<GoldMallPanel>();
    }
}

public sealed class PayPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleShops.Enter();
        UIManager.CreatePanel<PayPanel>();
    }
}

/// <summary>For a store with several ways to pay.</summary>
public sealed class PayTypePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleShops.Enter();
        // The product id matches the first pack that SendProducts sends during Enter, so change
        // the two together.
        UIManager.CreatePanel<PayTypePanel>(static panel => panel.Offer("orrin.gold.60"));
    }
}

public sealed class VIPRightPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleShops.Enter();
        UIManager.CreatePanel<VIPRightPanel>();
    }
}

public sealed class DeathGiftPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleShops.Enter();
        // The time is computed from the current clock, so it lies 1500 ahead on every run. The 2
        // after it counts the pairs of item id and number that follow; adding a pair means raising
        // it.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_SYSTEM, EmMsgDeadSC.EM_MSG_SC_BUY_LIMIT_GIFT_SYNC, "Gift_Item03:1", 30, 100,
            UtilTools.GetUTCTime() + 1500, 2, "Item1010002", 10, "Item1010003", 5);
        UIManager.CreatePanel<DeathGiftPanel>();
    }
}

public sealed class FirstPayPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleShops.Enter();
        UIManager.CreatePanel<FirstPayPanel>();
    }
}

public sealed class ChargePayBackPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleShops.Enter();
        // Sent before the panel exists, so the panel has to find the values where the client
        // stored them on arrival.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GMCC, GmccS2CMsg.GMCC_S2C_PAYED_REBATE_NOTIFY, 30, 2);
        UIManager.CreatePanel<ChargePayBackPanel>();
    }
}

/// <summary>Two sums have been reached, and one gift was taken.</summary>
public sealed class CumulativeChargePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleShops.Enter();
        // This id ties the record rows and both messages together; all three must carry the same
        // one.
        int activity = (int)DynamicActType.DYNAMIC_ACT_TYPE_PAY_TOTAL;
        (int Sum, int State, string Items)[] awards = [(6, 2, "Item2010001:20,CapitalCopper:5000"),
            (30, 3, "CapitalBindGold:60,Item1010003:10"), (98, 1, "Item2020004:10"), (198, 1, "Item8860001:1")];
        // Rows are numbered from 1, and the detail message below uses the same numbers. The states
        // 2, 3, 1, 1 thus belong to the sums 6, 30, 98 and 198.
        foreach (var (index, award) in awards.Index())
            SampleServer.AddRow(DataViewRecordNameDefine.DynamicActivityRecordName, activity, index + 1, award.State, 0L);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, ServerToCustom.SC_DYNAMIC_ACT_LIST, 1, activity,
            new WideStr("Event_Sums"), 0, 0, 4);
        // Each award adds seven values after the count. The second one becomes 2, "30", 30, 0, its
        // items, 0, 0. SelectMany joins these groups into one flat list, so a value added to one
        // group shifts everything behind it.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY,
            [ServerToCustom.SC_DYNAMIC_ACT_SUB_INFO, activity, awards.Length, .. awards.SelectMany(static (award, index) =>
                (object[])[index + 1, new WideStr($"{award.Sum}"), award.Sum, 0, award.Items, 0, 0])]);
        UIManager.CreatePanel<CumulativeChargePanel>();
    }
}

/// <summary>The first of four gifts has been bought.</summary>
public sealed class TimeLimitGiftPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleShops.Enter();
        // Which gifts can be bought doesn't come from this message but from the role's flags,
        // which Enter has set already.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_LIMIT_GIFT, 2, 1, 3000);
        UIManager.CreatePanel<TimeLimitGiftPanel>();
    }
}

/// <summary>A role for which all shops answer.</summary>
internal static class SampleShops
{
    /// <summary>
    /// Must run before a panel is created. It returns the prepared role for callers that want to
    /// change it further; the stages here ignore it.
    /// </summary>
    public static CRoleObject Enter()
    {
        CRoleObject role = SampleBag.Enter();
        // In the flags 0b1110001, bit 3 is clear and bits 4 to 6 are set. TimeLimitGiftPanel
        // counts its gifts from bit 3, so the first is bought and the next three are for sale. The
        // value 2L has only bit 1 set, the bit that stands for level 1 in the masks VIPRightPanel
        // reads.
        foreach (var (property, value) in (ReadOnlySpan<(string, object)>)
            [
                (ObjPropDefine.PropVipLevel, 2), (ObjPropDefine.PropVipExp, 46), (ObjPropDefine.PropTotalPay, 46f),
                (ObjPropDefine.PropPickedVipItem, 2L),
                (ObjPropDefine.PropPlayerGlobalFlag, 0b1110001L), (ObjPropDefine.MonthCardEndDate, UtilTools.GetUTCTime() + 1_900_000),
                (ObjPropDefine.CardPickedFlag, 0),
            ])
            SampleServer.Set(role, property, value);
        // Announces every property of the role again, after all of them have been set, so code
        // that listens for changes also sees the values above.
        foreach (var (property, value) in role.mDataObject!.GetGameProps())
            role.OnPropValueChanged(role.mDataObject, property, value);
        // These register replies and send nothing yet. The last one reads the shop's number from
        // the request and passes it on, so the reply names the shop that was asked for.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_REQUEST_PLUS_ITEM, static _ => SendMall());
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_LIST, static _ => SendMarket());
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, CLIENT_SUB_MSG.CS_SUB_SHOP_RETRIEVE,
            static request => SendShop(request.Int()));
        // Unlike the lists above, the products are sent at once, without a request.
        SendProducts();
        return role;
    }

    /// <summary>
    /// Sends four numbered categories, 0 to 3, and then the goods, each of which names its category
    /// by that number. The goods cover the special cases: a daily limit, a discount, a partly sold
    /// stock (3 of 5), a sold-out one (1 of 1), an offer that ends soon and one that starts later.
    /// </summary>
    private static void SendMall()
    {
        // Read once, so all start and end times in the message are measured from the same moment.
        long now = UtilTools.GetSconds();
        object[][] goods =
        [
            Good("Item2020002", 6, 0), Good("Item2040002", 40, 0, daily: 5), Good("Item8860001", 120, 0, daily: 3),
            Good("Item2020004", 8, 0, discount: 80), Good("Item9190002", 240, 1), Good("Item8860002", 300, 2, stock: 5, sold: 3, isNew: 1),
            Good("Item8030001", 200, 2, stock: 1, sold: 1), Good("Gift_Item01", 60, 3, until: now + 7000),
            Good("Gift_Item02", 90, 3, from: now + 9000),
        ];
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP,
        [
            ActivityMessage.SC_SHOP_UPDATE_PLUS_ITEM, 1L, 4, 0, new WideStr("Mall_Materials"), 1, new WideStr("Mall_Clothes"), 2,
            new WideStr("Mall_Rarities"), 3, new WideStr("Mall_Parcels"),
            goods.Length, .. goods.SelectMany(static good => good),
        ]);

        // Lays out one good as 17 values in the order of the message. The optional arguments are
        // the cases worth varying. An end time of 0 is replaced by now + 9,000,000, so a good
        // without its own end stays on sale.
        object[] Good(string id, int price, int category, int stock = 0, int sold = 0, int daily = 0, int discount = 100,
            int isNew = 0, long from = 0, long until = 0) =>
            [id, new WideStr(""), new WideStr(""), "", 0, price, stock, sold, daily, 1, 0, discount, category, from,
                until == 0 ? now + 9_000_000 : until, isNew, 0];
    }

    private static void SendMarket()
    {
        // Takes real ids from the game's table, at most 19. A shorter table is fine, because the
        // message sends the actual length.
        string[] goods = [.. TemplateManager.GetTemplateData<CommerceItemData>()!.GetAll().Take(19).Select(static good => good.ID)];
        // The change of price runs through seven steps, from -0.2 at index 0 to 0.4 at index 6,
        // and starts again at index 7. So the list holds falling, unchanged and rising prices.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP,
            [ActivityMessage.SC_SHOP_COMMERCE_LIST_DATA, UtilTools.GetUTCTime() + 9000, goods.Length,
                .. goods.SelectMany(static (good, index) => (object[])[good, (index % 7 - 2) / 10f])]);
    }

    /// <summary>
    /// Every shop gets the same five goods; only the number in the header differs. Each good is
    /// sent as nine values, beginning with its position in the list.
    /// </summary>
    private static void SendShop(int shop)
    {
        (string Id, int Quality, int Count, int Price)[] goods = [("Item1010001", 0, 10, 1200), ("Item2010001", 0, 10, 2400),
            ("Jewel20101", 0, 0, 12_000), ("Equip0220001", 2, 1, 29_000), ("Item8040001", 0, 5, 2000)];
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO,
            [SERVER_SUB_MSG.SC_SUB_SHOP_RETRIEVE, shop, 0, 1, 0, goods.Length,
                .. goods.SelectMany(static (good, index) =>
                    (object[])[index, good.Id, good.Quality, good.Count, good.Price, 0, 0f, 0, 0])]);
    }

    private static void SendProducts()
    {
        (string Id, float Price, int Gold, int Bought)[] packs =
        [
            ("orrin.gold.60", 6, 60, 1), ("orrin.gold.300", 30, 300, 0), ("orrin.gold.980", 98, 980, 0), ("orrin.gold.1980", 198, 1980, 0),
            ("orrin.gold.3280", 328, 3280, 1), ("orrin.gold.6480", 648, 6480, 0),
            ("orrin.card.month", 30, 0, 1), ("orrin.card.forever", 98, 0, 0),
        ];
        // Each pack adds eight values. The bonus is a twentieth of the gold and is left out up to
        // 60: the pack of 300 gives 15, the pack of 60 an empty string. Cards have 0 gold, so
        // their last two strings are empty.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP,
            [ActivityMessage.SC_SHOP_PAY_PRODUCTS_RSP, packs.Length, .. packs.SelectMany(static pack => (object[])
                [pack.Id, pack.Price, 0, pack.Bought, pack.Bought, $"CapitalSilver:{pack.Gold}",
                    pack.Gold > 60 ? $"CapitalBindGold:{pack.Gold / 20}" : "", pack.Gold > 0 ? $"CapitalSilver:{pack.Gold}" : ""])]);
    }
}
