namespace Orrin.Client.Features.Shop;

/// <summary>Where players sell to each other. What it shows are pages of their own.</summary>
public sealed class AuctionPanel : FramePanel
{
    public enum AuctionTab
    {
        Buy = 0,
        Sell = 1,
    }

    public static void Show(AuctionTab tab = AuctionTab.Buy) => Open<AuctionPanel>((int)tab);
}
