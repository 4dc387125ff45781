/*
 * Turns patches, surfaces given as functions of two coordinates, into one skinned mesh with one
 * painted texture. Build samples each patch into a Sheet, then blends normals, bakes light,
 * lightens joints and rounds normals, in this order, because the later steps use the normals and
 * light that the earlier ones left. PackTexture then gives each sheet a rectangle, Draw paints
 * into it, and Output places the vertices' uv in the same rectangle. Sheets are finer than the
 * mesh: a vertex is every fourth sample along a row or column, while the samples between serve
 * normals, light and colour.
 */
using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Engine.Drawing;
using SkiaSharp;

namespace Orrin.Packer.Modelling;

/// <summary>The mesh of a model with its texture, a PNG.</summary>
public sealed record BuiltModel(
    Vector3[] Positions, Vector3[] Normals, Vector2[] Uv, BoneWeight[] Weights, int[] Triangles, byte[] Picture);

/// <summary>
/// Builds a mesh and its texture from patches. Ambient occlusion is baked into the texture, so that folds and gaps are darker.
/// </summary>
public sealed class ModelBuilder
{
    /// <summary>Samples of shape and light along each side of a cell.</summary>
    private const int CellSamples = 4;

    /// <summary>
    /// The cost of baking grows in proportion to this, since each ray is cast against all blockers.
    /// </summary>
    private const int RaysPerSample = 40;
    /// <summary>
    /// Draw continues a patch's edge colours this far beyond its rectangle, so that texture
    /// filtering at the edge doesn't mix in the background or a neighbour.
    /// </summary>
    private const int PaddingPixels = 3;

    /// <summary>
    /// Shared by all sheets and threads, which only read it.
    /// </summary>
    private static readonly Vector3[] s_rayDirections = MakeRayDirections();

    /// <summary>
    /// The order matters within Build: sheets and rectangles are matched by index, and vertices are
    /// output in this order.
    /// </summary>
    private readonly List<Patch> _patches = [];

    /// <summary>Surfaces block ambient light up to this distance.</summary>
    public float OcclusionDistance { get; init; } = 0.45f;

    public IReadOnlyList<Patch> Patches => _patches;

    public void Add(Patch patch) => _patches.Add(patch);

    /// <param name="size">Width and height of the texture in pixels.</param>
    public BuiltModel Build(int size)
    {
        var sheets = _patches.ConvertAll(patch => new Sheet(patch));
        BlendNormals(sheets);
        // Patches that don't block light still receive shadows from the others. The triangles are
        // complete before the parallel loop starts.
        var blockers = new Triangles([.. sheets.Where(sheet => sheet.Patch.BlocksLight).SelectMany(sheet => sheet.Corners())]);
        Parallel.ForEach(sheets, sheet => sheet.BakeLight(blockers, OcclusionDistance, s_rayDirections));
        LightenJoints(sheets);
        // Rounding waits until the light is baked, so that rays leave along the normals of the
        // real shape. Draw and Output then see the rounded ones.
        sheets.ForEach(sheet => sheet.RoundNormals());
        var rectangles = PackTexture(sheets, size);

        using var picture = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        var pixels = new SKColor[size * size];
        // The colour of texture areas that no patch covers.
        Array.Fill(pixels, new(90, 80, 75));
        // The threads write to one array without locks. This works because the padded rectangles
        // don't overlap, so PackTexture has to include the padding in its sizes.
        Parallel.For(0, sheets.Count, i => sheets[i].Draw(pixels, size, rectangles[i], PaddingPixels));
        picture.Pixels = pixels;

        var built = new Output();
        for (int i = 0; i < sheets.Count; i++)
            built.Add(sheets[i], rectangles[i], size);
        return built.Finish(picture.Encode(SKEncodedImageFormat.Png, 100).ToArray());
    }

