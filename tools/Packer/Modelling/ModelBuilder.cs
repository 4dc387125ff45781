using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Engine.Drawing;
using SkiaSharp;

namespace Orrin.Packer.Modelling;

/// <summary>A finished part of a model: its triangles, and the texture that belongs to them.</summary>
public sealed record BuiltModel(
    Vector3[] Positions, Vector3[] Normals, Vector2[] Uv, BoneWeight[] Weights, int[] Triangles, byte[] Picture);

/// <summary>
/// Makes a mesh with a texture out of patches. Light from all sides is baked into the texture, so that folds and joints are darker.
/// </summary>
public sealed class ModelBuilder
{
    /// <summary>Points for each cell in both directions, between which light and shape are interpolated.</summary>
    private const int Finer = 4;

    private const int Rays = 40;
    private const int Gap = 3;

    private static readonly Vector3[] s_directions = SpreadDirections();

    private readonly List<Patch> _patches = [];

    /// <summary>What shades the model without being part of it: a body under its hair.</summary>
    public List<Patch> Around { get; } = [];

    /// <summary>How far light from all sides is blocked.</summary>
    public float Reach { get; init; } = 0.45f;

    public IReadOnlyList<Patch> Patches => _patches;

    public void Add(Patch patch) => _patches.Add(patch);

    /// <param name="size">Width and height of the texture.</param>
    public BuiltModel Build(int size)
    {
        var sheets = _patches.ConvertAll(patch => new Sheet(patch));
        var around = Around.ConvertAll(patch => new Sheet(patch));
        BlendNormals(sheets);
        var blockers = new Triangles([.. sheets.Concat(around).Where(sheet => sheet.Patch.Shades).SelectMany(sheet => sheet.Corners())]);
        Parallel.ForEach(sheets, sheet => sheet.CatchLight(blockers, Reach, s_directions));
        LightJoints(sheets);
        sheets.ForEach(sheet => sheet.Round());
        var places = Arrange(sheets, size);

        using var picture = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        var pixels = new SKColor[size * size];
        Array.Fill(pixels, new(90, 80, 75));
        Parallel.For(0, sheets.Count, i => sheets[i].Draw(pixels, size, places[i], Gap));
        picture.Pixels = pixels;

        var built = new Output();
        for (int i = 0; i < sheets.Count; i++)
            built.Add(sheets[i], places[i], size);
        return built.Finish(picture.Encode(SKEncodedImageFormat.Png, 100).ToArray());
    }

    /// <summary>Patches that grow out of others take over the light of the surface that they leave.</summary>
    private static void BlendNormals(List<Sheet> sheets)
    {
        if (!sheets.Exists(sheet => sheet.Patch.Blend > 0))
            return;
        Parallel.ForEach(sheets.Where(sheet => sheet.Patch.Blend > 0), sheet =>
        {
            var others = sheets.Where(other => other != sheet).SelectMany(other => other.CornersWithNormals()).ToArray();
            var triangles = new Triangles([.. others.Select(corner => corner.Place)]);
            sheet.Follow(point => triangles.Nearest(point, sheet.Patch.Blend) is { } near
                ? (others[near.Triangle * 3].Normal + others[near.Triangle * 3 + 1].Normal + others[near.Triangle * 3 + 2].Normal,
                    1 - near.Distance / sheet.Patch.Blend)
                : (default, 0));
        });
        sheets.ForEach(sheet => sheet.TakeFollowed());
    }

    /// <summary>Where surfaces grow together there is no crack that could be dark.</summary>
    private static void LightJoints(List<Sheet> sheets)
    {
        var grown = sheets
            .Where(sheet => sheet.Patch.Blend > 0)
            .Select(sheet => (Sheet: sheet, Triangles: new Triangles([.. sheet.Corners()]))).ToArray();
        var all = grown.Length == 0 ? [] : sheets.Select(sheet => (Sheet: sheet, Triangles: new Triangles([.. sheet.Corners()]))).ToArray();
        Parallel.ForEach(sheets, sheet =>
        {
            foreach (var (other, triangles) in sheet.Patch.Blend > 0 ? all : grown)
                if (other != sheet)
                    sheet.Lighten(triangles, Math.Max(sheet.Patch.Blend, other.Patch.Blend));
        });
    }

