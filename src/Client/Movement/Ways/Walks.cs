using System.Globalization;
using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>Ways to where something is going on.</summary>
public static class Walks
{
    /// <summary>Walks to a place by its name, and fights there. For an unknown one the role only lays down its arms.</summary>
    public static void PathFinding(string id)
    {
        HangUpManager.CloseHangup();
        if (TemplateManager.GetTemplateData<TargetPositionData>()?.Find(id) is { } place)
            Walk(Expression.Express(place.SceneID).ToString("F0", CultureInfo.InvariantCulture), place.position, fights: true);
    }

    /// <summary>Walks to a point of this scene.</summary>
    /// <param name="fights">It fights there by itself.</param>
    public static void PathFinding(Vector3 place, bool fights) => Walk(GameSceneManager.sceneID.ToString(CultureInfo.InvariantCulture), place, fights);

    private static void Walk(string scene, Vector3 place, bool fights) =>
        FindRoadTool.FindPath(scene, place, 1, fights ? static () => HangUpManager.SetHangUp() : null, null, 0, bTransfer: true);
}
