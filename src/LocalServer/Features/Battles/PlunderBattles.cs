/*
 * Runs battles in which one side attacks the buildings of another for a share of money and
 * treasures. The feature class opens a battle for each war that CityWars has next, or a single one
 * between two guilds from Contestants, which the melee uses too. In the battle, OnStageStart
 * builds the tower and the inner buildings, and OnBuildingLost drives the rest: the tower's fall
 * lifts the protection, the fall of the others brings the chest, and the chest's fall ends it. The
 * booty isn't stored as it changes hands, but worked out from _buildings when needed, for the
 * clients and for OnRanked.
 */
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
/// One guild plunders another, on the evenings in the calendar. Players who belong to neither guild fight for the attackers, as hired
/// swords.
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
        // The counterpart of OnDeath, which opens the panel: however the player was revived, the
        // change of the property closes it.
        features.OnChanged(ObjPropDefine.PropDead, static player =>
        {
            if (!player.IsDead && player.Scene?.Run is PlunderBattle)
                PlunderBattle.Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_REVIVE_PANEL_CLOSE);
        });
    }

    /// <summary>Guilds with players online come first, then other guilds with players, then the strongest.</summary>
    public static IEnumerable<Guild> Contestants(GameWorld world) =>
        GuildBook.All(world).OrderByDescending(guild => guild.Roles(world).Count(static role => role.IsOnline))
            .ThenByDescending(guild => guild.HasPlayers(world));

    private static IEnumerable<Battle> Open(GameWorld world)
    {
        // Select is lazy: a scene and its battle are created when the caller reaches that war.
        // Going through the result twice would open them twice.
        if (CityWars.NextWars(world) is { Count: > 0 } wars)
            return wars.Select(war => new PlunderBattle(world, world.OpenCopy(Scene)!, new(war.Attacker, ""), new(war.Defender, ""), war));
        Guild? attacks = Contestants(world).FirstOrDefault();
        // False sorts before true, so guilds of another nation come first, and the stable sort
        // keeps the order of Contestants among them. A guild of the same nation is taken if there
        // is no other. With fewer than two guilds the lambda never runs, so attacks may be null
        // there, and the party has just a name.
        Guild? defends = Contestants(world).Skip(1).OrderBy(guild => guild.Nation == attacks!.Nation).FirstOrDefault();
        return [new PlunderBattle(world, world.OpenCopy(Scene)!, new(attacks, "Herons"), new(defends, "Tigers"))];
    }
}

/// <summary>The guild of a side in a plunder battle, or a hired sword's own guild. Only a name if there is none.</summary>
internal sealed record Party(Guild? Guild, string NameWithoutGuild)
{
    public string Name => Guild?.Name ?? NameWithoutGuild;

    /// <summary>
    /// Falls back to the full name if the guild has no short one, and from there to the name
    /// without a guild.
    /// </summary>
    public string ShortName => Guild is { ShortName.Length: > 0 } guild ? guild.ShortName : Name;
}

/// <summary>
/// The defenders hold a fort. Its gate opens when the tower before it has fallen. Behind it are the stores, and when those have fallen, a
/// chest appears. The attackers win by breaking the chest; if the time runs out, the defenders win.
/// </summary>
internal sealed class PlunderBattle : Battle
{
    /// <summary>
    /// Sides count from 1, while _parties and s_soldierCounts count from 0, hence the side - 1 in
    /// many places.
    /// </summary>
    private const int Attackers = 1;
    private const int Defenders = 2;
    private const int BuildingHealthPerLevel = 2200;
    private const int RevivalPriceInGold = 10;
    private const int RankListLength = 20;
    private const int LeaveDelayMilliseconds = 60_000;
    /// <summary>
    /// These are the IDs of rows in the building table, and they are also the keys of
    /// s_buildingValues and _buildings. All three must agree.
    /// </summary>
    private const string TowerId = "5";
    private const string ShrineId = "2";
    private const string ChestId = "1";

    private static readonly TimeSpan s_orderDuration = TimeSpan.FromSeconds(60);

    /// <summary>The points for destroying a building, and its share of the fort's money. The chest gets what the others leave.</summary>
    private static readonly Dictionary<string, (int Points, int Percent)> s_buildingValues =
        new() { [TowerId] = (60, 5), ["4"] = (50, 20), ["3"] = (50, 20), [ShrineId] = (50, 10), [ChestId] = (150, 45) };

