using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>The two nations gather supplies, hunt a beast and fight each other, each evening for half an hour.</summary>
internal sealed class AsuraBattles : IFeature
{
    private const int Scene = 703;

    public void Register(FeatureTable features)
    {
        var kind = new BattleKind(features, "asura", ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE, static world =>
            [new AsuraBattle(world, world.Open(Scene)!)], Tell) { Hours = ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE };
        features.OnOpens(ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE, world => kind.Begin(world), static _ => { });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE, CSAsuraBattle.CS_ASURA_BATTLE_ENTER, (player, _) => kind.Join(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE, CSAsuraBattle.CS_ASURA_BATTLE_EXIT,
            static (player, _) => BattleKind.Leave(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE,
            static (player, request) => (player.Scene?.Run as AsuraBattle)?.Answer(player, request));
    }

    /// <summary>Clients only have to know that it begins; how long it goes on stands in their calendar.</summary>
    private static void Tell(Player player, BattleNews news)
    {
        if (news.IsNew)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, SCAsuraBattle.SC_ASURA_BATTLE_START);
    }
}

/// <summary>
/// Each fighter carries supplies home, one load at a time, and drops half of it when he falls. What a nation has brought together makes it
/// stronger. In the first half a beast is there, which belongs to those who wound it most.
/// </summary>
internal sealed class AsuraBattle : Battle
{
    private const string Load = ObjPropDefine.AsuraCollectScore;
    private const string Beast = "asura_beast";
    private const string Store = "asura_store";
    private const int Soldiers = 8;
    private const int Carriers = 4;
    private const int Goal = 100;
    private const int OfBeast = 60;
    private const int ListLength = 10;
    private const int LastBattle = 3;
    private const float Reach = 9;

    private static readonly TimeSpan s_half = TimeSpan.FromMinutes(15);
    private static readonly TimeSpan s_way = TimeSpan.FromSeconds(20);
    private static readonly string[] s_supplies = ["asura_grain", "asura_steel"];

    /// <summary>What nations have brought together, up to the goal.</summary>
    private readonly int[] _stocks = [0, 0];

    private Fighter? _beast;
    private DateTimeOffset _carried;

    public AsuraBattle(GameWorld world, Scene scene) : base(world, scene, TimeSpan.FromSeconds(5), LeftOf(world))
        => scene.Set("AsuraBattleId", LastBattle);

    /// <summary>Clients call it AsuraCollectState.</summary>
    private enum Supply
    {
        Start,
        Ready,
        Fight,
    }

    protected override (int Kill, int Help) Worth => (5, 2);

    public override int SideFor(Player player) => player.Nation;

    /// <summary>A player gathers, hands in, buys, or asks for the ranks.</summary>
    public void Answer(Player player, Request request)
    {
        switch ((CSAsuraBattle)request.Int())
        {
            case CSAsuraBattle.CS_ASURA_BATTLE_COLLECTION:
                Gather(player, request.Id());
                break;
            case CSAsuraBattle.CS_ASURA_BATTLE_SUBMIT:
                HandIn(player);
                break;
            case CSAsuraBattle.CS_ASURA_BATTLE_BUY_BUFF:
                Buy(player, request.Text());
                break;
            case CSAsuraBattle.CS_ASURA_BATTLE_QUERY_RANK_LIST:
                Send(player, SCAsuraBattle.SC_ASURA_BATTLE_FIGHTINT_RANK_INFO, [PlaceOf(player), .. BestOf(1), .. BestOf(2)]);
                break;
        }
    }

    protected override void OnEnter(Player player)
    {
        player.Set(Load, 0);
        player.Set(ObjPropDefine.AsuraScore, ScoreOf(player)?.Points ?? 0);
        Count(player);
    }

    protected override void OnStage(int stage)
    {
        foreach (int side in (int[])[1, 2])
        {
            string half = side == 1 ? "south" : "north";
            World.Summon(s_supplies[0], Scene, World.PlaceOf($"asura_{half}_grain"));
            World.Summon(s_supplies[1], Scene, World.PlaceOf($"asura_{half}_steel"));
            World.Summon(Store, Scene, World.PlaceOf($"asura_{half}_store"));
            Muster(side, Soldiers, Level, number => OrderOf(side, number));
        }
        _carried = World.Now + s_way;
        if (Ends - World.Now <= s_half)
            return;
        _beast = (Fighter)World.Summon(Beast, Scene, World.PlaceOf("asura_ring"));
        (_beast as Monster)?.Grow(Level, health: 3);
        World.At(Ends - s_half, () =>
        {
            if (_beast is { IsDead: false } and { } bored)
                Scene.Remove(bored);
            _beast = null;
        });
    }

