using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.CSNationOfficialModuleMsg;
using static Orrin.Data.Protocol.MessageDefine.SCNationOfficialMsg;

namespace Orrin.LocalServer.Features.Nations;

/// <summary>
/// Each nation chooses its officials anew every week, at the times of <see cref="ElectionCalendar"/>. The first is king, the next two hold
/// the offices below him, and he appoints the last two himself.
/// </summary>
public sealed class Elections : IFeature
{
    private const int Stand = 4;
    private const int DaysOfWeek = 7;

    /// <summary>How many others a traveller looks at before he votes.</summary>
    private const int Compared = 3;

    private const int Appointed = 2;

    /// <summary>In which election he has voted.</summary>
    private sealed class Ballot
    {
        public int Election { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            foreach (Nation nation in Nation.All(world))
                nation.Remember(world);
            Turn(world);
            world.EveryDay(CalendarOf(world).Begins, () => Turn(world));
            world.EveryDay(CalendarOf(world).Votes, () => Turn(world));
        });
        features.OnArriving(static player => CountVotes(player));
        On(CS_NATION_OFFICIAL_MODULE_lookup_state, static (player, _) => TellPeriod(player));
        On(CS_NATION_OFFICIAL_MODULE_lookup_self_apply_state, static (player, _) => TellApplication(player));
        On(CS_NATION_OFFICIAL_MODULE_lookup_apply, static (player, _) => TellCandidates(player));
        On(CS_NATION_OFFICIAL_MODULE_apply, static (player, _) => Apply(player));
        On(CS_NATION_OFFICIAL_MODULE_vote, static (player, request) => Vote(player, request.Text()));

