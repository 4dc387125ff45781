using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Client.Units.Stages;
using Orrin.Engine.Stages;

namespace Orrin.Client.Scene.Stages;

/// <summary>A place in one of the scenes, without login and server. Once it stands, the stage sets the camera and lets people in.</summary>
/// <param name="place">Around where the scene is streamed, x and z.</param>
public abstract class PlaceStage(int sceneID, Vector2 place) : Stage
{
    /// <summary>The scene stands and the stage has been set.</summary>
    public bool IsOpen { get; private set; }

    public LoadScene Loader { get; private set; } = null!;

    protected GameScene Scene => Loader.scene!;

    public sealed override void Build()
    {
        (Config.assetLoadFrom, Config.mbDynamicRes) = (AssetLoadFrom.Bundle, true);
        GameLoader.Create();
        PoolManagerUtils.Init();
        FirstScene.MakeCameras();
        new Node("combining").AddComponent<CharacterCombineControl>();
        Loader = new Node("viewer").AddComponent<LoadScene>();
        (Loader.sceneID, Loader.targetPositon) = (sceneID, new(place.X, 0, place.Y));
        IsOpen = false;
        Loader.StartRoutine(OpenWhenLoaded());
        TemplateManager.Init(Loader.Load);
    }

    protected abstract void Open();

    /// <summary>A place by its x and z, with y counted from the ground.</summary>
    protected Vector3 OnGround(Vector3 place) => place with { Y = place.Y + Scene.SampleHeight(place, interpolation: true) };

    /// <summary>Sets the camera. Heights are counted from the ground.</summary>
    protected void Look(Vector3 from, Vector3 to, float view = 50)
    {
        var camera = Scene.mainCamera!;
        camera.FieldOfView = view;
        camera.Node.Position = OnGround(from);
        camera.Node.LookAt(OnGround(to));
    }

    /// <summary>Somebody who lives here and stands about.</summary>
    protected void AddNpc(string model, float x, float z, float facing) => ResourceManagerEx.LoadRes(
        "Prefabs/Npc/" + model, args => CacheObjects.Instantiate(args[0], OnGround(new(x, 0, z)), Angles.FromEuler(new(0, facing, 0))),
        LoadedWeight.High, TYPERES.ETE_PREFAB);

    /// <summary>One of the players of <see cref="CrowdStage"/>, by whose number he may ride.</summary>
    protected CPlayerObject AddPlayer(int number, string model, Vector2 place, bool practises = false)
    {
        var player = CrowdStage.Person.Add(number, model, OnGround(new(place.X, 0, place.Y)));
        player.mVisualTrans!.GetComponent<CrowdStage.Person>()!.Enabled = practises;
        return player;
    }

    /// <summary>A player who goes along a way and back.</summary>
    protected CPlayerObject AddRunner(int number, string model, float speed, params Vector2[] way)
    {
        var player = AddPlayer(number, model, way[0]);
        player.mVisualTrans!.AddComponent<Stroller>().Begin(way, speed, () => player.MoveState(true));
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
