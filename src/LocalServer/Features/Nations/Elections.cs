/*
 * Runs one election per nation and week, with the state saved in Nation and each player's Ballot.
 * UpdatePeriod drives it at the start of the server and twice a day: it compares the nation's
 * election with the calendar's latest, starts a new one, lets travellers vote, and decides when
 * the idle period has come. In between, client requests add candidates through Apply and votes
 * through Vote. Both check the period by the clock. Decide ranks the candidates, fills the offices
 * and sends the letters.
 */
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
/// Each nation elects its officials every week, at the times of <see cref="ElectionCalendar"/>. The winner becomes king, the next two get
/// the offices below, and the king appoints the last two.
/// </summary>
public sealed class Elections : IFeature
{
    private const int TravellerCandidates = 4;
    /// <summary>
    /// Elections are numbered by day, so the one before election 700 is 693.
    /// </summary>
    private const int DaysPerWeek = 7;

    /// <summary>How many candidates a traveller compares before voting.</summary>
    private const int CandidatesCompared = 3;

    /// <summary>
    /// These are the offices with the lowest numbers, 1 and 2. The winners get those from King
    /// downwards.
    /// </summary>
    private const int AppointedOfficials = 2;

    /// <summary>The last election in which the player has voted.</summary>
    private sealed class Ballot
    {
        /// <summary>
        /// Holds a number rather than a flag, so it needs no reset: once the nation has a new
        /// election, the two differ and the player can vote again.
        /// </summary>
        public int Election { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            foreach (Nation nation in Nation.All(world))
                nation.RestorePosts(world);
            // Catches up on what became due while the server was off. The end of voting has no
            // timer of its own below; the next call that finds the idle period decides.
            UpdatePeriod(world);
            world.EveryDay(CalendarOf(world).Begins, () => UpdatePeriod(world));
            world.EveryDay(CalendarOf(world).Votes, () => UpdatePeriod(world));
        });
        features.OnEntering(static player => UpdateVoteCount(player));
        On(CS_NATION_OFFICIAL_MODULE_lookup_state, static (player, _) => SendPeriod(player));
        On(CS_NATION_OFFICIAL_MODULE_lookup_self_apply_state, static (player, _) => SendApplication(player));
        On(CS_NATION_OFFICIAL_MODULE_lookup_apply, static (player, _) => SendCandidates(player));
        On(CS_NATION_OFFICIAL_MODULE_apply, static (player, _) => Apply(player));
        On(CS_NATION_OFFICIAL_MODULE_vote, static (player, request) => Vote(player, request.Text()));

