namespace Orrin.Client.Movement;

/// <summary>Leads the role to a place by itself.</summary>
public static partial class FindRoadTool
{
    public static bool isAutoMoving => Unbuilt.Here(false);
}
