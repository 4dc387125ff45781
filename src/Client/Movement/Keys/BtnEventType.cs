namespace Orrin.Client.Movement.Keys;

/// <summary>The events of a button that can be held.</summary>
public enum BtnEventType
{
    /// <summary>Held; raised in every frame.</summary>
    Press = 0,
    Click = 1,
    Up = 2,
}
