using System.Linq;
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Client.Movement.Stages;

/// <summary>
/// The player's role in the river valley, without a server. Keys may be pressed for a start; then the player leads it.
/// </summary>
public abstract class RoleStage : Stage
{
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
            if (SceneConfigManager.GetCameraInfo(loader.sceneID.ToString()) is { } config)
                (follower.mOffsetPos, follower.mOffsetRot) = (config.OffsetPos, config.OffsetRot);
            loader.Load();
            loader.Node.AddComponent<Player>().Begin(loader, this);
        });
    }

    private sealed class Player : Component
    {
        private readonly List<(float Second, Key Key, bool IsDown)> _keys = [];
        private LoadScene _loader = null!;
        private RoleStage _stage = null!;
        private CRoleObject? _role;
        private float _time;

        public void Begin(LoadScene loader, RoleStage stage)
        {
            (_loader, _stage) = (loader, stage);
            _keys.AddRange(stage.Keys.SelectMany(key => new[] { (key.Second, key.Key, true), (key.Second + key.Length, key.Key, false) }).OrderBy(key => key.Item1));
        }

        protected override void OnFrame()
        {
            if (_loader.scene is not { loadSceneComplate: true } scene)
                return;
            _role ??= Enter(scene);
            _loader.targetPositon = _role.mDynamicUnit!.position;
            _time += (float)World.Clock.FrameTime;
            while (_keys is [var (second, key, isDown), ..] && second <= _time)
            {
                _keys.RemoveAt(0);
                World.Input.Add(new(isDown ? InputKind.KeyDown : InputKind.KeyUp) { Key = key });
            }
        }

        private CRoleObject Enter(GameScene scene)
        {
            var role = new CRoleObject { job = 3, sex = 1, mfMoveSpeed = 8 };
            ObjectManager.mRole = role;
            var unit = scene.CreateDynamicUnit(_stage.Place with { Y = scene.SampleHeight(_stage.Place, interpolation: true) }, "Prefabs/MainRole/31");
            unit.createInsListener = () =>
            {
                role.mVisualTrans = unit.ins;
                unit.ins!.AddComponent<RoleControl>();
            };
            unit.AsMainUint();
            unit.lerpRotation = 0.35f;
            unit.RotaionY(_stage.Yaw * Angles.DegreesToRadians, immediately: false);
            unit.InitYMoveControl("slayer", isRole: true);
            role.mDynamicUnit = unit;
            return role;
        }
    }
}

/// <summary>Over the bridge and back below it.</summary>
public sealed class WalkStage : RoleStage
{
    protected override Vector3 Place => new(100, 0, 84);

    protected override float Yaw => -90;
}
