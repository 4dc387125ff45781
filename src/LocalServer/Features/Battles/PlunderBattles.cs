using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.GuildWars;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>
/// One guild plunders another, on the evenings that the calendar names. Whoever belongs to neither fights for the
/// attackers as a hired sword.
/// </summary>
internal sealed class PlunderBattles : IFeature
{
    private const int Scene = 701;

    public void Register(FeatureTable features)
    {
        var kind = new BattleKind(features, "plunder", ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_BATTLE, Open,
            static (player, news) => player.Send(
                CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE, S2C_Bat_Sub_Msg.S2C_BAT_SUB_MSG_STATE, news.Number, news.IsNew, news.Phase,
                (int)news.Left.TotalMilliseconds));
        kind.Fill(features, ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_BATTLE);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE, C2S_Bat_Sub_Msg.C2S_BAT_SUB_MSG_JOIN,
            (player, request) => kind.Accept(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE, C2S_Bat_Sub_Msg.C2S_BAT_SUB_MSG_LEAVE,
            static (player, _) => BattleKind.Leave(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC,
            static (player, request) => (player.Scene?.Run as PlunderBattle)?.Answer(player, request));
        features.OnChange(ObjPropDefine.PropDead, static player =>
        {
            if (!player.IsDead && player.Scene?.Run is PlunderBattle)
                PlunderBattle.Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_REVIVE_PANEL_CLOSE);
        });
    }

    /// <summary>The guilds whose people are there come first, then those of players who may still come, then the strongest.</summary>
    public static IEnumerable<Guild> Contestants(GameWorld world) =>
        GuildBook.All(world).OrderByDescending(guild => guild.Roles(world).Count(static role => role.IsPlayed))
            .ThenByDescending(guild => guild.HasPlayers(world));

    private static IEnumerable<Battle> Open(GameWorld world)
    {
        if (CityWars.Next(world) is { Count: > 0 } wars)
            return wars.Select(war => new PlunderBattle(world, world.Open(Scene)!, new(war.Attacks, ""), new(war.Defends, ""), war));
        Guild? attacks = Contestants(world).FirstOrDefault();
        Guild? defends = Contestants(world).Skip(1).OrderBy(guild => guild.Nation == attacks!.Nation).FirstOrDefault();
        return [new PlunderBattle(world, world.Open(Scene)!, new(attacks, "Herons"), new(defends, "Tigers"))];
    }
}

/// <summary>A side of a plunder battle: a guild, or free people where there are none.</summary>
internal sealed record Party(Guild? Guild, string Free)
{
    public string Name => Guild?.Name ?? Free;

    public string ShortName => Guild is { ShortName.Length: > 0 } guild ? guild.ShortName : Name;
}

/// <summary>
/// The defenders hold a fort. Its gate is shut until the tower before it has fallen; then there are three stores, and once those are gone,
/// the chest. Who breaks it has won, and if nobody has in time, the defenders have.
/// </summary>
internal sealed class PlunderBattle : Battle
{
    private const int Attack = 1;
    private const int Defend = 2;
    private const int HealthPerLevel = 2200;
    private const int Revival = 10;
    private const int ListLength = 20;
    private const int Home = 60_000;
    private const string Tower = "5";
    private const string Shrine = "2";
    private const string Chest = "1";

    private static readonly TimeSpan s_obedience = TimeSpan.FromSeconds(60);

    /// <summary>For whoever brings it down, and how many hundredths of the fort's money lie there.</summary>
    private static readonly Dictionary<string, (int Points, int Percent)> s_worths =
        new() { [Tower] = (60, 5), ["4"] = (50, 20), ["3"] = (50, 20), [Shrine] = (50, 10), [Chest] = (150, 45) };

    /// <summary>What lies in the fort when no city is raided.</summary>
    private static readonly Booty s_usual = new(10_000, 0);

    /// <summary>The defenders are fewer, since they rise beside what they hold.</summary>
    private static readonly int[] s_soldiers = [10, 8];

    private readonly Party[] _parties;
    private readonly CityWar? _war;
    private readonly Booty _stake;
    private readonly Dictionary<string, Building> _buildings = [];
    private readonly Dictionary<int, (string Building, DateTimeOffset Until)> _orders = [];

    public PlunderBattle(GameWorld world, Scene scene, Party attacks, Party defends, CityWar? war = null)
        : base(world, scene, TimeSpan.FromSeconds(60), TimeSpan.FromMinutes(11))
    {
        _parties = [attacks, defends];
        (_war, _stake) = (war, war?.Stake ?? s_usual);
        scene.Set("BattleType", 0);
    }

    protected override (int Kill, int Help) Worth => (5, 2);

    private IEnumerable<BattleBuilding> Rows => World.Tables.Get<BattleBuildingData>().GetBuildsByType(1);

    public static void Send(Player player, S2C_Bat_Logic_Sub_Msg what, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, [what, .. values]);

    public override int SideFor(Player player) => player.Guild.Length > 0 && player.Guild == _parties[1].Guild?.Name ? Defend : Attack;

