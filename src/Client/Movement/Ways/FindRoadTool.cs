using System.Numerics;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>
/// Leads the role to a place in any scene by itself, where it then does what it came for. This class takes the wishes and chooses the kind
/// of way; a <see cref="FindRoadBase"/> walks it. The player's hand ends it at once.
/// </summary>
public static class FindRoadTool
{
    public enum FindType
    {
        Normal = 0,

        /// <summary>Into another scene, and no further than behind its door.</summary>
        Map = 1,
    }

    private const string FindRoadTimerKey = nameof(FindRoadTimerKey);
    private const string TryCrossFindRoadTimeKey = nameof(TryCrossFindRoadTimeKey);
    private const string FindRoadAfterTeleportDelay = nameof(FindRoadAfterTeleportDelay);

    /// <summary>How far a step goes that looks for a free place before one that isn't.</summary>
    private const float StepBack = 5;

    /// <summary>Scenes that consist of islands.</summary>
    private static readonly string[] s_islands = ["7", "57"];

    private static readonly SameSceneFindRoad s_sameFind = new();
    private static readonly TeleportFindRoad s_teleportFind = new();
    private static readonly CrossSceneFindRoad s_crossFind = new();
    private static readonly MapFindRoad s_mapFind = new();
    private static FindRoadBase? s_findPath;

    /// <summary>Begins the way anew for which the role is being carried off.</summary>
    private static Action? s_setOutAgain;

    /// <summary>The role is on its way somewhere by itself.</summary>
    public static bool isAutoMoving
    {
        get => s_findPath is { isAutoMoving: true };
        set => s_findPath?.isAutoMoving = value;
    }

    /// <summary>It is there within so many seconds.</summary>
    internal static bool IsArriving(double seconds) => s_findPath is { isAutoMoving: true } way && Role is { } role
        && way.findTargetSceneID == GameSceneManager.sceneID
        && GameScene.FlatDistance(role.Position, way.findTargetPos) < role.mfMoveSpeed * seconds;

    internal static bool IsOnTheWayTo(int scene) => s_findPath is { isAutoMoving: true } way && way.findTargetSceneID == scene;

    /// <summary>The server must hear where the role is on its way.</summary>
    public static bool isSynServerPos => s_findPath is { isAutoMoving: true, isMovePause: false };

