namespace Orrin.Client.Movement;

/// <summary>Leads the role to a place by itself.</summary>
public static partial class FindRoadTool
{
    public static bool isAutoMoving => Unbuilt.Here(false);

    /// <summary>Forgets the way.</summary>
    public static void Clear() => Unbuilt.Here();
}