        void On(CSNationOfficialModuleMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE, message, handler);
    }

    /// <summary>Sends the period of the election. Players who haven't chosen a nation aren't called to vote.</summary>
    public static void SendPeriod(Player player) => Officials.Send(
        player, SC_NATION_OFFICIAL_MODULE_state_info,
        Citizens.HasChosen(player) ? PeriodOf(player.World) : ENationOfficialState.NATION_OFFICIAL_idl);

    private static ElectionCalendar CalendarOf(GameWorld world) => ElectionCalendar.Of(world.Tables.Get<GameConfigData>())!;

    /// <summary>
    /// Worked out from the clock each time, so requests are judged by the current period even if
    /// UpdatePeriod hasn't run since it changed.
    /// </summary>
    private static ENationOfficialState PeriodOf(GameWorld world) => CalendarOf(world).PeriodOf(world.Now.DateTime);

    /// <summary>Starts and decides the elections that are due.</summary>
    private static void UpdatePeriod(GameWorld world)
    {
        // Travellers and rankings compare the honour of the week, so a due reset comes first.
        // StartWeek passes over nations whose week is current, so repeated calls do no harm.
        Citizens.StartWeek(world);
        ENationOfficialState period = PeriodOf(world);
        int election = CalendarOf(world).LatestOf(world.Now.DateTime);
        foreach (Nation nation in Nation.All(world))
        {
            if (nation.Election != election)
            {
                // A new world that starts in the middle of an election holds the one before, too.
                if (nation.Election == 0 && period != ENationOfficialState.NATION_OFFICIAL_idl)
                    StartElection(world, nation, election - DaysPerWeek);
                // Catches up on an election that wasn't decided in time, before StartElection
                // clears its candidates. Without candidates, deciding would only empty the
                // offices.
                if (!nation.IsDecided && nation.Candidates.Count > 0)
                    Decide(world, nation);
                StartElection(world, nation, election);
            }
            // This can run several times in one voting period; nation.Voted keeps travellers from
            // voting twice. During the application period, neither branch applies.
            if (period == ENationOfficialState.NATION_OFFICIAL_vote)
                LetTravellersVote(world, nation, isLast: false);
            else if (period == ENationOfficialState.NATION_OFFICIAL_idl && !nation.IsDecided)
                Decide(world, nation);
        }
        // Comes after both nations are up to date, since the vote count depends on the nation's
        // current election.
        foreach (Player player in world.Players)
        {
            UpdateVoteCount(player);
            SendPeriod(player);
        }
    }

    private static void StartElection(GameWorld world, Nation nation, int election)
    {
        (nation.Election, nation.Voted, nation.IsDecided) = (election, 0, false);
        nation.Candidates.Clear();
        // Up to four random travellers stand, so there can be a choice even if no player applies.
        // Players join the same list through Apply.
        Player[] travellers = [.. nation.People(world).Where(static role => role.Traveller is not null)];
        Random.Shared.Shuffle(travellers);
        nation.Candidates.AddRange(travellers.Take(TravellerCandidates).Select(static role => new Candidate { Uid = role.Uid }));
    }

    /// <summary>
    /// Travellers who aren't candidates vote: two thirds of them at the beginning, the others at the end. Each compares a few candidates
    /// and votes for the one with the most honour.
    /// </summary>
    private static void LetTravellersVote(GameWorld world, Nation nation, bool isLast)
    {
        Player[] voters = [.. nation.People(world)
            .Where(role => role.Traveller is not null && !nation.Candidates.Exists(candidate => candidate.Uid == role.Uid))];
        // With 10 voters, 6 votes are cast at first and the other 4 at the end. A single voter
        // waits for the end, as 1 * 2 / 3 is 0.
        int due = isLast ? voters.Length : voters.Length * 2 / 3;
        for (; nation.Voted < due; nation.Voted++)
        {
            // Shuffles a copy, so the nation's own list keeps its order. The shuffle also settles
            // ties, as MaxBy takes the first of equals.
            Candidate[] candidates = [.. nation.Candidates];
            Random.Shared.Shuffle(candidates);
            if (candidates.Take(CandidatesCompared).MaxBy(candidate => HonourOf(world, candidate)) is { } best)
                best.Votes++;
        }
    }

    /// <summary>
    /// A candidate whose role no longer exists gets -1 and so loses even to one with no honour.
    /// </summary>
    private static int HonourOf(GameWorld world, Candidate candidate) =>
        world.Role(candidate.Uid)?.Get(ObjPropDefine.CurCampValue, 0) ?? -1;

    /// <summary>
    /// Leaves out candidates without a role, which is why callers can use the roles without a null
    /// check. Honour only breaks ties: 7 votes with 0 honour rank above 5 votes with 300.
    /// </summary>
    private static Candidate[] RankCandidates(GameWorld world, Nation nation) =>
        [.. nation.Candidates.Where(candidate => world.Role(candidate.Uid) is not null)
            .OrderByDescending(static candidate => candidate.Votes)
            .ThenByDescending(candidate => HonourOf(world, candidate))];

    /// <summary>Decides an election. Candidates and former officials who have no office now get a letter.</summary>
    private static void Decide(GameWorld world, Nation nation)
    {
        // Must be collected before AppointWinners replaces the officials. Union drops duplicates,
        // so an official who stood again gets at most one letter.
        long[] concerned = [.. nation.Officials.Values.Union(nation.Candidates.Select(static candidate => candidate.Uid))];
        Player? king = nation.Holder(world, Nation.King);
        AppointWinners(world, nation);

        // A new king doesn't keep the notice of the previous king.
        if (nation.Holder(world, Nation.King) != king)
            (nation.Notice, nation.NoticeUntil) = ("", 0);
        foreach (Player role in concerned.Select(world.Role).OfType<Player>().Where(static role => Nation.PostOf(role) == 0))
            Letters.Send(role, "letter_no_office", $"letter_no_office_text,{nation.Holder(world, Nation.King)?.Name}");
    }

    private static void AppointWinners(GameWorld world, Nation nation)
    {
        // The remaining votes have to be in before the candidates are ranked.
        LetTravellersVote(world, nation, isLast: true);
        nation.IsDecided = true;
        nation.Vacant.Clear();
        Player[] winners = [.. RankCandidates(world, nation).Select(candidate => world.Role(candidate.Uid)!)];
        // All offices are emptied first. Otherwise, if the holder of a lower office became king,
        // filling that lower office afterwards would treat the new king as its former holder and
        // set his post to 0.
        for (int post = 1; post <= Nation.King; post++)
            nation.Appoint(world, post, null);
        // Rank 0 becomes king, rank 1 gets King - 1. With too few winners, the remaining offices
        // stay vacant.
        for (int rank = 0; rank < Nation.King - AppointedOfficials && rank < winners.Length; rank++)
            nation.Appoint(world, Nation.King - rank, winners[rank]);

        // A player who is king appoints the other officials personally.
        if (winners is not [{ Traveller: not null }, ..])
            return;
        // Picked after the winners have their offices, so that none of them is chosen again. The
        // one with the most honour gets office 2, the next office 1.
        Player[] trusted = [.. nation.People(world)
            .Where(static role => Nation.PostOf(role) == 0)
            .OrderByDescending(static role => role.Get(ObjPropDefine.CurCampValue, 0)).Take(AppointedOfficials)];
        for (int i = 0; i < trusted.Length; i++)
            nation.Appoint(world, AppointedOfficials - i, trusted[i]);
    }

    /// <summary>
    /// VoteNum is 1 after voting and 0 before. It only mirrors the ballot, so it is set again
    /// whenever the ballot or the election changes.
    /// </summary>
    private static void UpdateVoteCount(Player player) =>
        player.Set(ObjPropDefine.VoteNum, player.Notes<Ballot>().Election == Nation.Of(player).Election ? 1 : 0);

    private static bool IsCandidate(Player player) => Nation.Of(player).Candidates.Exists(candidate => candidate.Uid == player.Uid);

    private static void SendApplication(Player player)
    {
        // The first number tells whether applications are open to the player, the second whether
        // the player already stands.
        if (Citizens.HasChosen(player) && PeriodOf(player.World) == ENationOfficialState.NATION_OFFICIAL_apply)
            Officials.Send(player, SC_NATION_OFFICIAL_MODULE_self_apply_state, 1, IsCandidate(player) ? 1 : 0);
        else
            Officials.Send(player, SC_NATION_OFFICIAL_MODULE_self_apply_state, 0, 0);
    }

    private static void SendCandidates(Player player)
    {
        Player[] ranked = [.. RankCandidates(player.World, Nation.Of(player)).Select(candidate => player.World.Role(candidate.Uid)!)];
        // After the count come six values per candidate, in order of rank, which starts at 1.
        Officials.Send(player, SC_NATION_OFFICIAL_MODULE_apply_info, [1, 1, ranked.Length, .. ranked.SelectMany((role, index) => (object[])
            [index + 1, new WideStr(role.Name), VotesOf(role), new WideStr(role.Guild), role.Level, role.Career])]);
    }

    private static int VotesOf(Player role) => Nation.Of(role).Candidates.Find(candidate => candidate.Uid == role.Uid)?.Votes ?? 0;

    private static void Apply(Player player)
    {
        bool canApply = Citizens.HasChosen(player) && !IsCandidate(player)
            && PeriodOf(player.World) == ENationOfficialState.NATION_OFFICIAL_apply;
        // Gold is only taken if canApply holds, as && stops before the payment otherwise.
        bool hasApplied = canApply && Purse.Change(player, Currency.Gold, -player.World.Constant("OfficialApplyCost"));
        if (hasApplied)
            Nation.Of(player).Candidates.Add(new Candidate { Uid = player.Uid });
        else
            SendRefusal(player, ENationOfficialState.NATION_OFFICIAL_apply, "election_stand_late");
        // Tells the two failures apart: APPLY_OFFICIAL_FAIL if only the payment failed,
        // APPLY_OFFICIAL_CANT if the player wasn't allowed to apply.
        Officials.Send(player, SC_NATION_OFFICIAL_MODULE_apply_result,
            hasApplied ? EResultType.SUCCEED : canApply ? EResultType.APPLY_OFFICIAL_FAIL : EResultType.APPLY_OFFICIAL_CANT);
        SendApplication(player);
    }

    private static void Vote(Player player, string name)
    {
        Nation nation = Nation.Of(player);
        // The name must belong to a candidate of the voter's own nation. Every failed check gets
        // the same answer.
        if (!Citizens.HasChosen(player) || PeriodOf(player.World) != ENationOfficialState.NATION_OFFICIAL_vote
            || player.Notes<Ballot>().Election == nation.Election
            || player.World.Role(name) is not { } other
            || nation.Candidates.Find(candidate => candidate.Uid == other.Uid) is not { } chosen)
        {
            SendRefusal(player, ENationOfficialState.NATION_OFFICIAL_vote, "election_vote_late");
            Officials.Send(player, SC_NATION_OFFICIAL_MODULE_vote_result, EResultType.FAIL, new WideStr(""), 0);
            return;
        }
        player.Notes<Ballot>().Election = nation.Election;
        chosen.Votes++;
        UpdateVoteCount(player);
        Officials.Send(player, SC_NATION_OFFICIAL_MODULE_vote_result, EResultType.SUCCEED, new WideStr(other.Name), chosen.Votes);
    }

    /// <summary>Clients have no text for a refusal. The period may have ended while the player was confirming.</summary>
    private static void SendRefusal(Player player, ENationOfficialState period, string tooLate)
    {
        // Only a wrong period adds the text about being late; a second vote within the period, for
        // example, doesn't.
        if (PeriodOf(player.World) != period)
            Refusals.Note(player, tooLate);
        Refusals.ShowNow(player);
    }
}
