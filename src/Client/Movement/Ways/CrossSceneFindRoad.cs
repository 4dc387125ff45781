using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>A way through doors into another scene. It is planned anew in each scene, from where the role then stands.</summary>
public class CrossSceneFindRoad : FindRoadBase
{
    protected List<CrossMapControl.CrossPathInfo> mPathList { get; private set; } = [];

    protected string findTargetSceneId { get; private set; } = "";

    /// <summary>The role is to be carried into the scene, and walks only there.</summary>
    internal bool IsCarried { get; private set; }

    protected override bool IsLastLeg => findTargetSceneId == CurrentScene;

    /// <summary>The role only wants to be in the scene.</summary>
    protected virtual bool EndsBehindDoor => false;

    public override void Clear()
    {
        base.Clear();
        IsCarried = false;
        findTargetSceneId = "";
        mPathList = [];
    }

    /// <summary>The role stands in the next scene.</summary>
    public void TryCrossFindRoad()
    {
        IsCarried = false;
        if (RefreshMovePath())
            MoveTargetPoint(GetNextTargetPoint());
        else if (EndsBehindDoor && findTargetSceneId == CurrentScene)
            BreakAutoMove();
        else if (isAutoMoving)
            GiveUp();
    }

    internal void WalkInstead()
    {
        IsCarried = false;
        if (RefreshMovePath())
            MoveTargetPoint(GetNextTargetPoint());
        else
            GiveUp();
    }

    /// <summary>Plans the way from here. False when there is none, or nowhere to go.</summary>
    public virtual bool RefreshMovePath()
    {
        if (findTargetPos == NullVector.NULL_VECTOR3 || Instance.Get<CrossMapControl>().OrNull() is not { } map)
            return false;
        map.SetRolePos(mCurPos);
        map.OnEnterScene(CurrentScene);
        mPathList = map.FindCrossPath(findTargetSceneId, findTargetPos) ?? [];
        return mPathList.Count > 0;
    }

    protected override void SetOut(string sceneId, bool transfer)
    {
        findTargetSceneId = sceneId;
        IsCarried = false;
        if (IsLastLeg && FinishAtOnce())
            return;

        // Whoever is carried needs no door: none leads into a guild's home, or into the night.
        if (transfer)
            (isMovePause, isAutoMoving, IsCarried) = (false, true, true);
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
