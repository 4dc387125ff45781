/*
 * Checks how computer-controlled roles deal with the player: teams, friends, calls for help and
 * bounties. Text commands run with Execute make a traveller invite or call, and the player answers
 * with the same client requests that a game client sends. The outcome is read from the player's
 * team and friend records and from scenes and positions. Travellers act in their own time, so most
 * steps wait for one result before the next begins.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Travellers use the same requests as players.</summary>
public sealed class TravellerTests : ServerFixture
{
    [Fact]
    public void TravellersInviteFollowAndLeavePlayers()
    {
        ServerMessages team = Receive(CallbackDefine.SERVER_CUSTOMMSG_TEAM);
        // An order that Quill doesn't know is answered with a text that mentions the invitation.
        Assert.Contains("invite", Execute("ask Quill what"), StringComparison.Ordinal);
        Execute("ask Quill invite");
        // The answer below refers to this invitation, so it has to arrive first.
        WaitUntil(() => team.All<(TeamRequest Kind, string Sender)>(TeamMessage.Requested).Contains((TeamRequest.Invite, "Quill")));
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Invite, "Quill", 1);
        // The record has a row for the player as well, so a team of two has two rows.
        Assert.Equal(2, Read(player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count));

        // The jump of 100 is far beyond the limit of 8, so Quill only gets that close by
        // following. After the team is left, a distance above 20 shows that the following has
        // ended.
        Change(player => player.SetPosition(player.Position with { X = player.Position.X - 100 }));
        WaitUntil(() => Read(player => Quill(player).Position.DistanceTo(player.Position) < 8));
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Leave);
        WaitUntil(() => Read(player => Quill(player).Position.DistanceTo(player.Position) > 20));

        // A copy of the player, as for fights against offline players, has the same stats, but isn't found by the name.
        Assert.Equal(Read(player => (player.Stats.MaxAttack, player)),
            Read(player => (player.CreateCopy().Stats.MaxAttack, player.World.Role(player.Name)!)));

        static Player Quill(Player player) => player.World.Role("Quill")!;
    }

    [Fact]
    public void ARiderMountsAgainAfterTheTimeInATeam()
    {
        Execute("go 13");
        // The rider must be mounted at the start, or the wait for an empty mount would prove
        // nothing.
        Assert.NotEmpty(Mount());
        Execute("ask \"Dunstan Pike\" invite");
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, TeamRequest.Invite, "Dunstan Pike", 1);
        // Waits for the dismount before leaving the team. Otherwise the last wait could be met by
        // the mount from before.
        WaitUntil(() => Mount().Length == 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Leave);
        WaitUntil(() => Mount().Length > 0);

        string Mount() => Read(static player => player.World.Role("Dunstan Pike")!.Get(ObjPropDefine.PropActivatedRide, ""));
    }

    [Fact]
    public void PlayersAndTravellersAnswerCallsForHelp()
    {
        const int friends = (int)CallTypeDefine.CALL_TYPE_FRIEND;
        Change(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 40);
            player.SetPosition(player.Position with { X = player.Position.X - 100 });
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddFriend, "Quill");
        });
        // The call goes to friends, so the friendship has to be recorded before it is sent.
        WaitUntil(() => Read(static player => player.Record(DataViewRecordNameDefine.FriendMemRecordId).Count == 1));
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, friends);
        WaitUntil(() => Read(
            player => player.World.Role("Quill") is var quill && quill!.Scene == player.Scene
                && quill.Position.DistanceTo(player.Position) < 8));

        // Quill keeps following.
        Change(static player => player.SetPosition(player.Position with { X = player.Position.X + 60 }));
        WaitUntil(() => Read(static player => player.World.Role("Quill")!.Position.DistanceTo(player.Position) < 8));

        // Calls have a cooldown, which can be ended for gold.
        long gold = Read(Gold);
        // More than four minutes must be left, so the cooldown can't have run out by itself before
        // the next check.
        Assert.True(Read(player => Cooldowns.Remaining(player, 223) > TimeSpan.FromMinutes(4)));
        Send(CustomHeader.CLIENT_CUSTOMMSG_CLEAR_CALL_HELP_CD, friends);
        Send(CustomHeader.CLIENT_CUSTOMMSG_CLEAR_CALL_HELP_CD, friends);
        // The cooldown is ended twice but paid once: the second request finds none left and costs
        // nothing, so 10 gold are gone and not 20.
        Assert.Equal((gold - 10, true), Read(player => (Gold(player), Cooldowns.Remaining(player, 223) <= TimeSpan.Zero)));

        List<string> callers = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP);
        // Picks a traveller in another scene, so that answering the call has to move the player
        // there.
        string other = Read(player =>
            player.World.Roles.First(role => role.Traveller is not null && role.Name != "Quill" && role.Scene != player.Scene).Name);
        Execute($"ask \"{other}\" call");
        WaitUntil(() => callers.Count == 1);
        // The caller has to be in a fight before the player arrives, as the monsters around it are
        // counted below.
        WaitUntil(() => Read(player => player.World.Role(other)!.Get(ObjPropDefine.PropFightState, 0) == 1));
        // Answers the same call twice. The player must still be in the caller's scene, with at
        // least two monsters near, after the second answer.
        foreach (int _ in (int[])[1, 2])
            Send(CustomHeader.CLIENT_CUSTOMMSG_RESPONSE_CALLHELP, long.Parse(callers[0]));
        Assert.True(Read(player => player.Scene == player.World.Role(other)!.Scene
            && player.Scene!.Entities.OfType<Monster>().Count(beast => beast.Position.DistanceTo(player.Position) < 12) >= 2));

        // Adds both kinds of gold, so it doesn't matter which of them pays the price.
        static long Gold(Player player) => Purse.BalanceOf(player, Currency.Gold) + Purse.BalanceOf(player, Currency.BindGold);
    }

    /// <summary>Travellers of the arena have no route. Each stands at one place.</summary>
    [Fact]
    public void HelpersWithoutARouteGoHome()
    {
        Send(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, (int)FriendMsg.CH_AddFriend, "Alder Ashby");
        WaitUntil(() => Read(static player => player.Record(DataViewRecordNameDefine.FriendMemRecordId).Count == 1));
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, (int)CallTypeDefine.CALL_TYPE_FRIEND);
        // The helper must have arrived first, or its absence at the end would say nothing about
        // going home.
        WaitUntil(() => Read(static player => Alder(player).Scene == player.Scene));
        Change(static player => Alder(player).ReturnToRoute());
        Wait(1);
        Assert.False(Read(static player => Alder(player).Scene == player.Scene));

        static Player Alder(Player player) => player.World.Role("Alder Ashby")!;
    }

    [Fact]
    public void TargetsOfABountyDoNotJoinTheirHunter()
    {
        const int begin = 1, tigerHunt = 12;
        Change(static player => player.Set(ObjPropDefine.PropLevel, 30));
        Send(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, (int)MessageDefine.WantedC2SMsg.OFFER_REWARD_CS_ACCEPT_TASK, "1");
        string target = Read(static player => player.Get(ObjPropDefine.PropChaseName, ""));
        // Without a name, the search at the end would find nothing and the test would pass for no
        // reason.
        Assert.NotEqual("", target);

        // The target would match best: it is in the world and has the same level.
        Change(player =>
        {
            Player other = player.World.Role(target)!;
            player.World.Scene(other.Traveller!.Scene);
            player.Set(ObjPropDefine.PropLevel, other.Level);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, begin, tigerHunt);
        // Waits for another member to join. While the player is alone in the team, the target
        // would be missing anyway.
        WaitUntil(() => Read(static player => player.Record(DataViewRecordNameDefine.TeamRecordName).Count > 1));
        // Searches the column of names, where -1 means that no row has the target's.
        Assert.Equal(-1, Read(player => player.Record(DataViewRecordNameDefine.TeamRecordName).Find(1, target)));
    }
}
