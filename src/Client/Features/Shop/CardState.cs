namespace Orrin.Client.Features.Shop;

/// <summary>What the player has of a card that brings a reward each day.</summary>
public enum CardState
{
    NoBuy = 0,

    /// <summary>Today's reward waits.</summary>
    NoGet = 1,
    Get = 2,
}
