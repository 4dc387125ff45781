using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>The quick shop, for a player who lacks stones.</summary>
public sealed class FastShopPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP,
            MessageDefine.ActivityMessage.SC_SHOP_COMMERCE_LIST_DATA, 0L, 1, "Item2010001", 0f);
        UIManager.CreatePanel<FastShopPanel>(shop => shop.Offer("Item2010001", 700, null));
    }
}

/// <summary>The exchange of currencies, for a player who lacks copper.</summary>
public sealed class ExchangePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<ExchangePanel>(window => window.Exchange(CapitalType.CAPITAL_COPPER, 12_345, null));
    }
}
