/*
 * Takes a new role along the valley's road to the town and back, trying keys, stick, camera,
 * leaps, horse and water on the way, and then breaks the connection at different moments of a
 * scene change. The routines for login, arrival, transfer and the horse also serve the other
 * journeys. Routines hand over held keys, camera angle and position to the next step, so a step
 * can't be moved alone. Arrive closes each scene change: it tells the new role object from the old
 * one and waits until the window can be used.
 */
using System.Diagnostics;
using System.Linq;
using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Engine.Input;
using Orrin.Engine.Picking;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Tools;
using static Orrin.Desktop.Journeys.Autopilot;

namespace Orrin.Desktop.Journeys;

public sealed partial class Journey
{
    /// <summary>
    /// The numbers by which both the server's world and the client's scene manager know these two
    /// scenes.
    /// </summary>
    private const int ValleyScene = 11;
    private const int TownScene = 12;

    // Along the road of the valley, from west to east.
    private static readonly Vector2 s_westBank = new(57, 84), s_bridge = new(76, 84), s_eastBank = new(100, 84), s_green = new(122, 83);
    private static readonly Vector2 s_fields = new(168, 74), s_gate = new(196, 70), s_roadToTown = new(214, 69);

    // Across the river, north of the bridge.
    private static readonly Vector2 s_westOfFord = new(64, 100), s_ford = new(80, 99), s_eastOfFord = new(94, 97);

    // The tree on the village green, and the town's western exit.
    private static readonly Vector2 s_camphor = new(119, 96), s_roadToValley = new(-214, 0);

    /// <summary>
    /// Each step starts where the one before it left the role. W, for example, is pressed in Leap,
    /// held through Glide and released in Land.
    /// </summary>
    private Step[] Road =>
    [
        new("login", ReachLogin, "login_music_01"),
        new("guest", SignIn, "ui_click"),
        new("valley", CreateRole, "music_valley"),
        new("offers", AwaitOffers),
        new("bag", OpenBag),
        new("weapon", PutOnWeapon),
        new("sale", SellTea),
        new("world", CloseBag),
        new("gift", OpenGift),
        new("keys", WalkByKeys, "role_grass_foot"),
        new("stick", WalkByStick, "role_grass_foot"),
        new("turn", TurnCamera),
        new("zoom", ZoomCamera),
        new("tilt", TiltCamera),
        new("leap", Leap, "leap"),
        new("glide", Glide, "glide"),
        new("land", Land, "land"),
        new("mount", Mount, "whistle"),
        new("bridge", RideOntoBridge, "horse_grass_foot"),
        new("ford", Swim, "splash", "role_water_foot"),
        new("people", MeetPeople),
        new("chosen", ChoosePlayer),
        new("town", GoToTown, "music_town"),
        new("back", ComeBack, "music_valley"),
        new("return", LoseConnection, "music_valley"),
        new("between", LoseBetweenScenes, "music_town"),
        new("loading", LoseWhileLoading, "music_valley"),
        new("entering", LoseWhileEntering, "music_town"),
        new("home", WakeUpInValley, "music_valley"),
        new("sprint", Sprint, "role_grass_foot", "leap"),
    ];

    /// <summary>
    /// The shortest way to a swimming role: it gets the horse directly, without the walks and leaps
    /// of Road.
    /// </summary>
    private Step[] Ride =>
    [
        new("login", ReachLogin),
        new("guest", SignIn),
        new("valley", CreateRole),
        new("saddle", GetHorse),
        new("bridge", RideOntoBridge),
        new("ford", Swim),
    ];

    private Hand Hand => _pilot.Hand;

    private static bool IsConnected => Instance.Get<Game>()!.GameState == EmGameState.EM_GAME_STATE_GAMING;

    /// <summary>
    /// Needs a role whose unit has been created; Arrive waits for that unit's model.
    /// </summary>
    private static YMoveControl Leaps => Role.mDynamicUnit!.yMoveControl!;

    /// <summary>
    /// Measured from the terrain below the role, so it is near 0 for a role that stands on a slope.
    /// </summary>
    private static float HeightAboveGround => Role.Position.Y - GameSceneManager.scene!.SampleHeight(Role.Position, interpolation: true);

