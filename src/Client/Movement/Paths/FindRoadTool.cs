using System.Numerics;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>
/// Automatic walks of the role, also to other scenes, with a callback on arrival. This class takes the requests and chooses the kind of
/// walk, and a <see cref="FindRoadBase"/> carries it out. The player ends a walk by steering or attacking.
/// </summary>
public static class FindRoadTool
{
    public enum FindType
    {
        Normal = 0,

        /// <summary>To another scene, ending right behind its door.</summary>
        Map = 1,
    }

    private const string FindRoadTimerKey = nameof(FindRoadTimerKey);
    private const string TryCrossFindRoadTimeKey = nameof(TryCrossFindRoadTimeKey);
    private const string AfterTeleportTimerKey = "FindRoadAfterTeleportDelay";

    /// <summary>The step length of the search for a free position, from a blocked one back towards the role.</summary>
    private const float SearchStep = 5;

    /// <summary>A role that runs from a fight may end this far from the scene's entrance.</summary>
    private const float EntranceDistance = 5;

    /// <summary>Scenes that consist of islands, which doors link.</summary>
    private static readonly string[] s_islands = ["7", "57"];

    private static readonly SameSceneFindRoad s_sameFind = new();
    private static readonly TeleportFindRoad s_teleportFind = new();
    private static readonly CrossSceneFindRoad s_crossFind = new();
    private static readonly MapFindRoad s_mapFind = new();
    private static FindRoadBase? s_findPath;

    /// <summary>Repeats the last request; null if that allows no transfer.</summary>
    private static Action? s_restart;

    /// <summary>Whether an automatic walk is on.</summary>
    public static bool isAutoMoving
    {
        get => s_findPath is { isAutoMoving: true };
        set => s_findPath?.isAutoMoving = value;
    }

    /// <summary>Whether the role arrives within a time if the way is straight.</summary>
    internal static bool IsArriving(double seconds) => s_findPath is { isAutoMoving: true } walk && Role is { } role
        && walk.findTargetSceneID == GameSceneManager.sceneID
        && GameScene.FlatDistance(role.Position, walk.findTargetPos) < role.mfMoveSpeed * seconds;

    internal static bool IsOnTheWayTo(int scene) => s_findPath is { isAutoMoving: true } walk && walk.findTargetSceneID == scene;

    /// <summary>Whether an automatic walk is on, and the role doesn't wait at a door. It may still wait for a transfer.</summary>
    public static bool isSynServerPos => s_findPath is { isAutoMoving: true, isMovePause: false };

    /// <summary>Whether nothing holds the role, and it neither leaps nor sprints.</summary>
    internal static bool CanStartWalk => CheckRoleMove() && CheckFindPath();

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Walks to a position in this or another scene, as soon as nothing holds the role.</summary>
    /// <param name="sceneId">The scene's number.</param>
    /// <param name="distance">How near the destination counts as arrived. This is only checked at the end of the walk and, with a
    /// <paramref name="pathEndCallback"/>, at its start. On the way, the role walks on up to <paramref name="offset"/>.</param>
    /// <param name="pathEndCallback">Called on arrival, and not if the role can't get there.</param>
    /// <param name="pathFindOKCallback">Called whenever a part of the path has been found.</param>
    /// <param name="offset">How far before the destination the role stops, as in front of a person.</param>
    /// <param name="bTransfer">Allows a transfer to the scene instead of a walk.</param>
    public static void FindPath(
        string sceneId, Vector3 pos, float distance, Action? pathEndCallback,
        Action<bool>? pathFindOKCallback, float offset, bool bTransfer)
    {
        if (Role is null or { Dead: true })
            return;
        if (Role.RidesAlong)
        {
            SystemText.ShowNoneSystemText(TextManager.GetUIString("OnEscortNotCollect"), isSystem: true);
            return;
        }
        HangUpManager.CloseHangup();
        Pursuit.End();
        Role.BreakFollowConvoy();
        if (CanStartWalk)
            StartFindPath(FindType.Normal, sceneId, pos, bTransfer, distance, offset, pathEndCallback, pathFindOKCallback);
        else
            StartDelayMove(FindType.Normal, sceneId, pos, distance, offset, pathEndCallback, pathFindOKCallback, bTransfer);
    }