    /// <summary>Gives each patch a rectangle of the texture, as large as they all fit.</summary>
    private static SKRectI[] Arrange(List<Sheet> sheets, int size)
    {
        for (float density = size * 4; ; density *= 0.97f)
            if (TryArrange(sheets, size, density) is { } places)
                return places;
    }

    private static SKRectI[]? TryArrange(List<Sheet> sheets, int size, float density)
    {
        var places = new SKRectI[sheets.Count];
        int x = 0, y = 0, height = 0;
        foreach (int i in Enumerable.Range(0, sheets.Count).OrderByDescending(i => sheets[i].Length * sheets[i].Patch.Detail))
        {
            var sheet = sheets[i];
            int width = Math.Max(3, (int)(sheet.Width * sheet.Patch.Detail * density)) + 2 * Gap,
                rows = Math.Max(3, (int)(sheet.Length * sheet.Patch.Detail * density)) + 2 * Gap;
            if (width > size)
                return null;
            if (x + width > size)
                (x, y, height) = (0, y + height, 0);
            if (y + rows > size)
                return null;
            places[i] = SKRectI.Create(x + Gap, y + Gap, width - 2 * Gap, rows - 2 * Gap);
            x += width;
            height = Math.Max(height, rows);
        }

        return places;
    }

    private static Vector3[] SpreadDirections()
    {
        var directions = new Vector3[Rays];
        for (int i = 0; i < Rays; i++)
        {
            // Evenly on a half ball around +z, denser where light counts more.
            float height = MathF.Sqrt((i + 0.5f) / Rays), angle = i * 2.399963f, radius = MathF.Sqrt(1 - height * height);
            directions[i] = new(MathF.Cos(angle) * radius, MathF.Sin(angle) * radius, height);
        }

        return directions;
    }

    private sealed class Output
    {
        private readonly List<Vector3> _positions = [];
        private readonly List<Vector3> _normals = [];
        private readonly List<Vector2> _uv = [];
        private readonly List<BoneWeight> _weights = [];
        private readonly List<int> _triangles = [];

        public void Add(Sheet sheet, SKRectI place, int size)
        {
            int first = _positions.Count;
            int columns = sheet.Patch.ColumnStops.Length, rows = sheet.Patch.RowStops.Length;
            for (int row = 0; row < rows; row++)
                for (int column = 0; column < columns; column++)
                {
                    var (point, normal, _) = sheet[column * Finer, row * Finer];
                    _positions.Add(point);
                    _normals.Add(normal);
                    // The outer pixels' middles lie on the patch's edges.
                    float x = place.Left + 0.5f + column / (columns - 1f) * (place.Width - 1),
                        y = place.Top + 0.5f + row / (rows - 1f) * (place.Height - 1);
                    _uv.Add(new(x / size, 1 - y / size));
                    _weights.Add(sheet.Patch.Skin.Weigh(point));
                }

            foreach (int corner in sheet.Cells())
                _triangles.Add(first + corner);
        }

        public BuiltModel Finish(byte[] picture) => new([.. _positions], [.. _normals], [.. _uv], [.. _weights], [.. _triangles], picture);
    }

    /// <summary>A patch, sampled.</summary>
    private sealed class Sheet
    {
        private readonly int _width;
        private readonly int _height;
        private readonly Vector3[] _points;
        private readonly Vector3[] _normals;
        private readonly float[] _light;
        private Vector3[]? _followed;

