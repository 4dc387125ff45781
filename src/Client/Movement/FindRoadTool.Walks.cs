using System.Numerics;

namespace Orrin.Client.Movement;

public static partial class FindRoadTool
{
    /// <summary>Walks to a place in any scene.</summary>
    /// <param name="distance">How near is near enough.</param>
    /// <param name="bTransfer">The role may be carried part of the way.</param>
    public static void FindPath(
        string sceneId, Vector3 pos, float distance, Action? pathEndCallback, Action<bool>? pathFindOKCallback, float offset, bool bTransfer) =>
        Unbuilt.Here();

    /// <summary>Goes on after a change of scene.</summary>
    public static void TryCrossFindRoad() => Unbuilt.Here();

    /// <summary>The role has become faster or slower.</summary>
    public static void UpdateRoleSpeed() => Unbuilt.Here();
}