    public static void StartFindPath(
        FindType type, string sceneId, Vector3 pos, bool bTransfer, float distance, float offset,
        Action? pathEndCallback, Action<bool>? pathFindOKCallback)
    {
        TimerManager.Destroy(FindRoadTimerKey);

        // A walk that is about to continue behind a door would break off the transfer.
        TimerManager.Destroy(TryCrossFindRoadTimeKey);
        var walk = Choose(type, sceneId);
        bool canTransfer = walk == s_crossFind && bTransfer, isFighting = Role is { fightState: 1 };
        s_restart = !canTransfer ? null
            : () => StartFindPath(type, sceneId, pos, bTransfer, distance, offset, pathEndCallback, pathFindOKCallback);
        if (canTransfer && isFighting && MessageHandler.NeedsTransfer(UtilTools.IntParse(sceneId)))
        {
            EscapeFight();
            return;
        }
        bool isTransferred = canTransfer && !isFighting
            && MessageHandler.Transfer(UtilTools.IntParse(sceneId), 0) == MessageHandler.TransferBegun;
        CheckPathClear(walk);
        walk.StartFindPath(sceneId, pos, distance, offset, pathEndCallback, pathFindOKCallback, isTransferred);
    }

    /// <summary>Whether nothing holds the role, such as a skill, a blow or a cutscene.</summary>
    public static bool CheckRoleMove() =>
        Role is { mCantMove: not 1, RoleJoyControl: true, isQinggongShowtime: false, IsPlaySkill: false, mDynamicUnit: not null } role
        && role.mRoleControl != null;

    /// <summary>Whether the role neither leaps nor sprints.</summary>
    public static bool CheckFindPath() => Role?.mDynamicUnit?.yMoveControl?.CheckQingGonging() != true;

    /// <summary>Cancels the walk and stops the role.</summary>
    public static void BreakAutoMove()
    {
        Pursuit.End();
        if (s_findPath is { isAutoMoving: true } walk)
            walk.BreakAutoMove();
        TimerManager.Destroy(FindRoadTimerKey);
    }

    /// <summary>Cancels a walk whose transfer doesn't take place.</summary>
    internal static void CancelTransfer()
    {
        if (s_findPath is CrossSceneFindRoad { AwaitsTransfer: true } walk)
            walk.BreakAutoMove();
    }

    /// <summary>
    /// Called when a fight prevents the transfer: the role walks or, where no road leads, escapes first.
    /// </summary>
    internal static void WalkInsteadOfTransfer()
    {
        if (s_findPath is not CrossSceneFindRoad { AwaitsTransfer: true } walk)
            return;
        if (MessageHandler.NeedsTransfer(walk.findTargetSceneID))
            EscapeFight();
        else
            walk.WalkInsteadOfTransfer();
    }

    /// <summary>Clears all walks, also those across scenes.</summary>
    public static void Clear()
    {
        foreach (var walk in (FindRoadBase[])[s_teleportFind, s_sameFind, s_crossFind, s_mapFind])
            walk.Clear();
        TimerManager.Destroy(FindRoadTimerKey);
    }

    /// <summary>Applies a change of the role's speed.</summary>
    public static void UpdateRoleSpeed()
    {
        if (Role is { mDynamicUnit: { } unit } role)
            unit.speed = role.mfMoveSpeed;
    }

    /// <summary>Continues the walk after a change of scene. A walk within the previous scene ends.</summary>
    public static void TryCrossFindRoad()
    {
        if (s_findPath is not CrossSceneFindRoad)
        {
            if (s_findPath is { IsInWrongScene: true } walk)
                walk.BreakAutoMove();
            return;
        }
        float delay = UtilTools.FloatParse(GameConfigManager.GetStrVal("TryCrossFindRoadTimeKeyValue"));
        if (delay > 0)
            TimerManager.AddDelayTimer(TryCrossFindRoadTimeKey, delay, static _ => (s_findPath as CrossSceneFindRoad)?.TryCrossFindRoad());
        else
            ((CrossSceneFindRoad)s_findPath).TryCrossFindRoad();
    }

