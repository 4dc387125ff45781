using System.Globalization;
using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>Ways to where something is going on.</summary>
public static class Walks
{
    /// <summary>Walks to a place by its name, and fights there. For an unknown one the role only lays down its arms.</summary>
    public static void PathFinding(string id, float near = 1)
    {
        HangUpManager.CloseHangup();
        if (TemplateManager.GetTemplateData<TargetPositionData>()?.Find(id) is { } place)
            Walk(Expression.Express(place.SceneID).ToString("F0", CultureInfo.InvariantCulture), place.position, fights: true, near);
    }

    /// <summary>Walks to a point of this scene.</summary>
    /// <param name="fights">It fights there by itself.</param>
    public static void PathFinding(Vector3 place, bool fights, float near = 1) =>
        Walk(GameSceneManager.sceneID.ToString(CultureInfo.InvariantCulture), place, fights, near);

    /// <summary>Walks to a point of any scene.</summary>
    /// <param name="near">How much earlier it stops, as before walls.</param>
    public static void Walk(string scene, Vector3 place, bool fights, float near = 1) =>
        FindRoadTool.FindPath(scene, place, near, fights ? static () => HangUpManager.SetHangUp() : null,
            null, offset: near, bTransfer: true);
}