    protected internal override bool IsOwnOf(Player player) => _war?.SideOf(player) > 0;

    /// <summary>A player asks for the ranks, wants to rise, or gives an order.</summary>
    public void Answer(Player player, Request request)
    {
        switch ((C2S_Bat_Logic_Sub_Msg)request.Int())
        {
            case C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_SATF_REVIVE:
                Deaths.FallBack(player);
                break;
            case C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_STAND_REVIVE:
                Deaths.BuyBack(player, Revival);
                break;
            case C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_KILL_RANKING:
                object[] best = [.. Ranks.Index().Take(ListLength).SelectMany(one => (object[])[
                    one.Index + 1, new WideStr(one.Item.Fighter.Name), PartyOf(one.Item).Guild?.Icon ?? 0,
                    new WideStr(PartyOf(one.Item).ShortName),
                    one.Item.Kills, one.Item.Deaths, one.Item.Assists, one.Item.Points])];
                Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RANKING, [best.Length / 8, .. best]);
                break;
            case C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_SEND_ORDER
                when ScoreOf(player) is { } score && player.Guild.Length > 0 && player.Guild == PartyOf(score).Guild?.Name
                    && player.Get(ObjPropDefine.PropGuildPosition, -1) == 0:
                Command(score.Side, $"{request.Int()}");
                break;
        }
    }

    protected override int Best() => Defend;

    /// <summary>While all gather both forts are shut, after that the defenders' one, until the tower before it has fallen.</summary>
    protected override IEnumerable<CampBattlePassTpl> Gates =>
        (!HasBegun && !IsOver ? 1 : Stands(Tower) ? 2 : 0) is > 0 and var stage
            ? World.Tables.Get<CampBattlePassData>().GetDataByIdStr(
                World.Tables.Get<PlunderBattlePassData>().GetTemplate(stage)?.PassIDs ?? "")
            : [];

    /// <summary>The defenders wait before their gate until it is open.</summary>
    protected override Place StartOf(int side) =>
        World.PlaceOf(side == Attack ? "field_south" : Stands(Tower) ? "plunder_line" : "field_north").Towards(World.PlaceOf("field_ring"));

    protected override void OnStage(int stage)
    {
        CityWars.Begin(World, _war);
        foreach (BattleBuilding row in Rows.Where(static row => row.ID != Chest))
            Build(row).IsShut = row.ID != Tower;
        foreach (int side in (int[])[Attack, Defend])
            Muster(side, s_soldiers[side - 1], Level, number => OrderOf(side, number), _parties[side - 1].Guild?.Name ?? "");
    }

    protected internal override void OnReady(Player player)
    {
        TellParties(player);
        TellBuildings(player);
        TellOwn(player);
    }

    protected override void OnBeat() =>
        TellNews((_buildings.Values.Sum(static building => building.HP), PointsOf(Attack), PointsOf(Defend)), OnReady);

    protected override void OnFall(Fighter who, Fighter? by)
    {
        base.OnFall(who, by);
        if (who is Player { IsPlayed: true } player)
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_REVIVE_PANEL_OPEN, Revival);
    }

    protected override void OnBuildingFell(Building building, BattleScore? by)
    {
        string id = _buildings.First(one => one.Value == building).Key;
        (int money, int treasures) = ContentOf(id);
        by?.Points += s_worths[id].Points;
        SendAll(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_CAPTURE_BUILDING,
            int.Parse(id, null), new WideStr(by?.Fighter.Name ?? ""), new WideStr(_parties[0].Name), 0, 0,
            money, Kind(treasures), treasures);
        SendAll(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_ALARM_SCORE, new WideStr(""), PointsOf(Attack), PointsOf(Defend));
        if (id == Tower)
        {
            foreach (Building inner in _buildings.Values)
                inner.IsShut = false;
        }
        if (id == Chest)
        {
            Win(Attack);
        }
        else if (!_buildings.Values.Any(static one => !one.IsDead))
        {
            Build(Rows.First(static row => row.ID == Chest));
            SendAll(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_BOX_APPEAR);
        }
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        // Where nobody has come, the guilds' strength decides later.
        if (ranks.Count > 0)
            CityWars.Settle(World, _war, Winner, LootOf(Attack));
        if (_war is null)
            _parties[0].Guild?.Change(World, GuildNumType.GUILD_NUM_CAPITAL, LootOf(Attack).Money);
        object[] best = [.. ranks.Index().Take(ListLength).SelectMany(
            one => (object[])[one.Index + 1, new WideStr(one.Item.Fighter.Name), new WideStr(PartyOf(one.Item).Name), one.Item.Points])];
        foreach (BattleScore one in ranks.Where(static one => one.Fighter.Traveller is null))
        {
            Player player = one.Fighter;
            string result = Winner == one.Side ? "plunder_win" : "plunder_loss",
                score = one.Points == 0 ? "" : one.Points < 100 ? "plunder_score_1" : "plunder_score_2";
            string awards = BattleKind.AwardsOf(World, result, score);
            if (!BattleKind.Pay(player, this, ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_BATTLE, awards))
                continue;
            (int money, int treasures) = LootOf(one.Side);
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_END_REASON,
                Winner == Attack ? PlunderEndReason.PLUNDER_END_REASON_ATTACK : PlunderEndReason.PLUNDER_END_REASON_DEFEND, Home);
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RES, Currency.Copper, money, Kind(treasures), treasures);
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RANKING, [best.Length / 4, .. best]);
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT, Winner, 0, score, result, 0);
        }
    }

    private Building Build(BattleBuilding row)
    {
        Building building = World.Build(row.NpcID.Split(',')[0], Scene, World.PlaceOf(row.NpcID), Level * HealthPerLevel);
        building.Belong(Defend, _parties[1].Guild?.Nation ?? Defend);
        WarnHolders(building, player => Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BUILDING_ALARM, int.Parse(row.ID, null)));
        return _buildings[row.ID] = building;
    }

    private bool Stands(string id) => !_buildings.TryGetValue(id, out Building? building) ? id == Tower : !building.IsDead;

    private Party PartyOf(BattleScore one) => one.Side == Attack && one.Fighter.Guild != _parties[0].Name && one.Fighter.Traveller is null
        ? new(GuildBook.Of(one.Fighter), "Hired sword")
        : _parties[one.Side - 1];

    /// <summary>Where the treasure is, is nothing else; the last building holds what can't be shared out.</summary>
    private Booty ContentOf(string id) => id == Shrine && _stake.Treasures > 0 ? new(0, _stake.Treasures)
        : id != Chest ? new(_stake.Money / 100 * s_worths[id].Percent, 0)
        : new(_stake.Money - s_worths.Keys.Where(static one => one != Chest).Sum(one => ContentOf(one).Money), 0);

    /// <summary>The attackers have what has fallen, the defenders what is left.</summary>
    private Booty LootOf(int side)
    {
        Booty[] held =
            [.. s_worths.Keys.Where(id => side == Attack == (_buildings.TryGetValue(id, out Building? one) && one.IsDead))
                .Select(ContentOf)];
        return new(held.Sum(static one => one.Money), held.Sum(static one => one.Treasures));
    }

    /// <summary>On the wire, the kind of the treasures; empty where there are none.</summary>
    private string Kind(int treasures) => treasures > 0 && _war is not null ? $"{(int)_war.Treasure}" : "";

    private void SendAll(S2C_Bat_Logic_Sub_Msg what, params object[] values)
    {
        foreach (Player player in Scene.Players)
            Send(player, what, values);
    }

    /// <summary>Clients know by their guild on which side they are, and by that what buildings are called.</summary>
    private void TellParties(Player player)
    {
        int[] sides = [Attack, Defend];
        Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_DATA, [2, .. sides.SelectMany(side =>
            (object[])[side, new WideStr(_parties[side - 1].Name), _parties[side - 1].Guild?.Icon ?? 0,
                new WideStr(_parties[side - 1].ShortName), PointsOf(side)])]);
        Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_RESOURCE_DATA, [2, .. sides.SelectMany(side =>
            (object[])[side, new WideStr(_parties[side - 1].Name), 0, LootOf(side).Money,
                Kind(LootOf(side).Treasures), LootOf(side).Treasures])]);
    }

    private void TellBuildings(Player player) =>
        Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_BUILDING, [s_worths.Count, .. s_worths.SelectMany(one =>
        {
            Building? building = _buildings.GetValueOrDefault(one.Key);
            int owner = ScoreOf(player)?.Side == Defend ? player.Nation : 3 - player.Nation;
            return (object[])[
                building is { IsShut: false }, (int.Parse(one.Key, null) << 24) | (owner << 16) | (Defend << 8) | (building?.Percent ?? 0),
                0,
                ContentOf(one.Key).Money, Kind(ContentOf(one.Key).Treasures), ContentOf(one.Key).Treasures];
        })]);

    private void TellOwn(Player player)
    {
        if (ScoreOf(player) is { } score)
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_PERSONAL_DATA, score.Points,
                Ranks.Index().First(one => one.Item == score).Index + 1);
    }

    private void Command(int side, string id)
    {
        if (!HasBegun || !_buildings.TryGetValue(id, out Building? building) || building.IsDead || (side == Attack && building.IsShut))
            return;
        _orders[side] = (id, World.Now + s_obedience);
        foreach (Player player in Scene.Players.Where(one => ScoreOf(one)?.Side == side))
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_ORDER, int.Parse(id, null), side);
    }

    /// <summary>Without an order each takes or holds one of those that can be reached; two go with whoever leads them.</summary>
    private Place OrderOf(int side, int number)
    {
        if (_orders.TryGetValue(side, out var order) && World.Now < order.Until && !_buildings[order.Building].IsDead)
            return _buildings[order.Building].Place;
        if (number >= s_soldiers[side - 1] - 2 && BesideLeader(side, number) is { } place)
            return place;
        Building[] open = [.. _buildings.Values.Where(static one => one.CanBeStruck)];
        return open.Length == 0 ? StartOf(side) : open[number % open.Length].Place;
    }
}
