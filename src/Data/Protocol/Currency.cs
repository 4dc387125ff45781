namespace Orrin.Data.Protocol;

/// <summary>The currencies. Some tables number them differently.</summary>
public enum Currency
{
    Copper = 0,
    Gold = 1,
    Smelt = 2,
    Merit = 3,
    BattleSoul = 4,
    Honour = 5,
    Chivalry = 6,
    TradeSilver = 7,
    Camp = 8,
    Wish = 9,
    Guild = 10,
    BindGold = 11,
}
