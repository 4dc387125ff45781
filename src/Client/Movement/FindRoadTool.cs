namespace Orrin.Client.Movement;

/// <summary>Leads the role to a place by itself.</summary>
public static partial class FindRoadTool
{
    public static bool isAutoMoving => Unbuilt.Here(false);

    /// <summary>The server must hear where the role is on its way.</summary>
    public static bool isSynServerPos => Unbuilt.Here(false);

    /// <summary>The player does something else.</summary>
    public static void BreakAutoMove() => Unbuilt.Here();

    /// <summary>Goes on after the role was carried somewhere.</summary>
    public static void FindRoadAfterTeleport() => Unbuilt.Here();

    /// <summary>Forgets the way.</summary>
    public static void Clear() => Unbuilt.Here();
}
