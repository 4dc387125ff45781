/*
 * Checks the social features by sending the player's messages and reading the records that the
 * server keeps for both sides. Quill, a traveller, is the usual partner, and a test that needs a
 * friendship calls Befriend first, which puts Quill into the player's list. Travellers answer a
 * request only after a while, so those checks wait, while others read the result straight after
 * sending. States that would take long to reach by messages, such as full lists or used-up limits,
 * are written into the records with Change. Rows and columns are addressed by number, so many
 * checks rely on the friend being in row 0.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Friends, enemies, gifts, blessings, chat and calls for help, between a player and travellers.</summary>
public sealed class FriendTests : ServerFixture
{
    /// <summary>The id of the cooldown of calls for help to friends.</summary>
    private const int FriendCallCooldown = 223;

    /// <summary>In the list of friends.</summary>
    private const int GuildColumn = 7;

    [Fact]
    public void FriendsCanBeAddedRemovedAndBlocked()
    {
        // Travellers accept requests after a while. Their own requests wait for the player's answer.
        SendFriend(FriendMsg.CH_AddFriend, "Quill", 0);
        // A friendship is stored twice, once in each player's list, so both are checked.
        WaitUntil(() => Read(
            static player => ListContains(player, FriendMemRecordId, "Quill")
                && ListContains(player.World.Role("Quill")!, FriendMemRecordId, player.Name)));
        Execute("ask \"Tamsin Vale\" befriend");
        Execute("ask \"Sera Wren\" befriend");
        Assert.Equal(2, Read(static player => player.Record(FriendApplyRecordId).Count));
        // Sera Wren is refused first, so accepting all requests at once takes in only Tamsin Vale.
        // That leaves no requests and two friends, Quill and Tamsin Vale.
        SendFriend(FriendMsg.CH_FriendIgnore, UidOf("Sera Wren"), 0);
        SendFriend(FriendMsg.CH_OneKeyConfirmAddFriend, 1);
        Assert.Equal((0, 2, false), Read(static player => (player.Record(FriendApplyRecordId).Count, player.Record(FriendMemRecordId).Count,
            ListContains(player, FriendMemRecordId, "Sera Wren"))));

        // Removal must clear both lists. It also leaves Tamsin Vale in row 0, where the oath is
        // set below.
        SendFriend(FriendMsg.CH_DelFriend, "Quill");
        Assert.False(Read(
            static player => ListContains(player, FriendMemRecordId, "Quill")
                || ListContains(player.World.Role("Quill")!, FriendMemRecordId, player.Name)));

        // Sworn friends can't be removed or blocked. Requests of blocked players don't arrive.
        Change(static player => player.Record(FriendMemRecordId).Set(0, Friends.OathColumn, 1));
        SendFriend(FriendMsg.CH_DelFriend, "Tamsin Vale");
        SendFriend(FriendMsg.CH_AddBlackList, "Tamsin Vale");
        Assert.True(Read(static player => ListContains(player, FriendMemRecordId, "Tamsin Vale")));
        Change(static player =>
        {
            // The oath is taken back so that only the full list can prevent the block.
            player.Record(FriendMemRecordId).Set(0, Friends.OathColumn, 0);
            // A hundred rows fill the list of blocked players.
            for (int i = 0; i < 100; i++)
                player.Record(BlackList).Add($"{i}", $"Nobody {i}", 0, 1, 1);
        });

        // While the list of blocked players is full, friends stay friends.
        SendFriend(FriendMsg.CH_AddBlackList, "Tamsin Vale");
        Assert.True(Read(static player => ListContains(player, FriendMemRecordId, "Tamsin Vale")));
        Change(static player => player.Record(BlackList).Clear());
        // With room in the list, the block succeeds and ends the friendship. The request that
        // follows must be dropped, which gives no friends, no requests and one blocked player.
        SendFriend(FriendMsg.CH_AddBlackList, "Tamsin Vale");
        Execute("ask \"Tamsin Vale\" befriend");
        Assert.Equal((0, 0, 1), Read(static player =>
            (player.Record(FriendMemRecordId).Count, player.Record(FriendApplyRecordId).Count, player.Record(BlackList).Count)));
        // Quill is neither a friend nor blocked by now and may be recommended, while the blocked
        // Tamsin Vale may not.
        SendFriend(FriendMsg.CH_FriendNearby);
        Assert.Equal((true, false), Read(static player =>
            (ListContains(player, NearbyRecommendRecordId, "Quill"), ListContains(player, NearbyRecommendRecordId, "Tamsin Vale"))));
    }

    [Fact]
    public void ARequestToAPlayerWithTooManyRequestsIsRefused()
    {
        // Collecting starts before the request is sent, so its notice can't be missed.
        List<string> notices = ReceiveNotices();
        Change(static player =>
        {
            // Fifty waiting requests are as many as a player can have.
            for (int i = 0; i < 50; i++)
                player.World.Role("Quill")!.Record(FriendApplyRecordId).Add($"{i}", $"Nobody {i}", 1, 0, 1, 1, 0, "", 0, 0);
        });
        SendFriend(FriendMsg.CH_AddFriend, "Quill", 0);
        // The count stays at 50, and the player gets the notice of refusal without the one for a
        // request that was sent.
        Assert.Equal((50, true, false), (Read(static player => player.World.Role("Quill")!.Record(FriendApplyRecordId).Count),
            notices.Contains("friend_asked_by_many"), notices.Contains("friend_asked")));
    }

    [Fact]
    public void TravellersAnswerARepeatedRequest()
    {
        // As if the server had stopped before the traveller answered.
        Change(static player => player.World.Role("Quill")!.Record(FriendApplyRecordId).Add($"{player.Uid}",
            player.Name, 1, 0, 1, 1, 0, "", 0, 0));
        // The request is already in Quill's list. Sending it again must still lead to an answer,
        // or a request left over from before a restart would stay open forever.
        SendFriend(FriendMsg.CH_AddFriend, "Quill", 0);
        WaitUntil(() => Read(static player => ListContains(player, FriendMemRecordId, "Quill")));
    }

    /// <summary>
    /// Fifty enemies fill the list. Foe 0 has a hatred of 50 and the others have 10 each, so adding
    /// Quill must push out one of the others: the count stays at 50, with both Foe 0 and Quill in
    /// the list.
    /// </summary>
    [Fact]
    public void AFullListOfEnemiesKeepsTheWorstOne()
    {
        const int hatred = 10;
        Change(static player =>
        {
            var enemies = player.Record(EnemyRecordID);
            enemies.Clear();
            for (int i = 0; i < 50; i++)
                enemies.Add($"{900_000 + i}", $"Foe {i}", 1, 2, 1, 1, 0, "", 0, 0, i == 0 ? 5 * hatred : hatred, 0L, 0);
            Foes.AddEnemy(player, player.World.Role("Quill")!);
        });
        Assert.Equal((50, true, true), Read(static player =>
            (player.Record(EnemyRecordID).Count, ListContains(player, EnemyRecordID, "Foe 0"),
                ListContains(player, EnemyRecordID, "Quill"))));
    }

    [Fact]
    public void FriendsListsShowTheFlowersAndTheGuildOfATravellerWhoIsInNoScene()
    {
        Befriend("Quill");
        Change(static player =>
        {
            // Quill leaves the scene before the gift and the departure from the guild, so the
            // player's list has to be brought up to date without Quill being present anywhere.
            Player quill = player.World.Role("Quill")!;
            quill.Scene!.Remove(quill);
            Bag.Give(player, "Item8040001", 1);
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_SendGift, $"{quill.Uid}", 1);
            quill.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, MessageDefine.CSGuildMsg.CS_GUILD_QUIT);
        });
        // One flower was sent, and the name of the guild is empty after Quill has left it.
        Assert.Equal((1, ""), Read(static player => (player.Record(FriendMemRecordId).Get<int>(0, Friends.SumFlowerColumn),
            player.Record(FriendMemRecordId).Get<string>(0, GuildColumn))));
    }

    [Fact]
    public void FriendshipPointsHaveADailyLimitExceptForGifts()
    {
        Befriend("Quill");
        Change(static player =>
        {
            // Thirty rounds go past the daily limit, so the level and points checked next are
            // where the limit stops them.
            for (int i = 0; i < 30; i++)
                Affection.AddSharedPoints([player, player.World.Role("Quill")!], Affection.ZonePoints);
        });
        Assert.Equal((3, 80), Read(Friendship));

        // Only one Item8040002 is given although gift 2 is sent twice below.
        Change(static player => Bag.Give(player, "Item8040002", 1));
        int flutes = Read(static player => Bag.CountOf(player, "Item8040001"));
        SendFriend(FriendMsg.CH_SendGift, UidOf("Quill"), 1);
        SendFriend(FriendMsg.CH_SendGift, UidOf("Quill"), 2);
        SendFriend(FriendMsg.CH_SendGift, UidOf("Quill"), 2);
        SendFriend(FriendMsg.CH_SendGift, UidOf("Quill"), 4);
        // The gifts still count after the limit is reached. Points are kept within a level, so
        // they fall from 80 to 20 as the level rises from 3 to 4.
        Assert.Equal((4, 20), Read(Friendship));
        // Four gifts were sent but only two are recorded. Gift 1 brings one flower, as in the test
        // above, and five more make the total of 6.
        Assert.Equal((flutes - 1, 6, 2), Read(static player => (Bag.CountOf(player, "Item8040001"),
            player.World.Role("Quill")!.Get(ObjPropDefine.PropSumFlower, 0), player.Record(SendGift).Count)));

        // Listening starts before the award is claimed, so that both claims are covered. Of the
        // two, only one may be granted and answered.
        ServerMessages friends = Receive(CallbackDefine.SERVER_CUSTOMMSG_FRIEND);
        Send(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, (int)MessageDefine.CSSwornMsg.CS_FRIEND_INTIMACY_AWARD);
        Send(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, (int)MessageDefine.CSSwornMsg.CS_FRIEND_INTIMACY_AWARD);
        Assert.Equal(1, Read(static player => player.Get(ObjPropDefine.DailyIntimacyAward, 0)));
        Assert.Equal(1, friends.Count(MessageDefine.SCSwornMsg.S2C_FRIEND_INTIMACY_AWARD));

        // The weekly flowers of travellers start again at zero, too.
        Assert.Equal(6, Read(static player => Affection.FlowersOfThisWeek(player.World.Role("Quill")!)));
        // Seven days later is in the next week whatever the weekday, so the 6 flowers no longer
        // count.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(7)));
        Assert.Equal(0, Read(static player => Affection.FlowersOfThisWeek(player.World.Role("Quill")!)));

        // Reads row 0 as level and points, which works because Quill is the player's only friend
        // here.
        static (int, int) Friendship(Player player) => (player.Record(FriendMemRecordId).Get<int>(0, Friends.LevelColumn),
            player.Record(FriendMemRecordId).Get<int>(0, Friends.PointsColumn));
    }

    [Fact]
    public void CongratulationsAreRewardedAFewTimesADay()
    {
        Befriend("Quill");
        // The new level gives Quill a reason to congratulate, and Quill's request is made
        // directly, as a client would send it.
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 12);
            player.World.Role("Quill")!.Request(CustomHeader.CLIENT_CUSTOMMSG_BLESSING,
                MessageDefine.CSBlessSubMsg.C2S_BLESSING_SEND_BLESSING, -1);
        });
        // Column 4 holds 10 although the player's level was set to 12.
        Assert.Equal((1, 10), Read(static player => (player.Record(GetBless).Count, player.Record(GetBless).Get<int>(0, 4))));
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        // The first claim pays 400 copper, raises the day's counter to 1 and removes the blessing.
        // The second finds nothing left, so a payment of 800 would mean that a blessing can be
        // claimed twice.
        ClaimAward();
        ClaimAward();
        Assert.Equal((copper + 400, 1, 0), Read(static player =>
            (Purse.BalanceOf(player, Currency.Copper), player.Get(ObjPropDefine.GetBlessingTimes, 0), player.Record(GetBless).Count)));

        Change(static player =>
        {
            // Ten rewarded blessings use up the day. Another one still arrives, but the claim is
            // refused and the blessing stays in the record.
            player.Set(ObjPropDefine.GetBlessingTimes, 10);
            player.Set(ObjPropDefine.PropLevel, 20);
            player.World.Role("Quill")!.Request(CustomHeader.CLIENT_CUSTOMMSG_BLESSING,
                MessageDefine.CSBlessSubMsg.C2S_BLESSING_SEND_BLESSING, -1);
        });
        ClaimAward();
        Assert.Equal(1, Read(static player => player.Record(GetBless).Count));

        void ClaimAward() => Send(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, (int)MessageDefine.CSBlessSubMsg.C2S_BLESSING_GET_BLESSING, 0);
    }

    [Fact]
    public void TheChatHistoryHasOnlyTheOwnNationsMessages()
    {
        ServerMessages history = Receive(CallbackDefine.SERVER_CUSTOMMSG_HISTORY_SPEECH);
        Change(static player =>
        {
            // One traveller of each nation speaks, so there are messages which the history must
            // leave out. The array keeps the requests from disturbing the list of roles while it
            // is read.
            foreach (Player speaker in player.World.Roles
                .Where(static role => role.Traveller is not null)
                .DistinctBy(static role => role.Nation).ToArray())
                speaker.Request(CustomHeader.CLIENT_CUSTOMMSG_CHAT, ChatType.Country, 0, new WideStr($"nation {speaker.Nation}"));
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CHAT_HISTORY);
        // The whole list is compared, so a message from another nation or a second copy of the own
        // one would fail.
        Assert.Equal([$"nation {Read(static player => player.Nation)}"], history.All<string>(ChatType.Country));
    }

    [Fact]
    public void ACallWithoutReceiversHasNoCooldown()
    {
        List<string> notices = ReceiveNotices();
        // Both calls must be told that nobody can hear them. A cooldown after the first would stop
        // the second from getting that far.
        Call();
        Call();
        WaitUntil(() => notices.Count(static notice => notice == "call_nobody") == 2);

        Befriend("Quill");
        // Quill is brought to the player so that the third call has a receiver.
        Change(static player => player.World.Role("Quill")!.GoToPlayer(player));
        Call();
        // A call that reaches someone starts the cooldown, and the number of notices stays at two.
        Assert.True(Read(static player => Cooldowns.Remaining(player, FriendCallCooldown) > TimeSpan.Zero));
        Assert.Equal(2, notices.Count(static notice => notice == "call_nobody"));

        void Call() => Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, (int)CallTypeDefine.CALL_TYPE_FRIEND);
    }

    /// <summary>There are also bosses of the player's level.</summary>
    [Fact]
    public void TravellersCallForHelpAgainstOrdinaryMonsters()
    {
        Change(static player => player.Set(ObjPropDefine.PropLevel, 30));
        Execute("ask Quill call");
        // The monsters are looked for in Quill's scene, as Quill is the one who calls. Both must
        // be of the ordinary kind night_2; had a boss been chosen, the count would be wrong.
        Assert.Equal(2, Read(static player => player.World.Role("Quill")!.Scene!.Entities
            .Count(static entity => entity.Get(ObjPropDefine.PropConfig, "") == "night_2")));
    }

    /// <summary>
    /// Column 1 holds the name in the lists used here, and Find gives a negative number when no row
    /// matches.
    /// </summary>
    private static bool ListContains(Player player, string list, string name) => player.Record(list).Find(1, name) >= 0;

    /// <summary>
    /// Returns only once the traveller has accepted, so the friend's row exists for the caller. The
    /// traveller must not be blocked or have a full list of requests.
    /// </summary>
    private void Befriend(string name)
    {
        SendFriend(FriendMsg.CH_AddFriend, name, 0);
        WaitUntil(() => Read(player => ListContains(player, FriendMemRecordId, name)));
    }

    /// <summary>
    /// Messages carry the uid as text, so it is formatted here.
    /// </summary>
    private string UidOf(string name) => Read(player => $"{player.World.Role(name)!.Uid}");

    /// <summary>
    /// The number of the message comes first and the values follow in one flat list, in the order
    /// the message expects.
    /// </summary>
    private void SendFriend(FriendMsg message, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, [(int)message, .. values]);
}
