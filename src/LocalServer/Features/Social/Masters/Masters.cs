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
/// Masters and their apprentices: how two find each other and part. Each has a row about the other, whether he plays or not. After a day on
/// trial an apprentice is a formal one; once he has graduated, both remember each other.
/// </summary>
public sealed class Masters : IFeature
{
    public const int ReleaseColumn = 9;

    private const int NameColumn = 1;
    private const int OfflineColumn = 8;
    private const int SinceColumn = 12;
    private const int BondColumn = 13;
    private const int Accepts = 0;
    private const int ForMaster = 1;
    private const int MostAsked = 30;
    private const string Farewell = "Item2020001:1,CapitalChivalry:100";

    /// <summary>Clients call it MasterApprenticeRS.</summary>
    private enum Bond
    {
        Trial = 0,
        Formal = 1,
        Graduate = 2,
    }

    /// <summary>What somebody is to others. Clients call it CGMARelation.</summary>
    private enum Kind
    {
        Free = 0,
        Apprentice = 1,
        Master = 2,
    }

    /// <summary>What others have asked of somebody.</summary>
    private sealed class Requests
    {
        public List<Wish> All { get; } = [];
    }

    /// <param name="Type">1 wants him as a master, 0 as an apprentice.</param>
    private sealed record Wish(long Uid, int Type);

    private sealed class Fame
    {
        public int Accepted { get; set; }