    private static IEnumerator<Wait?> ReachLogin()
    {
        yield return Until(() => Shown<LoginPanel>("LoginInBtn") != null, "the login");
        yield return Wait.Seconds(2);
    }

    private IEnumerator<Wait?> SignIn()
    {
        yield return _pilot.Click<LoginPanel>("LoginInBtn");
        yield return Wait.Seconds(1);
        yield return _pilot.Click<LoginPanel>("GuideLoginBtn");
        yield return Until(() => Shown<CreateRolePanel>("BtnCreateRole") != null, "the role creation");
        yield return Wait.Seconds(3);
    }

    private IEnumerator<Wait?> CreateRole()
    {
        // Without a previous role, Arrive accepts the first one that is ready.
        yield return _pilot.Click<CreateRolePanel>("BtnCreateRole");
        yield return StartRoutine(Arrive(ValleyScene, previousRole: null));
    }

    private IEnumerator<Wait?> WalkByKeys()
    {
        Expect(!Role.isOnMount && Shown<PlayerMainPanel>("ride") == null, "a new role to go on foot");
        // The way is measured from here, along the camera's view, so that a step to the side
        // doesn't count. W stays down at the end, and WalkByStick releases it.
        var start = MapPosition;
        Hand.HoldKey(Key.W);
        yield return Until(() => Role.mRoleControl!.controlMode == RoleControl.ControlMode.Input && AheadOfCamera(MapPosition - start) > 8,
            "W to lead away from the camera");
    }

    private IEnumerator<Wait?> WalkByStick()
    {
        Hand.ReleaseKey(Key.W);
        // The role must have stopped, or the rest of the walk by key would count for the stick.
        yield return StartRoutine(AwaitServerPosition());
        var start = MapPosition;
        Hand.MoveTo(Shown<PlayerMainPanel>("stick")!);
        Hand.Press();
        Hand.MoveBy(0, -50);
        // The stick is pulled towards −y, so the same measure must now fall below −8. The control
        // mode shows that the stick and not a key leads the role.
        yield return Until(() => Role.mRoleControl!.controlMode == RoleControl.ControlMode.Joy && AheadOfCamera(MapPosition - start) < -8,
            "the stick to lead towards the camera");
    }

    private IEnumerator<Wait?> TurnCamera()
    {
        // Lets go of the stick that WalkByStick still holds, as the role must stand while the
        // camera turns.
        Hand.Release();
        yield return StartRoutine(AwaitServerPosition());
        var (position, view) = (MapPosition, Camera.Node.Forward);
        yield return _pilot.Face(s_fields);
        // A product below −0.5 means that the view has turned by more than 120 degrees. The role
        // may have moved by less than half a unit meanwhile.
        yield return Until(() => Vector3.Dot(view, Camera.Node.Forward) < -0.5f && Vector2.Distance(MapPosition, position) < 0.5f,
            "the camera to turn around a role that stands");
    }

    private IEnumerator<Wait?> ZoomCamera()
    {
        float distance = Vector3.Distance(Camera.Node.Position, Role.Position);
        Hand.MoveTo(OpenView);
        Hand.TurnWheel(-4);
        // The distance is compared with the one before the wheel turned, so the step doesn't
        // depend on the camera's usual distance.
        yield return Until(() => Vector3.Distance(Camera.Node.Position, Role.Position) > distance + 3, "the wheel to draw the camera back");
    }

    private IEnumerator<Wait?> TiltCamera()
    {
        float height = Camera.Node.Position.Y;
        yield return _pilot.Drag(new(0, -300), 0.6);
        yield return Until(() => Camera.Node.Position.Y > height + 2, "a pull downwards to raise the camera");
    }

    /// <summary>Leaps with the button. The next leaps, in <see cref="Glide"/>, use the key.</summary>
    private IEnumerator<Wait?> Leap()
    {
        // Turns the wheel back by the 4 notches of ZoomCamera, and the drag below lowers the
        // camera that TiltCamera raised.
        Hand.TurnWheel(4);
        yield return _pilot.Drag(new(0, 330), 0.5);
        Hand.HoldKey(Key.W);
        // The role gets a short run before the button is clicked. W remains down for the leaps in
        // Glide.
        yield return Wait.Seconds(0.4);
        yield return _pilot.Click<PlayerMainPanel>("Qinggong");
        // The state alone could change without a movement, so the role must also be more than 2
        // above the ground.
        yield return Until(() => Role.QingGongState == QinggongStage.FirstUp && HeightAboveGround > 2, "the button to leap");
    }

