using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>
/// The two nations fight at the border, each half hour; the one at 21:30 is the evening's. Whoever does well there has a name for it,
/// and each Monday something more.
/// </summary>
internal sealed class BorderBattles : IFeature
{
    public const string HonourList = "frontier_honour_rank_list";

    public void Register(FeatureTable features)
    {
        var kind = new BattleKind(features, "border", ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND,
            static world => [new BorderBattle(world, world.Open(world.Constant("BorderSceneId"))!)], Tell);
        features.OnStart(world => world.After(TimeSpan.Zero, () => kind.Repeat(world, TimeSpan.FromMinutes(
            world.Tables.Get<ActivityData>().Find((int)ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND)!.Every))));
        features.OnOpens(ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND, kind.Begin, static _ => { });
        features.Ranks.Declare(HonourList, static role => role.Notes<Honour>().Points);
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
            static (player, request) => (player.Scene?.Run as BorderBattle)?.Siege.Take(player, (VehicleType)request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BORDER, ENetClientFrontierMsg.C2S_FRONTIER_GET_DOWN_VEHICLE,
            static (player, _) => (player.Scene?.Run as BorderBattle)?.Siege.LetGo(player));
    }

    /// <summary>The best of the week are paid, and all begin anew.</summary>
    private static void EndWeek(GameWorld world)
    {
        foreach ((int index, Player player) in world.Features.Ranks.Of(world, HonourList).Index())
        {
            int place = index + 1;
            if (world.Tables.Get<BorderRankRewardsData>().GetAll()
                .FirstOrDefault(band => band.MinRank <= place && place <= band.MaxRank) is { } band)
                Letters.Send(player, "letter_border", $"letter_border_text,{place}", band.GlobalRankRewards);
            player.Notes<Honour>().Points = 0;
        }
    }

    private static void Tell(Player player, BattleNews news) => player.Send(
        CallbackDefine.SERVER_CUSTOMMSG_BORDER, ENetServerFrontierMsg.S2C_FRONTIER_TOWER_ACTIVITY_STATE,
        news.Phase switch
        {
            BattleState.BATTLE_STATE_PREPARE => BorderType.FRO_ACTIVATE_BEFORE,
            BattleState.BATTLE_STATE_END => BorderType.FRO_ACTIVATE_END,
            _ => BorderType.FRO_ACTIVATE_BEGIN,
        },
        (int)Math.Ceiling(news.Left.TotalSeconds));

    /// <summary>What somebody has won at the border this week.</summary>
    public sealed class Honour
    {
        public int Points { get; set; }
    }
}

/// <summary>Each nation has three towers. Who loses all of them has lost; when the time runs out, those that stand decide.</summary>
internal sealed class BorderBattle : Battle
{
    private const int Soldiers = 10;
    private const int OfTower = 10;
    private const int OfLeader = 15;
    private const int HealthPerLevel = 5000;
    private const int ListLength = 20;

    /// <summary>With his nation, for a victory, and as much again for what somebody has done: together what "HonerLink" promises.</summary>
    private const int MostStanding = 60;

    private readonly Dictionary<Building, (int Nation, int Type)> _towers = [];

    public BorderBattle(GameWorld world, Scene scene) : base(world, scene, TimeSpan.FromSeconds(60), TimeSpan.FromMinutes(11)) =>
        Siege = new(this);

    public SiegeWorks Siege { get; }

    protected override (int Kill, int Help) Worth => (1, 0);

    public override int SideFor(Player player) => player.Nation;

    protected override IEnumerable<CampBattlePassTpl> Gates => GatesOf(3);

    protected override int Score(int side) => (StandingOf(side).Count() * 1000) + PointsOf(side);

    protected override void OnStage(int stage)
    {
        foreach (BattleBuilding row in World.Tables.Get<BattleBuildingData>().GetBuildsByType(3))
        {
            Building tower = World.Build(row.NpcID, Scene, World.PlaceOf(row.NpcID), Level * HealthPerLevel);
            tower.Belong(row.Nation, row.Nation);

            // By this clients know what a ram that goes by itself is for.
            tower.Set(ObjPropDefine.PropFrontierTransState, 1);
            _towers.Add(tower, (row.Nation, row.BuildingType));
        }
        Siege.Stand();
        foreach (int side in (int[])[1, 2])
        {
            Muster(side, Soldiers, Level, number => OrderOf(side, number));
            Call(side);
        }
    }

    protected override void OnEnter(Player player) => Siege.Supply(player);

    protected internal override void OnReady(Player player)
    {
        TellTowers(player);
        Siege.Show(player);
    }

    protected override void OnBeat() => TellNews(_towers.Keys.Sum(static tower => tower.HP), TellTowers);

