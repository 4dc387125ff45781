using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Scenery;

/// <summary>
/// Builds the mesh of a prop from surfaces with strips of the shared texture, and from leaves. Its origin is on the ground below its
/// centre, and its front faces −z.
/// </summary>
internal sealed class Solid
{
    private const int RayCount = 28;
    private const float OcclusionDistance = 2.2f;

    private static readonly Vector3[] s_rayDirections = MakeRayDirections();

    private readonly List<Corner> _corners = [];
    private readonly List<int> _craft = [];
    private readonly List<int> _leaves = [];
    private readonly List<(Vector3 Position, float Strength)> _lamps = [];
    private Matrix4x4 _transform = Matrix4x4.Identity;

    public Random Random { get; } = new(7);

    public IReadOnlyList<int> Craft => _craft;

    public IReadOnlyList<int> Leaves => _leaves;

    /// <summary>The lights that it casts on its surroundings at night.</summary>
    public IReadOnlyList<(Vector3 Position, float Strength)> Lamps => _lamps;

    public Vector3 this[int corner] => _corners[corner].Position;

    public Vector2 UvOf(int corner) => _corners[corner].Uv;

    /// <summary>Builds a part in a coordinate system of its own.</summary>
    public void At(Vector3 position, float degrees, Action build, float scale = 1)
    {
        var parentTransform = _transform;
        _transform = Matrix4x4.CreateScale(scale) * Matrix4x4.CreateRotationY(degrees * Angles.DegreesToRadians)
            * Matrix4x4.CreateTranslation(position) * parentTransform;
        build();
        _transform = parentTransform;
    }

    public void At(float x, float y, float z, Action build) => At(new(x, y, z), 0, build);

    public void Lamp(Vector3 position, float strength = 1) => _lamps.Add((Vector3.Transform(position, _transform), strength));

    /// <summary>Adds a parametric surface. u and v go from 0 to 1, to the right and upwards as seen from its front.</summary>
    /// <param name="size">The width and height for which the texture is laid out. Upwards, the strip can repeat in bands.</param>
    public void Sheet(Func<float, float, Vector3> shape, int columns, int rows, Strip strip, Color color, Vector2 size, bool smooth = true)
    {
        // In the texture, another strip lies above this one. So a high surface is divided into bands, and each shows the strip from its
        // lower edge.
        int bandCount = Math.Max(1, (int)MathF.Round(size.Y / strip.Height));
        rows = Math.Max(rows, bandCount);
        rows = (rows + bandCount - 1) / bandCount * bandCount;
        int rowsPerBand = rows / bandCount;
        float length = MathF.Max(1, size.X / strip.Length * 8) / 8;
        for (int band = 0; band < bandCount; band++)
        {
            float from = band / (float)bandCount, to = (band + 1f) / bandCount;
            float stripFraction = Math.Min(1, size.Y / bandCount / strip.Height), shift = band * 3 % 8 / 8f;
            AddGrid((u, v) => shape(u, float.Lerp(from, to, v)), columns, rowsPerBand,
                (u, v) => new(u * length + shift, strip.V(v * stripFraction)), color, smooth, _craft);
        }
    }

