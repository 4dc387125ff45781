using System.Numerics;

namespace Orrin.Client.Units;

/// <summary>How a body follows a path.</summary>
public partial class DynamicUnit
{
    /// <summary>Told the next point when a leg towards it begins.</summary>
    public Action<Vector3>? pathNextPointListener;

    /// <summary>Kept for who leads the body; a path never breaks off by itself.</summary>
    public Action<Vector3>? pathInterruptedListener;

    /// <summary>Called at the last point.</summary>
    public Action? pathEndListener;

    public Action<bool>? pathFindOkListener;

    /// <summary>How much earlier than at the last point the path may end. Counts for one path.</summary>
    public float pathFindOffset;

    /// <summary>The length of the path.</summary>
    public float findPathDis;

    /// <summary>The longest path that is walked without a guide.</summary>
    public float maxAutoMoveDis = 60;

    /// <summary>What is left of the path.</summary>
    public List<Vector3> Paths { get; } = [];

    /// <summary>Walks to a point around what stands in the way. The scene's MapPath tells whether that is possible.</summary>
    public void FindPathMove(Vector3 target, float speed, bool continuWithInterr, int delayTick, bool sysInvoke) =>
        FindPathMove(target, speed, delayTick, sysInvoke);

    /// <param name="sysInvoke">Goes on with its present move until the path is there.</param>
    public void FindPathMove(Vector3 target, float speed, int delayTick, bool sysInvoke) => Unbuilt.Here();

    /// <summary>A path is searched or followed.</summary>
    public bool IsFindPath() => Unbuilt.Here(false);
}
