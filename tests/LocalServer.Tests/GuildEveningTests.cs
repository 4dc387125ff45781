/*
 * Tests what a guild does together: the feast with its beast, the boss, lessons and calls to the
 * hall. The constructor makes the player, at level 10, the founder of a guild, and each test
 * starts from there. Requests go through Send as a client would make them, while Change and Read
 * reach into the server's world to set up or check a state. Answers are collected by Receive,
 * which a test calls before the request or the change of time that causes them. Tests that need
 * the hall's wine, dancers or monsters call EnterHall first.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Activities of a guild: the feast, the beast, the boss and lessons.</summary>
public sealed class GuildEveningTests : ServerFixture
{
    private const string Wine = "Item2120007";

    public GuildEveningTests()
    {
        Execute("level 10");
        // Level and gold come before the request that creates the guild.
        Change(static player => Purse.Change(player, Currency.Gold, 1_000));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_CREATE, new WideStr("Late Lanterns"), 0, new WideStr("龍"));
        // This needs the guild to exist already, since it changes the guild's own record.
        Change(static player => GuildBook.Of(player)!.Buildings[GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING].Level = 2);
    }

    [Fact]
    public void WineCanOnlyBeDrunkAtTheFeastAndTheBeastComesOnce()
    {
        Execute("time 18:00");
        Execute($"give {Wine} 2");
        EnterHall();
        DrinkWine();
        // At 18:00 the feast hasn't begun, so both wines are still there and no cup is counted.
        Assert.Equal((2, 0), Read(WineAndCups));
        Execute("time 19:01");
        // During the feast, the player must also stand at the place for wine.
        Change(static player => player.SetPosition(player.World.PositionOf("guild_wine")));
        DrinkWine();
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, (int)CS_GUILD_DINE.CS_GUILD_DINE_SELECT, 0);
        // One of the two wines is gone, and one cup is counted.
        Assert.Equal((1, 1), Read(WineAndCups));

        Execute("time 19:31");
        WaitUntil(() => Read(static player => player.Scene!.Entities.OfType<Monster>().Any()));
        Change(static player => player.Scene!.Entities.OfType<Monster>().First().TakeDamage(1_000_000, player));
        // The guild remembers the day of its last beast. This is what keeps another from coming
        // today.
        WaitUntil(() => Read(static player => GuildBook.Of(player)!.BeastDay == player.World.Today));
        // The comparison is >=, so that other awards of the evening don't matter.
        Assert.True(Read(static player => Purse.BalanceOf(player, Currency.Guild)) >= 60);
        // The body may still lie in the scene, so only living monsters are counted.
        Assert.False(Read(static player => player.Scene!.Entities.OfType<Monster>().Any(static monster => !monster.IsDead)));

        // After midnight, clients must not show the next feast as over.
        ServerMessages feast = Receive(CallbackDefine.SERVER_CUSTOMMSG_GUILD_DINE);
        Execute("time 00:01");
        WaitUntil(() => feast.Has(SC_GUILD_DINE.SC_GUILD_DANCING_GIRL_NO_START));
    }

    [Fact]
    public void TheBeastDoesNotHealWhileThePlayerIsAway()
    {
        Execute("time 19:31");
        EnterHall();
        WaitUntil(() => Read(static player => player.Scene!.Entities.OfType<Monster>().Any()));
        Change(static player => player.Scene!.Entities.OfType<Monster>().First().TakeDamage(1_000, player));
        Change(static player => player.ReturnFromRun());
        EnterScene();
        // A minute passes in the game while the hall is empty, and the wait after it gives the
        // server real time for updates. If the beast healed, it would happen here.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(1)));
        Wait(2.5);
        EnterHall();
        // Both the damage credited to the player and the beast's missing health must have lasted.
        Assert.True(Read(static player => player.Scene!.Entities.OfType<Monster>().First() is var beast
            && beast.DamageFrom(player) >= 1_000 && beast.HP <= beast.MaxHP - 1_000));

        // Players who have left before the beast leaves get the award, too.
        Change(static player => player.ReturnFromRun());
        Execute("time 19:46");
        // The beast leaves without being killed, and the player is outside, so the award is just
        // 10. The kill in the test above gives at least 60.
        WaitUntil(() => Read(static player => Purse.BalanceOf(player, Currency.Guild)) == 10);
    }

    [Fact]
    public void DancersCannotBePaidAfterTheLastCup()
    {
        Execute("time 19:01");
        Execute("money Copper 5000");
        EnterHall();
        // The counter is set to its limit directly, as if the last cup had been drunk.
        Change(static player => player.Set(ObjPropDefine.DailyDrinkTimes, player.World.Constant("GuildDineMaxStep")));
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, (int)CS_GUILD_DINE.CS_GUILD_AWARD_DANCING_GIRL, 1);
        // An unchanged balance shows that the dancer wasn't paid.
        Assert.Equal(copper, Read(static player => Purse.BalanceOf(player, Currency.Copper)));
    }

    [Fact]
    public void TheGateOfTheHallLeadsBackToThePreviousScene()
    {
        EnterHall();
        Change(static player => player.SetPosition(new Position(0, 0, -100, 0)));
        // The step from Z = -100 to -102 leads through the gate, and the player returns to scene
        // 11.
        Move(0, -100, 0, -102);
        WaitUntil(() => Read(static player => player.Scene!.Number) == 11);
    }

    [Fact]
    public void DamageToTheGuildBossAddsUp()
    {
        ServerMessages boss = Receive(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BOSS);
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, (int)CS_GUILD_BOSS.CS_GUILD_BOSS_ENTER);
        WaitUntil(() => Read(static player => player.Scene!.Number) == 3008);
        EnterScene();
        Change(static player => player.Scene!.Entities.OfType<Monster>().First().TakeDamage(7_000, player));
        // After four minutes the fight is over, so a result comes although the boss is alive.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(4)));
        WaitUntil(() => boss.Has(SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_RESULT));
        Assert.Equal((7_000, 2), boss.Last<(int Damage, int Awards)>(SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_RESULT));
        // The damage is also kept in the guild's record, where later fights can add to it.
        Assert.Equal((1, 7_000), Read(static player => (player.Get(ObjPropDefine.GuildBossTimes, 0), GuildBook.Of(player)!.BossDamage)));

        // The second boss has more health than the first.
        Assert.Equal([(1, 50), (2, 25)], ((int[])[0, 1]).Select(step =>
        {
            Change(player => (GuildBook.Of(player)!.BossStep, GuildBook.Of(player)!.BossDamage) = (step, 60_000));
            Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, (int)CS_GUILD_BOSS.CS_GUILD_BOSS_STATE);
            // Without this wait, the second round could read the answer to the first.
            WaitForServer();
            return boss.Last<(int Step, int Percent)>(SC_GUILD_BOSS.SC_GUILD_BOSS_STATE);
        }).ToArray());

        // Dead players can also leave at the end.
        Change(static player => player.TakeDamage(int.MaxValue, player));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, (int)CS_GUILD_BOSS.CS_GUILD_BOSS_QUIT);
        WaitUntil(() => Read(static player => player.Scene!.Number) == 11);
    }

    [Fact]
    public void ALessonNeedsATeacherOfAHigherLevelAndCountsForBoth()
    {
        ServerMessages guild = Receive(CallbackDefine.SERVER_CUSTOMMSG_GUILD);
        string name = AddMember();
        // The new member has the higher level, so a lesson with the player as the teacher is
        // refused. The next request swaps the roles and is accepted.
        Request(EmTeachType.EM_TEACH_RECIVER);
        WaitUntil(() => guild.All<EmTeachResult>(SCGuildMsg.SC_GUILD_TEACH_RSP_REQUEST)
            .Contains(EmTeachResult.EM_TEACH_RESULT_LEVEL_LOWER));
        Request(EmTeachType.EM_TEACH_SENDER);
        WaitUntil(() => guild.All<string>(SCGuildMsg.SC_GUILD_TEACH_PREPARE_PUSH).Contains(name));
        // The member is ready by now, and the cutscene starts only once the player is, too.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_TEACH_READY);
        WaitUntil(() => guild.Has(SCGuildMsg.SC_GUILD_TEACH_PLAY_CG));

        // After the cutscene, clients offer another lesson and show how many are left.
        Assert.Contains((0, 1), guild.All<(int, int)>(SCGuildMsg.SC_GUILD_TEACH_COUNT));

        void Request(EmTeachType type) =>
            Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_TEACH_REQ, new WideStr(name), (int)type);
    }

    [Fact]
    public void StudentsAreListedAfterManyTeachers()
    {
        ServerMessages lists = Receive(CallbackDefine.SERVER_CUSTOMMSG_GUILD);
        Change(static player =>
        {
            Player[] others = [.. player.World.Roles.Where(static role => role.Traveller is { Scene: not 0 }).Take(21)];
            // The player has level 10, so the 20 travellers at level 11 can teach, and the last
            // one, at level 9, can only learn.
            foreach (Player other in others)
                other.Set(ObjPropDefine.PropLevel, other == others[^1] ? 9 : 11);
            GuildBook.Of(player)!.Members.AddRange(others.Select(static other => new GuildMember { Uid = other.Uid }));
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_TEACH_LIST);
        WaitForServer();
        string[] list = lists.Last<string[]>(SCGuildMsg.SC_GUILD_TEACH_LIST);
        // The list starts with the number of teachers, followed by six strings for each. The
        // number of students is therefore at index 1 + 20 * 6 = 121.
        Assert.Equal(("20", "1"), (list[0], list[1 + (20 * 6)]));
    }

    [Fact]
    public void CalledMembersComeToTheHall()
    {
        string name = AddMember();
        EnterHall();
        Send(CustomHeader.CLIENT_CUSTOMMSG_ACTIVITY_CALL, 0);
        // This compares the scenes themselves, not their numbers, so the member must be in the
        // same hall as the player.
        WaitUntil(() => Read(player => player.World.Role(name)!.Scene == player.Scene));
    }

    private static (int Wine, int Drunk) WineAndCups(Player player) =>
        (Bag.CountOf(player, Wine), player.Get(ObjPropDefine.DailyDrinkTimes, 0));

    /// <summary>Adds a traveller of a higher level to the player's guild. Returns the name.</summary>
    private string AddMember()
    {
        Change(static player =>
        {
            // A suitable traveller has no guild yet and a higher level than the player, which the
            // lesson relies on.
            Player traveller = player.World.Roles
                .First(role => role.Traveller is { Scene: not 0 } && role.Level > player.Level && role.Guild.Length == 0);
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr("Late Lanterns"));
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_ACCEPT_APPLY, new WideStr(traveller.Name));
        });
        // Takes the first member who isn't the player, so the name is certain only while the guild
        // has one other member.
        return Read(static player => GuildBook.Of(player)!.Roles(player.World).First(traveller => traveller != player).Name);
    }

    private void EnterHall()
    {
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_STATION, (int)CS_GUILD_STATION.CS_GUILD_STATION_ENTRY, 0);
        // The server moves the player after the request, so the scene must have changed before the
        // client enters it.
        WaitUntil(() => Read(static player => player.Scene!.Number) == 3003);
        EnterScene();
    }

    /// <summary>
    /// The request names the item by its UniqueID, which is looked up at each call. If no wine is
    /// left, First throws.
    /// </summary>
    private void DrinkWine() => Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM,
        Read(static player => player.Containers
            .SelectMany(static box => box.Items)
            .First(static item => Bag.IdOf(item) == Wine).Get("UniqueID", "")), 1, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX);
}
