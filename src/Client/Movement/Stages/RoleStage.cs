using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Movement.Stages;

/// <summary>The player's role in the river valley, without a server. A script may press keys.</summary>
public abstract class RoleStage : Stage
{
    private const int Scene = 3011;
    private const float RunSpeed = 8;
    private const int LeapEnergy = 1000;

    protected abstract Vector3 StartPosition { get; }

    /// <summary>The role's heading at the start, in degrees.</summary>
    protected abstract float Yaw { get; }

    /// <summary>The digits of career and sex, as "31".</summary>
    protected virtual string Model => "31";

    /// <summary>Actions and the seconds at which they run.</summary>
    protected virtual (float Second, Action Does)[] Script => [];

    public override void Build()
    {
        Config.assetLoadFrom = AssetLoadFrom.Bundle;
        Config.mbDynamicRes = true;
        GameLoader.Create();
        PoolManagerUtils.Init();
        SystemSetting.LoadDefaultConfig();
        FirstScene.CreateCameras();

        // With a loaded scene, a role that becomes ready would ask for a server and the main window.
        GameSceneManager.mbSceneLoaded = false;
        new Node("Timers").AddComponent<TimerDriver>();
        var loader = new Node("loader").AddComponent<LoadScene>();
        loader.targetPositon = StartPosition;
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

    protected static Hand Hand => new(World.Current);

    /// <summary>Mounts the role as the server would; an empty skin dismounts it.</summary>
    protected static void Ride(string skin) => ObjectManager.mRole?.mDataObject?.SetPropString(ObjPropDefine.PropActivatedRide, skin);

    /// <summary>Adds the role to the scene, as the server would.</summary>
    private void AddRole()
    {
        ObjectID id = default;
        id.Set(1, 1);
        var core = (GameCore)Instance.Get<Game>()!.GetCore();
        core.OnEntryScene(id, 0, null);
        var position = new OuterPost { x = StartPosition.X, y = StartPosition.Y, z = StartPosition.Z,
            orient = Yaw * Angles.DegreesToRadians };
        if (core.OnAddObject(id, position, new() { x = StartPosition.X, y = StartPosition.Y, z = StartPosition.Z }, 0,
            new LoadArchive()) is not { } role)
            return;
        role.SetPropInt(ObjPropDefine.PropType, (int)CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER);
        role.SetPropString(ObjPropDefine.PropResource, Model);
        role.SetPropFloat(ObjPropDefine.PropMoveSpeed, RunSpeed);
        role.SetPropInt("FlyEnergy", LeapEnergy);
        role.SetPropString(ObjPropDefine.PropActivatedRide, "");
        ObjectManager.CallAddObject(id.ToString());
    }

    private sealed class Player : Component
    {
        private Queue<(float Second, Action Does)> _script = [];
        private LoadScene _loader = null!;
        private RoleStage _stage = null!;
        private float _time;

        public void Begin(LoadScene loader, RoleStage stage) => (_loader, _stage, _script) = (loader, stage, new(stage.Script));

        protected override void OnFrame()
        {
            if (_loader.scene is null)
                return;
            if (ObjectManager.mRole is not { } role)
            {
                _stage.AddRole();
                return;
            }
            _loader.targetPositon = role.Position;
            if (role.mFBX == null || !_loader.scene.loadSceneComplate)
            {
                // Otherwise the scene would do this only after a while.
                if (role.mVisualTrans != null)
                    role.OnCreateFBX();
                return;
            }
            _time += (float)World.Clock.FrameTime;
            while (_script.TryPeek(out var next) && next.Second <= _time)
                _script.Dequeue().Does();
        }

        protected override void OnQuitting()
        {
            ObjectManager.RemovePlayerAll();
            ObjectManager.mRole = null;
            GameSceneManager.mbSceneLoaded = true;
        }
    }
}

/// <summary>The role on the road in front of the bridge.</summary>
public sealed class WalkStage : RoleStage
{
    protected override Vector3 StartPosition => new(100, 0, 84);

    protected override float Yaw => -90;
}

/// <summary>Leaps along the road, one after the other.</summary>
public sealed class LeapStage : RoleStage
{
    protected override Vector3 StartPosition => new(170, 0, 75);

    protected override float Yaw => -90;

    protected override (float, Action)[] Script =>
    [
        (0.5f, () => Hand.HoldKey(Key.W)), (1, () => Hand.PressKey(Key.Space)), (1.6f, () => Hand.PressKey(Key.Space)),
        (2.2f, () => Hand.PressKey(Key.Space)),
        (2.8f, () => Hand.PressKey(Key.Space)), (6, () => Hand.ReleaseKey(Key.W)),
    ];
}

/// <summary>Gets on a horse and rides onto the bridge.</summary>
public sealed class RideStage : RoleStage
{
    protected override Vector3 StartPosition => new(104, 0, 84);

    protected override float Yaw => -90;

    protected override (float, Action)[] Script =>
        [(0.5f, () => Ride("MountSkin001")), (3, () => Hand.HoldKey(Key.W)), (7, () => Hand.ReleaseKey(Key.W)), (7.5f, () => Ride(""))];
}

/// <summary>Runs into the lake and swims.</summary>
public sealed class SwimStage : RoleStage
{
    protected override Vector3 StartPosition => new(-78, 0, -152);

    protected override float Yaw => 0;

    protected override (float, Action)[] Script => [(0.5f, () => Hand.HoldKey(Key.W)), (8, () => Hand.ReleaseKey(Key.W))];
}

/// <summary>An automatic flight over the village and the river, leap by leap.</summary>
public sealed class FlightStage : RoleStage
{
    protected override Vector3 StartPosition => new(190, 0, 71);

    protected override float Yaw => -84;

    protected override (float, Action)[] Script => [(0.5f, Begin)];

    private static void Begin()
    {
        var show = World.Current.Find("loader")!.AddComponent<QinggongShowControl>();
        show.SetDatas("ValleyFlight", QinggongShowControl.QingGongMode.None);
        show.Showtime(null);
    }
}

/// <summary>An arrow that points to the inn.</summary>
public sealed class ArrowStage : RoleStage
{
    protected override Vector3 StartPosition => new(124, 0, 92);

    protected override float Yaw => 20;

    protected override (float, Action)[] Script => [(0.5f, () => ObjectManager.mRole?.SetRoleArrowTarget(new Vector3(108, 22, 114), 0))];
}
