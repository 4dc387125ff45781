/*
 * Lets the mouse change the ground of a loaded scene with one tool at a time. Open makes the
 * brush, adds a button for each tool, paints some examples and adds a Painter, which calls the
 * chosen tool on each frame of a held touch that meets the ground. The painting tools share one
 * brush, so each sets the strength it needs before it paints. Regions are shown anew with each
 * change of height, but the plants are rebuilt only when a stroke ends.
 */
using System.Numerics;
using Orrin.Client.Scene.Editing;
using Orrin.Client.Scene.Regions;
using Orrin.Engine.Drawing;
using Brush = Orrin.Client.Scene.Editing.Brush;

namespace Orrin.Client.Scene.Stages;

/// <summary>
/// A meadow on which an author can try out a hill, a slope, a pond or a path: the mouse applies the chosen tool. Nothing is saved.
/// </summary>
public sealed class WorkshopStage() : PlaceStage(3011, new(160, 100))
{
    private const int BrushSize = 12;

    /// <summary>The change at the middle of the brush each time a tool is applied: of the height, or of a texture's weight.</summary>
    private const float Strength = 0.3f;
    private const float MaxPointerDistance = 120;

    /// <summary>
    /// Holds one paint layer for each tile, so that later strokes add to the earlier ones.
    /// </summary>
    private readonly Dictionary<Tile, LODTerrainData> _paintedGround = [];
    private readonly Dictionary<Tile, Water> _ponds = [];
    /// <summary>
    /// Made in Open, since it needs the scene's terrain config; the painting methods rely on that.
    /// </summary>
    private Brush _brush = null!;
    private Action<Vector3>? _tool;

    protected override void Open()
    {
        Look(new(160, 14, 72), new(160, 1, 100));
        _paintedGround.Clear();
        _ponds.Clear();
        // The ends of the slope are kept outside this stage, so they are cleared here, or old ones
        // could count as the first two clicks.
        SamplerPoint.getIns().ClearPoint();
        _brush = new(Scene.terrainConfig);
        _brush.Load(MakeRoundPicture(), BrushSize);

        var controls = new Controls();
        // With no tool set, the first one added below, Raise, becomes the chosen one.
        _tool = null;
        AddTool("Raise", position => PaintHeights(position, LODTerrainTool.PaintHeight, Strength));
        AddTool("Lower", position => PaintHeights(position, LODTerrainTool.PaintHeight, -Strength));
        AddTool("Smooth", position => PaintHeights(position, LODTerrainTool.SmoothHeight, 1));
        AddTool("Slope", PaintSlope);
        AddTool("Earth", PaintEarth);
        AddTool("Plants", position => PaintPlants(position, erases: false));
        AddTool("No plants", position => PaintPlants(position, erases: true));
        AddTool("Pond", FillPond);
        controls.AddButton("Cells", new CellView(Loader).ShowNext);
        Loader.Node.AddComponent<Painter>().Stage = this;
        PaintExamples();

        void AddTool(string name, Action<Vector3> tool)
        {
            _tool ??= tool;
            controls.AddButton(name, _ => _tool = tool);
        }
    }

    /// <summary>Applies some of the tools, so that there is something to see.</summary>
    private void PaintExamples()
    {
        Vector3 hill = new(148, 0, 106), hollow = new(172, 0, 104);
        // Fourteen strokes of 0.3 change the middle of each spot by about 4.2, up for the hill and
        // down for the hollow.
        for (int i = 0; i < 14; i++)
        {
            PaintHeights(hill, LODTerrainTool.PaintHeight, Strength);
            PaintHeights(hollow, LODTerrainTool.PaintHeight, -Strength);
        }
        PaintHeights(hill, LODTerrainTool.SmoothHeight, 1);
        // The pond takes its level from the ground as it is now, so the hollow must be dug first.
        // On flat land its surface is 1.5 above the bottom and about 2.7 below the old ground.
        FillPond(hollow);
        for (int x = 146; x < 176; x += 3)
            PaintEarth(new(x, 0, 92));
        PaintPlants(hollow, erases: true);
        // No Painter ends this stroke, so the plants are rebuilt by hand.
        EndStroke();
    }

    private void PaintHeights(Vector3 position, LODTerrainTool tool, float strength)
    {
        (_brush.tool, _brush.strengthen) = (tool, strength);
        _brush.PaintHeightmap(Scene.terrainData, position);
        Vector3 low = position - new Vector3(BrushSize), high = position + new Vector3(BrushSize);
        // The brush can reach across a border, so the regions under all four corners of its square
        // are shown anew, each once. A corner off the land gives null and is passed over.
        foreach (var region in ((Vector3[])[low, high, low with { X = high.X }, high with { X = low.X }])
            .Select(corner => Scene.GetTileAt(corner)?.region).Distinct())
            region?.ShowHeights();
    }

