namespace Orrin.Client.Features.Shop;

/// <summary>The state of a card that gives an award each day.</summary>
public enum CardState
{
    NoBuy = 0,

    /// <summary>Today's award can be taken.</summary>
    NoGet = 1,
    Get = 2,
}