    protected override void OnBuildingFell(Building building, BattleScore? by)
    {
        (int nation, int type) = _towers[building];
        by?.Points += OfTower;
        Send(ENetServerFrontierMsg.S2C_FRONTIER_TOWER_DEAD, type, nation);
        if (!StandingOf(nation).Any())
            Win(3 - nation);
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        base.OnFall(who, by);
        if (who is Player player)
            Siege.LetGo(player);
        else if (who is Monster leader)
            Reward(leader, by);
    }

    protected internal override void OnLeave(Player player)
    {
        Siege.LetGo(player);
        player.Set(ObjPropDefine.UseVehicleSource, 0);
        base.OnLeave(player);
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        object[] best =
            [.. ranks.Take(ListLength).SelectMany(static one => (object[])[new WideStr(one.Fighter.Name), one.Side, one.Points])];
        foreach ((int index, BattleScore one) in ranks.Index())
        {
            Player player = one.Fighter;
            if (player.Traveller is not null)
                continue;
            player.Notes<BorderBattles.Honour>().Points += one.Points;
            string result = one.Side == Winner
                ? $"CapitalBattleSoul:60,CapitalCopper:1500,CapitalCampvalue:{MostStanding}"
                : $"CapitalBattleSoul:30,CapitalCopper:600,CapitalCampvalue:{MostStanding / 2}";
            string score = one.Points == 0 ? ""
                : $"CapitalBattleSoul:{one.Points * 2},CapitalCampvalue:{Math.Min(one.Points, MostStanding)}";
            if (!BattleKind.Pay(player, this, ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND,
                score.Length > 0 ? $"{result},{score}" : result))
                continue;
            Siege.LetGo(player);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BORDER,
                [ENetServerFrontierMsg.S2C_FRONTIER_TOWER_RESULT, Winner, result, score, index + 1, one.Points, best.Length / 3, .. best]);
        }

        // Where nobody has come, there is nothing to tell.
        foreach (Player player in ranks.Count > 0 ? World.Players : [])
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BORDER, ENetServerFrontierMsg.S2C_FRONTIER_TOWER_WIN_NATIOn, Winner);
        if (Hours.IsOpen(World, ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND))
            Treasury.Open(World, Winner);
    }

    private IEnumerable<Building> StandingOf(int nation) => _towers.Where(one => one.Value.Nation == nation && !one.Key.IsDead)
        .OrderBy(static one => one.Value.Type)
        .Select(static one => one.Key);

    /// <summary>Somebody commands each nation, aside from the towers. He belongs to it like its soldiers.</summary>
    private void Call(int nation)
    {
        string id = World.Tables.Get<GameConfigData>().Find(nation == 1 ? "BorderBossJH" : "BorderBossCT")!.Value;
        var leader = (Monster)World.Summon(id, Scene, World.PlaceOf(id).Towards(World.PlaceOf("field_ring")));
        leader.Set(ObjPropDefine.PropCamp, nation);
        leader.Set(ObjPropDefine.PropNation, nation);
        leader.Grow(GrownOf(leader).DisplayLevel);
    }

    private BossGrowTpl GrownOf(Monster leader) =>
        World.Tables.Get<BossGrowData>().Find($"{leader.Row.Id}_{Dungeons.FieldBosses.StageOf(World, leader.Row.Id)}")!;

    /// <summary>Whoever beats him has points and an award for it, and the next one is stronger.</summary>
    private void Reward(Monster leader, Fighter? by)
    {
        if (by?.Credited is not { } killer || ScoreOf(killer) is not { } score)
            return;
        score.Points += OfLeader;
        if (killer.Traveller is null)
            Awards.Give(killer, GrownOf(leader).AwardID, "letter_battle");
        Dungeons.FieldBosses.Count(World, leader.Row.Id);
    }

    /// <summary>Four hold what is theirs, four attack together, and two go with whoever leads them.</summary>
    private Place OrderOf(int side, int number)
    {
        if (number >= 8 && BesideLeader(side, number) is { } place)
            return place;
        if (number < 4)
            return StandingOf(side).ToArray() is { Length: > 0 } own ? own[number % own.Length].Place : StartOf(side);

        // Both sides set out by another way, and for the weakest tower after that.
        return StandingOf(3 - side)
            .OrderBy(static tower => tower.HP)
            .ThenBy(tower => (_towers[tower].Type + side) % 3).FirstOrDefault()?.Place ?? StartOf(3 - side);
    }

    private void TellTowers(Player player) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_BORDER,
        [ENetServerFrontierMsg.S2C_FRONTIER_CENTER_TOWER_HP, _towers.Count,
            .. _towers.SelectMany(static one => (object[])[one.Value.Nation, one.Value.Type, one.Key.HP, one.Key.MaxHP])]);

    private void Send(params object[] values)
    {
        foreach (Player player in Scene.Players)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BORDER, values);
    }
}