        public int Graduated { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(CSMasterAprtcMsg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, about, answer);

        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.PropMasterName, "");
            player.Set(ObjPropDefine.TopTeacherLv, 0);
        });
        features.OnArriving(CatchUp);
        features.OnReady(static player =>
        {
            TellPartners(player);
            if (player.Notes<Requests>().All.Count > 0)
                Tell(player, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY, 0);
        });
        features.OnLeaving(static player => TellPartners(player, player.World.Seconds));
        foreach (string seen in (string[])[ObjPropDefine.PropName, ObjPropDefine.PropLevel, ObjPropDefine.PropNation,
            ObjPropDefine.PropBattleAbility, ObjPropDefine.PropGuildName])
            features.OnChange(seen, static player => TellPartners(player));
        foreach (string counts in (string[])[ObjPropDefine.PropLevel, ObjPropDefine.PropBattleAbility])
            features.OnChange(counts, Rise);

        On(CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, static (player, request) =>
        {
            if (Who(player, request.Text()) is { } other)
                AskFor(player, other, request.Int() == ForMaster ? ForMaster : 0);
        });
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC,
            static (player, request) => Answer(player, request.Text(), request.Int(), request.Int() == Accepts));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_APPLY, ShowRequests);
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_DELETE_MASTERAPRTC, static (player, request) =>
        {
            if (Who(player, request.Text()) is not { } other || RowOf(player, other) < 0)
                return;
            if (TeacherOf(other) == player && Plans.MayGraduate(other))
                Graduate(player, other);
            else
                Part(player, other);
        });

        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY, static (traveller, _) =>
        {
            foreach (Wish wish in traveller.Notes<Requests>().All.ToArray())
                traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CSMasterAprtcMsg.CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC,
                    $"{wish.Uid}", wish.Type, Accepts);
        });
        features.Habits.Add("teach", static (traveller, player) =>
        {
            int type = Hindrance(player, traveller) is null ? ForMaster : 0;
            if (type == ForMaster || Hindrance(traveller, player) is null)
                traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE,
                    CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, $"{player.Uid}", type);
        });
    }

    /// <summary>Who teaches somebody now; null for those who have graduated. Somebody else may have the name of one who is gone.</summary>
    public static Player? TeacherOf(Player player) => player.Get(ObjPropDefine.PropMasterAprtc, 0) == (int)Kind.Apprentice
        && player.World.Role(player.Get(ObjPropDefine.PropMasterName, "")) is { } master && RowOf(player, master) >= 0 ? master : null;

    /// <summary>Whom somebody teaches now.</summary>
    public static Player[] ApprenticesOf(Player player)
        => [.. player.Record(MasterApprenticeReccord).Rows
            .Select(row => Who(player, (string)row[0])).OfType<Player>()
            .Where(other => TeacherOf(other) == player)];

    /// <summary>Those who have learnt all from him.</summary>
    public static Player? GraduateOf(Player player, string name)
        => player.World.Role(name) is { } other && RowOf(player, other) is >= 0 and var row
            && BondAt(player, row) == Bond.Graduate && !IsMasterOf(other, player)
            ? other
            : null;

    public static Player? Who(Player player, string uid) =>
        long.TryParse(uid, CultureInfo.InvariantCulture, out long number) ? player.World.Role(number) : null;

    /// <summary>Why the two can't be master and apprentice, by the key of a text; null if they can.</summary>
    public static string? Hindrance(Player master, Player apprentice) => master.World switch
    {
        _ when master == apprentice || Friends.HasBlocked(master, apprentice) || Friends.HasBlocked(apprentice, master) => "master_none",
        var world when apprentice.Level < world.Constant("PupilMinLevel") || apprentice.Level >= world.Constant("PupilMaxLevel") =>
            "master_pupil_level",
        var world when apprentice.Power >= world.Constant("MasterMaxPower") => "master_pupil_strong",
        _ when TeacherOf(apprentice) is not null => "master_has_one",
        var world when master.Level < world.Constant("PupilMaxLevel") || TeacherOf(master) is not null => "master_too_young",
        _ when ApprenticesOf(master).Length >= SlotsOf(master) => "master_full",
        _ => null,
    };

    /// <summary>An apprentice has learnt all: he is one no more, and they stay in each other's lists.</summary>
    public static void Graduate(Player master, Player apprentice)
    {
        Lessons.Break(apprentice);
        master.Record(MasterApprenticeReccord).Set(RowOf(master, apprentice), BondColumn, (int)Bond.Graduate);
        apprentice.Record(MasterApprenticeReccord).Set(RowOf(apprentice, master), BondColumn, (int)Bond.Graduate);
        apprentice.Set(ObjPropDefine.PropMasterAprtc, (int)Kind.Free);
        CountApprentices(master);
        master.Notes<Fame>().Graduated++;
        Rise(master);
        Notices.Tell(apprentice, "graduated", new WideStr(master.Name));
        Notices.Tell(master, "graduated_there", new WideStr(apprentice.Name));
        Letters.Send(apprentice, "letter_graduate", $"letter_graduate_text,{apprentice.Name}", Farewell, master.Name);
        if (master.Traveller is null)
            Letters.Send(master, "letter_graduated", $"letter_graduated_text,{apprentice.Name}", Farewell, apprentice.Name);
    }

    public static void Tell(Player player, SCMasterAprtcMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, [about, .. values]);

    /// <summary>Writes into the row of each about the other.</summary>
    public static void Write(Player one, Player other, int column, object value)
    {
        foreach ((Player player, Player partner) in ((Player, Player)[])[(one, other), (other, one)])
            if (RowOf(player, partner) is >= 0 and var row)
                Friends.Write(player.Record(MasterApprenticeReccord), row, column, value);
    }

    private static int RowOf(Player player, Player other) => Friends.RowOf(player.Record(MasterApprenticeReccord), other);

    private static Bond BondAt(Player player, int row) => (Bond)player.Record(MasterApprenticeReccord).Get<int>(row, BondColumn);

    private static bool IsMasterOf(Player master, Player player) => player.Get(ObjPropDefine.PropMasterName, "") == master.Name;

    private static int SlotsOf(Player master)
        => Enumerable.Range(1, Limits.Apprentices)
            .Count(slot => master.Get(ObjPropDefine.TopTeacherLv, 0) >= master.World.Constant($"ApprenticeSlot{slot}"));

    private static void AskFor(Player player, Player other, int type)
    {
        (Player master, Player apprentice) = type == ForMaster ? (other, player) : (player, other);
        if (Hindrance(master, apprentice) is { } hindrance)
        {
            Notices.Tell(player, hindrance);
            return;
        }

        if (player.Notes<Requests>().All.Contains(new Wish(other.Uid, 1 - type)))
        {
            Answer(player, $"{other.Uid}", 1 - type, isWelcome: true);
            return;
        }
        List<Wish> wishes = other.Notes<Requests>().All;
        var wish = new Wish(player.Uid, type);
        bool isWaiting = wishes.Contains(wish);
        if (!isWaiting && wishes.Count >= MostAsked)
        {
            Notices.Tell(player, "friend_asked_by_many", new WideStr(other.Name));
            return;
        }

        Notices.Tell(player, "master_asked", new WideStr(other.Name));
        if (!isWaiting)
            wishes.Add(wish);

        // A traveller who couldn't agree the last time thinks about it again. Players have it in their lists.
        if (!isWaiting || other.Traveller is not null)
            Tell(other, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY, 0);
    }

    /// <summary>What can't be now may be later: who accepts in vain can still refuse.</summary>
    private static void Answer(Player player, string uid, int type, bool isWelcome)
    {
        if (Who(player, uid) is { } other && player.Notes<Requests>().All.Contains(new Wish(other.Uid, type)))
        {
            (Player master, Player apprentice) = type == ForMaster ? (player, other) : (other, player);
            if (isWelcome && Hindrance(master, apprentice) is { } hindrance)
            {
                Notices.Tell(player, hindrance);
                return;
            }
            if (isWelcome)
                Join(master, apprentice);
            else
                Notices.Tell(other, "master_refused", new WideStr(player.Name));
        }
        player.Notes<Requests>().All.RemoveAll(wish => $"{wish.Uid}" == uid && wish.Type == type);
        Tell(player, SCMasterAprtcMsg.SC_MASTERAPRTC_CONFIRM_REFUSE, 0, uid, 0);
    }

    private static void Join(Player master, Player apprentice)
    {
        long now = master.World.Seconds;
        master.Record(MasterApprenticeReccord).Put(Describe(apprentice, Bond.Trial, now));
        apprentice.Record(MasterApprenticeReccord).Put(Describe(master, Bond.Trial, now));
        apprentice.Set(ObjPropDefine.PropMasterName, master.Name);
        apprentice.Set(ObjPropDefine.PropMasterAprtc, (int)Kind.Apprentice);
        CountApprentices(master);
        master.Notes<Fame>().Accepted++;
        Rise(master);
        Plans.Begin(apprentice);
        EndTrial(apprentice);
        Recruits.Withdraw(apprentice);
        Notices.Tell(master, "master_joined", new WideStr(apprentice.Name));
        Notices.Tell(apprentice, "master_found", new WideStr(master.Name));
    }

    private static void Part(Player player, Player other)
    {
        Lessons.Break(player);
        Lessons.Break(other);
        foreach ((Player one, Player partner) in ((Player, Player)[])[(player, other), (other, player)])
        {
            bool isTaught = TeacherOf(one) == partner;
            if (RowOf(one, partner) is >= 0 and var row)
                one.Record(MasterApprenticeReccord).RemoveAt(row);
            if (!IsMasterOf(partner, one))
                continue;
            if (isTaught)
                one.Set(ObjPropDefine.PropMasterAprtc, (int)Kind.Free);
            one.Set(ObjPropDefine.PropMasterName, "");
        }
        CountApprentices(player);
        CountApprentices(other);
        Notices.Tell(player, "master_parted", new WideStr(other.Name));
        if (other.IsPlayed)
            Notices.Tell(other, "master_left", new WideStr(player.Name));
        else if (other.Traveller is null)
            Letters.Send(other, "letter_parted", $"letter_parted_text,{player.Name}", sender: player.Name);
    }

    private static void CountApprentices(Player player)
    {
        if (TeacherOf(player) is null)
            player.Set(ObjPropDefine.PropMasterAprtc, (int)(ApprenticesOf(player).Length > 0 ? Kind.Master : Kind.Free));
    }

    /// <summary>A master's rank follows from what he has done; each brings something.</summary>
    private static void Rise(Player master)
    {
        Fame fame = master.Notes<Fame>();
        Record deeds = master.Record(TopTeacherLV);
        object[] now = [fame.Accepted, fame.Graduated, master.Power];
        if (deeds.Count == 0 || !deeds.Rows[0].SequenceEqual(now))
            deeds.Replace([now]);
        if (master.Level < master.World.Constant("PupilMaxLevel"))
            return;
        int rank = master.Get(ObjPropDefine.TopTeacherLv, 0);
        while (master.World.Tables.Get<TopMasterUnlockData>().Find(rank + 1) is { } next
            && master.Power >= next.ability && fame.Accepted >= next.acceptNum && fame.Graduated >= next.finishAsMasterNum)
        {
            master.Set(ObjPropDefine.TopTeacherLv, ++rank);
            if (master.Traveller is not null)
                continue;
            Awards.Give(master, next.award, "letter_master_rank");
            foreach (Player player in master.World.Players.Where(_ => rank > 1))
                Tell(player, SCMasterAprtcMsg.SC_MASTERAPRTC_TOPTEACHER_LEVELUP, new WideStr(master.Name), rank);
        }
    }

    private static object[] Describe(Player other, Bond bond, long since) =>
        [.. Friends.Describe(other), other.IsHere ? 0L : other.World.Seconds, 0, 0, 0, since, (int)bond];

    /// <summary>Much may have changed since somebody was here, or while the server was off.</summary>
    private static void CatchUp(Player player)
    {
        Record partners = player.Record(MasterApprenticeReccord);
        for (int row = partners.Count - 1; row >= 0; row--)
        {
            if (Who(player, partners.Get<string>(row, 0)) is { } other)
            {
                Refresh(partners, row, other, other.IsHere ? 0 : Math.Max(1, partners.Get<long>(row, OfflineColumn)));
                continue;
            }
            if (partners.Get<string>(row, NameColumn) == player.Get(ObjPropDefine.PropMasterName, ""))
            {
                player.Set(ObjPropDefine.PropMasterAprtc, (int)Kind.Free);
                player.Set(ObjPropDefine.PropMasterName, "");
            }
            partners.RemoveAt(row);
        }
        CountApprentices(player);
        Rise(player);
        EndTrial(player);
        Array.ForEach(ApprenticesOf(player), EndTrial);
    }

    /// <summary>Makes him a formal apprentice when his time has come.</summary>
    private static void EndTrial(Player apprentice)
    {
        if (TeacherOf(apprentice) is not { } master || RowOf(apprentice, master) is not (>= 0 and var row)
            || BondAt(apprentice, row) != Bond.Trial)
            return;
        var end = DateTimeOffset.FromUnixTimeSeconds(
            apprentice.Record(MasterApprenticeReccord).Get<long>(row, SinceColumn) + apprentice.World.Constant("MATrainerTimeDown"));
        if (end > apprentice.World.Now)
        {
            apprentice.World.At(end, () => EndTrial(apprentice));
            return;
        }
        Write(master, apprentice, BondColumn, (int)Bond.Formal);
        Notices.Tell(apprentice, "master_formal", new WideStr(master.Name));
        Notices.Tell(master, "master_formal_there", new WideStr(apprentice.Name));
    }

    /// <param name="away">Since when he is away; 0 while he is here.</param>
    private static void TellPartners(Player player, long away = 0)
    {
        foreach (Player other in player.Record(MasterApprenticeReccord).Rows
            .Select(row => Who(player, (string)row[0])).OfType<Player>().ToArray())
        {
            if (RowOf(other, player) is not (>= 0 and var row))
                continue;
            if (other.Record(MasterApprenticeReccord).Get<string>(row, NameColumn) == other.Get(ObjPropDefine.PropMasterName, ""))
                other.Set(ObjPropDefine.PropMasterName, player.Name);
            Refresh(other.Record(MasterApprenticeReccord), row, player, away);
        }
    }

    private static void Refresh(Record partners, int row, Player other, long away)
    {
        object[] now = [.. Friends.Describe(other), away];
        for (int column = 1; column < now.Length; column++)
            Friends.Write(partners, row, column, now[column]);
    }

    private static void ShowRequests(Player player, Request request)
    {
        List<Wish> wishes = player.Notes<Requests>().All;
        wishes.RemoveAll(wish => player.World.Role(wish.Uid) is null);
        Tell(player, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY, [1, .. wishes.SelectMany(wish =>
            player.World.Role(wish.Uid)! is var one
                ? (object[])[$"{one.Uid}", new WideStr(one.Name),
                    one.Level, one.Nation, one.Job, one.Sex, one.Power, new WideStr(one.Guild), wish.Type]
                : [])]);
    }
}
