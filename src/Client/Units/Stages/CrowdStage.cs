using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units.Stages;

/// <summary>Sixty players on a square, as a server would tell of them: dressed, named, walking about, fighting and riding.</summary>
public sealed class CrowdStage : PanelStage
{
    private const int Count = 60;

    protected override void Open()
    {
        new Node("combining").AddComponent<CharacterCombineControl>();
        Camera camera = World.Current.FindByTag("MainCamera")!.GetComponent<Camera>()!;
        camera.BaseMask = GameLayer.Mask_Everything & ~(GameLayer.Mask_UI | GameLayer.Mask_OutUI | GameLayer.Mask_UIModel);
        camera.Node.AddComponent<Circling>();
        UIManager.CreatePanel<PlayerHeadPanel>();
        string[] models = ["11", "12", "21", "22", "31", "32"];
        for (int i = 0; i < Count; i++)
        {
            var player = Person.Add(i, models[i % models.Length], new(i % 10 * 2.2f - 10, 0, i / 10 * 2.4f - 4));
            if (i == 0)
                UIManager.CallPanelFunc<PlayerHeadPanel>((plates, _) => ((PlayerHeadPanel)plates).ShowHP(player));
        }
    }

    /// <summary>Looks at the square from all sides.</summary>
    private sealed class Circling : Component
    {
        protected override void OnFrame()
        {
            var (x, z) = MathF.SinCos((float)World.Clock.Time * 0.15f + MathF.PI);
            Node.Position = new(x * 16, 6, z * 16 + 2);
            Node.LookAt(new(0, 1, 2));
        }
    }

    /// <summary>Gives one of them something to do.</summary>
    internal sealed class Person : Component
    {
        private static readonly int[] s_actions = [ActionName.AC_Attack1, ActionName.AC_Skill2, ActionName.AC_Action4, ActionName.AC_Attack3];

        private readonly CPlayerObject _player = new();
        private int _number;
        private double _next;
        private bool _walks;

        public static CPlayerObject Add(int number, string model, Vector3 place)
        {
            var data = new GameSceneObject();
            data.SetPropInt(ObjPropDefine.PropType, (int)CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER);
            data.SetPropString(ObjPropDefine.PropResource, model);
            data.SetPropWideStr(ObjPropDefine.PropName, $"Player {number + 1}");
            data.SetPropInt(ObjPropDefine.PropLevel, 20 + number);
            data.SetPropInt(ObjPropDefine.PropNation, number % 3);
            data.SetPropInt(ObjPropDefine.PropVipLevel, number % 5 == 0 ? number / 10 : 0);
            if (number % 4 == 1)
                data.SetPropWideStr(ObjPropDefine.PropGuildName, "River Lanterns");
            if (number % 9 == 4)
                data.SetPropString(ObjPropDefine.PropActivatedRide, "MountSkin001");

            Person person = new Node($"Unit_{number}") { Position = place, EulerAngles = new(0, number * 47, 0) }.AddComponent<Person>();
            var player = person._player;
            (player.mstrIdent, player.Name, player.mDataObject, player.miType) = ($"{number}", $"Player {number + 1}", data, CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER);
            (player.job, player.sex, player.mLevel, player.mHp, player.mMaxHP) = (model[0] - '0', model[1] - '0', 20 + number, 700, 1000);
            (player.mVisualTrans, player.mDynamicUnit) = (person.Node, new DynamicUnit(number) { ins = person.Node });
            person._number = number;
            person._next = number * 0.1;
            ModelLoader.LoadModel(person.Node, player, data);
            return player;
        }

        protected override void OnFrame()
        {
            if (World.Clock.Time > _next)
                Decide();
            if (!_walks)
                return;
            Node.EulerAngles += new Vector3(0, (float)World.Clock.FrameTime * 40, 0);
            Node.Position += Node.Forward * (float)World.Clock.FrameTime * 4;
        }

        private void Decide()
        {
            _next = World.Clock.Time + 2 + _number % 5;
            _player.ShowObjName();
            _walks = !_walks && _number % 3 > 0;
            _player.MoveState(_walks);
            if (!_walks && _player.rideT == RideState.Normal)
                _player.DoAction(s_actions[_number % s_actions.Length], 1);
        }
    }
}