    /// <summary>Near other patches, a patch with a blend distance takes over their normals, so that no edge shows.</summary>
    private static void BlendNormals(List<Sheet> sheets)
    {
        if (!sheets.Exists(sheet => sheet.Patch.BlendDistance > 0))
            return;
        // The sheets read each other's normals here, so results go to a separate buffer and are
        // applied after the loop. Otherwise they would depend on which thread finished first.
        Parallel.ForEach(sheets.Where(sheet => sheet.Patch.BlendDistance > 0), sheet =>
        {
            // Three entries per triangle, in the order that the triangles are built from, so
            // triangle n has its corners at 3n, 3n + 1 and 3n + 2.
            var others = sheets.Where(other => other != sheet).SelectMany(other => other.CornersWithNormals()).ToArray();
            var triangles = new Triangles([.. others.Select(corner => corner.Position)]);
            // The weight is 1 where the surfaces touch and falls to 0 at the blend distance: 0.01
            // away with a blend distance of 0.04 gives 0.75. The sum of normals isn't of unit
            // length; FindBlendedNormals normalizes it.
            sheet.FindBlendedNormals(point => triangles.Nearest(point, sheet.Patch.BlendDistance) is { } near
                ? (others[near.Triangle * 3].Normal + others[near.Triangle * 3 + 1].Normal + others[near.Triangle * 3 + 2].Normal,
                    1 - near.Distance / sheet.Patch.BlendDistance)
                : (default, 0));
        });
        sheets.ForEach(sheet => sheet.ApplyBlendedNormals());
    }

    /// <summary>Where patches blend, there is no crack that should be dark.</summary>
    private static void LightenJoints(List<Sheet> sheets)
    {
        var blended = sheets
            .Where(sheet => sheet.Patch.BlendDistance > 0)
            .Select(sheet => (Sheet: sheet, Triangles: new Triangles([.. sheet.Corners()]))).ToArray();
        // Left empty if nothing blends, which saves building the triangles of all sheets.
        var all = blended.Length == 0 ? []
            : sheets.Select(sheet => (Sheet: sheet, Triangles: new Triangles([.. sheet.Corners()]))).ToArray();
        // A pair counts if at least one of the two blends: a blending sheet is compared with all,
        // another sheet only with the blending ones. Each thread changes just its own sheet's
        // light and reads positions, which stay fixed.
        Parallel.ForEach(sheets, sheet =>
        {
            foreach (var (other, triangles) in sheet.Patch.BlendDistance > 0 ? all : blended)
                if (other != sheet)
                    sheet.Lighten(triangles, Math.Max(sheet.Patch.BlendDistance, other.Patch.BlendDistance));
        });
    }

    /// <summary>Finds a rectangle of the texture for each patch, at a density at which all fit.</summary>
    private static SKRectI[] PackTexture(List<Sheet> sheets, int size)
    {
        // The density is in pixels per unit of length and drops by 3% per attempt. The loop ends
        // only at a success, so the texture must have room for every patch at its smallest size, 9
        // by 9 pixels with padding.
        for (float density = size * 4; ; density *= 0.97f)
            if (TryPackTexture(sheets, size, density) is { } rectangles)
                return rectangles;
    }

    /// <summary>
    /// Fills the texture in shelves from left to right and top to bottom. Null means that this
    /// density is too high.
    /// </summary>
    private static SKRectI[]? TryPackTexture(List<Sheet> sheets, int size, float density)
    {
        var rectangles = new SKRectI[sheets.Count];
        int x = 0, y = 0, height = 0;
        // Longest first, so that a shelf's first rectangle sets its height and little space is
        // lost below the others. Results are stored under the sheet's own index, which keeps them
        // aligned with the list.
        foreach (int i in Enumerable.Range(0, sheets.Count).OrderByDescending(i => sheets[i].Length * sheets[i].Patch.Detail))
        {
            var sheet = sheets[i];
            // At least 3 pixels inside the padding, because Draw divides by the width and height
            // less one. A width of 0.5 with detail 1 at density 512 takes 256 + 6 = 262 pixels.
            int width = Math.Max(3, (int)(sheet.Width * sheet.Patch.Detail * density)) + 2 * PaddingPixels,
                rows = Math.Max(3, (int)(sheet.Length * sheet.Patch.Detail * density)) + 2 * PaddingPixels;
            if (width > size)
                return null;
            // The shelf is full: the next one starts below its highest rectangle.
            if (x + width > size)
                (x, y, height) = (0, y + height, 0);
            if (y + rows > size)
                return null;
            rectangles[i] = SKRectI.Create(x + PaddingPixels, y + PaddingPixels, width - 2 * PaddingPixels, rows - 2 * PaddingPixels);
            x += width;
            height = Math.Max(height, rows);
        }

        return rectangles;
    }

