using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Grass;

/// <summary>
/// Shows the grass of a scene: around the viewer alone, as all of it would fill the memory. Patches that match the tiles are part of them.
/// </summary>
public sealed class DetailRenderer
{
    /// <summary>Grass stays until it is this much further away than it is seen.</summary>
    private const float DropMargin = 60;

    /// <summary>Further away nobody sees how the grass bends.</summary>
    private const float BendDistance = 40;

    /// <summary>Who is so much higher flies over the grass.</summary>
    private const float FlyingHeight = 5;

    private static readonly (DetailRenderMode Mode, string Shader)[] s_passes =
        [(DetailRenderMode.kDetailBillboard, "Grass/WavingBillboard"), (DetailRenderMode.kDetailQuad, "Grass/Waving")];

    private readonly GameScene _scene;
    private readonly DetailDataBase _grass;
    private readonly Vector2 _size;
    private readonly int _lightmap;
    private readonly Material[] _materials;
    private readonly Node _root = new("GrassRoot");
    private readonly List<Plot> _plots = [];
    private readonly Treads _treads = new();
    private readonly bool _matchesTiles;

    /// <summary>Patches that workers grow now.</summary>
    private int _growing;

    internal DetailRenderer(GameScene scene, DetailDataBase grass, int lightmapIndex)
    {
        (_scene, _grass, _lightmap) = (scene, grass, lightmapIndex);
        var config = scene.terrainConfig;
        _size = new(config.sceneWidth, config.sceneHeight);
        _matchesTiles = config.reginRows == config.reginColumns && config.reginRows * config.tileCountPerSide == grass.GetPatchCount();
        _materials = [.. s_passes.Select(pass => new Material(pass.Shader, "grass") { Color = new(0.5f, 0.5f, 0.5f) })];
        for (int i = 0; i < grass.GetPatchCount() * grass.GetPatchCount(); i++)
        {
            var (x, y) = (i % grass.GetPatchCount(), i / grass.GetPatchCount());
            if (!grass.IsPatchEmpty(x, y))
                _plots.Add(new(x, y, (new Vector2(x + 0.5f, y + 0.5f) / grass.GetPatchCount() - new Vector2(0.5f)) * _size));
        }
    }

    /// <summary>How much of the grass grows, 0 to 1. Tell scenes that are shown with <see cref="BuildMesh"/>.</summary>
    public static float detailDensity { get; set; } = 1;

    /// <summary>Whoever walks through the grass bends it.</summary>
    public static bool dynamicDetail { get; set; } = true;

    /// <summary>The last frame had grass to wait for. Workers may have grown it since, but more may be missing.</summary>
    public bool IsGrowing { get; private set; }

    /// <summary>Goes on growing and bending. Once a frame.</summary>
    /// <param name="mostPlots">How many patches may grow at the same time, the nearest first.</param>
    public void Render(float viewDistance, int mostPlots = 1)
    {
        if (_grass.GetAtlasTexture() is not { } atlas)
            return;
        foreach (var material in _materials)
            material.MainTexture = atlas;
        Shader.Globals.Set("_WaveAndDistance", new Vector4(
            _grass.WavingGrassStrength, _grass.WavingGrassSpeed * 0.4f, _grass.WavingGrassAmount * 6, viewDistance * viewDistance));

        float reach = viewDistance + _size.X / _grass.GetPatchCount();
        while (_growing < mostPlots && NearestBare(reach) is { } bare)
            Grow(bare);
        IsGrowing = _growing > 0;
        foreach (var plot in _plots)
        {
            if (plot.HasGrown && DistanceOf(plot) > reach + DropMargin)
                plot.Clear();
            foreach (var patch in plot.Plants)
                patch.ShowWithin(_scene.eyePos, viewDistance);
        }
        _treads.Update((float)_root.World.Clock.FrameTime, _materials);
    }

    /// <summary>Grows everything anew with the present density.</summary>
    public void BuildMesh() => _plots.ForEach(plot => plot.Clear());

    /// <summary>Bends the plants around somebody who moves.</summary>
    /// <param name="scale">1 leaves them as they are; the larger, the wider they lie down within the radius.</param>
    public void AddTurbulence(Vector3 position, float radius, float scale)
    {
        if (!dynamicDetail || scale <= 1 || Vector3.Distance(position, _scene.eyePos) > BendDistance)
            return;
        if (position.Y - _scene.SampleHeight(position) < FlyingHeight)
            _treads.Add(position, radius * (1 - 1 / scale));
    }

    public void Clear()
    {
        BuildMesh();
        foreach (var material in _materials)
            material.Release();
        _root.Destroy();
    }

    private float DistanceOf(Plot plot) => Vector2.Distance(plot.Centre, new(_scene.eyePos.X, _scene.eyePos.Z));

    /// <summary>The node with which a plot is seen; null while its tile isn't there.</summary>
    private Node? ParentOf(Plot plot) =>
        _matchesTiles ? _scene.GetTileAt(new(plot.Centre.X, 0, plot.Centre.Y))?.terrain.OrNull()?.Node : _root;

    private Plot? NearestBare(float reach)
    {
        Plot? nearest = null;
        foreach (var plot in _plots)
        {
            if (!plot.HasGrown && DistanceOf(plot) < reach && ParentOf(plot) != null)
                (nearest, reach) = (plot, DistanceOf(plot));
        }
        return nearest;
    }

    private void Grow(Plot plot)
    {
        var (heights, density) = (_scene.terrainData, detailDensity);
        var meshes = new Mesh?[s_passes.Length];
        plot.Growth = meshes;
        bool isBuilt = false;
        _growing++;
        _root.World.Bundles.Run<object>(Build, () =>
        {
            _growing--;
            if (plot.Growth != meshes)
                return null;
            // The worker's error shows again here, where it is reported.
            if (!isBuilt)
                Build();
            Plant(plot, meshes);
            return null;
        });

        void Build()
        {
            for (int i = 0; i < meshes.Length; i++)
                meshes[i] = GrassMesh.Build(_grass, plot.X, plot.Y, s_passes[i].Mode, _size, heights, density);
            isBuilt = true;
        }
    }

    private void Plant(Plot plot, Mesh?[] meshes)
    {
        // The ground may have gone meanwhile.
        if (ParentOf(plot).OrNull() is not { } parent)
        {
            plot.Clear();
            return;
        }

        for (int i = 0; i < meshes.Length; i++)
            if (meshes[i].OrNull() is { } mesh)
                plot.Plants.Add(new(mesh, Show(mesh, _materials[i], parent)));
    }

    private Node Show(Mesh mesh, Material material, Node parent)
    {
        var node = new Node("grass", parent) { Layer = GameLayer.Layer_Plant };
        node.Position = new(-_size.X / 2, 0, -_size.Y / 2);
        var renderer = node.AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.Material, renderer.CastsShadows) = (mesh, material, false);
        renderer.Lightmap = _lightmap;
        return node;
    }

    /// <summary>The place of a patch, and the plants that grow there now.</summary>
    private sealed class Plot(int x, int y, Vector2 centre)
    {
        public int X => x;

        public int Y => y;

        public Vector2 Centre => centre;

        public List<GrassPatch> Plants { get; } = [];

        /// <summary>What grew here last, or still grows; null where the ground is bare.</summary>
        public Mesh?[]? Growth { get; set; }

        public bool HasGrown => Growth != null;

        public void Clear()
        {
            Plants.ForEach(patch => patch.Destroy());
            Plants.Clear();
            Growth = null;
        }
    }
}
