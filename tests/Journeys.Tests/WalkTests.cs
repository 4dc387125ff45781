/*
 * Plays walks of the role in the running client against its local server. FindRoadTool starts a
 * walk and reports arrival through a callback, so the tests watch that callback together with
 * isAutoMoving: a walk can also end without arriving. Time passes only in calls such as Watch and
 * WaitUntil on the player, so a state has to be waited for before it is checked. Changes on the
 * server's side go through _services.Game.Change.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Desktop.Tests;
using Orrin.Engine;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Journeys.Tests;

/// <summary>The role walks by itself in the whole game, with its server.</summary>
public sealed class WalkTests : IDisposable
{
    /// <summary>
    /// These ids are compared with GameSceneManager.sceneID, while the path finder takes them as
    /// text.
    /// </summary>
    private const int Valley = 11;
    private const int Town = 12;
    private const int Mountain = 13;
    /// <summary>
    /// The height is left at 0, so the role's own height must be set to 0 before a distance is
    /// measured.
    /// </summary>
    private static readonly Vector3 s_abbot = new(0, 0, 112);

    private readonly Services _services = new();
    private readonly Player _player;

    public WalkTests()
    {
        _player = new(_services.Profile, "walks");
        _player.EnterWorld();
    }

    public void Dispose()
    {
        // The player runs on the profile of the services, so he has to go first.
        _player.Dispose();
        _services.Dispose();
    }

    [Fact]
    public void A_walk_leads_from_the_valley_through_the_town_to_the_abbot()
    {
        bool isThere = false;
        // A static switch; the way from the valley to the mountain crosses two borders between
        // scenes.
        FindRoadTool.canCrossScene = true;
        FindRoadTool.FindPath($"{Mountain}", s_abbot, 4, () => isThere = true, null, 4, bTransfer: true);

        // A fetter only delays it.
        _player.Watch(2);
        Fetter(true);
        // Taken only after the client knows of the fetter. A position read earlier would include
        // steps the role still made, and the limit of 1 might be exceeded.
        var place = ObjectManager.mRole!.Position;
        _player.Watch(1);
        Assert.True(Vector3.Distance(place, ObjectManager.mRole.Position) < 1);
        Fetter(false);

        // The role has to be mounted as well, which happens after the scene has changed.
        _player.WaitUntil(() => GameSceneManager.sceneID == Town && ObjectManager.mRole is { isOnMount: true }, "the role to ride through the town");
        _player.Watch(10);
        _player.Photograph("town");
        _player.WaitUntil(() => isThere, "the abbot");
        _player.Photograph("abbot");
        // The limit of 6 leaves some room around the 4 passed to FindPath, as the role stops near
        // the abbot and not on him.
        Assert.True(GameSceneManager.sceneID == Mountain && Vector3.Distance(ObjectManager.mRole!.Position with { Y = 0 }, s_abbot) < 6);
        Assert.False(FindRoadTool.isAutoMoving);
    }

    [Fact]
    public void The_map_leads_and_carries()
    {
        var meadow = new Vector3(60, 0, 78);
        UIManager.CreatePanel<MapPanel>();
        _player.WaitFor<MapPanel>();
        var map = UIManager.GetPanelScript<MapPanel>()!;
        var picture = map.Node.FindBelow("regionImage")!;
        // A place in the world becomes a point on the map picture and then one on the screen, so
        // the click goes through the same conversion back as a player's click.
        var point = map.mBigmapController!.TranslateVecter(meadow);
        map.OnPointerDown(new(0, picture.Area!.ToScreen(new(point.X, point.Y)), picture));
        // Waiting for the start first matters: the wait for the end below would otherwise be over
        // at once, before the role has set out.
        _player.WaitUntil(() => FindRoadTool.isAutoMoving, "his role to set out");
        _player.Watch(1);
        _player.Photograph("map");
        _player.WaitUntil(() => !FindRoadTool.isAutoMoving, "his role to arrive");
        Assert.True(Vector3.Distance(ObjectManager.mRole!.Position with { Y = 0 }, meadow) < 3, $"it stands at {ObjectManager.mRole.Position}");

        _player.Press<MapPanel>("nationMapBtn");
        _player.Press<MapPanel>("Region2");
        _player.Watch(1);
        _player.Photograph("transfer");
        // The scene's id changes before the role can be used, and the next step needs its control.
        _player.WaitUntil(() => GameSceneManager.sceneID == Town && ObjectManager.mRole is { IsRoleReady: true }, "the town");

        // What the role comes for isn't forgotten at the door.
        bool isBack = false;
        ObjectManager.mRole!.mRoleControl!.AutoFindCrossSencePath($"{Valley}", new(170, 0, 73), 4, () => isBack = true);
        _player.WaitUntil(() => isBack, "the valley again");
        Assert.Equal(Valley, GameSceneManager.sceneID);
    }

    [Fact]
    public void The_players_hand_ends_a_walk_and_what_cannot_be_reached_is_approached()
    {
        bool isThere = false;
        FindRoadTool.FindPath($"{Valley}", new(38, 0, 112), 2, () => isThere = true, null, 0, bTransfer: false);
        _player.Watch(1);
        Assert.True(FindRoadTool.isAutoMoving);
        var hand = new Hand(World.Current);
        hand.Hold(Key.W);
        // A short press is enough to end the walk for good; it doesn't go on when the key is let
        // go.
        _player.Watch(0.2);
        hand.LetGo(Key.W);
        Assert.False(FindRoadTool.isAutoMoving);

        // Beyond the mountains in the north-east.
        var cliff = new Vector3(238, 0, 238);
        // Shares isThere with the walk that was broken off, so the check at the end covers both:
        // neither may report an arrival.
        FindRoadTool.FindPath($"{Valley}", cliff, 2, () => isThere = true, null, 0, bTransfer: false);
        _player.WaitUntil(() => !FindRoadTool.isAutoMoving, "the end of the walk");
        // Gives the notice time to appear before its texts are read.
        _player.Watch(0.3);
        _player.Photograph("cliff");
        Assert.False(isThere, $"it stands at {ObjectManager.mRole!.Position}");
        List<Text> texts = [];
        UIManager.GetPanelScript<SystemText>()!.Node.GetComponentsBelow(texts);
        Assert.Contains(texts, text => text.Content == TextManager.GetSysString("sys_findPath_002"));
    }

    [Fact]
    public void A_walk_ends_when_its_role_is_taken_into_another_scene()
    {
        bool isThere = false;
        FindRoadTool.FindPath($"{Valley}", new(38, 0, 112), 2, () => isThere = true, null, 0, bTransfer: false);
        _player.Watch(1);
        Assert.True(FindRoadTool.isAutoMoving);
        // Moves the role from the server's side, without the path finder being asked. The old goal
        // lies in the valley, so going on towards the same coordinates in the town would be wrong.
        _services.Game.Change(world => world.Players.Single().GoTo(world.Scene(Town)!));
        _player.WaitUntil(() => GameSceneManager.sceneID == Town && ObjectManager.mRole is { IsRoleReady: true }, "the town");
        // Lets the role settle after the change of scene, so that only walking would count as
        // movement.
        _player.Watch(0.5);
        var place = ObjectManager.mRole!.Position;
        _player.Watch(1);
        Assert.Equal((false, false), (isThere, FindRoadTool.isAutoMoving));
        Assert.True(Vector3.Distance(place, ObjectManager.mRole.Position) < 0.5f);
    }

    /// <summary>
    /// Sets the property on the server and returns once the client has received it. Single requires
    /// that exactly one player is in the world.
    /// </summary>
    private void Fetter(bool isOn)
    {
        _services.Game.Change(world => world.Players.Single().Set(ObjPropDefine.PropCantMove, isOn ? 1 : 0));
        _player.WaitUntil(() => ObjectManager.mRole!.mCantMove == (isOn ? 1 : 0), "the fetter");
    }
}
