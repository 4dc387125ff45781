using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>Two sides hunt the beasts of an area, and each other, on the evenings that the calendar names.</summary>
internal sealed class AreaBattles : IFeature
{
    private const int Scene = 702;

    public void Register(FeatureTable features)
    {
        var kind = new BattleKind(features, "area", ActivityKind.DAILY_ACTIVITY_TYPE_AREA_BATTLE, Open,
            static (player, news) => player.Send(
                CallbackDefine.SERVER_CUSTOMMSG_POWER, S2C_Power_SubMsg.S2C_POWER_SUMMSG_STATE, news.Number, news.IsNew, news.Phase,
                (int)news.Left.TotalMilliseconds));
        kind.Fill(features, ActivityKind.DAILY_ACTIVITY_TYPE_AREA_BATTLE);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_POWER, C2S_Power_SubMsg.C2S_POWER_SUBMSG_JOIN,
            (player, request) => kind.Accept(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_POWER, C2S_Power_SubMsg.C2S_POWER_SUBMSG_LEAVE,
            static (player, _) => BattleKind.Leave(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_POWER_LOGIC,
            static (player, request) => (player.Scene?.Run as AreaBattle)?.Answer(player, request));
    }

    /// <summary>One for each war of guilds, and one for everybody else.</summary>
    private static IEnumerable<Battle> Open(GameWorld world) =>
        GuildWars.CityWars.Next(world).Append(null).Select(war => new AreaBattle(world, world.Open(Scene)!, war));
}

/// <summary>Three beasts, which come back. The first side with a thousand points has won.</summary>
internal sealed class AreaBattle : Battle
{
    private const int Soldiers = 10;
    private const int OfBeast = 100;
    private const int Goal = 1000;
    private const int ListLength = 20;
    private const int Tenths = 10;
    private const int NoIcon = -1;

    private static readonly TimeSpan s_absence = TimeSpan.FromSeconds(90);
    private static readonly TimeSpan s_obedience = TimeSpan.FromSeconds(60);

    private readonly GuildWars.CityWar? _war;

    /// <summary>What both sides are called: guilds that fight for a city bear their own names.</summary>
    private readonly string[] _names;
    private readonly Dictionary<string, Beast> _beasts = [];
    private readonly Dictionary<int, (Func<Place> Place, DateTimeOffset Until)> _orders = [];
    private readonly Dictionary<Player, (int Count, DateTimeOffset Until)> _combos = [];
    private bool _isEven;

    public AreaBattle(GameWorld world, Scene scene, GuildWars.CityWar? war)
        : base(world, scene, TimeSpan.FromSeconds(60), TimeSpan.FromMinutes(11))
    {
        _war = war;
        _names = war is null ? ["Herons", "Tigers"] : [war.Attacks.Name, war.Defends.Name];
        scene.Set("BattleType", 1);
        foreach (BattleBuilding row in world.Tables.Get<AreaBattleData>().GetAll())
            _beasts.Add(row.ID, new(row));
    }

    protected override (int Kill, int Help) Worth => (5, 1);

