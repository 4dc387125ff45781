using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>
/// A walk into another scene, through doors or after a transfer. In each scene, it is planned again from the role's position there.
/// </summary>
public class CrossSceneFindRoad : FindRoadBase
{
    protected List<CrossMapControl.CrossPathInfo> mPathList { get; private set; } = [];

    protected string findTargetSceneId { get; private set; } = "";

    /// <summary>Whether the role is about to be transferred to the target scene, and will walk after that.</summary>
    internal bool AwaitsTransfer { get; private set; }

    protected override bool IsLastLeg => findTargetSceneId == CurrentScene;

    /// <summary>Whether the walk ends as soon as the role is in the target scene.</summary>
    protected virtual bool EndsBehindDoor => false;

    public override void Clear()
    {
        base.Clear();
        AwaitsTransfer = false;
        findTargetSceneId = "";
        mPathList = [];
    }

    /// <summary>Continues or ends the walk after a change of scene.</summary>
    public void TryCrossFindRoad()
    {
        AwaitsTransfer = false;
        if (RefreshMovePath())
            MoveTargetPoint(GetNextTargetPoint());
        else if (EndsBehindDoor && findTargetSceneId == CurrentScene)
            BreakAutoMove();
        else if (isAutoMoving)
            GiveUp();
    }

    internal void WalkInsteadOfTransfer()
    {
        AwaitsTransfer = false;
        if (RefreshMovePath())
            MoveTargetPoint(GetNextTargetPoint());
        else
            GiveUp();
    }

    /// <summary>Plans the path from the current position. False when there is none, or no destination.</summary>
    public virtual bool RefreshMovePath()
    {
        if (findTargetPos == NullVector.NULL_VECTOR3 || Instance.Get<CrossMapControl>().OrNull() is not { } map)
            return false;
        map.SetRolePos(mCurPos);
        map.OnEnterScene(CurrentScene);
        mPathList = map.FindCrossPath(findTargetSceneId, findTargetPos) ?? [];
        return mPathList.Count > 0;
    }

    protected override void StartFirstLeg(string sceneId, bool transfer)
    {
        findTargetSceneId = sceneId;
        AwaitsTransfer = false;
        if (IsLastLeg && FinishIfThere())
            return;

        // A transfer needs no door: none leads into a guild's home or into the night cities.
        if (transfer)
            (isMovePause, isAutoMoving, AwaitsTransfer) = (false, true, true);
        else if (RefreshMovePath())
            MoveTargetPoint(GetNextTargetPoint());
        else
            GiveUp();
    }

    private Vector3 GetNextTargetPoint()
    {
        if (mPathList.Count < 2)
            return findTargetPos;
        mPathList.RemoveAt(0);
        return mPathList[0].toPos;
    }
}