    /// <summary>The first two clicks set the ends of the slope.</summary>
    private void PaintSlope(Vector3 position)
    {
        var ends = SamplerPoint.getIns();
        // New ends are taken only on a press and while there are fewer than two; until both are
        // set, the method returns without touching the ground.
        ends.enableSamplePoint = ends.Count < 2 && World.Current.Input.PointerPressed;
        ends.AppendPoint(position);
        ends.Update();
        if (ends.Count < 2)
            return;
        (_brush.worldMinHeightPoint, _brush.worldMaxHeightPoint) = (ends.GetPointAt(0), ends.GetPointAt(1));
        PaintHeights(position, LODTerrainTool.Slop, 1);
    }

    private void PaintEarth(Vector3 position)
    {
        // Off the land, or where the tile has no terrain, nothing is painted.
        if (Scene.GetTileAt(position) is not { } tile || tile.terrain.OrNull() is not { } ground)
            return;
        if (!_paintedGround.TryGetValue(tile, out var paint))
            _paintedGround.Add(tile, paint = new(Scene.terrainConfig));
        _brush.strengthen = Strength;
        _brush.PaintSplatsmap(
            paint, tile.position, position, Scene.GetSplat(new("Textures/Ground/Earth", new(4, 4, 0, 0))), insertIndex: -1);
        ground.ShowPreview(paint);
    }

    /// <summary>
    /// Planting uses just the first kind of plant, while erasing goes through all kinds.
    /// </summary>
    private void PaintPlants(Vector3 position, bool erases)
    {
        _brush.strengthen = 4;
        if (Scene.detailDatabase is { } plants)
            for (int kind = 0; kind < plants.m_DetailPrototypes.Count; kind++)
                if (erases || kind == 0)
                    _brush.PaintDetail(plants, position, kind, erases);
    }

    private void FillPond(Vector3 position)
    {
        // One pond for each tile: a held touch calls this on frame after frame, and without the
        // check each call would add another.
        if (Scene.GetTileAt(position) is not { } tile || _ponds.ContainsKey(tile))
            return;
        var data = new WaterData
        {
            height = Scene.terrainData.GetHeightAt(position, Scene.terrainConfig) + 1.5f,
            waterVisibleDepth = 2,
            horizonColor = World.Current.Atmosphere.FogColor,
        };
        var water = Water.CreateWaterGameObject(data, Scene.terrainConfig);
        water.Node.Position = tile.position with { Y = data.height };
        water.UpdateDepthMap(Scene);
        water.BuildMaterial(Scene.terrainConfig);
        _ponds.Add(tile, water);
    }

    /// <summary>Puts the plants on the changed ground.</summary>
    private void EndStroke() => Scene.detailRenderer?.BuildMesh();

    private Vector3? GroundUnder(Vector2 pointer)
    {
        var ray = Scene.mainCamera!.ScreenToRay(pointer);
        // Walks along the ray in steps of 0.5 and takes the first point below the ground, which
        // lies up to half a unit past the surface. Null means that no ground was met within the
        // distance.
        for (float distance = 1; distance < MaxPointerDistance; distance += 0.5f)
            if (ray.At(distance) is var position && position.Y < Scene.terrainData.GetHeightAt(position, Scene.terrainConfig))
                return position;
        return null;
    }

    private static Texture MakeRoundPicture()
    {
        const int size = 16;
        var picture = new Texture(size, size) { KeepsPixels = true, Repeats = false };
        for (int i = 0; i < size * size; i++)
        {
            // The distance is 0 at the middle and 1 at the rim. Pixel (8, 8) gets 0.09 and an
            // alpha of about 0.99; the corner pixel gets 1.33, which the limit turns into 0.
            float distance = Vector2.Distance(new(i % size + 0.5f, i / size + 0.5f), new(size / 2f)) / (size / 2f);
            picture.SetPixel(i % size, i / size, Color.White with { A = Math.Max(0, 1 - distance * distance) });
        }
        return picture;
    }

    private sealed class Painter : Component
    {
        private bool _isPainting;

        public WorkshopStage Stage { get; set; } = null!;

        protected override void OnFrame()
        {
            var touches = World.Input.Touches;
            // A touch over a window doesn't paint, or a click on a tool's button would also change
            // the ground behind it.
            bool isPainting = touches.Length > 0 && !World.Pointers.IsOverWindow(touches[0]);
            if (isPainting && Stage.GroundUnder(touches[0].Position) is { } position)
                Stage._tool!(position);
            // Compares with the last frame to find the end of a stroke, so the field may be
            // updated only after this.
            if (_isPainting && !isPainting)
                Stage.EndStroke();
            _isPainting = isPainting;
        }
    }
}
