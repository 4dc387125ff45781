/*
 * Runs the bond between a master and an apprentice, kept as one row in the record of each about
 * the other. The apprentice also holds the master's name and a kind, and MasterOf needs all three
 * to agree. A request goes through SendRequest into the other player's list, and Answer checks it
 * again and calls Join. EndTrial then turns the trial into a formal bond, and Graduate or Separate
 * ends it. RefreshPartners and UpdatePartners keep the copied data in the rows current when
 * players enter, leave or change. Fame feeds UpdateRank, which raises a master's rank.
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

/// <summary>
/// Masters and apprentices: requests, separation and graduation. Both have a row about each other, also while one of them is offline. An
/// apprenticeship begins with a trial of a day. After graduation both stay in each other's lists.
/// </summary>
public sealed class Masters : IFeature
{
    /// <summary>
    /// The columns from 8 on must match the order in Describe: offline time at 8, three zeros at 9
    /// to 11, start at 12 and bond at 13.
    /// </summary>
    public const int LessonColumn = 9;

    private const int NameColumn = 1;
    private const int OfflineColumn = 8;
    private const int SinceColumn = 12;
    private const int BondColumn = 13;
    private const int AcceptAnswer = 0;
    /// <summary>
    /// With this type the receiver of the request becomes the master. With 0 the receiver becomes
    /// the apprentice.
    /// </summary>
    private const int SeeksMaster = 1;
    /// <summary>
    /// Limits the unanswered requests one player can hold. Repeating a pending request doesn't
    /// count against it.
    /// </summary>
    private const int MaxRequests = 30;
    private const string GraduationAwards = "Item2020001:1,CapitalChivalry:100";

    /// <summary>Clients call it MasterApprenticeRS.</summary>
    private enum Bond
    {
        /// <summary>
        /// These numbers are stored in BondColumn and cast back by BondAt, so changing them would
        /// change the meaning of existing rows.
        /// </summary>
        Trial = 0,
        Formal = 1,
        Graduate = 2,
    }

    /// <summary>Whether a player has a master or apprentices.</summary>
    private enum Kind
    {
        /// <summary>
        /// The value is stored in PropMasterAprtc. A graduate returns to Free but keeps the
        /// master's name, so the name alone doesn't prove a current bond.
        /// </summary>
        Free = 0,
        Apprentice = 1,
        Master = 2,
    }

    /// <summary>The requests that a player hasn't answered yet.</summary>
    private sealed class Requests
    {
        public List<Wish> All { get; } = [];
    }

    /// <param name="Type">1 asks the player to be the master, 0 the apprentice.</param>
    private sealed record Wish(long Uid, int Type);

    /// <summary>
    /// Counts what a master has done so far. UpdateRank compares both counts with the conditions of
    /// the next rank, so each change must be followed by a call to it.
    /// </summary>
    private sealed class Fame
    {
        public int Accepted { get; set; }

        public int Graduated { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(CSMasterAprtcMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, message, handler);

        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.PropMasterName, "");
            player.Set(ObjPropDefine.TopTeacherLv, 0);
        });
        features.OnEntering(RefreshPartners);
        features.OnSceneLoaded(static player =>
        {
            UpdatePartners(player);
            // The leading 0 only announces that requests are waiting. ShowRequests sends the same
            // message with 1 and the list.
            if (player.Notes<Requests>().All.Count > 0)
                Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY, 0);
        });
        // The time of leaving goes into the partners' rows, where 0 would mean online.
        features.OnLeaving(static player => UpdatePartners(player, player.World.UnixTime));
        // Partners hold copies of the player's data in their rows, so a change here has to be
        // written to each of them.
        foreach (string property in (string[])[ObjPropDefine.PropName, ObjPropDefine.PropLevel, ObjPropDefine.PropNation,
            ObjPropDefine.PropBattleAbility, ObjPropDefine.PropGuildName])
            features.OnChanged(property, static player => UpdatePartners(player));
        // Level and power are conditions of a master's rank, so a change in either can unlock the
        // next one.
        foreach (string property in (string[])[ObjPropDefine.PropLevel, ObjPropDefine.PropBattleAbility])
            features.OnChanged(property, UpdateRank);

        On(CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, static (player, request) =>
        {
            // Any number but 1 counts as 0, so the lists hold no other types.
            if (RoleOf(player, request.Text()) is { } other)
                SendRequest(player, other, request.Int() == SeeksMaster ? SeeksMaster : 0);
        });
        // The arguments are read from the request from left to right: uid, type, then the answer,
        // where 0 accepts.
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC,
            static (player, request) => Answer(player, request.Text(), request.Int(), request.Int() == AcceptAnswer));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_APPLY, ShowRequests);
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_DELETE_MASTERAPRTC, static (player, request) =>
        {
            // An unknown uid or a player without a row is ignored, so the steps below can rely on
            // the player's row.
            if (RoleOf(player, request.Text()) is not { } other || RowOf(player, other) < 0)
                return;
            // One message serves both endings. It graduates an apprentice who is ready if the
            // current master sends it, and separates the two in all other cases, also when the
            // apprentice sends it.
            if (MasterOf(other) == player && Plans.CanGraduate(other))
                Graduate(player, other);
            else
                Separate(player, other);
        });

        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY, static (traveller, _) =>
        {
            // Answer removes requests from this list, so the loop runs over a copy.
            foreach (Wish wish in traveller.Notes<Requests>().All.ToArray())
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CSMasterAprtcMsg.CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC,
                    $"{wish.Uid}", wish.Type, AcceptAnswer);
        });
        features.Travellers.Add("teach", static (traveller, player) =>
        {
            // The traveller prefers to become the player's apprentice. If that is refused, it
            // offers to be the master, and if that is refused too, it sends nothing.
            int type = Refusal(player, traveller) is null ? SeeksMaster : 0;
            if (type == SeeksMaster || Refusal(traveller, player) is null)
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE,
                    CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, $"{player.Uid}", type);
        });
    }

    /// <summary>
    /// The player's current master, or null. The row is checked, too, since another role may have the name of a deleted master.
    /// </summary>
    public static Player? MasterOf(Player player) => player.Get(ObjPropDefine.PropMasterAprtc, 0) == (int)Kind.Apprentice
        && player.World.Role(player.Get(ObjPropDefine.PropMasterName, "")) is { } master && RowOf(player, master) >= 0 ? master : null;

    /// <summary>The player's current apprentices.</summary>
    public static Player[] ApprenticesOf(Player player)
        => [.. player.Record(MasterApprenticeReccord).Rows
            .Select(row => RoleOf(player, (string)row[0])).OfType<Player>()
            .Where(other => MasterOf(other) == player)];

    /// <summary>The role of that name if the player was its master until graduation, or null.</summary>
    public static Player? GraduateOf(Player player, string name)
        => player.World.Role(name) is { } other && RowOf(player, other) is >= 0 and var row
            && BondAt(player, row) == Bond.Graduate && !IsMasterOf(other, player)
            ? other
            : null;

    /// <summary>
    /// Gives null both for text that isn't a number and for a uid without a role, so callers need
    /// one check.
    /// </summary>
    public static Player? RoleOf(Player player, string uid) =>
        long.TryParse(uid, CultureInfo.InvariantCulture, out long number) ? player.World.Role(number) : null;

    /// <summary>The text key of the reason why the two can't become master and apprentice; null if they can.</summary>
    public static string? Refusal(Player master, Player apprentice) => master.World switch
    {
        _ when master == apprentice || Friends.HasBlocked(master, apprentice) || Friends.HasBlocked(apprentice, master) => "master_none",
        var world when apprentice.Level < world.Constant("PupilMinLevel") || apprentice.Level >= world.Constant("PupilMaxLevel") =>
            "master_pupil_level",
        var world when apprentice.Power >= world.Constant("MasterMaxPower") => "master_pupil_strong",
        _ when MasterOf(apprentice) is not null => "master_has_one",
        var world when master.Level < world.Constant("PupilMaxLevel") || MasterOf(master) is not null => "master_too_young",
        _ when ApprenticesOf(master).Length >= SlotsOf(master) => "master_full",
        _ => null,
    };

    /// <summary>Completes an apprenticeship. Both stay in each other's lists.</summary>
    public static void Graduate(Player master, Player apprentice)
    {
        Lessons.Cancel(apprentice);
        // The row numbers aren't checked here, so both rows must exist. Callers make sure first
        // that this is the apprentice's current master.
        master.Record(MasterApprenticeReccord).Set(RowOf(master, apprentice), BondColumn, (int)Bond.Graduate);
        apprentice.Record(MasterApprenticeReccord).Set(RowOf(apprentice, master), BondColumn, (int)Bond.Graduate);
        // PropMasterName stays, since GraduateOf uses it to tell which of the two was the master.
        // The kind alone makes MasterOf return null from here on.
        apprentice.Set(ObjPropDefine.PropMasterAprtc, (int)Kind.Free);
        // Has to follow the change of the apprentice's kind, or the graduate would still count as
        // an apprentice and the master would stay one.
        UpdateRelation(master);
        // Counted before UpdateRank, so that this graduation can already bring the next rank.
        master.Notes<Fame>().Graduated++;
        UpdateRank(master);
        Notices.Show(apprentice, "graduated", new WideStr(master.Name));
        Notices.Show(master, "graduated_there", new WideStr(apprentice.Name));
        Letters.Send(apprentice, "letter_graduate", $"letter_graduate_text,{apprentice.Name}", GraduationAwards, master.Name);
        if (master.Traveller is null)
            Letters.Send(master, "letter_graduated", $"letter_graduated_text,{apprentice.Name}", GraduationAwards, apprentice.Name);
    }

    public static void Send(Player player, SCMasterAprtcMsg subMessage, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, [subMessage, .. values]);

    /// <summary>Sets a column in the rows of both about each other.</summary>
    public static void SetForBoth(Player first, Player second, int column, object value)
    {
        // Goes through the pair in both directions. A side without a row about the other is
        // skipped.
        foreach ((Player player, Player partner) in ((Player, Player)[])[(first, second), (second, first)])
            if (RowOf(player, partner) is >= 0 and var row)
                Friends.SetIfChanged(player.Record(MasterApprenticeReccord), row, column, value);
    }

    /// <summary>
    /// A negative result means that the player has no row about the other. Row numbers shift when
    /// rows are removed, so look them up again instead of keeping them.
    /// </summary>
    private static int RowOf(Player player, Player other) => Friends.RowOf(player.Record(MasterApprenticeReccord), other);

    private static Bond BondAt(Player player, int row) => (Bond)player.Record(MasterApprenticeReccord).Get<int>(row, BondColumn);

    /// <summary>
    /// Compares the name only, so it is also true for a former master after graduation. Use
    /// MasterOf for a current bond.
    /// </summary>
    private static bool IsMasterOf(Player master, Player player) => player.Get(ObjPropDefine.PropMasterName, "") == master.Name;

    /// <summary>
    /// Counts the thresholds that the master's rank has reached. If the constants were 0, 2 and 5,
    /// a master of rank 2 would have two slots.
    /// </summary>
    private static int SlotsOf(Player master)
        => Enumerable.Range(1, Limits.Apprentices)
            .Count(slot => master.Get(ObjPropDefine.TopTeacherLv, 0) >= master.World.Constant($"ApprenticeSlot{slot}"));

    private static void SendRequest(Player player, Player other, int type)
    {
        (Player master, Player apprentice) = type == SeeksMaster ? (other, player) : (player, other);
        // The refusal goes to the sender, and nothing is stored for the other player.
        if (Refusal(master, apprentice) is { } refusal)
        {
            Notices.Show(player, refusal);
            return;
        }

        // If the other has already asked for the same bond from their side, this request accepts
        // it. A player asking with type 1 matches a waiting request of type 0, as 1 - 1 = 0,
        // because both want the other player as master.
        if (player.Notes<Requests>().All.Contains(new Wish(other.Uid, 1 - type)))
        {
            Answer(player, $"{other.Uid}", 1 - type, isAccepted: true);
            return;
        }
        List<Wish> wishes = other.Notes<Requests>().All;
        var wish = new Wish(player.Uid, type);
        // Records compare by value, so a new Wish with the same uid and type finds the pending
        // one.
        bool isPending = wishes.Contains(wish);
        // With 30 requests waiting, a new one is refused, while a repeated one still passes.
        if (!isPending && wishes.Count >= MaxRequests)
        {
            Notices.Show(player, "friend_asked_by_many", new WideStr(other.Name));
            return;
        }

        Notices.Show(player, "master_asked", new WideStr(other.Name));
        if (!isPending)
            wishes.Add(wish);

        // Travellers answer a repeated request again. Players have it in their lists already.
        if (!isPending || other.Traveller is not null)
            Send(other, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY, 0);
    }

    /// <summary>A request that can't be accepted now stays, so that the player can accept it later or refuse it.</summary>
    private static void Answer(Player player, string uid, int type, bool isAccepted)
    {
        // Without such a request nothing is joined or refused, but the entry is still cleared
        // below and the client gets its reply.
        if (RoleOf(player, uid) is { } other && player.Notes<Requests>().All.Contains(new Wish(other.Uid, type)))
        {
            (Player master, Player apprentice) = type == SeeksMaster ? (player, other) : (other, player);
            // Checked again, because levels, power, blocks or free slots may have changed since
            // the request was sent.
            if (isAccepted && Refusal(master, apprentice) is { } refusal)
            {
                Notices.Show(player, refusal);
                return;
            }
            if (isAccepted)
                Join(master, apprentice);
            else
                Notices.Show(other, "master_refused", new WideStr(player.Name));
        }
        // Compares the uid as text, so that a request from a role that no longer exists is removed
        // as well.
        player.Notes<Requests>().All.RemoveAll(wish => $"{wish.Uid}" == uid && wish.Type == type);
        Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_CONFIRM_REFUSE, 0, uid, 0);
    }

    private static void Join(Player master, Player apprentice)
    {
        long now = master.World.UnixTime;
        // Both rows, the name and the kind must be in place before UpdateRelation, which finds the
        // new apprentice through MasterOf and then marks the master as one.
        master.Record(MasterApprenticeReccord).Put(Describe(apprentice, Bond.Trial, now));
        apprentice.Record(MasterApprenticeReccord).Put(Describe(master, Bond.Trial, now));
        apprentice.Set(ObjPropDefine.PropMasterName, master.Name);
        apprentice.Set(ObjPropDefine.PropMasterAprtc, (int)Kind.Apprentice);
        UpdateRelation(master);
        master.Notes<Fame>().Accepted++;
        UpdateRank(master);
        // Clears the progress made with an earlier master, so the plan starts at stage 1.
        Plans.Reset(apprentice);
        // The trial has just begun, so this normally sets the timer for its end.
        EndTrial(apprentice);
        // The apprentice has found a master, so their notice goes. The master's notice stays, as
        // there may be slots left.
        Recruits.Withdraw(apprentice);
        Notices.Show(master, "master_joined", new WideStr(apprentice.Name));
        Notices.Show(apprentice, "master_found", new WideStr(master.Name));
    }

    private static void Separate(Player player, Player other)
    {
        Lessons.Cancel(player);
        Lessons.Cancel(other);
        foreach ((Player role, Player partner) in ((Player, Player)[])[(player, other), (other, player)])
        {
            // Read before the row is removed, because MasterOf returns null without it.
            bool isCurrentMaster = MasterOf(role) == partner;
            if (RowOf(role, partner) is >= 0 and var row)
                role.Record(MasterApprenticeReccord).RemoveAt(row);
            // The partner isn't this role's master, present or former, so the role's name and kind
            // have to stay as they are.
            if (!IsMasterOf(partner, role))
                continue;
            // A graduate may have apprentices of their own by now. Parting from the former master
            // clears the name but must not reset that kind.
            if (isCurrentMaster)
                role.Set(ObjPropDefine.PropMasterAprtc, (int)Kind.Free);
            role.Set(ObjPropDefine.PropMasterName, "");
        }
        // Runs after both sides are cleared, so that a master who lost the last apprentice becomes
        // free.
        UpdateRelation(player);
        UpdateRelation(other);
        Notices.Show(player, "master_parted", new WideStr(other.Name));
        // An offline player learns of it by letter. An offline traveller gets neither notice nor
        // letter.
        if (other.IsOnline)
            Notices.Show(other, "master_left", new WideStr(player.Name));
        else if (other.Traveller is null)
            Letters.Send(other, "letter_parted", $"letter_parted_text,{player.Name}", sender: player.Name);
    }

    private static void UpdateRelation(Player player)
    {
        // A current apprentice is left alone. For others the kind follows from whether any
        // apprentices remain.
        if (MasterOf(player) is null)
            player.Set(ObjPropDefine.PropMasterAprtc, (int)(ApprenticesOf(player).Length > 0 ? Kind.Master : Kind.Free));
    }

    /// <summary>Updates the player's rank as a master, and the progress towards the next one.</summary>
    private static void UpdateRank(Player master)
    {
        Fame fame = master.Notes<Fame>();
        Record progress = master.Record(TopTeacherLV);
        object[] values = [fame.Accepted, fame.Graduated, master.Power];
        // The record is written only if a value differs, so calls without a change cause no
        // update.
        if (progress.Count == 0 || !progress.Rows[0].SequenceEqual(values))
            progress.Replace([values]);
        // Progress is recorded at any level, but ranks begin at the level where a player can no
        // longer become an apprentice.
        if (master.Level < master.World.Constant("PupilMaxLevel"))
            return;
        int rank = master.Get(ObjPropDefine.TopTeacherLv, 0);
        // Climbs one rank at a time, so none is skipped. A master of rank 0 who meets the
        // conditions of 1 and 2 but not 3 gets both awards and ends at 2. A missing row ends the
        // loop after the last rank, and ranks aren't lowered here.
        while (master.World.Tables.Get<TopMasterUnlockData>().Find(rank + 1) is { } next
            && master.Power >= next.ability && fame.Accepted >= next.acceptNum && fame.Graduated >= next.finishAsMasterNum)
        {
            master.Set(ObjPropDefine.TopTeacherLv, ++rank);
            // Travellers rise in rank without awards or an announcement.
            if (master.Traveller is not null)
                continue;
            Awards.Give(master, next.award, "letter_master_rank");
            // The rank has already been raised here, so reaching rank 1 isn't announced, while
            // rank 2 and above are.
            foreach (Player player in master.World.Players.Where(_ => rank > 1))
                Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_TOPTEACHER_LEVELUP, new WideStr(master.Name), rank);
        }
    }

    /// <summary>
    /// The order of the values is the order of the columns. The description fills 0 to 7, so the
    /// offline time lands at OfflineColumn and the bond comes last at BondColumn.
    /// </summary>
    private static object[] Describe(Player other, Bond bond, long since) =>
        [.. Friends.Describe(other), other.CanAnswer ? 0L : other.World.UnixTime, 0, 0, 0, since, (int)bond];

    /// <summary>Updates the rows about others, who may have changed while the player was offline.</summary>
    private static void RefreshPartners(Player player)
    {
        Record partners = player.Record(MasterApprenticeReccord);
        // Runs backwards, because removing a row moves up the ones after it.
        for (int row = partners.Count - 1; row >= 0; row--)
        {
            // A partner who came online while this role was deleted no longer has a row about it.
            if (RoleOf(player, partners.Get<string>(row, 0)) is { } other && RowOf(other, player) >= 0)
            {
                // Keeps the stored time of a partner who is away, but at least 1, as 0 would show
                // them as online.
                Refresh(partners, row, other, other.CanAnswer ? 0 : Math.Max(1, partners.Get<long>(row, OfflineColumn)));
                continue;
            }
            // The lost partner was the master, present or former. UpdateRelation below sets the
            // kind again if the player has apprentices.
            if (partners.Get<string>(row, NameColumn) == player.Get(ObjPropDefine.PropMasterName, ""))
            {
                player.Set(ObjPropDefine.PropMasterAprtc, (int)Kind.Free);
                player.Set(ObjPropDefine.PropMasterName, "");
            }
            partners.RemoveAt(row);
        }
        UpdateRelation(player);
        UpdateRank(player);
        // Ends trials that ran out in the meantime, both the player's own and those of the
        // apprentices, and sets timers for the others.
        EndTrial(player);
        Array.ForEach(ApprenticesOf(player), EndTrial);
    }

    /// <summary>Makes the role a formal apprentice if the trial is over. Otherwise that happens at the end of the trial.</summary>
    private static void EndTrial(Player apprentice)
    {
        // A timer may fire after a separation, a graduation or another call that ended the trial.
        // Everything is looked up again, so such a call does nothing.
        if (MasterOf(apprentice) is not { } master || RowOf(apprentice, master) is not (>= 0 and var row)
            || BondAt(apprentice, row) != Bond.Trial)
            return;
        var end = DateTimeOffset.FromUnixTimeSeconds(
            apprentice.Record(MasterApprenticeReccord).Get<long>(row, SinceColumn) + apprentice.World.Constant("MATrainerTimeDown"));
        if (end > apprentice.World.Now)
        {
            // The timer calls this method again. If a newer trial has begun by then, its later
            // start leads to another wait.
            apprentice.World.At(end, () => EndTrial(apprentice));
            return;
        }
        SetForBoth(master, apprentice, BondColumn, (int)Bond.Formal);
        Notices.Show(apprentice, "master_formal", new WideStr(master.Name));
        Notices.Show(master, "master_formal_there", new WideStr(apprentice.Name));
    }

    /// <param name="offlineSince">When the player went offline; 0 while online.</param>
    private static void UpdatePartners(Player player, long offlineSince = 0)
    {
        foreach (Player other in player.Record(MasterApprenticeReccord).Rows
            .Select(row => RoleOf(player, (string)row[0])).OfType<Player>().ToArray())
        {
            // The other may have no row about this player any more.
            if (RowOf(other, player) is not (>= 0 and var row))
                continue;
            // Must come before Refresh, which overwrites the old name in the row. If a master
            // changes from A to B, the row and the apprentice's property both still say A. That
            // match shows who the master is, and the property becomes B.
            if (other.Record(MasterApprenticeReccord).Get<string>(row, NameColumn) == other.Get(ObjPropDefine.PropMasterName, ""))
                other.Set(ObjPropDefine.PropMasterName, player.Name);
            Refresh(other.Record(MasterApprenticeReccord), row, player, offlineSince);
        }
    }

    private static void Refresh(Record partners, int row, Player other, long offlineSince)
    {
        object[] values = [.. Friends.Describe(other), offlineSince];
        // Starts at 1, since column 0 holds the uid that identifies the row. The last value is the
        // offline time at column 8, so lesson, start and bond stay untouched.
        for (int column = 1; column < values.Length; column++)
            Friends.SetIfChanged(partners, row, column, values[column]);
    }

    private static void ShowRequests(Player player, Request request)
    {
        List<Wish> wishes = player.Notes<Requests>().All;
        // Drops requests from roles that no longer exist, so the lookup below finds a role for
        // each one left.
        wishes.RemoveAll(wish => player.World.Role(wish.Uid) is null);
        // After the leading 1 come nine values for each request, in a flat list.
        Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY, [1, .. wishes.SelectMany(wish =>
            player.World.Role(wish.Uid)! is var role
                ? (object[])[$"{role.Uid}", new WideStr(role.Name),
                    role.Level, role.Nation, role.Career, role.Sex, role.Power, new WideStr(role.Guild), wish.Type]
                : [])]);
    }
}
