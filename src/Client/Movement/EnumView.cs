namespace Orrin.Client.Movement;

/// <summary>How the player controls the camera.</summary>
public enum EnumView
{
    None = 0,

    /// <summary>Turns, tilts and zooms.</summary>
    Free = 1,

    /// <summary>Only turns.</summary>
    Fixed = 2,
}
