using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>What a guild does together.</summary>
public sealed class GuildEveningTests : ServerFixture
{
    private const string Wine = "Item2120007";

    public GuildEveningTests()
    {
        Execute("level 10");
        Change(static player => Purse.Change(player, Currency.Gold, 1_000));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_CREATE, new WideStr("Late Lanterns"), 0, new WideStr("龍"));
        Change(static player => GuildBook.Of(player)!.Buildings[GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING].Level = 2);
    }

    [Fact]
    public void WineIsForTheFeastAndTheBeastComesOnce()
    {
        Execute("time 18:00");
        Execute($"give {Wine} 2");
        GoHome();
        Drink();
        Assert.Equal((2, 0), Read(Cups));
        Execute("time 19:01");
        Change(static player => player.SetPosition(player.World.PositionOf("guild_wine")));
        Drink();
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, (int)CS_GUILD_DINE.CS_GUILD_DINE_SELECT, 0);
        Assert.Equal((1, 1), Read(Cups));

        Execute("time 19:31");
        WaitUntil(() => Read(static player => player.Scene!.Entities.OfType<Monster>().Any()));
        Change(static player => player.Scene!.Entities.OfType<Monster>().First().TakeDamage(1_000_000, player));
        WaitUntil(() => Read(static player => GuildBook.Of(player)!.BeastDay == player.World.Today));
        Assert.True(Read(static player => Purse.BalanceOf(player, Currency.Guild)) >= 60);
        Assert.False(Read(static player => player.Scene!.Entities.OfType<Monster>().Any(static one => !one.IsDead)));

        // Whoever plays on after midnight must not read that the next feast is over.
        List<string> told = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_GUILD_DINE, values => told.Add(values[0]));
        Execute("time 00:01");
        WaitUntil(() => told.Contains($"{(int)SC_GUILD_DINE.SC_GUILD_DANCING_GIRL_NO_START}"));
    }

    [Fact]
    public void TheBeastDoesntRecoverWhileItsHunterIsOutForAMoment()
    {
        Execute("time 19:31");
        GoHome();
        WaitUntil(() => Read(static player => player.Scene!.Entities.OfType<Monster>().Any()));
        Change(static player => player.Scene!.Entities.OfType<Monster>().First().TakeDamage(1_000, player));
        Change(static player => player.ReturnFromRun());
        EnterScene();
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(1)));
        Wait(2.5);
        GoHome();
        Assert.True(Read(static player => player.Scene!.Entities.OfType<Monster>().First() is var beast
            && beast.DamageFrom(player) >= 1_000 && beast.HP <= beast.MaxHP - 1_000));

        // Who isn't there when it is led away has his part all the same.
        Change(static player => player.ReturnFromRun());
        Execute("time 19:46");
        WaitUntil(() => Read(static player => Purse.BalanceOf(player, Currency.Guild)) == 10);
    }

    [Fact]
    public void NobodyPaysTheDancersAfterHisLastCup()
    {
        Execute("time 19:01");
        Execute("money Copper 5000");
        GoHome();
        Change(static player => player.Set(ObjPropDefine.DailyDrinkTimes, player.World.Constant("GuildDineMaxStep")));
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, (int)CS_GUILD_DINE.CS_GUILD_AWARD_DANCING_GIRL, 1);
        Assert.Equal(copper, Read(static player => Purse.BalanceOf(player, Currency.Copper)));
    }

    [Fact]
    public void TheGateOfTheHallLeadsBackToWhereOneWas()
    {
        GoHome();
        Change(static player => player.SetPosition(new Position(0, 0, -100, 0)));
        Move(0, -100, 0, -102);
        WaitUntil(() => Read(static player => player.Scene!.Number) == 11);
    }

    [Fact]
    public void EachTryAtTheBossCountsForAll()
    {
        ServerMessages told = Receive(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BOSS);
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, (int)CS_GUILD_BOSS.CS_GUILD_BOSS_ENTER);
        WaitUntil(() => Read(static player => player.Scene!.Number) == 3008);
        EnterScene();
        Change(static player => player.Scene!.Entities.OfType<Monster>().First().TakeDamage(7_000, player));
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(4)));
        WaitUntil(() => told.Has(SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_RESULT));
        Assert.Equal((7_000, 2), told.Last<(int Damage, int Awards)>(SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_RESULT));
        Assert.Equal((1, 7_000), Read(static player => (player.Get(ObjPropDefine.GuildBossTimes, 0), GuildBook.Of(player)!.BossDamage)));

        // Each boss has more health than the one before.
        Assert.Equal([(1, 50), (2, 25)], ((int[])[0, 1]).Select(step =>
        {
            Change(player => (GuildBook.Of(player)!.BossStep, GuildBook.Of(player)!.BossDamage) = (step, 60_000));
            Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, (int)CS_GUILD_BOSS.CS_GUILD_BOSS_STATE);
            Read(static _ => 0);
            return told.Last<(int Step, int Percent)>(SC_GUILD_BOSS.SC_GUILD_BOSS_STATE);
        }).ToArray());

        // Whom it has struck down at the end leaves, too.
        Change(static player => player.TakeDamage(int.MaxValue, player));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, (int)CS_GUILD_BOSS.CS_GUILD_BOSS_QUIT);
        WaitUntil(() => Read(static player => player.Scene!.Number) == 11);
    }

    [Fact]
    public void ALessonNeedsATeacherWhoKnowsMoreAndCountsForBoth()
    {
        ServerMessages told = Receive(CallbackDefine.SERVER_CUSTOMMSG_GUILD);
        string name = TakeIn();
        Request(EmTeachType.EM_TEACH_RECIVER);
        WaitUntil(() => told.All<EmTeachResult>(SCGuildMsg.SC_GUILD_TEACH_RSP_REQUEST).Contains(EmTeachResult.EM_TEACH_RESULT_LEVEL_LOWER));
        Request(EmTeachType.EM_TEACH_SENDER);
        WaitUntil(() => told.All<string>(SCGuildMsg.SC_GUILD_TEACH_PREPARE_PUSH).Contains(name));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_TEACH_READY);
        WaitUntil(() => told.Has(SCGuildMsg.SC_GUILD_TEACH_PLAY_CG));

        // After the cutscene clients offer another lesson, and say how many are left.
        Assert.Contains((0, 1), told.All<(int, int)>(SCGuildMsg.SC_GUILD_TEACH_COUNT));

        void Request(EmTeachType type) =>
            Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_TEACH_REQ, new WideStr(name), (int)type);
    }

    [Fact]
    public void WhoIsCalledHomeComes()
    {
        string name = TakeIn();
        GoHome();
        Send(CustomHeader.CLIENT_CUSTOMMSG_ACTIVITY_CALL, 0);
        WaitUntil(() => Read(player => player.World.Role(name)!.Scene == player.Scene));
    }

    private static (int Wine, int Drunk) Cups(Player player) => (Bag.CountOf(player, Wine), player.Get(ObjPropDefine.DailyDrinkTimes, 0));

    /// <summary>A traveller who knows more than the player joins his guild.</summary>
    private string TakeIn()
    {
        Change(static player =>
        {
            Player other = player.World.Roles
                .First(role => role.Traveller is { Scene: not 0 } && role.Level > player.Level && role.Guild.Length == 0);
            other.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr("Late Lanterns"));
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_ACCEPT_APPLY, new WideStr(other.Name));
        });
        return Read(static player => GuildBook.Of(player)!.Roles(player.World).First(other => other != player).Name);
    }

    private void GoHome()
    {
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_STATION, (int)CS_GUILD_STATION.CS_GUILD_STATION_ENTRY, 0);
        WaitUntil(() => Read(static player => player.Scene!.Number) == 3003);
        EnterScene();
    }

    private void Drink() => Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM,
        Read(static player => player.Containers
            .SelectMany(static box => box.Items)
            .First(static item => Bag.IdOf(item) == Wine).Get("UniqueID", "")), 1, 17);
}
