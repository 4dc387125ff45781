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

/// <summary>A ladder of all who fight in the ring. Who beats somebody above him takes his place, and each evening the places pay.</summary>
internal sealed class Arena : IFeature
{
    public const string List = "arena_rank_list";

    private const int Ring = 601;
    private const int Rest = 216;
    private const int Candidates = 3;
    private const int MostRemembered = 20;
    private const int Won = 0;
    private const int Lost = 1;

    private static readonly TimeSpan s_betweenFights = TimeSpan.FromMinutes(2);

    /// <summary>Everybody's lasting number, the best first.</summary>
    private sealed class Ladder
    {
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

    /// <summary>What the arena knows of a role; the latest fight comes first.</summary>
    private sealed class Standing
    {
        public int Used { get; set; }

        /// <summary>He has given one of today's fights for one that isn't decided yet.</summary>
        public bool IsFighting { get; set; }

        public int Best { get; set; }
        public bool HasNews { get; set; }
        public List<Fight> Fights { get; } = [];
    }

    /// <summary>Who was offered to him last: he can challenge nobody else.</summary>
    private sealed class Offered
    {
        public Player[] Roles { get; set; } = [];
    }

    public void Register(FeatureTable features)
    {
        void On(ArenaC2SMsg about, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, about, answer);

        features.Ranks.Declare(List, static role => PlaceOf(role) is > 0 and var place ? int.MaxValue - place : 0);
        features.OnStart(static world =>
        {
            Fill(world);
            world.EveryDay(new TimeOnly(Terms(world).RankRewardTime, 0), () => Pay(world));
        });
        features.OnNewDay(static player =>
        {
            player.Notes<Standing>().Used = 0;

            // What he has bought is forgotten by then, too.
            if (player.SeesOthers)
                player.World.After(TimeSpan.Zero, () => TellOwn(player));
        });
        features.OnArriving(static player =>
        {
            // The server has forgotten his fight, as one's own does with each end of the game: he may try again, and at once.
            Standing standing = player.Notes<Standing>();
            if (!standing.IsFighting || player.Home?.Run is ArenaFight)
                return;
            (standing.IsFighting, standing.Used) = (false, Math.Max(0, standing.Used - 1));
            CoolDowns.Clear(player, Rest);
        });
        features.OnReady(static player =>
        {
            if (player.Notes<Standing>().HasNews)
                Tell(player, ARENA_S2C_FIGHT_RESULT_CHANGE_TIP);
        });
        On(ARENA_C2S_QUERY_SELF_INFO, static (player, _) => TellOwn(player));
        On(ARENA_C2S_GET_CANDIDATE, static (player, _) => Offer(player));
        On(ARENA_C2S_CHALLENGE_SOMEONE, static (player, request) => Challenge(player, request.Text()));
        On(ARENA_C2S_GIVE_UP, static (player, _) => GiveUp(player));
        On(ARENA_C2S_CHALLENGE_CLEAR_CD, static (player, _) =>
        {
            if (CoolDowns.Left(player, Rest) > TimeSpan.Zero && Purse.Change(player, Currency.TradeSilver, -Terms(player.World).ClearCDFee))
                CoolDowns.Clear(player, Rest);
        });
        On(ARENA_C2S_REQUEST_FIGHT_RESULT, static (player, _) => TellFights(player));
        MoreTimes.Sell(features, VIP_BUY_CHALLENGE, static player => Functions.IsOpen(player, "Arena"),
            static player => Tell(player, ARENA_S2C_BUY_CHANCE_SUCCESS, TotalOf(player)));
    }

    private static ArenaTpl Terms(GameWorld world) => world.Tables.Get<ArenaData>().Find(1)!;

    private static int TotalOf(Player player) => Terms(player.World).FreeChance + MoreTimes.Of(player, VIP_BUY_CHALLENGE);

    /// <summary>From 1; 0 for somebody who has never won his way onto the ladder.</summary>
    private static int PlaceOf(Player role) => role.World.Notes<Ladder>().Places.IndexOf(role.Uid) + 1;

    /// <summary>Travellers hold all places at first, by their strength. Who has come later stands below.</summary>
    private static void Fill(GameWorld world)
    {
        List<long> places = world.Notes<Ladder>().Places;
        places.RemoveAll(uid => world.Role(uid) is null);
        places.AddRange(world.Roles.Where(role => role.Traveller is not null && !places.Contains(role.Uid))
            .OrderByDescending(static role => role.Level)
            .ThenBy(static role => role.Uid)
            .Select(static role => role.Uid).ToArray());
    }

    /// <summary>Shows three who stand above the player, near enough to be beaten. The best three see one another.</summary>
    private static void Offer(Player player)
    {
        List<long> places = player.World.Notes<Ladder>().Places;
        int place = PlaceOf(player) is > 0 and var own ? own : places.Count + 1;
        int last = Math.Max(Candidates, place - 1), first = Math.Max(1, Math.Min(last - Candidates + 1, place * 3 / 4));
        int[] chosen = [.. Enumerable.Range(first, last - first + 1)];
        Random.Shared.Shuffle(chosen);
        Player[] roles = [.. chosen.Select(one => player.World.Role(places.ElementAtOrDefault(one - 1))).OfType<Player>().Take(Candidates)
            .Select(role => Company.InRing(role, player))];
        player.State<Offered>().Roles = roles;
        Tell(player, ARENA_S2C_REV_CANDIDATE_INFO, [roles.Length, 0, .. roles.SelectMany(static role => (object[])
        [
            PlaceOf(role), $"{role.Uid}", 0, role.Name, role.Job, role.Sex, role.Nation, role.Power, role.Level, 0,
            role.Get(ObjPropDefine.PropCloth, ""), role.Get(ObjPropDefine.PropWeapon, ""), 0, role.Get(ObjPropDefine.PropResource, ""),
            0, 0, 0,
        ])]);
    }

