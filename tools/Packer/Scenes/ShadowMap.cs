using System.Linq;
using System.Numerics;

namespace Orrin.Packer.Scenes;

/// <summary>The shadow map of a distant light: the depth of the first surface that the light meets at each pixel.</summary>
internal sealed class ShadowMap
{
    private readonly int _size;
    private readonly float[] _depths;
    private readonly Vector3 _right;
    private readonly Vector3 _up;
    private readonly Vector3 _direction;
    private readonly Vector2 _origin;
    private readonly float _scale;

    /// <param name="towards">The direction from the scene to the light.</param>
    /// <param name="width">The width of the scene, whose centre is at 0.</param>
    public ShadowMap(Vector3 towards, int size, float width)
    {
        _size = size;
        _direction = -Vector3.Normalize(towards);
        _right = Vector3.Normalize(Vector3.Cross(MathF.Abs(_direction.Y) > 0.99f ? Vector3.UnitZ : Vector3.UnitY, _direction));
        _up = Vector3.Cross(_direction, _right);
        Vector3[] corners = [.. new[] { -1, 1 }
            .SelectMany(x => new[] { -1, 1 }.SelectMany(z => new[] { 0f, 110 }.Select(y => new Vector3(x * width / 2, y, z * width / 2))))];
        _origin = new(corners.Min(corner => Vector3.Dot(corner, _right)), corners.Min(corner => Vector3.Dot(corner, _up)));
        var high = new Vector2(corners.Max(corner => Vector3.Dot(corner, _right)), corners.Max(corner => Vector3.Dot(corner, _up)));
        _scale = size / MathF.Max(high.X - _origin.X, high.Y - _origin.Y);
        _depths = new float[size * size];
        Array.Fill(_depths, float.MaxValue);
    }

    /// <param name="isSolid">Whether a point of the triangle is solid, by the weights of b and c.</param>
    public void Draw(Vector3 a, Vector3 b, Vector3 c, Func<float, float, bool>? isSolid = null)
    {
        Vector3 pa = Project(a), pb = Project(b), pc = Project(c);
        float area = (pb.X - pa.X) * (pc.Y - pa.Y) - (pc.X - pa.X) * (pb.Y - pa.Y);
        if (MathF.Abs(area) < 1e-6f)
            return;
        int left = Math.Max(0, (int)MathF.Ceiling(MathF.Min(pa.X, MathF.Min(pb.X, pc.X)) - 0.5f)),
            right = Math.Min(_size - 1, (int)(MathF.Max(pa.X, MathF.Max(pb.X, pc.X)) - 0.5f));
        int low = Math.Max(0, (int)MathF.Ceiling(MathF.Min(pa.Y, MathF.Min(pb.Y, pc.Y)) - 0.5f)),
            high = Math.Min(_size - 1, (int)(MathF.Max(pa.Y, MathF.Max(pb.Y, pc.Y)) - 0.5f));
        for (int y = low; y <= high; y++)
            for (int x = left; x <= right; x++)
            {
                float u = x + 0.5f - pa.X, v = y + 0.5f - pa.Y;
                float second = (u * (pc.Y - pa.Y) - (pc.X - pa.X) * v) / area, third = ((pb.X - pa.X) * v - u * (pb.Y - pa.Y)) / area;
                if (second < 0 || third < 0 || second + third > 1)
                    continue;
                float depth = pa.Z + (pb.Z - pa.Z) * second + (pc.Z - pa.Z) * third;
                ref float nearest = ref _depths[y * _size + x];
                if (depth < nearest && isSolid?.Invoke(second, third) != false)
                    nearest = depth;
            }
    }

    /// <summary>The share of the light that reaches a position, 0 to 1, averaged over some pixels.</summary>
    /// <param name="blurRadius">The number of pixels to each side that are averaged.</param>
    public float LightAt(Vector3 position, float bias, int blurRadius)
    {
        var projected = Project(position);
        var (column, row) = ((int)projected.X, (int)projected.Y);
        int lit = 0;
        for (int y = row - blurRadius; y <= row + blurRadius; y++)
            for (int x = column - blurRadius; x <= column + blurRadius; x++)
                if ((uint)x >= (uint)_size || (uint)y >= (uint)_size || _depths[y * _size + x] > projected.Z - bias)
                    lit++;
        return lit / (float)((2 * blurRadius + 1) * (2 * blurRadius + 1));
    }

    /// <summary>
    /// The depth of the first surface at a pixel, along the light's direction from the origin. Without a surface it is
    /// <see cref="float.MaxValue"/>.
    /// </summary>
    public float DepthAt(int column, int row) => _depths[row * _size + column];

    private Vector3 Project(Vector3 position) =>
        new((Vector3.Dot(position, _right) - _origin.X) * _scale, (Vector3.Dot(position, _up) - _origin.Y) * _scale,
            Vector3.Dot(position, _direction));
}
