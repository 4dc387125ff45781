using System.Numerics;

namespace Orrin.Client.Units;

/// <summary>How far a body can go when something stands in the way.</summary>
public partial class DynamicUnit
{
    /// <summary>Goes through everything, as all do but the player's own role: the server has led them around.</summary>
    public bool dontComputeCollision = true;

    /// <summary>The highest step it climbs.</summary>
    public float CanMoveHeight = 1;

    /// <summary>The room that it needs above the ground.</summary>
    public float ModelHeight = 1;

    /// <summary>The role runs against a wall.</summary>
    public bool isFaceToWall;

    /// <summary>How high above its feet the last wall ended.</summary>
    public float canWallUpHeight;

    /// <summary>How far it gets towards a point.</summary>
    /// <param name="doneAvoid">Slips along an obstacle right before it.</param>
    /// <param name="isAttacked">Counts also for bodies that otherwise go through everything.</param>
    public Vector3 TryMove(Vector3 target, out bool isBlocked, out bool isWall, bool doneAvoid, bool isAttacked)
    {
        isBlocked = isWall = false;
        return Unbuilt.Here(target);
    }
}