    private IEnumerator<Wait?> Glide()
    {
        // Three leaps by key follow the one by button, which makes the fourth the one that glides.
        // The pause of 0.55 seconds lets each leap begin before the next press.
        for (int leap = 0; leap < 3; leap++)
        {
            Hand.PressKey(Key.Space);
            yield return Wait.Seconds(0.55);
        }
        Expect(Leaps.YMoveUpType == QinggongYMoveUpType.Fly && HeightAboveGround > 5, "the fourth leap to glide");
    }

    private IEnumerator<Wait?> Land()
    {
        Hand.ReleaseKey(Key.W);
        // The flag is awaited first and the height afterwards, since the role could be marked as
        // landed while its model still hangs above the ground.
        yield return Until(() => !Role.IsInAir, "the landing");
        yield return Until(() => Math.Abs(HeightAboveGround) < 0.2f, "the role on the ground");
        yield return Until(() => Role.LastQinggongEnergy < Role.MaxQinggongEnergy, "the energy that the leaps cost");
    }

    private IEnumerator<Wait?> Mount()
    {
        yield return _pilot.Face(s_green);
        // Turning to the green beforehand sets the direction for the ride in the next step.
        yield return StartRoutine(GetHorse());
        yield return Wait.Seconds(1);
    }

    /// <summary>In the story, the player gets the horse later. Here the server gives it at once.</summary>
    private IEnumerator<Wait?> GetHorse()
    {
        // The server's gift comes first, because the button is of use only to a player who owns a
        // horse.
        _server.Change(static world => LocalServer.Features.Mounts.GiveHorse(world.Players.Single()));
        yield return _pilot.Click<PlayerMainPanel>("ride");
        // Being on the mount isn't enough: mReadyRide must have ended too, before the role is told
        // to run.
        yield return Until(() => Role.isOnMount && !Role.mReadyRide, "the role on the horse");
    }

    private IEnumerator<Wait?> RideOntoBridge()
    {
        yield return _pilot.Run(s_green, s_eastBank, s_bridge);
        // The bridge lies over the river, so this fails if the role is treated as if it were in
        // the water below.
        Expect(Role.isOnMount && !Role.mDynamicUnit!.underwater, "a rider above the water");
    }

    private IEnumerator<Wait?> Swim()
    {
        yield return _pilot.Run(s_westBank, s_westOfFord, s_ford);
        // Both must hold, since riding into the ford has to take the role off its horse.
        Expect(Role.mDynamicUnit!.underwater && !Role.isOnMount, "a swimmer without his horse");
    }

    private IEnumerator<Wait?> MeetPeople()
    {
        yield return _pilot.Run(s_eastOfFord, s_eastBank, s_green - new Vector2(3, 0));
        yield return _pilot.Face(s_camphor);
        yield return Wait.Seconds(1);
        // Names and models appear with a delay, so both kinds are awaited here. ChoosePlayer needs
        // such a player to click on.
        yield return Until(() => Named<CNpcObject>().Any() && Named<CPlayerObject>().Any(CanBeChosen),
            "villagers and other players under their names");
    }

    /// <summary>Whether a click on the player's chest would reach the player.</summary>
    private static bool CanBeChosen(CGameObject other)
    {
        // A window above the player would take the click, whatever stands behind it.
        if (World.Current.Pointers.IsOverWindow(new(-1, ChestOf(other), Vector2.Zero, TouchPhase.Began)))
            return false;
        // The ray also meets monsters and villagers, so somebody who stands in front of the player
        // makes the result false.
        var ray = GameSceneManager.scene!.mainCamera!.ScreenToRay(ChestOf(other));
        return World.Current.Pick(ray, GameLayer.Mask_Player | GameLayer.Mask_Monster | GameLayer.Mask_NPC)?.Collider.Node == other.mFBX;
    }

    /// <summary>The position of a character's chest on the screen.</summary>
    private static Vector2 ChestOf(CGameObject other)
    {
        // One unit above the character's position, which is at its feet.
        var chest = GameSceneManager.scene!.mainCamera!.WorldToScreen(other.Position + Vector3.UnitY);
        return new(chest.X, chest.Y);
    }

