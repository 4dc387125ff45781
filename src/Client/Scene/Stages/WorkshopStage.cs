using System.Numerics;
using Orrin.Client.Scene.Editing;
using Orrin.Client.Scene.Regions;
using Orrin.Engine.Drawing;
using Brush = Orrin.Client.Scene.Editing.Brush;

namespace Orrin.Client.Scene.Stages;

/// <summary>
/// A meadow on which to try how a hill, a slope, a pond or a path would look, before one writes it down: the mouse does what the last
/// button says. Nothing is saved.
/// </summary>
public sealed class WorkshopStage() : PlaceStage(3011, new(160, 100))
{
    private const int BrushSize = 12;

    /// <summary>What a stroke adds in a frame.</summary>
    private const float Strength = 0.3f;
    private const float Reach = 120;

    private readonly Dictionary<Tile, LODTerrainData> _paint = [];
    private readonly Dictionary<Tile, Water> _ponds = [];
    private Brush _brush = null!;
    private Action<Vector3>? _tool;

    protected override void Open()
    {
        Look(new(160, 14, 72), new(160, 1, 100));
        _paint.Clear();
        _ponds.Clear();
        SamplerPoint.getIns().ClearPoint();
        _brush = new(Scene.terrainConfig);
        _brush.Load(MakeRoundPicture(), BrushSize);

        var controls = new Controls();
        _tool = null;
        AddTool("Raise", place => PaintHeights(place, LODTerrainTool.PaintHeight, Strength));
        AddTool("Lower", place => PaintHeights(place, LODTerrainTool.PaintHeight, -Strength));
        AddTool("Smooth", place => PaintHeights(place, LODTerrainTool.SmoothHeight, 1));
        AddTool("Slope", LaySlope);
        AddTool("Earth", PaintEarth);
        AddTool("Plants", place => PaintPlants(place, erases: false));
        AddTool("No plants", place => PaintPlants(place, erases: true));
        AddTool("Pond", FillPond);
        controls.AddButton("Cells", new CellView(Loader).ShowNext);
        Loader.Node.AddComponent<Painter>().Stage = this;
        Try();

        void AddTool(string name, Action<Vector3> tool)
        {
            _tool ??= tool;
            controls.AddButton(name, _ => _tool = tool);
        }
    }

    /// <summary>A little of everything, so that there is something to see.</summary>
    private void Try()
    {
        Vector3 hill = new(148, 0, 106), hollow = new(172, 0, 104);
        for (int i = 0; i < 14; i++)
        {
            PaintHeights(hill, LODTerrainTool.PaintHeight, Strength);
            PaintHeights(hollow, LODTerrainTool.PaintHeight, -Strength);
        }
        PaintHeights(hill, LODTerrainTool.SmoothHeight, 1);
        FillPond(hollow);
        for (int x = 146; x < 176; x += 3)
            PaintEarth(new(x, 0, 92));
        PaintPlants(hollow, erases: true);
        EndStroke();
    }

    private void PaintHeights(Vector3 place, LODTerrainTool tool, float strength)
    {
        (_brush.tool, _brush.strengthen) = (tool, strength);
        _brush.PaintHeightmap(Scene.terrainData, place);
        Vector3 low = place - new Vector3(BrushSize), high = place + new Vector3(BrushSize);
        foreach (var region in ((Vector3[])[low, high, low with { X = high.X }, high with { X = low.X }])
            .Select(corner => Scene.GetTileAt(corner)?.region).Distinct())
            region?.ShowHeights();
    }

    /// <summary>The first two presses set its ends.</summary>
    private void LaySlope(Vector3 place)
    {
        var ends = SamplerPoint.getIns();
        ends.enableSamplePoint = ends.Count < 2 && World.Current.Input.PointerPressed;
        ends.AppendPoint(place);
        ends.Update();
        if (ends.Count < 2)
            return;
        (_brush.worldMinHeightPoint, _brush.worldMaxHeightPoint) = (ends.GetPointAt(0), ends.GetPointAt(1));
        PaintHeights(place, LODTerrainTool.Slop, 1);
    }

    private void PaintEarth(Vector3 place)
    {
        if (Scene.GetTileAt(place) is not { } tile || tile.terrain.OrNull() is not { } ground)
            return;
        if (!_paint.TryGetValue(tile, out var paint))
            _paint.Add(tile, paint = new(Scene.terrainConfig));
        _brush.strengthen = Strength;
        _brush.PaintSplatsmap(paint, tile.position, place, Scene.GetSplat(new("Textures/Ground/Earth", new(4, 4, 0, 0))), insertIndex: -1);
        ground.Wear(paint);
    }

    private void PaintPlants(Vector3 place, bool erases)
    {
        _brush.strengthen = 4;
        if (Scene.detailDatabase is { } plants)
            for (int kind = 0; kind < plants.m_DetailPrototypes.Count; kind++)
                if (erases || kind == 0)
                    _brush.PaintDetail(plants, place, kind, erases);
    }

    private void FillPond(Vector3 place)
    {
        if (Scene.GetTileAt(place) is not { } tile || _ponds.ContainsKey(tile))
            return;
        var data = new WaterData
        {
            height = Scene.terrainData.GetHeightAt(place, Scene.terrainConfig) + 1.5f,
            waterVisibleDepth = 2,
            horizonColor = World.Current.Atmosphere.FogColor,
        };
        var water = Water.CreateWaterGameObject(data, Scene.terrainConfig);
        water.Node.Position = tile.position with { Y = data.height };
        water.UpdateDepthMap(Scene);
        water.BuildMaterial(Scene.terrainConfig);
        _ponds.Add(tile, water);
    }

    /// <summary>Plants grow on the ground as it is now.</summary>
    private void EndStroke() => Scene.detailRenderer?.BuildMesh();

    private Vector3? GroundUnder(Vector2 pointer)
    {
        var ray = Scene.mainCamera!.ScreenToRay(pointer);
        for (float away = 1; away < Reach; away += 0.5f)
            if (ray.At(away) is var place && place.Y < Scene.terrainData.GetHeightAt(place, Scene.terrainConfig))
                return place;
        return null;
    }

    private static Texture MakeRoundPicture()
    {
        const int size = 16;
        var picture = new Texture(size, size) { KeepsPixels = true, Repeats = false };
        for (int i = 0; i < size * size; i++)
        {
            float away = Vector2.Distance(new(i % size + 0.5f, i / size + 0.5f), new(size / 2f)) / (size / 2f);
            picture.SetPixel(i % size, i / size, Color.White with { A = Math.Max(0, 1 - away * away) });
        }
        return picture;
    }

    /// <summary>Paints while a button of the mouse is held.</summary>
    private sealed class Painter : Component
    {
        private bool _paints;

        public WorkshopStage Stage { get; set; } = null!;

        protected override void OnFrame()
        {
            var touches = World.Input.Touches;
            bool paints = touches.Length > 0 && !World.Pointers.IsOverWindow(touches[0]);
            if (paints && Stage.GroundUnder(touches[0].Position) is { } place)
                Stage._tool!(place);
            if (_paints && !paints)
                Stage.EndStroke();
            _paints = paints;
        }
    }
}
