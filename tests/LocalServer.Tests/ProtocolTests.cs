/*
 * Runs a real game server, connects the protocol client to it over a socket and checks that what
 * one side does reaches the other. xUnit creates the class anew for each test, so the tests share
 * no world. A test acts through _client.Requester or directly on the world through _server.Change,
 * and then polls with WaitUntil, because messages take time to arrive. Some tests connect a second
 * client, "Lan", to look at the world as another player.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>The game's protocol client with a real server, over a socket.</summary>
public sealed class ProtocolTests : IDisposable
{
    private readonly GameServer _server = new(TestServerOptions.MondayMorning with { Heartbeat = true });
    private readonly GameClient _client = new();

    public ProtocolTests()
    {
        _client.Connect(_server.ListAddress);
        _client.Play("Wei");
    }

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void MovesHundredsOfObjects()
    {
        const int count = 500;
        // ToArray runs the query inside Read. Left lazy, it would create the entities later,
        // outside the server's callback, and 500 new ones at each enumeration.
        Entity[] crowd = _server.Read(world => Enumerable.Range(0, count).Select(number =>
        {
            Entity entity = world.CreateEntity(EntityKind.Npc);
            world.FirstScene.Add(entity, new Position(number, 0, 0, 0));
            return entity;
        }).ToArray());
        _client.WaitUntil(() => Array.TrueForAll(crowd, entity => FindObject(entity) != null));

        // The second round shows that an object which already has a destination takes a new one: Z
        // goes from 10 to 20.
        foreach (int round in (ReadOnlySpan<int>)[10, 20])
        {
            _server.Change(_ =>
            {
                foreach (Entity entity in crowd)
                    entity.WalkTo(entity.Position with { Z = round });
            });
            _client.WaitUntil(() => Array.TrueForAll(crowd, entity => FindObject(entity)?.GetDestZZ() == round));
        }

        _server.Change(world => Array.ForEach(crowd, world.FirstScene.Remove));
        _client.WaitUntil(() => Array.TrueForAll(crowd, entity => FindObject(entity) == null));

        IGameSceneObject? FindObject(Entity entity) => _client.Core.GetSceneObject(entity.Id.ToString());
    }

    [Fact]
    public void PlayersBelowTheWorldLevelGetMoreExperience()
    {
        using var other = new GameClient();
        other.Connect(_server.ListAddress);
        other.Play("Lan");
        _server.Change(static world =>
        {
            foreach (Player player in world.Players)
                player.Set(ObjPropDefine.PropLevel, player.Name == "Lan" ? 60 : 45);
        });
        Assert.Equal(150, GainExperience());
        // Once WorldLevelAddExp has reached WorldLevelTotalExp, the bonus of 50 is used up and the
        // same command gives the plain 100.
        _server.Change(static world => Wei(world).Set(ObjPropDefine.WorldLevelAddExp, Wei(world).Get(ObjPropDefine.WorldLevelTotalExp, 0)));
        Assert.Equal(100, GainExperience());

        // Gets the gain as the difference between two readings, since the second call starts from
        // what the first one has added. The new console is told to address Wei because two players
        // are in the world.
        long GainExperience()
        {
            long experience = _server.Read(static world => Wei(world).Get(ObjPropDefine.PropPlayerExp, 0L));
            var console = new DeveloperConsole(_server);
            console.Execute("to Wei");
            console.Execute("exp 100");
            return _server.Read(static world => Wei(world).Get(ObjPropDefine.PropPlayerExp, 0L)) - experience;
        }
        static Player Wei(GameWorld world) => world.Players.Single(static player => player.Name == "Wei");
    }

    [Fact]
    public void ClientsReceiveThePlayersData()
    {
        // The property Done is set last. Messages arrive in the order in which they were sent, so
        // once the client has Done, the rest is there too and can be checked without waiting.
        Change(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 30);
            player.Set(ObjPropDefine.PropGuildName, "Crane");
            player.Set("NeverHeardOf", 5L);

            // Lan is in row 0 and Bo in row 1. Bo's mark changes from 8 to 9, then the removal of
            // Lan moves Bo up, so the client must end with the single row Bo, 9.
            var friends = player.Record("Friends");
            friends.Add("Lan", 7);
            friends.Add("Bo", 8);
            friends.Set(1, 1, 9);
            friends.RemoveAt(0);

            // The sword is in slot 1 and the herbs in slot 2, where their amount goes from 1 to 6.
            // Moving slot 1 onto the occupied slot 2 swaps them, which leaves the herbs in 1.
            var bag = player.Container(view: 17, capacity: 20);
            bag.Put(1, ("Config", "Sword"), ("Amount", 1));
            bag.Put(2, ("Config", "Herb"), ("Amount", 1));
            bag[2]!.Set("Amount", 6);
            bag.Move(1, bag, 2);
            player.Set("Done", 1);
        });
        _client.WaitUntil(() => _client.Player!.FindProp("Done"));

        Assert.True(_client.Player!.QueryPropInt("Level", out int level) && level == 30);
        Assert.True(_client.Player.QueryPropWideStr("GuildName", out string guild) && guild == "Crane");
        Assert.True(_client.Player.QueryPropInt64("NeverHeardOf", out long number) && number == 5);
        Assert.Equal(1, _client.Player.GetTableRows("Friends"));
        Assert.True(_client.Player.QueryTableString("Friends", 0, 0, out string friend) && friend == "Bo");
        Assert.True(_client.Player.QueryTableInt("Friends", 0, 1, out int mark) && mark == 9);
        Assert.True(_client.Core.GetViewObject("17", "1")!.QueryPropInt("Amount", out int herbs) && herbs == 6);
        Assert.True(_client.Core.GetViewObject("17", "2")!.QueryPropString("Config", out string sword) && sword == "Sword");
    }

    [Fact]
    public void AnswersTheRequestForTheWorldLevel()
    {
        // Listens before the request goes out, or a quick answer could be missed.
        var worldLevels = new ServerMessages(_client, CallbackDefine.SERVER_CUSTOMMSG_WORLD_LEVEL);
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_WORLD_LEVEL, [0]);

        // The world level is above that of the only player, who is new.
        _client.WaitUntil(() => worldLevels.All<int>(WorldLevelS2CMsg.WLM_S2C_REV_ADD_EXP_DATA).Any(static level => level > 1));
    }

    [Fact]
    public void RidesAndLeaps()
    {
        // The same number 6 mounts and dismounts, so the state before the request decides what it
        // does.
        const int mountOrDismount = 6, firstLeap = 1;
        Change(Mounts.GiveHorse);
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_RIDE, mountOrDismount, 0);
        _client.WaitUntil(() => Text(ObjPropDefine.PropActivatedRide).Length > 0);
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_RIDE, mountOrDismount, 1);
        _client.WaitUntil(() => Text(ObjPropDefine.PropActivatedRide).Length == 0);

        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, firstLeap, 5f, -9f, 0f);
        // With neither property present, both read as 0 and the wait goes on. The energy has to be
        // seen below its maximum here, or the last wait would be met before anything had happened.
        _client.WaitUntil(() => Number(ObjPropDefine.PropFlyEnergy) < Number(ObjPropDefine.PropMaxFlyEnergy));
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, 0, 0, 0, 0f);
        _client.WaitUntil(() => Number(ObjPropDefine.PropFlyEnergy) == Number(ObjPropDefine.PropMaxFlyEnergy));

        string Text(string property) => _client.Player!.QueryPropString(property, out string text) ? text : "";
        int Number(string property) => _client.Player!.QueryPropInt(property, out int number) ? number : 0;
    }

    [Fact]
    public void ItemsCanBeWornUsedAndSold()
    {
        const int bag = 17, equipment = 1;
        // The view is tested first, as FindInBag uses it without a check for null. The items may
        // arrive after the view itself, so both are awaited.
        _client.WaitUntil(() => _client.Core.GetView($"{bag}") is not null && FindInBag("Equip") is not null);
        IGameObject weapon = FindInBag("Equip");
        (int slot, string id) = (int.Parse(weapon.GetIdent()), Text(weapon, "Config"));
        // Slot 2 isn't for this weapon, so this request must leave it in the bag, where the next
        // one takes it from the same slot.
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, bag, slot, equipment, 2);
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, bag, slot, equipment, 1);
        _client.WaitUntil(() => _client.Core.GetViewObject($"{equipment}", "1") is { } worn && Text(worn, "Config") == id);
        // Requests are handled in order, so the refused move is over by now. Slot 2 must still
        // hold some other item; were it empty, Text would fail on null.
        Assert.NotEqual(id, Text(_client.Core.GetViewObject($"{equipment}", "2")!, "Config"));

        IGameObject potion = FindInBag("Item1010001");
        (int count, long copper, string uniqueId) = (Amount(potion), Copper(), Text(potion, "UniqueID"));

        // At full health, potions aren't consumed. Players can't sell more than they have.
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, uniqueId, 1, bag);
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_SELL, uniqueId, count + 1, bag);
        // This also proves that the use above took nothing: of 5 potions, a consumed one would
        // leave 4, and a sale of 5 would be refused.
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_SELL, uniqueId, count, bag);
        _client.WaitUntil(() => Copper() > copper && FindInBag("Item1010001") is null);

        void Send(CustomHeader message, MessageDefine.PackageUpdateType subMessage, params object[] values)
            => _client.Requester.OnCustom((int)message, [(int)subMessage, .. values]);

        // Compares the start of the Config text, so "Equip" finds the first piece of equipment.
        // The result is null if nothing matches, and callers test for that.
        IGameObject FindInBag(string id) =>
            _client.Core.GetView($"{bag}")!.GetObjectList().Find(item => Text(item, "Config").StartsWith(id))!;

        long Copper() => _client.Player!.QueryTableInt64("capital_rec", 0, 2, out long amount) ? amount : 0;

        static int Amount(IGameObject item) => item.QueryPropInt("Amount", out int amount) ? amount : 0;

        static string Text(IGameObject item, string name) => item.QueryPropString(name, out string text) ? text : "";
    }

    [Fact]
    public void TheConsoleSendsAnyMessageByNameAndSurvivesWrongLines()
    {
        var received = new List<string>();
        _client.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_CHECK_STRENGTH,
            (_, values, _) => received.Add($"{values.GetInt32(0)} {values.GetWideStr(1)} {values.GetObject(2)} {values.GetInt64(3)}"));
        _client.Core.SetMainListener((int)GlobalServerMsg.SERVER_QUEUE,
            (_, message, _) => received.Add($"{((MessageServerQueue)message).Position}"));

        var console = new DeveloperConsole(_server);
        // The raw string passes the backslashes on to the console, which finds the message without
        // its prefix and in lower case. The constant becomes 9, the w text a wide string, "me" the
        // ID of the player's object and 5L a long.
        Assert.Equal("Sent to Wei.", console.Execute("""check_strength SCGuildMsg.SC_GUILD_NOTICE_RESULT w"two \"words\"" me 5L"""));
        Assert.Equal("Sent to Wei.", console.Execute("SERVER_QUEUE 0 SCGuildMsg.SC_GUILD_NOTICE_RESULT 0"));
        // Wrong lines are answered with a text instead of an exception. The last one shows seconds
        // turned into milliseconds: -1 becomes -1000.
        Assert.Contains("no message", console.Execute("SERVER_NONSENSE 1"));
        Assert.Contains("no battle", console.Execute("battle more 10"));
        Assert.Contains("-1000", console.Execute("wait -1"));

        _client.WaitUntil(() => received.Count == 2);
        Assert.Equal([$"9 two \"words\" {_client.Player!.GetIdent()} 5", "9"], received);
    }

    [Fact]
    public void ChatMessagesReachPlayersNearby()
    {
        using var listener = new GameClient();
        listener.Connect(_server.ListAddress);
        listener.Play("Lan");
        var chat = new ServerMessages(listener, CallbackDefine.SERVER_CUSTOMMSG_SPEECH);
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_CHAT, ChatType.Scene, 0, new WideStr("Hello"));
        listener.WaitUntil(() => chat.All<(int, string Text, string Speaker)>(ChatType.Scene)
            .Any(static line => line is { Speaker: "Wei", Text: "Hello" }));
    }

    [Fact]
    public void OtherPlayersSeeMovements()
    {
        using var observer = new GameClient();
        observer.Connect(_server.ListAddress);
        observer.Play("Lan");
        string id = _client.Player!.GetIdent();
        observer.WaitUntil(() => observer.Core.GetSceneObject(id) is not null);

        _client.Requester.OnRequestMove(1, 120, 85, 130, 95, 0, 5, 0);
        observer.WaitUntil(() => observer.Core.GetSceneObject(id)!.GetDestX() == 130);
        // The role stops at 125, short of its destination 130, so the observer must take the
        // reported place and not the end of the path.
        _client.Requester.OnStopMove(125, 0, 90, 1);
        observer.WaitUntil(() => observer.Core.GetSceneObject(id)!.GetPosiX() == 125);
    }

    [Fact]
    public void TheEndOfARoadLeadsToTheNextScene()
    {
        _client.Requester.OnRequestMove(1, 205, 70, 211, 70, 0, 0, 0);
        _client.WaitUntil(() => _server.Read(world => world.Players.Single().Scene!.Number == 12));
        Assert.Equal(-190, _server.Read(world => world.Players.Single().Position.X));
    }

    [Fact]
    public void FunctionsOpenWithLevelsAndQuests()
    {
        const int characterFunction = 1, guildFunction = 16, mountFunction = 13;
        Assert.Equal((true, false, false), (IsOpen(characterFunction), IsOpen(guildFunction), IsOpen(mountFunction)));
        Change(player => player.Set(ObjPropDefine.PropLevel, 10));
        _client.WaitUntil(() => IsOpen(guildFunction) && !IsOpen(mountFunction));
        Assert.False(HasHorse());
        Change(player => player.Record(DataViewRecordNameDefine.TaskCompleteRecordId).Add(104));
        _client.WaitUntil(() => IsOpen(mountFunction));
        Assert.True(HasHorse());

        bool HasHorse() => _server.Read(static world => Mounts.Of(world.Players.Single()) is not null);

        // Shifts the function's bit to the lowest place and tests it: function 16 is the bit worth
        // 65536. The shift binds more tightly than the &. A missing property counts as closed.
        bool IsOpen(int function) =>
            _client.Player!.QueryPropInt64(ObjPropDefine.PropFunctionState, out long open) && (open >> function & 1) == 1;
    }

    [Fact]
    public void ContinuesAfterALostConnection()
    {
        Change(player => player.Set(ObjPropDefine.PropLevel, 30));
        _client.Requester.OnStopMove(150, 0, 60, 1);
        // The server must have the new position before the connection is cut, or the request could
        // be lost with it.
        _client.WaitUntil(() => _server.Read(world => world.Players.Single().Position.X == 150));

        _server.CloseConnections();
        _client.WaitUntil(() => _client.IsClosed);
        _client.Connect(_server.ListAddress);
        // The reset comes before the login, so that the wait below isn't met by the player of the
        // lost connection.
        _client.Core.ResetGame();
        _client.Requester.OnLoginReconnect("Wei", "secret", "secret", "device", 0, 0, "Wei", "");

        _client.WaitUntil(() => _client.Player is not null);
        Assert.Equal(150, _client.Player!.GetPosiX());
        Assert.True(_client.Player.QueryPropInt("Level", out int level) && level == 30);
    }

    /// <summary>
    /// Single throws when a second client plays too, so a test that changes a world with two
    /// players has to call _server.Change itself.
    /// </summary>
    private void Change(Action<Player> change) => _server.Change(world => change(world.Players.Single()));
}
