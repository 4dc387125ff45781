/*
 * Loads a town and fills it with sample players to show a busy crowd. Open creates the helpers and
 * starts the loader; the Director on the loader's node waits for the scene, adds the people once
 * and then guides the camera each frame. Each player gets a Person, which chooses a new action
 * whenever its time is up. Looks, names and timing all derive from the player's number, so the
 * crowd is the same at each start.
 */
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units.Stages;

/// <summary>
/// Sixty players on the market of Herongate, with the data that a server would send: dressed, named, running about, practising, riding and
/// talking.
/// </summary>
public sealed class CrowdStage : PanelStage
{
    private const int Count = 60;
    private const int Town = 1002;

    /// <summary>The centre of the free lane between the western stalls, which runs along x.</summary>
    private static readonly Vector3 s_centre = new(-15, 0, -2.4f);

    protected override void BuildWorld() => new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();

    protected override void Open()
    {
        new Node("combining").AddComponent<CharacterCombineControl>();
        UIManager.CreatePanel<PlayerHeadPanel>();
        // The scene and position are set before Load, and the Director shares the node because it
        // looks for the loader there.
        var loader = new Node("viewer").AddComponent<LoadScene>();
        (loader.sceneID, loader.targetPositon) = (Town, s_centre);
        loader.Node.AddComponent<Director>();
        loader.Load();
    }

    /// <summary>Adds the people once the town is loaded, and then moves the camera slowly to and fro.</summary>
    private sealed class Director : Component
    {
        private static readonly string[] s_models = ["11", "12", "21", "22", "31", "32"];

        /// <summary>
        /// Null until the people have been added; also the zero point of the camera's swing.
        /// </summary>
        private double? _startTime;

        protected override void OnFrame()
        {
            // Loading takes a while, so this is tried again each frame until the scene and its
            // camera are there.
            if (Node.GetComponent<LoadScene>()?.scene is not { loadSceneComplate: true, mainCamera: var camera } scene || camera == null)
                return;
            if (_startTime == null)
                AddPeople(scene);
            _startTime ??= World.Clock.Time;
            var centre = s_centre with { Y = scene.SampleHeight(s_centre, interpolation: true) };
            // The angle swings by 0.2 radians, about 11 degrees, around -90 degrees, once in some
            // 63 seconds. In the middle x is -1 and z is 0, so the camera stands 22 to the west of
            // the centre and looks along the lane.
            var (x, z) = MathF.SinCos(-MathF.PI / 2 + 0.2f * MathF.Sin((float)(World.Clock.Time - _startTime) * 0.1f));
            camera.Node.Position = centre + new Vector3(x * 22, 9, z * 22);
            camera.Node.LookAt(centre + new Vector3(-4, 0, 0));
            camera.FieldOfView = 38;
        }

        /// <summary>Spreads the people in a spiral: evenly, but not in rows. The runners' circles are centred on the lane.</summary>
        private static void AddPeople(GameScene scene)
        {
            for (int i = 0; i < Count; i++)
            {
                // Steps of 2.4 radians are close to the golden angle, and the square root below
                // keeps the density even. The last person, 59, is at most 14.7 from the centre
                // along x and 5.1 along z.
                var (x, z) = MathF.SinCos(i * 2.4f);
                var position = s_centre + new Vector3(x * 1.9f, 0, z * 0.66f) * MathF.Sqrt(i + 1);
                var body = Person.Add(i, s_models[i % s_models.Length], position).mVisualTrans!;
                // A runner turns to the right, so the circle's centre lies one radius along Right.
                // Add has already set the rotation that this needs.
                if (Person.IsRunner(i))
                    position = position with { Z = s_centre.Z } - body.Right * Person.Radius;
                // The height is sampled last, since a runner has just been shifted to other
                // ground.
                body.Position = position with { Y = scene.SampleHeight(position, interpolation: true) };
            }
        }
    }

    /// <summary>The behaviour of one player.</summary>
    internal sealed class Person : Component
    {
        /// <summary>The radius of a runner's circle.</summary>
        public const float Radius = 3.4f;

        private const float Speed = 6;
        /// <summary>
        /// Speed divided by radius, in degrees: 6 / 3.4 is about 1.76 radians or 101 degrees per
        /// second. Change speed or radius freely; the circle still closes.
        /// </summary>
        private const float DegreesPerSecond = Speed / Radius * 180 / MathF.PI;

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
        private double _nextTime;
        private int _round;
        private bool _isRunning;

        public static CPlayerObject Add(int number, string model, Vector3 position)
        {
            // Ten family names and seven given names share no divisor, so 70 numbers pass before a
            // full name repeats. Number 12 is Shen Xue.
            var player = SampleFolk.AddPlayer($"{s_families[number % s_families.Length]} {s_names[number % s_names.Length]}",
                model, position, [.. LooksOf(number, model)]);
            Person person = player.mVisualTrans!.AddComponent<Person>();
            person.Node.EulerAngles = new(0, number * 47, 0);
            (person._player, person._number) = (player, number);
            return player;
        }

        public static bool IsRunner(int number) => number % 3 == 1;

        protected override void OnFirstFrame()
        {
            _player.ShowObjName();
            // Delays of 0 to 1.35 seconds keep the people from acting in step.
            _nextTime = World.Clock.Time + _number % 10 * 0.15;
        }

        protected override void OnFrame()
        {
            // While mFBX is null the choice stays due and is made in the first frame after it is
            // set.
            if (World.Clock.Time > _nextTime && _player.mFBX != null)
                ChooseAction();
            if (!_isRunning)
                return;
            Node.EulerAngles += new Vector3(0, (float)World.Clock.FrameTime * DegreesPerSecond, 0);
            Node.Position += Node.Forward * (float)World.Clock.FrameTime * Speed;
        }

        internal static IEnumerable<(string, object)> LooksOf(int number, string model)
        {
            // The model's first digit gives the career, from 0 to 2. The look changes after every
            // six people, so all six models appear in each look. Number 20 has model 21 and look
            // 3, and so gets fan_2 and cloth1_festival.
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
            // Number 11 gets MountSkin002; the remainder keeps the last digit between 1 and 5.
            if (number % 7 == 4)
                yield return (ObjPropDefine.PropActivatedRide, $"MountSkin00{1 + number / 7 % 5}");
            if (number % 8 == 3)
                yield return (ObjPropDefine.MarkerSkinID, s_marks[number % s_marks.Length]);
        }

        /// <summary>A runner always completes the circle, so that the crowd stays where it is.</summary>
        private void ChooseAction()
        {
            // Runners alternate between a circle and a rest; for others this stays false.
            _isRunning = !_isRunning && IsRunner(_number);
            // A circle takes 360 / 101, about 3.6 seconds; a rest takes 2 to 6, depending on the
            // number.
            _nextTime = World.Clock.Time + (_isRunning ? 360 / DegreesPerSecond : 2 + _number % 5);
            _player.MoveState(_isRunning);
            // Only numbers divisible by three practise, and not while riding.
            if (!_isRunning && _number % 3 == 0 && _player.rideT == RideState.Normal)
                _player.DoAction(s_actions[_number % s_actions.Length], 1);
            // The counter rises with each choice, so a person speaks at one choice in 29 and the
            // next choice removes the words. Numbers 2 and 31 speak at their first choice, number
            // 1 at its second.
            if ((_number + _round++) % 29 == 2)
                _player.mPlayerHeadPanel?.AddTalkInfo(_player, s_sayings[_number % s_sayings.Length]);
            else
                _player.mPlayerHeadPanel?.RemoveTalkInfo(_player.mstrIdent);
        }
    }
}
