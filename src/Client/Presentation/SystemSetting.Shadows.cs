namespace Orrin.Client.Presentation;

public static partial class SystemSetting
{
    /// <summary>Whether the player's role casts a real shadow, and whether others do.</summary>
    public static bool realtimeShadowForMain => Unbuilt.Here(true);

    public static bool realtimeShadowForNPC => Unbuilt.Here(true);
}