    protected internal override void OnReady(Player player)
    {
        TellNations(player);
        TellBeast(player);
        foreach (Supply reached in StagesOf(player.Nation))
            Strengthen(player, reached);
    }

    protected override void OnBeat()
    {
        // Soldiers carry something home, too.
        if (World.Now >= _carried)
        {
            _carried = World.Now + s_way;
            foreach (int nation in (int[])[1, 2])
                Stock(nation,
                    Ranks.Count(one => one.Side == nation && one.Fighter.Traveller is not null && !one.Fighter.IsDead) / Carriers);
        }

        // Their points stand over everybody's head.
        foreach (BattleScore one in Ranks)
        {
            if (one.Fighter.Get(ObjPropDefine.AsuraScore, 0) != one.Points)
                one.Fighter.Set(ObjPropDefine.AsuraScore, one.Points);
        }
        TellNews((PointsOf(1) + _stocks[0], PointsOf(2) + _stocks[1], _beast?.HP ?? 0), player =>
        {
            TellNations(player);
            TellBeast(player);
        });
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        base.OnFall(who, by);
        if (who == _beast)
        {
            int best = WoundsOf(1) >= WoundsOf(2) ? 1 : 2;
            Reward(best, OfBeast);
            _beast = null;
        }
        if (who is Player { IsPlayed: true } fallen)
        {
            fallen.Set(Load, fallen.Get(Load, 0) / 2);
            Count(fallen);
            if (OffersOf(World).Any(offer => !Has(fallen, offer[0])))
                Send(fallen, SCAsuraBattle.SC_ASURA_BATTLE_BUY_BUFF_TIP);
        }
        if (by?.Credited is { IsPlayed: true } killer)
            Count(killer);
    }

    protected internal override void OnLeave(Player player)
    {
        player.Set(Load, 0);
        foreach (Supply stage in (Supply[])[Supply.Ready, Supply.Fight])
            Buffs.Take(player, BlessingOf(stage));
        foreach (string[] offer in OffersOf(World))
            Buffs.Take(player, offer[0]);
        base.OnLeave(player);
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        object[] best = [.. ranks.Index().Take(ListLength)
            .SelectMany(static one => (object[])[one.Index + 1, new WideStr(one.Item.Fighter.Name), one.Item.Points])];
        List<RankRewardTpl> rewards = World.Tables.Get<RankRewardData>().GetRankArrayByType(2);
        foreach ((int index, BattleScore one) in ranks.Index().Where(static one => one.Item.Fighter.Traveller is null))
        {
            Player player = one.Fighter;
            string result = BattleKind.AwardsOf(World, one.Side == Winner ? "asura_win" : "asura_loss");
            string place = one.Points == 0 ? ""
                : rewards.Find(row => index + 1 >= row.LowerRank && index < row.UpperRank)?.CapitalReward ?? "";
            string awards = place.Length > 0 ? $"{result},{place}" : result;
            if (!BattleKind.Pay(player, this, ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE, awards))
                continue;
            Send(player, SCAsuraBattle.SC_ASURA_BATTLE_SETTLE_INFO,
                [PointsOf(1), PointsOf(2), index + 1, 0, place, result, best.Length / 3, .. best]);
        }
    }

    private static TimeSpan LeftOf(GameWorld world) =>
        Hours.Left(world, ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE) - TimeSpan.FromSeconds(5);

    private static void Send(Player player, SCAsuraBattle what, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, [what, .. values]);

    private IEnumerable<Supply> StagesOf(int nation) =>
        _stocks[nation - 1] >= Goal ? [Supply.Ready, Supply.Fight] : _stocks[nation - 1] >= Goal / 2 ? [Supply.Ready] : [];

    private void Gather(Player player, ObjectID id)
    {
        Body? pile = Scene.Bodies.FirstOrDefault(body => body.Id.Equals(id));
        int kind = Array.IndexOf(s_supplies, pile?.Get(ObjPropDefine.PropConfig, ""));
        if (kind < 0 || !HasBegun || player.Get(Load, 0) > 0 || player.Place.DistanceTo(pile!.Place) > Reach)
            return;

        // A nation that has enough needs the rest less.
        string worth = $"AsuraScore{(StagesOf(player.Nation).Contains(Supply.Fight) ? 'L' : 'H')}{kind + 1}";
        player.Set(Load, World.Constant(worth));
    }

    private void HandIn(Player player)
    {
        int load = player.Get(Load, 0);
        if (load == 0 || IsOver || ScoreOf(player) is not { } score
            || player.Place.DistanceTo(World.PlaceOf($"asura_{(player.Nation == 1 ? "south" : "north")}_store")) > Reach)
            return;
        player.Set(Load, 0);
        score.Points += load;
        Stock(player.Nation, load);
        Count(player);
        Send(player, SCAsuraBattle.SC_ASURA_BATTLE_SUBMIT_MATERIAL, load);
    }

