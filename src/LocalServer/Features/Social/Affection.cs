/*
 * Keeps the closeness of two friends as a level and points in both players' friend records, and
 * counts the flowers that come with gifts. GiveGift and AddSharedPoints both end in AddPoints,
 * which updates the two sides and lets LevelUp turn points into levels. AddPoints and AddFlowers
 * look up the friend's row without a check of their own, so callers must test the friendship
 * first. The daily totals per pair lie in the world's notes and the flower week in the player's
 * notes; both are reset on first use in a new period. ClaimAward reads the resulting level once a
 * day.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Friendships gain points from gifts and from what friends do together. The latter is limited per day.</summary>
public sealed class Affection : IFeature
{
    public const int ZonePoints = 20;
    public const int ErrandPoints = 10;
    public const int HelpPoints = 15;

    /// <summary>
    /// Holds for a pair of friends, not for a player: someone with three friends can gain this much
    /// with each of them. Gifts bypass it.
    /// </summary>
    private const int MaxSharedPointsPerDay = 200;
    private const int MaxGiftsLogged = 50;
    private const int FriendshipAwardType = 1;
    private const int PointsPerFlower = 10;

    // Ids of the smallest gifts.
    private const int GiftForMen = 1;
    private const int GiftForWomen = 4;

    private static readonly TimeSpan s_thanksDelay = TimeSpan.FromSeconds(3);

    /// <summary>Points that pairs of friends have gained together today, by their ids.</summary>
    private sealed class Today
    {
        /// <summary>
        /// The day to which the points belong. AddSharedPoints clears them when the world's day
        /// differs.
        /// </summary>
        public int Day { get; set; }

        public Dictionary<string, int> Points { get; } = [];
    }

    /// <summary>The week for which the player's received flowers are counted.</summary>
    private sealed class Flowers
    {
        public int Week { get; set; }
    }

    public void Register(FeatureTable features)
    {
        // Reopens the daily award, which ClaimAward marks as taken with 1.
        features.OnNewDay(static player => player.Set(ObjPropDefine.DailyIntimacyAward, 0));
        features.OnNewWeek(static player => FlowersOfThisWeek(player));
        features.Rankings.Add("player_charm_rank", static role => role.Get(ObjPropDefine.PropSumFlower, 0));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_SendGift, GiveGift);
        features.Travellers.Add("give", static (traveller, player) =>
        {
            // The gift must suit the receiver's sex, as GiveGift refuses items that aren't listed
            // for it. The traveller first gets the item in the bag, because GiveGift takes the
            // cost from there as for any giver.
            int gift = player.Sex == 1 ? GiftForMen : GiftForWomen;
            if (Friends.AreFriends(player, traveller) && player.World.Tables.Get<FriendGiftData>().Find(gift) is { } row
                && Bag.Add(traveller, row.Cost.Split(':')[0], 1))
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_SendGift, $"{player.Uid}", gift);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, MessageDefine.CSSwornMsg.CS_FRIEND_INTIMACY_AWARD,
            static (player, _) => ClaimAward(player));
    }

    /// <summary>Starts a new week itself if necessary, since offline players miss the weekly reset.</summary>
    public static int FlowersOfThisWeek(Player player)
    {
        Flowers flowers = player.Notes<Flowers>();
        if (flowers.Week != player.World.Week)
        {
            flowers.Week = player.World.Week;
            player.Set(ObjPropDefine.PropWeekFlower, 0);
        }
        return player.Get(ObjPropDefine.PropWeekFlower, 0);
    }

    /// <summary>Adds points to each pair of friends among players who have done something together.</summary>
    public static void AddSharedPoints(IEnumerable<Player> players, int points)
    {
        // Without Distinct, a player listed twice would be paired with himself. The loops visit
        // each pair once: players A, B and C give AB, AC and BC.
        Player[] all = [.. players.Distinct()];
        for (int i = 0; i < all.Length; i++)
            for (int k = i + 1; k < all.Length; k++)
                AddSharedPoints(all[i], all[k], points);
    }

    private static void AddSharedPoints(Player player, Player friend, int points)
    {
        if (!Friends.AreFriends(player, friend))
            return;
        Today today = player.World.Notes<Today>();
        if (today.Day != player.World.Today)
        {
            today.Day = player.World.Today;
            today.Points.Clear();
        }
        // The smaller id comes first, so that both orders of the two players lead to the same
        // total: 7 with 3 and 3 with 7 both give "3 7".
        string pair = $"{Math.Min(player.Uid, friend.Uid)} {Math.Max(player.Uid, friend.Uid)}";
        // Only the rest of the daily limit is added. A pair with 190 points that earns 20 gets 10,
        // and nothing more that day.
        int gained = today.Points.GetValueOrDefault(pair), added = Math.Min(points, MaxSharedPointsPerDay - gained);
        if (added <= 0)
            return;
        today.Points[pair] = gained + added;
        AddPoints(player, friend, added);
    }

    private static void AddPoints(Player first, Player second, int points)
    {
        // Each friend has an own row about the other, so the same points are added in both
        // directions. The levels are computed separately, and each player is told only of a rise
        // in the own record.
        foreach ((Player player, Player friend) in ((Player, Player)[])[(first, second), (second, first)])
        {
            Record friends = player.Record(FriendMemRecordId);
            int row = Friends.RowOf(friends, friend);
            int oldLevel = friends.Get<int>(row, Friends.LevelColumn);
            (int level, int levelPoints) = LevelUp(player.World.Tables.Get<IntimacyLevelUpData>(), oldLevel,
                friends.Get<int>(row, Friends.PointsColumn) + points);
            Friends.SetIfChanged(friends, row, Friends.PointsColumn, levelPoints);
            Friends.SetIfChanged(friends, row, Friends.LevelColumn, level);
            if (level > oldLevel)
                Notices.Show(player, "friend_dearer", new WideStr(friend.Name), level);
        }
    }

    /// <summary>Points are capped at the last level.</summary>
    private static (int Level, int Points) LevelUp(IntimacyLevelUpData levels, int level, int points)
    {
        // The Exp of a row is the price of leaving that level, and is deducted on the way up. If
        // levels 1 and 2 cost 100 and 200, a friendship at level 1 with 350 points reaches level 3
        // with 50 left, provided that a row for level 3 exists.
        while (levels.Find(level) is { } row && points >= row.Exp)
        {
            if (levels.Find(level + 1) is null)
                return (level, row.Exp);
            points -= row.Exp;
            level++;
        }
        return (level, points);
    }

    /// <summary>The request holds the receiver's id and that of the gift.</summary>
    private static void GiveGift(Player player, Request request)
    {
        // The receiver's id is read before the gift's id, in the order in which the traveller's
        // request above passes them.
        if (!long.TryParse(request.Text(), out long uid) || player.World.Role(uid) is not { } receiver
            || !Friends.AreFriends(player, receiver)
            || player.IsDead
            || player.World.Tables.Get<FriendGiftData>().Find(request.Int()) is not { } gift)
            return;
        (string item, int count) = TemplateUtilTools.ParseKeyNumber(gift.Cost);
        // The gift must be in the comma-separated list for the receiver's sex. TakeItems comes
        // last, after the other conditions, so that a refused gift costs nothing.
        if (!player.World.Tables.Get<GameConfigData>().GetTemplate(receiver.Sex == 1 ? "Gift_Man" : "Gift_Woman")!.Value.Split(',')
            .Contains(item) || !Bag.TakeItems(player, item, count))
            return;
        // Integer division rounds down, but a gift counts for at least one flower: 25 points give
        // 2 flowers, 5 points give 1.
        int points = int.Parse(gift.Value, null), flowers = Math.Max(1, points / PointsPerFlower);
        AddPoints(player, receiver, points);
        AddFlowers(player, receiver, Friends.SentColumn, flowers);
        AddFlowers(receiver, player, Friends.ReceivedColumn, flowers);
        LogGift(player.Record(SendGift), receiver, flowers);
        LogGift(receiver.Record(ReceiveGift), player, flowers);
        receiver.Set(ObjPropDefine.PropSumFlower, receiver.Get(ObjPropDefine.PropSumFlower, 0) + flowers);
        // FlowersOfThisWeek runs before the new value is set, so a count left from an earlier week
        // is zeroed first and doesn't enter the sum.
        receiver.Set(ObjPropDefine.PropWeekFlower, FlowersOfThisWeek(receiver) + flowers);
        if (receiver.Scene is null)
            Friends.UpdateFriends(receiver);
        Notices.Show(player, "friend_gave", new WideStr(receiver.Name));
        // A traveller thanks with one of three letters; the upper bound of Next is exclusive, so
        // the number is 1, 2 or 3.
        if (receiver.Traveller is not null)
            player.World.After(s_thanksDelay,
                () => Letters.Send(player, "letter_thanks", $"letter_thanks_{Random.Shared.Next(1, 4)},{player.Name}",
                    sender: receiver.Name));
    }

    private static void AddFlowers(Player player, Player friend, int column, int flowers)
    {
        Record friends = player.Record(FriendMemRecordId);
        int row = Friends.RowOf(friends, friend);
        friends.Set(row, column, friends.Get<int>(row, column) + flowers);
    }

    private static void LogGift(Record gifts, Player other, int flowers)
    {
        // New gifts go to the end, so row 0 is the oldest and makes room once 50 are logged.
        if (gifts.Count >= MaxGiftsLogged)
            gifts.RemoveAt(0);
        gifts.Add($"{other.Uid}", other.Name, flowers, other.Career, other.Sex);
    }

    /// <summary>The award depends on the closest friendship.</summary>
    private static void ClaimAward(Player player)
    {
        int level = Friends.ClosestLevel(player);
        // Both ends of a row's range belong to it. A level outside the ranges gets no award, and
        // the day's claim stays open.
        if (player.IsDead || player.Get(ObjPropDefine.DailyIntimacyAward, 0) == 1
            || player.World.Tables.Get<RankRewardData>().GetRankArrayByType(FriendshipAwardType)
                .Find(row => row.LowerRank <= level && level <= row.UpperRank) is not { } reward)
            return;
        // Builds the text form that Awards takes: ids 7 and 9 with counts 1 and 2 become
        // "7:1,9:2".
        string award = string.Join(',', reward.itemIDs.Zip(reward.itemCnt, static (id, count) => $"{id}:{count}"));
        if (!Awards.TryGive(player, award))
            return;
        // Marked only after the award was given, so a player whose award failed can claim again
        // the same day.
        player.Set(ObjPropDefine.DailyIntimacyAward, 1);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, MessageDefine.SCSwornMsg.S2C_FRIEND_INTIMACY_AWARD, award);
    }
}
