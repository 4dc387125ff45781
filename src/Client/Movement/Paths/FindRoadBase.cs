using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Movement;

/// <summary>
/// An automatic walk of the role, leg by leg: to the destination, or to a door on the way there. Subclasses define the legs for each kind
/// of destination. <see cref="FindRoadTool"/> chooses the subclass.
/// </summary>
public abstract class FindRoadBase
{
    /// <summary>Paths may end this far before their destination.</summary>
    private const float ArrivalTolerance = 2;

    private bool _isAutoMoving;
    private Action<bool>? _onPathFound;
    private float _stopDistance;
    private int _legScene;

    /// <summary>Whether a new player, who has no mount yet, may run faster during the next walk. Reset to true after each walk.</summary>
    public static bool rideHorse { get; set; } = true;

    /// <summary>Whether the walk is on, even if the role waits at a door or for a transfer.</summary>
    public bool isAutoMoving
    {
        get => _isAutoMoving;
        set
        {
            if (_isAutoMoving == value)
                return;
            _isAutoMoving = value;
            RotateFollow(value);
            if (value)
                SpeedUp();
            else
                SlowDown();
        }
    }

    /// <summary>Only valid during a walk: whether the role stands at a door and will continue behind it.</summary>
    public bool isMovePause { get; protected set; }

    /// <summary>Called on arrival.</summary>
    public Action? mAutoCompleteBackFun { get; private set; }

    /// <summary>The distance from the destination that counts as arrived: see <see cref="StartFindPath"/>.</summary>
    public float minDistance { get; private set; }

    public Vector3 findTargetPos { get; private set; } = NullVector.NULL_VECTOR3;

    public int findTargetSceneID { get; private set; }

    protected static CRoleObject? Role => ObjectManager.mRole;

    protected static Vector3 mCurPos => Role?.Position ?? NullVector.NULL_VECTOR3;

    protected static string CurrentScene => GameSceneManager.sceneID.ToString();

    /// <summary>The end of the current leg.</summary>
    protected Vector3 tempSceneTargetPos { get; private set; } = NullVector.NULL_VECTOR3;

    /// <summary>Whether the walk is on, but its latest leg wasn't in this scene.</summary>
    internal bool IsInWrongScene => isAutoMoving && _legScene != GameSceneManager.sceneID;

    /// <summary>Whether the current leg leads to the destination.</summary>
    protected abstract bool IsLastLeg { get; }

    /// <summary>Starts a walk, unless the role is already on its way there.</summary>
    /// <param name="distance">How near the destination counts as arrived. This is only checked at the end of the walk and, with a
    /// <paramref name="pathEndCallback"/>, at its start. On the way, the role walks on up to <paramref name="offset"/>.</param>
    /// <param name="offset">How far before the destination the role stops.</param>
    /// <param name="transfer">The role is about to be transferred to the scene.</param>
    public void StartFindPath(
        string sceneId, Vector3 pos, float distance, float offset, Action? pathEndCallback, Action<bool>? pathFindOKCallback, bool transfer)
    {
        if (Role is not { mDynamicUnit: not null } || pos == NullVector.NULL_VECTOR3)
            return;
        int scene = UtilTools.IntParse(sceneId, -1);
        bool isNew = CheckTargetPos(pos) || scene != findTargetSceneID;
        (mAutoCompleteBackFun, _onPathFound, minDistance, _stopDistance) = (pathEndCallback, pathFindOKCallback, distance, offset);
        if (!isNew)
            return;
        (findTargetPos, findTargetSceneID) = (pos, scene);
        StartFirstLeg(sceneId, transfer);
    }

    /// <summary>
    /// Whether a destination needs a new walk. A role that is already on its way there walks on, unless it stands at a door or has been
    /// taken elsewhere.
    /// </summary>
    public virtual bool CheckTargetPos(Vector3 target) => !isAutoMoving || target != findTargetPos || isMovePause || IsInWrongScene;

    /// <summary>Clears the walk, but doesn't stop the role.</summary>
    public virtual void Clear()
    {
        (mAutoCompleteBackFun, _onPathFound) = (null, null);
        findTargetPos = tempSceneTargetPos = NullVector.NULL_VECTOR3;
        findTargetSceneID = -1;
        isAutoMoving = false;
        isMovePause = true;
    }

    /// <summary>Cancels the walk and stops the role.</summary>
    public void BreakAutoMove()
    {
        Pursuit.End();
        Clear();
        StopAutoMove();
    }

    public void StopAutoMove()
    {
        if (Role is not { mDynamicUnit: { } unit } role)
            return;
        FindRoadTool.FindRoadShowEffect(false);
        role.ChangeFindRoadState(0);
        unit.Stop();
        ReportStop();
    }

    /// <summary>The callback on arrival, and the destination.</summary>
    public Action? GetCallBack(out Vector3 target, out int sceneID, out float minDis)
    {
        (target, sceneID, minDis) = (findTargetPos, findTargetSceneID, minDistance);
        return mAutoCompleteBackFun;
    }

    /// <summary>Sets whether the camera turns with the role.</summary>
    public static void RotateFollow(bool bFixedTarget)
    {
        if (Instance.Get<FirstPersonCameraControl>().OrNull() is { } follower)
            follower.bEnableRotateFollow = bFixedTarget;
    }

