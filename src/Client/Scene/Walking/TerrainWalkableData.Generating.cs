/*
 * Turns the surfaces of a scene into the packed cells of a walkable grid, in steps that must keep
 * their order. Each column's CellSampler first measures five points per cell and derives a marker,
 * a height and the free space above. MarkCliffs then compares neighbouring cells, so it needs all
 * columns measured. Cells stay unpacked until then, because their markers still change; only the
 * function given to Build packs them.
 */
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Client.Scene.Editing;
using Orrin.Client.Scene.Terrain;

namespace Orrin.Client.Scene.Walking;

/// <summary>Generates a grid from the surfaces of a scene.</summary>
public sealed partial class TerrainWalkableData
{
    private const float MinWaterDepth = 0.1f;
    /// <summary>
    /// In tenths of a unit this is 4000, which fits the 12 bits that CombineData has for the free
    /// height (at most 4095).
    /// </summary>
    private const float MaxFreeHeight = 400;

    /// <summary>The measured points of each cell: its corners and its middle.</summary>
    private static readonly Vector2[] s_samples = [Vector2.Zero, Vector2.UnitX, Vector2.UnitY, Vector2.One, new(0.5f)];

    /// <summary>
    /// Measures all cells of a scene that is fully shown: the ground with what stands on it, and above it the floors of bridges.
    /// </summary>
    public static TerrainWalkableData GenarateTerrainWalkableData(GameScene scene)
    {
        var config = scene.terrainConfig;
        int ceilings = GameLayer.Mask_Builder_NO_Occlusion | 1 << GameLayer.Layer_NO_Occlusion_Object;
        // The sampler must also find layers that only serve as ceilings; Measure filters these out
        // of the heights again, while AddHeight uses them for the free space.
        var surfaces = new SurfaceSampler(new[] { GameScene.terrainRoot, GameScene.root.Node }.OfType<Node>(), config.mask | ceilings);
        var floors = new Cell[MAX_FLOOR_NUM, config.sceneWidth, config.sceneHeight];
        // Each pass writes only its own x in the shared array, so the columns don't disturb each
        // other. The CellSampler has to be made inside, because its buffers change with every
        // cell.
        Parallel.For(0, config.sceneWidth, x =>
        {
            var sampler = new CellSampler(config, ceilings);
            // Shifts the indices so that the grid's middle lies at the origin: with a width of
            // 100, column 0 starts at x = -50. DrawGridData applies the same shift.
            for (int z = 0; z < config.sceneHeight; z++)
                (floors[0, x, z], floors[1, x, z]) = sampler.Measure(surfaces, new(x - config.sceneWidth / 2, z - config.sceneHeight / 2));
        });
        for (int floor = 0; floor < MAX_FLOOR_NUM; floor++)
            MarkCliffs(floors, floor, config);
        return Build(config.sceneWidth, config.sceneHeight, MAX_FLOOR_NUM, (x, z, floor) => floors[floor, x, z].Pack());
    }

    /// <summary>A grid with only those cells whose ground floor is walkable in one of two grids and not in the other.</summary>
    public TerrainWalkableData DifferencesFrom(TerrainWalkableData other) => Build(_width, _height, 1, (x, z, floor) =>
        TerrainConfig.GetWalkMarkForG(GetWalkMarker(x, z, floor)) == TerrainConfig.GetWalkMarkForG(other.GetWalkMarker(x, z, floor))
            ? NoFloor
            : GetCombineVal(x, z, floor));

    /// <summary>Cells beside a cliff can't be walked on, but leapt over.</summary>
    private static void MarkCliffs(Cell[,,] floors, int floor, TerrainConfig config)
    {
        for (int x = 0; x < config.sceneWidth; x++)
            for (int z = 0; z < config.sceneHeight; z++)
            {
                ref var cell = ref floors[floor, x, z];
                // Only a floor that still passes the walkable test is marked. The neighbour must
                // differ by more than blockHeight and fail that test itself, so a step between two
                // walkable cells leaves both as they are.
                if (cell.IsFloor && TerrainConfig.GetWalkMarkForG(cell.Marker) && HasCliff(x, z, cell.Height))
                    cell = cell with { Marker = TerrainConfig.SetWalkMarkForY(cell.Marker) };
            }

        bool HasCliff(int x, int z, float height)
        {
            for (int i = Math.Max(1, x - 1); i <= Math.Min(config.sceneWidth - 1, x + 1); i++)
                for (int j = Math.Max(1, z - 1); j <= Math.Min(config.sceneHeight - 1, z + 1); j++)
                    if (MathF.Abs(floors[floor, i, j].Height - height) > config.blockHeight
                        && !TerrainConfig.GetWalkMarkForG(floors[floor, i, j].Marker))
                        return true;
            return false;
        }
    }

