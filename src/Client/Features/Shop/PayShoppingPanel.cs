namespace Orrin.Client.Features.Shop;

/// <summary>What can be had for gold, and gold itself. What it shows are pages of their own.</summary>
public sealed class PayShoppingPanel : FramePanel
{
    public static void Show(ShopPanelTab tab = ShopPanelTab.Shop) => Open<PayShoppingPanel>((int)tab);
}
