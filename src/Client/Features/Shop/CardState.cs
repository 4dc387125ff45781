namespace Orrin.Client.Features.Shop;

/// <summary>The state of a card that gives a reward each day.</summary>
public enum CardState
{
    NoBuy = 0,

    /// <summary>Today's reward can be taken.</summary>
    NoGet = 1,
    Get = 2,
}
