namespace Orrin.Client.Features.Shop;

/// <summary>The box in which the player buys.</summary>
public sealed class AuctionPurchaseStage : AuctionPanelStage
{
    protected override void Open()
    {
        base.Open();
        AuctionPanel.ShowItem(Character.UtilsProp.GetItemInfo("Jewel20202", 0)!);
    }
}
