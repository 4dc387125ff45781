namespace Orrin.Client.Features.Shop;

/// <summary>The pages of <see cref="PayShoppingPanel"/>.</summary>
public enum ShopPanelTab
{
    Shop = 0,
    Commerce = 1,
    VIP = 2,
    Charge = 3,
    Months = 4,
    Snatch = 5,
}
