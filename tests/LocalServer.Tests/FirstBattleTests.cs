using System.IO;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Where new roles begin, and how they come out of it.</summary>
public sealed class FirstBattleTests : IDisposable
{
    private const int Battle = 3001, Valley = 11;

    /// <summary>Quests by which the client knows what there is to learn.</summary>
    private const int Potion = 309007, Leap = 309015;

    /// <summary>Steps of the first guide in the valley: who has fought isn't told how to walk.</summary>
    private const int Walking = 1, ToOldWei = 2;

    private readonly ServerOptions _options = TestServerOptions.MondayMorning with
    {
        StartsInFirstBattle = true,
        ShowsCutscenes = false,
        SaveFolder = Directory.CreateTempSubdirectory("orrin").FullName
    };
    private GameServer _server;
    private GameClient _client = new();

    public FirstBattleTests()
    {
        _server = new GameServer(_options);
        Enter("Wei");
    }

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
        Directory.Delete(_options.SaveFolder!, recursive: true);
    }

    [Fact]
    public void All_skills_are_lent_and_nobody_dies()
    {
        _client.WaitUntil(() => Enemies("tale_bandit") > 0);
        Assert.Equal((Battle, 5), (Scene, Skills));
        _server.Change(static world => Hero(world).TakeDamage(Hero(world).MaxHP * 2, attacker: null));
        Assert.True(_server.Read(static world => Hero(world) is { IsDead: false } hero && hero.HP == hero.MaxHP));

        Say(StartSceneMsg.START_SCENE_SKIP_START_SCENE);
        _client.WaitUntil(() => Scene == Valley);
        ExpectBeginner(Walking);
    }

    [Theory]
    [InlineData(StartSceneMsg.START_SCENE_SKIP_START_SCENE, Valley)]
    [InlineData(null, Battle)]
    public void Who_has_skipped_it_once_begins_in_the_valley_with_his_next_role(StartSceneMsg? said, int expected)
    {
        if (said is { } skip)
        {
            Say(skip);
            _client.WaitUntil(() => Scene == Valley);
        }

        _client.Dispose();
        _client.WaitUntil(() => _server.Read(static world => !world.Role("Wei")!.IsOnline));
        _client = new GameClient();
        _client.Connect(_server.ListAddress);
        _client.Requester.OnLogin("Wei", "secret", "0", "device", 0);
        _client.WaitUntil(() => _client.Core.GetRoleCount() == 1);
        _client.Requester.OnCreateRole(1, "Lin", 1, 2, 0);
        _client.WaitUntil(() => _client.Core.GetRoleCount() == 2);
        _client.Requester.OnChooseRole("Lin");
        _client.WaitUntil(() => _server.Read(static world => world.Role("Lin") is { Scene: not null }));
        Assert.Equal(expected, _server.Read(static world => world.Role("Lin")!.Scene!.Number));
    }

    [Fact]
    public void Lesson_follows_lesson_until_the_flight_ends_in_the_valley()
    {
        foreach (int count in (int[])[2, 3, 5])
        {
            _client.WaitUntil(() => Enemies("tale_bandit") == count);
            Defeat("tale_bandit");
        }

        // He can't be struck before the player has dodged.
        _client.WaitUntil(() => Enemies("tale_captain") == 1);
        Assert.False(_server.Read(
            static world => Hero(world).Scene!.Entities.OfType<Monster>().Single(static one => one.Row.Id == "tale_captain")
                .CanBeAttacked));
        Say(StartSceneMsg.START_SCENE_CANCEL_WARING_SKILL_STOP);
        _client.WaitUntil(() => _server.Read(
            static world => Hero(world).Scene!.Entities.OfType<Monster>().Single(static one => one.Row.Id == "tale_captain")
                .CanBeAttacked));
        Defeat("tale_captain");

        _client.WaitUntil(() => Enemies("tale_tiger") == 1);
        _server.Change(static world =>
        {
            Player hero = Hero(world);
            Buffs.Give(hero, "buff_bleed", hero.Scene!.Entities.OfType<Monster>().Single(static one => one.Row.Id == "tale_tiger"));
            hero.TakeDamage(hero.MaxHP / 2, attacker: null);
        });
        _client.WaitUntil(() => Doing(Potion));
        Say(StartSceneMsg.START_SCENE_CANCEL_CONTROL_HP_STOP);
        _client.WaitUntil(() => Doing(Leap));

        // Wherever he has fought, he flies from where the way is free.
        string[] start =
            _server.Read(static world => world.Tables.Get<QingGongConfigData>().GetDataByID("FirstFlightvanguard")!.StartPos).Split(',');
        Assert.Equal((start[0], start[2]), _server.Read(static world => ($"{Hero(world).Position.X}", $"{Hero(world).Position.Z}")));

        // Whoever still bled would be in a fight, in which nobody is held in the air between two leaps.
        Assert.Empty(_server.Read(static world => Hero(world).Container(VIEWPORT_BUFFER).Items.ToArray()));

        // However long he reads between two leaps, he doesn't tire.
        int energy = _server.Read(static world => Hero(world).Get(ObjPropDefine.PropFlyEnergy, 0));
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, 1);
        _client.WaitUntil(() => _server.Read(static world => Hero(world).Get(ObjPropDefine.PropJumpSec, 0)) == 1);
        Assert.Equal((energy, 0), _server.Read(static world =>
            (Hero(world).Get(ObjPropDefine.PropFlyEnergy, 0), Hero(world).Get(ObjPropDefine.PropFightState, 0))));
        Say(StartSceneMsg.START_SCENE_FORCE_LOCATE_POS);
        _client.WaitUntil(() => Scene == Valley);
        ExpectBeginner(ToOldWei);

        // The client begins each guide anew in a new scene; the one step that is left stays the last one.
        const int Next = 1, Restart = 2;
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Restart, 1);
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Next, 1);
        _client.WaitUntil(() => _server.Read(static world => Hero(world).Record(GuideRecordId).Count == 0));
    }

    [Fact]
    public void Who_loses_the_connection_comes_back_into_it_and_when_that_has_ended_it_begins_anew()
    {
        _client.Dispose();
        _client.WaitUntil(() => _server.Read(static world => !world.Role("Wei")!.IsOnline));
        Enter("Wei");
        Assert.Equal((Battle, 5), (Scene, Skills));

        // It has waited for him long enough.
        Run battle = _server.Read(static world => Hero(world).Scene!.Run!);
        _client.Dispose();
        _client.WaitUntil(() => _server.Read(static world => !world.Role("Wei")!.IsOnline));
        _server.Change(_ => battle.End(isWon: false));
        _client.WaitUntil(() => Skills == 1);
        Enter("Wei");
        Assert.Equal((Battle, 5), (Scene, Skills));

        _client.Dispose();
        _server.Dispose();
        _server = new GameServer(_options);
        Enter("Wei");
        _client.WaitUntil(() => Enemies("tale_bandit") > 0);
        Assert.Equal((Battle, 5), (Scene, Skills));
        Say(StartSceneMsg.START_SCENE_SKIP_START_SCENE);
        _client.WaitUntil(() => Scene == Valley);
        ExpectBeginner(Walking);
    }

    private int Scene => _server.Read(static world => Hero(world).Scene?.Number ?? 0);

    /// <summary>How many of his career's five skills he has.</summary>
    private int Skills => _server.Read(static world => Hero(world).Container(SKILLVIEWID).Items
        .Count(static one => one.Get(ObjPropDefine.PropConfig, "").StartsWith("12", StringComparison.Ordinal)));

    private static Player Hero(GameWorld world) => world.Role("Wei")!;

    private int Enemies(string kind) =>
        _server.Read(world => Hero(world).Scene?.Entities.OfType<Monster>().Count(one => one.Row.Id == kind && !one.IsDead) ?? 0);

    private void Defeat(string kind) => _server.Change(world =>
    {
        foreach (Monster one in Hero(world).Scene!.Entities.OfType<Monster>().Where(one => one.Row.Id == kind && !one.IsDead).ToArray())
            one.TakeDamage(one.MaxHP, Hero(world));
    });

    private bool Doing(int lesson) => _server.Read(world => Hero(world).Record(TaskRecordId).Find(0, lesson) >= 0);

    private void Say(StartSceneMsg what) => _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_STARTSCENE, (int)what);

    /// <summary>He has what every new role has in the valley, and nothing else.</summary>
    private void ExpectBeginner(int step)
    {
        Assert.Equal((1, "101", "1"), (Skills, _server.Read(static world => KeysOf(Hero(world).Record(TaskRecordId))),
            _server.Read(static world => KeysOf(Hero(world).Record(GuideRecordId)))));
        Assert.Equal(step, _server.Read(static world => Hero(world).Record(GuideRecordId).Get<int>(0, 1)));

        static string KeysOf(World.Record record) =>
            string.Join(',', Enumerable.Range(0, record.Count).Select(row => record.Get<int>(row, 0)));
    }

    private void Enter(string name)
    {
        _client = new GameClient();
        _client.Connect(_server.ListAddress);
        _client.Play(name);
        _client.WaitUntil(() => _server.Read(static world => Hero(world).IsOnline));
    }
}
