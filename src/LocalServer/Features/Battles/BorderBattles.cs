/*
 * Lets the two nations fight over towers in a copy of the border scene, and keeps a weekly ranking
 * from the results. BorderBattles registers a BattleKind, which opens the battles on a timer, and
 * passes client requests on to the battle in whose scene the player is. OnStageStart fills the
 * battle's dictionary of towers; from then on defeat, final score, soldiers' destinations and the
 * health sent to clients are read from it. OnRanked adds the points to Honour, which EndWeek turns
 * into letters and sets back to zero.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>
/// A battle of the two nations at the border, each half hour. The one at 21:30 is the evening's activity. The points of a week count as
/// honour, for which there are awards each Monday.
/// </summary>
internal sealed class BorderBattles : IFeature
{
    public const string HonourList = "frontier_honour_rank_list";

    public void Register(FeatureTable features)
    {
        var kind = new BattleKind(features, "border", ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND,
            static world => [new BorderBattle(world, world.OpenCopy(world.Constant("BorderSceneId"))!)], TellState);
        // Every is in minutes. Repeat waits for the next multiple of it: with 30, a world started
        // at 20:10 plans its first battle for 20:30. No activity is passed as a limit, so the
        // battles go on all day. The row must exist here.
        features.OnStart(world => world.After(TimeSpan.Zero, () => kind.Repeat(world, TimeSpan.FromMinutes(
            world.Tables.Get<ActivityData>().Find((int)ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND)!.Every))));
        // The timer may be due at the same moment. Begin does nothing while a battle runs, so
        // whichever comes second opens no other.
        features.OnActivityHours(ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND, kind.Begin, static _ => { });
        features.Rankings.Add(HonourList, static role => role.Notes<Honour>().Points);
        features.OnStart(static world => world.EveryDay(TimeOnly.MinValue, () =>
        {
            if (world.Now.DayOfWeek == DayOfWeek.Monday)
                EndWeek(world);
        }));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_REQUEST_ENTRY_SCENE,
            (player, _) => kind.Join(player, player.Nation));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_LEAVE_SCENE,
            static (player, _) => BattleKind.Leave(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_GET_ON_VEHICLE,
            static (player, request) => (player.Scene?.Run as BorderBattle)?.Siege.TakeWeapon(player, (VehicleType)request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_GET_DOWN_VEHICLE,
            static (player, _) => (player.Scene?.Run as BorderBattle)?.Siege.DropWeapon(player));
    }

    /// <summary>Sends the week's awards and resets the ranking.</summary>
    private static void EndWeek(GameWorld world)
    {
        foreach ((int index, Player player) in world.Features.Rankings.RolesIn(world, HonourList).Index())
        {
            int rank = index + 1;
            // Both ends of a band belong to it: one from 4 to 10 takes in ranks 4 and 10. A rank
            // in no band brings no letter, but its points are reset all the same.
            if (world.Tables.Get<BorderRankRewardsData>().GetAll()
                .FirstOrDefault(band => band.MinRank <= rank && rank <= band.MaxRank) is { } band)
                Letters.Send(player, "letter_border", $"letter_border_text,{rank}", band.GlobalRankRewards);
            player.Notes<Honour>().Points = 0;
        }
    }

    /// <summary>
    /// Phases other than preparation and end count as begun. Seconds are rounded up, so 59.2 is
    /// sent as 60, and 0 only when no time is left.
    /// </summary>
    private static void TellState(Player player, BattleNews news) => player.Send(
        CallbackDefine.SERVER_CUSTOMMSG_BORDER, ENetServerFrontierMsg.S2C_FRONTIER_TOWER_ACTIVITY_STATE,
        news.Phase switch
        {
            BattleState.BATTLE_STATE_PREPARE => BorderType.FRO_ACTIVATE_BEFORE,
            BattleState.BATTLE_STATE_END => BorderType.FRO_ACTIVATE_END,
            _ => BorderType.FRO_ACTIVATE_BEGIN,
        },
        (int)Math.Ceiling(news.Left.TotalSeconds));

    /// <summary>A player's points of this week.</summary>
    public sealed class Honour
    {
        public int Points { get; set; }
    }
}

/// <summary>
/// Each nation has three towers. A nation that loses all of them loses the battle. When the time is over, the nation with more towers wins.
/// If both have the same number, the points decide.
/// </summary>
internal sealed class BorderBattle : Battle
{
    private const int SoldiersPerSide = 10;
    private const int PointsPerTower = 10;
    private const int PointsPerLeader = 15;
    private const int TowerHealthPerLevel = 5000;
    private const int RankListLength = 20;

    /// <summary>
    /// The standing with the player's nation that a victory gives, and the most that points add to it. The table "HonerLink" promises the
    /// sum of both.
    /// </summary>
    private const int VictoryStanding = 60;

    /// <summary>
    /// Nation and type of each tower. Fallen towers stay in it, so that clients still hear of them;
    /// StandingTowers leaves them out.
    /// </summary>
    private readonly Dictionary<Building, (int Nation, int Type)> _towers = [];

    /// <summary>
    /// The base constructor runs before Siege is set, so nothing that it calls may use Siege.
    /// </summary>
    public BorderBattle(GameWorld world, Scene scene) : base(world, scene, TimeSpan.FromSeconds(60), TimeSpan.FromMinutes(11)) =>
        Siege = new(this);

    public SiegeWeapons Siege { get; }

    protected override (int Kill, int Help) PointValues => (1, 0);

    public override int SideFor(Player player) => player.Nation;

    protected override IEnumerable<CampBattlePassTpl> Gates => GatesOf(3);

    /// <summary>
    /// A tower outweighs any difference in points below 1000: two towers with 150 points make 2150
    /// and beat one tower with 900, which makes 1900.
    /// </summary>
    protected override int FinalScore(int side) => (StandingTowers(side).Count() * 1000) + PointsOf(side);

    /// <summary>
    /// The towers come before the soldiers because DestinationOf chooses among them, and falls back
    /// on start positions if there are none.
    /// </summary>
    protected override void OnStageStart(int stage)
    {
        foreach (BattleBuilding row in World.Tables.Get<BattleBuildingData>().GetBuildsByType(3))
        {
            Building tower = World.AddBuilding(row.NpcID, Scene, World.PositionOf(row.NpcID), HighestLevel * TowerHealthPerLevel);
            tower.SetOwner(row.Nation, row.Nation);

            // Clients only let a ram attack objects with this value.
            tower.Set(ObjPropDefine.PropFrontierTransState, 1);
            _towers.Add(tower, (row.Nation, row.BuildingType));
        }
        Siege.SummonStocks();
        foreach (int side in (int[])[1, 2])
        {
            AddSoldiers(side, SoldiersPerSide, HighestLevel, number => DestinationOf(side, number));
            SummonLeader(side);
        }
    }

    protected override void OnEnter(Player player) => Siege.SyncUsedSupplies(player);

    protected internal override void OnSceneLoaded(Player player)
    {
        TellTowers(player);
        Siege.LinkRams(player);
    }

    protected override void OnSecond() => SendIfChanged(_towers.Keys.Sum(static tower => tower.HP), TellTowers);

    /// <summary>
    /// The attacker is null if no fighter gets the credit; the loss is then still announced and can
    /// still end the battle. The lost tower must already count as dead, or StandingTowers would
    /// include it and the fall of the last one would decide nothing. Sides are 1 and 2, so 3 -
    /// nation is the other.
    /// </summary>
    protected override void OnBuildingLost(Building building, BattleScore? attacker)
    {
        (int nation, int type) = _towers[building];
        attacker?.Points += PointsPerTower;
        Send(ENetServerFrontierMsg.S2C_FRONTIER_TOWER_DEAD, type, nation);
        if (!StandingTowers(nation).Any())
            Win(3 - nation);
    }

    protected override void OnDeath(Fighter victim, Fighter? attacker)
    {
        base.OnDeath(victim, attacker);
        if (victim is Player player)
            Siege.DropWeapon(player);
        else if (victim is Monster leader)
            GiveAwards(leader, attacker);
    }

    protected internal override void OnLeave(Player player)
    {
        Siege.DropWeapon(player);
        player.Set(ObjPropDefine.UseVehicleSource, 0);
        base.OnLeave(player);
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        // A flat list with three values for each of at most 20 fighters, hence the division by 3
        // where the count is sent. It is the same for all receivers.
        object[] rankList =
            [.. ranks.Take(RankListLength)
                .SelectMany(static score => (object[])[new WideStr(score.Player.Name), score.Side, score.Points])];
        foreach ((int index, BattleScore score) in ranks.Index())
        {
            Player player = score.Player;
            // Travellers get no honour, awards or result, but keep their place in the ranking: a
            // player behind one in first place is still second.
            if (player.Traveller is not null)
                continue;
            player.Notes<BorderBattles.Honour>().Points += score.Points;
            string result = score.Side == Winner
                ? $"CapitalBattleSoul:60,CapitalCopper:1500,CapitalCampvalue:{VictoryStanding}"
                : $"CapitalBattleSoul:30,CapitalCopper:600,CapitalCampvalue:{VictoryStanding / 2}";
            // 80 points add 160 CapitalBattleSoul but only 60 CapitalCampvalue, the limit, which
            // makes 120 of the latter for a winner and 90 for a loser. Without points the string
            // stays empty, and no comma is appended to the result below.
            string scoreAward = score.Points == 0 ? ""
                : $"CapitalBattleSoul:{score.Points * 2},CapitalCampvalue:{Math.Min(score.Points, VictoryStanding)}";
            if (!BattleKind.Pay(player, this, ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND,
                scoreAward.Length > 0 ? $"{result},{scoreAward}" : result))
                continue;
            Siege.DropWeapon(player);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BORDER,
                [ENetServerFrontierMsg.S2C_FRONTIER_TOWER_RESULT, Winner, result, scoreAward, index + 1, score.Points, rankList.Length / 3,
                    .. rankList]);
        }

        // Without fighters there is no result.
        foreach (Player player in ranks.Count > 0 ? World.Players : [])
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BORDER, ENetServerFrontierMsg.S2C_FRONTIER_TOWER_WIN_NATIOn, Winner);
        // Battles at other times of the day open no treasury.
        if (ActivityHours.IsOpen(World, ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND))
            Treasury.Open(World, Winner);
    }

    /// <summary>
    /// The query runs anew each time it is enumerated, so it reflects the towers that stand at that
    /// moment.
    /// </summary>
    private IEnumerable<Building> StandingTowers(int nation) => _towers.Where(tower => tower.Value.Nation == nation && !tower.Key.IsDead)
        .OrderBy(static tower => tower.Value.Type)
        .Select(static tower => tower.Key);

    /// <summary>Each nation has a leader, who stands aside from the towers and fights for it.</summary>
    private void SummonLeader(int nation)
    {
        string id = World.Tables.Get<GameConfigData>().Find(nation == 1 ? "BorderBossJH" : "BorderBossCT")!.Value;
        var leader = (Monster)World.Spawn(id, Scene, World.PositionOf(id).Towards(World.PositionOf("field_ring")));
        leader.Set(ObjPropDefine.PropCamp, nation);
        leader.Set(ObjPropDefine.PropNation, nation);
        leader.SetLevel(GrowthOf(leader).DisplayLevel);
    }

    private BossGrowTpl GrowthOf(Monster leader) =>
        World.Tables.Get<BossGrowData>().Find($"{leader.Row.Id}_{Dungeons.FieldBosses.StageOf(World, leader.Row.Id)}")!;

    /// <summary>The killer gets points and an award. After some kills, the next leader is stronger.</summary>
    private void GiveAwards(Monster leader, Fighter? killedBy)
    {
        if (killedBy?.CreditedPlayer is not { } killer || ScoreOf(killer) is not { } score)
            return;
        score.Points += PointsPerLeader;
        if (killer.Traveller is null)
            Awards.Give(killer, GrowthOf(leader).AwardID, "letter_battle");
        // Counted last, because GrowthOf looks up the current stage at each call, and the award
        // must be that of the leader who was killed.
        Dungeons.FieldBosses.CountKill(World, leader.Row.Id);
    }

    /// <summary>
    /// Of ten soldiers, four defend their towers, two follow a player if their side has one, and the others attack together.
    /// </summary>
    private Position DestinationOf(int side, int number)
    {
        // Falls through to the attack if there is nobody to follow. Attackers break a tie in
        // health by (type + side) % 3: side 1 begins with a type that leaves 2 when divided by 3,
        // side 2 with one that leaves 1.
        if (number >= 8 && PositionBesideLeader(side, number) is { } position)
            return position;
        // The remainder spreads the defenders over what is left: soldiers 0 to 3 take towers 0, 1,
        // 2, 0 of three, and 0, 1, 0, 1 of two.
        if (number < 4)
            return StandingTowers(side).ToArray() is { Length: > 0 } own ? own[number % own.Length].Position : StartPositionOf(side);

        // At first one side attacks in the east and the other in the west. After that the weakest tower comes first.
        return StandingTowers(3 - side)
            .OrderBy(static tower => tower.HP)
            .ThenBy(tower => (_towers[tower].Type + side) % 3).FirstOrDefault()?.Position ?? StartPositionOf(3 - side);
    }

    private void TellTowers(Player player) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_BORDER,
        [ENetServerFrontierMsg.S2C_FRONTIER_CENTER_TOWER_HP, _towers.Count,
            .. _towers.SelectMany(static tower => (object[])[tower.Value.Nation, tower.Value.Type, tower.Key.HP, tower.Key.MaxHP])]);

    private void Send(params object[] values)
    {
        foreach (Player player in Scene.Players)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BORDER, values);
    }
}
