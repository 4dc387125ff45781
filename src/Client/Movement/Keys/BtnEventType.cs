namespace Orrin.Client.Movement.Keys;

/// <summary>What happens to a button that can be held.</summary>
public enum BtnEventType
{
    /// <summary>It is held; comes every frame.</summary>
    Press = 0,
    Click = 1,
    Up = 2,
}
