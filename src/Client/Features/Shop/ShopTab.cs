namespace Orrin.Client.Features.Shop;

/// <summary>The tabs of the shops for currencies that are earned in the game.</summary>
public enum ShopTab
{
    SmeltShop = 0,
    AthleticsShop = 1,
    CreditShop = 2,
    SilverShop = 3,
    ChivalryShop = 4,
}
