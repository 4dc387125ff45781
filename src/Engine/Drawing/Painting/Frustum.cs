using System.Numerics;

namespace Orrin.Engine.Drawing;

internal readonly struct Frustum(in Matrix4x4 projection)
{
    /// <summary>Left, bottom and near.</summary>
    private readonly Planes _low = new(projection, 1);

    /// <summary>Right, top and far.</summary>
    private readonly Planes _high = new(projection, -1);

    /// <summary>False only for boxes that are surely outside.</summary>
    public bool MaySee(in Bounds box) => Vector4.GreaterThanOrEqualAll(Vector4.Min(_low.Reach(box), _high.Reach(box)), Vector4.Zero);

    /// <summary>
    /// Three planes with inward normals, one in each lane of four vectors, so that one sum tests all. The last lane is redundant.
    /// </summary>
    private readonly struct Planes(in Matrix4x4 projection, float side)
    {
        private readonly Vector4 _x = Of(projection.X, side), _y = Of(projection.Y, side),
            _z = Of(projection.Z, side), _w = Of(projection.W, side);

        /// <summary>How far the box reaches to the inner side of each.</summary>
        public Vector4 Reach(in Bounds box) =>
            _x * box.Centre.X + _y * box.Centre.Y + _z * box.Centre.Z + _w
            + Vector4.Abs(_x) * box.Extents.X + Vector4.Abs(_y) * box.Extents.Y + Vector4.Abs(_z) * box.Extents.Z;

        private static Vector4 Of(Vector4 row, float side) => new Vector4(row.W) + row * side;
    }
}
