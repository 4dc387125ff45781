using System.Numerics;
using Orrin.Client.Scene;

namespace Orrin.Client.Units;

/// <summary>Following a path.</summary>
public partial class DynamicUnit
{
    private enum PathState
    {
        None,
        Requested,
        Following,
    }

    private PathState _path;

    /// <summary>Called when the unit goes on to the next point of the path.</summary>
    public Action<Vector3>? pathNextPointListener;

    /// <summary>Never called: a path doesn't break off by itself.</summary>
    public Action<Vector3>? pathInterruptedListener;

    /// <summary>Called when the unit reaches the end of the path.</summary>
    public Action? pathEndListener;

    /// <summary>Called when a path or its next leg was found.</summary>
    public Action<bool>? pathFindOkListener;

    /// <summary>How far before its last point the path may end. Reset when the unit arrives.</summary>
    public float pathFindOffset;

    /// <summary>The length of the path, as far as it has been found.</summary>
    public float findPathDis;

    /// <summary>On longer paths, the role rides if it can.</summary>
    public float maxAutoMoveDis = 60;

    /// <summary>The destination of the last path that was requested.</summary>
    public Vector3 pathFindTarget { get; private set; }

    /// <summary>The points of the path after the current target.</summary>
    public List<Vector3> Paths { get; } = [];

    /// <summary>Whether a path is being searched or followed.</summary>
    public bool IsFindPath() => _path != PathState.None;

    /// <summary>Walks to a point, around obstacles. The scene's MapPath tells whether that is possible.</summary>
    public void FindPathMove(Vector3 target, float speed, bool continuWithInterr, int delayTick, bool sysInvoke) =>
        FindPathMove(target, speed, delayTick, sysInvoke);

    /// <param name="sysInvoke">Continues the current move until the path is found.</param>
    public void FindPathMove(Vector3 target, float speed, int delayTick, bool sysInvoke)
    {
        if (!sysInvoke)
            Stop();
        if (GameScene.mapPath is not { } pathfinder)
            return;
        if (!pathfinder.IsFree(target))
        {
            Stop();
            pathfinder.pathFindResult = false;
            return;
        }

        (this.speed, pathFindTarget) = (speed, target);
        _path = PathState.Requested;
        pathfinder.RequestPaths(position, target, collisionSize, OnFindPathOk, useCustomMap: isMainUint);
    }

    /// <summary>Receives a path and starts to follow it.</summary>
    /// <param name="isStep">Whether the path is one leg of a longer one.</param>
    public void OnFindPathOk(List<Vector3> paths, bool isStep)
    {
        // The pathfinder belongs to the scene: its answer may come after this unit has stopped or left.
        if (_path == PathState.None || destroyed)
            return;
        if (paths.Count == 0)
        {
            Stop();
            return;
        }

        bool continuesPath = isStep && _path == PathState.Following;
        if (!continuesPath)
        {
            Paths.Clear();
            findPathDis = 0;
        }
        // A further leg starts at the last point of the previous one.
        Paths.AddRange(continuesPath ? paths.Skip(1) : paths);
        for (int i = 1; i < paths.Count; i++)
            findPathDis += Vector3.Distance(paths[i - 1], paths[i]);

        _path = PathState.Following;
        pathFindOkListener?.Invoke(true);
        // The listener may have stopped or changed the move.
        if (Paths.Count == 0 || continuesPath)
            return;
        Move(Paths[0], speed, bPlayMove: true, bRot: true);
        if (Paths.Count > 1)
            Paths.RemoveAt(0);
    }

    private void OnPathPointReached()
    {
        if (Paths.Count == 0)
        {
            // The next leg is still being searched.
            if (GameScene.mapPath?.pathFindEnd == false)
                return;
            pathFindOffset = 0;
            Stop();
            // Last, because it may start another walk.
            pathEndListener?.Invoke();
            return;
        }

        var next = Paths[0];
        Paths.RemoveAt(0);
        moveListener?.Invoke(false);
        pathNextPointListener?.Invoke(next);
        if (_path == PathState.Following)
            Move(next, speed, bPlayMove: true, bRot: true);
    }

    private void ClearPath()
    {
        _path = PathState.None;
        Paths.Clear();
        findPathDis = 0;
    }
}
