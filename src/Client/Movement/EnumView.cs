namespace Orrin.Client.Movement;

/// <summary>How the camera of the world is led.</summary>
public enum EnumView
{
    None = 0,

    /// <summary>The player turns and tilts it.</summary>
    Free = 1,

    /// <summary>He only turns it.</summary>
    Fixed = 2,
}
