using Orrin.Client.Features.Money;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using PayShopItem = Orrin.Client.Messages.MessageDefine.PayShopItem;

namespace Orrin.Client.Features.Shop;

/// <summary>Cards that give gold every day. The player can buy them, and take the gold of the day.</summary>
[Page(typeof(PayShoppingPanel), ShopPanelTab.Months, "PayShopping_Cards", TabName = "MonthCardTab", NodePath = "MonthMiddle",
    RedDot = RedPointTiperManager.RedPointTippperKind.CardRedPointTipper)]
public sealed class CardsPage : Page
{
    private const int MonthlyCard = 1;
    private const int PermanentCard = 2;

    private NodeCopies _cards = null!;

    protected internal override bool IsAvailable(CRoleObject role) => role.Get<Purse>().OpenCharge;

    protected override void OnInit() => _cards = new(Need("CardItem"), Need("Content"));

    protected override void OnRole(CRoleObject role)
    {
        role.Get<PayProducts>().Changed.Add(this, Show);
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.CardPickedFlag,
            ObjPropDefine.MonthCardEndDate, ObjPropDefine.ForeverCardState])
            role.Changes(property).Add(this, changed => Show(((CRoleObject)changed).Get<PayProducts>()));
        Show(role.Get<PayProducts>());
    }

    private static EmCardType KindOf(CardTpl card) => card.CardType switch
    {
        MonthlyCard => EmCardType.EM_CARD_MONTH,
        PermanentCard => EmCardType.EM_CARD_FORERVER,
        _ => EmCardType.EM_CARD_NONE
    };

    private void Show(PayProducts products)
    {
        var table = TemplateManager.GetTemplateData<CardClientData>();
        _cards.Show([.. products.payShopCardList.Where(card => table?.Find(card.productId) is not null)],
            (node, product) => RefreshCardInfo(node, product, table!.Find(product.productId)!));
    }

    private void RefreshCardInfo(Node node, PayShopItem product, CardTpl card)
    {
        CRoleObject role = ObjectManager.mRole!;
        CardState state = role.Get<Payments>().GetCardState(KindOf(card));
        TextOf("Title/Text").Content = TextManager.GetUIString(card.Name);
        TextOf("CardDesc").Content = TextManager.GetUIString(card.CardDesc);
        TextOf("GetDesc").Content = TextManager.GetUIString(card.GetDesc);
        node.Find("CardImage")!.GetComponent<UISprite>()!.spriteName = card.CardSprite;
        node.Find("Recommend")!.Active = card.IsRecommend == 1;
        node.Find("monthBtn/RedPoint")!.Active = state == CardState.NoGet;
        TextOf("monthBtn/Text").Content = state switch
        {
            CardState.NoBuy => UtilTools.FormatWith(TextManager.GetUIString("PayShoppingPanel_CardBuy"), PayGoldItem.PriceText(product)),
            CardState.NoGet => TextManager.GetUIString("PayShoppingPanel_NoGet"),
            _ => TextManager.GetUIString("PayShoppingPanel_HasGet"),
        };

        var button = node.Find("monthBtn")!.GetComponent<Button>()!;
        button.Usable = state != CardState.Get;
        if (state == CardState.NoBuy)
            BindButton(button, () => Payments.OnLogicShopOrder(product.productId), coolTime: PayGoldItem.OrderCooldownSeconds);
        else
            BindButton(button, () => Payments.OnPickWelfare(KindOf(card)), coolTime: 1);

        node.Find("Limit")!.Active = state != CardState.NoBuy && card is { HasLimitTime: 1, CardType: MonthlyCard };
        if (node.Find("Limit")!.Active)
            CountDown.Until(TextOf("Limit/Text"), role.LongOf(ObjPropDefine.MonthCardEndDate),
                static remaining => UtilTools.HandleTime(remaining, hasSec: true), () => Show(role.Get<PayProducts>()));

        Text TextOf(string path) => node.Find(path)!.GetComponent<Text>()!;
    }
}