    private static void Challenge(Player player, string name)
    {
        Standing standing = player.Notes<Standing>();
        if (Prison.Yard.Refuses(player))
            return;
        if (!Company.IsFree(player) || Fighting.IsFighting(player))
        {
            Notices.Tell(player, "arena_not_now");
            return;
        }
        if (!Functions.IsOpen(player, "Arena") || CoolDowns.Refuses(player, Rest))
            return;
        if (standing.Used >= TotalOf(player))
        {
            Refusals.Note(player, "sys_info_arena_110");
            return;
        }
        if (player.State<Offered>().Roles.FirstOrDefault(role => role.Name == name) is not { } other || other == player)
            return;
        standing.Used++;
        standing.IsFighting = true;
        CoolDowns.Start(player, Rest, s_betweenFights);
        Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_ARENA);
        new ArenaFight(player.World, player.World.Open(Ring)!, other).Join(player, 1);
    }

    /// <summary>In the fight, he has lost it; after it, he needn't wait.</summary>
    private static void GiveUp(Player player)
    {
        if (player.Scene?.Run is not ArenaFight fight)
            return;
        if (fight.IsOver)
            player.GoBack();
        else
            fight.Lose(player);
    }

    private static void TellOwn(Player player) => Tell(player, ARENA_S2C_REV_SELF_INFO,
        player.Notes<Standing>().Used, TotalOf(player), PlaceOf(player), player.Power, Purse.Of(player, Currency.BattleSoul), List);

    private static void TellFights(Player player)
    {
        Standing standing = player.Notes<Standing>();
        standing.HasNews = false;
        Tell(player, ARENA_S2C_REV_FIGHT_RESULT_DATA, [standing.Fights.Count, .. standing.Fights.SelectMany(static fight => (object[])
            [fight.IsWon ? Won : Lost, new WideStr(fight.Enemy), fight.Before, fight.After, fight.Time])]);
    }

    /// <summary>Each evening, to everybody who has a place.</summary>
    private static void Pay(GameWorld world)
    {
        foreach (Player player in world.Roles.Where(static role => role.Traveller is null).ToArray())
        {
            int place = PlaceOf(player);
            if (place > 0
                && world.Tables.Get<RankRewardData>().GetRankArrayByType(0)
                    .Find(row => place >= row.LowerRank && place <= row.UpperRank) is { } row)
                Letters.Send(player, "letter_arena", $"letter_arena_text,{place}",
                    string.Join(',', row.itemIDs.Zip(row.itemCnt, static (id, count) => $"{id}:{count}")));
        }
    }

    private static void Tell(Player player, ArenaS2CMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG, [about, .. values]);

    /// <summary>A player fights the double of somebody who may be anywhere.</summary>
    private sealed class ArenaFight(GameWorld world, Scene scene, Player other)
        : RingFight(world, scene, TimeSpan.FromSeconds(5), TimeSpan.FromSeconds(90))
    {
        private object[] _result = [];

        protected override void OnStage(int stage) => EnlistDouble(other, 2);

        protected override void OnDecided()
        {
            if (Ranks.First(static one => one.Side == 1).Fighter is not { } player)
                return;
            bool isWon = Winner == 1;
            (int before, int enemyBefore) = (PlaceOf(player), PlaceOf(other));
            if (isWon && enemyBefore > 0 && (before == 0 || before > enemyBefore))
                Swap(player, before, enemyBefore);
            int after = PlaceOf(player);
            Standing standing = player.Notes<Standing>();
            standing.IsFighting = false;
            int best = standing.Best;
            bool isBest = isWon && after > 0 && (best == 0 || after < best);
            if (isBest)
                standing.Best = after;
            Note(player, isWon, other, before, after);
            Note(other, !isWon, player, enemyBefore, PlaceOf(other));
            other.Notes<Standing>().HasNews = true;
            Tell(other, ARENA_S2C_FIGHT_RESULT_CHANGE_TIP);

            int experience = (isWon ? 40 : 15) * player.Level;
            string soul = $"CapitalBattleSoul:{(isWon ? 20 : 8)}",
                record = isBest ? $"CapitalBindGold:{(best == 0 ? 5 : Math.Clamp(best - after, 1, 20))}" : "";
            Experience.Gain(player, experience);
            Awards.Give(player, record.Length > 0 ? $"{soul},{record}" : soul, "letter_arena_fight");
            _result = [isWon ? Won : Lost, experience, soul, before, after, best, record, ""];
        }

        protected override void TellCount(Player player, int seconds) => Tell(player, ARENA_S2C_COUNTDOWN_BEFORE_FIGHT, seconds);

        protected override void TellFight(Player player, int seconds) => Tell(player, ARENA_S2C_FIGHT, seconds);

        protected override void TellEnd(Player player) => Tell(player, ARENA_S2C_CHALLENGE_END, _result);

        /// <summary>Who had no place yet moves all others down by one.</summary>
        private void Swap(Player player, int before, int enemyBefore)
        {
            List<long> places = World.Notes<Ladder>().Places;
            if (before == 0)
                places.Insert(enemyBefore - 1, player.Uid);
            else
                (places[before - 1], places[enemyBefore - 1]) = (places[enemyBefore - 1], places[before - 1]);
        }

        private void Note(Player role, bool isWon, Player enemy, int before, int after)
        {
            List<Fight> fights = role.Notes<Standing>().Fights;
            fights.Insert(0, new Fight { IsWon = isWon, Enemy = enemy.Name, Before = before, After = after, Time = World.Seconds });
            if (fights.Count > MostRemembered)
                fights.RemoveAt(MostRemembered);
        }
    }
}