    /// <summary>
    /// The root spreads the heights from 0.11 for the first ray to 0.99 for the last, so no ray
    /// runs along the surface itself. The radius completes each direction to length 1. Fixed
    /// directions make builds repeatable.
    /// </summary>
    private static Vector3[] MakeRayDirections()
    {
        var directions = new Vector3[RaysPerSample];
        for (int i = 0; i < RaysPerSample; i++)
        {
            // Cosine-weighted directions on the hemisphere around +z.
            float height = MathF.Sqrt((i + 0.5f) / RaysPerSample), angle = i * 2.399963f, radius = MathF.Sqrt(1 - height * height);
            directions[i] = new(MathF.Cos(angle) * radius, MathF.Sin(angle) * radius, height);
        }

        return directions;
    }

    /// <summary>
    /// Joins the sheets into one mesh. An index refers to the same vertex in the lists of
    /// positions, normals, uv and weights.
    /// </summary>
    private sealed class Output
    {
        private readonly List<Vector3> _positions = [];
        private readonly List<Vector3> _normals = [];
        private readonly List<Vector2> _uv = [];
        private readonly List<BoneWeight> _weights = [];
        private readonly List<int> _triangles = [];

        public void Add(Sheet sheet, SKRectI rectangle, int size)
        {
            // A sheet counts its vertices from 0, so its corners are shifted by those already
            // present: after 120 vertices, corner 5 becomes 125.
            int first = _positions.Count;
            int columns = sheet.Patch.ColumnStops.Length, rows = sheet.Patch.RowStops.Length;
            for (int row = 0; row < rows; row++)
                for (int column = 0; column < columns; column++)
                {
                    var (point, normal, _) = sheet[column * CellSamples, row * CellSamples];
                    _positions.Add(point);
                    _normals.Add(normal);
                    // The patch's edges run through the centres of the outermost pixels.
                    float x = rectangle.Left + 0.5f + column / (columns - 1f) * (rectangle.Width - 1),
                        y = rectangle.Top + 0.5f + row / (rows - 1f) * (rectangle.Height - 1);
                    // Pixel rows count downwards from the top while v counts upwards, hence the 1
                    // - y.
                    _uv.Add(new(x / size, 1 - y / size));
                    _weights.Add(sheet.Patch.Skin.WeightsAt(point));
                }

            foreach (int corner in sheet.TriangleCorners())
                _triangles.Add(first + corner);
        }

        public BuiltModel Finish(byte[] picture) => new([.. _positions], [.. _normals], [.. _uv], [.. _weights], [.. _triangles], picture);
    }

    /// <summary>A patch with sampled positions, normals and light.</summary>
    private sealed class Sheet
    {
        /// <summary>
        /// Both count samples, not vertices. The arrays are stored row by row: a sample is at row *
        /// _width + column.
        /// </summary>
        private readonly int _width;
        private readonly int _height;
        private readonly Vector3[] _points;
        private readonly Vector3[] _normals;
        private readonly float[] _light;
        /// <summary>
        /// Null unless FindBlendedNormals has run, which it does only for patches with a blend
        /// distance.
        /// </summary>
        private Vector3[]? _blendedNormals;