    /// <summary>Restarts the walk after a blow or a root effect has stopped the role.</summary>
    internal void Resume()
    {
        bool isStopped = isAutoMoving && !isMovePause && !IsInWrongScene && tempSceneTargetPos != NullVector.NULL_VECTOR3
            && Role is { IsRoleReady: true, mDynamicUnit: { } unit } && !unit.IsFindPath();
        if (isStopped && FindRoadTool.CanStartWalk)
            MoveTargetPoint(tempSceneTargetPos);
    }

    /// <summary>Begins the walk after its destination has been set.</summary>
    protected abstract void StartFirstLeg(string sceneId, bool transfer);

    /// <summary>If the role is already there, calls the callback at once.</summary>
    protected bool FinishIfThere()
    {
        if (mAutoCompleteBackFun is null || !MathUtils.Distance2DLessEqual(mCurPos, findTargetPos, minDistance))
            return false;
        Finish(isThere: true);
        return true;
    }

    /// <summary>Starts a leg.</summary>
    protected void MoveTargetPoint(Vector3 targetPos)
    {
        if (Role is not { mDynamicUnit: { } unit } role || GameScene.mapPath is not { } pathfinder)
            return;
        (tempSceneTargetPos, _legScene, isMovePause, isAutoMoving) = (targetPos, GameSceneManager.sceneID, false, true);
        pathfinder.pathFindFaildBack = OnPathFailed;
        (unit.pathFindOkListener, unit.pathNextPointListener, unit.pathEndListener) = (OnPathFound, ReportLeg, OnPathEnd);
        FindRoadTool.FindRoadShowEffect(true);
        role.ChangeFindRoadState(1);
        var position = pathfinder.NearestFreePosition(targetPos, role.Position);
        unit.pathFindOffset = IsLastLeg ? _stopDistance - GameScene.FlatDistance(position, targetPos) : 0;
        // While following a character, the role doesn't stop for each new path.
        unit.FindPathMove(position, role.mfMoveSpeed, continuWithInterr: true,
            delayTick: 30, sysInvoke: Pursuit.IsOn);
        if (!pathfinder.pathFindResult)
            OnPathFailed();
    }

    /// <summary>Ends the walk because there is no path.</summary>
    protected void GiveUp()
    {
        BreakAutoMove();
        FindRoadTool.ShowNoPath();
    }

    private void OnPathFailed()
    {
        if (isAutoMoving)
            GiveUp();
    }

    private void OnPathFound(bool real)
    {
        if (Role is not { mDynamicUnit: { } unit } role)
            return;
        if (real && unit.findPathDis > unit.maxAutoMoveDis)
            role.Get<Mounts>().UpMount();
        _onPathFound?.Invoke(real);
    }

    private void OnPathEnd()
    {
        ReportStop();
        isMovePause = true;
        Role?.ChangeFindRoadState(0);
        if (IsLastLeg)
            Finish(MathUtils.Distance2DLessEqual(mCurPos, findTargetPos, Math.Max(minDistance, _stopDistance) + ArrivalTolerance));
    }

    private void Finish(bool isThere)
    {
        var onArrival = mAutoCompleteBackFun;
        Clear();
        FindRoadTool.FindRoadShowEffect(false);
        // Last, because it may start another walk.
        if (isThere)
            onArrival?.Invoke();
        else if (!Pursuit.IsOn)
            FindRoadTool.ShowCannotGetCloser();
    }

    private static void ReportLeg(Vector3 next)
    {
        if (RoleNode is { } node)
            GameCommand.RequstMove(1, node.Position.X, node.Position.Z, next.X, next.Z, node.Position.Y,
                0, FastMotionType.NONE_MOTION_MODE);
    }

    private static void ReportStop()
    {
        if (RoleNode is { } node)
            GameCommand.RequstStop(node.Position.X, node.Position.Y, node.Position.Z, MathUtils.Rad3Deg(node.EulerAngles.Y));
    }

    [LiveResult]
    private static Node? RoleNode => Role?.mVisualTrans.OrNull();

    /// <summary>Lets new players run faster, since they have no mount yet. Some quests prevent this.</summary>
    private static void SpeedUp()
    {
        if (!rideHorse || Role is not { } role || Instance.Get<MountDataView>()!.mountDataViewObjectItems.Count > 0)
            return;
        if (!GameSceneManager.bInNewComerScene())
        {
            ResetRunAnimation(role);
            return;
        }

        if (role.Get<QuestLog>().taskRecordData.GetMainTask() is not { Template: not null } task
            || GameConfigManager.GetStrVal("TaskSpeedUpOff").Contains(task.taskNo.ToString()))
            return;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SPEED_UP, 1, 1);
        role.AnimatorStateChange((int)IdleType.None, (int)RunType.FastRun);
    }

    private static void SlowDown()
    {
        rideHorse = true;
        if (Role is { isOnMount: false } role)
            ResetRunAnimation(role);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SPEED_UP, 1, 0);
    }

    private static void ResetRunAnimation(CRoleObject role)
    {
        if (role.linkNPC is null)
            role.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
    }
}
