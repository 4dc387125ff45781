using System.Linq;
using System.Numerics;

namespace Orrin.Packer.Scenes;

/// <summary>What a light from far away sees of a scene: whatever lies behind something else there is in its shadow.</summary>
internal sealed class SunView
{
    private readonly int _size;
    private readonly float[] _depths;
    private readonly Vector3 _right;
    private readonly Vector3 _up;
    private readonly Vector3 _away;
    private readonly Vector2 _low;
    private readonly float _scale;

    /// <param name="towards">From the scene to the light.</param>
    /// <param name="width">Of the scene; its middle lies at 0.</param>
    public SunView(Vector3 towards, int size, float width)
    {
        _size = size;
        _away = -Vector3.Normalize(towards);
        _right = Vector3.Normalize(Vector3.Cross(MathF.Abs(_away.Y) > 0.99f ? Vector3.UnitZ : Vector3.UnitY, _away));
        _up = Vector3.Cross(_away, _right);
        Vector3[] corners = [.. new[] { -1, 1 }
            .SelectMany(x => new[] { -1, 1 }.SelectMany(z => new[] { 0f, 110 }.Select(y => new Vector3(x * width / 2, y, z * width / 2))))];
        _low = new(corners.Min(corner => Vector3.Dot(corner, _right)), corners.Min(corner => Vector3.Dot(corner, _up)));
        var high = new Vector2(corners.Max(corner => Vector3.Dot(corner, _right)), corners.Max(corner => Vector3.Dot(corner, _up)));
        _scale = size / MathF.Max(high.X - _low.X, high.Y - _low.Y);
        _depths = new float[size * size];
        Array.Fill(_depths, float.MaxValue);
    }

    /// <param name="isSolid">Tells by its place on the triangle, as the shares of b and c, whether there is something.</param>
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

    /// <summary>How much of the light arrives, 0 to 1, softly over some pixels.</summary>
    /// <param name="reach">Pixels to each side that take part.</param>
    public float Reaching(Vector3 place, float bias, int reach)
    {
        var seen = Project(place);
        var (column, row) = ((int)seen.X, (int)seen.Y);
        int lit = 0;
        for (int y = row - reach; y <= row + reach; y++)
            for (int x = column - reach; x <= column + reach; x++)
                if ((uint)x >= (uint)_size || (uint)y >= (uint)_size || _depths[y * _size + x] > seen.Z - bias)
                    lit++;
        return lit / (float)((2 * reach + 1) * (2 * reach + 1));
    }

    /// <summary>How far along the light's way the first thing lies that it meets there, seen from the middle of the scene.</summary>
    public float DepthAt(int column, int row) => _depths[row * _size + column];

    private Vector3 Project(Vector3 place) =>
        new((Vector3.Dot(place, _right) - _low.X) * _scale, (Vector3.Dot(place, _up) - _low.Y) * _scale, Vector3.Dot(place, _away));
}
