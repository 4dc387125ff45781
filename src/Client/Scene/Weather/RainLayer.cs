using Orrin.Client.Resources;
using Orrin.Engine.Drawing;
using Orrin.Framework;

namespace Orrin.Client.Scene.Weather;

/// <summary>
/// The common base of falling rain and its splashes: the meshes for the boxes below this node, and their shared material.
/// </summary>
public abstract class RainLayer : Component
{
    private Material _material = null!;
    private Texture? _heights;

    public int numberOfParticles { get; set; }

    /// <summary>The width of the rainy area around the viewer.</summary>
    public float areaSize { get; set; } = 40;

    public float areaHeight { get; set; } = 15;

    public Mesh[] preGennedMeshes { get; private set; } = [];

    public int preGennedIndex { get; private set; }

    /// <summary>0 to 1.</summary>
    [NotStored]
    public float Strength
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            _material.Set("_Strength", value);
        }
    }

    protected abstract string ShaderName { get; }

    protected abstract float DropSize { get; }

    protected abstract float MeshHeight { get; }

    /// <summary>The next of the meshes, in turn.</summary>
    public Mesh GetPreGennedMesh() => preGennedMeshes[preGennedIndex++ % preGennedMeshes.Length];

    protected override void OnCreated()
    {
        preGennedMeshes = DropMeshes.Make(numberOfParticles, areaSize, MeshHeight);
        _material = new(ShaderName);
        _material.Set("_AreaSize", areaSize);
        _material.Set("_AreaHeight", areaHeight);
        _material.Set("_DropSize", DropSize);
        _material.Set("_Strength", 0);
        if (GameScene.mainScene is not { } scene)
            return;
        _material.Set("_SceneSize", scene.terrainConfig.sceneWidth);
        ResourceManagerEx.LoadRes($"Scenes/{scene.sceneID}/Heights", TakeHeights, LoadedWeight.Low, TYPERES.ETE_TEXTURE2D_PNG);
    }

    protected override void OnDestroyed()
    {
        foreach (var mesh in preGennedMeshes)
            mesh.Release();
        if (_heights != null)
            ResourceManager.UnloadAsset(_heights);
    }

    /// <summary>Gives a box one of the layer's meshes.</summary>
    internal void Fill(Node box)
    {
        var renderer = box.AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.Material) = (GetPreGennedMesh(), _material);
        (renderer.CastsShadows, renderer.ReceivesShadows) = (false, false);
    }

    private void TakeHeights(object?[] loaded)
    {
        if (IsDestroyed)
            ResourceManager.UnloadAsset(loaded[0]);
        else
            _material.Set("_Heights", _heights = (loaded[0] as Texture).OrNull());
    }
}
