/*
 * Tests how players choose a nation, run for king, hold offices and receive gifts, and how
 * murderers serve their time in jail. Requests go out as client messages, and the results are read
 * from the world or from the server's messages, which a test must start to collect before it
 * triggers them. JoinNation and AdvanceTo prepare most of this: the first makes the player a
 * citizen of nation 1, the second moves the clock to a phase of the weekly election. Candidates
 * apply on Saturday at 10, votes are cast at 20, and the king is known on Sunday at 10. The long
 * tests depend on their order, as each step goes on with the purse, clock and scene that the last
 * one left.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Nations;
using Orrin.LocalServer.Features.Prison;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Nations: the choice, elections, officials and gifts. Also the jail.</summary>
public sealed class NationTests : ServerFixture
{
    /// <summary>
    /// Sends the player to the place where they already are and enters it, so that each test begins
    /// in a properly entered scene. xUnit creates a new instance per test, so this runs before each
    /// one.
    /// </summary>
    public NationTests()
    {
        Change(static player => player.GoTo(player.Scene!, player.Position));
        EnterScene();
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void TheNationCanBeChosenOnce(int nation)
    {
        // Refused, because the player's level is still too low.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, nation);
        Assert.False(Read(Citizens.HasChosen));
        Change(static player => player.Set(ObjPropDefine.PropLevel, 25));
        // Now the level is high enough, but there is no nation 9.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, 9);
        Assert.False(Read(Citizens.HasChosen));
        Execute("guild");
        // The guild belongs to nation 2 in both runs, so the player has to lose it in the run for
        // nation 1 and keep it in the run for nation 2.
        Change(static player => GuildBook.Of(player)!.Nation = 2);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, nation);
        // 3 - nation is the other nation: 2 for 1, and 1 for 2. This second choice must be
        // ignored.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, 3 - nation);
        Assert.Equal(nation, Read(static player => player.Nation));

        // Only a guild of the chosen nation keeps the player.
        Assert.Equal(nation == 2, Read(static player => player.Guild.Length > 0));

        // Only players who have chosen the nation have its title.
        const int titleOfFirstNation = 9, titleOfSecondNation = 10;
        // The pattern "is var" matches anything and only gives the record a name, so the default
        // is never returned.
        Assert.Equal((nation == 1, nation == 2), Read(static player => player.Record(DataViewRecordNameDefine.TitleRecordName) is var titles
            ? (titles.Find(0, titleOfFirstNation) >= 0, titles.Find(0, titleOfSecondNation) >= 0)
            : default));
    }

    [Fact]
    public void TheChoiceOfTheNationIsOfferedUntilItWasSeen()
    {
        int questions = 0;
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SELECT_CAMP, _ => questions++);
        Change(static player => player.Set(ObjPropDefine.PropLevel, 25));
        // The totals run on. The first question comes with the level, and the second in scene 12,
        // because the first wasn't opened. Scene 13 brings the third, which CAMP_SELECT marks as
        // seen, so the return to scene 11 adds none. The first entry of the list only stands for
        // the scene where the player already is. ToArray runs these steps in order, once each.
        Assert.Equal([1, 2, 3, 3], ((int[])[11, 12, 13, 11]).Select((scene, number) =>
        {
            // The player leaves the first scene at once, and doesn't open the question in the second.
            if (number > 0)
            {
                Change(player => player.GoTo(player.World.Scene(scene)!));
                EnterScene();
                if (number > 1)
                    Send(CustomHeader.CLIENT_CUSTOMSG_NATION, (int)C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_SELECT);
                // Leaves time for a question that comes with a delay. Otherwise, the unchanged
                // total in the last scene would prove little.
                Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(2)));
            }
            // The counter is raised by incoming messages, so they must have arrived before it's
            // read.
            WaitForServer();
            return questions;
        }).ToArray());

        // The nation's page asks again.
        Send(CustomHeader.CLIENT_CUSTOMSG_NATION, (int)C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_VALUE);
        WaitForServer();
        Assert.Equal(4, questions);
    }

    [Fact]
    public void TheElectedKingRulesForAWeek()
    {
        JoinNation();
        AdvanceTo(DayOfWeek.Saturday, 10);
        // Without gold, the player can't pay for the candidacy, so the first application must
        // fail.
        Change(static player => Purse.Change(player, Currency.Gold, -Purse.BalanceOf(player, Currency.Gold)));
        SendOffice(CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_apply);
        Assert.False(IsCandidate());
        Change(static player => Purse.Change(player, Currency.Gold, 1000));
        SendOffice(CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_apply);
        SendOffice(CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_apply);
        Assert.True(IsCandidate());
        // A candidacy costs 200 gold, and applying again costs nothing more: 1000 - 200 = 800.
        Assert.Equal(800, Read(static player => Purse.BalanceOf(player, Currency.Gold)));

        AdvanceTo(DayOfWeek.Saturday, 20);
        // Others have voted by now, but the total stays within the 1000 votes that the player is
        // given below.
        Assert.InRange(Read(static player => Nation.Of(player).Candidates.Sum(static candidate => candidate.Votes)), 1, 1000);
        SendOffice(CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_vote, new WideStr("Nobody"));
        // A vote for an unknown name doesn't use up the player's vote. The fallback of -1 would
        // reveal a missing property.
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.VoteNum, -1)));
        int votes = Votes();
        SendOffice(CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_vote, new WideStr("Wei"));
        SendOffice(CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_vote, new WideStr("Wei"));
        // The player votes for themselves twice, but only the first vote counts.
        Assert.Equal(votes + 1, Votes());

        // So that the player certainly wins.
        Change(static player => Nation.Of(player).Candidates.Find(candidate => candidate.Uid == player.Uid)!.Votes = 1000);
        AdvanceTo(DayOfWeek.Sunday, 10);
        Assert.Equal(Nation.King, Read(Nation.PostOf));

        // Any citizen without a post will do. Only the name is kept, because appointments are made
        // by name.
        string friend = Read(static player => Nation.Of(player).People(player.World).First(static role => Nation.PostOf(role) == 0).Name);
        Appoint(4, friend);
        Appoint(9, friend);
        // Posts 4 and 9 can't be given this way, so the friend still has none.
        Assert.Equal(0, PostOf(friend));
        Appoint(2, friend);
        Assert.Equal(2, PostOf(friend));
        // An empty name dismisses the holder. The attempt to appoint the friend again right after
        // that is refused, which leaves them without a post.
        Appoint(2, "");
        Appoint(2, friend);
        Assert.Equal(0, PostOf(friend));

        // The king's rights can't be changed, and the king can give only one gift per day.
        SendOffice(CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_SET_AUTHORITY, 4, 0L, 5, 0L);
        // The message lists pairs of a post and its rights. The 0 for post 4 is applied, while the
        // king can still give gifts.
        Assert.True(Read(static player => Nation.Of(player).HasRight(player, Right.GiveGifts) && Nation.Of(player).RightsOf(4) == 0));
        Send(CustomHeader.CLIENT_CUSTOMSG_NATION, (int)C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_OPEN, 1);
        Send(CustomHeader.CLIENT_CUSTOMSG_NATION, (int)C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_OPEN, 2);
        Assert.Equal([1], Read(static player => Nation.Of(player).Gifts
            .Where(gift => gift.Giver == player.Uid)
            .Select(static gift => gift.Row).ToArray()));
        SendOffice(CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_OPEN_ACTIVITY, 1);
        // Activity 1 raises only the rate of escorts to 1.5. Spying stays at the normal rate of 1.
        Assert.Equal((1.5f, 1f),
            Read(static player => (Officials.RateOf(player, Right.OpenEscorts), Officials.RateOf(player, Right.OpenSpying))));

        // A new king doesn't keep the notice of the previous one.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, (int)C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_MOTTO_SET, new WideStr("Soup for all!"));
        Assert.Equal("Soup for all!", Read(static player => Nation.Of(player).Notice));
        // It's already Sunday at 10 or later, so this advances a whole week, past the next
        // election.
        AdvanceTo(DayOfWeek.Sunday, 10);
        Assert.Equal((0, ""), Read(static player => (Nation.PostOf(player), Nation.Of(player).Notice)));
    }

    [Fact]
    public void DismissedOfficialsGetALetter()
    {
        JoinNation();
        Assert.Equal(0, Read(Nation.PostOf));
        // Set up after joining, so that letters from before aren't counted.
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Change(static player =>
        {
            Nation nation = Nation.Of(player);
            nation.Appoint(player.World, 2, player);
            // The king sends the dismissal as a request, by naming nobody for post 2. The
            // appointment above is made directly, without a message.
            nation.Holder(player.World, Nation.King)!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR,
                C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_POSITION_APPOINT, 2, new WideStr(""));
        });
        Assert.Equal(0, Read(Nation.PostOf));
        // The appointment and the dismissal both happen after the listener was set up, and two
        // letters arrive.
        Assert.Equal(2, letters.Count(MailMsg.MAIL_SUB_MSG_NEW_MAIL));
    }

    [Fact]
    public void OnlyMembersOfTheNationSeeItsElection()
    {
        ServerMessages offices = Receive(CallbackDefine.SERVER_CUSTOMMSG_NATION_OFFICIAL_MODULE);
        AdvanceTo(DayOfWeek.Saturday, 10);
        Assert.False(Read(Citizens.HasChosen));
        // Applications are already open at this hour, but a player without a nation is told that
        // there is no election.
        Assert.Equal(ENationOfficialState.NATION_OFFICIAL_idl, Period());
        JoinNation();
        Assert.True(Read(Citizens.HasChosen));
        // The clock hasn't moved since the last check, so only joining can have changed the
        // reported state.
        Assert.Equal(ENationOfficialState.NATION_OFFICIAL_apply, Period());

        ENationOfficialState Period() =>
            offices.Last<ENationOfficialState>(SCNationOfficialMsg.SC_NATION_OFFICIAL_MODULE_state_info);
    }

    [Fact]
    public void LateCandidatesAndVotersAreRefusedWithANotice()
    {
        JoinNation();
        List<string> notices = ReceiveNotices();
        // Voting has begun at this hour, and applications are closed.
        AdvanceTo(DayOfWeek.Saturday, 20);
        SendOffice(CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_apply);
        Assert.False(IsCandidate());
        // The election is over, so this vote comes too late.
        AdvanceTo(DayOfWeek.Sunday, 10);
        SendOffice(CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_vote, new WideStr("Rowan Quarry"));
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.VoteNum, -1)));
        // Other notices may arrive, too, so only those of the election are compared, in their
        // order.
        Assert.Equal(["election_stand_late", "election_vote_late"],
            notices.Where(static text => text.StartsWith("election_", StringComparison.Ordinal)));
    }

    [Fact]
    public void TheWeeklyQuestIsRewardedOnce()
    {
        JoinNation();
        int quest = Read(static player =>
            player.World.Tables.Get<TaskData>().GetAll().First(static quest => quest.Type == TaskType.Type.QUEST_TYPE_WEEK_CAMP).ID);
        Change(static player =>
        {
            // The player belongs to nation 1, so this is a member of the rival nation.
            Player other = player.World.Roles.First(static role => role.Nation == 2);
            for (int i = 0; i < 20; i++)
                WeekQuests.Count(player, other);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SUBMIT, quest);
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SUBMIT, quest);
        // Submitted twice, but paid once: 300, not 600.
        Assert.Equal((300L, 300), Read(static player =>
            (Purse.BalanceOf(player, Currency.Camp), player.Get(ObjPropDefine.CurCampValue, 0))));
    }

    [Fact]
    public void AWorldThatStartsDuringAnElectionHasKings()
    {
        // A server of its own, because the one from the fixture has already started at another
        // time. The election is still running at this hour, so the kings can't come from its
        // result.
        using var server = new GameServer(TestServerOptions.MondayMorning with { StartTime = (DayOfWeek.Saturday, new(20, 0)) });
        Assert.True(server.Read(static world => Nation.All(world).All(nation => nation.Holder(world, Nation.King) is not null)));
    }

    [Fact]
    public void TheGiftOfTheDayCanBeClaimedOnce()
    {
        JoinNation();
        ServerMessages nation = Receive(CallbackDefine.SERVER_CUSTOMMSG_NATION);
        Send(CustomHeader.CLIENT_CUSTOMSG_NATION, (int)C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_ACCEPT);
        Send(CustomHeader.CLIENT_CUSTOMSG_NATION, (int)C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_GIFT_ACCEPT);
        // The list of takers must hold the player exactly once, even after two claims.
        Assert.True(Read(static player => Nation.Of(player).Gifts.Exists(gift => gift.Takers.SequenceEqual([player.Uid]))));
        Assert.Equal(1, nation.Count(S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_GIFT_GAVE));
    }

    [Fact]
    public void ChangingTheNationOffersItsGift()
    {
        JoinNation();
        ServerMessages nation = Receive(CallbackDefine.SERVER_CUSTOMMSG_NATION);
        // This changes the world within Read, because the returned success is needed.
        Assert.True(Read(static player => Citizens.Change(player, 2)));
        WaitForServer();
        var gift = nation.Last<(CampGiftCategory Category, CampGiftAcceptStates State, string Giver)>(
            S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_GIFT_DATA);
        // The giver must belong to nation 2, which shows that the gift comes from the new nation.
        // An unknown giver gives null and fails the comparison.
        Assert.Equal((CampGiftCategory.CAMP_GIFT_CATEGORY_ACCEPT, 2),
            (gift.Category, Read(player => player.World.Role(gift.Giver)?.Nation)));
    }

    [Fact]
    public void PrisonersAreShownForHalfAnHourAfterABattle()
    {
        ServerMessages square = Receive(CallbackDefine.SERVER_CUSTOMMSG_PRISONER);
        JoinNation();
        Execute("prisoners");
        // The minutes are steps, not totals, so the list is requested 0, 29 and 31 minutes after
        // the battle. The two prisoners are gone only at the last request.
        Assert.Equal([2, 2, 0], ((int[])[0, 29, 2]).Select(minutes =>
        {
            Change(player => player.World.AdvanceTo(player.World.Now.AddMinutes(minutes)));
            Send(CustomHeader.CLIENT_CUSTOMMSG_PRISONER, (int)PrisonerC2SMsg.PRISONER_ARENA_REQUEST_LIST);
            WaitForServer();
            return square.Last<int>(PrisonerS2CMsg.PRISONER_REV_PRISONER_LIST);
        }).ToArray());
    }

    [Fact]
    public void MurderersReviveInJailAndStayForTheirTime()
    {
        Change(static player =>
        {
            Player victim = player.World.Role("Quill")!;
            // Each murder adds 10 guilt, so three make 30. The victim has to be revived in
            // between, or there would be nobody left to kill.
            for (int i = 0; i < 3; i++)
            {
                victim.TakeDamage(1_000_000, player);
                victim.Revive();
            }
            // The player dies without a killer, because the jail is reached by reviving.
            player.TakeDamage(1_000_000, null);
        });
        Assert.Equal((30, 2), Read(static player => (Crimes.GuiltOf(player), player.Get(ObjPropDefine.CrimeState, 0))));
        Send(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, 0);
        WaitUntil(() => Read(static player => player.Scene!.Number) == 450);
        EnterScene();
        // The time is in milliseconds. A guilt of 30 means three minutes, less up to ten seconds
        // that may have passed since.
        Assert.InRange(Read(static player => player.Get(ObjPropDefine.InJailTime, 0)), 170_000, 180_000);

        // Prisoners can't use the map, pay negative bribes, or leave early.
        Send(CustomHeader.CLIENT_CUSTOMMSG_MAP, 1, 12);
        Send(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, 1, -5);
        Send(CustomHeader.CLIENT_CUSTOMMSG_JAIL, (int)JailC2SMsg.JAIL_C2S_CONFIRM_LEAVE_JAIL);
        Assert.Equal((450, 30), Read(static player => (player.Scene!.Number, Crimes.GuiltOf(player))));

        // They can't follow a friend's call out of jail either.
        Assert.Equal((true, 450), Read(static player =>
        {
            // The friend must be able to enter the guild's station, so this picks a living
            // traveller with a guild who isn't in a run yet.
            Player friend = player.World.Roles
                .First(static role => role is { Traveller: not null, Guild.Length: > 0, Scene.Run: null, IsDead: false });
            friend.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD_STATION, CS_GUILD_STATION.CS_GUILD_STATION_ENTRY);
            Calls.Send(friend, CallTypeDefine.CALL_TYPE_FRIEND, [player]);
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_RESPONSE_CALLHELP, friend.Uid);
            // The first value shows that the friend did enter the station. Otherwise, it would
            // prove nothing that the player stayed in jail.
            return (friend.Scene!.Run is not null, player.Scene!.Number);
        }));

        // Prisoners who get to another scene are transferred back.
        Change(static player => player.GoTo(player.World.Scene(12)!));
        // Entering scene 12 triggers the transfer back. The second EnterScene below then completes
        // the arrival in jail.
        EnterScene();
        Assert.Equal(450, Read(static player => player.Scene!.Number));
        EnterScene();

        // Gambling costs silver, and is only possible near the warden.
        Send(CustomHeader.CLIENT_CUSTOMMSG_JAIL, (int)JailC2SMsg.JAIL_C2S_BEGIN_GAMBLE, 0, 1);
        // Too far from the warden, so the silver is untouched. Next to the warden, the same
        // message costs 100.
        Assert.Equal(1000, Read(static player => Purse.BalanceOf(player, Currency.TradeSilver)));
        Change(static player => player.SetPosition(player.World.PositionOf("jail_warden")));
        Send(CustomHeader.CLIENT_CUSTOMMSG_JAIL, (int)JailC2SMsg.JAIL_C2S_BEGIN_GAMBLE, 0, 1);
        Assert.Equal(900, Read(static player => Purse.BalanceOf(player, Currency.TradeSilver)));

        // A bribe for the guilt of one murder reduces the time by a minute.
        Change(static player => Purse.Change(player, Currency.Gold, 1_000));
        // Read before the bribe, to measure how much time it takes off.
        int jailTime = Read(static player => player.Get(ObjPropDefine.InJailTime, 0));
        Send(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, 1, 10);
        Assert.Equal(20, Read(static player => Crimes.GuiltOf(player)));
        // The bribe takes off 60,000 milliseconds. The rest of the range allows for time that
        // passes between the two readings.
        Assert.InRange(jailTime - Read(static player => player.Get(ObjPropDefine.InJailTime, 0)), 60_000, 70_000);

        // At most two of the three minutes are left after the bribe, so four minutes are enough to
        // be free.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(4)));
        Send(CustomHeader.CLIENT_CUSTOMMSG_JAIL, (int)JailC2SMsg.JAIL_C2S_CONFIRM_LEAVE_JAIL);
        Assert.Equal((11, 0), Read(static player => (player.Scene!.Number, Crimes.GuiltOf(player))));

        // The mark of a prisoner can be removed with soap. Only one piece is used.
        EnterScene();
        // The first use removes the mark. The second finds none and mustn't take a piece, so one
        // of the two remains.
        Assert.Equal((0, 1), Read(static player =>
        {
            Bag.Add(player, "Item8650002", 2);
            string soap = player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX).Items
                .First(static item => Bag.IdOf(item) == "Item8650002").Get("UniqueID", "");
            for (int i = 0; i < 2; i++)
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, soap, 1);
            return (player.Container(DataViewRecordNameDefine.VIEWPORT_BUFFER).Items
                .Count(static buff => Bag.IdOf(buff) == "Buff_Prisoner_01"), Bag.CountOf(player, "Item8650002"));
        }));
    }

    /// <summary>
    /// The level has to be set first, because the choice is refused below the required level. Some
    /// tests rely on this being nation 1, as they use nation 2 as the other one.
    /// </summary>
    private void JoinNation()
    {
        Change(static player => player.Set(ObjPropDefine.PropLevel, 30));
        Send(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, 1);
    }

    /// <summary>Advances the world's time to the next such hour.</summary>
    private void AdvanceTo(DayOfWeek day, int hour) => Change(player =>
    {
        // Starts with today at this hour and adds days until the time lies in the future and the
        // weekday fits. From Monday at 9, Saturday at 10 is five days ahead. An hour that has just
        // been reached counts as past, so asking for it again leads to the next week.
        DateTimeOffset now = player.World.Now, time = now.Date.AddHours(hour);
        while (time <= now || time.DayOfWeek != day)
            time = time.AddDays(1);
        player.World.AdvanceTo(time);
    });

    private void SendOffice(CSNationOfficialModuleMsg message, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, [(int)message, .. values]);

    /// <summary>
    /// An empty name leaves the post without a holder.
    /// </summary>
    private void Appoint(int post, string name) => Send(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR,
        (int)C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_POSITION_APPOINT, post, new WideStr(name));

    private bool IsCandidate() => Read(static player => Nation.Of(player).Candidates.Exists(candidate => candidate.Uid == player.Uid));

    /// <summary>
    /// Only works while the player is a candidate.
    /// </summary>
    private int Votes() => Read(static player => Nation.Of(player).Candidates.Find(candidate => candidate.Uid == player.Uid)!.Votes);

    /// <summary>
    /// Gives 0 for a role without a post. The name must belong to a role in the world.
    /// </summary>
    private int PostOf(string name) => Read(player => Nation.PostOf(player.World.Role(name)!));
}
