namespace Orrin.Engine.Input;

/// <summary>Inputs that have a direction.</summary>
public enum Axis
{
    /// <summary>A and D, or the arrow keys: −1 left, 1 right.</summary>
    Horizontal,

    /// <summary>S and W, or the arrow keys: −1 down, 1 up.</summary>
    Vertical,

    /// <summary>Movement to the right; a unit is 20 pixels.</summary>
    MouseX,

    /// <summary>Movement upwards; a unit is 20 pixels.</summary>
    MouseY,

    /// <summary>Turns of the wheel away from the player. A turn that scrolls a list doesn't count.</summary>
    MouseWheel,
}
