using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>
/// Leads the role to somebody who goes his own ways, and keeps it beside him. Whatever ends a walk ends this, too: the player's hand, a
/// fight, a talk, a death, another wish. Somebody in another scene is reached like a place there.
/// </summary>
public static class Pursuit
{
    private const string Looks = nameof(Pursuit);
    private const float BetweenLooks = 0.3f;

    /// <summary>So near the role stays where it is, until he has gone on: any weapon reaches that far.</summary>
    private const float Beside = 2;

    private const float StopShort = 1.5f;

    private static int s_scene;

    public static bool IsOn => TimerManager.IsHaveTimer(Looks);

    /// <summary>Sets out after somebody.</summary>
    /// <param name="find">Asked again and again where he is. Null while that isn't known.</param>
    public static void Begin(Func<(int Scene, Vector3 Place)?> find)
    {
        HangUpManager.CloseHangup();
        FindRoadTool.BreakAutoMove();
        s_scene = GameSceneManager.sceneID;
        GoOn(find);
        Look(find);
    }

    public static void End() => TimerManager.Destroy(Looks);

    private static void GoOn(Func<(int Scene, Vector3 Place)?> find) => TimerManager.AddTimerRepeat(Looks, BetweenLooks, _ => Look(find));

    private static void Look(Func<(int Scene, Vector3 Place)?> find)
    {
        if (ObjectManager.mRole is not { mRoleReady: true } role || !FindRoadTool.CanSetOut)
            return;
        if (s_scene != GameSceneManager.sceneID && !FindRoadTool.isAutoMoving)
        {
            // Something else has taken the role there.
            End();
            return;
        }
        s_scene = GameSceneManager.sceneID;
        if (find() is not var (scene, place))
            return;
        bool isThere = scene == s_scene ? GameScene.FlatDistance(role.Position, place) < Beside : FindRoadTool.IsOnTheWayTo(scene);
        if (isThere)
            return;
        FindRoadTool.StartFindPath(FindRoadTool.FindType.Normal, $"{scene}", place, bTransfer: true, StopShort, StopShort, null, null);

        // To be carried off ends whatever the role was doing.
        if (FindRoadTool.isAutoMoving)
            GoOn(find);
    }
}