    private readonly record struct Cell(int Marker, float Height, float Space)
    {
        public bool IsFloor => Height is > minFloorHeight and < maxFloorHeight;

        /// <summary>
        /// A missing floor has the height -500, which is clamped to -100 and packed as 0.
        /// GetFloorHeight reads that back as HEIGHT_NULL, because floors must lie strictly above
        /// -100.
        /// </summary>
        public int Pack() =>
            CombineData(Marker, Math.Clamp(Height, minFloorHeight, maxFloorHeight), IsFloor ? Math.Min(Space, MaxFreeHeight) : 0);
    }

    /// <summary>Measures cells one after the other, with buffers that it reuses.</summary>
    private sealed class CellSampler(TerrainConfig config, int ceilings)
    {
        /// <summary>
        /// AddHeight searches this list for ceilings, so it must run before the next sample is
        /// looked up.
        /// </summary>
        private readonly List<SurfaceHit> _hits = [];

        /// <summary>The highest surface of each layer at each sample.</summary>
        private readonly Dictionary<int, List<float>> _heights = [];
        /// <summary>
        /// The smallest free height over each layer. AddHeight fills it together with _heights, so
        /// CellOf can read it without a check once it has found the layer there.
        /// </summary>
        private readonly Dictionary<int, float> _spaces = [];

        public (Cell Ground, Cell Upper) Measure(SurfaceSampler surfaces, Vector2 corner)
        {
            // Without clearing, heights of the previous cell would count for this one.
            _heights.Clear();
            _spaces.Clear();
            foreach (var sample in s_samples)
            {
                surfaces.Find(corner.X + sample.X, corner.Y + sample.Y, _hits);
                foreach (var layer in _hits.Where(hit => (config.mask >> hit.Layer & 1) != 0).GroupBy(hit => hit.Layer))
                    AddHeight(layer.Key, layer.Max(hit => hit.Height));
            }
            return (AddObstacles(CellOf(GameLayer.Layer_Ground)), CellOf(GameLayer.Layer_Builder_NO_Occlusion));
        }

        private void AddHeight(int layer, float height)
        {
            if (!_heights.TryGetValue(layer, out var heights))
                _heights.Add(layer, heights = []);
            heights.Add(height);
            // Takes the nearest ceiling strictly above the surface, so a surface that is a ceiling
            // itself doesn't count. For a height of 2 with ceilings at 7 and 9, the space is 5.
            float space = _hits
                .Where(hit => (ceilings >> hit.Layer & 1) != 0 && hit.Height > height)
                .Select(hit => hit.Height - height).DefaultIfEmpty(MaxFreeHeight).Min();
            _spaces[layer] = Math.Min(space, _spaces.GetValueOrDefault(layer, MaxFreeHeight));
        }

        /// <summary>
        /// A layer that wasn't hit gets the lowest float, so it loses each comparison in
        /// AddObstacles.
        /// </summary>
        private float HeightOf(int layer) => _heights.TryGetValue(layer, out var heights) ? heights.Max() : float.MinValue;

        private Cell CellOf(int layer)
        {
            if (!_heights.TryGetValue(layer, out var heights))
                return new(0, HEIGHT_NULL, 0);
            // Being blocked takes precedence over being steep. One sample above
            // maxReachTerrainHeight is enough, as the highest counts.
            bool isBlocked = (config.occlusionMask >> layer & 1) != 0 || heights.Max() > config.maxReachTerrainHeight;
            // Only samples that hit the layer are compared. With a blockHeight of 0.5, heights of
            // 1, 1.2 and 1.8 make the cell steep.
            bool isSteep = heights.Max() - heights.Min() > config.blockHeight;
            return new(isBlocked ? FLOOR_MARKER_MOVE : isSteep ? FLOOR_MARKER_DONTMOVE_CANFLAY : 0, heights.Max(), _spaces[layer]);
        }

        /// <summary>Marks the cell for buildings, other obstacles and water on it.</summary>
        private Cell AddObstacles(Cell ground)
        {
            // The building replaces the marker but not the height, which stays that of the ground.
            if (HeightOf(GameLayer.Layer_Builder) > ground.Height)
                return ground with { Marker = FLOOR_MARKER_MOVE };
            // Leaves before other marks are added, since CombineData takes FLOOR_MARKER_MOVE only
            // alone.
            if (TerrainConfig.GetWalkMarkForR(ground.Marker))
                return ground;
            if (HeightOf(GameLayer.Layer_Occlusion_Object) is var height && height > ground.Height)
                ground = ground with { Marker = TerrainConfig.SetWalkMarkForY(ground.Marker), Height = height };
            // Compares with the height that an obstacle may just have raised: water at 2 covers
            // ground at 1, but not an object on it that reaches up to 3.
            return HeightOf(GameLayer.Layer_Water) > ground.Height + MinWaterDepth
                ? ground with { Marker = TerrainConfig.SetWalkMarkForW(ground.Marker) }
                : ground;
        }
    }
}
