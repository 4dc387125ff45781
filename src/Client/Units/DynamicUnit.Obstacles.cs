using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Units;

/// <summary>How far a body can go when something stands in the way.</summary>
public partial class DynamicUnit
{
    /// <summary>How far ahead it looks before it slips along something.</summary>
    private const float Feeler = 0.3f;

    private const float SideStep = 1;

    /// <summary>Goes through everything, as all do but the player's own role: the server has led them around.</summary>
    public bool dontComputeCollision = true;

    /// <summary>
    /// So far from its middle a building has walls, before which one stands. A person's own size is in the reach of a blow.
    /// </summary>
    public float Walls => collisionSize > 1 ? collisionSize : 0;

    /// <summary>The highest step it climbs.</summary>
    public float CanMoveHeight = 1;

    /// <summary>The room that it needs above the ground.</summary>
    public float ModelHeight = 1;

    /// <summary>The role runs against a wall.</summary>
    public bool isFaceToWall;

    /// <summary>How high above its feet the last wall ended.</summary>
    public float canWallUpHeight;

    /// <summary>How far it gets towards a point; up to its radius beyond that.</summary>
    /// <param name="doneAvoid">Slips along an obstacle right before it.</param>
    /// <param name="isAttacked">Counts also for bodies that otherwise go through everything.</param>
    public Vector3 TryMove(Vector3 target, out bool isBlocked, out bool isWall, bool doneAvoid, bool isAttacked)
    {
        isBlocked = isWall = false;
        if (dontComputeCollision && !isAttacked)
            return target;
        target.Y = GroundAt(target);
        float distance = MathUtils.Distance2D(position, target);
        if (distance < 0.01f)
            return target;

        var direction = MathUtils.ComputerDirection(target, position);
        if (doneAvoid && !CanGo(position + direction * Feeler, out isWall))
        {
            isBlocked = true;
            if (isWall)
                return position;
            if (FindSideStep(direction, out isWall) is { } aside)
                return aside;
        }

        var step = direction * Math.Max(radius, Feeler);
        var reached = position;
        while (true)
        {
            var next = reached + step;
            if (!CanGo(next, out isWall))
            {
                isBlocked = true;
                return reached;
            }
            if (MathUtils.Distance2D(position, next) >= distance)
            {
                isBlocked = false;
                return next;
            }
            reached = next;
        }
    }

    /// <summary>Whether a body of these measures gets from one place to the next in its scene.</summary>
    /// <param name="diffHeight">Where a wall in the way ends.</param>
    public bool IsValidForWalk(Vector3 source, Vector3 destination, float canMoveHeight, int collisionSize, float modelHeight,
        out bool isWall, out float diffHeight)
    {
        (isWall, diffHeight) = (false, 0);
        return scene?.IsValidForWalk(source, destination, canMoveHeight, collisionSize, modelHeight, out isWall, out diffHeight) == true;
    }

    /// <summary>Shuts or opens the cells of a door or gate.</summary>
    public void SetCustomCollision(bool value)
    {
        if (grids is null)
            return;
        GameScene.mapPath?.SetDynamicCollisionForStatic(grids, isRemove: !value);
        isCollider = value;
    }

    /// <summary>A place beside it, along the axes of the grid; null when both are blocked.</summary>
    private Vector3? FindSideStep(Vector3 direction, out bool isWall)
    {
        var alongZ = position + new Vector3(0, 0, SignOf(direction.Z) * SideStep);
        if (CanGo(alongZ, out isWall))
            return alongZ;
        var alongX = position + new Vector3(SignOf(direction.X) * SideStep, 0, 0);
        return CanGo(alongX, out isWall) ? alongX : null;
    }

    private static int SignOf(float value) => MathF.Abs(value) < 0.001f ? 0 : MathF.Sign(value);

    private bool CanGo(Vector3 place, out bool isWall)
    {
        bool can = IsValidForWalk(position, place, CanMoveHeight, collisionSize, ModelHeight, out isWall, out float wallTop);
        if (isWall)
            canWallUpHeight = wallTop - position.Y;
        return can;
    }
}