    /// <summary>The booty of a battle that doesn't belong to a war for a city.</summary>
    private static readonly Booty s_defaultBooty = new(10_000, 0);

    /// <summary>There are fewer defenders, since they revive next to their buildings.</summary>
    private static readonly int[] s_soldierCounts = [10, 8];

    private readonly Party[] _parties;
    /// <summary>
    /// Null for a battle outside a war. The default booty is used then, and OnRanked pays the money
    /// straight to the attacking guild.
    /// </summary>
    private readonly CityWar? _war;
    private readonly Booty _booty;
    /// <summary>
    /// By the ID of the row. Fallen buildings stay in it, which is how BootyOf knows them. The
    /// chest has no entry until the others have fallen.
    /// </summary>
    private readonly Dictionary<string, Building> _buildings = [];
    /// <summary>
    /// The latest order of each side. A new one replaces the old, and expired ones are ignored, not
    /// removed.
    /// </summary>
    private readonly Dictionary<int, (string Building, DateTimeOffset Until)> _orders = [];

    public PlunderBattle(GameWorld world, Scene scene, Party attacks, Party defends, CityWar? war = null)
        : base(world, scene, TimeSpan.FromSeconds(60), TimeSpan.FromMinutes(11))
    {
        _parties = [attacks, defends];
        (_war, _booty) = (war, war?.Stake ?? s_defaultBooty);
        scene.Set("BattleType", 0);
    }

    protected override (int Kill, int Help) PointValues => (5, 2);

    private IEnumerable<BattleBuilding> Rows => World.Tables.Get<BattleBuildingData>().GetBuildsByType(1);

    public static void Send(Player player, S2C_Bat_Logic_Sub_Msg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, [message, .. values]);

    /// <summary>
    /// Everyone outside the defending guild attacks. If the defenders are just a name without a
    /// guild, no player can match, and all attack.
    /// </summary>
    public override int SideFor(Player player) =>
        player.Guild.Length > 0 && player.Guild == _parties[1].Guild?.Name ? Defenders : Attackers;

    /// <summary>
    /// Without a war the comparison is with null, which gives false.
    /// </summary>
    protected internal override bool IsForGuildOf(Player player) => _war?.SideOf(player) > 0;