    /// <summary>Four corners, seen from the front: bottom left, top left, top right, bottom right.</summary>
    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Strip strip, Color color, float cell = 2.5f)
    {
        var size = new Vector2(MathF.Max(Vector3.Distance(a, d), Vector3.Distance(b, c)),
            MathF.Max(Vector3.Distance(a, b), Vector3.Distance(d, c)));
        Sheet((u, v) => Vector3.Lerp(Vector3.Lerp(a, d, u), Vector3.Lerp(b, c, u), v), CellCount(size.X, cell), CellCount(size.Y, cell),
            strip, color, size, smooth: false);
    }

    /// <summary>An upright box that stands on the origin.</summary>
    /// <param name="hasBack">False for what hangs on a wall: if the camera gets into the wall, it would see the back.</param>
    public void Box(float width, float height, float depth, Strip strip, Color color, float taper = 0, bool hasBottom = false,
        Strip? top = null, bool hasBack = true)
    {
        var (x, z) = (width / 2, depth / 2);
        var (tx, tz) = (x - taper, z - taper);
        Quad(new(-x, 0, -z), new(-tx, height, -tz), new(tx, height, -tz), new(x, 0, -z), strip, color);
        Quad(new(x, 0, -z), new(tx, height, -tz), new(tx, height, tz), new(x, 0, z), strip, color);
        if (hasBack)
            Quad(new(x, 0, z), new(tx, height, tz), new(-tx, height, tz), new(-x, 0, z), strip, color);
        Quad(new(-x, 0, z), new(-tx, height, tz), new(-tx, height, -tz), new(-x, 0, -z), strip, color);
        Quad(new(-tx, height, -tz), new(-tx, height, tz), new(tx, height, tz), new(tx, height, -tz), top ?? strip, color);
        if (hasBottom)
            Quad(new(-x, 0, z), new(-x, 0, -z), new(x, 0, -z), new(x, 0, z), strip, color);
    }

    /// <summary>A tube through rings, such as a post, a trunk or a jar.</summary>
    /// <param name="closed">Whether the last ring is closed. The first one never is.</param>
    public void Tube(ReadOnlySpan<(Vector3 Centre, float Radius)> rings, int sides, Strip strip, Color color, bool closed = true)
    {
        var path = rings.ToArray();
        float length = 0;
        for (int i = 1; i < path.Length; i++)
            length += Vector3.Distance(path[i].Centre, path[i - 1].Centre);
        float maxRadius = path.Max(ring => ring.Radius);
        Sheet((u, v) => PointOnTube(path, u, v), sides, path.Length - 1, strip, color,
            new(maxRadius * MathF.Tau, Math.Min(length, strip.Height)));
        if (closed && path[^1].Radius > 0.01f)
            Sheet((u, v) => Vector3.Lerp(PointOnTube(path, u, 1), path[^1].Centre, v), sides, 1, strip, color, new(1, 0.3f), smooth: false);
    }

    public void Post(float radius, float height, Strip strip, Color color, int sides = 8) =>
        Tube([(Vector3.Zero, radius), (new(0, height, 0), radius * 0.92f)], sides, strip, color);

    /// <summary>
    /// A card with leaves on both sides. Its normals point away from the centre of the crown, so that a tree is lit as a whole.
    /// </summary>
    public void Leaf(Vector3 centre, Vector3 right, Vector3 up, Rect picture, Color color, Vector3 crownCentre, float shade = 1)
    {
        int first = _corners.Count;
        ReadOnlySpan<Vector2> corners = [new(-1, -1), new(-1, 1), new(1, 1), new(1, -1)];
        foreach (var corner in corners)
        {
            var position = centre + right * corner.X + up * corner.Y;
            var normal = Vector3.Normalize(Vector3.Normalize(position - crownCentre) + new Vector3(0, 0.35f, 0));
            var uv = new Vector2(picture.X + (corner.X + 1) / 2 * picture.Width, picture.Y + (corner.Y + 1) / 2 * picture.Height);
            AddCorner(position, normal, uv, color, shade);
        }
        _leaves.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
    }

    /// <summary>
    /// The mesh, with ambient occlusion in the vertex colours of everything but leaves. Leaves come last, as a submesh with a material of
    /// their own.
    /// </summary>
    public Mesh Build(string name)
    {
        Shade();
        return new(name)
        {
            Positions = [.. _corners.Select(corner => corner.Position)],
            Normals = [.. _corners.Select(corner => corner.Normal)],
            Uv = [.. _corners.Select(corner => corner.Uv)],
            Colors = [.. _corners.Select(corner => corner.Color)],
            SubMeshes = [.. new[] { _craft, _leaves }.Where(part => part.Count > 0).Select(part => part.ToArray())],
        };
    }

    private static int CellCount(float length, float cell) => Math.Clamp((int)MathF.Ceiling(length / cell), 1, 12);

    private static Vector3 PointOnTube((Vector3 Centre, float Radius)[] path, float u, float v)
    {
        float ringPosition = v * (path.Length - 1);
        int ring = Math.Min((int)ringPosition, path.Length - 2);
        var (a, b) = (path[ring], path[ring + 1]);
        var axis = Vector3.Normalize(path[^1].Centre - path[0].Centre);
        var side = Vector3.Normalize(MathF.Abs(axis.Y) > 0.9f ? Vector3.Cross(axis, Vector3.UnitZ) : Vector3.Cross(axis, Vector3.UnitY));
        var (sine, cosine) = MathF.SinCos(u * MathF.Tau);
        return Vector3.Lerp(a.Centre, b.Centre, ringPosition - ring)
            + (side * cosine + Vector3.Cross(side, axis) * sine) * float.Lerp(a.Radius, b.Radius, ringPosition - ring);
    }

    private void AddGrid(Func<float, float, Vector3> shape, int columns, int rows, Func<float, float, Vector2> uv,
        Color color, bool smooth, List<int> triangles)
    {
        if (!smooth)
        {
            // Flat faces keep their edges.
            for (int row = 0; row < rows; row++)
                for (int column = 0; column < columns; column++)
                {
                    var (left, right) = (column / (float)columns, (column + 1f) / columns);
                    var (low, high) = (row / (float)rows, (row + 1f) / rows);
                    int first = _corners.Count;
                    var (a, b, c, d) = (shape(left, low), shape(left, high), shape(right, high), shape(right, low));
                    var normal = Vector3.Cross(c - a, d - b);
                    normal = normal.LengthSquared() < 1e-12f ? Vector3.UnitY : Vector3.Normalize(normal);
                    AddCorner(a, normal, uv(left, low), color);
                    AddCorner(b, normal, uv(left, high), color);
                    AddCorner(c, normal, uv(right, high), color);
                    AddCorner(d, normal, uv(right, low), color);
                    AddQuad(triangles, first, first + 1, first + 2, first + 3);
                }
            return;
        }

        int start = _corners.Count;
        const float uvStep = 0.002f;
        for (int row = 0; row <= rows; row++)
            for (int column = 0; column <= columns; column++)
            {
                var (u, v) = (column / (float)columns, row / (float)rows);
                var right = shape(Math.Min(1, u + uvStep), v) - shape(Math.Max(0, u - uvStep), v);
                var up = shape(u, Math.Min(1, v + uvStep)) - shape(u, Math.Max(0, v - uvStep));
                if (right.LengthSquared() < 1e-12f)
                    right = shape(Math.Min(1, u + uvStep), v * 0.98f + 0.01f) - shape(Math.Max(0, u - uvStep), v * 0.98f + 0.01f);
                var normal = Vector3.Cross(up, right);
                AddCorner(shape(u, v), normal.LengthSquared() < 1e-16f ? Vector3.UnitY : Vector3.Normalize(normal), uv(u, v), color);
            }

        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
            {
                int a = start + row * (columns + 1) + column, b = a + columns + 1;
                AddQuad(triangles, a, b, b + 1, a + 1);
            }
    }

    private void AddQuad(List<int> triangles, int a, int b, int c, int d)
    {
        if (Area(a, b, c) > 1e-7f)
            triangles.AddRange([a, b, c]);
        if (Area(a, c, d) > 1e-7f)
            triangles.AddRange([a, c, d]);
    }

    private float Area(int a, int b, int c) => Vector3.Cross(this[b] - this[a], this[c] - this[a]).Length();

    private void AddCorner(Vector3 position, Vector3 normal, Vector2 uv, Color color, float shade = 1) =>
        _corners.Add(new(Vector3.Transform(position, _transform),
            Vector3.Normalize(Vector3.TransformNormal(normal, _transform)), uv, color, shade));

    private void Shade()
    {
        // The ground blocks light, too. Of the leaves' cards, only every other one does.
        const float groundEdge = 40;
        Vector3[] corners =
        [
            .. _craft.Select(corner => this[corner]), .. _leaves.Where((_, i) => i % 12 < 6).Select(corner => this[corner]),
            new(-groundEdge, -0.02f, -groundEdge), new(-groundEdge, -0.02f, groundEdge), new(groundEdge, -0.02f, groundEdge),
            new(-groundEdge, -0.02f, -groundEdge), new(groundEdge, -0.02f, groundEdge), new(groundEdge, -0.02f, -groundEdge),
        ];
        var blockers = new Triangles(corners);
        var isLeaf = new bool[_corners.Count];
        _leaves.ForEach(corner => isLeaf[corner] = true);
        var shaded = new Color[_corners.Count];
        Parallel.For(0, shaded.Length, i => shaded[i] = isLeaf[i]
            ? _corners[i].Shaded(1)
            : _corners[i].Shaded(LightAt(blockers, _corners[i])).Bright(WeatherAt(_corners[i].Position)));
        for (int i = 0; i < shaded.Length; i++)
            _corners[i] = _corners[i] with { Color = shaded[i] };
    }

    /// <summary>Large stains hide that the texture repeats.</summary>
    private static float WeatherAt(Vector3 position) => 1 + 0.16f * Curves.Noise(position * new Vector3(0.3f, 0.5f, 0.3f)) - 0.04f;

    private static float LightAt(Triangles blockers, Corner corner)
    {
        var tangent = Vector3.Normalize(
            MathF.Abs(corner.Normal.Y) > 0.9f ? Vector3.Cross(corner.Normal, Vector3.UnitX) : Vector3.Cross(corner.Normal, Vector3.UnitY));
        var bitangent = Vector3.Cross(corner.Normal, tangent);
        float light = 0;
        foreach (var direction in s_rayDirections)
        {
            var ray = tangent * direction.X + bitangent * direction.Y + corner.Normal * direction.Z;
            light += blockers.Cast(corner.Position + corner.Normal * 0.06f + ray * 0.02f, ray, OcclusionDistance) / OcclusionDistance;
        }
        return light / RayCount;
    }

    private static Vector3[] MakeRayDirections()
    {
        var directions = new Vector3[RayCount];
        for (int i = 0; i < RayCount; i++)
        {
            float height = MathF.Sqrt((i + 0.5f) / RayCount), angle = i * 2.399963f, radius = MathF.Sqrt(1 - height * height);
            directions[i] = new(MathF.Cos(angle) * radius, MathF.Sin(angle) * radius, height);
        }
        return directions;
    }

    private readonly record struct Corner(Vector3 Position, Vector3 Normal, Vector2 Uv, Color Color, float Shade)
    {
        /// <summary>Shade keeps some colour, or it would look like dirt.</summary>
        public Color Shaded(float light)
        {
            light = Math.Clamp(light * 1.3f * Shade, 0, 1);
            var dark = new Color(0.52f, 0.46f, 0.46f);
            return Color.Lerp(Color * dark, Color, light).WithAlpha(Color.A);
        }
    }
}
