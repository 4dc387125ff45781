using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>Follows a moving character, also into another scene. The player ends this by steering or attacking.</summary>
public static class Pursuit
{
    private const string TimerKey = nameof(Pursuit);
    private const float UpdateSeconds = 0.3f;

    /// <summary>While the target is nearer than this, no new walk to it starts.</summary>
    private const float NearDistance = 2;

    private const float StopDistance = 1.5f;

    private static int s_scene;

    public static bool IsOn => TimerManager.IsHaveTimer(TimerKey);

    /// <summary>Starts to follow a character.</summary>
    /// <param name="find">Returns the character's current position; null while it isn't known.</param>
    public static void Begin(Func<(int Scene, Vector3 Position)?> find)
    {
        HangUpManager.CloseHangup();
        ObjectManager.mRole?.BreakFollowConvoy();
        FindRoadTool.BreakAutoMove();
        s_scene = GameSceneManager.sceneID;
        StartTimer(find);
        Update(find);
    }

    public static void End() => TimerManager.Destroy(TimerKey);

    private static void StartTimer(Func<(int Scene, Vector3 Position)?> find) =>
        TimerManager.AddTimerRepeat(TimerKey, UpdateSeconds, _ => Update(find));

    private static void Update(Func<(int Scene, Vector3 Position)?> find)
    {
        if (ObjectManager.mRole is not { mRoleReady: true } role || !FindRoadTool.CanStartWalk)
            return;
        if (s_scene != GameSceneManager.sceneID && !FindRoadTool.isAutoMoving)
        {
            // Something else has taken the role to this scene.
            End();
            return;
        }
        s_scene = GameSceneManager.sceneID;
        if (find() is not var (scene, position))
            return;
        bool isThere = scene == s_scene ? GameScene.FlatDistance(role.Position, position) < NearDistance : FindRoadTool.IsOnTheWayTo(scene);
        if (isThere)
            return;
        FindRoadTool.StartFindPath(FindRoadTool.FindType.Normal, $"{scene}", position, bTransfer: true, StopDistance, StopDistance,
            null, null);

        // The progress bar of a transfer ends the pursuit, so start it again.
        if (FindRoadTool.isAutoMoving)
            StartTimer(find);
    }
}