        public Sheet(Patch patch)
        {
            Patch = patch;
            _width = (patch.ColumnStops.Length - 1) * Finer + 1;
            _height = (patch.RowStops.Length - 1) * Finer + 1;
            _points = new Vector3[_width * _height];
            _normals = new Vector3[_points.Length];
            _light = new float[_points.Length];
            Array.Fill(_light, 1);
            Parallel.For(0, _height, row =>
            {
                for (int column = 0; column < _width; column++)
                    _points[row * _width + column] = patch.Shape(StopAt(patch.ColumnStops, column), StopAt(patch.RowStops, row));
            });
            Width = Enumerable.Range(0, _height).Max(row => Measure(row * _width, 1, _width));
            Length = Enumerable.Range(0, _width).Max(column => Measure(column, _width, _height));
            FindNormals();
        }

        public Patch Patch { get; }

        /// <summary>The longest way around.</summary>
        public float Width { get; }

        /// <summary>The longest way along.</summary>
        public float Length { get; }

        public (Vector3 Point, Vector3 Normal, float Light) this[int column, int row] =>
            (_points[row * _width + column], _normals[row * _width + column], _light[row * _width + column]);

        private bool IsRound => Enumerable.Range(0, _height)
            .All(row => Vector3.DistanceSquared(_points[row * _width], _points[(row + 1) * _width - 1]) < 1e-8f);

        /// <summary>The corners of the mesh's triangles, by their place in the mesh of this patch alone.</summary>
        public IEnumerable<int> Cells()
        {
            int columns = Patch.ColumnStops.Length, rows = Patch.RowStops.Length;
            for (int row = 0; row + 1 < rows; row++)
                for (int column = 0; column + 1 < columns; column++)
                {
                    int a = row * columns + column, b = a + 1, c = a + columns, d = c + 1;
                    var (pa, pb, pc, pd) = (Coarse(a), Coarse(b), Coarse(c), Coarse(d));
                    // The shorter diagonal keeps round things round; where both are alike, the two halves of a body mirror each other.
                    float first = Vector3.DistanceSquared(pa, pd), second = Vector3.DistanceSquared(pb, pc);
                    bool isAlike = MathF.Abs(first - second) < 0.04f * (first + second);
                    bool takesFirst = isAlike ? column < (columns - 1) / 2 : first < second;
                    int[] corners = takesFirst ? [a, b, d, a, d, c] : [a, b, c, b, d, c];
                    for (int i = 0; i < 6; i += 3)
                    {
                        var (p, q, r) = (Coarse(corners[i]), Coarse(corners[i + 1]), Coarse(corners[i + 2]));
                        var normal = Vector3.Cross(q - p, r - p);
                        if (normal.LengthSquared() < 1e-14f)
                            continue;
                        bool faces = Vector3.Dot(normal,
                            CoarseNormal(corners[i]) + CoarseNormal(corners[i + 1]) + CoarseNormal(corners[i + 2])) > 0;
                        yield return corners[i];
                        yield return corners[i + (faces ? 1 : 2)];
                        yield return corners[i + (faces ? 2 : 1)];
                    }
                }
        }

        public IEnumerable<Vector3> Corners() => Cells().Select(Coarse);

        public IEnumerable<(Vector3 Place, Vector3 Normal)> CornersWithNormals() =>
            Cells().Select(corner => (Coarse(corner), CoarseNormal(corner)));

        public void Follow(Func<Vector3, (Vector3 Normal, float Share)> find)
        {
            _followed = new Vector3[_points.Length];
            for (int i = 0; i < _points.Length; i++)
            {
                var (normal, share) = find(_points[i]);
                share = Curves.Smooth(0, 1, share);
                var other = normal.LengthSquared() > 0 ? Vector3.Normalize(normal) : _normals[i];
                _followed[i] = Vector3.Normalize(Vector3.Lerp(_normals[i], other, Vector3.Dot(other, _normals[i]) > -0.3f ? share : 0));
            }
        }

        public void TakeFollowed()
        {
            if (_followed != null)
                _followed.CopyTo(_normals, 0);
        }

