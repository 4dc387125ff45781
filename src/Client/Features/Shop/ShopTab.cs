namespace Orrin.Client.Features.Shop;

/// <summary>The shops in which one pays with what the game gives, a tab each.</summary>
public enum ShopTab
{
    SmeltShop = 0,
    AthleticsShop = 1,
    CreditShop = 2,
    SilverShop = 3,
    ChivalryShop = 4,
}