    /// <summary>Handles a request for the ranking or a revival, or an order of a guild master.</summary>
    public void Answer(Player player, Request request)
    {
        // Int takes the next value of the request, so the order of reading matters: first the kind
        // of message, then, for an order, the ID of the building. The condition of that case must
        // not read from the request.
        switch ((C2S_Bat_Logic_Sub_Msg)request.Int())
        {
            case C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_SATF_REVIVE:
                Deaths.ReviveAtStart(player);
                break;
            case C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_STAND_REVIVE:
                Deaths.BuyRevive(player, RevivalPriceInGold);
                break;
            case C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_KILL_RANKING:
                object[] best = [.. Ranking.Index().Take(RankListLength).SelectMany(entry => (object[])[
                    entry.Index + 1, new WideStr(entry.Item.Player.Name), PartyOf(entry.Item).Guild?.Icon ?? 0,
                    new WideStr(PartyOf(entry.Item).ShortName),
                    entry.Item.Kills, entry.Item.Deaths, entry.Item.Assists, entry.Item.Points])];
                Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RANKING, [best.Length / 8, .. best]);
                break;
            // The sender must fight for their own guild, so the master of a hired sword's guild
            // can't command the attackers. The default of -1 keeps a missing position from
            // counting as 0, the one position that may give orders.
            case C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_SEND_ORDER
                when ScoreOf(player) is { } score && player.Guild.Length > 0 && player.Guild == _parties[score.Side - 1].Guild?.Name
                    && player.Get(ObjPropDefine.PropGuildPosition, -1) == 0:
                GiveOrder(score.Side, $"{request.Int()}");
                break;
        }
    }

    /// <summary>
    /// Points don't matter here: however many the attackers have, the defenders lead until the
    /// chest falls.
    /// </summary>
    protected override int FindLeadingSide() => Defenders;

    /// <summary>Both forts are shut until the battle begins, then the defenders' fort until the tower before it has fallen.</summary>
    protected override IEnumerable<CampBattlePassTpl> Gates =>
        !HasBegun && !IsOver ? GatesAt(stage: 1) : IsStanding(TowerId) ? GatesAt(stage: 2) : [];

    private IEnumerable<CampBattlePassTpl> GatesAt(int stage) => World.Tables.Get<CampBattlePassData>()
        .GetDataByIdStr(World.Tables.Get<PlunderBattlePassData>().GetTemplate(stage)?.PassIDs ?? "");

    /// <summary>The defenders start in front of their gate until it is open.</summary>
    protected override Position StartPositionOf(int side) =>
        World.PositionOf(side == Attackers ? "field_south" : IsStanding(TowerId) ? "plunder_line" : "field_north")
            .Towards(World.PositionOf("field_ring"));

    protected override void OnStageStart(int stage)
    {
        CityWars.LogBegin(World, _war);
        // The chest waits for OnBuildingLost. The tower alone starts without protection, so the
        // attackers have to take it first.
        foreach (BattleBuilding row in Rows.Where(static row => row.ID != ChestId))
            Build(row).IsProtected = row.ID != TowerId;
        // The destination is a function, as soldiers change their target when buildings fall or an
        // order comes.
        foreach (int side in (int[])[Attackers, Defenders])
            AddSoldiers(side, s_soldierCounts[side - 1], HighestLevel, number => DestinationOf(side, number),
                _parties[side - 1].Guild?.Name ?? "");
    }

    protected internal override void OnSceneLoaded(Player player)
    {
        TellParties(player);
        TellBuildings(player);
        TellOwnScore(player);
    }

    /// <summary>
    /// The health of the buildings and the points of both sides stand for the state. OnSceneLoaded
    /// sends the full picture, so it serves for the refresh too.
    /// </summary>
    protected override void OnSecond() =>
        SendIfChanged((_buildings.Values.Sum(static building => building.HP), PointsOf(Attackers), PointsOf(Defenders)), OnSceneLoaded);

    protected override void OnDeath(Fighter victim, Fighter? attacker)
    {
        base.OnDeath(victim, attacker);
        if (victim is Player { IsOnline: true } player)
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_REVIVE_PANEL_OPEN, RevivalPriceInGold);
    }

    protected override void OnBuildingLost(Building building, BattleScore? attacker)
    {
        // With the default 10,000, the tower holds 10,000 / 100 * 5 = 500, "4" and "3" hold 2000
        // each and the shrine 1000. The chest gets the remaining 4500, along with what the
        // division by 100 drops. If the shrine holds treasures, it has no money, and the chest
        // gets 5500.
        string id = _buildings.First(pair => pair.Value == building).Key;
        (int money, int treasures) = BootyIn(id);
        // A building can fall without a credited attacker. Then nobody gets points, and the name
        // in the message is empty.
        attacker?.Points += s_buildingValues[id].Points;
        SendAll(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_CAPTURE_BUILDING,
            int.Parse(id, null), new WideStr(attacker?.Player.Name ?? ""), new WideStr(_parties[0].Name), 0, 0,
            money, TreasureKind(treasures), treasures);
        SendAll(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_ALARM_SCORE, new WideStr(""), PointsOf(Attackers), PointsOf(Defenders));
        if (id == TowerId)
        {
            foreach (Building inner in _buildings.Values)
                inner.IsProtected = false;
        }
        // This must come before the test for remaining buildings. When the chest falls nothing
        // stands any more, and that test would build another chest.
        if (id == ChestId)
        {
            Win(Attackers);
        }
        else if (!_buildings.Values.Any(static building => !building.IsDead))
        {
            // Reached when the four other buildings are dead. It relies on the building just lost
            // already counting as dead.
            Build(Rows.First(static row => row.ID == ChestId));
            SendAll(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_BOX_APPEAR);
        }
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        // If nobody has joined, the war stays undecided for now.
        if (ranks.Count > 0)
            CityWars.ApplyResult(World, _war, Winner, BootyOf(Attackers));
        // Outside a war, the attackers' guild keeps the money of the fallen buildings even if it
        // lost the battle.
        if (_war is null)
            _parties[0].Guild?.Change(World, GuildNumType.GUILD_NUM_CAPITAL, BootyOf(Attackers).Money);
        object[] best = [.. ranks.Index().Take(RankListLength).SelectMany(
            entry => (object[])[entry.Index + 1, new WideStr(entry.Item.Player.Name), new WideStr(PartyOf(entry.Item).Name),
                entry.Item.Points])];
        foreach (BattleScore score in ranks.Where(static score => score.Player.Traveller is null))
        {
            Player player = score.Player;
            // The result depends on the side, the second award on the player's own points: none
            // for 0, the first kind for 1 to 99 and the second from 100.
            string result = Winner == score.Side ? "plunder_win" : "plunder_loss",
                scoreAward = score.Points == 0 ? "" : score.Points < 100 ? "plunder_score_1" : "plunder_score_2";
            string awards = BattleKind.AwardsOf(World, result, scoreAward);
            // A player who isn't paid gets none of the messages about the end.
            if (!BattleKind.Pay(player, this, ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_BATTLE, awards))
                continue;
            (int money, int treasures) = BootyOf(score.Side);
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_END_REASON,
                Winner == Attackers ? PlunderEndReason.PLUNDER_END_REASON_ATTACK
                : PlunderEndReason.PLUNDER_END_REASON_DEFEND, LeaveDelayMilliseconds);
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RES, Currency.Copper, money, TreasureKind(treasures),
                treasures);
            // Four values for each listed player, so the length divided by 4 is their number.
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RANKING, [best.Length / 4, .. best]);
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT, Winner, 0, scoreAward, result, 0);
        }
    }

    /// <summary>
    /// NpcID may list several IDs separated by commas: the first one is spawned, but the whole text
    /// is the key of the position. Health follows the highest level at this time, so level 50 gives
    /// 50 * 2200 = 110,000. The chest is built later and may therefore get another level.
    /// </summary>
    private Building Build(BattleBuilding row)
    {
        Building building = World.AddBuilding(
            row.NpcID.Split(',')[0], Scene, World.PositionOf(row.NpcID), HighestLevel * BuildingHealthPerLevel);
        building.SetOwner(Defenders, _parties[1].Guild?.Nation ?? Defenders);
        WarnOwners(building, player => Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BUILDING_ALARM, int.Parse(row.ID, null)));
        return _buildings[row.ID] = building;
    }

    /// <summary>
    /// Before OnStageStart there are no buildings. The tower counts as standing then, which keeps
    /// the defenders' gate shut and their start in front of it, while the others count as not
    /// standing.
    /// </summary>
    private bool IsStanding(string id) => !_buildings.TryGetValue(id, out Building? building) ? id == TowerId : !building.IsDead;

    /// <summary>
    /// A player who attacks under another guild's name, or none, is shown with their own guild or
    /// as a hired sword. Travellers take the name of their side.
    /// </summary>
    private Party PartyOf(BattleScore score) => score.Side == Attackers && score.Player.Guild != _parties[0].Name
        && score.Player.Traveller is null
        ? new(GuildBook.Of(score.Player), "Hired sword")
        : _parties[score.Side - 1];

    /// <summary>The shrine holds the treasures, if there are any, and the chest the rest of the money.</summary>
    private Booty BootyIn(string id) => id == ShrineId && _booty.Treasures > 0 ? new(0, _booty.Treasures)
        : id != ChestId ? new(_booty.Money / 100 * s_buildingValues[id].Percent, 0)
        : new(_booty.Money - s_buildingValues.Keys.Where(static id => id != ChestId).Sum(id => BootyIn(id).Money), 0);

    /// <summary>The attackers get what the fallen buildings held, the defenders the rest.</summary>
    private Booty BootyOf(int side)
    {
        // The filter compares two truths: for the attackers it keeps fallen buildings, for the
        // defenders those that stand or aren't built yet. Each building so counts for exactly one
        // side. With 10,000 and the tower and "4" fallen, the attackers have 500 + 2000 = 2500 and
        // the defenders 7500.
        Booty[] parts =
            [.. s_buildingValues.Keys
                .Where(id => side == Attackers == (_buildings.TryGetValue(id, out Building? building) && building.IsDead))
                .Select(BootyIn)];
        return new(parts.Sum(static booty => booty.Money), parts.Sum(static booty => booty.Treasures));
    }

    /// <summary>As clients expect it: empty without treasures.</summary>
    private string TreasureKind(int treasures) => treasures > 0 && _war is not null ? $"{(int)_war.Treasure}" : "";

    private void SendAll(S2C_Bat_Logic_Sub_Msg message, params object[] values)
    {
        foreach (Player player in Scene.Players)
            Send(player, message, values);
    }

    /// <summary>Clients compare these names with the player's guild to know the player's side.</summary>
    private void TellParties(Player player)
    {
        int[] sides = [Attackers, Defenders];
        Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_DATA, [2, .. sides.SelectMany(side =>
            (object[])[side, new WideStr(_parties[side - 1].Name), _parties[side - 1].Guild?.Icon ?? 0,
                new WideStr(_parties[side - 1].ShortName), PointsOf(side)])]);
        Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_RESOURCE_DATA, [2, .. sides.SelectMany(side =>
            (object[])[side, new WideStr(_parties[side - 1].Name), 0, BootyOf(side).Money,
                TreasureKind(BootyOf(side).Treasures), BootyOf(side).Treasures])]);
    }

    /// <summary>
    /// Lists the buildings of s_buildingValues and not those in the scene, so the chest is sent
    /// before it appears, with 0 health and as not open to attack.
    /// </summary>
    private void TellBuildings(Player player) =>
        Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_BUILDING,
            [s_buildingValues.Count, .. s_buildingValues.SelectMany(value =>
        {
            Building? building = _buildings.GetValueOrDefault(value.Key);
            // Depends on who receives it: defenders see their own nation as the owner, others the
            // opposite one, as 3 - 1 = 2 and 3 - 2 = 1. So the fort looks hostile to an attacker
            // of the same nation too.
            int owner = ScoreOf(player)?.Side == Defenders ? player.Nation : 3 - player.Nation;
            // The second value packs four numbers into one, eight bits each: ID, owner, side and
            // health. Building 5 with owner 1, side 2 and 80 percent gives 0x05010250. A part
            // above 255 would spill into the next one.
            return (object[])[
                building is { IsProtected: false },
                (int.Parse(value.Key, null) << 24) | (owner << 16) | (Defenders << 8) | (building?.HealthPercent ?? 0), 0,
                BootyIn(value.Key).Money, TreasureKind(BootyIn(value.Key).Treasures), BootyIn(value.Key).Treasures];
        })]);

    /// <summary>
    /// Players without a score get nothing. The place is the index in Ranking plus 1.
    /// </summary>
    private void TellOwnScore(Player player)
    {
        if (ScoreOf(player) is { } score)
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_PERSONAL_DATA, score.Points,
                Ranking.Index().First(entry => entry.Item == score).Index + 1);
    }

    /// <summary>
    /// The ID comes from the client, so it may be unknown. Attackers can't be sent to a protected
    /// building, but defenders can, as they may want to guard it.
    /// </summary>
    private void GiveOrder(int side, string id)
    {
        if (!HasBegun || !_buildings.TryGetValue(id, out Building? building) || building.IsDead
            || (side == Attackers && building.IsProtected))
            return;
        _orders[side] = (id, World.Now + s_orderDuration);
        foreach (Player player in Scene.Players.Where(player => ScoreOf(player)?.Side == side))
            Send(player, S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_ORDER, int.Parse(id, null), side);
    }

    /// <summary>
    /// Without an order, the last two soldiers follow a player if their side has one, and the others spread over the buildings that can be
    /// attacked.
    /// </summary>
    private Position DestinationOf(int side, int number)
    {
        // The lookup can't fail: GiveOrder stores IDs that are in _buildings, and no entry is
        // removed. The order ends after its 60 seconds or when its building falls, whichever comes
        // first.
        if (_orders.TryGetValue(side, out var order) && World.Now < order.Until && !_buildings[order.Building].IsDead)
            return _buildings[order.Building].Position;
        if (number >= s_soldierCounts[side - 1] - 2 && PositionBesideLeader(side, number) is { } position)
            return position;
        // With three buildings open, soldier 4 goes to index 4 % 3 = 1. When none is open, the
        // soldiers return to their start, which also avoids a division by zero.
        Building[] open = [.. _buildings.Values.Where(static building => building.CanBeAttacked)];
        return open.Length == 0 ? StartPositionOf(side) : open[number % open.Length].Position;
    }
}
