/*
 * Generates the meshes and positions of the benchmark scene in the constructor, without loading
 * anything. MakeRegion joins tiles from AddTile into ground meshes, MakeTube makes the unit kinds,
 * and MakeBody turns such a tube into a skinned mesh. Unit positions come from a random generator
 * with a fixed seed, so each run gets the same layout. BoneRotation computes a pose from the time
 * alone, so it needs no state from earlier frames.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Benchmarks;

/// <summary>What the drawing benchmark draws with the engine and with plain OpenGL calls. The numbers are those of a busy scene.</summary>
internal sealed class ReferenceScene
{
    public const int RegionsPerSide = 3;
    public const int TilesPerRegionSide = 5;
    public const int Tiles = RegionsPerSide * RegionsPerSide * TilesPerRegionSide * TilesPerRegionSide;
    public const int UnitKinds = 30;
    public const int Units = 500;
    public const int Characters = 60;
    public const int BonesPerCharacter = 64;
    public const int Windows = 50;
    public const int IconsPerWindow = 60;
    public const int GlyphsPerWindow = 40;

    private const int CellsPerTileSide = 16;

    public ReferenceScene()
    {
        var random = new Random(7);
        Regions = [.. Enumerable.Range(0, RegionsPerSide * RegionsPerSide).Select(MakeRegion)];
        // Kind 7 gets 10 + 2 = 12 columns and a height of 2 + 3 = 5. The shapes repeat after 20
        // kinds, but each kind still has a mesh of its own.
        KindMeshes = [.. Enumerable.Range(0, UnitKinds).Select(kind => MakeTube(10 + kind % 5, 12, 0.5f, 2 + kind % 4))];
        UnitTransforms =
        [
            .. Enumerable.Range(0, Units).Select(_ =>
                Matrix4x4.CreateRotationY(random.NextSingle() * MathF.Tau)
                    * Matrix4x4.CreateTranslation(RandomCoordinate(), 0, RandomCoordinate())),
        ];
        // Rows of ten, centred on x = 0. Character 23 stands at x = (3 - 4.5) * 2.2 = -3.3 and z =
        // 2 * 3 - 60 = -54.
        CharacterPositions = [.. Enumerable.Range(0, Characters).Select(i => new Vector3((i % 10 - 4.5f) * 2.2f, 0, i / 10 * 3 - 60))];
        Body = MakeBody();

        float RandomCoordinate() => random.NextSingle() * 200 - 100;
    }

    /// <summary>Each is a ground of several tiles, as in the game's scenes.</summary>
    public Mesh[] Regions { get; }

    public Mesh[] KindMeshes { get; }

    /// <summary>Unit n is of kind n modulo <see cref="UnitKinds"/>.</summary>
    public Matrix4x4[] UnitTransforms { get; }

    public Vector3[] CharacterPositions { get; }

    /// <summary>A tube that a column of bones moves.</summary>
    public Mesh Body { get; }

    /// <summary>
    /// A bone turns by at most 0.02 radians against its parent. Adding the character and bone
    /// numbers shifts the phase, so they don't all move in step.
    /// </summary>
    public static Quaternion BoneRotation(int character, int bone, float time) =>
        Quaternion.CreateFromAxisAngle(Vector3.UnitX, 0.02f * MathF.Sin(time * 2 + character + bone));

    private static Mesh MakeRegion(int region)
    {
        var positions = new List<Vector3>();
        var uv = new List<Vector2>();
        var mesh = new Mesh("region") { IsGround = true };
        for (int tile = 0; tile < TilesPerRegionSide * TilesPerRegionSide; tile++)
        {
            // The tile's place in the whole grid of 15 by 15. Tile 7 of region 4 is in column 5 +
            // 2 = 7 and row 5 + 1 = 6, so its corner is at x = (7 - 7.5) * 16 = -8 and z = -24.
            int column = region % RegionsPerSide * TilesPerRegionSide + tile % TilesPerRegionSide,
                row = region / RegionsPerSide * TilesPerRegionSide + tile / TilesPerRegionSide;
            const float half = RegionsPerSide * TilesPerRegionSide / 2f;
            mesh.SetTriangles(AddTile((column - half) * CellsPerTileSide, (row - half) * CellsPerTileSide, positions, uv), tile);
        }

        (mesh.Positions, mesh.Uv) = ([.. positions], [.. uv]);
        // Normals depend on both positions and triangles, so this comes last.
        mesh.RecalculateNormals();
        return mesh;
    }

    private static int[] AddTile(float left, float front, List<Vector3> positions, List<Vector2> uv)
    {
        var triangles = new List<int>();
        // 16 cells need 17 vertices. Neighbouring tiles repeat those on their common edge, and
        // these meet without a gap because the height depends only on x and z.
        const int verticesPerSide = CellsPerTileSide + 1;
        for (int row = 0; row < verticesPerSide; row++)
            for (int column = 0; column < verticesPerSide; column++)
            {
                float x = left + column, z = front + row;
                // All tiles of a region share the lists, so indices count from the region's first
                // vertex, not the tile's.
                int first = positions.Count;
                positions.Add(new(x, MathF.Sin(x * 0.05f) * MathF.Cos(z * 0.043f), z));
                uv.Add(new(column / 4f, row / 4f));
                // The last row and column only close the cells before them. Triangles may name
                // vertices of the next row, which a later pass adds.
                if (row < CellsPerTileSide && column < CellsPerTileSide)
                    triangles.AddRange(
                        [first, first + verticesPerSide, first + verticesPerSide + 1, first, first + verticesPerSide + 1, first + 1]);
            }

        return [.. triangles];
    }

    private static Mesh MakeTube(int columns, int rows, float radius, float height)
    {
        var positions = new List<Vector3>();
        var uv = new List<Vector2>();
        var triangles = new List<int>();
        for (int row = 0; row <= rows; row++)
            for (int column = 0; column <= columns; column++)
            {
                // The last column lies where the first does but has u = 1, so the texture closes
                // around the tube instead of running backwards in the last strip.
                var (sin, cos) = MathF.SinCos(column * MathF.Tau / columns);
                positions.Add(new(cos * radius, height * row / rows, sin * radius));
                uv.Add(new((float)column / columns, (float)row / rows));
                if (row == rows || column == columns)
                    continue;
                // A ring has columns + 1 vertices: with 16 columns, row 2 and column 3 give 2 * 17
                // + 3 = 37, and 54 above it.
                int first = row * (columns + 1) + column, above = first + columns + 1;
                triangles.AddRange([first, above, above + 1, first, above + 1, first + 1]);
            }

        var mesh = new Mesh("tube") { Positions = [.. positions], Uv = [.. uv], Triangles = [.. triangles] };
        mesh.RecalculateNormals();
        return mesh;
    }

    private static Mesh MakeBody()
    {
        // 63 rows have 64 rings, one at the height of each bone.
        var body = MakeTube(16, BonesPerCharacter - 1, 0.3f, 1.8f);
        float step = 1.8f / (BonesPerCharacter - 1);
        // Moves a vertex from the mesh into the space of its bone, which rests at bone * step.
        body.BindPoses = [.. Enumerable.Range(0, BonesPerCharacter).Select(bone => Matrix4x4.CreateTranslation(0, -bone * step, 0))];
        // Rounding recovers the ring number despite float errors. A vertex follows its own bone by
        // 0.7 and the one below by 0.3; at bone 0 both parts fall on that bone, so the sum stays
        // 1.
        body.BoneWeights =
        [
            .. body.Positions
                .Select(position => (int)MathF.Round(position.Y / step))
                .Select(bone => new BoneWeight(bone, Math.Max(0, bone - 1), 0, 0, 0.7f, 0.3f, 0, 0)),
        ];
        return body;
    }
}