    /// <summary>Nothing holds the role, and it stands on something.</summary>
    internal static bool CanSetOut => CheckRoleMove() && CheckFindPath();

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Walks to a place in any scene, as soon as nothing holds the role.</summary>
    /// <param name="sceneId">The number of the scene.</param>
    /// <param name="distance">How near is near enough.</param>
    /// <param name="pathEndCallback">What the role comes for. Not called when it can't get there.</param>
    /// <param name="pathFindOKCallback">Told when the way is known, for a place in this scene.</param>
    /// <param name="offset">How much earlier than at the place the role stops, as before a person.</param>
    /// <param name="bTransfer">The role may be carried to the scene instead.</param>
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
        if (CanSetOut)
            StartFindPath(FindType.Normal, sceneId, pos, bTransfer, distance, offset, pathEndCallback, pathFindOKCallback);
        else
            StartDelayMove(FindType.Normal, sceneId, pos, distance, offset, pathEndCallback, pathFindOKCallback, bTransfer);
    }

    public static void StartFindPath(
        FindType type, string sceneId, Vector3 pos, bool bTransfer, float distance, float offset,
        Action? pathEndCallback, Action<bool>? pathFindOKCallback)
    {
        TimerManager.Destroy(FindRoadTimerKey);

        // Whoever has just come through a door, and is to be carried on, wouldn't stand still for it.
        TimerManager.Destroy(TryCrossFindRoadTimeKey);
        var way = Choose(type, sceneId);
        bool mayBeCarried = way == s_crossFind && bTransfer, isFighting = Role is { fightState: 1 };
        s_setOutAgain = !mayBeCarried ? null
            : () => StartFindPath(type, sceneId, pos, bTransfer, distance, offset, pathEndCallback, pathFindOKCallback);
        if (mayBeCarried && isFighting && MessageHandler.IsOnlyCarried(UtilTools.IntParse(sceneId)))
        {
            EscapeFirst();
            return;
        }
        bool isCarried = mayBeCarried && !isFighting
            && MessageHandler.Transfer(UtilTools.IntParse(sceneId), 0) == MessageHandler.TransferBegun;
        CheckPathClear(way);
        way.StartFindPath(sceneId, pos, distance, offset, pathEndCallback, pathFindOKCallback, isCarried);
    }

    /// <summary>Whether the role can walk by itself now: neither a skill nor a blow nor a flight nor the server holds it.</summary>
    public static bool CheckRoleMove() =>
        Role is { mCantMove: not 1, RoleJoyControl: true, isQinggongShowtime: false, IsPlaySkill: false, mDynamicUnit: not null } role
        && role.mRoleControl != null;

    /// <summary>Whether it stands on something. Ways lead off bridges, but not out of the air.</summary>
    public static bool CheckFindPath() => Role?.mDynamicUnit?.yMoveControl?.CheckQingGonging() != true;

    /// <summary>The player does something else.</summary>
    public static void BreakAutoMove()
    {
        Pursuit.End();
        if (s_findPath is { isAutoMoving: true } way)
            way.BreakAutoMove();
        TimerManager.Destroy(FindRoadTimerKey);
    }

    /// <summary>The role isn't carried to where its way was to begin.</summary>
    internal static void BreakCarried()
    {
        if (s_findPath is CrossSceneFindRoad { IsCarried: true } way)
            way.BreakAutoMove();
    }

    /// <summary>
    /// A blow keeps the role from being carried off: it goes on foot or, where no road leads, tries again out of its enemies' reach.
    /// </summary>
    internal static void WalkInstead()
    {
        if (s_findPath is not CrossSceneFindRoad { IsCarried: true } way)
            return;
        if (MessageHandler.IsOnlyCarried(way.findTargetSceneID))
            EscapeFirst();
        else
            way.WalkInstead();
    }

    /// <summary>Forgets every way, also those across scenes.</summary>
    public static void Clear()
    {
        foreach (var way in (FindRoadBase[])[s_teleportFind, s_sameFind, s_crossFind, s_mapFind])
            way.Clear();
        TimerManager.Destroy(FindRoadTimerKey);
    }

    /// <summary>The role has become faster or slower.</summary>
    public static void UpdateRoleSpeed()
    {
        if (Role is { mDynamicUnit: { } unit } role)
            unit.speed = role.mfMoveSpeed;
    }

    /// <summary>Goes on after a change of scene. A way that was to end in the last one is over.</summary>
    public static void TryCrossFindRoad()
    {
        if (s_findPath is not CrossSceneFindRoad)
        {
            if (s_findPath is { IsOutOfPlace: true } way)
                way.BreakAutoMove();
            return;
        }
        float delay = UtilTools.FloatParse(GameConfigManager.GetStrVal("TryCrossFindRoadTimeKeyValue"));
        if (delay > 0)
            TimerManager.AddDelayTimer(TryCrossFindRoadTimeKey, delay, static _ => (s_findPath as CrossSceneFindRoad)?.TryCrossFindRoad());
        else
            ((CrossSceneFindRoad)s_findPath).TryCrossFindRoad();
    }

    /// <summary>Goes on after the role was carried to another island.</summary>
    public static void FindRoadAfterTeleport() =>
        TimerManager.AddDelayTimer(FindRoadAfterTeleportDelay, 1, static _ => s_teleportFind.FindRoadAfterTeleport());

    /// <summary>Tells the main window whether the role walks by itself.</summary>
    public static void FindRoadShowEffect(bool result) => MainView.PlayerMainPanel.Get<MainView.RoadSign>()?.FindRoadCallBack(result);

    /// <summary>What the role is on its way for, and where.</summary>
    public static Action? GetCallback(out Vector3 tarPos, out int sceneID, ref float minDis)
    {
        (tarPos, sceneID) = (NullVector.NULL_VECTOR3, -1);
        return s_findPath?.GetCallBack(out tarPos, out sceneID, out minDis);
    }

    /// <summary>A place where one can stand: the given one, or the first free one from there back to the role.</summary>
    public static Vector3 TryMoveToTarget(Vector3 target)
    {
        if (Role is not { } role || GameSceneManager.scene is not { } scene)
            return target;
        float way = GameScene.FlatDistance(role.Position, target);
        var back = (role.Position - target) with { Y = 0 } / Math.Max(way, 1) * StepBack;
        for (float gone = 0; gone < way; gone += StepBack, target += back)
            if (scene.IsValidForWalk(target, collisionSize: 1, canMoveHeight: 1, modelHeight: 1.8f))
                return target;
        return role.Position;
    }

    /// <summary>Goes on after something has stopped the role. Asked in every step.</summary>
    internal static void GoOn() => s_findPath?.GoOn();

    internal static void TellNoWay() => SystemText.ShowMsgTips(TextManager.GetSysString("sys_findPath_001")!);

    internal static void TellNoNearer() => SystemText.ShowMsgTips(TextManager.GetSysString("sys_findPath_002")!);

    /// <summary>Nobody is carried out of a fight: the role runs towards where it came in, until nobody strikes it any more.</summary>
    private static void EscapeFirst()
    {
        var entrance = TemplateManager.GetTemplateData<SceneClientData>()?.Find(GameSceneManager.sceneID)?.bornPos
            ?? NullVector.NULL_VECTOR3;
        CheckPathClear(s_sameFind);
        s_sameFind.StartFindPath($"{GameSceneManager.sceneID}", entrance, StepBack, 0, null, null, false);
        TimerManager.AddTimerRepeat(FindRoadTimerKey, 0, static _ =>
        {
            if (CanSetOut && Role is { fightState: not 1 })
                s_setOutAgain?.Invoke();
        });
    }

    private static FindRoadBase Choose(FindType type, string sceneId)
    {
        if (type == FindType.Map)
            return s_mapFind;
        bool isHere = sceneId == GameSceneManager.sceneID.ToString() || GameSceneManager.HasOwnNumber;
        return !isHere ? s_crossFind : s_islands.Contains(sceneId) ? s_teleportFind : s_sameFind;
    }

    private static void CheckPathClear(FindRoadBase findroad)
    {
        if (s_findPath != findroad)
            s_findPath?.Clear();
        s_findPath = findroad;
    }

    /// <summary>Sets out as soon as the role can: when it has landed, or a stroke is over. The last wish counts.</summary>
    private static void StartDelayMove(
        FindType type, string sceneId, Vector3 pos, float distance, float offset, Action? callbackFun,
        Action<bool>? whenFound, bool bTransfer)
    {
        TimerManager.AddTimerRepeat(FindRoadTimerKey, 0, _ =>
        {
            if (CanSetOut)
                StartFindPath(type, sceneId, pos, bTransfer, distance, offset, callbackFun, whenFound);
        });
    }
}
