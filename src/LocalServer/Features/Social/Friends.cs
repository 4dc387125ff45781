using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Friend requests, friends and blocked players. Both friends have a row about each other, also while one of them is offline. Blocked
/// players can't send the player requests, private messages or calls.
/// </summary>
public sealed class Friends : IFeature
{
    // Columns of a friend's row. Describe returns the first ones. Level and points are those of the friendship. Sent and received are the
    // flowers that the owner of the list gave to the friend, and got from the friend.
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
    private const int MaxRequests = 50;
    private const int MaxBlocked = 100;
    private const int RecommendedCount = 6;
    private const int MaxNearby = 20;

    private static readonly TimeSpan s_answerDelay = TimeSpan.FromSeconds(2);

    public void Register(FeatureTable features)
    {
        void On(Enum message, Action<Player, Request> handler) => features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, message, handler);

        On(FriendMsg.CH_AddFriend, static (player, request) => SendRequest(player, request.Text()));
        On(FriendMsg.CH_ConfirmAddFriend, static (player, request) => Answer(player, request.Text(), isAccepted: true));
        On(FriendMsg.CH_FriendIgnore, static (player, request) => Answer(player, request.Text(), isAccepted: false));
        On(FriendMsg.CH_OneKeyConfirmAddFriend, static (player, request) => AnswerAll(player, request.Int() == 1));
        On(FriendMsg.CH_DelFriend, static (player, request) => EndFriendship(player, request.Text()));
        On(FriendMsg.CH_AddBlackList, Block);
        On(FriendMsg.CH_DelBlackList, static (player, request) => RemoveNamed(player.Record(BlackList), request.Text()));
        On(FriendMsg.CH_FriendGetCm, static (player, _) => ShowStrangers(player));
        On(FriendMsg.CH_FriendNearby, static (player, _) => ShowNearby(player));
        On(MessageDefine.CSSwornMsg.CS_FRIEND_ADD_FRIEND_BY_ONE_KEY, static (player, request) =>
        {
            for (int i = 0; i < MaxNearby && request.RemainingCount > 0; i++)
                SendRequest(player, request.Text());
        });

