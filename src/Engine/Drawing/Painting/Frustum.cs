using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>The space that a projection shows, as six planes that look inwards.</summary>
internal readonly struct Frustum
{
    private readonly Vector4 _left, _right, _bottom, _top, _near, _far;

    public Frustum(in Matrix4x4 projection)
    {
        var x = new Vector4(projection.M11, projection.M21, projection.M31, projection.M41);
        var y = new Vector4(projection.M12, projection.M22, projection.M32, projection.M42);
        var z = new Vector4(projection.M13, projection.M23, projection.M33, projection.M43);
        var w = new Vector4(projection.M14, projection.M24, projection.M34, projection.M44);
        (_left, _right, _bottom, _top, _near, _far) = (w + x, w - x, w + y, w - y, w + z, w - z);
    }

    /// <summary>False only for boxes that are surely outside.</summary>
    public bool MaySee(in Bounds box) =>
        Reaches(_left, box) && Reaches(_right, box) && Reaches(_near, box) && Reaches(_bottom, box) && Reaches(_top, box) && Reaches(_far, box);

    private static bool Reaches(in Vector4 plane, in Bounds box)
    {
        var normal = new Vector3(plane.X, plane.Y, plane.Z);
        return Vector3.Dot(normal, box.Centre) + plane.W + Vector3.Dot(Vector3.Abs(normal), box.Extents) >= 0;
    }
}
