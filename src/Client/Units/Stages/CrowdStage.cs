using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units.Stages;

/// <summary>
/// Sixty players on the market of Herongate, as a server would tell of them: dressed, named, running about, practising, riding and talking.
/// </summary>
public sealed class CrowdStage : PanelStage
{
    private const int Count = 60;
    private const int Town = 1002;

    /// <summary>Of the free lane between the western stalls, which runs along x.</summary>
    private static readonly Vector3 s_middle = new(-15, 0, -2.4f);

    protected override void BuildWorld() => new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();

    protected override void Open()
    {
        new Node("combining").AddComponent<CharacterCombineControl>();
        UIManager.CreatePanel<PlayerHeadPanel>();
        var loader = new Node("viewer").AddComponent<LoadScene>();
        (loader.sceneID, loader.targetPositon) = (Town, s_middle);
        loader.Node.AddComponent<Onlooker>();
        loader.Load();
    }

    /// <summary>Lets the people in once the town stands, and then sways slowly before them.</summary>
    private sealed class Onlooker : Component
    {
        private static readonly string[] s_models = ["11", "12", "21", "22", "31", "32"];

        private double? _since;

        protected override void OnFrame()
        {
            if (Node.GetComponent<LoadScene>()?.scene is not { loadSceneComplate: true, mainCamera: var camera } scene || camera == null)
                return;
            if (_since == null)
                LetIn(scene);
            _since ??= World.Clock.Time;
            var middle = s_middle with { Y = scene.SampleHeight(s_middle, interpolation: true) };
            var (x, z) = MathF.SinCos(-MathF.PI / 2 + 0.2f * MathF.Sin((float)(World.Clock.Time - _since) * 0.1f));
            camera.Node.Position = middle + new Vector3(x * 22, 9, z * 22);
            camera.Node.LookAt(middle + new Vector3(-4, 0, 0));
            camera.FieldOfView = 38;
        }

        /// <summary>
        /// They stand like the seeds of a sunflower: evenly, but in no rows. Runners have the middle of their circles in that of the lane.
        /// </summary>
        private static void LetIn(GameScene scene)
        {
            for (int i = 0; i < Count; i++)
            {
                var (x, z) = MathF.SinCos(i * 2.4f);
                var place = s_middle + new Vector3(x * 1.9f, 0, z * 0.66f) * MathF.Sqrt(i + 1);
                var body = Person.Add(i, s_models[i % s_models.Length], place).mVisualTrans!;
                if (Person.IsRunner(i))
                    place = place with { Z = s_middle.Z } - body.Right * Person.Radius;
                body.Position = place with { Y = scene.SampleHeight(place, interpolation: true) };
            }
        }
    }

    /// <summary>Gives one of them something to do.</summary>
    internal sealed class Person : Component
    {
        /// <summary>Of the circle that he runs.</summary>
        public const float Radius = 3.4f;

        private const float Speed = 6;
        private const float DegreesInSecond = Speed / Radius * 180 / MathF.PI;

        private static readonly string[] s_families = ["Wei", "Lin", "Shen", "Gu", "Xiao", "Bai", "Tang", "Luo", "Yun", "Mo"];
        private static readonly string[] s_names = ["Feng", "Yue", "Qing", "Lan", "Jian", "Xue", "Zhao"];
        private static readonly string[] s_clothes = ["coat", "robe", "jacket"];
        private static readonly string[] s_weapons = ["spear", "fan", "sabre"];
        private static readonly string[] s_marks = ["mark_fox", "mark_dragon", "mark_fox_snow"];
        private static readonly string[] s_sayings =
            ["Who comes along to the temple?", "Well struck!", "I sell a good sabre, hardly used, and never against a friend."];
        private static readonly int[] s_actions =
            [ActionName.AC_Attack1, ActionName.AC_Skill2, ActionName.AC_Action4, ActionName.AC_Attack3];

        private CPlayerObject _player = null!;
        private int _number;
        private double _next;
        private int _turn;
        private bool _runs;

        public static CPlayerObject Add(int number, string model, Vector3 place)
        {
            var player = SampleFolk.AddPlayer($"{s_families[number % s_families.Length]} {s_names[number % s_names.Length]}",
                model, place, [.. LooksOf(number, model)]);
            Person person = player.mVisualTrans!.AddComponent<Person>();
            person.Node.EulerAngles = new(0, number * 47, 0);
            (person._player, person._number) = (player, number);
            return player;
        }

        public static bool IsRunner(int number) => number % 3 == 1;

        protected override void OnFirstFrame()
        {
            _player.ShowObjName();
            _next = World.Clock.Time + _number % 10 * 0.15;
        }

        protected override void OnFrame()
        {
            if (World.Clock.Time > _next && _player.mFBX != null)
                Decide();
            if (!_runs)
                return;
            Node.EulerAngles += new Vector3(0, (float)World.Clock.FrameTime * DegreesInSecond, 0);
            Node.Position += Node.Forward * (float)World.Clock.FrameTime * Speed;
        }

        internal static IEnumerable<(string, object)> LooksOf(int number, string model)
        {
            int job = model[0] - '1', look = number / 6 % 5;
            yield return (ObjPropDefine.PropNation, number % 3);
            yield return (ObjPropDefine.PropVipLevel, number % 5 == 0 ? number / 10 : 0);
            yield return (ObjPropDefine.PropWeapon, $"{s_weapons[job]}_{1 + look % 2}");
            yield return (ObjPropDefine.PropCloth, look switch
            {
                0 => "",
                1 or 2 => $"{s_clothes[job]}_{look}_{(model[1] == '1' ? 'm' : 'f')}",
                _ => $"cloth{model[1]}_{(look == 3 ? "festival" : "moonlit")}",
            });
            if (number % 4 == 1)
                yield return (ObjPropDefine.PropGuildName, "River Lanterns");
            if (number % 7 == 4)
                yield return (ObjPropDefine.PropActivatedRide, $"MountSkin00{1 + number / 7 % 5}");
            if (number % 8 == 3)
                yield return (ObjPropDefine.MarkerSkinID, s_marks[number % s_marks.Length]);
        }

        /// <summary>Who runs comes full circle, so that the crowd stays where it is.</summary>
        private void Decide()
        {
            _runs = !_runs && IsRunner(_number);
            _next = World.Clock.Time + (_runs ? 360 / DegreesInSecond : 2 + _number % 5);
            _player.MoveState(_runs);
            if (!_runs && _number % 3 == 0 && _player.rideT == RideState.Normal)
                _player.DoAction(s_actions[_number % s_actions.Length], 1);
            if ((_number + _turn++) % 29 == 2)
                _player.mPlayerHeadPanel?.AddTalkInfo(_player, s_sayings[_number % s_sayings.Length]);
            else
                _player.mPlayerHeadPanel?.RemoveTalkInfo(_player.mstrIdent);
        }
    }
}
