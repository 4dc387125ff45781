using System.Globalization;
using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>Shortcuts for automatic walks to named positions and points.</summary>
public static class Walks
{
    /// <summary>Walks to a named position and starts auto combat there. For an unknown name it only ends auto combat.</summary>
    public static void PathFinding(string id, float stopDistance = 1)
    {
        HangUpManager.CloseHangup();
        if (TemplateManager.GetTemplateData<TargetPositionData>()?.Find(id) is { } position)
            Walk(Expression.Express(position.SceneID).ToString("F0", CultureInfo.InvariantCulture), position.position, fights: true,
                stopDistance);
    }

    /// <summary>Walks to a point of the current scene.</summary>
    /// <param name="fights">Starts auto combat there.</param>
    public static void PathFinding(Vector3 position, bool fights, float stopDistance = 1) =>
        Walk(GameSceneManager.sceneID.ToString(CultureInfo.InvariantCulture), position, fights, stopDistance);

    /// <summary>Walks to a point of this or another scene.</summary>
    /// <param name="stopDistance">How far before the point the role stops, as in front of a building.</param>
    public static void Walk(string scene, Vector3 position, bool fights, float stopDistance = 1) =>
        FindRoadTool.FindPath(scene, position, stopDistance, fights ? static () => HangUpManager.SetHangUp() : null,
            null, offset: stopDistance, bTransfer: true);
}