        void On(CSNationOfficialModuleMsg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, about, answer);
    }

    /// <summary>Nobody is called to the election of a nation that he hasn't chosen yet.</summary>
    public static void TellPeriod(Player player) => Officials.Tell(
        player, SC_NATION_OFFICIAL_MODULE_state_info,
        Citizens.HasChosen(player) ? PeriodOf(player.World) : ENationOfficialState.NATION_OFFICIAL_idl);

    private static ElectionCalendar CalendarOf(GameWorld world) => ElectionCalendar.Of(world.Tables.Get<GameConfigData>())!;

    private static ENationOfficialState PeriodOf(GameWorld world) => CalendarOf(world).PeriodOf(world.Now.DateTime);

    /// <summary>Does what is due, also what should have happened while the server was off.</summary>
    private static void Turn(GameWorld world)
    {
        Citizens.BeginWeek(world);
        ENationOfficialState period = PeriodOf(world);
        int election = CalendarOf(world).LatestOf(world.Now.DateTime);
        foreach (Nation nation in Nation.All(world))
        {
            if (nation.Election != election)
            {
                // A world that begins in the middle of an election has had the one before.
                if (nation.Election == 0 && period != ENationOfficialState.NATION_OFFICIAL_idl)
                    Begin(world, nation, election - DaysOfWeek);
                if (!nation.IsDecided && nation.Candidates.Count > 0)
                    Decide(world, nation);
                Begin(world, nation, election);
            }
            if (period == ENationOfficialState.NATION_OFFICIAL_vote)
                LetTravellersVote(world, nation, isLast: false);
            else if (period == ENationOfficialState.NATION_OFFICIAL_idl && !nation.IsDecided)
                Decide(world, nation);
        }
        foreach (Player player in world.Players)
        {
            CountVotes(player);
            TellPeriod(player);
        }
    }

    private static void Begin(GameWorld world, Nation nation, int election)
    {
        (nation.Election, nation.Voted, nation.IsDecided) = (election, 0, false);
        nation.Candidates.Clear();
        Player[] travellers = [.. nation.People(world).Where(static role => role.Traveller is not null)];
        Random.Shared.Shuffle(travellers);
        nation.Candidates.AddRange(travellers.Take(Stand).Select(static role => new Candidate { Uid = role.Uid }));
    }

    /// <summary>Most vote in the evening, the others in the last moment. Each looks at some, and takes the one with more honour.</summary>
    private static void LetTravellersVote(GameWorld world, Nation nation, bool isLast)
    {
        Player[] voters = [.. nation.People(world)
            .Where(role => role.Traveller is not null && !nation.Candidates.Exists(candidate => candidate.Uid == role.Uid))];
        int due = isLast ? voters.Length : voters.Length * 2 / 3;
        for (; nation.Voted < due; nation.Voted++)
        {
            Candidate[] met = [.. nation.Candidates];
            Random.Shared.Shuffle(met);
            if (met.Take(Compared).MaxBy(candidate => HonourOf(world, candidate)) is { } best)
                best.Votes++;
        }
    }

    private static int HonourOf(GameWorld world, Candidate candidate) =>
        world.Role(candidate.Uid)?.Get(ObjPropDefine.CurCampValue, 0) ?? -1;

    private static Candidate[] Order(GameWorld world, Nation nation) =>
        [.. nation.Candidates.Where(candidate => world.Role(candidate.Uid) is not null)
            .OrderByDescending(static candidate => candidate.Votes)
            .ThenByDescending(candidate => HonourOf(world, candidate))];

    /// <summary>Whoever stood for an office, or held one, and has none now, hears of it.</summary>
    private static void Decide(GameWorld world, Nation nation)
    {
        long[] hopeful = [.. nation.Officials.Values.Union(nation.Candidates.Select(static candidate => candidate.Uid))];
        Player? king = nation.Holder(world, Nation.King);
        Count(world, nation);

        // What the last one has proclaimed aren't the words of the new one.
        if (nation.Holder(world, Nation.King) != king)
            (nation.Notice, nation.NoticeUntil) = ("", 0);
        foreach (Player role in hopeful.Select(world.Role).OfType<Player>().Where(static role => Nation.PostOf(role) == 0))
            Letters.Send(role, "letter_no_office", $"letter_no_office_text,{nation.Holder(world, Nation.King)?.Name}");
    }

    private static void Count(GameWorld world, Nation nation)
    {
        LetTravellersVote(world, nation, isLast: true);
        nation.IsDecided = true;
        nation.Vacant.Clear();
        Player[] winners = [.. Order(world, nation).Select(candidate => world.Role(candidate.Uid)!)];
        for (int post = 1; post <= Nation.King; post++)
            nation.Appoint(world, post, null);
        for (int place = 0; place < Nation.King - Appointed && place < winners.Length; place++)
            nation.Appoint(world, Nation.King - place, winners[place]);

        // A player who is king chooses himself.
        if (winners is not [{ Traveller: not null }, ..])
            return;
        Player[] trusted = [.. nation.People(world)
            .Where(static role => Nation.PostOf(role) == 0)
            .OrderByDescending(static role => role.Get(ObjPropDefine.CurCampValue, 0)).Take(Appointed)];
        for (int i = 0; i < trusted.Length; i++)
            nation.Appoint(world, Appointed - i, trusted[i]);
    }

    private static void CountVotes(Player player) =>
        player.Set(ObjPropDefine.VoteNum, player.Notes<Ballot>().Election == Nation.Of(player).Election ? 1 : 0);

    private static bool Stands(Player player) => Nation.Of(player).Candidates.Exists(candidate => candidate.Uid == player.Uid);

    private static void TellApplication(Player player)
    {
        if (Citizens.HasChosen(player) && PeriodOf(player.World) == ENationOfficialState.NATION_OFFICIAL_apply)
            Officials.Tell(player, SC_NATION_OFFICIAL_MODULE_self_apply_state, 1, Stands(player) ? 1 : 0);
        else
            Officials.Tell(player, SC_NATION_OFFICIAL_MODULE_self_apply_state, 0, 0);
    }

    private static void TellCandidates(Player player)
    {
        Player[] order = [.. Order(player.World, Nation.Of(player)).Select(candidate => player.World.Role(candidate.Uid)!)];
        Officials.Tell(player, SC_NATION_OFFICIAL_MODULE_apply_info, [1, 1, order.Length, .. order.SelectMany((role, index) => (object[])
            [index + 1, new WideStr(role.Name), VotesOf(role), new WideStr(role.Guild), role.Level, role.Job])]);
    }

    private static int VotesOf(Player role) => Nation.Of(role).Candidates.Find(candidate => candidate.Uid == role.Uid)?.Votes ?? 0;

    private static void Apply(Player player)
    {
        bool may = Citizens.HasChosen(player) && !Stands(player)
            && PeriodOf(player.World) == ENationOfficialState.NATION_OFFICIAL_apply;
        bool isDone = may && Purse.Change(player, Currency.Gold, -player.World.Constant("OfficialApplyCost"));
        if (isDone)
            Nation.Of(player).Candidates.Add(new Candidate { Uid = player.Uid });
        else
            Refuse(player, ENationOfficialState.NATION_OFFICIAL_apply, "election_stand_late");
        Officials.Tell(player, SC_NATION_OFFICIAL_MODULE_apply_result,
            isDone ? EResultType.SUCCEED : may ? EResultType.APPLY_OFFICIAL_FAIL : EResultType.APPLY_OFFICIAL_CANT);
        TellApplication(player);
    }

    private static void Vote(Player player, string name)
    {
        Nation nation = Nation.Of(player);
        if (!Citizens.HasChosen(player) || PeriodOf(player.World) != ENationOfficialState.NATION_OFFICIAL_vote
            || player.Notes<Ballot>().Election == nation.Election
            || player.World.Role(name) is not { } other
            || nation.Candidates.Find(candidate => candidate.Uid == other.Uid) is not { } chosen)
        {
            Refuse(player, ENationOfficialState.NATION_OFFICIAL_vote, "election_vote_late");
            Officials.Tell(player, SC_NATION_OFFICIAL_MODULE_vote_result, EResultType.FAIL, new WideStr(""), 0);
            return;
        }
        player.Notes<Ballot>().Election = nation.Election;
        chosen.Votes++;
        CountVotes(player);
        Officials.Tell(player, SC_NATION_OFFICIAL_MODULE_vote_result, EResultType.SUCCEED, new WideStr(other.Name), chosen.Votes);
    }

    /// <summary>Clients have no words for it. Whoever thinks about a question for too long answers it in the next period.</summary>
    private static void Refuse(Player player, ENationOfficialState period, string tooLate)
    {
        if (PeriodOf(player.World) != period)
            Refusals.Note(player, tooLate);
        Refusals.TellNow(player);
    }
}