        public void Round()
        {
            var (centre, share) = Patch.Rounded;
            for (int i = 0; share > 0 && i < _points.Length; i++)
                _normals[i] = Vector3.Normalize(Vector3.Lerp(_normals[i], Vector3.Normalize(_points[i] - centre), share));
        }

        public void CatchLight(Triangles blockers, float reach, Vector3[] directions)
        {
            // Light changes slowly: every other point is enough, the rest lies between.
            Parallel.For(0, _height / 2 + 1, half =>
            {
                int row = half * 2;
                for (int column = 0; column < _width; column += 2)
                    _light[row * _width + column] = LightAt(column, row, blockers, reach, directions);
                for (int column = 1; column < _width; column += 2)
                    _light[row * _width + column] = (_light[row * _width + column - 1] + _light[row * _width + column + 1]) / 2;
            });
            for (int row = 1; row < _height; row += 2)
                for (int column = 0; column < _width; column++)
                    _light[row * _width + column] = (_light[(row - 1) * _width + column] + _light[(row + 1) * _width + column]) / 2;
        }

        public void Lighten(Triangles other, float reach)
        {
            for (int i = 0; i < _points.Length; i++)
                if (other.Nearest(_points[i], reach) is { } near)
                    _light[i] = float.Lerp(_light[i], Math.Max(_light[i], 0.86f), Curves.Smooth(0, 0.7f, 1 - near.Distance / reach));
        }

        public void Draw(SKColor[] pixels, int size, SKRectI place, int gap)
        {
            for (int y = place.Top - gap; y < place.Bottom + gap; y++)
                for (int x = place.Left - gap; x < place.Right + gap; x++)
                {
                    float column = Math.Clamp((x - place.Left) / (place.Width - 1f), 0, 1) * (_width - 1);
                    float row = Math.Clamp((y - place.Top) / (place.Height - 1f), 0, 1) * (_height - 1);
                    pixels[y * size + x] = Shade(Find(column, row));
                }
        }

        private SKColor Shade(in Spot spot)
        {
            var color = Patch.Paint(spot);
            float dark = (1 - spot.Light) * Patch.Shade;
            // Shade is never grey: it turns towards a cool red-brown, as painters do it.
            var tint = new Vector3(1 - 0.95f * dark, 1 - 1.12f * dark, 1 - 1.02f * dark);
            float above = 0.96f + 0.07f * spot.Normal.Y;
            var lit = Vector3.Clamp(new Vector3(color.R, color.G, color.B) * Vector3.Max(tint, new(0.12f)) * above,
                Vector3.Zero, Vector3.One) * 255;
            return new((byte)lit.X, (byte)lit.Y, (byte)lit.Z);
        }

