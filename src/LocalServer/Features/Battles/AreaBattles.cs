/*
 * Runs battles over the beasts of an area. The feature connects client requests to a BattleKind,
 * and Open supplies one battle per coming city war plus one without a war, each in its own scene
 * copy. Once a battle has begun, its one-second tick spawns the beasts that are due, reports the
 * scores and ends the battle at the points limit. A beast's death clears its body, sets its
 * respawn time and pays its hunters, and a later tick brings it back. Orders and combos carry an
 * end time that is checked when they are read, so no timer has to clear them.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>Two sides fight for the beasts of an area, on the evenings in the calendar.</summary>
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
        // Works only while the player's scene is run by an area battle. In any other scene the
        // cast gives null and the request is dropped.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_POWER_LOGIC,
            static (player, request) => (player.Scene?.Run as AreaBattle)?.Answer(player, request));
    }

    /// <summary>A battle for each of the next guild wars, and one for all other players.</summary>
    private static IEnumerable<Battle> Open(GameWorld world) =>
        GuildWars.CityWars.NextWars(world).Append(null).Select(war => new AreaBattle(world, world.OpenCopy(Scene)!, war));
}

/// <summary>
/// Killed beasts bring points, and respawn after some time. The first side with <see cref="PointsToWin"/> points wins, or the side that
/// leads when the time is over.
/// </summary>
internal sealed class AreaBattle : Battle
{
    private const int SoldiersPerSide = 10;
    /// <summary>
    /// Ten beasts alone reach PointsToWin, as 10 x 100 = 1000. The points in PointValues shorten
    /// the way.
    /// </summary>
    private const int PointsPerBeast = 100;
    private const int PointsToWin = 1000;
    private const int RankListLength = 20;
    /// <summary>
    /// Pack multiplies by this and then narrows to 16 signed bits, so X and Z must stay within
    /// about 3276 metres of zero. X = 12.5 and Z = -3 become 125 and -30, packed as 125 * 65536 +
    /// 65506 = 8257506. The ushort cast there keeps the sign bits of a negative Z from overwriting
    /// X.
    /// </summary>
    private const int UnitsPerMetre = 10;
    private const int NoIcon = -1;

    private static readonly TimeSpan s_respawnTime = TimeSpan.FromSeconds(90);
    private static readonly TimeSpan s_orderDuration = TimeSpan.FromSeconds(60);

    private readonly GuildWars.CityWar? _war;

    /// <summary>In a war for a city, these are the names of the guilds.</summary>
    private readonly string[] _sideNames;
    /// <summary>
    /// Keyed by the ID of the table row, which is also the id that clients send and receive for a
    /// beast. The entries stay for the whole battle; only their state changes.
    /// </summary>
    private readonly Dictionary<string, Beast> _beasts = [];
    /// <summary>
    /// The latest order of each side. A new one replaces the old, and DestinationOf ignores an
    /// entry whose time is over. The destination is a function, so it is worked out anew at each
    /// use.
    /// </summary>
    private readonly Dictionary<int, (Func<Position> Destination, DateTimeOffset Until)> _orders = [];
    /// <summary>
    /// A player without an entry reads as count 0 with the earliest possible end time, which is the
    /// same as a combo that has run out.
    /// </summary>
    private readonly Dictionary<Player, (int Count, DateTimeOffset Until)> _combos = [];
    /// <summary>
    /// Flips on each tick, so that positions go out on every second one.
    /// </summary>
    private bool _isEvenSecond;

    public AreaBattle(GameWorld world, Scene scene, GuildWars.CityWar? war)
        : base(world, scene, TimeSpan.FromSeconds(60), TimeSpan.FromMinutes(11))
    {
        _war = war;
        // Indexed by side minus one. The attacker must stay first, because TellPoints pairs side 1
        // with the attacker's icon and side 2 with the defender's.
        _sideNames = war is null ? ["Herons", "Tigers"] : [war.Attacker.Name, war.Defender.Name];
        scene.Set("BattleType", 1);
        // The beasts have no body yet. Their respawn time is still the default, far in the past,
        // so the first tick after the beginning spawns them all.
        foreach (BattleBuilding row in world.Tables.Get<AreaBattleData>().GetAll())
            _beasts.Add(row.ID, new(row));
    }

    protected override (int Kill, int Help) PointValues => (5, 1);

    /// <summary>Handles a request for a ranking, or an order of a guild master.</summary>
    public void Answer(Player player, Request request)
    {
        switch ((C2S_Power_Logic_SubMsg)request.Int())
        {
            case C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_SUBMSG_RANK:
                // Sorts by kills, not by points, and Index numbers the entries after the sort, so
                // the first gets 0 + 1 = 1. Each entry is flattened to four values, which is why
                // the length is divided by 4 to send the number of rows.
                object[] values = [.. Ranking.OrderByDescending(static score => score.Kills).Index().Take(RankListLength)
                    .SelectMany(entry => (object[])[entry.Index + 1,
                        new WideStr(entry.Item.Player.Name), new WideStr(TeamNameOf(entry.Item)), entry.Item.Kills])];
                Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_KILL_RANK, [values.Length / 4, .. values]);
                break;
            // An order needs a place in the ranking, a guild and guild position 0. The default of
            // -1 keeps a player without that property from passing as position 0. The order type
            // is read from the request only after these checks.
            case C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_SUBMSG_ORDER when ScoreOf(player) is { } score && player.Guild.Length > 0
                && player.Get(ObjPropDefine.PropGuildPosition, -1) == 0:
                GiveOrder(player, score.Side, (PowerOrderTypes)request.Int(), request);
                break;
            case C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_BOSS_DAMAGE_RANK:
                string boss = request.Text();
                // The rank is 0 for an unknown beast and for a player who has no recorded damage
                // to it.
                Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_DAMAGE_RANK, boss,
                    _beasts.GetValueOrDefault(boss)?.RankOf(player) ?? 0);
                break;
        }
    }

    protected override IEnumerable<CampBattlePassTpl> Gates => GatesOf(2);

    protected override void OnStageStart(int stage)
    {
        GuildWars.CityWars.LogBegin(World, _war);
        // Each pass has its own side variable, so the destination function handed to the soldiers
        // keeps the right side. In a war they also get the guild's name, otherwise an empty text.
        foreach (int side in (int[])[1, 2])
            AddSoldiers(side, SoldiersPerSide, HighestLevel, number => DestinationOf(side, number),
                _war is null ? "" : _sideNames[side - 1]);
    }

    protected internal override void OnSceneLoaded(Player player)
    {
        TellPoints(player);
        TellBeasts(player);
        TellKills(player);
    }

    protected override void OnSecond()
    {
        // Waits for the beginning, since the beasts are due from the moment they are created.
        // SpawnBeast sets the body, which takes the beast out of this condition until it dies.
        if (HasBegun)
            foreach (Beast beast in _beasts.Values.Where(beast => beast.Body is null && World.Now >= beast.RespawnsAt))
                SpawnBeast(beast);
        // These four numbers serve as the state to compare for the update, and the first two also
        // decide the victory below.
        var now = (PointsOf(1), PointsOf(2), CountFighters(1), CountFighters(2));
        SendIfChanged(now, TellPoints);
        _isEvenSecond = !_isEvenSecond;
        if (_isEvenSecond && (object[])[.. PositionsOf(1), .. PositionsOf(2)] is { Length: > 0 } positions)
            foreach (Player player in Scene.Players)
                Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_LOCATION_DATA, positions);
        // If both sides are at the limit in the same tick, the higher total wins, and equal totals
        // go to side 1: 1005 to 1010 is a win for side 2, 1000 to 1000 for side 1.
        if (Math.Max(now.Item1, now.Item2) >= PointsToWin)
            Win(now.Item1 >= now.Item2 ? 1 : 2);
    }

    protected override void OnDeath(Fighter victim, Fighter? attacker)
    {
        base.OnDeath(victim, attacker);
        // The kill counts for the attacker's credited player, and only if that player has a score
        // here. Otherwise it stays null, and a dead beast still has to go through GiveAwards, or
        // it would not respawn.
        BattleScore? score = attacker?.CreditedPlayer is { } credited ? ScoreOf(credited) : null;
        if (_beasts.Values.FirstOrDefault(beast => beast.Body == victim) is { } beast)
            GiveAwards(beast, score);
        if (score?.Player is not { } killer)
            return;
        // Only the death of a player counts for a combo, not that of a beast. A kill before the
        // end time adds 1, a later one starts again at 1, and both restart the time window from
        // now.
        if (victim is Player)
            _combos[killer] = (World.Now < _combos.GetValueOrDefault(killer).Until ? _combos[killer].Count + 1 : 1,
                World.Now.AddSeconds(World.Constant("AreaBattleComboTime")));
        TellKills(killer);
    }

    public override int SideFor(Player player) => _war?.SideOf(player) ?? 0;

    /// <summary>
    /// Without a war the comparison is null &gt; 0, which is false, so the open battle belongs to
    /// no guild.
    /// </summary>
    protected internal override bool IsForGuildOf(Player player) => _war?.SideOf(player) > 0;

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        // If nobody has entered, the war is decided later.
        if (ranks.Count > 0)
            GuildWars.CityWars.ApplyResult(World, _war, Winner);
        // Built once for all receivers, with four values per row, from the order in which the
        // ranks were handed in.
        object[] values = [.. ranks.Index().Take(RankListLength).SelectMany(
            entry => (object[])[entry.Index + 1,
                new WideStr(entry.Item.Player.Name), new WideStr(TeamNameOf(entry.Item)), entry.Item.Points])];
        // Fighters with a Traveller keep their place in the list above, but get no awards and no
        // result messages.
        foreach (BattleScore score in ranks.Where(static score => score.Player.Traveller is null))
        {
            Player player = score.Player;
            // Winner 0 means a draw. For the second award, 0 points give nothing, 1 to 99 give
            // "area_score_1", and 100 or more "area_score_2".
            string result = Winner == 0 ? "area_draw" : Winner == score.Side ? "area_win" : "area_loss",
                scoreAward = score.Points == 0 ? "" : score.Points < 100 ? "area_score_1" : "area_score_2";
            string awards = BattleKind.AwardsOf(World, result, scoreAward);
            // The result messages depend on the payment: if Pay returns false, the player gets
            // none of them.
            if (!BattleKind.Pay(player, this, ActivityKind.DAILY_ACTIVITY_TYPE_AREA_BATTLE, awards))
                continue;
            Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_RESULT_RANK, [values.Length / 4, .. values]);
            Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_RESULT_POWER_VALUE, 2, 1, 0, 0, PointsOf(1), 2, 0, 0, PointsOf(2));
            Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_RESULT_DATA,
                Winner == 0 ? CampBattleResult.BATTLE_RESULT_PING
                    : Winner == score.Side ? CampBattleResult.BATTLE_RESULT_MAJOR_VICTORY
                    : CampBattleResult.BATTLE_RESULT_MAJOR_FAILUER, scoreAward, result);
        }
    }

    /// <summary>
    /// The player's own guild comes first, even in a battle without a war. The side's name is only
    /// for players without a guild.
    /// </summary>
    private string TeamNameOf(BattleScore score) => score.Player.Guild.Length > 0 ? score.Player.Guild : _sideNames[score.Side - 1];

    private static void Send(Player player, S2C_Power_Logic_SubMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_POWER_LOGIC, [message, .. values]);

    private void SendAll(S2C_Power_Logic_SubMsg message, params object[] values)
    {
        foreach (Player player in Scene.Players)
            Send(player, message, values);
    }

    private void SpawnBeast(Beast beast)
    {
        // The row's ID names what to spawn, and its NpcID names the place.
        var body = (Monster)World.Spawn(beast.Row.ID, Scene, World.PositionOf(beast.Row.NpcID));
        body.SetLevel(HighestLevel);
        (beast.Body, beast.KillerSide) = (body, 0);
        // The body must be set before this, because TellBeasts reports a beast as present only if
        // it has one.
        SendAll(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_REFRESH_PROMPT, beast.Row.ID);
        foreach (Player player in Scene.Players)
            TellBeasts(player);
    }

    /// <summary>Gives the points for a beast to its killer, and awards to the players who have wounded it, by their damage.</summary>
    /// <param name="killer">Null if no fighter of the ranking has killed it.</param>
    private void GiveAwards(Beast beast, BattleScore? killer)
    {
        // Kept in a local variable because the next statement clears Body, while the damage is
        // still read from it below. The caller has matched the victim with Body, so it is not null
        // here.
        Fighter body = beast.Body!;
        (beast.KillerSide, beast.RespawnsAt, beast.Body) = (killer?.Side ?? 0, World.Now + s_respawnTime, null);
        killer?.Points += PointsPerBeast;
        beast.Hunters =
            [.. Ranking.Select(static score => score.Player).Where(player => body.DamageFrom(player) > 0)
                .OrderByDescending(body.DamageFrom)];
        // Numbered before the filter, so fighters with a Traveller use up ranks. A player behind
        // one of them is second and gets the award for rank 2.
        foreach ((int index, Player hunter) in beast.Hunters.Index().Where(static hunter => hunter.Item.Traveller is null))
        {
            // Both ends of a band are included, and an upper end of -1 leaves it open. For a band
            // from 2 to 3, index 2 is rank 3 and fits, as 3 >= 2 and 2 < 3; index 3 is rank 4 and
            // does not.
            if (World.Tables.Get<AreaBossRankRewardData>().GetAreaBossRewards(beast.Row.ID)
                .Find(band => band.RankingLower <= index + 1 && (band.RankingUpper == -1 || index < band.RankingUpper)) is { } band)
                Awards.Give(hunter, BattleKind.AwardsOf(World, band.RewardID), "letter_battle");
        }
        // Without a credited killer there is no side or name to announce. The new state of the
        // beasts is sent in either case.
        if (killer is not null)
            SendAll(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_BEKILLED, beast.Row.Name, 0,
                new WideStr(_sideNames[killer.Side - 1]), new WideStr(killer.Player.Name), "AreaBattle_Points");
        foreach (Player player in Scene.Players)
            TellBeasts(player);
    }

    /// <summary>
    /// Four values per beast: id, presence, side of the killer, and seconds until it returns. The
    /// seconds are rounded up, so 0.2 is sent as 1, and 0 means that it is present or due.
    /// </summary>
    private void TellBeasts(Player player) =>
        Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_DATA, [_beasts.Count, .. _beasts.Values.SelectMany(beast =>
            (object[])[beast.Row.ID, beast.Body is not null, beast.KillerSide,
                beast.Body is null && beast.RespawnsAt > World.Now ? (int)Math.Ceiling((beast.RespawnsAt - World.Now).TotalSeconds) : 0])]);

    /// <summary>Sends the points and the number of fighters of both sides, and the player's own points.</summary>
    private void TellPoints(Player player)
    {
        Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_CAMP_DATA, 2,
            1, _war?.Attacker.Icon ?? NoIcon, new WideStr(_sideNames[0]), PointsOf(1),
            2, _war?.Defender.Icon ?? NoIcon, new WideStr(_sideNames[1]), PointsOf(2));
        Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_CAMP_PEOPLE_NUM, CountFighters(1), CountFighters(2));
        Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_PERSONAL_POWER_VALUE, ScoreOf(player)?.Points ?? 0);
    }

    /// <summary>The fighters of a side who haven't left the battle.</summary>
    private int CountFighters(int side) => Ranking.Count(score => score.Side == side && score.Player.LastScene == Scene);

    private void TellKills(Player player)
    {
        if (ScoreOf(player) is not { } score)
            return;
        (int count, DateTimeOffset until) = _combos.GetValueOrDefault(player);
        int secondsLeft = (int)Math.Ceiling((until - World.Now).TotalSeconds);
        // Once the time is over, the count goes out as 0 although the entry still holds the old
        // number.
        Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_KILL_DATA, score.Kills, secondsLeft > 0 ? count : 0,
            Math.Max(0, secondsLeft));
    }

    private object[] PositionsOf(int side)
    {
        // The dead, and fighters whose current scene is another one, are left out. The count goes
        // in front, so that the two sides can be joined into one message and still be told apart.
        Player[] fighters = [.. Ranking
            .Where(score => score.Side == side && score.Player.Scene == Scene && !score.Player.IsDead)
            .Select(static score => score.Player)];
        return [fighters.Length, .. fighters.SelectMany(static player =>
            (object[])[new WideStr(player.Name), player.Career, Pack(player.Position)])];
    }

    /// <summary>Packs X and Z, in tenths of a metre, into one number.</summary>
    internal static int Pack(Position position) => ((short)(position.X * UnitsPerMetre) << 16)
        | (ushort)(short)(position.Z * UnitsPerMetre);

    private void GiveOrder(Player master, int side, PowerOrderTypes order, Request request)
    {
        // Only an order for a beast carries an id in the request, so nothing more is read for the
        // other types.
        string boss = order == PowerOrderTypes.POWER_ORDER_TYPE_BOSS ? request.Text() : "";
        // Everything is checked before the order is stored. The switch below relies on this: its
        // last case looks up the beast without a further check.
        if (!HasBegun || (order == PowerOrderTypes.POWER_ORDER_TYPE_BOSS && !_beasts.ContainsKey(boss))
            || order is < PowerOrderTypes.POWER_ORDER_TYPE_ATT or > PowerOrderTypes.POWER_ORDER_TYPE_BOSS)
            return;
        // In 3 - side, side 1 gives 2 and side 2 gives 1, so an attack leads to the other side's
        // gate. A call reads the master's position at each use, so soldiers keep following a
        // master who walks on.
        Func<Position> destination = order switch
        {
            PowerOrderTypes.POWER_ORDER_TYPE_ATT => () => World.PositionOf($"{FortNameOf(3 - side)}_tower_gate"),
            PowerOrderTypes.POWER_ORDER_TYPE_DEF => () => World.PositionOf($"{FortNameOf(side)}_tower_gate"),
            PowerOrderTypes.POWER_ORDER_TYPE_CALL => () => master.Position,
            _ => () => World.PositionOf(_beasts[boss].Row.NpcID),
        };
        _orders[side] = (destination, World.Now + s_orderDuration);
        // Players get the target once: the beast's id, or the coordinates at this moment. A call
        // is not sent again when the master moves.
        foreach (Player player in Scene.Players.Where(player => ScoreOf(player)?.Side == side))
            Send(player, S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_ORDER,
                boss.Length > 0 ? [order, boss] : [order, destination().X, destination().Z]);
    }

    /// <summary>
    /// Without an order, the first eight soldiers go to the beasts. The others follow a player, or go to the beasts, too, if there is none.
    /// </summary>
    private Position DestinationOf(int side, int number)
    {
        // A current order applies to all soldiers of the side, whatever their number.
        if (_orders.TryGetValue(side, out var order) && World.Now < order.Until)
            return order.Destination();
        if (number >= 8 && PositionBesideLeader(side, number) is { } position)
            return position;
        // Living beasts are shared out by number: with three alive, soldier 4 takes index 4 % 3 =
        // 1. If none is alive, the soldiers spread over the places of all beasts.
        Beast[] alive = [.. _beasts.Values.Where(static beast => beast.Body is not null)];
        Beast[] choice = alive.Length > 0 ? alive : [.. _beasts.Values];
        return World.PositionOf(choice[number % choice.Length].Row.NpcID);
    }

    private sealed class Beast(BattleBuilding row)
    {
        public BattleBuilding Row => row;

        /// <summary>Null before it appears, and after its death.</summary>
        public Fighter? Body { get; set; }

        /// <summary>The side that has killed it; 0 for none.</summary>
        public int KillerSide { get; set; }

        /// <summary>
        /// Has a meaning only while Body is null; a spawn leaves the old value in place.
        /// </summary>
        public DateTimeOffset RespawnsAt { get; set; }

        /// <summary>The fighters who wounded it before its last death, most damage first.</summary>
        public List<Player> Hunters { get; set; } = [];

        /// <summary>
        /// For a living beast that the player has wounded, the rank is 1 plus the number of players
        /// in its scene with more damage, so 500, 300 and 300 give 1, 2 and 2. Otherwise it is the
        /// place in the list from the last death, where a missing player has index -1 and so rank
        /// 0.
        /// </summary>
        public int RankOf(Player player) => Body is { } living && living.DamageFrom(player) > 0
            ? living.Scene!.Entities.OfType<Player>().Count(other => living.DamageFrom(other) > living.DamageFrom(player)) + 1
            : Hunters.IndexOf(player) + 1;
    }
}
