using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Grass;

/// <summary>Draws the grass around the viewer. If each tile has one patch, the plants are children of their tile's ground.</summary>
public sealed class DetailRenderer
{
    /// <summary>Hidden grass is kept up to this far beyond the distance at which it is built.</summary>
    private const float RemovalMargin = 60;

    /// <summary>Units beyond this distance from the viewer don't bend the grass.</summary>
    private const float MaxBendDistance = 40;

    /// <summary>A unit this high above the ground doesn't touch the grass.</summary>
    private const float MinFlightHeight = 5;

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

    private int _pendingPlots;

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

    /// <summary>The share of plants that are shown, 0 to 1. Existing grass only changes with <see cref="BuildMesh"/>.</summary>
    public static float detailDensity { get; set; } = 1;

    /// <summary>Whether moving units bend the grass.</summary>
    public static bool dynamicDetail { get; set; } = true;

    /// <summary>Whether workers were building grass in the last frame.</summary>
    public bool IsGrowing { get; private set; }

    /// <summary>Builds missing grass and updates its movement. Call it once a frame.</summary>
    /// <param name="maxPendingPlots">The number of plots that may be built at the same time, the nearest first.</param>
    public void Render(float viewDistance, int maxPendingPlots = 1)
    {
        if (_grass.GetAtlasTexture() is not { } atlas)
            return;
        foreach (var material in _materials)
            material.MainTexture = atlas;
        Shader.Globals.Set("_WaveAndDistance", new Vector4(
            _grass.WavingGrassStrength, _grass.WavingGrassSpeed * 0.4f, _grass.WavingGrassAmount * 6, viewDistance * viewDistance));

        float maxDistance = viewDistance + _size.X / _grass.GetPatchCount();
        while (_pendingPlots < maxPendingPlots && FindNearestEmpty(maxDistance) is { } plot)
            StartBuild(plot);
        IsGrowing = _pendingPlots > 0;
        foreach (var plot in _plots)
        {
            if (plot.HasMeshes && DistanceOf(plot) > maxDistance + RemovalMargin)
                plot.Clear();
            foreach (var patch in plot.Plants)
                patch.ShowWithin(_scene.eyePos, viewDistance);
        }
        _treads.Update((float)_root.World.Clock.FrameTime, _materials);
    }

    /// <summary>Removes all grass. The next frames build it again with the current density.</summary>
    public void BuildMesh() => _plots.ForEach(plot => plot.Clear());

    /// <summary>Bends the plants around a moving unit.</summary>
    /// <param name="scale">Nothing is bent if this is 1 or less. A larger value widens the bent area within the radius.</param>
    public void AddTurbulence(Vector3 position, float radius, float scale)
    {
        if (!dynamicDetail || scale <= 1 || Vector3.Distance(position, _scene.eyePos) > MaxBendDistance)
            return;
        if (position.Y - _scene.SampleHeight(position) < MinFlightHeight)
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

    /// <summary>Null if it is the ground of a tile that isn't loaded.</summary>
    private Node? ParentOf(Plot plot) =>
        _matchesTiles ? _scene.GetTileAt(new(plot.Centre.X, 0, plot.Centre.Y))?.terrain.OrNull()?.Node : _root;

    private Plot? FindNearestEmpty(float maxDistance)
    {
        Plot? nearest = null;
        foreach (var plot in _plots)
        {
            if (!plot.HasMeshes && DistanceOf(plot) < maxDistance && ParentOf(plot) != null)
                (nearest, maxDistance) = (plot, DistanceOf(plot));
        }
        return nearest;
    }

    private void StartBuild(Plot plot)
    {
        var (heights, density) = (_scene.terrainData, detailDensity);
        var meshes = new Mesh?[s_passes.Length];
        plot.Meshes = meshes;
        bool isBuilt = false;
        _pendingPlots++;
        _root.World.Bundles.Run<object>(Build, () =>
        {
            _pendingPlots--;
            if (plot.Meshes != meshes)
                return null;
            // Errors are reported here, but not from the worker.
            if (!isBuilt)
                Build();
            ShowPlants(plot, meshes);
            return null;
        });

        void Build()
        {
            for (int i = 0; i < meshes.Length; i++)
                meshes[i] = GrassMesh.Build(_grass, plot.X, plot.Y, s_passes[i].Mode, _size, heights, density);
            isBuilt = true;
        }
    }

    private void ShowPlants(Plot plot, Mesh?[] meshes)
    {
        var parent = ParentOf(plot)!;
        for (int i = 0; i < meshes.Length; i++)
            if (meshes[i].OrNull() is { } mesh)
                plot.Plants.Add(new(mesh, AddNode(mesh, _materials[i], parent)));
    }

    private Node AddNode(Mesh mesh, Material material, Node parent)
    {
        var node = new Node("grass", parent) { Layer = GameLayer.Layer_Plant };
        node.Position = new(-_size.X / 2, 0, -_size.Y / 2);
        var renderer = node.AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.Material, renderer.CastsShadows) = (mesh, material, false);
        renderer.Lightmap = _lightmap;
        return node;
    }

    /// <summary>A patch's position on the ground, and its plants.</summary>
    private sealed class Plot(int x, int y, Vector2 centre)
    {
        public int X => x;

        public int Y => y;

        public Vector2 Centre => centre;

        public List<GrassPatch> Plants { get; } = [];

        /// <summary>
        /// The meshes, which workers may still be building; null before they are requested and after <see cref="Clear"/>.
        /// </summary>
        public Mesh?[]? Meshes { get; set; }

        public bool HasMeshes => Meshes != null;

        public void Clear()
        {
            Plants.ForEach(patch => patch.Destroy());
            Plants.Clear();
            Meshes = null;
        }
    }
}