        private float LightAt(int column, int row, Triangles blockers, float reach, Vector3[] directions)
        {
            var normal = _normals[row * _width + column];
            var side = Vector3.Normalize(Vector3.Cross(normal, MathF.Abs(normal.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX));
            var other = Vector3.Cross(normal, side);
            // The cells are flatter than the shape; from below them it would all be dark.
            var from = OnCells(column, row) + normal * 0.008f;
            float sum = 0, all = 0;
            foreach (var direction in directions)
            {
                var ray = side * direction.X + other * direction.Y + normal * direction.Z;
                // More light comes from above.
                float weight = 1 + 0.6f * ray.Y;
                all += weight;
                sum += weight * MathF.Sqrt(blockers.Cast(from, ray, reach) / reach);
            }

            return sum / all;
        }

        private Spot Find(float column, float row)
        {
            int x = Math.Min((int)column, _width - 2), y = Math.Min((int)row, _height - 2);
            float across = column - x, along = row - y;
            int a = y * _width + x, c = a + _width;
            var place = Vector3.Lerp(Vector3.Lerp(_points[a], _points[a + 1], across),
                Vector3.Lerp(_points[c], _points[c + 1], across), along);
            var normal = Vector3.Normalize(Vector3.Lerp(Vector3.Lerp(_normals[a], _normals[a + 1], across),
                Vector3.Lerp(_normals[c], _normals[c + 1], across), along));
            float light = float.Lerp(float.Lerp(_light[a], _light[a + 1], across), float.Lerp(_light[c], _light[c + 1], across), along);
            return new(StopAt(Patch.ColumnStops, column), StopAt(Patch.RowStops, row), place, normal, light);
        }

        private static float StopAt(float[] stops, float place)
        {
            place /= Finer;
            int i = Math.Min((int)place, stops.Length - 2);
            return float.Lerp(stops[i], stops[i + 1], place - i);
        }

        private Vector3 Coarse(int corner) => _points[PlaceOf(corner)];

        private Vector3 CoarseNormal(int corner) => _normals[PlaceOf(corner)];

        private int PlaceOf(int corner)
        {
            int columns = Patch.ColumnStops.Length;
            return corner / columns * Finer * _width + corner % columns * Finer;
        }

        /// <summary>A sample's place on the mesh itself.</summary>
        private Vector3 OnCells(int column, int row)
        {
            int left = Math.Min(column / Finer * Finer, _width - 1 - Finer), top = Math.Min(row / Finer * Finer, _height - 1 - Finer);
            int a = top * _width + left, c = a + Finer * _width;
            float across = (column - left) / (float)Finer, along = (row - top) / (float)Finer;
            return Vector3.Lerp(Vector3.Lerp(_points[a], _points[a + Finer], across),
                Vector3.Lerp(_points[c], _points[c + Finer], across), along);
        }

        private float Measure(int first, int step, int count)
        {
            float length = 0;
            for (int i = 1; i < count; i++)
                length += Vector3.Distance(_points[first + (i - 1) * step], _points[first + i * step]);
            return length;
        }

        private void FindNormals()
        {
            bool isRound = IsRound;
            float outwards = 0;
            for (int row = 0; row < _height; row++)
            {
                var middle = Vector3.Zero;
                for (int column = 0; column < _width; column++)
                    middle += _points[row * _width + column] / _width;
                for (int column = 0; column < _width; column++)
                {
                    int i = row * _width + column;
                    var across = Across(row, column, isRound);
                    var along = _points[Math.Min(row + 1, _height - 1) * _width + column] - _points[Math.Max(row - 1, 0) * _width + column];
                    var normal = Vector3.Cross(across, along);
                    _normals[i] = normal;
                    outwards += Vector3.Dot(normal, Patch.Facing ?? _points[i] - middle);
                }
            }

            float sign = outwards < 0 != Patch.Turned ? -1 : 1;
            for (int i = 0; i < _normals.Length; i++)
                _normals[i] = _normals[i].LengthSquared() > 1e-18f ? Vector3.Normalize(_normals[i]) * sign : default;
            CloseTips();
        }

        private Vector3 Across(int row, int column, bool isRound)
        {
            int first = row * _width, last = _width - 1;
            if (isRound && (column == 0 || column == last))
                return _points[first + 1] - _points[first + last - 1];
            return _points[first + Math.Min(column + 1, last)] - _points[first + Math.Max(column - 1, 0)];
        }

        /// <summary>Where a patch ends in a point, its normals are those of the row before, together.</summary>
        private void CloseTips()
        {
            foreach (var (row, inner) in new[] { (0, 1), (_height - 1, _height - 2) })
            {
                if (Measure(row * _width, 1, _width) > 1e-4f)
                    continue;
                var sum = Vector3.Zero;
                for (int column = 0; column < _width; column++)
                    sum += _normals[inner * _width + column];
                for (int column = 0; column < _width; column++)
                    _normals[row * _width + column] = sum.LengthSquared() > 0 ? Vector3.Normalize(sum) : Vector3.UnitY;
            }
        }
    }
}
