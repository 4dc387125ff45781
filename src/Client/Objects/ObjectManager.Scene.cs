namespace Orrin.Client.Objects;

public static partial class ObjectManager
{
    /// <summary>The player's role stands in a scene.</summary>
    public static bool bSceneExist { get; set; }

    /// <summary>Removes every other player.</summary>
    public static void RemovePlayerAll() => Unbuilt.Here();

    /// <summary>Whether models are kept for that many players.</summary>
    public static bool CheckScreenCount(int index) => Unbuilt.Here(true);

    /// <summary>Whether real shadows fall from the player's role, and from creatures.</summary>
    public static bool openRealtimeShadowForMain => Unbuilt.Here(true);

    public static bool openRealtimeShadowForNPC => Unbuilt.Here(true);
}
