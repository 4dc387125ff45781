using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Friends who are dear enough to each other swear an oath. It takes a token, and lasts until one of them ends it; until then
/// they can call each other.
/// </summary>
internal sealed class Oaths : IFeature
{
    private const int SexColumn = 5;
    private const int TitleColumn = 18;
    private const int RestColumn = 19;
    private const int DearEnough = 15;
    private const int LongestTitle = 5;
    private const int MostUnits = 4 * LongestTitle;
    private const int CallRest = 222;

    // For two of the same sex, and for a man and a woman.
    private const string Jade = "Item8590001";
    private const string Thread = "Item8590002";

    private static readonly TimeSpan s_rest = TimeSpan.FromMinutes(10);
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(70);

    /// <summary>Whom somebody has asked, and until when he waits for the answer.</summary>
    private sealed class Asked
    {
        public Dictionary<Player, DateTimeOffset> Until { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        void On(CSSwornMsg about, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, about, answer);

        On(CSSwornMsg.CS_FRIEND_APPLAY_SWORN, static (player, request) => Propose(player, request.Text()));
        On(CSSwornMsg.CS_FRIEND_APPLAY_SWORN_REPLY,
            static (player, request) => Answer(player, player.World.Role(request.Text()), request.Int() == 1));
        On(CSSwornMsg.CS_FRIEND_SEEK_AID, static (player, request) => Call(player, request.Left > 0 ? request.Text() : ""));
        On(CSSwornMsg.CS_FRIEND_CHANGE_FRIEND_TITILE, static (player, request) => GiveTitle(player, request.Text(), request.Text().Trim()));
        On(CSSwornMsg.CS_FRIEND_DEL_SWORN, static (player, request) => End(player, request.Text()));
        On(CSSwornMsg.CS_FRIEND_AID, static (player, request) => Calls.Come(player, player.World.Role(request.Text())));
        Calls.Add(features, CallTypeDefine.CALL_TYPE_SWORN, CallRest, "CallClearFriendHelpCost", Of);

        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, SCSwornMsg.S2C_APPLAY_SWORN, static (traveller, request) =>
            traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, CSSwornMsg.CS_FRIEND_APPLAY_SWORN_REPLY, request.Text(), 1));
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, SCSwornMsg.S2C_SEEK_AID, static (traveller, request) =>
            traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, CSSwornMsg.CS_FRIEND_AID, request.Text()));
        features.Habits.Add("swear", static (traveller, player) =>
        {
            if (HindranceOf(traveller, player) is null
                && (Bag.CountOf(traveller, TokenFor(traveller, player)) > 0 || Bag.Add(traveller, TokenFor(traveller, player), 1)))
                Propose(traveller, $"{player.Uid}");
        });
        features.OnCommand("like", "like \"Tamsin Vale\" 15   makes them friends of that level", Like);
    }

    /// <summary>Those to whom somebody is sworn.</summary>
    private static IEnumerable<Player> Of(Player player) => Friends.Of(player).Where(friend => AreSworn(player, friend));

    private static bool AreSworn(Player player, Player friend) =>
        Friends.RowOf(player.Record(FriendMemRecordId), friend) is >= 0 and var row
            && player.Record(FriendMemRecordId).Get<int>(row, Friends.OathColumn) == 1;

    private static string TokenFor(Player player, Player friend) => player.Sex == friend.Sex ? Jade : Thread;

    /// <summary>There is a measure for each kind of oath.</summary>
    private static bool HasRoom(Player player, Player friend) =>
        player.Record(FriendMemRecordId).Rows.Count(row => (int)row[Friends.OathColumn] == 1 && (int)row[SexColumn] == friend.Sex)
        < player.World.Tables.Get<VipRightData>().GetVipMaxTimes("vip_friend_sworn_num", player.Get(ObjPropDefine.PropVipLevel, 0));

    private static string? HindranceOf(Player player, Player friend)
    {
        Record friends = player.Record(FriendMemRecordId);
        return Friends.RowOf(friends, friend) switch
        {
            < 0 => "oath_no_friend",
            _ when AreSworn(player, friend) => "oath_known",
            var row when friends.Get<int>(row, Friends.LevelColumn) < DearEnough => "oath_too_early",
            _ when !HasRoom(player, friend) => "oath_full",
            _ when !HasRoom(friend, player) => "oath_full_there",
            _ => null,
        };
    }

    private static void Propose(Player player, string uid)
    {
        if (!long.TryParse(uid, CultureInfo.InvariantCulture, out long number) || player.World.Role(number) is not { } friend)
            return;
        string? hindrance = HindranceOf(player, friend)
            ?? (Bag.CountOf(player, TokenFor(player, friend)) < 1 ? "oath_no_token" : !friend.IsHere ? "oath_away" : null);
        Notices.Tell(player, hindrance ?? "oath_asked", new WideStr(friend.Name));
        if (hindrance is not null)
            return;
        player.State<Asked>().Until[friend] = player.World.Now + s_patience;
        friend.Send(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, SCSwornMsg.S2C_APPLAY_SWORN, player.Name);
    }

    /// <summary>The token goes with the oath, and not before.</summary>
    private static void Answer(Player player, Player? asking, bool isWelcome)
    {
        if (asking is null || !asking.State<Asked>().Until.Remove(player, out DateTimeOffset until))
            return;
        string? hindrance = !isWelcome ? "oath_refused" : player.World.Now > until ? "oath_late" : HindranceOf(asking, player);
        if (hindrance is null && !Bag.TakeKind(asking, TokenFor(asking, player), 1))
            hindrance = "oath_no_token";
        if (hindrance is not null)
        {
            Notices.Tell(asking, hindrance, new WideStr(player.Name));
            if (isWelcome)
                Notices.Tell(player, "oath_late", new WideStr(asking.Name));
            return;
        }

        Bind(player, asking, 1);
        Notices.Tell(player, "oath_sworn", new WideStr(asking.Name));
        Notices.Tell(asking, "oath_sworn", new WideStr(player.Name));
    }

    /// <summary>Both have it in their lists, with no title and no rest yet.</summary>
    private static void Bind(Player player, Player other, int relation)
    {
        foreach ((Player one, Player friend) in ((Player, Player)[])[(player, other), (other, player)])
        {
            Record friends = one.Record(FriendMemRecordId);
            if (Friends.RowOf(friends, friend) is not (>= 0 and var row))
                continue;
            Friends.Write(friends, row, TitleColumn, "");
            Friends.Write(friends, row, RestColumn, 0L);
            Friends.Write(friends, row, Friends.OathColumn, relation);
        }
    }

    private static void End(Player player, string name)
    {
        Record friends = player.Record(FriendMemRecordId);
        if (friends.Find(Friends.NameColumn, name) is not (>= 0 and var row) || friends.Get<int>(row, Friends.OathColumn) != 1)
            return;
        Notices.Tell(player, "oath_ended", new WideStr(name));
        if (long.TryParse(friends.Get<string>(row, 0), out long uid) && player.World.RoleOrDeleted(uid) is { } friend)
        {
            Bind(player, friend, 0);
            Notices.Tell(friend, "oath_ended", new WideStr(player.Name));
        }
        else
        {
            Friends.Write(friends, row, Friends.OathColumn, 0);
        }
    }

    private static void GiveTitle(Player player, string name, string title)
    {
        if (player.World.Role(name) is not { } friend || !AreSworn(player, friend))
            return;
        if (title.Length is 0 or > MostUnits || new StringInfo(title).LengthInTextElements > LongestTitle)
        {
            Notices.Tell(player, "oath_title");
            return;
        }
        Record friends = player.Record(FriendMemRecordId);
        Friends.Write(friends, Friends.RowOf(friends, friend), TitleColumn, title);
    }

    /// <summary>Calls one of them, or without a name all who are here and have rested since the last time.</summary>
    private static void Call(Player player, string name)
    {
        Record friends = player.Record(FriendMemRecordId);
        long now = player.World.Seconds;
        Player[] called =
        [
            .. Of(player).Where(friend => (name.Length == 0 || friend.Name == name)
                && friends.Get<long>(Friends.RowOf(friends, friend), RestColumn) <= now),
        ];
        bool isHeard = Calls.Send(player, called, friend =>
        {
            Friends.Write(friends, Friends.RowOf(friends, friend), RestColumn, now + (long)s_rest.TotalSeconds);
            friend.Send(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, SCSwornMsg.S2C_SEEK_AID, player.Name);
        });
        if (!isHeard)
            Refusals.Note(player, "call_nobody");
    }

    private static string Like(Player player, string[] words)
    {
        if (words is not [var name, var number] || !int.TryParse(number, CultureInfo.InvariantCulture, out int level)
            || player.World.Tables.Get<IntimacyLevelUpData>().Find(level) is null
            || player.World.Role(name.Trim('"')) is not { } friend || friend == player)
            return "like NAME LEVEL: somebody's name, and a level of friendship.";
        if (!Friends.AreFriends(player, friend))
            Friends.Befriend(player, friend);
        foreach ((Player one, Player other) in ((Player, Player)[])[(player, friend), (friend, player)])
            Friends.Write(one.Record(FriendMemRecordId), Friends.RowOf(one.Record(FriendMemRecordId), other), Friends.LevelColumn, level);
        return $"{player.Name} and {friend.Name} are friends of level {level}.";
    }
}
