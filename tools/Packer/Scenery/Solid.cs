using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Scenery;

/// <summary>
/// Builds the mesh of a thing: surfaces out of the common material's strips, and leaves. y points upwards from the ground under its middle;
/// the front looks to −z. What lies close together is darker.
/// </summary>
internal sealed class Solid
{
    private const int Rays = 28;
    private const float Reach = 2.2f;

    private static readonly Vector3[] s_directions = SpreadDirections();

    private readonly List<Corner> _corners = [];
    private readonly List<int> _craft = [];
    private readonly List<int> _leaves = [];
    private readonly List<(Vector3 Place, float Strength)> _lamps = [];
    private Matrix4x4 _place = Matrix4x4.Identity;

    /// <summary>Every corner's colour, for parts that are not as bright as the rest.</summary>
    public Color Tint { get; set; } = Color.White;

    public Random Random { get; } = new(7);

    public IReadOnlyList<int> Craft => _craft;

    public IReadOnlyList<int> Leaves => _leaves;

    /// <summary>Where it lights its surroundings at night.</summary>
    public IReadOnlyList<(Vector3 Place, float Strength)> Lamps => _lamps;

    public Vector3 this[int corner] => _corners[corner].Place;

    public Vector2 UvOf(int corner) => _corners[corner].Uv;

    /// <summary>Builds a part as if the thing's middle were somewhere else.</summary>
    public void At(Vector3 place, float turn, Action build, float scale = 1)
    {
        var outer = _place;
        _place = Matrix4x4.CreateScale(scale) * Matrix4x4.CreateRotationY(turn * Angles.DegreesToRadians)
            * Matrix4x4.CreateTranslation(place) * outer;
        build();
        _place = outer;
    }

    public void At(float x, float y, float z, Action build) => At(new(x, y, z), 0, build);

    public void Lamp(Vector3 place, float strength = 1) => _lamps.Add((Vector3.Transform(place, _place), strength));

    /// <summary>A surface from the square (u, v): u to the right and v upwards, seen from its front.</summary>
    /// <param name="size">Width and height that the strip covers; heights beyond the strip's repeat by rows.</param>
    public void Sheet(Func<float, float, Vector3> shape, int columns, int rows, Strip strip, Color color, Vector2 size, bool smooth = true)
    {
        // The strip can't repeat upwards, so that rows which pass its end begin anew.
        int perRow = Math.Max(1, (int)MathF.Round(size.Y / strip.Height));
        rows = Math.Max(rows, perRow);
        rows = (rows + perRow - 1) / perRow * perRow;
        int cells = rows / perRow;
        float length = MathF.Max(1, size.X / strip.Length * 8) / 8;
        for (int band = 0; band < perRow; band++)
        {
            float from = band / (float)perRow, to = (band + 1f) / perRow;
            float part = Math.Min(1, size.Y / perRow / strip.Height), shift = band * 3 % 8 / 8f;
            Grid((u, v) => shape(u, float.Lerp(from, to, v)), columns, cells,
                (u, v) => new(u * length + shift, strip.V(v * part)), color, smooth, _craft);
        }
    }