    /// <summary>Continues the walk after a transfer to another island.</summary>
    public static void FindRoadAfterTeleport() =>
        TimerManager.AddDelayTimer(AfterTeleportTimerKey, 1, static _ => s_teleportFind.FindRoadAfterTeleport());

    /// <summary>Shows in the main window whether the role walks automatically.</summary>
    public static void FindRoadShowEffect(bool result) => MainView.PlayerMainPanel.Get<MainView.RoadSign>()?.FindRoadCallBack(result);

    /// <summary>The callback on arrival, and the destination.</summary>
    public static Action? GetCallback(out Vector3 tarPos, out int sceneID, ref float minDis)
    {
        (tarPos, sceneID) = (NullVector.NULL_VECTOR3, -1);
        return s_findPath?.GetCallBack(out tarPos, out sceneID, out minDis);
    }

    /// <summary>The target if the role can stand there, else the first free position on the line back to the role.</summary>
    public static Vector3 TryMoveToTarget(Vector3 target)
    {
        if (Role is not { } role || GameSceneManager.scene is not { } scene)
            return target;
        float distance = GameScene.FlatDistance(role.Position, target);
        var step = (role.Position - target) with { Y = 0 } / Math.Max(distance, 1) * SearchStep;
        for (float walked = 0; walked < distance; walked += SearchStep, target += step)
            if (scene.IsValidForWalk(target, collisionSize: 1, canMoveHeight: 1, modelHeight: 1.8f))
                return target;
        return role.Position;
    }

    /// <summary>Restarts the walk after something has stopped the role.</summary>
    internal static void Resume() => s_findPath?.Resume();

    internal static void ShowNoPath() => SystemText.ShowMsgTips(TextManager.GetSysString("sys_findPath_001")!);

    internal static void ShowCannotGetCloser() => SystemText.ShowMsgTips(TextManager.GetSysString("sys_findPath_002")!);

    /// <summary>Runs towards the scene's entrance, and requests the transfer again after the fight.</summary>
    private static void EscapeFight()
    {
        var entrance = TemplateManager.GetTemplateData<SceneClientData>()?.Find(GameSceneManager.sceneID)?.bornPos
            ?? NullVector.NULL_VECTOR3;
        CheckPathClear(s_sameFind);
        s_sameFind.StartFindPath($"{GameSceneManager.sceneID}", entrance, EntranceDistance, 0, null, null, false);
        TimerManager.AddTimerRepeat(FindRoadTimerKey, 0, static _ =>
        {
            if (CanStartWalk && Role is { fightState: not 1 })
                s_restart?.Invoke();
        });
    }

    private static FindRoadBase Choose(FindType type, string sceneId)
    {
        if (type == FindType.Map)
            return s_mapFind;
        bool isHere = sceneId == GameSceneManager.sceneID.ToString() || GameSceneManager.HasBattleType;
        return !isHere ? s_crossFind : s_islands.Contains(sceneId) ? s_teleportFind : s_sameFind;
    }

    private static void CheckPathClear(FindRoadBase findroad)
    {
        if (s_findPath != findroad)
            s_findPath?.Clear();
        s_findPath = findroad;
    }

    /// <summary>Starts the walk as soon as the role can, such as after a landing or an attack. The last request counts.</summary>
    private static void StartDelayMove(
        FindType type, string sceneId, Vector3 pos, float distance, float offset, Action? callbackFun,
        Action<bool>? onPathFound, bool bTransfer)
    {
        TimerManager.AddTimerRepeat(FindRoadTimerKey, 0, _ =>
        {
            if (CanStartWalk)
                StartFindPath(type, sceneId, pos, bTransfer, distance, offset, callbackFun, onPathFound);
        });
    }
}
