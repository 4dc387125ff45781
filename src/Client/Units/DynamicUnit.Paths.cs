using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Units;

/// <summary>How a body follows a path.</summary>
public partial class DynamicUnit
{
    private enum PathState
    {
        None,
        Awaited,
        Followed,
    }

    private PathState _path;

    /// <summary>Told the next point when a leg towards it begins.</summary>
    public Action<Vector3>? pathNextPointListener;

    /// <summary>Kept for who leads the body; a path never breaks off by itself.</summary>
    public Action<Vector3>? pathInterruptedListener;

    /// <summary>Called at the last point.</summary>
    public Action? pathEndListener;

    /// <summary>Called when a path was found.</summary>
    public Action<bool>? pathFindOkListener;

    /// <summary>How much earlier than at the last point the path may end. Counts for one path.</summary>
    public float pathFindOffset;

    /// <summary>The length of the path.</summary>
    public float findPathDis;

    /// <summary>The longest path that is walked without a mount.</summary>
    public float maxAutoMoveDis = 60;

    /// <summary>Where the last path that was asked for leads.</summary>
    public Vector3 pathFindTarget { get; private set; }

    /// <summary>What is left of the path.</summary>
    public List<Vector3> Paths { get; } = [];

    /// <summary>A path is searched or followed.</summary>
    public bool IsFindPath() => _path != PathState.None;

    /// <summary>Walks to a point around what stands in the way. The scene's MapPath tells whether that is possible.</summary>
    public void FindPathMove(Vector3 target, float speed, bool continuWithInterr, int delayTick, bool sysInvoke) =>
        FindPathMove(target, speed, delayTick, sysInvoke);

    /// <param name="sysInvoke">Goes on with its present move until the path is there.</param>
    public void FindPathMove(Vector3 target, float speed, int delayTick, bool sysInvoke)
    {
        if (!sysInvoke)
            Stop();
        if (GameScene.mapPath is not { } finder)
            return;
        if (!finder.IsFree(target))
        {
            Stop();
            finder.pathFindResult = false;
            return;
        }

        (this.speed, pathFindTarget) = (speed, target);
        _path = PathState.Awaited;
        finder.RequestPaths(position, target, collisionSize, OnFindPathOk, useCustomMap: isMainUint);
    }

    /// <summary>Takes a path that was found, and sets out.</summary>
    /// <param name="isStep">It goes on where the last one ended.</param>
    public void OnFindPathOk(List<Vector3> paths, bool isStep)
    {
        // The finder is the scene's: whoever stopped meanwhile, or has left, wants no answer.
        if (_path == PathState.None || destroyed)
            return;
        if (paths.Count == 0)
        {
            Stop();
            return;
        }

        bool goesOn = isStep && _path == PathState.Followed;
        if (!goesOn)
        {
            Paths.Clear();
            findPathDis = 0;
        }
        // A further leg begins where the last one ends.
        Paths.AddRange(goesOn ? paths.Skip(1) : paths);
        for (int i = 1; i < paths.Count; i++)
            findPathDis += Vector3.Distance(paths[i - 1], paths[i]);

        _path = PathState.Followed;
        pathFindOkListener?.Invoke(true);
        // The listener may have had other plans.
        if (Paths.Count == 0 || goesOn)
            return;
        Move(Paths[0], speed, bPlayMove: true, bRot: true);
        if (Paths.Count > 1)
            Paths.RemoveAt(0);
    }

    private void ReachPathPoint()
    {
        if (Paths.Count == 0)
        {
            // The next leg is still being searched.
            if (GameScene.mapPath?.pathFindEnd == false)
                return;
            pathFindOffset = 0;
            Stop();
            // Last, for it may set out again.
            pathEndListener?.Invoke();
            return;
        }

        var next = Paths[0];
        Paths.RemoveAt(0);
        moveListener?.Invoke(false);
        pathNextPointListener?.Invoke(next);
        if (_path == PathState.Followed)
            Move(next, speed, bPlayMove: true, bRot: true);
    }

    private void ForgetPath()
    {
        _path = PathState.None;
        Paths.Clear();
        findPathDis = 0;
    }
}
