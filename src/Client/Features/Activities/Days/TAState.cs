namespace Orrin.Client.Features.Activities;

/// <summary>How an activity of the day stands.</summary>
public enum TAState
{
    NotOpen = 0,
    PreOpen = 1,
    Open = 2,
    Close = 3,
}
