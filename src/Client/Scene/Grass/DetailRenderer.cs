using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Grass;

/// <summary>Shows the grass of a scene. Patches that match the tiles come and go with them.</summary>
public sealed class DetailRenderer
{
    private const int PatchesPerFrame = 3;

    private static readonly (DetailRenderMode Mode, string Shader)[] s_passes =
        [(DetailRenderMode.kDetailBillboard, "Grass/WavingBillboard"), (DetailRenderMode.kDetailQuad, "Grass/Waving")];

    private readonly GameScene _scene;
    private readonly DetailDataBase _grass;
    private readonly Vector2 _size;
    private readonly int _lightmap;
    private readonly Material[] _materials;
    private readonly Node _root = new("GrassRoot");
    private readonly List<GrassPatch> _patches = [];
    private readonly List<(int X, int Y)> _waiting = [];
    private readonly bool _matchesTiles;

    internal DetailRenderer(GameScene scene, DetailDataBase grass, int lightmapIndex)
    {
        (_scene, _grass, _lightmap) = (scene, grass, lightmapIndex);
        var config = scene.terrainConfig;
        _size = new(config.sceneWidth, config.sceneHeight);
        _matchesTiles = config.reginRows == config.reginColumns && config.reginRows * config.tileCountPerSide == grass.GetPatchCount();
        _materials = [.. s_passes.Select(pass => new Material(pass.Shader, "grass") { Color = new(0.5f, 0.5f, 0.5f) })];
        Await();
    }

    /// <summary>How much of the grass grows, 0 to 1. Tell scenes that are shown with <see cref="BuildMesh"/>.</summary>
    public static float detailDensity { get; set; } = 1;

    /// <summary>Whoever walks through the grass bends it.</summary>
    public static bool dynamicDetail { get; set; } = true;

    /// <summary>Goes on growing and bending. Once a frame.</summary>
    public void Render(float viewDistance)
    {
        if (_grass.GetAtlasTexture() is not { } atlas)
            return;
        foreach (var material in _materials)
            material.MainTexture = atlas;
        Shader.Globals.Set("_WaveAndDistance", new Vector4(
            _grass.WavingGrassStrength, _grass.WavingGrassSpeed * 0.4f, _grass.WavingGrassAmount * 6, viewDistance * viewDistance));

        int left = PatchesPerFrame;
        for (int i = _waiting.Count - 1; i >= 0 && left > 0; i--)
        {
            if (!TryGrow(_waiting[i]))
                continue;
            _waiting.RemoveAt(i);
            left--;
        }
        foreach (var patch in _patches)
        {
            patch.ShowWithin(_scene.eyePos, viewDistance);
            patch.Update((float)_root.World.Clock.FrameTime);
        }
    }

    /// <summary>Grows everything anew with the present density.</summary>
    public void BuildMesh()
    {
        DestroyPatches();
        Await();
    }

    /// <summary>Bends the plants around somebody who moves.</summary>
    /// <param name="scale">How much the nearest sway; 1 is no more than usual.</param>
    public void AddTurbulence(Vector3 position, float radius, float scale)
    {
        if (!dynamicDetail)
            return;
        foreach (var patch in _patches)
            patch.Bend(position, radius, scale);
    }

    public void Clear()
    {
        DestroyPatches();
        _waiting.Clear();
        foreach (var material in _materials)
            material.Release();
        _root.Destroy();
    }

    private void Await()
    {
        _waiting.Clear();
        for (int i = 0; i < _grass.GetPatchCount() * _grass.GetPatchCount(); i++)
        {
            var place = (i % _grass.GetPatchCount(), i / _grass.GetPatchCount());
            if (!_grass.IsPatchEmpty(place.Item1, place.Item2))
                _waiting.Add(place);
        }
    }

    private void DestroyPatches()
    {
        _patches.ForEach(patch => patch.Destroy());
        _patches.Clear();
    }

    /// <summary>False while the tile isn't there with which the patch is seen.</summary>
    private bool TryGrow((int X, int Y) place)
    {
        var parent = _root;
        if (_matchesTiles)
        {
            var centre = (new Vector2(place.X + 0.5f, place.Y + 0.5f) / _grass.GetPatchCount() - new Vector2(0.5f)) * _size;
            if (_scene.GetTileAt(new(centre.X, 0, centre.Y))?.terrain.OrNull() is not { } ground)
                return false;
            parent = ground.Node;
        }

        for (int i = 0; i < s_passes.Length; i++)
        {
            var mesh = GrassMesh.Build(_grass, place.X, place.Y, s_passes[i].Mode, _size, _scene.terrainData, detailDensity);
            if (mesh != null)
                _patches.Add(new(mesh, Show(mesh, _materials[i], parent)));
        }
        return true;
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
}
