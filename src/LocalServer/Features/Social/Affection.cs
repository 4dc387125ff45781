using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Friends grow dear to each other by what they do together, up to a measure a day, and by gifts.</summary>
public sealed class Affection : IFeature
{
    public const int OfZone = 20;
    public const int OfErrand = 10;
    public const int OfHelp = 15;

    private const int MostADay = 200;
    private const int MostRemembered = 50;
    private const int FriendshipAward = 1;
    private const int PointsAFlower = 10;

    // The smallest gifts.
    private const int ForMen = 1;
    private const int ForWomen = 4;

    private static readonly TimeSpan s_thanks = TimeSpan.FromSeconds(3);

    /// <summary>What pairs of friends have done together today, by their numbers.</summary>
    private sealed class Today
    {
        public int Day { get; set; }

        public Dictionary<string, int> Points { get; } = [];
    }

    /// <summary>In which week somebody's flowers are counted.</summary>
    private sealed class Flowers
    {
        public int Week { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player => player.Set(ObjPropDefine.DailyIntimacyAward, 0));
        features.OnNewWeek(static player => FlowersOfThisWeek(player));
        features.Ranks.Declare("player_charm_rank", static role => role.Get(ObjPropDefine.PropSumFlower, 0));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_SendGift, Give);
        features.Habits.Add("give", static (traveller, player) =>
        {
            int gift = player.Sex == 1 ? ForMen : ForWomen;
            if (Friends.AreFriends(player, traveller) && player.World.Tables.Get<FriendGiftData>().Find(gift) is { } row
                && Bag.Add(traveller, row.Cost.Split(':')[0], 1))
                traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_SendGift, $"{player.Uid}", gift);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, MessageDefine.CSSwornMsg.CS_FRIEND_INTIMACY_AWARD,
            static (player, _) => TakeAward(player));
    }

    /// <summary>Nobody tells those who are away that a week is over, so it is seen to here.</summary>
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

    /// <summary>People have done something together: those of them who are friends like each other better.</summary>
    public static void Share(IEnumerable<Player> people, int points)
    {
        Player[] all = [.. people.Distinct()];
        for (int i = 0; i < all.Length; i++)
            for (int k = i + 1; k < all.Length; k++)
                Share(all[i], all[k], points);
    }

    private static void Share(Player one, Player other, int points)
    {
        if (!Friends.AreFriends(one, other))
            return;
        Today today = one.World.Notes<Today>();
        if (today.Day != one.World.Today)
        {
            today.Day = one.World.Today;
            today.Points.Clear();
        }
        string pair = $"{Math.Min(one.Uid, other.Uid)} {Math.Max(one.Uid, other.Uid)}";
        int before = today.Points.GetValueOrDefault(pair), left = Math.Min(points, MostADay - before);
        if (left <= 0)
            return;
        today.Points[pair] = before + left;
        Grow(one, other, left);
    }

    private static void Grow(Player one, Player other, int points)
    {
        foreach ((Player player, Player friend) in ((Player, Player)[])[(one, other), (other, one)])
        {
            Record friends = player.Record(FriendMemRecordId);
            int row = Friends.RowOf(friends, friend);
            int before = friends.Get<int>(row, Friends.LevelColumn);
            (int level, int rest) = Rise(player.World.Tables.Get<IntimacyLevelUpData>(), before,
                friends.Get<int>(row, Friends.PointsColumn) + points);
            Friends.Write(friends, row, Friends.PointsColumn, rest);
            Friends.Write(friends, row, Friends.LevelColumn, level);
            if (level > before)
                Notices.Tell(player, "friend_dearer", new WideStr(friend.Name), level);
        }
    }

    /// <summary>The last level keeps its points, up to a full measure.</summary>
    private static (int Level, int Points) Rise(IntimacyLevelUpData levels, int level, int points)
    {
        while (levels.Find(level) is { } row && points >= row.Exp)
        {
            if (levels.Find(level + 1) is null)
                return (level, row.Exp);
            points -= row.Exp;
            level++;
        }
        return (level, points);
    }

    /// <summary>The giver names who gets it, and which gift: those for men come first.</summary>
    private static void Give(Player player, Request request)
    {
        if (!long.TryParse(request.Text(), out long uid) || player.World.Role(uid) is not { } other || !Friends.AreFriends(player, other)
            || player.IsDead
            || player.World.Tables.Get<FriendGiftData>().Find(request.Int()) is not { } gift)
            return;
        (string thing, int count) = TemplateUtilTools.ParseKeyNumber(gift.Cost);
        if (!player.World.Tables.Get<GameConfigData>().GetTemplate(other.Sex == 1 ? "Gift_Man" : "Gift_Woman")!.Value.Split(',')
            .Contains(thing) || !Bag.TakeKind(player, thing, count))
            return;
        int points = int.Parse(gift.Value, null), flowers = Math.Max(1, points / PointsAFlower);
        Grow(player, other, points);
        Count(player, other, Friends.SentColumn, flowers);
        Count(other, player, Friends.ReceivedColumn, flowers);
        Remember(player.Record(SendGift), other, flowers);
        Remember(other.Record(ReceiveGift), player, flowers);
        other.Set(ObjPropDefine.PropSumFlower, other.Get(ObjPropDefine.PropSumFlower, 0) + flowers);
        other.Set(ObjPropDefine.PropWeekFlower, FlowersOfThisWeek(other) + flowers);
        if (!other.IsHere)
            Friends.TellFriends(other);
        Notices.Tell(player, "friend_gave", new WideStr(other.Name));
        if (other.Traveller is not null)
            player.World.After(s_thanks,
                () => Letters.Send(player, "letter_thanks", $"letter_thanks_{Random.Shared.Next(1, 4)},{player.Name}", sender: other.Name));
    }

    private static void Count(Player player, Player friend, int column, int flowers)
    {
        Record friends = player.Record(FriendMemRecordId);
        int row = Friends.RowOf(friends, friend);
        friends.Set(row, column, friends.Get<int>(row, column) + flowers);
    }

    private static void Remember(Record gifts, Player other, int flowers)
    {
        if (gifts.Count >= MostRemembered)
            gifts.RemoveAt(0);
        gifts.Add($"{other.Uid}", other.Name, flowers, other.Job, other.Sex);
    }

    /// <summary>The dearest friend decides how good it is.</summary>
    private static void TakeAward(Player player)
    {
        int level = Friends.Closest(player);
        if (player.IsDead || player.Get(ObjPropDefine.DailyIntimacyAward, 0) == 1
            || player.World.Tables.Get<RankRewardData>().GetRankArrayByType(FriendshipAward)
                .Find(row => row.LowerRank <= level && level <= row.UpperRank) is not { } reward)
            return;
        string award = string.Join(',', reward.itemIDs.Zip(reward.itemCnt, static (id, count) => $"{id}:{count}"));
        if (!Awards.TryGive(player, award))
            return;
        player.Set(ObjPropDefine.DailyIntimacyAward, 1);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, MessageDefine.SCSwornMsg.S2C_FRIEND_INTIMACY_AWARD, award);
    }
}
