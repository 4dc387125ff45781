/*
 * Tests how a local server answers the guild requests of a client, and what those requests change
 * in its world. Each test prepares the world with Change or Execute, sends requests with Send or
 * Result, and then checks the first value of the answer, the messages received or the state
 * returned by Read. Result ties the parts together: it empties the shared _answers, sends one
 * request and waits for its answer. Most tests begin with CreateGuild or the command "guild",
 * because GuildBook.Of(player) has no guild to return before that. Where something happens at a
 * change of day or in the background, the tests move the clock and then read or wait.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Guilds: members and their posts, buildings, the shop, the academy and bonuses.</summary>
public sealed class GuildTests : ServerFixture
{
    /// <summary>
    /// Exactly 16 characters, the longest length shown to be accepted; a name of 17 is refused in
    /// the first test. The command "city 11 Sixteen" further down uses its first word, so change
    /// both together.
    /// </summary>
    private const string Name = "Sixteen Letters.";

    /// <summary>
    /// Collects the guild messages sent to the client. Result clears it before each request, so
    /// anything needed from earlier messages must be read before the next call of Result.
    /// </summary>
    private readonly ServerMessages _answers;

    /// <summary>
    /// xUnit creates a new instance for each test case, so every case starts with these values,
    /// whatever other cases did.
    /// </summary>
    public GuildTests()
    {
        _answers = Receive(CallbackDefine.SERVER_CUSTOMMSG_GUILD);
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 10);
            // Change takes a difference, not a new balance. With 300 gold it adds 700, and with
            // 1,200 it takes 200, so the balance is 1,000 either way.
            Purse.Change(player, Currency.Gold, 1_000 - Purse.BalanceOf(player, Currency.Gold));
        });
    }

    [Fact]
    public void AGuildNeedsAnUnusedNameAndGoldAndLeavingHasACooldown()
    {
        // Covers a name that is one character too long, an existing guild in two spellings (case
        // doesn't matter), a comma, markup and an empty name.
        foreach (string name in (string[])["Seventeen letters", "Nine Lanterns", "nine lanterns", "Free Blades", "A,B", "<b>Bold</b>", ""])
            Assert.Equal(0, CreateGuild(name));
        // This sign is a single character on the screen but two UTF-16 units in a string. It is
        // refused, while the default sign of one unit is accepted.
        Assert.Equal(0, CreateGuild(Name, "𠀀"));
        // Refused attempts must not cost anything, so the balance is still the one from the
        // constructor.
        Assert.Equal(1_000, Read(static player => Purse.BalanceOf(player, Currency.Gold)));
        CreateGuild();
        // Founding costs 500 of the 1,000 gold. The default of -1 differs from the expected post
        // 0, so a post that was never set can't pass as the founder's.
        Assert.Equal((500, Name, 0),
            Read(static player => ((int)Purse.BalanceOf(player, Currency.Gold), player.Guild,
                player.Get(ObjPropDefine.PropGuildPosition, -1))));

        // The last member dissolves the guild by leaving. After a day, the name can be used again, and the player can join a guild.
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_QUIT, SCGuildMsg.SC_GUILD_QUIT_RESULT));
        Assert.Equal(("", 10), Read(static player => (player.Guild, player.Get(ObjPropDefine.PropGuildPosition, -1))));
        Assert.Equal(0, CreateGuild(Name));
        // The cooldown covers joining as well as founding: another guild refuses the player on the
        // same day.
        Assert.Equal(0, Result(CSGuildMsg.CS_GUILD_APPLY_JOIN, SCGuildMsg.SC_GUILD_APPLY_RESULT, new WideStr("Nine Lanterns")));
        // A little more than a day, so that the end of the cooldown isn't hit exactly.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(1.1)));
        // The 500 gold left from the first guild pay for this one, which has the same name again.
        CreateGuild();
    }

    /// <summary>
    /// The loop finishes the errand as often as the constant allows and compares the counter before
    /// each time. With a maximum of 3, the values are 3, 2 and 1, and then a negative number
    /// instead of 0, because clients would still offer the errand at 0.
    /// </summary>
    [Fact]
    public void TheKidnapperPaysAsOftenAsClientsShow()
    {
        CreateGuild();
        ServerMessages kidnapper = Receive(CallbackDefine.SERVER_CUSTOMMSG_KIDNAP);
        int maxTimes = Read(static player => player.World.Constant("MaxKidnapperTimes"));
        for (int remaining = maxTimes; remaining > 0; remaining--)
        {
            Assert.Equal(remaining, Remaining());
            Change(GuildErrands.Finish);
        }
        Assert.True(Remaining() < 0, "clients show 0 and allow one more time");
        (int, int CanTake, int SecondsToNext)[] pages =
            [.. kidnapper.All<(int, int, int)>(S2C_Kidnap_SubMsg.S2C_KIDNAP_SUBMSG_SHOW_PANEL)];
        // There is one page for each turn of the loop and one for the call after it, so maxTimes +
        // 1 in all. Pages before the last must share one value; the next line makes sure that the
        // last one differs.
        Assert.Equal([.. Enumerable.Repeat(pages[0].CanTake, maxTimes), pages[^1].CanTake], pages.Select(static page => page.CanTake));
        Assert.NotEqual(pages[0].CanTake, pages[^1].CanTake);
        Assert.NotEqual(pages[0].SecondsToNext, pages[^1].SecondsToNext);

        // Each call also requests a panel, which adds a page to those compared above. An
        // additional call would change their number and break that comparison.
        int Remaining()
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_PANEL);
            return Read(player => maxTimes - player.Get(ObjPropDefine.UsedKidnapNum, 0));
        }
    }

    [Fact]
    public void KidnappedVictimsStayAwayForAWhile()
    {
        const string merchant = "Offline_merchant";
        CreateGuild();
        GoToMountain();
        // The errand must be an active quest of the player before a victim is taken, so its row is
        // written directly instead of accepting the quest.
        Change(static player => player.Record(TaskRecordId)
            .Add(GuildErrands.QuestId, 1, "0", "1", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", ""));
        // Without this check, the later ones would also pass if the merchant had never been in the
        // scene.
        Assert.True(IsThere());

        // Nobody else can be kidnapped.
        Change(static player =>
            player.World.Spawn("beast_boar", player.Scene!, player.Position).Set(ObjPropDefine.PropNation, 3 - player.Nation));
        // The boar stands where the player stands and belongs to the other nation (3 - 1 = 2, 3 -
        // 2 = 1), so neither distance nor nation explains the refusal.
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_KIDNAP, GuildErrands.QuestId, "beast_boar");
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.PropKidnap, 0)));
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_KIDNAP, GuildErrands.QuestId, merchant);
        Assert.False(IsThere());
        // Entering the scene again must not bring the victim back.
        GoToMountain();
        Assert.False(IsThere());

        // Looks in the scene where the player is now, so GoToMountain has to come first.
        bool IsThere() =>
            Read(static player => player.Scene!.Entities.Any(static entity => entity.Get(ObjPropDefine.PropConfig, "") == merchant));
        void GoToMountain()
        {
            Change(static player => player.GoTo(player.World.Scene(13)!, new Position(44, 0, -105, 0)));
            EnterScene();
        }
    }

    /// <summary>
    /// Writes a guild quest, the errand and the mark of a kidnapping straight into the player's
    /// data, so that leaving has something to remove.
    /// </summary>
    [Fact]
    public void LeavingTheGuildEndsItsQuests()
    {
        CreateGuild();
        Change(static player =>
        {
            foreach (int quest in (int[])[2301, GuildErrands.QuestId])
                player.Record(TaskRecordId).Add(quest, 1, "0", "1", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
            player.Set(ObjPropDefine.PropKidnap, 1);
        });
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_QUIT, SCGuildMsg.SC_GUILD_QUIT_RESULT));
        // Column 0 holds the quest's ID, and Find returns -1 if no row has it.
        Assert.Equal((-1, -1, 0), Read(static player => (player.Record(TaskRecordId).Find(0, 2301),
            player.Record(TaskRecordId).Find(0, GuildErrands.QuestId), player.Get(ObjPropDefine.PropKidnap, 0))));
    }

    /// <summary>
    /// Finishes quest 2302 directly, without accepting it or meeting its goals. The expected
    /// numbers are totals and not gains, so funds or contributions that a new guild or player
    /// started with would show up in them.
    /// </summary>
    [Fact]
    public void GuildQuestsGiveTheAwardsOfTheTable()
    {
        CreateGuild();
        Change(static player => GuildWork.Finish(player, player.World.Tables.Get<TaskData>().Find(2302)!));
        Assert.Equal((200, 1, 20), Read(static player =>
            (Capital(player), GuildBook.Of(player)!.Of(GuildNumType.GUILD_NUM_FANRONGDU), (int)Purse.BalanceOf(player, Currency.Guild))));
    }

    [Fact]
    public void OnlyOfficersAcceptAndExpelMembers()
    {
        CreateGuild();
        Change(static player =>
        {
            // These roles have no client here. Their requests are handed to the server directly,
            // and their answers aren't checked.
            foreach (string name in (string[])["Hale", "Tamsin Vale", "Odo Marsh"])
                player.World.Role(name)!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(Name));
        });
        Assert.Equal(3, Result(CSGuildMsg.CS_GUILD_APPLY_LIST, SCGuildMsg.SC_GUILD_APPLY_LIST));
        foreach (string name in (string[])["Hale", "Odo Marsh"])
            Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_ACCEPT_APPLY, SCGuildMsg.SC_GUILD_ACCEPT_RESULT, new WideStr(name)));
        // Anwen never applied, so there is nothing to accept.
        Assert.Equal(0, Result(CSGuildMsg.CS_GUILD_ACCEPT_APPLY, SCGuildMsg.SC_GUILD_ACCEPT_RESULT, new WideStr("Anwen")));
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_REFUSE_APPLY, SCGuildMsg.SC_GUILD_REFUSE_RESULT, new WideStr("Tamsin Vale")));

        // Ordinary members can't expel others, and a master can't leave while the guild has other members.
        Change(static player => player.World.Role("Hale")!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD,
            CSGuildMsg.CS_GUILD_FIRE, new WideStr("Odo Marsh")));
        // The refusal depends on Hale and Odo Marsh being members; the first test shows that a
        // master who is alone can leave.
        Assert.Equal(0, Result(CSGuildMsg.CS_GUILD_QUIT, SCGuildMsg.SC_GUILD_QUIT_RESULT));
        // The player, Hale and Odo Marsh: neither the expulsion by an ordinary member nor the
        // master's attempt to leave had an effect.
        Assert.Equal(3, Read(static player => GuildBook.Of(player)!.Members.Count));
        Assert.Equal(1,
            Result(CSGuildMsg.CS_GUILD_PROMOTION, SCGuildMsg.SC_GUILD_PROMOTION, new WideStr("Hale"), GuildPosition.VICE_MASTER));
        // A promotion can't hand over the guild. That takes the separate transfer below.
        Assert.Equal(0, Result(CSGuildMsg.CS_GUILD_PROMOTION, SCGuildMsg.SC_GUILD_PROMOTION, new WideStr("Hale"), GuildPosition.MASTER));
        // The same request as before, but Hale is now a deputy, so it succeeds.
        Change(static player => player.World.Role("Hale")!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD,
            CSGuildMsg.CS_GUILD_FIRE, new WideStr("Odo Marsh")));
        Assert.Equal("", Read(static player => player.World.Role("Odo Marsh")!.Guild));

        // Must be set up before the transfer, because the notice is sent during it.
        List<string> notices = ReceiveNotices();
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_CAPTAIN_TRANSFER, SCGuildMsg.SC_GUILD_CAPTAIN_TRANSFER, new WideStr("Hale")));
        Assert.Contains("guild_letter_post4", notices);
        // The player is no longer the master, so the guild's notice must stay empty.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_NOTICE, new WideStr("Mine!"));
        Assert.Equal(("", "Hale"), Read(static player => (GuildBook.Of(player)!.Notice, GuildBook.Of(player)!.MasterName(player.World))));
        // The former master is now free to leave, although Hale remains in the guild.
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_QUIT, SCGuildMsg.SC_GUILD_QUIT_RESULT));
    }

    /// <summary>
    /// Each role is accepted into the guild before its promotion, so the third one fails for lack
    /// of a free post and not for lack of membership. Select is lazy: ToArray runs the requests one
    /// after the other, which gives the results their order.
    /// </summary>
    [Fact]
    public void AGuildHasAtMostTwoDeputies()
    {
        CreateGuild();
        Assert.Equal([1, 1, 0], ((string[])["Hale", "Tamsin Vale", "Odo Marsh"]).Select(name =>
        {
            Change(player => player.World.Role(name)!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD,
                CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(Name)));
            Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_ACCEPT_APPLY, SCGuildMsg.SC_GUILD_ACCEPT_RESULT, new WideStr(name)));
            return Result(CSGuildMsg.CS_GUILD_PROMOTION, SCGuildMsg.SC_GUILD_PROMOTION, new WideStr(name), GuildPosition.VICE_MASTER);
        }).ToArray());
    }

    [Fact]
    public void AutomaticAcceptanceAlsoAppliesToWaitingApplicants()
    {
        CreateGuild();
        Change(static player =>
        {
            foreach ((string name, int level) in ((string, int)[])[("Hale", 30), ("Odo Marsh", 10)])
            {
                Player traveller = player.World.Role(name)!;
                traveller.Set(ObjPropDefine.PropLevel, level);
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(Name));
            }
        });
        // The 20 lies between the levels of the applicants. Hale with level 30 becomes a member,
        // and Odo Marsh with level 10 doesn't. Both applied before this request, so it has to look
        // at the waiting list too.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_AUTO_AGREE, 1, 20, 100, 0);
        Assert.Equal((Name, ""), Read(static player => (player.World.Role("Hale")!.Guild, player.World.Role("Odo Marsh")!.Guild)));
    }

    /// <summary>
    /// Members are written directly into the guild, which makes six: the player as a deputy, Ada
    /// Fairweather as the master, two who vote and are then expelled, and two who don't vote.
    /// </summary>
    [Fact]
    public void VotesOfFormerMembersDoNotReplaceTheMaster()
    {
        CreateGuild();
        Change(static player =>
        {
            Guild guild = GuildBook.Of(player)!;
            guild.Member(player)!.Post = GuildPosition.VICE_MASTER;
            guild.Members.Add(new() { Uid = player.World.Role("Ada Fairweather")!.Uid, Post = GuildPosition.MASTER });
            foreach (string name in (string[])["Hale", "Odo Marsh"])
                guild.Members.Add(new() { Uid = player.World.Role(name)!.Uid });

            // Two more who don't vote.
            guild.Members.AddRange([new() { Uid = -1 }, new() { Uid = -2 }]);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_IMPEACH_START);
        // Vote is null until the impeachment has started, and null never equals 4, so this waits
        // for the start as well as for the votes. Expelling members sooner would leave no votes of
        // former members to test.
        WaitUntil(() => Read(static player => GuildBook.Of(player)!.Vote?.Votes.Count) == 4);
        foreach (string name in (string[])["Hale", "Odo Marsh"])
            Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_FIRE, SCGuildMsg.SC_GUILD_FIRE_RESULT, new WideStr(name)));
        // Ends the vote at once instead of moving the clock, which could also affect other things
        // in the world.
        Change(static player => GuildBook.Of(player)!.Vote!.Ends = 0);
        WaitUntil(() => Read(static player => GuildBook.Of(player)!.Vote) is null);
        Assert.Equal("Ada Fairweather", Read(static player => GuildBook.Of(player)!.MasterName(player.World)));
    }

    /// <summary>
    /// One case deletes the master and the other an ordinary member. The guild must neither stay
    /// without a master nor keep its founder from leaving.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void DeletedRolesDoNotBlockTheGuild(bool isMaster)
    {
        CreateGuild();
        Change(static player => player.World.Role("Hale")!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD,
            CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(Name)));
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_ACCEPT_APPLY, SCGuildMsg.SC_GUILD_ACCEPT_RESULT, new WideStr("Hale")));
        Change(player =>
        {
            // The role was last online long ago.
            GuildBook.Of(player)!.Member(player)!.Seen = 0;
            (isMaster ? player : player.World.Role("Hale")!).IsDeleted = true;
        });
        if (!isMaster)
        {
            // A master can't leave while others are in the guild, so this success shows that the
            // deleted Hale no longer counts. The guild is then dissolved, as if its last member
            // had left.
            Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_QUIT, SCGuildMsg.SC_GUILD_QUIT_RESULT));
            Assert.Null(Read(static player => GuildBook.Find(player.World, Name)));
            return;
        }
        // Waits until the server has noted the absence, before the clock is moved. The guild is
        // looked up by its name here, not through the deleted player.
        WaitUntil(() => Read(static player => GuildBook.Find(player.World, Name)!.Member(player)!.Gone) > 0);
        Assert.Equal("", Read(static player => GuildBook.Find(player.World, Name)!.MasterName(player.World)));
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(2)));
        WaitUntil(() => Read(static player => GuildBook.Find(player.World, Name)!.MasterName(player.World)) == "Hale");
        // The deleted founder isn't counted in the size, so Hale is the one who remains.
        Assert.Equal(1, Read(static player => GuildBook.Find(player.World, Name)!.Size));
    }

    /// <summary>
    /// Follows the guild's capital: 0 is too little, a donation and a change bring it to 3,000, and
    /// the upgrade takes 2,000. Cancelling gives nothing back, but starting again is free, so 1,000
    /// are left at the end.
    /// </summary>
    [Fact]
    public void UpgradesArePaidOnceAndContinueInTheBackground()
    {
        const GuildBuildingType treasury = GuildBuildingType.BUILD_BUILDING_TYPE_JIN_KU;
        CreateGuild();
        Assert.Equal((int)GuildBuildingErr.BUILD_LVUP_RET_NO_ENOUGH_GUILD_CAPITAL, Upgrade(treasury, isCancelled: false));
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_DONATE, SCGuildMsg.SC_GUILD_DONATE_RESULT, 10));
        // A second donation on the same day must not add anything: the totals below are those of
        // one donation.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_DONATE, 10);
        Assert.Equal((1_000, 50), Read(static player => (Capital(player), (int)Purse.BalanceOf(player, Currency.Guild))));
        Change(static player => GuildBook.Of(player)!.Change(player.World, GuildNumType.GUILD_NUM_CAPITAL, 2_000));

        Assert.Equal((int)GuildBuildingErr.BUILD_LVUP_RET_SUCCESS, Upgrade(treasury, isCancelled: false));
        Assert.Equal(1_000, Read(Capital));
        Assert.Equal((int)GuildBuildingErr.BUILD_LVUP_STOP_BUILDING_SUCCESS, Upgrade(treasury, isCancelled: true));
        Change(static player => player.World.AdvanceTo(player.World.Now.AddHours(1)));
        // An hour is more than enough for this upgrade, so level 0 shows that cancelling really
        // stopped it.
        Assert.Equal(0, Read(static player => GuildBook.Of(player)!.LevelOf(treasury)));
        // Succeeds with 1,000 in the funds, although the first start cost 2,000, because the
        // upgrade is already paid for.
        Assert.Equal((int)GuildBuildingErr.BUILD_LVUP_RET_SUCCESS, Upgrade(treasury, isCancelled: false));
        long startTime = Read(static player => player.World.UnixTime);
        Change(static player => player.World.AdvanceTo(player.World.Now.AddHours(1)));
        WaitUntil(() => Read(static player => GuildBook.Of(player)!.LevelOf(treasury) == 1));

        // The log has the time when the upgrade was finished, not when it was noticed.
        Assert.Equal((1_000, true), Read(player => (Capital(player), GuildBook.Of(player)!.Log[^1].Time - startTime is > 280 and < 310)));
    }

    /// <summary>What players pay for is added even if little room is left.</summary>
    [Fact]
    public void DonationsAndBoughtPointsCanExceedTheLimit()
    {
        CreateGuild();
        (int funds, int points) = Read(static player =>
        {
            Guild guild = GuildBook.Of(player)!;
            // Fills both numbers up to one below their maximum. If the maximum is 5,000 and the
            // guild has 200, this adds 4,799.
            foreach (GuildNumType number in (GuildNumType[])[GuildNumType.GUILD_NUM_CAPITAL, GuildNumType.GUILD_NUM_XINGDONGLI])
                guild.Change(player.World, number, guild.MaxOf(player.World, number) - guild.Of(number) - 1);
            return (guild.Of(GuildNumType.GUILD_NUM_CAPITAL), guild.Of(GuildNumType.GUILD_NUM_XINGDONGLI));
        });
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_DONATE, SCGuildMsg.SC_GUILD_DONATE_RESULT, 10));
        Result(CSGuildMsg.CS_GUILD_NUM_BUY, SCGuildMsg.SS_GUILD_NUM_BUY, GuildNumType.GUILD_NUM_XINGDONGLI);
        // Just 1 would fit below each limit, yet the full 1,000 and 20 are added. Comparing with
        // the values read before keeps the test independent of the limits themselves.
        Assert.Equal((funds + 1_000, points + 20),
            Read(static player => (Capital(player), GuildBook.Of(player)!.Of(GuildNumType.GUILD_NUM_XINGDONGLI))));
    }

    [Fact]
    public void OfficersSeeUpgradesStartedByOthers()
    {
        CreateGuild();
        Change(static player => player.World.Role("Hale")!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD,
            CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(Name)));
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_ACCEPT_APPLY, SCGuildMsg.SC_GUILD_ACCEPT_RESULT, new WideStr("Hale")));
        Assert.Equal(1,
            Result(CSGuildMsg.CS_GUILD_PROMOTION, SCGuildMsg.SC_GUILD_PROMOTION, new WideStr("Hale"), GuildPosition.VICE_MASTER));
        // Hale makes the request, but _answers belongs to the player's client. Clearing it just
        // before the request keeps older building messages from ending the wait below. The 2,000
        // pay for the upgrade.
        Change(player =>
        {
            GuildBook.Of(player)!.Change(player.World, GuildNumType.GUILD_NUM_CAPITAL, 2_000);
            _answers.Clear();
            player.World.Role("Hale")!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_BUILDING_LEVEL_UP,
                GuildBuildingType.BUILD_BUILDING_TYPE_JIN_KU, 0, 0);
        });
        WaitUntil(() => _answers.Has(SCGuildMsg.SC_GUILD_BUILDING_INFO));
    }

    [Fact]
    public void TheGuildListStartsWithTheOwnNation()
    {
        const int columns = 10, nameColumn = 1;
        // The order of the list means something only if it has guilds of both nations.
        Assert.Equal(2, Nations().Distinct().Count());
        Change(static player => player.Set(ObjPropDefine.PropLevel, 30));
        Send(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, 2);
        Assert.Equal(2, Nations()[0]);
        // The player now belongs to nation 2, so descending order puts all guilds of the own
        // nation first. This would not work for nation 1.
        Assert.Equal(Nations().OrderDescending(), Nations());

        // The message has one leading value and then ten per guild, so 31 values make three rows.
        // The nation is looked up by the guild's name on the server. The handler must be set
        // before the request, and a list without guilds would never end the wait.
        int[] Nations()
        {
            string[][] rows = [];
            OnMessage(CallbackDefine.SERVER_CUSTOMMSG_VIRTUALREC_ADD, values => rows = [.. values.Skip(1).Chunk(columns)]);
            Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_GUILD_LIST, 0);
            WaitUntil(() => rows.Length > 0);
            return Read(player => rows.Select(row => GuildBook.Find(player.World, row[nameColumn])!.Nation).ToArray());
        }
    }

    [Fact]
    public void TravellersUpgradeTheBuildingsThatMembersRequest()
    {
        const GuildBuildingType guestHouse = GuildBuildingType.BUILD_BUILDING_TYPE_XIANG_FANG;
        Change(static player =>
        {
            // Plenty of funds, so that the upgrade can't fail for lack of capital. The player
            // isn't a member of this guild and takes no part in the decision.
            GuildBook.Find(player.World, "Nine Lanterns")!.Change(player.World, GuildNumType.GUILD_NUM_CAPITAL, 90_000);
            player.World.Role("Lio of the Reeds")!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_ADD_PETITION,
                guestHouse);
        });
        // Moves the clock just past midnight, when guilds do their daily work.
        Execute("time 00:01");
        Assert.True(Read(static player => GuildBook.Find(player.World, "Nine Lanterns")!.Buildings[guestHouse].IsGrowing));
    }

    /// <summary>The choice of goods changes daily.</summary>
    [Fact]
    public void TravellersLetTheShopSellAllUnlockedGoodsInTurn()
    {
        Execute("guild");
        Change(static player => GuildBook.Of(player)!.Buildings[GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN].Level = 3);
        HashSet<string> sold = [];
        for (int day = 0; day < 9; day++)
        {
            Execute("time 00:01");
            // The goods are copied inside Read, because the list changes on the next day.
            sold.UnionWith(Read(static player => GuildBook.Of(player)!.Goods.ToArray()));
        }
        // Both sides are sorted, since a set has no order. Nine days must be enough to offer each
        // item up to level 3 at least once, and nothing above that level may appear.
        Assert.Equal(Read(static player => player.World.Tables.Get<GuildShopData>().GetAll()
            .Where(static good => good.UnlockLevel <= 3).Select(static good => good.ItemID).Order().ToArray()), sold.Order());
    }

    [Fact]
    public void ARequestForABuildingShowsNoRefusal()
    {
        CreateGuild();
        List<string> notices = ReceiveNotices();
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD,
            (int)CSGuildMsg.CS_GUILD_ADD_PETITION, (int)GuildPetitionType.GUILD_PETITION_TYPE_JU_YI_TING);
        // Shows that the request was handled, which gives the missing refusal below a meaning.
        Assert.Single(Read(static player => GuildBook.Of(player)!.Petitions));
        Assert.DoesNotContain("sys_in_vain", notices);
    }

    [Fact]
    public void TreasuresOfACityAreLimitedByTheStorehouse()
    {
        CreateGuild();
        // The storehouse holds one more than its level, and each night in possession of the city
        // adds one treasure. The amounts are 1 of 1, 2 of 3, 3 of 3, and still 3 on the last night
        // because there is no room.
        foreach ((int capacity, int expected) in ((int, int)[])[(1, 1), (3, 2), (3, 3), (3, 3)])
        {
            // In the evening, other guilds may capture the city.
            Execute("time 23:59");
            Execute("city 11 Sixteen");
            Change(player => GuildBook.Of(player)!.Buildings[GuildBuildingType.BUILD_BUILDING_TYPE_CANGKU].Level = capacity - 1);
            Execute("time 00:01");
            Assert.Equal(expected, Read(static player =>
                GuildBook.Of(player)!.Treasures[GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN]));
        }

        // The log is sorted by time, even if something is logged long after it happened.
        long[] times = Read(static player => GuildBook.Of(player)!.Log.Select(static line => line.Time).ToArray());
        Assert.Equal(times.Order(), times);
    }

    [Fact]
    public void ContributionsBuyGoodsAndSkillsWithinTheirLimits()
    {
        CreateGuild();
        Assert.Equal(4, Result(CSGuildMsg.CS_GUILD_SHOP_LIST, SCGuildMsg.SC_GUILD_SHOP_LIST));
        Assert.Equal(4, Result(CSGuildMsg.CS_GUILD_GET_TOMORROW_SHOP_LIST, SCGuildMsg.SS_GUILD_TOMOROW_SHOP_LIST));
        // The player has no contributions yet and can't pay.
        Assert.Equal(0, Result(CSGuildMsg.CS_GUILD_BUY_ITEM, SCGuildMsg.SC_GUILD_BUY_ITEM_RESULT, 3, 1));
        Change(static player =>
        {
            Bag.Give(player, "CapitalGuild:100");
            GuildBook.Of(player)!.Change(player.World, GuildNumType.GUILD_NUM_CAPITAL, 10_000);
            GuildBook.Of(player)!.Buildings[GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN].Level = 2;
        });
        // Five can be bought per day: 6 are too many at once and -1 is no valid count. After 3,
        // another 3 would make 6, but 2 make exactly 5, and then not even 1 is left.
        foreach ((int count, int result) in ((int, int)[])[(6, 0), (-1, 0), (3, 1), (3, 0), (2, 1), (1, 0)])
            Assert.Equal(result, Result(CSGuildMsg.CS_GUILD_BUY_ITEM, SCGuildMsg.SC_GUILD_BUY_ITEM_RESULT, 3, count));
        // Five items at 10 each leave 50 of the 100 contributions; the refused requests cost
        // nothing.
        Assert.Equal((5, 50), Read(static player => (Bag.CountOf(player, "Item2120007"), (int)Purse.BalanceOf(player, Currency.Guild))));

        // The client's window still shows the old goods.
        Change(static player => GuildBook.Of(player)!.Goods.AddRange(["Item8010003", "Item2010001", "Item1010002"]));
        Assert.Equal(0, Result(CSGuildMsg.CS_GUILD_BUY_ITEM, SCGuildMsg.SC_GUILD_BUY_ITEM_RESULT, 3, 1));

        // The first level of a skill is available at once. The second one must be studied for half an hour.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_SKILL_LEVEL_UP, 9002);
        // Asking again must not give the second level for free, so the level below is still 1.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_SKILL_LEVEL_UP, 9002);
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_START_OPERATE_SKILL, 9002, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_START_OPERATE_SKILL, 9001, 0);
        // The four requests together take 20 of the 50 contributions and 2,000 of the guild's
        // 10,000.
        Assert.Equal((1, 30, 8_000), Read(static player =>
            (player.Record(DataViewRecordNameDefine.PassivitySkillRecordName).ValueOf(9002, 1, 0),
            (int)Purse.BalanceOf(player, Currency.Guild), Capital(player))));
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(31)));
        // The first value of this answer is the ID of a skill, not a result.
        Assert.Equal(9001, Result(CSGuildMsg.CS_GUILD_GET_SKILL_LIST, SCGuildMsg.SC_GUILD_SKILL_LIST));
        Assert.Equal(2, Read(static player => GuildBook.Of(player)!.Studies[9002].Level));

        // The total contribution isn't reduced by spending.
        Assert.Equal(100, Read(static player => GuildBook.Of(player)!.Member(player)!.Contribution));
    }

    [Fact]
    public void TheAcademyTeachesTheSkillsOfItsLevel()
    {
        CreateGuild();
        Change(static player =>
        {
            // More than enough to pay, so that the academy's level is what decides.
            Bag.Give(player, "CapitalGuild:1000,CapitalCopper:10000");
            GuildBook.Of(player)!.Buildings[GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN].Level = 2;
        });
        for (int skill = 9001; skill <= 9007; skill++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_SKILL_LEVEL_UP, skill);
        // Seven skills are requested, and level 2 teaches the first four. The pattern "is var"
        // always matches and merely names the record, so the empty array is never used. The filter
        // leaves out other passive skills of the player.
        Assert.Equal([9001, 9002, 9003, 9004], Read(static player => player.Record(PassivitySkillRecordName) is var skills
            ? Enumerable.Range(0, skills.Count).Select(row => skills.Get<int>(row, 0)).Where(static id => id >= 9000).ToArray()
            : []));
    }

    /// <summary>The same requests have the same results on the next day.</summary>
    [Fact]
    public void DailyLimitsOfTheGuildAreRenewed()
    {
        const string good = "Item2120007";
        CreateGuild();
        for (int day = 0; day < 2; day++)
        {
            Change(player =>
            {
                Bag.Give(player, "CapitalGuild:100");
                // Keeps the points bought on the first day from affecting the second.
                GuildBook.Of(player)!.Numbers[GuildNumType.GUILD_NUM_XINGDONGLI] = 0;
                _answers.Clear();
            });
            (int goods, long gold) = Read(GoodsAndGold);
            // The first round uses up the limit of five items, and the second asks for one more.
            // Points and the gift are requested in both rounds too.
            foreach (int count in (int[])[5, 1])
            {
                // Send is used here because Result would clear _answers, and the gifts of both
                // rounds couldn't be counted.
                Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_BUY_ITEM, 3, count);
                Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_NUM_BUY, (int)GuildNumType.GUILD_NUM_XINGDONGLI);
                Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_GET_JIAN_KANG_DU_GIF);
            }
            (int newGoods, long newGold) = Read(GoodsAndGold);
            // Differences are compared, because goods and gold carry over to the second day. Both
            // rounds together give five items and one gift and cost 60 gold.
            Assert.Equal((5, 60L, 1), (newGoods - goods, gold - newGold,
                _answers.Count(SCGuildMsg.SC_GUILD_JIAN_KANG_DU_GIT)));
            // Comes after the comparison, since it clears _answers and a donation may cost gold.
            Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_DONATE, SCGuildMsg.SC_GUILD_DONATE_RESULT, 10));
            Execute("time 00:01");
        }

        // Adds both kinds of gold, so it doesn't matter which of them a purchase takes.
        static (int, long) GoodsAndGold(Player player) =>
            (Bag.CountOf(player, good), Purse.BalanceOf(player, Currency.Gold) + Purse.BalanceOf(player, Currency.BindGold));
    }

    [Fact]
    public void ABonusCannotExceedTheFunds()
    {
        CreateGuild();
        Change(static player => GuildBook.Of(player)!.Bonus = 100);
        // 101 is more than the bonus of 100, and -5 would increase it. Only the 60 are paid, which
        // leaves 40.
        foreach (int amount in (int[])[101, -5, 60])
            Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_GIVE_OUT_BONUS, new WideStr("tea"),
                (int)GuildGiveoutBonusType.GUILD_GIVE_OUT_BONUS_ALL, amount);
        Assert.Equal(40, Result(CSGuildMsg.CS_GUILD_GET_BONUS_INFO, SCGuildMsg.SC_GUILD_BONUS_INFO));

        // At midnight, clients get the new amount for an open window.
        Change(player =>
        {
            GuildBook.Of(player)!.FrozenBonus = 10;
            _answers.Clear();
        });
        Execute("time 00:01");
        // The 10 that were frozen join the remaining 40. No request is made here, so the server
        // has to send the amount by itself; other amounts may arrive as well.
        WaitUntil(() => _answers.All<int>(SCGuildMsg.SC_GUILD_BONUS_INFO).Contains(50));
    }

    [Fact]
    public void NewMembersAreInvitedToACurrentFeast()
    {
        Execute("time 19:05");
        // Listening has to start before the guild is founded, because founding it triggers the
        // invitation.
        ServerMessages feast = Receive(CallbackDefine.SERVER_CUSTOMMSG_GUILD_DINE);
        CreateGuild();
        WaitUntil(() => feast.Has(SC_GUILD_DINE.SC_GUILD_DANCING_GIRL_END_TIME));
    }

    /// <summary>
    /// The player never asks for a study: with enough capital, the other members start one at the
    /// change of day.
    /// </summary>
    [Fact]
    public void TravellersStudyTheSkillsOfTheAcademy()
    {
        Execute("guild");
        Execute("capital 200000");
        Execute("time 00:01");
        WaitUntil(() => Read(static player => GuildBook.Of(player)!.Studies.Count) > 0);
    }

    [Fact]
    public void TravellersPayABonusToDonors()
    {
        Execute("guild");
        Execute("money Copper 5000");
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_DONATE, SCGuildMsg.SC_GUILD_DONATE_RESULT, 1_000));
        Execute("time 00:01");
        // GetValueOrDefault returns 0 if nothing was paid to the player, so 1 shows an actual
        // payment.
        Assert.Equal(1, Read(static player => GuildBook.Of(player)!.Paid.GetValueOrDefault(player.Uid)));
    }

    /// <summary>
    /// Changes one condition at a time, so that each refusal has a different reason. The order of
    /// the steps matters, because later ones build on the state left by earlier ones.
    /// </summary>
    [Fact]
    public void RefusalsNameTheirReason()
    {
        const string guildName = "Nine Lanterns";
        Assert.Equal("guild_gone", Apply("Nobody's"));
        Change(static player => GuildBook.Find(player.World, guildName)!.LeastLevel = 20);
        Assert.Equal("guild_wants_levels", Apply(guildName));
        // Removes the demand for a level and sets one for power that is out of reach.
        Change(static player => (GuildBook.Find(player.World, guildName)!.LeastLevel, GuildBook.Find(player.World, guildName)!.LeastPower) =
            (0, int.MaxValue));
        Assert.Equal("guild_wants_power", Apply(guildName));
        Change(static player => player.Set(ObjPropDefine.PropLevel, GuildBook.MinLevel - 1));
        // The demand for power is still in place, so this also shows that the player's own level
        // is checked before it.
        Assert.Equal("guild_too_young", Apply(guildName));
        Change(static player => player.Set(ObjPropDefine.PropLevel, 10));
        CreateGuild();
        Assert.Equal("guild_leave_first", Apply(guildName));
        Assert.Equal("guild_member_gone", Reason(CSGuildMsg.CS_GUILD_FIRE, SCGuildMsg.SC_GUILD_FIRE_RESULT, "Quill"));
        // The founder is the sole member, so a name that isn't reported as missing means the
        // founder, whose post is no lower than the player's own.
        Assert.Equal("guild_member_higher", Reason(CSGuildMsg.CS_GUILD_FIRE, SCGuildMsg.SC_GUILD_FIRE_RESULT, "Wei"));
        Assert.Equal(1, Result(CSGuildMsg.CS_GUILD_QUIT, SCGuildMsg.SC_GUILD_QUIT_RESULT));
        Assert.Equal("guild_just_left", Apply(guildName));

        string Apply(string guild) => Reason(CSGuildMsg.CS_GUILD_APPLY_JOIN, SCGuildMsg.SC_GUILD_APPLY_RESULT, guild);

        // A refusal has 0 as its first value and the key of its reason as its last. Both are read
        // from the same message, so no other request may come between the two lines.
        string Reason(CSGuildMsg request, SCGuildMsg answer, string name)
        {
            Assert.Equal(0, Result(request, answer, new WideStr(name)));
            return _answers.Last<string[]>(answer)[^1];
        }
    }

    /// <summary>
    /// Needs a player who is in a guild; without one, it throws. It has a name so that it can be
    /// passed to Read directly.
    /// </summary>
    private static int Capital(Player player) => GuildBook.Of(player)!.Of(GuildNumType.GUILD_NUM_CAPITAL);

    /// <summary>
    /// For tests that merely need a guild: it fails at once if founding doesn't work. The overload
    /// below returns the result, so that refusals can be tested.
    /// </summary>
    private void CreateGuild() => Assert.Equal(1, CreateGuild(Name));

    private int CreateGuild(string name, string sign = "龍") =>
        Result(CSGuildMsg.CS_GUILD_CREATE, SCGuildMsg.SC_GUILD_CREATE_RESULT, new WideStr(name), 0, new WideStr(sign));

    /// <summary>
    /// Starting and cancelling are the same request with a different flag. The answer is a
    /// GuildBuildingErr as a number.
    /// </summary>
    private int Upgrade(GuildBuildingType type, bool isCancelled) =>
        Result(CSGuildMsg.CS_GUILD_BUILDING_LEVEL_UP, SCGuildMsg.SS_GUILD_BUILDING_LEVEL_UP, (int)type, isCancelled ? 1 : 0, 0);

    /// <summary>The first value of the answer to a request.</summary>
    private int Result(CSGuildMsg request, SCGuildMsg answer, params object[] values)
    {
        // Without this, an answer to an earlier request of the same kind would end the wait at
        // once and be returned as the new result.
        _answers.Clear();
        // Messages carry numbers, so enum values such as GuildPosition.VICE_MASTER become
        // integers; texts and numbers are passed on unchanged.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD,
            [(int)request, .. values.Select(static value => value is Enum number ? Convert.ToInt32(number, null) : value)]);
        // The name of the awaited answer is passed along to tell which one is missing if it never
        // comes.
        WaitUntil(() => _answers.Has(answer), $"{answer}");
        return _answers.Last<int>(answer);
    }
}