    private IEnumerator<Wait?> ChoosePlayer()
    {
        // Presses and releases take turns, one per check: the first check presses, the second
        // releases and looks for the result, the third tries again. The button is thus never left
        // down at the end, and a player who walks on is aimed at anew.
        bool isDown = false;
        yield return Until(
            () =>
            {
                if (isDown)
                    Hand.Release();
                else if (Named<CPlayerObject>().FirstOrDefault(CanBeChosen) is { } other)
                {
                    Hand.MoveTo(ChestOf(other));
                    Hand.Press();
                }

                isDown = !isDown;
                return !isDown && (Shown<PlayerMainPanel>("SelectPlayer") != null || Shown<PlayerMainPanel>("SelectPlayers") != null);
            },
            "a player to be chosen by a click");
    }

    private IEnumerator<Wait?> GoToTown()
    {
        // Remembered before the run, because the scene changes by itself at the end of the road
        // and brings a new role object.
        var previousRole = Role;
        yield return _pilot.Run(s_fields, s_gate, s_roadToTown);
        yield return StartRoutine(Arrive(TownScene, previousRole));
    }

    private IEnumerator<Wait?> ComeBack()
    {
        var previousRole = Role;
        yield return _pilot.Face(s_roadToValley);
        yield return _pilot.Run(s_roadToValley);
        yield return StartRoutine(Arrive(ValleyScene, previousRole));
    }

    private IEnumerator<Wait?> LoseConnection()
    {
        yield return _pilot.Run(s_fields);
        // The server must know the final position, since the role is expected within 2 of it after
        // the reconnection.
        yield return StartRoutine(AwaitServerPosition());
        var (previousRole, position) = (Role, MapPosition);
        _server.CloseConnections();
        yield return StartRoutine(Arrive(ValleyScene, previousRole));

        // A traveller may stand there by now. Then the role is next to it.
        Expect(Vector2.Distance(MapPosition, position) < 2, $"the role at {position} again, not at {MapPosition}");
    }

    private IEnumerator<Wait?> LoseBetweenScenes()
    {
        // No iterator itself, so the listener is in place as soon as the step starts, before the
        // returned routine asks for the transfer.
        DisconnectAfter<SysEventServerExitScene>();
        return Transfer(TownScene);
    }

    private IEnumerator<Wait?> LoseWhileLoading()
    {
        var previousRole = Role;
        TransferRole(ValleyScene);
        // A progress strictly between 0 and 1 catches the load while it is under way. At 0 or 1
        // the loss would test another moment.
        yield return Until(
            () => GameSceneManager.sceneID == ValleyScene && GameSceneManager.mfSceneProgress is > 0 and < 1, "the valley to load");
        _server.CloseConnections();
        yield return StartRoutine(Arrive(ValleyScene, previousRole));
    }

    private IEnumerator<Wait?> LoseWhileEntering()
    {
        DisconnectAfter<SysEventServerEntryScene>();
        return Transfer(TownScene);
    }

    private IEnumerator<Wait?> WakeUpInValley() => Transfer(ValleyScene);

    private IEnumerator<Wait?> Transfer(int scene)
    {
        // The old role must be kept before the transfer starts, or Arrive couldn't tell it from
        // the new one.
        var previousRole = Role;
        TransferRole(scene);
        yield return StartRoutine(Arrive(scene, previousRole));
    }

    private void TransferRole(int scene) => _server.Change(world => world.Players.Single().GoTo(world.Scene(scene)!));

    /// <summary>Closes the connection right after an event, as if that had been the last message to arrive.</summary>
    private static void DisconnectAfter<T>() where T : BaseEvent
    {
        Events<T>.AddListener(Disconnect);

        static void Disconnect(T message)
        {
            // Removes itself first, so that only the first message of this type causes a loss and
            // the later reconnection goes undisturbed.
            Events<T>.RemoveListener(Disconnect);
            var connection = Instance.Get<Game>()!.GetCore().GetMainNet()!;
            // The processer is left before the socket is closed with an error, which makes it look
            // like a broken line and not a logout.
            connection.GetProcesser()!.Leave();
            connection.Close(EmSocketReason.EM_SOCKET_CLOSE_ERROR, bForceClear: true);
        }
    }

