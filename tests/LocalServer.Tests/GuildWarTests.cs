/*
 * Runs a local server through ServerFixture and checks how a guild plants and loses flags, and how
 * it bids for cities, fights for them, raids them and loses them. The constructor gives the player
 * a guild, and each test then mixes server commands (Execute), direct changes of the world
 * (Change) and client requests (Send). Results are read from the world with Read or from the
 * messages gathered in _flags and _cities. Tests that need a flag call PlantFlag, and tests that
 * bid call PrepareBidding first, because bids depend on the day, the hour and the guild's capital.
 * Requests take effect later, so their results are awaited with WaitUntil, while the effects of
 * Change are asserted at once.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.GuildWars;
using Orrin.LocalServer.Features.Nations;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Flags of guilds in the night city, and wars for cities.</summary>
public sealed class GuildWarTests : ServerFixture
{
    /// <summary>
    /// Some tests spell this name out, as in "city 12 Late" and the expected log lines, so changing
    /// the constant alone breaks them.
    /// </summary>
    private const string GuildName = "Late Lanterns";

    /// <summary>
    /// Both keep gathering messages during a test, so a wait for a fresh answer has to clear the
    /// older ones first, as RaidsLeft does with _cities.
    /// </summary>
    private readonly ServerMessages _flags;
    private readonly ServerMessages _cities;

    /// <summary>
    /// The level and the gold come before the request to create a guild, and the wait ensures that
    /// every test starts with the player as a guild's master.
    /// </summary>
    public GuildWarTests()
    {
        Execute("level 30");
        Change(static player => Purse.Change(player, Currency.Gold, 1_000));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_CREATE, new WideStr(GuildName), 0, new WideStr("龍"));
        WaitUntil(() => Read(static player => player.Guild.Length) > 0);
        _flags = Receive(CallbackDefine.SERVER_CUSTOMMSG_GUILD_FLAG);
        _cities = Receive(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE);
    }

    /// <summary>
    /// Times are written as day:hour:minute, and both ends are exclusive: Friday 2026-01-02 at
    /// 20:00:00 is still outside of 5:20:00, one second later is inside. Sunday can be written as 0
    /// or as 7. From 7:10:00 to 2:00:00 the end is a smaller number than the start, so the range
    /// runs on into the next week: Monday at 23:00 is inside, Tuesday at 00:00 is not.
    /// </summary>
    [Theory]
    [InlineData("5:20:00", "6:22:00", "2026-01-02 20:00:00", false)]
    [InlineData("5:20:00", "6:22:00", "2026-01-02 20:00:01", true)]
    [InlineData("5:20:00", "6:22:00", "2026-01-03 22:00:00", false)]
    [InlineData("0:10:00", "2:00:00", "2026-01-04 10:00:01", true)]
    [InlineData("7:10:00", "2:00:00", "2026-01-05 23:00:00", true)]
    [InlineData("7:10:00", "2:00:00", "2026-01-06 00:00:00", false)]
    public void WarTimesCanSpanTheEndOfTheWeek(string start, string end, string now, bool isIn) =>
        Assert.Equal(isIn, WarCalendar.IsBetweenWeekTimes(start, end, DateTime.Parse(now, null)));

    [Fact]
    public void AFlagGivesBoxesUntilItIsDestroyed()
    {
        // The point is free, so the refusal below can only come from the distance: the player
        // hasn't gone to the night city yet.
        int point = FindFreePoint().ID;
        List<string> notices = ReceiveNotices();
        SendFlag(GuildFlagC2SMsg.GF_C2S_MSG_OCCUPY_FLAG, point, 0);
        Assert.False(Read(static player => GuildFlags.HasAny(player.World, player.Guild)));
        Assert.Contains("flag_far", notices);

        PlantFlag();
        // Boxes come hourly, so 121 minutes bring the second one, with a minute to spare.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(121)));
        WaitUntil(() => _flags.All<int>(GuildFlagS2CMsg.GF_S2C_MSG_ADD_FLAG_BOX_REWARD).Contains(2));

        // The balance is read before both requests. Together they have to add exactly 10,000
        // copper, so the second one must not pay the same boxes again.
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        SendFlag(GuildFlagC2SMsg.GF_C2S_MSG_TAKE_BOX_REWARD);
        SendFlag(GuildFlagC2SMsg.GF_C2S_MSG_TAKE_BOX_REWARD);
        WaitUntil(() => Read(static player => Purse.BalanceOf(player, Currency.Copper)) == copper + 10_000);

        // The building is found by the guild's name because other guilds can have flags in the
        // same scene. The damage has no attacker, so destruction must also work with null.
        Change(static player => player.Scene!.Entities.OfType<Building>()
            .First(building => building.Get(ObjPropDefine.PropGuildName, "") == GuildName).TakeDamage(long.MaxValue / 2, null));
        // A destroyed flag can neither be taken back nor be replaced at once at the same point.
        // The asserts below check both: the guild still has no flag, and no message tells of a
        // return.
        SendFlag(GuildFlagC2SMsg.GF_C2S_MSG_DESTORY_GUILD_FLAG, 0);
        SendFlag(GuildFlagC2SMsg.GF_C2S_MSG_OCCUPY_FLAG, point, 0);
        WaitUntil(() => _flags.Has(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_DEAD));
        Assert.False(Read(static player => GuildFlags.HasAny(player.World, player.Guild)));
        Assert.False(_flags.Has(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_TAKE_BACK));
    }

    [Fact]
    public void AfterTheLastBoxOfTheDayTheNextOneComesTomorrow()
    {
        // Starting at 00:30 leaves room for ten hourly boxes within one day: 602 minutes later it
        // is 10:32.
        Execute("time 00:30");
        PlantFlag();
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(602)));
        WaitUntil(() => _flags.All<int>(GuildFlagS2CMsg.GF_S2C_MSG_ADD_FLAG_BOX_REWARD).Contains(10));
        SendFlag(GuildFlagC2SMsg.GF_C2S_MSG_QUERY_GUILD_FLAG);
        // At 10:32 about 48,480 seconds of the day remain. The next box must be due after midnight
        // but less than an hour into the new day, so between 48,480 and 52,080 seconds from now.
        int restOfDay = Read(static player => (int)(TimeSpan.FromDays(1) - player.World.Now.TimeOfDay).TotalSeconds);
        WaitUntil(() => _flags.All<FlagPage>(GuildFlagS2CMsg.GF_S2C_MSG_REV_GUILD_FLAG)
            .Any(page => page.SecondsToBox > restOfDay && page.SecondsToBox < restOfDay + 3600));
    }

    /// <summary>Even with monsters near the flag.</summary>
    [Fact]
    public void RaidersAttackTheFlag()
    {
        PlantFlag();
        // The monsters are there before the raid starts, so the raiders have other targets to
        // choose from and must still damage the flag.
        Execute("summon night_5 3");
        Execute("raid");
        WaitUntil(() => _flags.Has(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_BE_DAMAGE));
    }

    /// <summary>Even with a monster beside the raiders.</summary>
    [Fact]
    public void RaidersAttackDefendersOfTheFlag()
    {
        PlantFlag();
        Change(static player =>
        {
            // Taken from the planted building, so that the monster and the player are placed
            // relative to the flag: the monster on one side of it, the player close by on the
            // other.
            Position flag = player.Scene!.Entities.OfType<Building>()
                .First(building => building.Get(ObjPropDefine.PropGuildName, "") == GuildName)
                .Position;
            player.World.Spawn("night_5", player.Scene, flag with { X = flag.X + 9, Z = flag.Z + 8 });
            player.GoTo(player.Scene, flag with { X = flag.X - 3, Z = flag.Z - 3 });
        });
        Execute("raid");
        // Raiders are entities of type Player, so damage by the monster doesn't satisfy this
        // condition.
        WaitUntil(() => Read(static player => player.Scene!.Entities.OfType<Player>().Any(attacker => player.DamageFrom(attacker) > 0)));
    }

    /// <summary>Only a limited number of kills a day brings additional experience. The last of them completes the activity.</summary>
    [Fact]
    public void TheNightActivityEndsWithTheLastRewardedMonster()
    {
        // The record is set to two kills below the daily maximum, so the test needs three kills
        // instead of the whole day's number.
        const int remaining = 2;
        Change(static player => player.GoTo(player.World.Scene(1010)!));
        Change(static player => player.Record(DataViewRecordNameDefine.DropLimit)
            .Put(1, player.World.Constant("NightCityMaxMonster") - remaining));
        // The values expected after each kill: the first leaves one rewarded kill, so the activity
        // is still at 0. The second is the last rewarded one and completes it. The third is beyond
        // the limit and must not count again.
        foreach (int expected in (int[])[0, 1, 1])
        {
            Change(static player =>
            {
                Monster monster = player.Scene!.Entities.OfType<Monster>().First(static monster => !monster.IsDead);
                // Damage equal to the remaining health kills in one blow, and passing the player
                // credits the kill to them.
                monster.TakeDamage(monster.HP, player);
            });
            Assert.Equal(expected, Read(static player => player.Record(DataViewRecordNameDefine.ActivityRecordName)
                .ValueOf((int)ActivityKind.DAILY_ACTIVITY_TYPE_NIGHT_CITY, 1, -1)));
        }
    }

    [Fact]
    public void AReturnedFlagTakesNoMoreDamage()
    {
        PlantFlag();
        Change(static player =>
        {
            Building flag = player.Scene!.Entities.OfType<Building>()
                .First(static building => building.Get(ObjPropDefine.PropGuildName, "") == GuildName);
            // With one point of health left, any further damage would destroy the flag, so
            // bleeding that went on after the return would show up as GUILD_FLAG_DEAD.
            flag.TakeDamage(flag.HP - 1, player);
            Buffs.Give(flag, "buff_bleed", player);
        });
        SendFlag(GuildFlagC2SMsg.GF_C2S_MSG_DESTORY_GUILD_FLAG, 0);
        // Gives the bleeding time to act before the test checks that the flag was returned rather
        // than destroyed.
        Wait(1.3);
        WaitUntil(() => _flags.Has(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_TAKE_BACK));
        Assert.False(_flags.Has(GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_DEAD));
    }

    [Fact]
    public void ADissolvedGuildLosesItsFlagsCitiesAndRecords()
    {
        PlantFlag();
        // The guild gets a flag, a city and a record of fights first, since each of them is kept
        // in a different place and has to be cleared separately.
        Execute("city 12 Late Lanterns");
        Assert.Equal(12, Read(static player => CityWars.CityOf(player.World, GuildBook.Of(player)!)));
        Change(static player => player.World.Notes<GreatFights.Records>().Guilds[GuildName] = new() { Wins = 1 });
        // The master is the only member, so quitting dissolves the guild.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_QUIT);
        WaitUntil(() => !Read(static player => player.World.Notes<GreatFights.Records>().Guilds.ContainsKey(GuildName)));
        WaitUntil(() => !Read(static player => GuildFlags.HasAny(player.World, GuildName)));
        // The buildings in the scene are checked apart from GuildFlags, since a flag could be gone
        // from the guild's data and still stand in the world.
        WaitUntil(() => Read(
            static player => player.Scene!.Entities.OfType<Building>()
                .All(static building => building.Get(ObjPropDefine.PropGuildName, "") != GuildName)));
        // The guild is no longer in the book, so a new object with the same name is used for the
        // lookup. A result of 0 means that it has no city.
        WaitUntil(() => Read(static player => CityWars.CityOf(player.World, new Guild { Name = GuildName })) == 0);
    }

    [Fact]
    public void TheHighestBidderWinsAnUndefendedCity()
    {
        PrepareBidding();
        // Without a guild's name the command leaves the city without an owner, so the highest bid
        // wins it without a battle.
        Execute("city 12");
        List<string> notices = ReceiveNotices();
        // It is still 11:00 and the auction hasn't opened, so this bid is refused and costs
        // nothing.
        Bid(12, 0, 1_500);
        Assert.Equal(10_000, Read(Capital));
        Execute("time 12:01");
        foreach (int city in (int[])[10, 22, 99])
            Bid(city, 0, 5_000);
        Bid(12, 0, -1);
        Bid(12, 0, 20_000);
        Assert.Equal(10_000, Read(Capital));
        // Six bids have been refused, but there are only five notices here: one of the refusals
        // sends none that starts with "city_". The order of the notices is that of the bids.
        Assert.Equal(["city_closed", "city_closed", "city_nation", "city_price", "city_capital"],
            notices.Where(static text => text.StartsWith("city_", StringComparison.Ordinal)));
        // An accepted bid is paid at once: 10,000 - 1,500 = 8,500.
        Bid(12, 0, 1_500);
        WaitUntil(() => Read(Capital) == 8_500);
        // The fixed price replaces the guild's own earlier bid, which is refunded: 8,500 + 1,500 -
        // 8,000 = 2,000.
        Bid(12, 1, 0);
        WaitUntil(() => Read(Capital) == 2_000);
        Execute("time 20:01");
        WaitUntil(() => Read(static player => CityWars.CityOf(player.World, GuildBook.Of(player)!)) == 12);
        Execute("time 00:01");
        // After midnight the city has paid its owner. The guild had 2,000 left, so at least 3,000
        // must have been added.
        Assert.True(Read(Capital) >= 5_000);
    }

    [Fact]
    public void TravellersRemindTheirGuildMasterToBid()
    {
        Change(static player =>
        {
            // The traveller must be without a guild to apply. The request is accepted in the same
            // change, so nothing else can happen to the application in between.
            Player traveller = player.World.Roles.First(static role => role is { Traveller: not null, Guild: "", Level: > 20 });
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(GuildName));
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_ACCEPT_APPLY, new WideStr(traveller.Name));
        });
        PrepareBidding();
        Execute("time 12:10");
        // The guild hasn't bid by 12:10, which is what makes the traveller send the reminder.
        WaitUntil(() => _cities.All<int>(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_NOTE_EVENT).Contains(1));
    }

    [Fact]
    public void AGuildKeepsItsCityUnderANewMaster()
    {
        string newMaster = Read(static player =>
        {
            Player traveller = player.World.Roles.First(static role => role is { Traveller: not null, Nation: 2, Guild: "" });
            // The traveller is added directly, without an application, because the transfer needs
            // another member to pass the guild to.
            GuildBook.Of(player)!.Members.Add(new GuildMember { Uid = traveller.Uid });
            return traveller.Name;
        });
        Execute("city 12 Late");
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_CAPTAIN_TRANSFER, new WideStr(newMaster));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_QUIT);
        // The old master must be out before midnight is passed, so that the daily update finds the
        // city with a guild led only by the new master.
        WaitUntil(() => Read(static player => player.Guild.Length) == 0);
        Execute("time 00:01");
        Assert.Equal([12], Read(static player => CityWars.CitiesOf(player.World, GuildBook.Find(player.World, GuildName)!)));
    }

    [Fact]
    public void BidsAreRefundedWhenTheGuildChangesItsNationOrEnds()
    {
        PrepareBidding();
        Execute("time 12:01");
        Bid(12, 1, 0);
        WaitUntil(() => Read(Capital) == 2_000);
        // The guild follows its master to the other nation, and the refund belongs to the same
        // change, so it is asserted without waiting.
        Change(static player => Citizens.Change(player, 2));
        Assert.Equal(10_000, Read(Capital));
        // Back in the first nation the guild can bid for the city again, which the second half of
        // the test needs.
        Change(static player => Citizens.Change(player, 1));
        Bid(12, 1, 0);
        WaitUntil(() => Read(Capital) == 2_000);
        // Earlier lists contain the guild's name. Without clearing them, the wait below could end
        // before the list sent after the guild's end has come.
        _cities.Clear();
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_QUIT);
        WaitUntil(() => _cities.Has(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_LIST));
        Assert.DoesNotContain(GuildName, _cities.Last<string[]>(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_LIST));
    }

    [Fact]
    public void ABidToPlunderADissolvedGuildIsRefunded()
    {
        // Cities of nation 2, such as 20, are raided on another day than the default of
        // PrepareBidding.
        PrepareBidding(day: 4);
        string master = Read(static player =>
        {
            Player traveller = player.World.Roles.First(static role => role is { Traveller: not null, Nation: 2, Guild: "", Level: > 10 });
            Purse.Change(traveller, Currency.Gold, 1_000);
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_CREATE, new WideStr("Brief Joy"), 0,
                new WideStr("喜"));
            return traveller.Name;
        });
        Execute("city 20 Brief");
        Execute("time 12:01");
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, (int)C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION, 20, 1, 0);
        // Only a decrease is awaited, since the price of a raid doesn't matter here. The later
        // return to exactly 10,000 shows that all of it was refunded.
        WaitUntil(() => Read(Capital) < 10_000);
        // The other master is the only member, so this dissolves the guild that owns the city.
        Change(player => player.World.Role(master)!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_QUIT));
        WaitUntil(() => Read(Capital) == 10_000);
    }

    [Fact]
    public void RaidsOfLastWeekDontCount()
    {
        PrepareBidding(day: 6);
        Execute("time 12:01");
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, (int)C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION, 20, 1, 0);
        WaitUntil(() => Read(Capital) < 10_000);
        // By now the raid that was bid for has started and counts, so fewer than three are left.
        Execute("time 21:05");
        Assert.NotEqual("3", RaidsLeft());
        // Day 3 comes after day 6 only in the following week, so the raid no longer counts and all
        // three are available again.
        Execute("day 3");
        Assert.Equal("3", RaidsLeft());

        // Asks for the city's summary and returns its seventh value as text. Clearing first
        // ensures that the value comes from the new answer and not from an earlier call.
        string RaidsLeft()
        {
            _cities.Clear();
            Send(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, (int)C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY, 20);
            WaitUntil(() => _cities.Has(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY));
            return _cities.Last<string[]>(S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY)[6];
        }
    }

    [Fact]
    public void ATrucePreventsTheWarAndRefundsBids()
    {
        PrepareBidding();
        Execute("city 12 Nine");
        Execute("time 12:01");
        Bid(12, 1, 0);
        WaitUntil(() => Read(Capital) == 2_000);
        Change(static player =>
        {
            // A quarter of an hour before the war the auction is over and the bid is paid, so the
            // truce has something to refund.
            player.World.AdvanceTo(player.World.NextTimeAt(new(19, 45)));
            Guild owner = GuildBook.Find(player.World, "Nine Lanterns")!;
            // The owner is given one truce to use. Its own master must send the request, not the
            // player who made the bid.
            owner.Treasures[GuildRareTreasureType.GUILD_RARE_TREASURE_STOPPING_WAR] = 1;
            owner.Master(player.World)!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_USE_RARE_TREASURE,
                GuildRareTreasureType.GUILD_RARE_TREASURE_STOPPING_WAR);
        });
        // The refund happens while the request is handled, so no wait is needed.
        Assert.Equal(10_000, Read(Capital));
        Execute("time 20:01");
        Assert.Empty(Read(static player => CityWars.NextWars(player.World)));
    }

    [Fact]
    public void GuildsFightForCitiesAndPlunderTreasures()
    {
        // Listening starts before the battle, so that the data of its sides isn't missed.
        ServerMessages fight = Receive(CallbackDefine.SERVER_CUSTOMMSG_POWER_LOGIC);
        PrepareBidding();
        Execute("time 12:01");
        Bid(11, 1, 0);
        WaitUntil(() => Read(Capital) == 2_000);
        Execute("time 20:01");
        Execute("battle area");
        EnterScene();
        // Both sides of the battle must be the guilds at war, and the bidder has to be one of
        // them.
        WaitUntil(() => fight.All<string[]>(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_CAMP_DATA)
            .Any(static sides => sides.Contains(GuildName)));
        Assert.DoesNotContain("Tigers", fight.Last<string[]>(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_CAMP_DATA));
        Execute("battle end 1");
        Assert.Equal(11, Read(static player => CityWars.CityOf(player.World, GuildBook.Of(player)!)));
        // The player has to leave the battle and enter the usual scene again before the next part
        // can start.
        Change(static player => player.ReturnFromRun());
        EnterScene();

        // Cities of the other nation are raided on other days, this one from 20:30.
        PrepareBidding(day: 4);
        Execute("time 12:01");
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, (int)C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION, 20, 1, 0);
        WaitUntil(() => Read(Capital) < 10_000);
        Execute("time 20:31");
        Execute("battle plunder");
        Execute("battle next");

        // Plunder is also added to a full treasury.
        Change(static player => GuildBook.Of(player)!.Numbers[GuildNumType.GUILD_NUM_CAPITAL] = GuildBook.Of(player)!.MaxOf(
            player.World, GuildNumType.GUILD_NUM_CAPITAL));
        // Both values are read before the battle ends, because the end pays the plunder into the
        // capital.
        int capital = Read(Capital), plunder = Read(static player => CityWars.NextWars(player.World).Single().Stake.Money);
        // Single requires that exactly one building can be attacked at this stage. It has to fall
        // before the shrine is destroyed.
        Change(static player => player.Scene!.Entities.OfType<Building>().Single(static building => building.CanBeAttacked)
            .TakeDamage(1_000_000_000, player));
        Change(static player =>
        {
            // Starting with one truce shows that the plundered treasure is added to those the
            // guild has: 1 becomes 2.
            GuildBook.Of(player)!.Treasures[GuildRareTreasureType.GUILD_RARE_TREASURE_STOPPING_WAR] = 1;
            player.Scene!.Entities.OfType<Building>()
                .Single(static building => building.Get(ObjPropDefine.PropConfig, "") == "plunder_shrine")
                .TakeDamage(1_000_000_000, player);
        });
        List<string> notices = ReceiveNotices();
        Execute("battle end 2");
        WaitUntil(() => notices.Contains("guild_raid_won"));
        // One shrine yields five percent of the stake. The division comes first and drops the
        // remainder, so a stake of 1,250 gives 12 * 5 = 60 and not 62.
        Assert.Equal((capital + (plunder / 100 * 5), 2), Read(static player =>
            (Capital(player), GuildBook.Of(player)!.Treasures[GuildRareTreasureType.GUILD_RARE_TREASURE_STOPPING_WAR])));
    }

    [Fact]
    public void AGuildFightsForEachCityThatItHasBidFor()
    {
        // Two fixed prices of 8,000 need more than the default capital: 20,000 - 16,000 = 4,000.
        PrepareBidding(capital: 20_000);
        Execute("city 11 Nine");
        Execute("city 12 Nine");
        Execute("time 12:01");
        Bid(11, 1, 0);
        Bid(12, 1, 0);
        WaitUntil(() => Read(Capital) == 4_000);
        // The wars are fought one after another, a quarter of an hour apart, so the player must
        // leave the first battle before the second one.
        foreach (string hour in (string[])["20:01", "20:16"])
        {
            Execute($"time {hour}");
            Execute("battle area");
            EnterScene();
            Execute("battle end 1");
            Change(static player => player.ReturnFromRun());
            EnterScene();
        }
        Assert.Equal([11, 12], Read(static player => CityWars.CitiesOf(player.World, GuildBook.Of(player)!)));

        // Entries are shown as the number of their type and their content, in the order of the
        // log: first the two payments of 8,000, then the declarations for both cities, then the
        // results of each. PrepareBidding has cleared the log, so nothing older can appear.
        Assert.Equal(
            [
                "5:16,,1,8000", "5:16,,1,8000", "22:1,11,Late Lanterns", "22:1,12,Late Lanterns", "22:7,11", "22:9,11,2", "22:7,12",
                "22:9,12,2",
            ],
            Read(static player => GuildBook.Of(player)!.Log
                .Where(static entry => entry.Type is GuildLogType.GUILD_LOG_GUILD_BATTLE or GuildLogType.GUILD_LOG_TYPE_DEC_GUILD_NUM)
                .Select(static entry => $"{entry.Type:D}:{entry.Content}").ToArray()));

        // Both cities pay, and the log has the new levels of members.
        Execute("level 31");
        Execute("time 00:01");
        // One entry of income for each of the two cities.
        Assert.Equal(2, Read(static player => GuildBook.Of(player)!.Log.Count(static entry =>
            entry.Type == GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM && entry.Content.StartsWith("8,,1,", StringComparison.Ordinal))));
        Assert.Contains("0,Wei,31", Read(static player => GuildBook.Of(player)!.Log
            .Where(static entry => entry.Type == GuildLogType.GUILD_LOG_MEMBER_EVENT)
            .Select(static entry => entry.Content).ToArray()));
    }

    [Fact]
    public void PlayersWithoutAWarHaveTheirOwnBattle()
    {
        PrepareBidding();
        Execute("city 11 Nine");
        Execute("time 12:01");
        Bid(11, 1, 0);
        WaitUntil(() => Read(Capital) == 2_000);
        ServerMessages battles = Receive(CallbackDefine.SERVER_CUSTOMMSG_POWER);
        Execute("time 20:01");
        WaitUntil(() => battles.Has(S2C_Power_SubMsg.S2C_POWER_SUMMSG_STATE));
        // The battle of the guild's war is remembered, to see that the player is assigned to a
        // different one after leaving the guild.
        int battleOfGuild = battles.Last<int>(S2C_Power_SubMsg.S2C_POWER_SUMMSG_STATE);
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_QUIT);
        WaitUntil(() => battles.Last<int>(S2C_Power_SubMsg.S2C_POWER_SUMMSG_STATE) != battleOfGuild);
        Execute("battle area");
        EnterScene();
        // Listening starts before the battle ends, so the answer to the request to join can't be
        // missed.
        ServerMessages notices = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO);
        Execute("battle end 1");
        Send(CustomHeader.CLIENT_CUSTOMMSG_POWER, (int)C2S_Power_SubMsg.C2S_POWER_SUBMSG_JOIN, 1);
        // Joining after the end is answered with the time of the next battle, a quarter of an hour
        // after the one that began at 20:00.
        WaitUntil(() => notices.All<string[]>(TIPSTYPE.TIPSTYPE_SYSFUNCTION_PROMPT_MESSAGE)
            .Any(static notice => notice is ["battle_next", "20:15"]));
    }

    /// <summary>Moves to an hour before an auction, by default that of most cities, and sets the guild's money.</summary>
    private void PrepareBidding(int day = 2, int capital = 10_000)
    {
        Execute("time 11:00");
        Execute($"day {day}");
        Change(player =>
        {
            Guild guild = GuildBook.Of(player)!;
            guild.Nation = 1;
            guild.Numbers[GuildNumType.GUILD_NUM_CAPITAL] = capital;
            guild.Numbers[GuildNumType.GUILD_NUM_XINGDONGLI] = 100;
            guild.Log.Clear();
        });
    }

    /// <summary>
    /// Returns the first point of the night city that no guild has taken. PointsOf starts with one
    /// value that isn't part of a pair, followed by two values for each flag, of which the second
    /// is the point: in 1, 0, 7 the only flag stands at point 7. Throws if all points are taken.
    /// </summary>
    private TplNightCityPoint FindFreePoint() => Read(static player => player.World.Tables.Get<NightCityPointData>().GetScenePointList(1010)
        .First(point => !GuildBook.All(player.World)
            .SelectMany(guild => GuildFlags.PointsOf(player.World, guild).Skip(1).Chunk(2))
            .Any(flag => (int)flag[1] == point.ID)));

    /// <summary>Goes to the night city and plants the guild's first flag there.</summary>
    private void PlantFlag()
    {
        TplNightCityPoint point = FindFreePoint();
        // The player must stand at the point, since planting from afar is refused with "flag_far".
        Change(player => player.GoTo(player.World.Scene(1010)!, new Position(point.flagPos.X, 0, point.flagPos.Z, 0)));
        EnterScene();
        SendFlag(GuildFlagC2SMsg.GF_C2S_MSG_OCCUPY_FLAG, point.ID, 0);
        WaitUntil(() => Read(static player => GuildFlags.HasAny(player.World, GuildName)));
    }

    private static int Capital(Player player) => GuildBook.Of(player)!.Of(GuildNumType.GUILD_NUM_CAPITAL);

    /// <summary>
    /// With isFixed 1 the server charges its fixed price and tests pass 0 as the price. With 0 the
    /// given price is the offer.
    /// </summary>
    private void Bid(int city, int isFixed, int price) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, (int)C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION, city, isFixed, price);

    private void SendFlag(GuildFlagC2SMsg message, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD_FLAG, [(int)message, .. values]);

    /// <summary>The guild's flags as clients show them, with the values of the first one.</summary>
    private sealed record FlagPage(int Boxes, int Flags, int Point, int Slot, int SecondsToPlant, long MaxHealth, long Health,
        int SecondsToBox);
}
