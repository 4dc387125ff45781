using System.Globalization;
using Orrin.Client.Features.Character;
using PayShopItem = Orrin.Client.Messages.MessageDefine.PayShopItem;

namespace Orrin.Client.Features;

/// <summary>A row with a product for real money: what it contains, and its price.</summary>
[Layout("PayShoppingPanel/PayGoldItem")]
public sealed class PayGoldItem : SubPanelLogic
{
    /// <summary>The button is disabled for this time after an order, so that players don't order twice by mistake.</summary>
    internal const int OrderCooldownSeconds = 20;

    /// <summary>The price without a currency, which only the store knows.</summary>
    internal static string PriceText(PayShopItem product) => product.itemPrice.ToString("0.00", CultureInfo.InvariantCulture);

    public void Show(PayShopItem product)
    {
        Open();
        Node.Active = TemplateManager.GetTemplateData<PayShopClientData>()?.Find(product.productId) is not null;
        Button buy = Need<Button>("RechargeBtn");
        buy.Clicked.Clear();
        if (TemplateManager.GetTemplateData<PayShopClientData>()?.Find(product.productId) is not { } row)
            return;

        bool isPack = row.IsItem == 1;
        Need<UISprite>("RawImage").spriteName = row.Icon.Length > 0 ? row.Icon : "yb01";
        string tag = isPack ? TextManager.GetNameString(row.Name) : Bonus(product);
        Need("TagBgMiddle").Active = tag.Length > 0;
        Need<Text>("AdditionalTxt").Content = tag;
        Need("YuanBao/Icon").Active = !isPack;
        Need<Text>("GoldNumTxt").Content = isPack
            ? FormatText("RechargePanel_Yuan", PriceText(product))
            : $"{product.subItems.FirstOrDefault()?.StackNumber ?? 0}";
        Need<Text>("PayMoneyTxt").Content = isPack
            ? TextManager.GetUIString("RechargePanel_GotoBuy")
            : FormatText("RechargePanel_RechargeNum", PriceText(product));
        buy.Usable = product.totalBuyNum == 0 || product.curBuyNum < product.totalBuyNum;
        BindButton(buy, () => Payments.OnLogicShopOrder(product.productId), coolTime: OrderCooldownSeconds);
    }

    /// <summary>The text for the bonus on the first purchase, or on every purchase.</summary>
    private static string Bonus(PayShopItem product)
        => product is { firstItems.Count: > 0, allNum: 0 } ? FormatText("RechargePanel_FirstYuanBao", ListOf(product.firstItems))
            : product.giveItems.Count > 0 ? FormatText("RechargePanel_GiveYuanBao", ListOf(product.giveItems)) : "";

    private static string ListOf(List<PackDataViewBaseItem> items) =>
        string.Join(", ", items.Select(static item => $"{item.StackNumber} {TextManager.GetNameString(item.itemInfo?.strID)}"));

    private static string FormatText(string key, string value) => UtilTools.FormatWith(TextManager.GetUIString(key), value);
}