        public Sheet(Patch patch)
        {
            Patch = patch;
            // Three stops make two cells and 2 * 4 + 1 = 9 samples, as neighbouring cells share
            // the sample on their border. At least two stops are needed in each direction.
            _width = (patch.ColumnStops.Length - 1) * CellSamples + 1;
            _height = (patch.RowStops.Length - 1) * CellSamples + 1;
            _points = new Vector3[_width * _height];
            _normals = new Vector3[_points.Length];
            _light = new float[_points.Length];
            Array.Fill(_light, 1);
            // Shape is called from several threads at once, so it must not change shared state.
            Parallel.For(0, _height, row =>
            {
                for (int column = 0; column < _width; column++)
                    _points[row * _width + column] = patch.Shape(CoordinateAt(patch.ColumnStops, column),
                        CoordinateAt(patch.RowStops, row));
            });
            Width = Enumerable.Range(0, _height).Max(row => LengthOf(row * _width, 1, _width));
            Length = Enumerable.Range(0, _width).Max(column => LengthOf(column, _width, _height));
            FindNormals();
        }

        public Patch Patch { get; }

        /// <summary>The length of the longest row.</summary>
        public float Width { get; }

        /// <summary>The length of the longest column.</summary>
        public float Length { get; }

        public (Vector3 Point, Vector3 Normal, float Light) this[int column, int row] =>
            (_points[row * _width + column], _normals[row * _width + column], _light[row * _width + column]);

        /// <summary>
        /// True if each row ends where it began, within 0.0001. The seam still has two columns of
        /// vertices, which need different uv.
        /// </summary>
        private bool IsClosed => Enumerable.Range(0, _height)
            .All(row => Vector3.DistanceSquared(_points[row * _width], _points[(row + 1) * _width - 1]) < 1e-8f);

        /// <summary>The corners of the triangles, as indices of this patch's vertices.</summary>
        public IEnumerable<int> TriangleCorners()
        {
            int columns = Patch.ColumnStops.Length, rows = Patch.RowStops.Length;
            for (int row = 0; row + 1 < rows; row++)
                for (int column = 0; column + 1 < columns; column++)
                {
                    // a and b are neighbours in this row, c and d lie below them in the next.
                    int a = row * columns + column, b = a + 1, c = a + columns, d = c + 1;
                    var (pa, pb, pc, pd) = (CornerPosition(a), CornerPosition(b), CornerPosition(c), CornerPosition(d));
                    // The shorter diagonal keeps round shapes round. If both are about equal, the halves of a body mirror each other.
                    float first = Vector3.DistanceSquared(pa, pd), second = Vector3.DistanceSquared(pb, pc);
                    // Squared lengths of 1.00 and 1.05 differ by 0.05, less than 0.082, and count
                    // as similar. With four cells in a row, the first two then take a-d and the
                    // last two b-c.
                    bool isSimilar = MathF.Abs(first - second) < 0.04f * (first + second);
                    bool takesFirst = isSimilar ? column < (columns - 1) / 2 : first < second;
                    int[] corners = takesFirst ? [a, b, d, a, d, c] : [a, b, c, b, d, c];
                    for (int i = 0; i < 6; i += 3)
                    {
                        var (p, q, r) = (CornerPosition(corners[i]), CornerPosition(corners[i + 1]), CornerPosition(corners[i + 2]));
                        var normal = Vector3.Cross(q - p, r - p);
                        // Cells beside a tip have corners that coincide. Their empty triangles are
                        // dropped, so the number of triangles can't be derived from the stops.
                        if (normal.LengthSquared() < 1e-14f)
                            continue;
                        // The last two corners are swapped if the triangle faces against its
                        // vertex normals. The winding thus follows the current normals, also in
                        // flipped patches.
                        bool isFront = Vector3.Dot(normal,
                            CornerNormal(corners[i]) + CornerNormal(corners[i + 1]) + CornerNormal(corners[i + 2])) > 0;
                        yield return corners[i];
                        yield return corners[i + (isFront ? 1 : 2)];
                        yield return corners[i + (isFront ? 2 : 1)];
                    }
                }
        }

