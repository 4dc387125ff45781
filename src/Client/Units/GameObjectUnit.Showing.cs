using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Loading, showing, hiding and releasing the unit's model.</summary>
public partial class GameObjectUnit
{
    private const string SkyTag = "Skybox";

    /// <summary>Whether its model is being loaded.</summary>
    public bool IsLoading { get; private set; }

    /// <summary>The owner keeps the node after the unit's end.</summary>
    public bool dontRemvoeIns;

    /// <summary>Shows the unit as soon as its model is loaded.</summary>
    public void Visible()
    {
        if (destroyed || willRemoved || visible)
            return;
        visible = true;
        if (ins != null)
            Appear(ins);
        else if (prePath.Length == 0)
            LogSystem.LogError("prePath is NULL !");
        else if (!IsLoading)
            LoadModel();
    }

    /// <summary>Hides the unit, but keeps its model. A model that scenes share stays visible.</summary>
    public void Invisible()
    {
        if (visible && ins != null && shareID < 0)
            Vanish(ins);
        visible = false;
    }

    /// <summary>Destroys the unit. A shared model is kept for the next scene.</summary>
    public virtual void Destroy()
    {
        if (destroyed)
            return;
        if (shareID >= 0 && ins != null && scene is not null)
            scene.AddShareIns(shareID, ins);
        else if (!dontRemvoeIns)
            ResourceManager.DestroyModel(ins, bCacheObject: false, poolName: null);
        ins = null;
        visible = active = false;
        destroyed = true;
        scene = null;
    }

    /// <summary>Releases the model, unless scenes share it. The unit can be shown again.</summary>
    public virtual void DestroyStaticIns()
    {
        if (shareID >= 0)
            return;
        if (!dontRemvoeIns)
            ResourceManager.DestroyModel(ins, bCacheObject: false, poolName: null);
        ins = null;
    }

    /// <summary>Places the model in the scene.</summary>
    protected virtual void PlaceModel(Node model)
    {
        model.SetParent(GameScene.root.Node);
        model.Name = "Unit_" + createID;
        model.LocalScale = localScale;
        ApplyLightmaps(model);
        if (model.Tag == SkyTag)
            scene!.skybox = model;
    }

    /// <summary>A grey block in place of a missing template, so that the player sees what blocks the way.</summary>
    protected virtual Node CreatePlaceholder()
    {
        var substitute = new Node("Missing") { Position = position };
        var block = new Node("block", substitute) { LocalPosition = new(0, 0.5f, 0) }.AddComponent<MeshRenderer>();
        (block.Mesh, block.Material) = (MeshShapes.Cube, new("Custom/CharacterWithRimLight") { Color = new(0.5f, 0.5f, 0.5f) });
        return substitute;
    }

    protected virtual void Appear(Node model)
    {
        model.Active = true;
        ActiveWorshipCallBack?.Invoke(model);
        SetAlphaForStaticUnit.Start(model, appears: true);
    }

    protected virtual void Vanish(Node model) => SetAlphaForStaticUnit.Start(model, appears: false);

    private void LoadModel()
    {
        if (shareID >= 0 && scene!.GetShareIns(shareID) is { } shared)
        {
            (shared.Position, shared.Rotation) = (position, rotation);
            SetModel(shared);
            return;
        }
        IsLoading = true;
        ResourceManagerEx.LoadRes(prePath, OnLoaded, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    private void OnLoaded(params object?[] args)
    {
        IsLoading = false;
        if (destroyed || willRemoved || ins != null)
            ResourceManager.UnloadAsset(args[0]);
        else
            SetModel(CacheObjects.Instantiate(args[0], position, rotation).OrNull() ?? CreatePlaceholder());
    }

    private void SetModel(Node model)
    {
        ins = model;
        PlaceModel(model);
        if (visible)
            Appear(model);
        else
            model.Active = false;
    }
}