        features.OnEntering(RefreshLists);
        features.OnSceneLoaded(static player => UpdateFriends(player, isHere: true));
        features.OnLeaving(static player => UpdateFriends(player, isHere: false));
        foreach (string property in (string[])
            [ObjPropDefine.PropName, ObjPropDefine.PropLevel, ObjPropDefine.PropNation, ObjPropDefine.PropBattleAbility,
                ObjPropDefine.PropGuildName,
                ObjPropDefine.PropSumFlower, ObjPropDefine.PropWeekFlower, ObjPropDefine.PropTeamID, ObjPropDefine.PropVipLevel])
            features.OnChanged(property, static player => UpdateFriends(player));
        features.Travellers.Add("befriend",
            static (traveller, player) => traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddFriend, player.Name, 0));
    }

    /// <summary>The player's friends, also those who are offline.</summary>
    public static IEnumerable<Player> Of(Player player) =>
        player.Record(FriendMemRecordId).Rows.Select(row => RoleOf(player.World, row)).OfType<Player>();

    public static bool AreFriends(Player player, Player other) => RowOf(player.Record(FriendMemRecordId), other) >= 0;

    /// <summary>The level of the player's closest friendship.</summary>
    public static int ClosestLevel(Player player) =>
        player.Record(FriendMemRecordId).Rows.Select(static row => (int)row[LevelColumn]).DefaultIfEmpty().Max();

    /// <summary>Whether the player has blocked the other one.</summary>
    public static bool HasBlocked(Player player, Player other) => RowOf(player.Record(BlackList), other) >= 0;

    /// <summary>Recommends others as new friends, except those who are friends already or blocked.</summary>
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

    /// <summary>The first columns of most lists of roles: id, name, level, nation, career, sex, power and guild.</summary>
    internal static object[] Describe(Player other) =>
        [$"{other.Uid}", other.Name, other.Level, other.Nation, other.Career, other.Sex, other.Power, other.Guild];

    /// <summary>The index of the other role's row, or -1.</summary>
    internal static int RowOf(Record roles, Player other) => roles.Find(0, $"{other.Uid}");

    /// <summary>Sets a cell if its value differs.</summary>
    internal static void SetIfChanged(Record roles, int row, int column, object value)
    {
        if (!roles.Rows[row][column].Equals(value))
            roles.Set(row, column, value);
    }

    private static Player? RoleOf(GameWorld world, object[] row) =>
        long.TryParse((string)row[0], out long uid) ? world.Role(uid) : world.Role((string)row[NameColumn]);

    private static bool HasRoom(Player player) => player.Record(FriendMemRecordId).Count < player.World.Constant("TotalFriendCount");

    private static void RemoveNamed(Record roles, string name)
    {
        if (roles.Find(NameColumn, name) is >= 0 and var row)
            roles.RemoveAt(row);
    }

    private static void Remove(Record roles, long uid)
    {
        if (roles.Find(0, $"{uid}") is >= 0 and var row)
            roles.RemoveAt(row);
    }

    private static void SendRequest(Player player, string name)
    {
        Player? other = player.World.Role(name);
        string? refusal = other switch
        {
            null => "friend_unknown",
            _ when other == player => "friend_self",
            _ when AreFriends(player, other) => "friend_known",
            _ when HasBlocked(player, other) => "friend_blocked",
            _ when !HasRoom(player) => "friend_full",
            _ => null,
        };
        if (refusal is not null)
        {
            Notices.Show(player, refusal, new WideStr(name));
            return;
        }

        if (RowOf(player.Record(FriendApplyRecordId), other!) >= 0)
        {
            Answer(player, $"{other!.Uid}", isAccepted: true);
            return;
        }

        Record requests = other!.Record(FriendApplyRecordId);
        bool isPending = RowOf(requests, player) >= 0;
        if (!isPending && requests.Count >= MaxRequests)
        {
            Notices.Show(player, "friend_asked_by_many", new WideStr(name));
            return;
        }

        // Blocked players get the same notice as others.
        Notices.Show(player, "friend_asked", new WideStr(name));
        if (HasBlocked(other, player))
            return;
        if (!isPending)
            requests.Add([.. Describe(player), 0, player.Get(ObjPropDefine.PropVipLevel, 0)]);

        // Travellers answer a repeated request again: their list may have been full, or the server may have stopped before they answered.
        if (other.Traveller is not null)
            other.World.After(s_answerDelay,
                () => other.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_ConfirmAddFriend, $"{player.Uid}", 0));
    }

    /// <summary>The id is that of the role who sent the request.</summary>
    private static void Answer(Player player, string id, bool isAccepted)
    {
        Record requests = player.Record(FriendApplyRecordId);
        if (requests.Find(0, id) is not (>= 0 and var row))
            return;
        Player? other = RoleOf(player.World, requests.Rows[row]);
        if (isAccepted && other is not null && (!HasRoom(player) || !HasRoom(other)))
        {
            Notices.Show(player, HasRoom(player) ? "friend_full_there" : "friend_full", new WideStr(other.Name));
            return;
        }

        string name = requests.Get<string>(row, NameColumn);
        requests.RemoveAt(row);
        if (isAccepted && other is null)
            Notices.Show(player, "friend_unknown", new WideStr(name));
        if (!isAccepted || other is null || AreFriends(player, other) || HasBlocked(player, other) || HasBlocked(other, player))
            return;
        Befriend(player, other);
    }

    /// <summary>Adds each of them to the other one's friends.</summary>
    internal static void Befriend(Player player, Player other)
    {
        foreach ((Player owner, Player friend) in ((Player, Player)[])[(player, other), (other, player)])
        {
            owner.Record(FriendMemRecordId).Add(
                [.. Describe(friend), friend.CanAnswer ? 1 : 0, owner.World.UnixTime, 1, 0, friend.Get(ObjPropDefine.PropSumFlower, 0),
                    Affection.FlowersOfThisWeek(friend),
                    0, 0, friend.Get(ObjPropDefine.PropTeamID, 0), 0, "", 0L, friend.Get(ObjPropDefine.PropVipLevel, 0)]);
            foreach (string list in (string[])[FriendApplyRecordId, FriendRecommendRecordId, SystemRecommend])
                Remove(owner.Record(list), friend.Uid);
            Notices.Show(owner, "friend_made", new WideStr(friend.Name));
        }
    }

    /// <summary>Accepting stops when the list of friends is full. The other requests stay.</summary>
    private static void AnswerAll(Player player, bool isAccepted)
    {
        foreach (object[] row in player.Record(FriendApplyRecordId).Rows.ToArray())
        {
            if (isAccepted && !HasRoom(player))
            {
                Notices.Show(player, "friend_full");
                return;
            }
            Answer(player, (string)row[0], isAccepted);
        }
    }

    /// <summary>Ends a friendship on both sides. False if an oath must be ended first.</summary>
    private static bool EndFriendship(Player player, string name)
    {
        Record friends = player.Record(FriendMemRecordId);
        if (friends.Find(NameColumn, name) is not (>= 0 and var row))
            return true;
        if (friends.Get<int>(row, OathColumn) != 0)
        {
            Notices.Show(player, "friend_sworn", new WideStr(name));
            return false;
        }

        // A deleted role may be restored later.
        if (long.TryParse(friends.Get<string>(row, 0), out long uid) && player.World.RoleOrDeleted(uid) is { } other)
            Remove(other.Record(FriendMemRecordId), player.Uid);
        friends.RemoveAt(row);
        return true;
    }

    /// <summary>For a role of another realm, the request holds its id, nation, sex and career, too.</summary>
    private static void Block(Player player, Request request)
    {
        string name = request.Text();
        object[]? row = player.World.Role(name) is { } other ? [$"{other.Uid}", other.Name, other.Nation, other.Career, other.Sex]
            : request.RemainingCount >= 4 && (request.Text(), request.Int(), request.Int(), request.Int()) is var (id, nation, sex, career)
                ? [id, name, nation, career, sex]
            : null;
        Record blocked = player.Record(BlackList);
        if (row is null || name == player.Name || blocked.Find(0, row[0]) >= 0)
            return;
        if (blocked.Count >= MaxBlocked)
        {
            Notices.Show(player, "friend_blocked_full");
            return;
        }
        if (!EndFriendship(player, name))
            return;
        blocked.Add(row);
        foreach (string list in (string[])[FriendApplyRecordId, FriendRecommendRecordId, NearbyRecommendRecordId])
            RemoveNamed(player.Record(list), name);
        if (player.World.Role(name) is { } role)
            Remove(role.Record(FriendApplyRecordId), player.Uid);
    }

    /// <summary>Prefers players who weren't recommended the last time.</summary>
    private static void ShowStrangers(Player player)
    {
        Record shown = player.Record(FriendRecommendRecordId);
        HashSet<string> shownBefore = [.. shown.Rows.Select(static row => (string)row[0])];
        shown.Replace(
        [
            .. player.World.Roles
                .Where(other => other != player && other.CanAnswer && !AreFriends(player, other) && !HasBlocked(player, other)
                    && RowOf(other.Record(FriendApplyRecordId), player) < 0)
                .OrderBy(other => shownBefore.Contains($"{other.Uid}")).ThenBy(static _ => Random.Shared.Next()).Take(RecommendedCount)
                .Select(Card),
        ]);
    }

    private static void ShowNearby(Player player) =>
        player.Record(NearbyRecommendRecordId).Replace(
            [.. player.Scene!.OtherRoles(player).Where(other => !HasBlocked(player, other)).Take(MaxNearby).Select(Card)]);

    private static object[] Card(Player other) => [.. Describe(other), other.Get(ObjPropDefine.PropVipLevel, 0)];

    /// <summary>Updates the rows about others, who may have changed while the player was offline.</summary>
    private static void RefreshLists(Player player)
    {
        foreach (string list in (string[])[FriendMemRecordId, BlackList, FriendApplyRecordId])
        {
            Record roles = player.Record(list);
            foreach (object[] row in roles.Rows.ToArray())
            {
                if (RoleOf(player.World, row) is not { } other)
                {
                    // Deleted roles stay listed, as they may be restored. So do blocked roles, which may belong to another realm.
                    if (list != BlackList && long.TryParse((string)row[0], out long uid) && player.World.RoleOrDeleted(uid) is null)
                        Remove(roles, uid);
                    continue;
                }
                if (list == BlackList)
                    Replace(roles, row, [$"{other.Uid}", other.Name, other.Nation, other.Career, other.Sex]);
                else if (list == FriendMemRecordId)
                    Refresh(roles, row, other, other.CanAnswer);
                else
                    Replace(roles, row, [.. Describe(other), .. row[8..]]);
            }
        }
    }

    /// <summary>Updates the player's row in the lists of all friends. Must be called after changing a role that is in no scene.</summary>
    /// <param name="isHere">Null to keep the online state.</param>
    internal static void UpdateFriends(Player player, bool? isHere = null)
    {
        foreach (Player friend in Of(player))
        {
            Record roles = friend.Record(FriendMemRecordId);
            if (RowOf(roles, player) is >= 0 and var row)
                Refresh(roles, roles.Rows[row], player, isHere);
        }
    }

    private static void Refresh(Record roles, object[] row, Player other, bool? isHere)
    {
        bool wasHere = (int)row[OnlineColumn] == 1, isNow = isHere ?? wasHere;
        Replace(roles, row,
        [
            .. Describe(other), isNow ? 1 : 0, wasHere && !isNow ? other.World.UnixTime : row[LastTimeColumn],
            row[LevelColumn], row[PointsColumn],
            other.Get(ObjPropDefine.PropSumFlower, 0), Affection.FlowersOfThisWeek(other), row[SentColumn], row[ReceivedColumn],
            other.Get(ObjPropDefine.PropTeamID, 0), .. row[OathColumn..VipColumn], other.Get(ObjPropDefine.PropVipLevel, 0),
        ]);
    }

    /// <summary>Clients identify rows by id or name. If one of these has changed, a new row replaces the old one.</summary>
    private static void Replace(Record roles, object[] row, object[] values)
    {
        int index = roles.Rows.TakeWhile(other => other != row).Count();
        if (row[0].Equals(values[0]) && row[NameColumn].Equals(values[NameColumn]))
        {
            for (int column = 0; column < values.Length; column++)
                SetIfChanged(roles, index, column, values[column]);
            return;
        }
        roles.RemoveAt(index);
        roles.Add(values);
    }
}