    private IEnumerator<Wait?> Sprint()
    {
        Hand.MoveTo(Shown<PlayerMainPanel>("Qinggong")!);
        // The button is held here, whereas Leap clicks it: holding leads to a sprint, and letting
        // go ends it with a great leap.
        Hand.Press();
        yield return Until(() => Role.Sprint && !Role.isOnMount, "the held button to sprint");
        yield return Wait.Seconds(1);
        Hand.Release();
        yield return Until(() => Role.QingGongState == QinggongStage.SpeFirstUp, "a great leap at its end");
    }

    /// <summary>Waits until the role is in a scene. Each scene change creates a new <see cref="CRoleObject"/>.</summary>
    private IEnumerator<Wait?> Arrive(int scene, CRoleObject? previousRole)
    {
        // The old object can still be ready when the change begins, so the role must be a
        // different one, and the game must be connected.
        yield return Until(() => ObjectManager.mRole is { IsRoleReady: true } role && role != previousRole && IsConnected, "the role");
        // Real time is taken here and compared at the end, because the waits between needn't last
        // that long on a real clock.
        long arrivalTime = Stopwatch.GetTimestamp();
        Expect(GameSceneManager.sceneID == scene, $"scene {scene}");
        // Only a role that arrives during a cutscene has to skip it. The main window is awaited
        // after that.
        if (SequenceControl.isTotlePlaying)
            yield return StartRoutine(SkipCutscene());
        yield return Until(
            () => Shown<PlayerMainPanel>("stick") != null && Role.mDynamicUnit!.fbx != null, "its model and the main window");
        yield return Wait.Seconds(3);
        // The introduction may or may not have opened, so this attempts the click without
        // insisting on it.
        _pilot.TryClick("ActivityIntroPanel", "BtnClose");

        // If a new connection is lost within a second of real time, the game asks the player before it reconnects.
        yield return Until(() => Stopwatch.GetElapsedTime(arrivalTime).TotalSeconds > 1, "a second to pass");
    }

    private IEnumerator<Wait?> SkipCutscene()
    {
        // Waits until the cutscene has run past 4, so that the picture shows it in progress, and
        // only then skips it.
        yield return Until(static () => SequenceControl.Player is { Moment: > 4 }, "the cutscene that greets a new role");
        yield return SavePicture("cutscene");
        yield return _pilot.Click<CGPanel>("SkipBtn");
        yield return Until(static () => !SequenceControl.isTotlePlaying, "the cutscene's end");
    }

    private IEnumerator<Wait?> AwaitServerPosition()
    {
        // Standing comes first, because a moving role's position would change during the
        // comparison. The server's destination then has to lie within 0.3 of the client's position
        // on the ground.
        yield return Until(() => !Role.mDynamicUnit!.moving, "the role to stand");
        yield return Until(
            () => _server.Read(world => world.Players.Single().Destination).DistanceTo(new(MapPosition.X, 0, MapPosition.Y, 0)) < 0.3f,
            "the server to know the position");
    }

    /// <summary>
    /// Only the horizontal part of the view is used, at length 1, so a tilted camera doesn't
    /// shorten the result. If the view runs along +Z, an offset of (3, 8) gives 8; the way back
    /// gives −8.
    /// </summary>
    private static float AheadOfCamera(Vector2 offset) =>
        Vector2.Dot(offset, Vector2.Normalize(new(Camera.Node.Forward.X, Camera.Node.Forward.Z)));

    /// <summary>The characters of a class that are visible, with readable name plates.</summary>
    private static IEnumerable<T> Named<T>() where T : CGameObject
    {
        // The plates are collected anew at each call, as they change with the characters around. A
        // character counts only with a fully opaque plate, a name that isn't empty and a model.
        List<HeadInfoItem> plates = [];
        UIManager.GetPanelScript<PlayerHeadPanel>()!.Node.GetComponentsBelow(plates);
        return plates.Where(IsReadable).Select(plate => plate.obj).OfType<T>().Where(other => other.mFBX != null);

        static bool IsReadable(HeadInfoItem plate) => plate.Node.GetComponent<OpacityGroup>()!.Opacity == 1
            && plate.Node.FindBelow("NameText")?.GetComponent<Text>() is { IsLive: true, Content.Length: > 0 };
    }
}
