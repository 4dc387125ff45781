using System.Linq;
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Movement.Stages;

/// <summary>
/// The player's role in the river valley, without a server. Some keys may be pressed for a start; then the player leads it.
/// </summary>
public abstract class RoleStage : Stage
{
    private const int Scene = 3011;
    private const float RunSpeed = 8;
    private const int Energy = 1000;

    /// <summary>Where the role begins, and where it looks.</summary>
    protected abstract Vector3 Place { get; }

    protected abstract float Yaw { get; }

    /// <summary>Keys and how long they are held, by the second in which that begins.</summary>
    protected virtual (float Second, Key Key, float Length)[] Keys => [];

    public override void Build()
    {
        Config.assetLoadFrom = AssetLoadFrom.Bundle;
        Config.mbDynamicRes = true;
        GameLoader.Create();
        PoolManagerUtils.Init();
        FirstScene.MakeCameras();
        var loader = new Node("loader").AddComponent<LoadScene>();
        loader.targetPositon = Place;
        TemplateManager.Init(() =>
        {
            ObjectManager.LoadQinggongInfos();
            var follower = World.Current!.Find("FirstPersonCamera")!.AddComponent<FirstPersonCameraControl>();
            if (SceneConfigManager.GetCameraInfo(Scene.ToString()) is { } config)
                (follower.mOffsetPos, follower.mOffsetRot) = (config.OffsetPos, config.OffsetRot);
            loader.Load();
            loader.Node.AddComponent<Player>().Begin(loader, this);
        });
    }

    /// <summary>What the server would tell of the role.</summary>
    private void TellRole()
    {
        ObjectID id = default;
        id.Set(1, 1);
        var core = (GameCore)Instance.Get<Game>()!.GetCore();
        core.OnEntryScene(id, 0, null);
        var place = new OuterPost { x = Place.X, y = Place.Y, z = Place.Z, orient = Yaw * Angles.DegreesToRadians };
        if (core.OnAddObject(id, place, new() { x = Place.X, y = Place.Y, z = Place.Z }, 0, new LoadArchive()) is not { } role)
            return;
        role.SetPropInt(ObjPropDefine.PropType, (int)CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER);
        role.SetPropString(ObjPropDefine.PropResource, "31");
        role.SetPropFloat(ObjPropDefine.PropMoveSpeed, RunSpeed);
        role.SetPropInt("FlyEnergy", Energy);
        ObjectManager.CallAddObject(id.ToString());
    }

    private sealed class Player : Component
    {
        private readonly List<(float Second, Key Key, bool IsDown)> _keys = [];
        private LoadScene _loader = null!;
        private RoleStage _stage = null!;
        private float _time;

        public void Begin(LoadScene loader, RoleStage stage)
        {
            (_loader, _stage) = (loader, stage);
            _keys.AddRange(stage.Keys.SelectMany(key => new[] { (key.Second, key.Key, true), (key.Second + key.Length, key.Key, false) }).OrderBy(key => key.Item1));
        }

        protected override void OnFrame()
        {
            if (_loader.scene is not { loadSceneComplate: true })
                return;
            if (ObjectManager.mRole is not { } role)
            {
                _stage.TellRole();
                return;
            }
            _loader.targetPositon = role.Position;
            _time += (float)World.Clock.FrameTime;
            while (_keys is [var (second, key, isDown), ..] && second <= _time)
            {
                _keys.RemoveAt(0);
                World.Input.Add(new(isDown ? InputKind.KeyDown : InputKind.KeyUp) { Key = key });
            }
        }
    }
}

/// <summary>On the road before the bridge.</summary>
public sealed class WalkStage : RoleStage
{
    protected override Vector3 Place => new(100, 0, 84);

    protected override float Yaw => -90;
}

/// <summary>Leaps along the road, one after the other.</summary>
public sealed class LeapStage : RoleStage
{
    protected override Vector3 Place => new(170, 0, 75);

    protected override float Yaw => -90;

    protected override (float, Key, float)[] Keys =>
        [(0.5f, Key.W, 6), (1, Key.Space, 0.1f), (1.6f, Key.Space, 0.1f), (2.2f, Key.Space, 0.1f), (2.8f, Key.Space, 0.1f)];
}
