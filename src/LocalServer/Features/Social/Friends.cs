using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Friends ask one another, and answer. Each of two friends has a row about the other, whether he plays or not. Whom somebody has blocked
/// can't ask him, write to him or call him.
/// </summary>
public sealed class Friends : IFeature
{
    // What a row about a friend says after what all lists of people begin with.
    public const int OnlineColumn = 8;
    public const int LastTimeColumn = 9;
    public const int LevelColumn = 10;
    public const int PointsColumn = 11;
    public const int SumFlowerColumn = 12;
    public const int WeekFlowerColumn = 13;
    public const int SentColumn = 14;
    public const int ReceivedColumn = 15;
    public const int TeamColumn = 16;
    public const int OathColumn = 17;
    public const int VipColumn = 20;

    public const int NameColumn = 1;
    private const int MostAsked = 50;
    private const int MostBlocked = 100;
    private const int Recommended = 6;
    private const int MostNearby = 20;

    private static readonly TimeSpan s_thought = TimeSpan.FromSeconds(2);

    public void Register(FeatureTable features)
    {
        void On(Enum about, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, about, answer);

        On(FriendMsg.CH_AddFriend, static (player, request) => AskFor(player, request.Text()));
        On(FriendMsg.CH_ConfirmAddFriend, static (player, request) => Answer(player, request.Text(), isWelcome: true));
        On(FriendMsg.CH_FriendIgnore, static (player, request) => Answer(player, request.Text(), isWelcome: false));
        On(FriendMsg.CH_OneKeyConfirmAddFriend, static (player, request) => AnswerAll(player, request.Int() == 1));
        On(FriendMsg.CH_DelFriend, static (player, request) => Part(player, request.Text()));
        On(FriendMsg.CH_AddBlackList, Block);
        On(FriendMsg.CH_DelBlackList, static (player, request) => RemoveNamed(player.Record(BlackList), request.Text()));
        On(FriendMsg.CH_FriendGetCm, static (player, _) => ShowStrangers(player));
        On(FriendMsg.CH_FriendNearby, static (player, _) => ShowNearby(player));
        On(MessageDefine.CSSwornMsg.CS_FRIEND_ADD_FRIEND_BY_ONE_KEY, static (player, request) =>
        {
            for (int i = 0; i < MostNearby && request.Left > 0; i++)
                AskFor(player, request.Text());
        });

        features.OnArriving(CatchUp);
        features.OnReady(static player => TellFriends(player, isHere: true));
        features.OnLeaving(static player => TellFriends(player, isHere: false));
        foreach (string seen in (string[])
            [ObjPropDefine.PropName, ObjPropDefine.PropLevel, ObjPropDefine.PropNation, ObjPropDefine.PropBattleAbility,
                ObjPropDefine.PropGuildName,
                ObjPropDefine.PropSumFlower, ObjPropDefine.PropWeekFlower, ObjPropDefine.PropTeamID, ObjPropDefine.PropVipLevel])
            features.OnChange(seen, static player => TellFriends(player));
        features.Habits.Add("befriend",
            static (traveller, player) => traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddFriend, player.Name, 0));
    }

    /// <summary>Those whom a player has among his friends, also those who are away.</summary>
    public static IEnumerable<Player> Of(Player player) =>
        player.Record(FriendMemRecordId).Rows.Select(row => Who(player.World, row)).OfType<Player>();

    public static bool AreFriends(Player player, Player other) => RowOf(player.Record(FriendMemRecordId), other) >= 0;

    /// <summary>The level of his best friendship.</summary>
    public static int Closest(Player player) =>
        player.Record(FriendMemRecordId).Rows.Select(static row => (int)row[LevelColumn]).DefaultIfEmpty().Max();

    /// <summary>Whether somebody wants to hear nothing of another.</summary>
    public static bool HasBlocked(Player player, Player other) => RowOf(player.Record(BlackList), other) >= 0;

    /// <summary>Lets a player choose among those with whom it went well.</summary>
    public static void Recommend(Player player, IEnumerable<Player> companions)
    {
        object[][] strangers =
        [
            .. companions.Where(other => other != player && !AreFriends(player, other) && !HasBlocked(player, other))
                .Select(static other => (object[])[.. Describe(other),
                    other.Get(ObjPropDefine.PropTeamID, 0), other.Get(ObjPropDefine.PropVipLevel, 0)]),
        ];
        if (strangers.Length == 0)
            return;
        player.Record(SystemRecommend).Replace(strangers);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, MessageDefine.SCSwornMsg.S2C_FRIEND_SYSTEM_RECOMMEND);
    }

    /// <summary>As all lists of people begin: his number, name, level, nation, career, sex, power and guild.</summary>
    internal static object[] Describe(Player other) =>
        [$"{other.Uid}", other.Name, other.Level, other.Nation, other.Job, other.Sex, other.Power, other.Guild];

    /// <summary>The row about somebody, or -1.</summary>
    internal static int RowOf(Record people, Player other) => people.Find(0, $"{other.Uid}");

    /// <summary>Changes a cell, if there is anything to change.</summary>
    internal static void Write(Record people, int row, int column, object value)
    {
        if (!people.Rows[row][column].Equals(value))
            people.Set(row, column, value);
    }

    private static Player? Who(GameWorld world, object[] row) =>
        long.TryParse((string)row[0], out long uid) ? world.Role(uid) : world.Role((string)row[NameColumn]);

    private static bool HasRoom(Player player) => player.Record(FriendMemRecordId).Count < player.World.Constant("TotalFriendCount");

    private static void RemoveNamed(Record people, string name)
    {
        if (people.Find(NameColumn, name) is >= 0 and var row)
            people.RemoveAt(row);
    }

    private static void Remove(Record people, long uid)
    {
        if (people.Find(0, $"{uid}") is >= 0 and var row)
            people.RemoveAt(row);
    }

    private static void AskFor(Player player, string name)
    {
        Player? other = player.World.Role(name);
        string? hindrance = other switch
        {
            null => "friend_unknown",
            _ when other == player => "friend_self",
            _ when AreFriends(player, other) => "friend_known",
            _ when HasBlocked(player, other) => "friend_blocked",
            _ when !HasRoom(player) => "friend_full",
            _ => null,
        };
        if (hindrance is not null)
        {
            Notices.Tell(player, hindrance, new WideStr(name));
            return;
        }

        if (RowOf(player.Record(FriendApplyRecordId), other!) >= 0)
        {
            Answer(player, $"{other!.Uid}", isWelcome: true);
            return;
        }

        Record asked = other!.Record(FriendApplyRecordId);
        bool isWaiting = RowOf(asked, player) >= 0;
        if (!isWaiting && asked.Count >= MostAsked)
        {
            Notices.Tell(player, "friend_asked_by_many", new WideStr(name));
            return;
        }

        // Nobody learns that he is blocked.
        Notices.Tell(player, "friend_asked", new WideStr(name));
        if (HasBlocked(other, player))
            return;
        if (!isWaiting)
            asked.Add([.. Describe(player), 0, player.Get(ObjPropDefine.PropVipLevel, 0)]);

        // Who couldn't agree the last time thinks about it again: there was no room, or the server has stopped since.
        if (other.Traveller is not null)
            other.World.After(s_thought,
                () => other.Ask(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_ConfirmAddFriend, $"{player.Uid}", 0));
    }

    /// <summary>Who has asked is known by his number.</summary>
    private static void Answer(Player player, string id, bool isWelcome)
    {
        Record asked = player.Record(FriendApplyRecordId);
        if (asked.Find(0, id) is not (>= 0 and var row))
            return;
        Player? other = Who(player.World, asked.Rows[row]);
        if (isWelcome && other is not null && (!HasRoom(player) || !HasRoom(other)))
        {
            Notices.Tell(player, HasRoom(player) ? "friend_full_there" : "friend_full", new WideStr(other.Name));
            return;
        }

        string name = asked.Get<string>(row, NameColumn);
        asked.RemoveAt(row);
        if (isWelcome && other is null)
            Notices.Tell(player, "friend_unknown", new WideStr(name));
        if (!isWelcome || other is null || AreFriends(player, other) || HasBlocked(player, other) || HasBlocked(other, player))
            return;
        Befriend(player, other);
    }

    /// <summary>From now on each has the other among his friends.</summary>
    internal static void Befriend(Player player, Player other)
    {
        foreach ((Player one, Player friend) in ((Player, Player)[])[(player, other), (other, player)])
        {
            one.Record(FriendMemRecordId).Add(
                [.. Describe(friend), friend.IsHere ? 1 : 0, one.World.Seconds, 1, 0, friend.Get(ObjPropDefine.PropSumFlower, 0),
                    Affection.FlowersOfThisWeek(friend),
                    0, 0, friend.Get(ObjPropDefine.PropTeamID, 0), 0, "", 0L, friend.Get(ObjPropDefine.PropVipLevel, 0)]);
            foreach (string list in (string[])[FriendApplyRecordId, FriendRecommendRecordId, SystemRecommend])
                Remove(one.Record(list), friend.Uid);
            Notices.Tell(one, "friend_made", new WideStr(friend.Name));
        }
    }

    /// <summary>As many as there is room for; the others wait on.</summary>
    private static void AnswerAll(Player player, bool isWelcome)
    {
        foreach (object[] row in player.Record(FriendApplyRecordId).Rows.ToArray())
        {
            if (isWelcome && !HasRoom(player))
            {
                Notices.Tell(player, "friend_full");
                return;
            }
            Answer(player, (string)row[0], isWelcome);
        }
    }

    /// <summary>Ends a friendship on both sides. An oath must be ended first.</summary>
    private static bool Part(Player player, string name)
    {
        Record friends = player.Record(FriendMemRecordId);
        if (friends.Find(NameColumn, name) is not (>= 0 and var row))
            return true;
        if (friends.Get<int>(row, OathColumn) != 0)
        {
            Notices.Tell(player, "friend_sworn", new WideStr(name));
            return false;
        }

        if (Who(player.World, friends.Rows[row]) is { } other)
            Remove(other.Record(FriendMemRecordId), player.Uid);
        friends.RemoveAt(row);
        return true;
    }

    /// <summary>Of somebody from another realm, the request itself tells who he is.</summary>
    private static void Block(Player player, Request request)
    {
        string name = request.Text();
        object[]? row = player.World.Role(name) is { } other ? [$"{other.Uid}", other.Name, other.Nation, other.Job, other.Sex]
            : request.Left >= 4 && (request.Text(), request.Int(), request.Int(), request.Int()) is var (id, nation, sex, job)
                ? [id, name, nation, job, sex]
            : null;
        Record blocked = player.Record(BlackList);
        if (row is null || name == player.Name || blocked.Find(0, row[0]) >= 0)
            return;
        if (blocked.Count >= MostBlocked)
        {
            Notices.Tell(player, "friend_blocked_full");
            return;
        }
        if (!Part(player, name))
            return;
        blocked.Add(row);
        foreach (string list in (string[])[FriendApplyRecordId, FriendRecommendRecordId, NearbyRecommendRecordId])
            RemoveNamed(player.Record(list), name);
        if (player.World.Role(name) is { } asked)
            Remove(asked.Record(FriendApplyRecordId), player.Uid);
    }

    /// <summary>Others than last time, as far as there are any.</summary>
    private static void ShowStrangers(Player player)
    {
        Record shown = player.Record(FriendRecommendRecordId);
        HashSet<string> before = [.. shown.Rows.Select(static row => (string)row[0])];
        shown.Replace(
        [
            .. player.World.Roles
                .Where(other => other != player && other.IsHere && !AreFriends(player, other) && !HasBlocked(player, other)
                    && RowOf(other.Record(FriendApplyRecordId), player) < 0)
                .OrderBy(other => before.Contains($"{other.Uid}")).ThenBy(static _ => Random.Shared.Next()).Take(Recommended).Select(Card),
        ]);
    }

    private static void ShowNearby(Player player) =>
        player.Record(NearbyRecommendRecordId).Replace(
            [.. player.Scene!.RolesBeside(player).Where(other => !HasBlocked(player, other)).Take(MostNearby).Select(Card)]);

    private static object[] Card(Player other) => [.. Describe(other), other.Get(ObjPropDefine.PropVipLevel, 0)];

    /// <summary>Much may have changed since somebody was here, or while the server was off.</summary>
    private static void CatchUp(Player player)
    {
        foreach (string list in (string[])[FriendMemRecordId, BlackList, FriendApplyRecordId])
        {
            Record people = player.Record(list);
            foreach (object[] row in people.Rows.ToArray())
            {
                if (Who(player.World, row) is not { } other)
                {
                    // Who was only deleted may come back, and whoever is blocked may live in another realm.
                    if (list != BlackList && long.TryParse((string)row[0], out long uid) && player.World.RoleOrDeleted(uid) is null)
                        Remove(people, uid);
                    continue;
                }
                if (list == BlackList)
                    Replace(people, row, [$"{other.Uid}", other.Name, other.Nation, other.Job, other.Sex]);
                else if (list == FriendMemRecordId)
                    Refresh(people, row, other, other.IsHere);
                else
                    Replace(people, row, [.. Describe(other), .. row[8..]]);
            }
        }
    }

    /// <summary>Lets his friends see him as he is now. Nobody else does that for somebody who is away.</summary>
    /// <param name="isHere">Null while that stays as it is.</param>
    internal static void TellFriends(Player player, bool? isHere = null)
    {
        foreach (Player friend in Of(player))
        {
            Record people = friend.Record(FriendMemRecordId);
            if (RowOf(people, player) is >= 0 and var row)
                Refresh(people, people.Rows[row], player, isHere);
        }
    }

    private static void Refresh(Record people, object[] row, Player other, bool? isHere)
    {
        bool wasHere = (int)row[OnlineColumn] == 1, isNow = isHere ?? wasHere;
        Replace(people, row,
        [
            .. Describe(other), isNow ? 1 : 0, wasHere && !isNow ? other.World.Seconds : row[LastTimeColumn],
            row[LevelColumn], row[PointsColumn],
            other.Get(ObjPropDefine.PropSumFlower, 0), Affection.FlowersOfThisWeek(other), row[SentColumn], row[ReceivedColumn],
            other.Get(ObjPropDefine.PropTeamID, 0), .. row[OathColumn..VipColumn], other.Get(ObjPropDefine.PropVipLevel, 0),
        ]);
    }

    /// <summary>Clients know people by their names and numbers: whoever has another one is another row to them.</summary>
    private static void Replace(Record people, object[] row, object[] now)
    {
        int place = people.Rows.TakeWhile(one => one != row).Count();
        if (row[0].Equals(now[0]) && row[NameColumn].Equals(now[NameColumn]))
        {
            for (int column = 0; column < now.Length; column++)
                Write(people, place, column, now[column]);
            return;
        }
        people.RemoveAt(place);
        people.Add(now);
    }
}