    /// <summary>A player asks for the ranks, or gives an order.</summary>
    public void Answer(Player player, Request request)
    {
        switch ((C2S_Power_Logic_SubMsg)request.Int())
        {
            case C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_SUBMSG_RANK:
                object[] best = [.. Ranks.OrderByDescending(static one => one.Kills).Index().Take(ListLength)
                    .SelectMany(one => (object[])[one.Index + 1,
                        new WideStr(one.Item.Fighter.Name), new WideStr(GroupOf(one.Item)), one.Item.Kills])];
                Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_KILL_RANK, [best.Length / 4, .. best]);
                break;
            case C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_SUBMSG_ORDER when ScoreOf(player) is { } score && player.Guild.Length > 0
                && player.Get(ObjPropDefine.PropGuildPosition, -1) == 0:
                Command(player, score.Side, (PowerOrderTypes)request.Int(), request);
                break;
            case C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_BOSS_DAMAGE_RANK:
                string boss = request.Text();
                Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_DAMAGE_RANK, boss,
                    _beasts.GetValueOrDefault(boss)?.PlaceOf(player) ?? 0);
                break;
        }
    }

    protected override IEnumerable<CampBattlePassTpl> Gates => GatesOf(2);

    protected override void OnStage(int stage)
    {
        GuildWars.CityWars.Begin(World, _war);
        foreach (int side in (int[])[1, 2])
            Muster(side, Soldiers, Level, number => OrderOf(side, number), _war is null ? "" : _names[side - 1]);
    }

    protected internal override void OnReady(Player player)
    {
        TellSides(player);
        TellBeasts(player);
        TellOwn(player);
    }

    protected override void OnBeat()
    {
        if (HasBegun)
            foreach (Beast beast in _beasts.Values.Where(beast => beast.Body is null && World.Now >= beast.Returns))
                Wake(beast);
        var now = (PointsOf(1), PointsOf(2), CountOf(1), CountOf(2));
        TellNews(now, TellSides);
        _isEven = !_isEven;
        if (_isEven && (object[])[.. People(1), .. People(2)] is { Length: > 0 } people)
            foreach (Player player in Scene.Players)
                Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_LOCATION_DATA, people);
        if (Math.Max(now.Item1, now.Item2) >= Goal)
            Win(now.Item1 >= now.Item2 ? 1 : 2);
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        base.OnFall(who, by);
        if (by?.Credited is not { } killer || ScoreOf(killer) is not { } score)
            return;
        if (_beasts.Values.FirstOrDefault(beast => beast.Body == who) is { } beast)
            Reward(beast, score);
        else if (who is Player)
            _combos[killer] = (World.Now < _combos.GetValueOrDefault(killer).Until ? _combos[killer].Count + 1 : 1,
                World.Now.AddSeconds(World.Constant("AreaBattleComboTime")));
        TellOwn(killer);
    }

    public override int SideFor(Player player) => _war?.SideOf(player) ?? 0;

    protected internal override bool IsOwnOf(Player player) => _war?.SideOf(player) > 0;

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        // Where nobody has come, the guilds' strength decides later.
        if (ranks.Count > 0)
            GuildWars.CityWars.Settle(World, _war, Winner);
        object[] best = [.. ranks.Index().Take(ListLength).SelectMany(
            one => (object[])[one.Index + 1, new WideStr(one.Item.Fighter.Name), new WideStr(GroupOf(one.Item)), one.Item.Points])];
        foreach ((int index, BattleScore one) in ranks.Where(static one => one.Fighter.Traveller is null).Index())
        {
            Player player = one.Fighter;
            string result = Winner == 0 ? "area_draw" : Winner == one.Side ? "area_win" : "area_loss",
                score = one.Points == 0 ? "" : one.Points < 100 ? "area_score_1" : "area_score_2";
            string awards = BattleKind.AwardsOf(World, result, score);
            if (!BattleKind.Pay(player, this, ActivityKind.DAILY_ACTIVITY_TYPE_AREA_BATTLE, awards))
                continue;
            Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_RESULT_RANK, [best.Length / 4, .. best]);
            Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_RESULT_POWER_VALUE, 2, 1, 0, 0, PointsOf(1), 2, 0, 0, PointsOf(2));
            Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_RESULT_DATA,
                Winner == 0 ? CampBattleResult.BATTLE_RESULT_PING
                    : Winner == one.Side ? CampBattleResult.BATTLE_RESULT_MAJOR_VICTORY
                    : CampBattleResult.BATTLE_RESULT_MAJOR_FAILUER, score, result);
        }
    }

    private string GroupOf(BattleScore one) => one.Fighter.Guild.Length > 0 ? one.Fighter.Guild : _names[one.Side - 1];

    private static void Send(Player player, S2C_Power_Logic_SubMsg what, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_POWER_LOGIC, [what, .. values]);

    private void SendAll(S2C_Power_Logic_SubMsg what, params object[] values)
    {
        foreach (Player player in Scene.Players)
            Send(player, what, values);
    }

    private void Wake(Beast beast)
    {
        var body = (Monster)World.Summon(beast.Row.ID, Scene, World.PlaceOf(beast.Row.NpcID));
        body.Grow(Level);
        (beast.Body, beast.By) = (body, 0);
        SendAll(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_REFRESH_PROMPT, beast.Row.ID);
        foreach (Player player in Scene.Players)
            TellBeasts(player);
    }

    /// <summary>The side of the last blow has the points; those who have wounded it share what it leaves.</summary>
    private void Reward(Beast beast, BattleScore by)
    {
        Fighter body = beast.Body!;
        (beast.By, beast.Returns, beast.Body) = (by.Side, World.Now + s_absence, null);
        by.Points += OfBeast;
        beast.Hunters = [.. Ranks.Select(static one => one.Fighter).Where(one => body.WoundsBy(one) > 0).OrderByDescending(body.WoundsBy)];
        foreach ((int index, Player hunter) in beast.Hunters.Index().Where(static one => one.Item.Traveller is null))
        {
            if (World.Tables.Get<AreaBossRankRewardData>().GetAreaBossRewards(beast.Row.ID)
                .Find(band => band.RankingLower <= index + 1 && (band.RankingUpper == -1 || index < band.RankingUpper)) is { } band)
                Awards.Give(hunter, BattleKind.AwardsOf(World, band.RewardID), "letter_battle");
        }
        SendAll(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_BEKILLED, beast.Row.Name, 0,
            new WideStr(_names[by.Side - 1]), new WideStr(by.Fighter.Name), "AreaBattle_Points");
        foreach (Player player in Scene.Players)
            TellBeasts(player);
    }

    private void TellBeasts(Player player) =>
        Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_DATA, [_beasts.Count, .. _beasts.Values.SelectMany(beast =>
            (object[])[beast.Row.ID, beast.Body is not null, beast.By,
                beast.Body is null && beast.Returns > World.Now ? (int)Math.Ceiling((beast.Returns - World.Now).TotalSeconds) : 0])]);

    private void TellSides(Player player)
    {
        Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_CAMP_DATA, 2, 1, _war?.Attacks.Icon ?? NoIcon, new WideStr(_names[0]),
            PointsOf(1), 2, _war?.Defends.Icon ?? NoIcon, new WideStr(_names[1]), PointsOf(2));
        Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_CAMP_PEOPLE_NUM, CountOf(1), CountOf(2));
    }

    /// <summary>How many fight for a side now; some may have left.</summary>
    private int CountOf(int side) => Ranks.Count(one => one.Side == side && one.Fighter.Home == Scene);

    private void TellOwn(Player player)
    {
        if (ScoreOf(player) is not { } score)
            return;
        (int count, DateTimeOffset until) = _combos.GetValueOrDefault(player);
        int left = (int)Math.Ceiling((until - World.Now).TotalSeconds);
        Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_KILL_DATA, score.Kills, left > 0 ? count : 0, Math.Max(0, left));
        Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_PERSONAL_POWER_VALUE, score.Points);
    }

    private object[] People(int side)
    {
        Player[] there = [.. Ranks
            .Where(one => one.Side == side && one.Fighter.Scene == Scene && !one.Fighter.IsDead)
            .Select(static one => one.Fighter)];
        return [there.Length, .. there.SelectMany(static one => (object[])[new WideStr(one.Name), one.Job, Pack(one.Place)])];
    }

    /// <summary>A place in tenths of a metre, both numbers in one.</summary>
    internal static int Pack(Place place) => ((short)(place.X * Tenths) << 16) | (ushort)(short)(place.Z * Tenths);

    private void Command(Player master, int side, PowerOrderTypes order, Request request)
    {
        string boss = order == PowerOrderTypes.POWER_ORDER_TYPE_BOSS ? request.Text() : "";
        if (!HasBegun || (boss.Length > 0 && !_beasts.ContainsKey(boss))
            || order is < PowerOrderTypes.POWER_ORDER_TYPE_ATT or > PowerOrderTypes.POWER_ORDER_TYPE_BOSS)
            return;
        Func<Place> place = order switch
        {
            PowerOrderTypes.POWER_ORDER_TYPE_ATT => () => World.PlaceOf($"{FortOf(3 - side)}_tower_gate"),
            PowerOrderTypes.POWER_ORDER_TYPE_DEF => () => World.PlaceOf($"{FortOf(side)}_tower_gate"),
            PowerOrderTypes.POWER_ORDER_TYPE_CALL => () => master.Place,
            _ => () => World.PlaceOf(_beasts[boss].Row.NpcID),
        };
        _orders[side] = (place, World.Now + s_obedience);
        foreach (Player player in Scene.Players.Where(one => ScoreOf(one)?.Side == side))
            Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_ORDER,
                boss.Length > 0 ? [order, boss] : [order, place().X, place().Z]);
    }

    /// <summary>
    /// Without an order each goes for a beast of his own choice, or for the next one that comes; two go with whoever leads them.
    /// </summary>
    private Place OrderOf(int side, int number)
    {
        if (_orders.TryGetValue(side, out var order) && World.Now < order.Until)
            return order.Place();
        if (number >= 8 && BesideLeader(side, number) is { } place)
            return place;
        Beast[] awake = [.. _beasts.Values.Where(static beast => beast.Body is not null)];
        Beast[] choice = awake.Length > 0 ? awake : [.. _beasts.Values];
        return World.PlaceOf(choice[number % choice.Length].Row.NpcID);
    }

    private sealed class Beast(BattleBuilding row)
    {
        public BattleBuilding Row => row;

        /// <summary>Null until it comes back.</summary>
        public Fighter? Body { get; set; }

        /// <summary>The side that has killed it last.</summary>
        public int By { get; set; }

        public DateTimeOffset Returns { get; set; }

        /// <summary>Who has wounded the last one, the best first.</summary>
        public List<Player> Hunters { get; set; } = [];

        public int PlaceOf(Player player) => Body is { } living && living.WoundsBy(player) > 0
            ? living.Scene!.Bodies.OfType<Player>().Count(other => living.WoundsBy(other) > living.WoundsBy(player)) + 1
            : Hunters.IndexOf(player) + 1;
    }
}
