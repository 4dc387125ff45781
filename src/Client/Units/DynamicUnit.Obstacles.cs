using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Units;

/// <summary>Collisions with obstacles.</summary>
public partial class DynamicUnit
{
    /// <summary>
    /// How far ahead it checks for an obstacle to slide along. Longer moves are checked in steps of at least this length.
    /// </summary>
    private const float ProbeDistance = 0.3f;

    private const float SideStepLength = 1;

    /// <summary>Walks through obstacles. True for all but the player's role, since the server has already led them around.</summary>
    public bool dontComputeCollision = true;

    /// <summary>
    /// The distance from a building's centre to its walls, where attackers stop; 0 for characters, whose size is part of an attack's range.
    /// </summary>
    public float WallRadius => collisionSize > 1 ? collisionSize : 0;

    /// <summary>The highest step that it can climb.</summary>
    public float CanMoveHeight = 1;

    /// <summary>The clearance that it needs above the ground.</summary>
    public float ModelHeight = 1;

    /// <summary>Whether the role runs against a wall that it can run up. Always false: the scene reports no such walls.</summary>
    public bool isFaceToWall;

    /// <summary>The height of that wall's top above its feet. Always 0, for the same reason.</summary>
    public float canWallUpHeight;

    /// <summary>Returns the point that it can reach towards a target. It may get up to one step beyond the target.</summary>
    /// <param name="doneAvoid">Slides along an obstacle right in front of it.</param>
    /// <param name="isAttacked">Checks for obstacles even if the unit normally ignores them.</param>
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
        if (doneAvoid && !CanMoveTo(position + direction * ProbeDistance, out isWall))
        {
            isBlocked = true;
            if (isWall)
                return position;
            if (FindSideStep(direction, out isWall) is { } sideStep)
                return sideStep;
        }

        var step = direction * Math.Max(radius, ProbeDistance);
        var reached = position;
        while (true)
        {
            var next = reached + step;
            if (!CanMoveTo(next, out isWall))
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

    /// <summary>Whether a unit of this size can move from one point to the next in its scene.</summary>
    /// <param name="diffHeight">The height of the top of a high wall in between; else 0.</param>
    public bool IsValidForWalk(Vector3 source, Vector3 destination, float canMoveHeight, int collisionSize, float modelHeight,
        out bool isWall, out float diffHeight)
    {
        (isWall, diffHeight) = (false, 0);
        return scene?.IsValidForWalk(source, destination, canMoveHeight, collisionSize, modelHeight, out isWall, out diffHeight) == true;
    }

    /// <summary>Blocks or frees its cells on the map, such as those of a gate.</summary>
    public void SetCustomCollision(bool value)
    {
        if (grids is null)
            return;
        GameScene.mapPath?.SetDynamicCollisionForStatic(grids, isRemove: !value);
        isCollider = value;
    }

    private Vector3? FindSideStep(Vector3 direction, out bool isWall)
    {
        var alongZ = position + new Vector3(0, 0, SignOf(direction.Z) * SideStepLength);
        if (CanMoveTo(alongZ, out isWall))
            return alongZ;
        var alongX = position + new Vector3(SignOf(direction.X) * SideStepLength, 0, 0);
        return CanMoveTo(alongX, out isWall) ? alongX : null;
    }

    private static int SignOf(float value) => MathF.Abs(value) < 0.001f ? 0 : MathF.Sign(value);

    private bool CanMoveTo(Vector3 point, out bool isWall)
    {
        bool can = IsValidForWalk(position, point, CanMoveHeight, collisionSize, ModelHeight, out isWall, out float wallTop);
        if (isWall)
            canWallUpHeight = wallTop - position.Y;
        return can;
    }
}
