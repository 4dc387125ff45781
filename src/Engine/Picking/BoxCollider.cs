/*
 * Clips the ray against the two faces of each axis in turn, so that it is inside the box from the
 * last entry to the first exit.
 */
using System.Numerics;

namespace Orrin.Engine.Picking;

public sealed class BoxCollider : Collider
{
    public Vector3 Size { get; set; } = Vector3.One;

    protected override float? HitLocal(Vector3 origin, Vector3 direction)
    {
        float enter = 0, leave = float.PositiveInfinity;
        for (int axis = 0; axis < 3; axis++)
        {
            float half = MathF.Abs(Size[axis]) / 2;
            // A parallel ray never crosses these faces, and dividing by zero could give NaN.
            if (direction[axis] == 0)
            {
                if (MathF.Abs(origin[axis]) > half)
                    return null;
                continue;
            }

            float near = (-half - origin[axis]) / direction[axis], far = (half - origin[axis]) / direction[axis];
            enter = MathF.Max(enter, MathF.Min(near, far));
            leave = MathF.Min(leave, MathF.Max(near, far));
        }

        // A start inside leaves enter at 0, which is no hit. With size 1, a ray from z = -3 along
        // +Z gives 2.5.
        return enter > 0 && enter <= leave ? enter : null;
    }
}
