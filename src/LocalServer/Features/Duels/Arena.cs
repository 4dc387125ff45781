/*
 * Runs a ladder of role ids in which the place in the list is the rank. OfferCandidates stores the
 * roles that a player may pick, Challenge checks one and starts an ArenaFight, and the fight's
 * OnDecided changes the ladder, both roles' standings and the rewards. The ladder is kept in the
 * world's notes, a role's standing in its own notes, and the latest candidates in its state.
 * FillRanking runs at the start of the world, before the daily awards are scheduled.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.ArenaC2SMsg;
using static Orrin.Data.Protocol.MessageDefine.ArenaS2CMsg;
using static Orrin.Data.Protocol.MessageDefine.ShopBuyCountType;

namespace Orrin.LocalServer.Features.Duels;

/// <summary>
/// The arena, where players fight for ranks. A player who beats a higher-ranked role takes its rank. Ranks bring daily awards.
/// </summary>
internal sealed class Arena : IFeature
{
    public const string List = "arena_rank_list";

    private const int RingScene = 601;
    private const int CooldownId = 216;
    private const int CandidateCount = 3;
    private const int MaxRecordedFights = 20;
    /// <summary>
    /// Won and Lost are sent to the client, both in the list of fights and in the result at the end
    /// of one.
    /// </summary>
    private const int Won = 0;
    private const int Lost = 1;

    private static readonly TimeSpan s_cooldown = TimeSpan.FromMinutes(2);

    /// <summary>The ids of all ranked roles, the best first.</summary>
    private sealed class Ladder
    {
        /// <summary>
        /// Index 0 is rank 1. Ranks are not stored anywhere else as the current place, so inserting
        /// or removing an id shifts the rank of all roles below it.
        /// </summary>
        public List<long> Places { get; } = [];
    }

    private sealed class Fight
    {
        public bool IsWon { get; set; }
        public string Enemy { get; set; } = "";
        public int Before { get; set; }
        public int After { get; set; }
        public long Time { get; set; }
    }

    /// <summary>A role's results, the latest fight first.</summary>
    private sealed class Standing
    {
        /// <summary>
        /// Fights counted today, compared with FightsPerDay. A new day sets it to 0.
        /// </summary>
        public int Used { get; set; }

        /// <summary>A fight has started and not ended.</summary>
        public bool IsFighting { get; set; }

        /// <summary>
        /// The best rank held after a won fight; 0 until there is one.
        /// </summary>
        public int Best { get; set; }
        /// <summary>
        /// Set when somebody else has fought this role's double. The tip is repeated on each scene
        /// load until the role asks for its fights.
        /// </summary>
        public bool HasNews { get; set; }
        public List<Fight> Fights { get; } = [];
    }

    /// <summary>The latest candidates. The player can only challenge these.</summary>
    private sealed class CandidateState
    {
        public Player[] Roles { get; set; } = [];
    }

    public void Register(FeatureTable features)
    {
        void On(ArenaC2SMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, message, handler);

        // Turns the rank into a score that is higher for better places: rank 1 gives int.MaxValue
        // - 1, rank 2 one less. Roles without a rank score 0.
        features.Rankings.Add(List, static role => RankOf(role) is > 0 and var rank ? int.MaxValue - rank : 0);
        features.OnStart(static world =>
        {
            FillRanking(world);
            world.EveryDay(new TimeOnly(ArenaRow(world).RankRewardTime, 0), () => SendAwards(world));
        });
        features.OnNewDay(static player =>
        {
            player.Notes<Standing>().Used = 0;

            // Sent when all features have begun the new day.
            if (player.HasLoadedScene)
                player.World.After(TimeSpan.Zero, () => SendStanding(player));
        });
        features.OnEntering(static player =>
        {
            // A fight doesn't survive a restart of the server. It doesn't count then, and there is no cooldown.
            Standing standing = player.Notes<Standing>();
            // A player whose last scene still belongs to an arena fight keeps the attempt.
            // Otherwise it is given back, but not below 0, because a new day may have reset the
            // count in the meantime.
            if (!standing.IsFighting || player.LastScene?.Run is ArenaFight)
                return;
            (standing.IsFighting, standing.Used) = (false, Math.Max(0, standing.Used - 1));
            Cooldowns.Clear(player, CooldownId);
        });
        features.OnSceneLoaded(static player =>
        {
            if (player.Notes<Standing>().HasNews)
                Send(player, ARENA_S2C_FIGHT_RESULT_CHANGE_TIP);
        });
        On(ARENA_C2S_QUERY_SELF_INFO, static (player, _) => SendStanding(player));
        On(ARENA_C2S_GET_CANDIDATE, static (player, _) => OfferCandidates(player));
        On(ARENA_C2S_CHALLENGE_SOMEONE, static (player, request) => Challenge(player, request.Text()));
        On(ARENA_C2S_GIVE_UP, static (player, _) => GiveUp(player));
        On(ARENA_C2S_CHALLENGE_CLEAR_CD, static (player, _) =>
        {
            // The fee is charged only while a cooldown is running, and the cooldown is cleared
            // only if the payment succeeds.
            if (Cooldowns.Remaining(player, CooldownId) > TimeSpan.Zero
                && Purse.Change(player, Currency.TradeSilver, -ArenaRow(player.World).ClearCDFee))
                Cooldowns.Clear(player, CooldownId);
        });
        On(ARENA_C2S_REQUEST_FIGHT_RESULT, static (player, _) => SendFights(player));
        ExtraTurns.Sell(features, VIP_BUY_CHALLENGE, static player => Functions.IsUnlocked(player, "Arena"),
            static player => Send(player, ARENA_S2C_BUY_CHANCE_SUCCESS, FightsPerDay(player)));
    }

    private static ArenaTpl ArenaRow(GameWorld world) => world.Tables.Get<ArenaData>().Find(1)!;

    /// <summary>
    /// Free fights from the table plus those bought today, so a purchase raises the limit and
    /// leaves the used count alone.
    /// </summary>
    private static int FightsPerDay(Player player) => ArenaRow(player.World).FreeChance + ExtraTurns.BoughtToday(player, VIP_BUY_CHALLENGE);

    /// <summary>From 1; 0 for roles without a rank.</summary>
    private static int RankOf(Player role) => role.World.Notes<Ladder>().Places.IndexOf(role.Uid) + 1;

    /// <summary>Removes roles that don't exist any more, and adds travellers without a rank at the end, by their level.</summary>
    private static void FillRanking(GameWorld world)
    {
        List<long> ranking = world.Notes<Ladder>().Places;
        // Removing ids closes the gaps, so the roles below move up.
        ranking.RemoveAll(uid => world.Role(uid) is null);
        // ToArray finishes the query, which looks into the ranking, before the ranking grows.
        // Equal levels are ordered by id, which keeps the result the same from run to run.
        ranking.AddRange(world.Roles.Where(role => role.Traveller is not null && !ranking.Contains(role.Uid))
            .OrderByDescending(static role => role.Level)
            .ThenBy(static role => role.Uid)
            .Select(static role => role.Uid).ToArray());
    }

    /// <summary>
    /// Offers three random candidates who rank a little higher than the player. The best three see one another, and themselves.
    /// </summary>
    private static void OfferCandidates(Player player)
    {
        List<long> ranking = player.World.Notes<Ladder>().Places;
        // A player without a rank counts as standing just below the last place.
        int rank = RankOf(player) is > 0 and var own ? own : ranking.Count + 1;
        // The window runs from about three quarters of the rank to the place just above, and is at
        // least three wide. Rank 20 gives 15 to 19; rank 8 gives 5 to 7, since 6 would leave only
        // two; rank 2 gives 1 to 3.
        int last = Math.Max(CandidateCount, rank - 1), first = Math.Max(1, Math.Min(last - CandidateCount + 1, rank * 3 / 4));
        int[] ranks = [.. Enumerable.Range(first, last - first + 1)];
        Random.Shared.Shuffle(ranks);
        // Ids without a role are dropped before three are taken, so a short ladder can offer fewer
        // than three.
        Player[] roles =
            [.. ranks.Select(number => player.World.Role(ranking.ElementAtOrDefault(number - 1))).OfType<Player>().Take(CandidateCount)
            .Select(role => Opponents.ScaleForRing(role, player))];
        player.State<CandidateState>().Roles = roles;
        // The message has the number of roles, a 0, and then a block of 17 values for each role,
        // in this fixed order.
        Send(player, ARENA_S2C_REV_CANDIDATE_INFO, [roles.Length, 0, .. roles.SelectMany(static role => (object[])
        [
            RankOf(role), $"{role.Uid}", 0, role.Name, role.Career, role.Sex, role.Nation, role.Power, role.Level, 0,
            role.Get(ObjPropDefine.PropCloth, ""), role.Get(ObjPropDefine.PropWeapon, ""), 0, role.Get(ObjPropDefine.PropResource, ""),
            0, 0, 0,
        ])]);
    }

    /// <summary>
    /// All refusals come before the first change, so a refused challenge costs neither an attempt
    /// nor a cooldown.
    /// </summary>
    private static void Challenge(Player player, string name)
    {
        Standing standing = player.Notes<Standing>();
        if (Prison.JailTerms.Refuses(player))
            return;
        if (!Opponents.IsFree(player) || Fighting.IsFighting(player))
        {
            Notices.Show(player, "arena_not_now");
            return;
        }
        if (!Functions.IsUnlocked(player, "Arena") || Cooldowns.Refuses(player, CooldownId))
            return;
        if (standing.Used >= FightsPerDay(player))
        {
            Refusals.Note(player, "sys_info_arena_110");
            return;
        }
        // The name is looked up only among the latest candidates. The best three can find
        // themselves there, hence the check against the player.
        if (player.State<CandidateState>().Roles.FirstOrDefault(role => role.Name == name) is not { } other || other == player)
            return;
        // The attempt is counted at the start, not at the end. IsFighting must be set with it, as
        // it is what lets a broken-off fight be refunded on entering.
        standing.Used++;
        standing.IsFighting = true;
        Cooldowns.Start(player, CooldownId, s_cooldown);
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_ARENA);
        new ArenaFight(player.World, player.World.OpenCopy(RingScene)!, other).Join(player, 1);
    }

    /// <summary>Gives up a running fight, or leaves after its end.</summary>
    private static void GiveUp(Player player)
    {
        if (player.Scene?.Run is not ArenaFight fight)
            return;
        if (fight.IsOver)
            player.ReturnFromRun();
        else
            fight.Lose(player);
    }

    private static void SendStanding(Player player) => Send(player, ARENA_S2C_REV_SELF_INFO,
        player.Notes<Standing>().Used, FightsPerDay(player), RankOf(player), player.Power, Purse.BalanceOf(player, Currency.BattleSoul),
        List);

    private static void SendFights(Player player)
    {
        Standing standing = player.Notes<Standing>();
        // Asking for the list counts as reading the news, so the tip stops.
        standing.HasNews = false;
        Send(player, ARENA_S2C_REV_FIGHT_RESULT_DATA, [standing.Fights.Count, .. standing.Fights.SelectMany(static fight => (object[])
            [fight.IsWon ? Won : Lost, new WideStr(fight.Enemy), fight.Before, fight.After, fight.Time])]);
    }

    /// <summary>Sends the daily awards for ranks.</summary>
    private static void SendAwards(GameWorld world)
    {
        // Travellers hold places in the ladder but get no letters.
        foreach (Player player in world.Roles.Where(static role => role.Traveller is null).ToArray())
        {
            int rank = RankOf(player);
            // Both bounds of a row are inclusive. Ranks that no row covers get no letter.
            if (rank > 0
                && world.Tables.Get<RankRewardData>().GetRankArrayByType(0)
                    .Find(row => rank >= row.LowerRank && rank <= row.UpperRank) is { } row)
                Letters.Send(player, "letter_arena", $"letter_arena_text,{rank}",
                    string.Join(',', row.itemIDs.Zip(row.itemCnt, static (id, count) => $"{id}:{count}")));
        }
    }

    private static void Send(Player player, ArenaS2CMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG, [message, .. values]);

    /// <summary>A player fights the double of another role, which needn't be online.</summary>
    private sealed class ArenaFight(GameWorld world, Scene scene, Player other)
        : RingFight(world, scene, TimeSpan.FromSeconds(5), TimeSpan.FromSeconds(90))
    {
        /// <summary>
        /// Filled by OnDecided and sent by SendEnd, so the outcome must be worked out before the
        /// end is announced.
        /// </summary>
        private object[] _result = [];

        protected override void OnStageStart(int stage) => EnlistDouble(other, 2);

        /// <summary>
        /// Side 1 is the player, who joined with that number in Challenge. Ranks are read here and
        /// not at the challenge, since other fights may have moved both roles. The ranks before
        /// must be taken ahead of TakeRank and the ranks after behind it, because the records and
        /// rewards need both.
        /// </summary>
        protected override void OnDecided()
        {
            if (Ranking.First(static score => score.Side == 1).Player is not { } player)
                return;
            bool isWon = Winner == 1;
            (int before, int enemyBefore) = (RankOf(player), RankOf(other));
            // The ladder changes only if the player has no rank or stands below the other role.
            // Beating a lower role, or losing, moves nobody.
            if (isWon && enemyBefore > 0 && (before == 0 || before > enemyBefore))
                TakeRank(player, before, enemyBefore);
            int after = RankOf(player);
            Standing standing = player.Notes<Standing>();
            standing.IsFighting = false;
            int best = standing.Best;
            // Any win that leaves the player with a rank sets the first best; later ones must be
            // strictly better, that is, a smaller number.
            bool isBest = isWon && after > 0 && (best == 0 || after < best);
            if (isBest)
                standing.Best = after;
            RecordFight(player, isWon, other, before, after);
            // The same fight is written for the other role with the outcome turned round and its
            // own ranks.
            RecordFight(other, !isWon, player, enemyBefore, RankOf(other));
            other.Notes<Standing>().HasNews = true;
            Send(other, ARENA_S2C_FIGHT_RESULT_CHANGE_TIP);

            int experience = (isWon ? 40 : 15) * player.Level;
            // The first best brings 5, later ones the number of places gained, up to 20: from 40
            // to 35 gives 5, from 40 to 10 gives 20. The old best is used here and in the result,
            // although the standing already holds the new one.
            string soulAward = $"CapitalBattleSoul:{(isWon ? 20 : 8)}",
                recordAward = isBest ? $"CapitalBindGold:{(best == 0 ? 5 : Math.Clamp(best - after, 1, 20))}" : "";
            Experience.Gain(player, experience);
            Awards.Give(player, recordAward.Length > 0 ? $"{soulAward},{recordAward}" : soulAward, "letter_arena_fight");
            _result = [isWon ? Won : Lost, experience, soulAward, before, after, best, recordAward, ""];
        }

        protected override void SendCountdown(Player player, int seconds) => Send(player, ARENA_S2C_COUNTDOWN_BEFORE_FIGHT, seconds);

        protected override void SendFightStart(Player player, int seconds) => Send(player, ARENA_S2C_FIGHT, seconds);

        protected override void SendEnd(Player player) => Send(player, ARENA_S2C_CHALLENGE_END, _result);

        /// <summary>
        /// Two ranked players swap their ranks. A player without a rank is inserted above the other one.
        /// </summary>
        private void TakeRank(Player player, int before, int enemyBefore)
        {
            // The caller makes sure that the other role has a rank. Beating rank 5 without a rank
            // inserts at index 4, and the loser drops to 6 with all below moving down one. From
            // rank 12, indexes 11 and 4 are swapped and no other role moves.
            List<long> ranking = World.Notes<Ladder>().Places;
            if (before == 0)
                ranking.Insert(enemyBefore - 1, player.Uid);
            else
                (ranking[before - 1], ranking[enemyBefore - 1]) = (ranking[enemyBefore - 1], ranking[before - 1]);
        }

        private void RecordFight(Player role, bool isWon, Player enemy, int before, int after)
        {
            List<Fight> fights = role.Notes<Standing>().Fights;
            fights.Insert(0, new Fight { IsWon = isWon, Enemy = enemy.Name, Before = before, After = after, Time = World.UnixTime });
            // One fight is added at a time, so removing the single entry past the limit, the
            // oldest, is enough.
            if (fights.Count > MaxRecordedFights)
                fights.RemoveAt(MaxRecordedFights);
        }
    }
}
