using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>How a unit gets its model, shows and hides it, and gives it back.</summary>
public partial class GameObjectUnit
{
    private const string SkyTag = "Skybox";

    /// <summary>Its model is on the way.</summary>
    public bool IsLoading { get; private set; }

    /// <summary>The owner keeps the node beyond the unit's end.</summary>
    public bool dontRemvoeIns;

    /// <summary>Shows the unit, as soon as its model is there.</summary>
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

    /// <summary>Hides the unit; its model stays. One that other scenes share goes on being seen.</summary>
    public void Invisible()
    {
        if (visible && ins != null && shareID < 0)
            Vanish(ins);
        visible = false;
    }

    /// <summary>Ends the unit. A shared model waits for the next scene.</summary>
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

    /// <summary>Gives the model back, unless scenes share it. The unit can be shown again.</summary>
    public virtual void DestroyStaticIns()
    {
        if (shareID >= 0)
            return;
        if (!dontRemvoeIns)
            ResourceManager.DestroyModel(ins, bCacheObject: false, poolName: null);
        ins = null;
    }

    /// <summary>Puts a new model in its place.</summary>
    protected virtual void Place(Node model)
    {
        model.SetParent(GameScene.root.Node);
        model.Name = "Unit_" + createID;
        model.LocalScale = localScale;
        ApplyLightmaps(model);
        if (model.Tag == SkyTag)
            scene!.skybox = model;
    }

    /// <summary>What stands in when the template is missing: a block, so that nobody runs into what he can't see.</summary>
    protected virtual Node MakeSubstitute()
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
            Take(shared);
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
            Take(CacheObjects.Instantiate(args[0], position, rotation).OrNull() ?? MakeSubstitute());
    }

    private void Take(Node model)
    {
        ins = model;
        Place(model);
        if (visible)
            Appear(model);
        else
            model.Active = false;
    }
}