    /// <summary>The blessings that are for sale during the battle: each with its currency and its price.</summary>
    private static IEnumerable<string[]> OffersOf(GameWorld world) =>
        (world.Tables.Get<GameConfigData>().GetTemplate("AsuraBuffs")?.Value ?? "").Split(',').Select(static offer => offer.Split(':'));

    private static bool Has(Player player, string buff) => player.Buffs.Exists(known => known.Rule.Id == buff);

    private void Buy(Player player, string buff)
    {
        if (OffersOf(World).FirstOrDefault(offer => offer[0] == buff) is not [_, var currency, var cost]
            || Has(player, buff)
            || !Purse.Pay(player, (Currency)int.Parse(currency, CultureInfo.InvariantCulture),
                long.Parse(cost, CultureInfo.InvariantCulture)))
            return;
        Buffs.Give(player, buff, player);
        Send(player, SCAsuraBattle.SC_ASURA_BATTLE_BUY_BUFF_SUC);
    }

    /// <summary>With half of what it needs a nation stands firmer, with all of it, it strikes harder.</summary>
    private void Stock(int nation, int amount)
    {
        Supply[] before = [.. StagesOf(nation)];
        _stocks[nation - 1] = Math.Min(Goal, _stocks[nation - 1] + amount);
        foreach (Supply reached in StagesOf(nation).Except(before))
        {
            foreach (Player player in Scene.Bodies.OfType<Player>().Where(player => player.Nation == nation).ToArray())
                Strengthen(player, reached);
        }
    }

    private static void Strengthen(Player player, Supply stage) => Buffs.Give(player, BlessingOf(stage), player);

    private static string BlessingOf(Supply stage) => $"Buff_ShuraPVP_00{(int)stage}";

    private void Count(Player player)
    {
        BattleScore? score = ScoreOf(player);
        int[] values = [score?.Points ?? 0, score?.Kills ?? 0, score?.Deaths ?? 0, score?.Assists ?? 0];
        Record record = player.Record(DataViewRecordNameDefine.AsuraFightRec);
        if (record.Count == 0)
            record.Add([.. values]);
        foreach ((int column, int value) in values.Index())
        {
            if (record.Get<int>(0, column) != value)
                record.Set(0, column, value);
        }
    }

    private int PlaceOf(Player player) => Ranks.Index().FirstOrDefault(one => one.Item.Fighter == player).Index + 1;

    private long WoundsOf(int nation) =>
        _beast is null ? 0 : Ranks.Where(one => one.Side == nation).Sum(one => _beast.WoundsBy(one.Fighter));

    private object[] BestOf(int nation)
    {
        BattleScore[] side = [.. Ranks.Where(one => one.Side == nation)];
        BattleScore[] best = [.. side.Take(ListLength)];
        return [side.Sum(static one => one.Kills), best.Length, .. best.SelectMany(one =>
            (object[])[PlaceOf(one.Fighter), new WideStr(one.Fighter.Name), one.Points, one.Kills, one.Deaths, one.Assists])];
    }

    /// <summary>With each nation goes where its best fighter is.</summary>
    private void TellNations(Player player) =>
        Send(player, SCAsuraBattle.SC_ASURA_BATTLE_FIGHT_INFO, [PlaceOf(player), .. ((int[])[1, 2]).SelectMany(nation =>
        {
            Place place = Ranks.FirstOrDefault(one => one.Side == nation && one.Fighter.Scene == Scene)?.Fighter.Place ?? StartOf(nation);
            return (object[])[nation, PointsOf(nation), StagesOf(nation).Count(), _stocks[nation - 1], place.X, place.Z];
        })]);

    private void TellBeast(Player player) => Send(player, SCAsuraBattle.SC_ASURA_BATTLE_FIGHT_BOSS_DATA,
        (int)Math.Min(WoundsOf(1), int.MaxValue), (int)Math.Min(WoundsOf(2), int.MaxValue),
        _beast is { MaxHP: > 0 } ? (int)Math.Ceiling(_beast.HP * 100f / _beast.MaxHP) : 0);

    /// <summary>
    /// Half of them look after the supplies, two follow their leader, and the others go for the beast, or for a fight in the ring.
    /// </summary>
    private Place OrderOf(int side, int number)
    {
        if (number >= 6 && BesideLeader(side, number) is { } place)
            return place;
        return World.PlaceOf(
            number < Carriers ? $"asura_{(side == 1 ? "south" : "north")}_{(number % 2 == 0 ? "grain" : "steel")}" : "asura_ring");
    }
}
