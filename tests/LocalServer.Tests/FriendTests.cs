using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>How people become friends and what grows of it, between players and travellers alike.</summary>
public sealed class FriendTests : ServerFixture
{
    /// <summary>The cool-down of calls to friends.</summary>
    private const int FriendCall = 223;

    [Fact]
    public void FriendsAskAnswerAndPart()
    {
        // Whom the player asks agrees after a while; whoever asks him waits for his answer.
        Ask(FriendMsg.CH_AddFriend, "Quill", 0);
        WaitUntil(() => Read(
            static player => Has(player, FriendMemRecordId, "Quill") && Has(player.World.Role("Quill")!, FriendMemRecordId, player.Name)));
        Execute("ask \"Tamsin Vale\" befriend");
        Execute("ask \"Sera Wren\" befriend");
        Assert.Equal(2, Read(static player => player.Record(FriendApplyRecordId).Count));
        Ask(FriendMsg.CH_FriendIgnore, Id("Sera Wren"), 0);
        Ask(FriendMsg.CH_OneKeyConfirmAddFriend, 1);
        Assert.Equal((0, 2, false), Read(static player => (player.Record(FriendApplyRecordId).Count, player.Record(FriendMemRecordId).Count,
            Has(player, FriendMemRecordId, "Sera Wren"))));

        Ask(FriendMsg.CH_DelFriend, "Quill");
        Assert.False(Read(
            static player => Has(player, FriendMemRecordId, "Quill") || Has(player.World.Role("Quill")!, FriendMemRecordId, player.Name)));

        // An oath holds until it is ended; a block ends everything else, and nobody gets past it.
        Change(static player => player.Record(FriendMemRecordId).Set(0, Friends.OathColumn, 1));
        Ask(FriendMsg.CH_DelFriend, "Tamsin Vale");
        Ask(FriendMsg.CH_AddBlackList, "Tamsin Vale");
        Assert.True(Read(static player => Has(player, FriendMemRecordId, "Tamsin Vale")));
        Change(static player =>
        {
            player.Record(FriendMemRecordId).Set(0, Friends.OathColumn, 0);
            for (int i = 0; i < 100; i++)
                player.Record(BlackList).Add($"{i}", $"Nobody {i}", 0, 1, 1);
        });

        // Who can't be blocked any more stays a friend.
        Ask(FriendMsg.CH_AddBlackList, "Tamsin Vale");
        Assert.True(Read(static player => Has(player, FriendMemRecordId, "Tamsin Vale")));
        Change(static player => player.Record(BlackList).Clear());
        Ask(FriendMsg.CH_AddBlackList, "Tamsin Vale");
        Execute("ask \"Tamsin Vale\" befriend");
        Assert.Equal((0, 0, 1), Read(static player =>
            (player.Record(FriendMemRecordId).Count, player.Record(FriendApplyRecordId).Count, player.Record(BlackList).Count)));
        Ask(FriendMsg.CH_FriendNearby);
        Assert.Equal((true, false), Read(static player =>
            (Has(player, NearbyRecommendRecordId, "Quill"), Has(player, NearbyRecommendRecordId, "Tamsin Vale"))));
    }