    /// <summary>Four corners, seen from the front: bottom left, top left, top right, bottom right.</summary>
    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Strip strip, Color color, float cell = 2.5f)
    {
        var size = new Vector2(MathF.Max(Vector3.Distance(a, d), Vector3.Distance(b, c)),
            MathF.Max(Vector3.Distance(a, b), Vector3.Distance(d, c)));
        Sheet((u, v) => Vector3.Lerp(Vector3.Lerp(a, d, u), Vector3.Lerp(b, c, u), v), Cells(size.X, cell), Cells(size.Y, cell),
            strip, color, size, smooth: false);
    }

    /// <summary>An upright box that stands on its place.</summary>
    /// <param name="hasBack">What hangs on a wall needs none, and a camera within the wall would see it.</param>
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

    /// <summary>A round thing along a way, such as a post, a trunk or a jar.</summary>
    public void Tube(ReadOnlySpan<(Vector3 Centre, float Radius)> rings, int sides, Strip strip, Color color, bool closed = true)
    {
        var way = rings.ToArray();
        float length = 0;
        for (int i = 1; i < way.Length; i++)
            length += Vector3.Distance(way[i].Centre, way[i - 1].Centre);
        float widest = way.Max(ring => ring.Radius);
        Sheet((u, v) => OnTube(way, u, v), sides, way.Length - 1, strip, color, new(widest * MathF.Tau, Math.Min(length, strip.Height)));
        if (closed && way[^1].Radius > 0.01f)
            Sheet((u, v) => Vector3.Lerp(OnTube(way, u, 1), way[^1].Centre, v), sides, 1, strip, color, new(1, 0.3f), smooth: false);
    }

    public void Post(float radius, float height, Strip strip, Color color, int sides = 8) =>
        Tube([(Vector3.Zero, radius), (new(0, height, 0), radius * 0.92f)], sides, strip, color);

    /// <summary>A card with leaves on both sides. Its light is that of the whole crown around a middle.</summary>
    public void Leaf(Vector3 centre, Vector3 right, Vector3 up, Rect picture, Color color, Vector3 crown, float shade = 1)
    {
        int first = _corners.Count;
        ReadOnlySpan<Vector2> corners = [new(-1, -1), new(-1, 1), new(1, 1), new(1, -1)];
        foreach (var corner in corners)
        {
            var place = centre + right * corner.X + up * corner.Y;
            var normal = Vector3.Normalize(Vector3.Normalize(place - crown) + new Vector3(0, 0.35f, 0));
            var uv = new Vector2(picture.X + (corner.X + 1) / 2 * picture.Width, picture.Y + (corner.Y + 1) / 2 * picture.Height);
            Add(place, normal, uv, color, shade);
        }
        _leaves.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
    }

    /// <summary>
    /// The mesh with what blocks light from all sides painted into its colours. Leaves come last, with a material of their own.
    /// </summary>
    public Mesh Build(string name)
    {
        Shade();
        return new(name)
        {
            Positions = [.. _corners.Select(corner => corner.Place)],
            Normals = [.. _corners.Select(corner => corner.Normal)],
            Uv = [.. _corners.Select(corner => corner.Uv)],
            Colors = [.. _corners.Select(corner => corner.Color)],
            SubMeshes = [.. new[] { _craft, _leaves }.Where(part => part.Count > 0).Select(part => part.ToArray())],
        };
    }

    private static int Cells(float length, float cell) => Math.Clamp((int)MathF.Ceiling(length / cell), 1, 12);

    private static Vector3 OnTube((Vector3 Centre, float Radius)[] way, float u, float v)
    {
        float at = v * (way.Length - 1);
        int ring = Math.Min((int)at, way.Length - 2);
        var (a, b) = (way[ring], way[ring + 1]);
        var along = Vector3.Normalize(way[^1].Centre - way[0].Centre);
        var side = Vector3.Normalize(MathF.Abs(along.Y) > 0.9f ? Vector3.Cross(along, Vector3.UnitZ) : Vector3.Cross(along, Vector3.UnitY));
        var (sine, cosine) = MathF.SinCos(u * MathF.Tau);
        return Vector3.Lerp(a.Centre, b.Centre, at - ring)
            + (side * cosine + Vector3.Cross(side, along) * sine) * float.Lerp(a.Radius, b.Radius, at - ring);
    }

    private void Grid(Func<float, float, Vector3> shape, int columns, int rows, Func<float, float, Vector2> uv,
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
                    Add(a, normal, uv(left, low), color);
                    Add(b, normal, uv(left, high), color);
                    Add(c, normal, uv(right, high), color);
                    Add(d, normal, uv(right, low), color);
                    AddCell(triangles, first, first + 1, first + 2, first + 3);
                }
            return;
        }

        int start = _corners.Count;
        const float step = 0.002f;
        for (int row = 0; row <= rows; row++)
            for (int column = 0; column <= columns; column++)
            {
                var (u, v) = (column / (float)columns, row / (float)rows);
                var right = shape(Math.Min(1, u + step), v) - shape(Math.Max(0, u - step), v);
                var up = shape(u, Math.Min(1, v + step)) - shape(u, Math.Max(0, v - step));
                if (right.LengthSquared() < 1e-12f)
                    right = shape(Math.Min(1, u + step), v * 0.98f + 0.01f) - shape(Math.Max(0, u - step), v * 0.98f + 0.01f);
                var normal = Vector3.Cross(up, right);
                Add(shape(u, v), normal.LengthSquared() < 1e-16f ? Vector3.UnitY : Vector3.Normalize(normal), uv(u, v), color);
            }

        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
            {
                int a = start + row * (columns + 1) + column, b = a + columns + 1;
                AddCell(triangles, a, b, b + 1, a + 1);
            }
    }

    private void AddCell(List<int> triangles, int a, int b, int c, int d)
    {
        if (Area(a, b, c) > 1e-7f)
            triangles.AddRange([a, b, c]);
        if (Area(a, c, d) > 1e-7f)
            triangles.AddRange([a, c, d]);
    }

    private float Area(int a, int b, int c) => Vector3.Cross(this[b] - this[a], this[c] - this[a]).Length();

    private void Add(Vector3 place, Vector3 normal, Vector2 uv, Color color, float shade = 1) =>
        _corners.Add(new(Vector3.Transform(place, _place),
            Vector3.Normalize(Vector3.TransformNormal(normal, _place)), uv, color * Tint, shade));

    private void Shade()
    {
        // The ground takes part, and leaves let half of the light through.
        const float ground = 40;
        Vector3[] corners =
        [
            .. _craft.Select(corner => this[corner]), .. _leaves.Where((_, i) => i % 12 < 6).Select(corner => this[corner]),
            new(-ground, -0.02f, -ground), new(-ground, -0.02f, ground), new(ground, -0.02f, ground), new(-ground, -0.02f, -ground),
            new(ground, -0.02f, ground), new(ground, -0.02f, -ground),
        ];
        var blockers = new Triangles(corners);
        var isLeaf = new bool[_corners.Count];
        _leaves.ForEach(corner => isLeaf[corner] = true);
        var shaded = new Color[_corners.Count];
        Parallel.For(0, shaded.Length, i => shaded[i] = isLeaf[i]
            ? _corners[i].Shaded(1)
            : _corners[i].Shaded(LightAt(blockers, _corners[i])).Bright(WeatherAt(_corners[i].Place)));
        for (int i = 0; i < shaded.Length; i++)
            _corners[i] = _corners[i] with { Color = shaded[i] };
    }

    /// <summary>Wide stains hide that surfaces repeat their picture.</summary>
    private static float WeatherAt(Vector3 place) => 1 + 0.16f * Curves.Noise(place * new Vector3(0.3f, 0.5f, 0.3f)) - 0.04f;

    private static float LightAt(Triangles blockers, Corner corner)
    {
        var side = Vector3.Normalize(
            MathF.Abs(corner.Normal.Y) > 0.9f ? Vector3.Cross(corner.Normal, Vector3.UnitX) : Vector3.Cross(corner.Normal, Vector3.UnitY));
        var other = Vector3.Cross(corner.Normal, side);
        float light = 0;
        foreach (var direction in s_directions)
        {
            var ray = side * direction.X + other * direction.Y + corner.Normal * direction.Z;
            light += blockers.Cast(corner.Place + corner.Normal * 0.06f + ray * 0.02f, ray, Reach) / Reach;
        }
        return light / Rays;
    }

    private static Vector3[] SpreadDirections()
    {
        var directions = new Vector3[Rays];
        for (int i = 0; i < Rays; i++)
        {
            float height = MathF.Sqrt((i + 0.5f) / Rays), angle = i * 2.399963f, radius = MathF.Sqrt(1 - height * height);
            directions[i] = new(MathF.Cos(angle) * radius, MathF.Sin(angle) * radius, height);
        }
        return directions;
    }

    private readonly record struct Corner(Vector3 Place, Vector3 Normal, Vector2 Uv, Color Color, float Shade)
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