        public IEnumerable<Vector3> Corners() => TriangleCorners().Select(CornerPosition);

        public IEnumerable<(Vector3 Position, Vector3 Normal)> CornersWithNormals() =>
            TriangleCorners().Select(corner => (CornerPosition(corner), CornerNormal(corner)));

        public void FindBlendedNormals(Func<Vector3, (Vector3 Normal, float Weight)> find)
        {
            _blendedNormals = new Vector3[_points.Length];
            for (int i = 0; i < _points.Length; i++)
            {
                var (normal, weight) = find(_points[i]);
                // Smoothing the weight lets the blend start and end without a visible line.
                weight = Curves.Smooth(0, 1, weight);
                var other = normal.LengthSquared() > 0 ? Vector3.Normalize(normal) : _normals[i];
                // A neighbour that faces largely the other way, such as the far side of a thin
                // part, is ignored. Mixing nearly opposite normals could also cancel them out.
                _blendedNormals[i] = Vector3.Normalize(Vector3.Lerp(_normals[i], other, Vector3.Dot(other, _normals[i]) > -0.3f
                    ? weight : 0));
            }
        }

        public void ApplyBlendedNormals()
        {
            if (_blendedNormals != null)
                _blendedNormals.CopyTo(_normals, 0);
        }

        public void RoundNormals()
        {
            // With weight 1 the normals point straight away from the centre, as on a ball; with 0
            // they stay as they are.
            var (centre, weight) = Patch.Rounded;
            for (int i = 0; weight > 0 && i < _points.Length; i++)
                _normals[i] = Vector3.Normalize(Vector3.Lerp(_normals[i], Vector3.Normalize(_points[i] - centre), weight));
        }

        public void BakeLight(Triangles blockers, float maxDistance, Vector3[] directions)
        {
            // Light changes slowly: rays are cast for one sample in four, and the rest is interpolated.
            Parallel.For(0, _height / 2 + 1, half =>
            {
                // _height is odd, so the even rows include the last: 9 samples give rows 0 to 8 in
                // steps of 2. The same holds for columns, so each odd sample has a neighbour on
                // both sides.
                int row = half * 2;
                for (int column = 0; column < _width; column += 2)
                    _light[row * _width + column] = LightAt(column, row, blockers, maxDistance, directions);
                for (int column = 1; column < _width; column += 2)
                    _light[row * _width + column] = (_light[row * _width + column - 1] + _light[row * _width + column + 1]) / 2;
            });
            // This needs the finished even rows on both sides, so it runs after the parallel loop.
            for (int row = 1; row < _height; row += 2)
                for (int column = 0; column < _width; column++)
                    _light[row * _width + column] = (_light[(row - 1) * _width + column] + _light[(row + 1) * _width + column]) / 2;
        }

        public void Lighten(Triangles other, float maxDistance)
        {
            for (int i = 0; i < _points.Length; i++)
                if (other.Nearest(_points[i], maxDistance) is { } near)
                    _light[i] = float.Lerp(_light[i], Math.Max(_light[i], 0.86f), Curves.Smooth(0, 0.7f, 1 - near.Distance / maxDistance));
        }

        public void Draw(SKColor[] pixels, int size, SKRectI rectangle, int padding)
        {
            for (int y = rectangle.Top - padding; y < rectangle.Bottom + padding; y++)
                for (int x = rectangle.Left - padding; x < rectangle.Right + padding; x++)
                {
                    // Clamping repeats the edge samples in the padding. Pixel Left is column 0 and
                    // pixel Right - 1 the last one, which matches the pixel centres that Output
                    // uses for uv.
                    float column = Math.Clamp((x - rectangle.Left) / (rectangle.Width - 1f), 0, 1) * (_width - 1);
                    float row = Math.Clamp((y - rectangle.Top) / (rectangle.Height - 1f), 0, 1) * (_height - 1);
                    pixels[y * size + x] = Shade(SpotAt(column, row));
                }
        }

