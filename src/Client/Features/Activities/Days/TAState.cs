namespace Orrin.Client.Features.Activities;

/// <summary>The state of a scheduled activity.</summary>
public enum TAState
{
    NotOpen = 0,
    PreOpen = 1,
    Open = 2,
    Close = 3,
}