    [Fact]
    public void NobodyBelievesThatHeHasAskedWhereNoRequestFindsRoom()
    {
        List<string> told = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, told.AddRange);
        Change(static player =>
        {
            for (int i = 0; i < 50; i++)
                player.World.Role("Quill")!.Record(FriendApplyRecordId).Add($"{i}", $"Nobody {i}", 1, 0, 1, 1, 0, "", 0, 0);
        });
        Ask(FriendMsg.CH_AddFriend, "Quill", 0);
        Assert.Equal((50, true, false), (Read(static player => player.World.Role("Quill")!.Record(FriendApplyRecordId).Count),
            told.Contains("friend_asked_by_many"), told.Contains("friend_asked")));
    }

    [Fact]
    public void ATravellerWhoHasNotAnsweredIsAskedAgain()
    {
        // So his request is left when the server stops before the answer.
        Change(static player => player.World.Role("Quill")!.Record(FriendApplyRecordId).Add($"{player.Uid}",
            player.Name, 1, 0, 1, 1, 0, "", 0, 0));
        Ask(FriendMsg.CH_AddFriend, "Quill", 0);
        WaitUntil(() => Read(static player => Has(player, FriendMemRecordId, "Quill")));
    }

    [Fact]
    public void TheWorstFoeStaysWhenAnotherFindsNoRoom()
    {
        const int hatred = 10;
        Change(static player =>
        {
            var foes = player.Record(EnemyRecordID);
            foes.Clear();
            for (int i = 0; i < 50; i++)
                foes.Add($"{900_000 + i}", $"Foe {i}", 1, 2, 1, 1, 0, "", 0, 0, i == 0 ? 5 * hatred : hatred, 0L, 0);
            Foes.AddCulprit(player, player.World.Role("Quill")!);
        });
        Assert.Equal((50, true, true), Read(static player =>
            (player.Record(EnemyRecordID).Count, Has(player, EnemyRecordID, "Foe 0"), Has(player, EnemyRecordID, "Quill"))));
    }

    [Fact]
    public void FriendshipGrowsByDeedsUpToADaysMeasureAndByGiftsWithout()
    {
        Befriend("Quill");
        Change(static player =>
        {
            for (int i = 0; i < 30; i++)
                Affection.AddSharedPoints([player, player.World.Role("Quill")!], Affection.ZonePoints);
        });
        Assert.Equal((3, 80), Read(Friendship));

        Change(static player => Bag.Give(player, "Item8040002", 1));
        int flutes = Read(static player => Bag.CountOf(player, "Item8040001"));
        Ask(FriendMsg.CH_SendGift, Id("Quill"), 1);
        Ask(FriendMsg.CH_SendGift, Id("Quill"), 2);
        Ask(FriendMsg.CH_SendGift, Id("Quill"), 2);
        Ask(FriendMsg.CH_SendGift, Id("Quill"), 4);
        Assert.Equal((4, 20), Read(Friendship));
        Assert.Equal((flutes - 1, 6, 2), Read(static player => (Bag.CountOf(player, "Item8040001"),
            player.World.Role("Quill")!.Get(ObjPropDefine.PropSumFlower, 0), player.Record(SendGift).Count)));

        List<string> awards = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_FRIEND);
        Send(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, (int)MessageDefine.CSSwornMsg.CS_FRIEND_INTIMACY_AWARD);
        Send(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, (int)MessageDefine.CSSwornMsg.CS_FRIEND_INTIMACY_AWARD);
        Assert.Equal(1, Read(static player => player.Get(ObjPropDefine.DailyIntimacyAward, 0)));
        Assert.Single(awards);

        // Nobody plays him, and yet his week ends.
        Assert.Equal(6, Read(static player => Affection.FlowersOfThisWeek(player.World.Role("Quill")!)));
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(7)));
        Assert.Equal(0, Read(static player => Affection.FlowersOfThisWeek(player.World.Role("Quill")!)));

        static (int, int) Friendship(Player player) => (player.Record(FriendMemRecordId).Get<int>(0, Friends.LevelColumn),
            player.Record(FriendMemRecordId).Get<int>(0, Friends.PointsColumn));
    }

    [Fact]
    public void RoundLevelsAreCelebratedAFewTimesADay()
    {
        Befriend("Quill");
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 12);
            player.World.Role("Quill")!.Request(CustomHeader.CLIENT_CUSTOMMSG_BLESSING,
                MessageDefine.CSBlessSubMsg.C2S_BLESSING_SEND_BLESSING, -1);
        });
        Assert.Equal((1, 10), Read(static player => (player.Record(GetBless).Count, player.Record(GetBless).Get<int>(0, 4))));
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        Take();
        Take();
        Assert.Equal((copper + 400, 1, 0), Read(static player =>
            (Purse.BalanceOf(player, Currency.Copper), player.Get(ObjPropDefine.GetBlessingTimes, 0), player.Record(GetBless).Count)));

        Change(static player =>
        {
            player.Set(ObjPropDefine.GetBlessingTimes, 10);
            player.Set(ObjPropDefine.PropLevel, 20);
            player.World.Role("Quill")!.Request(CustomHeader.CLIENT_CUSTOMMSG_BLESSING,
                MessageDefine.CSBlessSubMsg.C2S_BLESSING_SEND_BLESSING, -1);
        });
        Take();
        Assert.Equal(1, Read(static player => player.Record(GetBless).Count));

        void Take() => Send(CustomHeader.CLIENT_CUSTOMMSG_BLESSING, (int)MessageDefine.CSBlessSubMsg.C2S_BLESSING_GET_BLESSING, 0);
    }

    [Fact]
    public void WhatANationSaysIsRepeatedToItsOwnPeople()
    {
        const int country = 1;
        var heard = new List<string>();
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_HISTORY_SPEECH, values => heard.Add(values[1]));
        Change(static player =>
        {
            foreach (Player one in player.World.Roles
                .Where(static role => role.Traveller is not null)
                .DistinctBy(static role => role.Nation).ToArray())
                one.Request(CustomHeader.CLIENT_CUSTOMMSG_CHAT, country, 0, new WideStr($"nation {one.Nation}"));
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CHAT_HISTORY);
        Assert.Equal([$"nation {Read(static player => player.Nation)}"], heard);
    }

    [Fact]
    public void ACallThatNobodyHearsCostsNothing()
    {
        var remarks = new List<string>();
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, values => remarks.Add(values[1]));
        Call();
        Call();
        WaitUntil(() => remarks.Count(static one => one == "call_nobody") == 2);

        Befriend("Quill");
        Change(static player => player.World.Role("Quill")!.GoToPlayer(player));
        Call();
        Assert.True(Read(static player => CoolDowns.Remaining(player, FriendCall) > TimeSpan.Zero));
        Assert.Equal(2, remarks.Count(static one => one == "call_nobody"));

        void Call() => Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, (int)CallTypeDefine.CALL_TYPE_FRIEND);
    }

    private static bool Has(Player player, string list, string name) => player.Record(list).Find(1, name) >= 0;

    private void Befriend(string name)
    {
        Ask(FriendMsg.CH_AddFriend, name, 0);
        WaitUntil(() => Read(player => Has(player, FriendMemRecordId, name)));
    }

    private string Id(string name) => Read(player => $"{player.World.Role(name)!.Uid}");

    private void Ask(FriendMsg about, params object[] values) => Send(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, [(int)about, .. values]);
}
