/*
 * Lets two friends swear an oath, then call each other for help and give each other titles.
 * Propose checks the pair, notes an expiry in the asker's Proposals and messages the friend;
 * Answer uses up that entry, checks the pair again, takes the token and has SetRelation mark both
 * friend lists. CallForAid, GiveTitle and End work on that mark, which AreSworn reads from the
 * list of the player who acts. Travellers go through the same handlers as clients do, by sending
 * requests of their own.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Close friends can swear an oath. It costs a token, and lets them call each other for help until one of them ends it.</summary>
internal sealed class Oaths : IFeature
{
    /// <summary>
    /// Columns of the friend record, next to those that Friends defines. Title and cooldown lie in
    /// the owner's row for the friend, so the two sides can differ.
    /// </summary>
    private const int SexColumn = 5;
    private const int TitleColumn = 18;
    private const int CooldownColumn = 19;
    private const int MinFriendshipLevel = 15;
    private const int MaxTitleLetters = 5;
    /// <summary>
    /// Bounds the stored length as well, because one visible letter can consist of many UTF-16 code
    /// units.
    /// </summary>
    private const int MaxTitleCodeUnits = 4 * MaxTitleLetters;
    private const int CallCooldownId = 222;

    // Tokens for two of the same sex, and for a man and a woman.
    private const string JadeToken = "Item8590001";
    private const string ThreadToken = "Item8590002";

    private static readonly TimeSpan s_aidCooldown = TimeSpan.FromMinutes(10);
    private static readonly TimeSpan s_proposalTimeout = TimeSpan.FromSeconds(70);

    /// <summary>The friends whom the player has asked, and when each proposal expires.</summary>
    private sealed class Proposals
    {
        /// <summary>
        /// Keyed by the friend who was asked, so asking the same friend again replaces the expiry
        /// instead of adding a second proposal.
        /// </summary>
        public Dictionary<Player, DateTimeOffset> Expiry { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        void On(CSSwornMsg message, Action<Player, Request> handler) => features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, message, handler);

        On(CSSwornMsg.CS_FRIEND_APPLAY_SWORN, static (player, request) => Propose(player, request.Text()));
        // The name is read before the number, as arguments are evaluated from left to right. Any
        // number but 1 declines.
        On(CSSwornMsg.CS_FRIEND_APPLAY_SWORN_REPLY,
            static (player, request) => Answer(player, player.World.Asker(request.Text()), request.Int() == 1));
        // The name is optional; an empty one makes CallForAid address the sworn friends together.
        On(CSSwornMsg.CS_FRIEND_SEEK_AID, static (player, request) => CallForAid(player, request.RemainingCount > 0 ? request.Text() : ""));
        // Two reads of the request: the first text is the friend's name, the second the title.
        On(CSSwornMsg.CS_FRIEND_CHANGE_FRIEND_TITILE, static (player, request) => GiveTitle(player, request.Text(), request.Text().Trim()));
        On(CSSwornMsg.CS_FRIEND_DEL_SWORN, static (player, request) => End(player, request.Text()));
        On(CSSwornMsg.CS_FRIEND_AID, static (player, request) => Calls.JoinCaller(player, player.World.Asker(request.Text())));
        Calls.Add(features, CallTypeDefine.CALL_TYPE_SWORN, CallCooldownId, "CallClearFriendHelpCost", Of);

        // Travellers accept whatever they are asked, by returning the asker's name with a 1.
        // Answer still checks the proposal.
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, SCSwornMsg.S2C_APPLAY_SWORN, static (traveller, request) =>
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, CSSwornMsg.CS_FRIEND_APPLAY_SWORN_REPLY, request.Text(), 1));
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, SCSwornMsg.S2C_SEEK_AID, static (traveller, request) =>
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, CSSwornMsg.CS_FRIEND_AID, request.Text()));
        features.Travellers.Add("swear", static (traveller, player) =>
        {
            // Refusal comes first, so that no token is put in the bag for an oath that can't be
            // sworn. A traveller without a token gets one, and if the bag doesn't take it, nothing
            // is proposed.
            if (Refusal(traveller, player) is null
                && (Bag.CountOf(traveller, TokenFor(traveller, player)) > 0 || Bag.Add(traveller, TokenFor(traveller, player), 1)))
                Propose(traveller, $"{player.Uid}");
        });
        features.OnCommand("like", "like \"Tamsin Vale\" 15   makes the player and this role friends of level 15", Like);
    }

    /// <summary>The player's sworn friends.</summary>
    private static IEnumerable<Player> Of(Player player) => Friends.Of(player).Where(friend => AreSworn(player, friend));

    /// <summary>
    /// Looks in the player's own list only, which is enough while SetRelation writes both. A
    /// negative row means that the friend isn't listed.
    /// </summary>
    private static bool AreSworn(Player player, Player friend) =>
        Friends.RowOf(player.Record(FriendMemRecordId), friend) is >= 0 and var row
            && player.Record(FriendMemRecordId).Get<int>(row, Friends.OathColumn) == 1;

    /// <summary>
    /// Gives the same token whichever of the two comes first, so Propose and Answer agree on it.
    /// </summary>
    private static string TokenFor(Player player, Player friend) => player.Sex == friend.Sex ? JadeToken : ThreadToken;

    /// <summary>Oaths with men and with women are limited separately.</summary>
    private static bool HasRoom(Player player, Player friend) =>
        player.Record(FriendMemRecordId).Rows.Count(row => (int)row[Friends.OathColumn] == 1 && (int)row[SexColumn] == friend.Sex)
        < player.World.Tables.Get<VipRightData>().GetVipMaxTimes("vip_friend_sworn_num", player.Get(ObjPropDefine.PropVipLevel, 0));

    /// <summary>
    /// Null means that the oath is possible. The order of the arms matters: the first one catches a
    /// negative row before a later one reads the level from it. Level 14 gives "oath_too_early",
    /// level 15 goes on to the limits, which are checked for both sides.
    /// </summary>
    private static string? Refusal(Player player, Player friend)
    {
        Record friends = player.Record(FriendMemRecordId);
        return Friends.RowOf(friends, friend) switch
        {
            < 0 => "oath_no_friend",
            _ when AreSworn(player, friend) => "oath_known",
            var row when friends.Get<int>(row, Friends.LevelColumn) < MinFriendshipLevel => "oath_too_early",
            _ when !HasRoom(player, friend) => "oath_full",
            _ when !HasRoom(friend, player) => "oath_full_there",
            _ => null,
        };
    }

    private static void Propose(Player player, string uid)
    {
        if (!long.TryParse(uid, CultureInfo.InvariantCulture, out long number) || player.World.Role(number) is not { } friend)
            return;
        // The token is only counted here, not taken. It is looked at after Refusal, so a missing
        // friendship is reported before a missing token.
        string? refusal = Refusal(player, friend)
            ?? (Bag.CountOf(player, TokenFor(player, friend)) < 1 ? "oath_no_token" : !friend.CanAnswer ? "oath_away" : null);
        Notices.Show(player, refusal ?? "oath_asked", new WideStr(friend.Name));
        if (refusal is not null)
            return;
        // Noted before the message goes out, because Answer ignores a reply without an entry.
        player.State<Proposals>().Expiry[friend] = player.World.Now + s_proposalTimeout;
        friend.Send(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, SCSwornMsg.S2C_APPLAY_SWORN, player.Name);
    }

    /// <summary>The token is only taken when the friend accepts.</summary>
    private static void Answer(Player player, Player? proposer, bool isAccepted)
    {
        // Remove both looks up the proposal and uses it up, so a second reply does nothing, and a
        // declined or late one needs a new proposal.
        if (proposer is null || !proposer.State<Proposals>().Expiry.Remove(player, out DateTimeOffset expiry))
            return;
        // Up to 70 seconds have passed since Propose, in which levels, limits or the friendship
        // may have changed, so the pair is checked again.
        string? refusal = !isAccepted ? "oath_refused" : player.World.Now > expiry ? "oath_late" : Refusal(proposer, player);
        // Taken after the other checks have passed, so that a refusal never costs the token.
        if (refusal is null && !Bag.TakeItems(proposer, TokenFor(proposer, player), 1))
            refusal = "oath_no_token";
        if (refusal is not null)
        {
            // The proposer learns the actual reason. The one who accepted sees "oath_late"
            // whatever it was, and one who declined sees nothing.
            Notices.Show(proposer, refusal, new WideStr(player.Name));
            if (isAccepted)
                Notices.Show(player, "oath_late", new WideStr(proposer.Name));
            return;
        }

        SetRelation(player, proposer, 1);
        Notices.Show(player, "oath_sworn", new WideStr(proposer.Name));
        Notices.Show(proposer, "oath_sworn", new WideStr(player.Name));
    }

    /// <summary>Sets the relation in the lists of both, without a title or a cooldown.</summary>
    private static void SetRelation(Player player, Player other, int relation)
    {
        // Runs once for each direction. A side whose list lacks the other is skipped, and the
        // other side is still written.
        foreach ((Player owner, Player friend) in ((Player, Player)[])[(player, other), (other, player)])
        {
            Record friends = owner.Record(FriendMemRecordId);
            if (Friends.RowOf(friends, friend) is not (>= 0 and var row))
                continue;
            Friends.SetIfChanged(friends, row, TitleColumn, "");
            // A long, since CallForAid reads this column as one.
            Friends.SetIfChanged(friends, row, CooldownColumn, 0L);
            Friends.SetIfChanged(friends, row, Friends.OathColumn, relation);
        }
    }

    private static void End(Player player, string name)
    {
        Record friends = player.Record(FriendMemRecordId);
        // Searches by the name stored in the list, so the friend needn't be in the world. Unknown
        // names and friends without an oath are ignored.
        if (friends.Find(Friends.NameColumn, name) is not (>= 0 and var row) || friends.Get<int>(row, Friends.OathColumn) != 1)
            return;
        Notices.Show(player, "oath_ended", new WideStr(name));
        // Column 0 holds the friend's uid as text. If it leads to no role, there is no second list
        // to change, and the player's own row is cleared alone.
        if (long.TryParse(friends.Get<string>(row, 0), out long uid) && player.World.RoleOrDeleted(uid) is { } friend)
        {
            SetRelation(player, friend, 0);
            Notices.Show(friend, "oath_ended", new WideStr(player.Name));
        }
        else
        {
            Friends.SetIfChanged(friends, row, Friends.OathColumn, 0);
        }
    }

    private static void GiveTitle(Player player, string name, string title)
    {
        if (player.World.Role(name) is not { } friend || !AreSworn(player, friend))
            return;
        // Both limits must hold. Two family emoji of 11 code units each are 2 letters but 22
        // units, and so are refused. An empty title is refused too, so a title can be replaced but
        // not removed here.
        if (title.Length is 0 or > MaxTitleCodeUnits || new StringInfo(title).LengthInTextElements > MaxTitleLetters)
        {
            Notices.Show(player, "oath_title");
            return;
        }
        Record friends = player.Record(FriendMemRecordId);
        Friends.SetIfChanged(friends, Friends.RowOf(friends, friend), TitleColumn, title);
    }

    /// <summary>Calls sworn friends, with a name only that one, except those who were called a short while ago.</summary>
    private static void CallForAid(Player player, string name)
    {
        Record friends = player.Record(FriendMemRecordId);
        long now = player.World.UnixTime;
        // Collected into an array before sending, because the callback below changes the cooldowns
        // that this filter reads.
        Player[] targets =
        [
            .. Of(player).Where(friend => (name.Length == 0 || friend.Name == name)
                && friends.Get<long>(Friends.RowOf(friends, friend), CooldownColumn) <= now),
        ];
        bool isSent = Calls.Send(player, targets, friend =>
        {
            // Stored as the Unix second from which the friend can be called again: called at 1000,
            // he is left out until 1600. It lies in the caller's list, so other callers aren't
            // held up.
            Friends.SetIfChanged(friends, Friends.RowOf(friends, friend), CooldownColumn, now + (long)s_aidCooldown.TotalSeconds);
            friend.Send(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, SCSwornMsg.S2C_SEEK_AID, player.Name);
        });
        if (!isSent)
            Refusals.Note(player, "call_nobody");
    }

    private static string Like(Player player, string[] words)
    {
        // Needs exactly two words, a level that the intimacy table knows, and a role other than
        // the player himself.
        if (words is not [var name, var number] || !int.TryParse(number, CultureInfo.InvariantCulture, out int level)
            || player.World.Tables.Get<IntimacyLevelUpData>().Find(level) is null
            || player.World.Role(name.Trim('"')) is not { } friend || friend == player)
            return "like NAME LEVEL: the name of another role, and a level of friendship.";
        // Creates the missing rows first, as the loop below writes the level into the row of each
        // list.
        if (!Friends.AreFriends(player, friend))
            Friends.Befriend(player, friend);
        foreach ((Player owner, Player other) in ((Player, Player)[])[(player, friend), (friend, player)])
        {
            Record friends = owner.Record(FriendMemRecordId);
            Friends.SetIfChanged(friends, Friends.RowOf(friends, other), Friends.LevelColumn, level);
        }
        return $"{player.Name} and {friend.Name} are friends of level {level}.";
    }
}
