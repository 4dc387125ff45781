using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Client.Units.Stages;
using Orrin.Engine.Stages;

namespace Orrin.Client.Scene.Stages;

/// <summary>A stage in one of the game's scenes, without login and server.</summary>
/// <param name="position">The position around which the scene is loaded, x and z.</param>
public abstract class PlaceStage(int sceneID, Vector2 position) : Stage
{
    /// <summary>Whether <see cref="Open"/> has run.</summary>
    public bool IsOpen { get; private set; }

    public LoadScene Loader { get; private set; } = null!;

    protected GameScene Scene => Loader.scene!;

    public sealed override void Build()
    {
        (Config.assetLoadFrom, Config.mbDynamicRes) = (AssetLoadFrom.Bundle, true);
        GameLoader.Create();
        PoolManagerUtils.Init();
        FirstScene.CreateCameras();
        new Node("combining").AddComponent<CharacterCombineControl>();
        Loader = new Node("viewer").AddComponent<LoadScene>();
        (Loader.sceneID, Loader.targetPositon) = (sceneID, new(position.X, 0, position.Y));
        IsOpen = false;
        Loader.StartRoutine(OpenWhenLoaded());
        TemplateManager.Init(Loader.Load);
    }

    /// <summary>Called once the scene is loaded.</summary>
    protected abstract void Open();

    /// <summary>Converts a position whose y is counted from the ground.</summary>
    protected Vector3 OnGround(Vector3 position) => position with { Y = position.Y + Scene.SampleHeight(position, interpolation: true) };

    /// <summary>Sets the camera. Heights are counted from the ground.</summary>
    protected void Look(Vector3 from, Vector3 to, float view = 50)
    {
        var camera = Scene.mainCamera!;
        camera.FieldOfView = view;
        camera.Node.Position = OnGround(from);
        camera.Node.LookAt(OnGround(to));
    }

    /// <summary>Adds an NPC that stands still.</summary>
    protected void AddNpc(string model, float x, float z, float facing) => ResourceManagerEx.LoadRes(
        "Prefabs/Npc/" + model, args => CacheObjects.Instantiate(args[0], OnGround(new(x, 0, z)), Angles.FromEuler(new(0, facing, 0))),
        LoadedWeight.High, TYPERES.ETE_PREFAB);

    /// <summary>Adds a player like those of <see cref="CrowdStage"/>, whose name, clothes and mount depend on the number.</summary>
    protected CPlayerObject AddPlayer(int number, string model, Vector2 position, bool practises = false)
    {
        var player = CrowdStage.Person.Add(number, model, OnGround(new(position.X, 0, position.Y)));
        player.mVisualTrans!.GetComponent<CrowdStage.Person>()!.Enabled = practises;
        return player;
    }

    /// <summary>Adds a player who runs along a path and back.</summary>
    protected CPlayerObject AddRunner(int number, string model, float speed, params Vector2[] path)
    {
        var player = AddPlayer(number, model, path[0]);
        player.mVisualTrans!.AddComponent<Stroller>().Begin(path, speed, () => player.MoveState(true));
        return player;
    }

    private IEnumerator<Wait?> OpenWhenLoaded()
    {
        yield return Wait.Until(() => Loader.scene is { loadSceneComplate: true });
        Scene.ActivePostEffect(GameQuality.HIGH, isOn: true);
        Open();
        IsOpen = true;
    }
}
