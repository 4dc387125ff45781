using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Movement;

/// <summary>
/// Leads the role to a place by itself, leg by leg: to the place, or to a door on the way there. Each kind of way derives from it and says
/// what the legs are. <see cref="FindRoadTool"/> chooses the kind.
/// </summary>
public abstract class FindRoadBase
{
    /// <summary>Paths may end so much before their place.</summary>
    private const float Slack = 2;

    private bool _isAutoMoving;
    private Action<bool>? _whenFound;
    private float _offset;
    private int _sceneOfLeg;

    /// <summary>Whether the role runs faster, or gets on its mount, as it sets out. True again after each walk.</summary>
    public static bool rideHorse { get; set; } = true;

    /// <summary>The role is on its way.</summary>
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
                Hasten();
            else
                SlowDown();
        }
    }

    /// <summary>It stands at a door, and goes on behind it.</summary>
    public bool isMovePause { get; protected set; }

    /// <summary>What it came for.</summary>
    public Action? mAutoCompleteBackFun { get; private set; }

    /// <summary>How near is near enough.</summary>
    public float minDistance { get; private set; }

    public Vector3 findTargetPos { get; private set; } = NullVector.NULL_VECTOR3;

    public int findTargetSceneID { get; private set; }

    protected static CRoleObject? Role => ObjectManager.mRole;

    protected static Vector3 mCurPos => Role?.Position ?? NullVector.NULL_VECTOR3;

    protected static string CurrentScene => GameSceneManager.sceneID.ToString();

    /// <summary>Where the present leg leads.</summary>
    protected Vector3 tempSceneTargetPos { get; private set; } = NullVector.NULL_VECTOR3;

    /// <summary>The role has been taken into another scene, where the present leg leads nowhere.</summary>
    internal bool IsOutOfPlace => isAutoMoving && _sceneOfLeg != GameSceneManager.sceneID;

    /// <summary>The present leg is the last one.</summary>
    protected abstract bool IsLastLeg { get; }

    /// <summary>Sets out.</summary>
    /// <param name="distance">How near is near enough.</param>
    /// <param name="offset">How much earlier than at the place the role stops.</param>
    /// <param name="transfer">The role is about to be carried to the scene.</param>
    public void StartFindPath(
        string sceneId, Vector3 pos, float distance, float offset, Action? pathEndCallback, Action<bool>? pathFindOKCallback, bool transfer)
    {
        if (Role is not { mDynamicUnit: not null } || pos == NullVector.NULL_VECTOR3)
            return;
        bool isNew = CheckTargetPos(pos);
        (mAutoCompleteBackFun, _whenFound, minDistance, _offset) = (pathEndCallback, pathFindOKCallback, distance, offset);
        if (!isNew)
            return;
        (findTargetPos, findTargetSceneID) = (pos, UtilTools.IntParse(sceneId, -1));
        SetOut(sceneId, transfer);
    }

    /// <summary>
    /// Whether a place is a new one. Who is on his way there already goes on, and does at its end what was asked for last; unless he stands
    /// before a door that doesn't open, or has been taken elsewhere.
    /// </summary>
    public virtual bool CheckTargetPos(Vector3 target) => !isAutoMoving || target != findTargetPos || isMovePause || IsOutOfPlace;

    /// <summary>Forgets the way. The role itself isn't stopped.</summary>
    public virtual void Clear()
    {
        (mAutoCompleteBackFun, _whenFound) = (null, null);
        findTargetPos = tempSceneTargetPos = NullVector.NULL_VECTOR3;
        findTargetSceneID = -1;
        isAutoMoving = false;
        isMovePause = true;
    }

    /// <summary>The player does something else.</summary>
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

    /// <summary>What the role is on its way for, and where.</summary>
    public Action? GetCallBack(out Vector3 target, out int sceneID, out float minDis)
    {
        (target, sceneID, minDis) = (findTargetPos, findTargetSceneID, minDistance);
        return mAutoCompleteBackFun;
    }

    /// <summary>Lets the camera turn with the role.</summary>
    public static void RotateFollow(bool bFixedTarget)
    {
        if (Instance.Get<FirstPersonCameraControl>().OrNull() is { } follower)
            follower.bEnableRotateFollow = bFixedTarget;
    }

    /// <summary>Sets out again after a blow or a fetter has stopped the role. Asked in every step.</summary>
    internal void GoOn()
    {
        bool isStopped = isAutoMoving && !isMovePause && !IsOutOfPlace && tempSceneTargetPos != NullVector.NULL_VECTOR3
            && Role is { IsRoleReady: true, mDynamicUnit: { } unit } && !unit.IsFindPath();
        if (isStopped && FindRoadTool.CanSetOut)
            MoveTargetPoint(tempSceneTargetPos);
    }

    /// <summary>Plans the legs and begins the first one.</summary>
    protected abstract void SetOut(string sceneId, bool transfer);

    /// <summary>The role is there already: it does at once what it came for.</summary>
    protected bool FinishAtOnce()
    {
        if (mAutoCompleteBackFun is null || !MathUtils.Distance2DLessEqual(mCurPos, findTargetPos, minDistance))
            return false;
        Finish(isThere: true);
        return true;
    }

    /// <summary>Walks a leg.</summary>
    protected void MoveTargetPoint(Vector3 targetPos)
    {
        if (Role is not { mDynamicUnit: { } unit } role || GameScene.mapPath is not { } finder)
            return;
        (tempSceneTargetPos, _sceneOfLeg, isMovePause, isAutoMoving) = (targetPos, GameSceneManager.sceneID, false, true);
        finder.pathFindFaildBack = OnPathFailed;
        (unit.pathFindOkListener, unit.pathNextPointListener, unit.pathEndListener) = (OnPathFound, ReportLeg, OnPathEnd);
        FindRoadTool.FindRoadShowEffect(true);
        role.ChangeFindRoadState(1);
        var place = finder.NearestFreePlace(targetPos, role.Position);
        unit.pathFindOffset = IsLastLeg ? _offset - GameScene.FlatDistance(place, targetPos) : 0;
        // Whoever goes after somebody doesn't stand still for each new path.
        unit.FindPathMove(place, role.mfMoveSpeed, continuWithInterr: true,
            delayTick: 30, sysInvoke: Pursuit.IsOn);
        if (!finder.pathFindResult)
            OnPathFailed();
    }

    /// <summary>No way leads there.</summary>
    protected void GiveUp()
    {
        BreakAutoMove();
        FindRoadTool.TellNoWay();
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
        _whenFound?.Invoke(real);
    }

    private void OnPathEnd()
    {
        ReportStop();
        isMovePause = true;
        Role?.ChangeFindRoadState(0);
        if (IsLastLeg)
            Finish(MathUtils.Distance2DLessEqual(mCurPos, findTargetPos, Math.Max(minDistance, _offset) + Slack));
    }

    private void Finish(bool isThere)
    {
        var whenThere = mAutoCompleteBackFun;
        Clear();
        FindRoadTool.FindRoadShowEffect(false);
        // Last, for it may set out again.
        if (isThere)
            whenThere?.Invoke();
        else if (!Pursuit.IsOn)
            FindRoadTool.TellNoNearer();
    }

    private static void ReportLeg(Vector3 next)
    {
        if (BodyOfRole is { } body)
            GameCommand.RequstMove(1, body.Position.X, body.Position.Z, next.X, next.Z, body.Position.Y,
                0, FastMotionType.NONE_MOTION_MODE);
    }

    private static void ReportStop()
    {
        if (BodyOfRole is { } body)
            GameCommand.RequstStop(body.Position.X, body.Position.Y, body.Position.Z, MathUtils.Rad3Deg(body.EulerAngles.Y));
    }

    [LiveResult]
    private static Node? BodyOfRole => Role?.mVisualTrans.OrNull();

    /// <summary>Newcomers, who have no mount yet, run faster. Others get on theirs when the way turns out to be long.</summary>
    private static void Hasten()
    {
        if (!rideHorse || Role is not { } role || Instance.Get<MountDataView>()!.mountDataViewObjectItems.Count > 0)
            return;
        if (!GameSceneManager.bInNewComerScene())
        {
            WalkAsUsual(role);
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
            WalkAsUsual(role);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SPEED_UP, 1, 0);
    }

    private static void WalkAsUsual(CRoleObject role)
    {
        if (role.linkNPC is null)
            role.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
    }
}
