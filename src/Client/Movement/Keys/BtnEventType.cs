namespace Orrin.Client.Movement.Keys;

/// <summary>The events of a button that can be held.</summary>
public enum BtnEventType
{
    /// <summary>Raised again and again while the button is held.</summary>
    Press = 0,
    Click = 1,
    Up = 2,
}