        private SKColor Shade(in Spot spot)
        {
            var color = Patch.Paint(spot);
            // Full light leaves the colour unchanged. Light 0.5 at strength 1 gives the tint
            // 0.525, 0.44, 0.49; the lower limit of 0.12 below keeps deep shadows from turning
            // black.
            float shade = (1 - spot.Light) * Patch.ShadeStrength;
            // Shadows are tinted a dull purple instead of grey.
            var tint = new Vector3(1 - 0.95f * shade, 1 - 1.12f * shade, 1 - 1.02f * shade);
            // From 0.89 for a surface facing down to 1.03 for one facing up.
            float above = 0.96f + 0.07f * spot.Normal.Y;
            var lit = Vector3.Clamp(new Vector3(color.R, color.G, color.B) * Vector3.Max(tint, new(0.12f)) * above,
                Vector3.Zero, Vector3.One) * 255;
            return new((byte)lit.X, (byte)lit.Y, (byte)lit.Z);
        }

        private float LightAt(int column, int row, Triangles blockers, float maxDistance, Vector3[] directions)
        {
            var normal = _normals[row * _width + column];
            // The helper axis must not be parallel to the normal, or the cross product would be
            // zero and have no direction.
            var tangent = Vector3.Normalize(Vector3.Cross(normal, MathF.Abs(normal.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX));
            var bitangent = Vector3.Cross(normal, tangent);
            // Rays start on the flat triangles of the mesh. Below these, where the exact shape may lie, all rays would be blocked.
            var origin = PointOnMesh(column, row) + normal * 0.008f;
            float sum = 0, totalWeight = 0;
            foreach (var direction in directions)
            {
                var ray = tangent * direction.X + bitangent * direction.Y + normal * direction.Z;
                // More light comes from above.
                float weight = 1 + 0.6f * ray.Y;
                totalWeight += weight;
                // A cast that returns maxDistance counts as full light. The root softens near
                // hits: a quarter of the distance still counts 0.5. Weights lie between 0.4 and
                // 1.6, so the total is positive.
                sum += weight * MathF.Sqrt(blockers.Cast(origin, ray, maxDistance) / maxDistance);
            }

            return sum / totalWeight;
        }

        private Spot SpotAt(float column, float row)
        {
            // The last sample uses the cell before it with a fraction of 1, so that the index + 1
            // stays in range: of 9 columns, column 8 becomes x = 7, across = 1.
            int x = Math.Min((int)column, _width - 2), y = Math.Min((int)row, _height - 2);
            float across = column - x, along = row - y;
            int a = y * _width + x, c = a + _width;
            var position = Vector3.Lerp(Vector3.Lerp(_points[a], _points[a + 1], across),
                Vector3.Lerp(_points[c], _points[c + 1], across), along);
            var normal = Vector3.Normalize(Vector3.Lerp(Vector3.Lerp(_normals[a], _normals[a + 1], across),
                Vector3.Lerp(_normals[c], _normals[c + 1], across), along));
            float light = float.Lerp(float.Lerp(_light[a], _light[a + 1], across), float.Lerp(_light[c], _light[c + 1], across), along);
            return new(CoordinateAt(Patch.ColumnStops, column), CoordinateAt(Patch.RowStops, row), position, normal, light);
        }

        private static float CoordinateAt(float[] stops, float sample)
        {
            // Turns a sample number into the patch's own coordinate, for uneven stops too: with
            // stops 0, 0.2 and 1, sample 6 is 1.5 cells along, halfway from 0.2 to 1, so 0.6.
            sample /= CellSamples;
            int i = Math.Min((int)sample, stops.Length - 2);
            return float.Lerp(stops[i], stops[i + 1], sample - i);
        }

        private Vector3 CornerPosition(int corner) => _points[SampleIndexOf(corner)];

        private Vector3 CornerNormal(int corner) => _normals[SampleIndexOf(corner)];

        private int SampleIndexOf(int corner)
        {
            int columns = Patch.ColumnStops.Length;
            // With 5 columns of vertices and 17 samples per row, corner 7 is row 1, column 2, so
            // sample 1 * 4 * 17 + 2 * 4 = 76.
            return corner / columns * CellSamples * _width + corner % columns * CellSamples;
        }

        /// <summary>The point of the mesh at a sample.</summary>
        private Vector3 PointOnMesh(int column, int row)
        {
            // The first sample of the cell, limited to the last cell so that samples on the far
            // edge still have corners on both sides.
            int left = Math.Min(column / CellSamples * CellSamples, _width - 1 - CellSamples),
                top = Math.Min(row / CellSamples * CellSamples, _height - 1 - CellSamples);
            int a = top * _width + left, c = a + CellSamples * _width;
            float across = (column - left) / (float)CellSamples, along = (row - top) / (float)CellSamples;
            return Vector3.Lerp(Vector3.Lerp(_points[a], _points[a + CellSamples], across),
                Vector3.Lerp(_points[c], _points[c + CellSamples], across), along);
        }

        /// <summary>
        /// Step 1 walks along a row, step _width down a column.
        /// </summary>
        private float LengthOf(int first, int step, int count)
        {
            float length = 0;
            for (int i = 1; i < count; i++)
                length += Vector3.Distance(_points[first + (i - 1) * step], _points[first + i * step]);
            return length;
        }

        private void FindNormals()
        {
            bool isClosed = IsClosed;
            float outwards = 0;
            for (int row = 0; row < _height; row++)
            {
                var centre = Vector3.Zero;
                for (int column = 0; column < _width; column++)
                    centre += _points[row * _width + column] / _width;
                for (int column = 0; column < _width; column++)
                {
                    int i = row * _width + column;
                    var across = Across(row, column, isClosed);
                    var along = _points[Math.Min(row + 1, _height - 1) * _width + column] - _points[Math.Max(row - 1, 0) * _width + column];
                    var normal = Vector3.Cross(across, along);
                    _normals[i] = normal;
                    // The cross product may point inwards or outwards, depending on how the patch
                    // runs. All samples vote by comparing it with Facing or, without that, the
                    // direction away from the row's centre.
                    outwards += Vector3.Dot(normal, Patch.Facing ?? _points[i] - centre);
                }
            }

            // One sign for the whole patch keeps its normals consistent; Flipped reverses the
            // outcome.
            float sign = outwards < 0 != Patch.Flipped ? -1 : 1;
            for (int i = 0; i < _normals.Length; i++)
                _normals[i] = _normals[i].LengthSquared() > 1e-18f ? Vector3.Normalize(_normals[i]) * sign : default;
            SmoothTips();
        }

        private Vector3 Across(int row, int column, bool isClosed)
        {
            int first = row * _width, last = _width - 1;
            // Both ends of a closed row take their neighbours from across the seam, so they get
            // the same direction and the seam doesn't show in the shading.
            if (isClosed && (column == 0 || column == last))
                return _points[first + 1] - _points[first + last - 1];
            return _points[first + Math.Min(column + 1, last)] - _points[first + Math.Max(column - 1, 0)];
        }

        /// <summary>Where a patch ends in a point, the normal there is the average of the next row's.</summary>
        private void SmoothTips()
        {
            foreach (var (row, inner) in new[] { (0, 1), (_height - 1, _height - 2) })
            {
                // All points of such a row coincide, so the cross products there are zero. The
                // inner row already has its final sign, which is why this runs last.
                if (LengthOf(row * _width, 1, _width) > 1e-4f)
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
