/*
 * Runs the battle of two nations that opens with its activity hours. A load is a number on the
 * player: PickUpLoad sets it, a death halves it, and DeliverLoad turns it into points for the
 * player and supplies for the nation. All supplies pass through AddSupplies, which hands out a
 * buff when a stage is reached; those who load the scene later get the reached buffs then. The
 * beast lives in one field that its death or a timer clears, and damage can be read only while it
 * is set. The one-second tick delivers the soldiers' supplies and brings scores and displays up to
 * date.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>A battle of the two nations for supplies and a beast, each evening for half an hour.</summary>
internal sealed class AsuraBattles : IFeature
{
    private const int Scene = 703;

    public void Register(FeatureTable features)
    {
        var kind = new BattleKind(features, "asura", ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE, static world =>
            [new AsuraBattle(world, world.OpenCopy(Scene)!)], TellStart) { Hours = ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE };
        // The hours only begin the battle. Nothing is done at their end, because FightTime has
        // already fitted the battle into them.
        features.OnActivityHours(ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE, world => kind.Begin(world), static _ => { });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE, CSAsuraBattle.CS_ASURA_BATTLE_ENTER, (player, _) => kind.Join(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE, CSAsuraBattle.CS_ASURA_BATTLE_EXIT,
            static (player, _) => BattleKind.Leave(player));
        // The cast gives null when another kind of scene, or none, is active, and the request is
        // then ignored.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE,
            static (player, request) => (player.Scene?.Run as AsuraBattle)?.Answer(player, request));
    }

    /// <summary>Only the start is sent. Clients know from the table "GameConfig" when the battle ends.</summary>
    private static void TellStart(Player player, BattleNews news)
    {
        if (news.IsNew)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, SCAsuraBattle.SC_ASURA_BATTLE_START);
    }
}

/// <summary>
/// Fighters carry supplies to their nation's store, one load at a time, and lose half a load when they die. Enough supplies give all
/// fighters of the nation buffs. A beast is there in the first half of the battle. If it is killed, the nation that has dealt more damage
/// to it gets its points.
/// </summary>
internal sealed class AsuraBattle : Battle
{
    /// <summary>
    /// The player carries at most one load, and 0 means none. It is cleared on entering and on
    /// leaving, so no load gets in or out of the battle.
    /// </summary>
    private const string LoadProperty = ObjPropDefine.AsuraCollectScore;
    private const string BeastId = "asura_beast";
    private const string StoreId = "asura_store";
    private const int SoldiersPerSide = 8;
    /// <summary>
    /// Soldiers with the numbers 0 to 3; DestinationOf sends them to the supplies.
    /// </summary>
    private const int Carriers = 4;

    /// <summary>After each <see cref="s_deliveryInterval"/>, this many living soldiers together add 1 to the supplies.</summary>
    private const int SoldiersPerSupply = 4;
    /// <summary>
    /// This is the cap as well as the goal, and half of it, 50, is the first stage in
    /// ReachedStages.
    /// </summary>
    private const int SuppliesNeeded = 100;
    private const int PointsPerBeast = 60;
    private const int RankListLength = 10;

    /// <summary>Tells clients which end time applies: "AsuraEndTime3" in the table "GameConfig".</summary>
    private const int BattleId = 3;
    private const float InteractionDistance = 9;

    /// <summary>
    /// Measured back from the end of the battle, not forward from its start.
    /// </summary>
    private static readonly TimeSpan s_halfTime = TimeSpan.FromMinutes(15);
    private static readonly TimeSpan s_deliveryInterval = TimeSpan.FromSeconds(20);
    private static readonly string[] s_supplyIds = ["asura_grain", "asura_steel"];

    /// <summary>Of each nation, up to <see cref="SuppliesNeeded"/>.</summary>
    private readonly int[] _supplies = [0, 0];

    /// <summary>
    /// Null before the beast appears, after its death and after its time is over. DamageBy and
    /// TellBeast then report 0.
    /// </summary>
    private Fighter? _beast;
    private DateTimeOffset _nextDelivery;

    public AsuraBattle(GameWorld world, Scene scene) : base(world, scene, TimeSpan.FromSeconds(5), FightTime(world))
        => scene.Set("AsuraBattleId", BattleId);

    /// <summary>The client's AsuraCollectState.</summary>
    private enum SupplyStage
    {
        /// <summary>
        /// BuffOf builds the buff id from the number of the stage, so the order matters: Ready is 1
        /// and gives "Buff_ShuraPVP_001", Fight is 2 and gives "Buff_ShuraPVP_002".
        /// </summary>
        Start,
        Ready,
        Fight,
    }

    protected override (int Kill, int Help) PointValues => (5, 2);

    /// <summary>
    /// The side is the nation itself. That is why nation and side are used for each other below,
    /// and why nation minus one is the index into the supplies.
    /// </summary>
    public override int SideFor(Player player) => player.Nation;

    /// <summary>Handles a player's request: pick up or deliver a load, buy a buff, or see the ranking.</summary>
    public void Answer(Player player, Request request)
    {
        switch ((CSAsuraBattle)request.Int())
        {
            case CSAsuraBattle.CS_ASURA_BATTLE_COLLECTION:
                PickUpLoad(player, request.Id());
                break;
            case CSAsuraBattle.CS_ASURA_BATTLE_SUBMIT:
                DeliverLoad(player);
                break;
            case CSAsuraBattle.CS_ASURA_BATTLE_BUY_BUFF:
                BuyBuff(player, request.Text());
                break;
            case CSAsuraBattle.CS_ASURA_BATTLE_QUERY_RANK_LIST:
                // The player's own rank comes first, then one block for each nation, which carries
                // its own row count.
                Send(player, SCAsuraBattle.SC_ASURA_BATTLE_FIGHTINT_RANK_INFO, [RankOf(player), .. RankListOf(1), .. RankListOf(2)]);
                break;
        }
    }

    protected override void OnEnter(Player player)
    {
        player.Set(LoadProperty, 0);
        // A player who already has a score sees those points again; without one the value is 0.
        player.Set(ObjPropDefine.AsuraScore, ScoreOf(player)?.Points ?? 0);
        SyncScore(player);
    }

    protected override void OnStageStart(int stage)
    {
        foreach (int side in (int[])[1, 2])
        {
            string half = side == 1 ? "south" : "north";
            World.Spawn(s_supplyIds[0], Scene, World.PositionOf($"asura_{half}_grain"));
            World.Spawn(s_supplyIds[1], Scene, World.PositionOf($"asura_{half}_steel"));
            World.Spawn(StoreId, Scene, World.PositionOf($"asura_{half}_store"));
            AddSoldiers(side, SoldiersPerSide, HighestLevel, number => DestinationOf(side, number));
        }
        _nextDelivery = World.Now + s_deliveryInterval;
        // In a battle that starts with no more than half an hour's half left, the beast's time
        // would already be over, so none is spawned and no timer is set.
        if (EndTime - World.Now <= s_halfTime)
            return;
        _beast = (Fighter)World.Spawn(BeastId, Scene, World.PositionOf("asura_ring"));
        (_beast as Monster)?.SetLevel(HighestLevel, healthFactor: 3);
        // With 25 minutes left at the start, the beast stays for 10. A beast that was killed
        // before has already cleared the field, and then there is nothing to remove.
        World.At(EndTime - s_halfTime, () =>
        {
            if (_beast is { IsDead: false } and { } beast)
                Scene.Remove(beast);
            _beast = null;
        });
    }

    protected internal override void OnSceneLoaded(Player player)
    {
        TellNations(player);
        TellBeast(player);
        // AddSupplies gives a buff only at the moment a stage is reached, to the players present.
        // Those who load the scene later get it here.
        foreach (SupplyStage stage in ReachedStages(player.Nation))
            GiveBuff(player, stage);
    }

    protected override void OnSecond()
    {
        // Soldiers deliver supplies, too.
        if (World.Now >= _nextDelivery)
        {
            // The next delivery counts from now, so a late tick moves the later ones back, too.
            // Living soldiers are divided by 4 without remainder: 8 bring 2, 7 bring 1, and 3
            // bring nothing.
            _nextDelivery = World.Now + s_deliveryInterval;
            foreach (int nation in (int[])[1, 2])
                AddSupplies(nation,
                    Ranking.Count(score => score.Side == nation && score.Player.Traveller is not null && !score.Player.IsDead)
                        / SoldiersPerSupply);
        }

        // Clients show these points above each fighter.
        foreach (BattleScore score in Ranking)
        {
            // Written only if it differs, so an unchanged score causes no write on each tick.
            if (score.Player.Get(ObjPropDefine.AsuraScore, 0) != score.Points)
                score.Player.Set(ObjPropDefine.AsuraScore, score.Points);
        }
        foreach (Player player in Scene.Players)
            SyncScore(player);
        // Points and supplies are joined into one number per nation, which is enough to notice a
        // rise in either. The beast's health is the third value, so a fight with it alone also
        // leads to an update.
        SendIfChanged((PointsOf(1) + _supplies[0], PointsOf(2) + _supplies[1], _beast?.HP ?? 0), player =>
        {
            TellNations(player);
            TellBeast(player);
        });
    }

    protected override void OnDeath(Fighter victim, Fighter? attacker)
    {
        base.OnDeath(victim, attacker);
        if (victim == _beast)
        {
            // Must be worked out before the field is cleared, because DamageBy returns 0 without a
            // beast. The points go by the damage of the whole nation, not by the last hit, and
            // equal damage counts for nation 1.
            int side = DamageBy(1) >= DamageBy(2) ? 1 : 2;
            AddPoints(side, PointsPerBeast);
            _beast = null;
        }
        if (victim is Player { IsOnline: true } player)
        {
            // Halved without remainder: a load of 5 becomes 2, and a load of 1 is lost.
            player.Set(LoadProperty, player.Get(LoadProperty, 0) / 2);
            // The hint is sent as long as at least one of the buffs for sale is missing.
            if (BuffOffers(World).Any(offer => !HasBuff(player, offer[0])))
                Send(player, SCAsuraBattle.SC_ASURA_BATTLE_BUY_BUFF_TIP);
        }
    }

    protected internal override void OnLeave(Player player)
    {
        player.Set(LoadProperty, 0);
        // Takes back what the battle gave, the buffs for supplies as well as the bought ones, so
        // that they do not last outside it.
        foreach (SupplyStage stage in (SupplyStage[])[SupplyStage.Ready, SupplyStage.Fight])
            Buffs.Remove(player, BuffOf(stage));
        foreach (string[] offer in BuffOffers(World))
            Buffs.Remove(player, offer[0]);
        base.OnLeave(player);
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        object[] rankList = [.. ranks.Index().Take(RankListLength)
            .SelectMany(static entry => (object[])[entry.Index + 1, new WideStr(entry.Item.Player.Name), entry.Item.Points])];
        // The bands for the extra award by rank, looked up below for each player.
        List<RankRewardTpl> bands = World.Tables.Get<RankRewardData>().GetRankArrayByType(2);
        // The index is taken before the filter, so fighters with a Traveller hold ranks, although
        // they are not paid.
        foreach ((int index, BattleScore score) in ranks.Index().Where(static entry => entry.Item.Player.Traveller is null))
        {
            Player player = score.Player;
            // Only the side of the winner gets the first award; with any other result it is the
            // one for a loss.
            string result = BattleKind.AwardsOf(World, score.Side == Winner ? "asura_win" : "asura_loss");
            // Without points there is no award for the rank. Both ends of a band are included: for
            // 4 to 10, index 9 is rank 10 and fits, as 10 >= 4 and 9 < 10. A rank outside the
            // bands adds nothing.
            string rankAward = score.Points == 0 ? ""
                : bands.Find(row => index + 1 >= row.LowerRank && index < row.UpperRank)?.CapitalReward ?? "";
            string awards = rankAward.Length > 0 ? $"{result},{rankAward}" : result;
            // If Pay returns false, the player gets no result message either.
            if (!BattleKind.Pay(player, this, ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE, awards))
                continue;
            Send(player, SCAsuraBattle.SC_ASURA_BATTLE_SETTLE_INFO,
                [PointsOf(1), PointsOf(2), index + 1, 0, rankAward, result, rankList.Length / 3, .. rankList]);
        }
    }

    /// <summary>
    /// Takes off the same 5 seconds that the constructor passes as the first time span, so that
    /// both together fill the rest of the hours. With 30 minutes left, this gives 29 minutes and 55
    /// seconds. Change the two values together.
    /// </summary>
    private static TimeSpan FightTime(GameWorld world) =>
        ActivityHours.RemainingTime(world, ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE) - TimeSpan.FromSeconds(5);

    private static void Send(Player player, SCAsuraBattle message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, [message, .. values]);

    /// <summary>
    /// Below 50 supplies there is no stage, from 50 to 99 the first, and at 100 both. TellNations
    /// sends the number of stages, so the list must grow by one with each.
    /// </summary>
    private IEnumerable<SupplyStage> ReachedStages(int nation) =>
        _supplies[nation - 1] >= SuppliesNeeded ? [SupplyStage.Ready, SupplyStage.Fight]
        : _supplies[nation - 1] >= SuppliesNeeded / 2 ? [SupplyStage.Ready]
        : [];

    private void PickUpLoad(Player player, ObjectID id)
    {
        Entity? pile = Scene.Entities.FirstOrDefault(entity => entity.Id.Equals(id));
        // An unknown id leaves the pile null, and the search then gives -1, as for any entity that
        // is no supply. This check has to come first below, because the distance needs a pile.
        int kind = Array.IndexOf(s_supplyIds, pile?.Get(ObjPropDefine.PropConfig, ""));
        if (kind < 0 || !HasBegun || player.Get(LoadProperty, 0) > 0 || player.Position.DistanceTo(pile!.Position) > InteractionDistance)
            return;

        // A load is worth less once the nation has all its supplies.
        string constant = $"AsuraScore{(ReachedStages(player.Nation).Contains(SupplyStage.Fight) ? 'L' : 'H')}{kind + 1}";
        // Kind 0 is grain and kind 1 steel, so a load of steel reads "AsuraScoreH2" at first and
        // "AsuraScoreL2" once the supplies are full. The value is fixed now and does not change if
        // the nation fills up on the way.
        player.Set(LoadProperty, World.Constant(constant));
    }

    private void DeliverLoad(Player player)
    {
        int load = player.Get(LoadProperty, 0);
        // Only the store of the player's own nation counts. The load is kept when a check fails,
        // so the player can try again closer to it.
        if (load == 0 || IsOver || ScoreOf(player) is not { } score
            || player.Position.DistanceTo(World.PositionOf($"asura_{(player.Nation == 1 ? "south" : "north")}_store"))
                > InteractionDistance)
            return;
        player.Set(LoadProperty, 0);
        // The player gets the full load as points, even if the nation can't use all of it: with 95
        // supplies, a load of 10 brings 10 points, but only 5 supplies.
        score.Points += load;
        AddSupplies(player.Nation, load);
        SyncScore(player);
        Send(player, SCAsuraBattle.SC_ASURA_BATTLE_SUBMIT_MATERIAL, load);
    }

    /// <summary>The buffs for sale during the battle: id, currency and price.</summary>
    private static IEnumerable<string[]> BuffOffers(GameWorld world) =>
        (world.Tables.Get<GameConfigData>().GetTemplate("AsuraBuffs")?.Value ?? "").Split(',').Select(static offer => offer.Split(':'));

    private static bool HasBuff(Player player, string buff) => player.Buffs.Exists(own => own.Rule.Id == buff);

    private void BuyBuff(Player player, string buff)
    {
        // An offer must have three parts: id, currency and price. The payment is the last
        // condition, so nothing is charged for an unknown buff, for one the player already has, or
        // after the end.
        if (IsOver || BuffOffers(World).FirstOrDefault(offer => offer[0] == buff) is not [_, var currency, var cost]
            || HasBuff(player, buff)
            || !Purse.Pay(player, (Currency)int.Parse(currency, CultureInfo.InvariantCulture),
                long.Parse(cost, CultureInfo.InvariantCulture)))
            return;
        Buffs.Give(player, buff, player);
        Send(player, SCAsuraBattle.SC_ASURA_BATTLE_BUY_BUFF_SUC);
    }

    /// <summary>A nation gets one buff for half of the needed supplies, and another for all of them.</summary>
    private void AddSupplies(int nation, int amount)
    {
        // Compared with the stages after the change, this leaves only the new ones. From 45, an
        // amount of 10 reaches the first stage, and an amount of 60 reaches both at once, with a
        // buff for each.
        SupplyStage[] before = [.. ReachedStages(nation)];
        _supplies[nation - 1] = Math.Min(SuppliesNeeded, _supplies[nation - 1] + amount);
        foreach (SupplyStage stage in ReachedStages(nation).Except(before))
        {
            // The copy keeps the loop independent of changes to the scene's entities while the
            // buffs are given.
            foreach (Player player in Scene.Entities.OfType<Player>().Where(player => player.Nation == nation).ToArray())
                GiveBuff(player, stage);
        }
    }

    private static void GiveBuff(Player player, SupplyStage stage) => Buffs.Give(player, BuffOf(stage), player);

    private static string BuffOf(SupplyStage stage) => $"Buff_ShuraPVP_00{(int)stage}";

    private void SyncScore(Player player)
    {
        BattleScore? score = ScoreOf(player);
        // The order of these values is the order of the columns in the record: points, kills,
        // deaths, assists.
        int[] values = [score?.Points ?? 0, score?.Kills ?? 0, score?.Deaths ?? 0, score?.Assists ?? 0];
        Record record = player.Record(DataViewRecordNameDefine.AsuraFightRec);
        // The record has a single row, made on the first call. Later calls compare column by
        // column and write only what has changed.
        if (record.Count == 0)
            record.Add([.. values]);
        foreach ((int column, int value) in values.Index())
        {
            if (record.Get<int>(0, column) != value)
                record.Set(0, column, value);
        }
    }

    /// <summary>
    /// The place among the fighters of both nations together, not within the player's own.
    /// </summary>
    private int RankOf(Player player) => Ranking.Index().FirstOrDefault(entry => entry.Item.Player == player).Index + 1;

    /// <summary>
    /// Adds up the damage of fighters in the ranking only, which includes those who are dead or in
    /// another scene at the moment.
    /// </summary>
    private long DamageBy(int nation) =>
        _beast is null ? 0 : Ranking.Where(score => score.Side == nation).Sum(score => _beast.DamageFrom(score.Player));

    private object[] RankListOf(int nation)
    {
        // The kills are summed over the whole nation, while the rows stop at ten. The ranks in the
        // rows are those of the common ranking, so they can have gaps.
        BattleScore[] side = [.. Ranking.Where(score => score.Side == nation)];
        BattleScore[] listed = [.. side.Take(RankListLength)];
        return [side.Sum(static score => score.Kills), listed.Length, .. listed.SelectMany(score =>
            (object[])[RankOf(score.Player), new WideStr(score.Player.Name), score.Points, score.Kills, score.Deaths, score.Assists])];
    }

    /// <summary>Includes a position for each nation: that of its best fighter in the scene, or else its start.</summary>
    private void TellNations(Player player) =>
        Send(player, SCAsuraBattle.SC_ASURA_BATTLE_FIGHT_INFO, [RankOf(player), .. ((int[])[1, 2]).SelectMany(nation =>
        {
            // Relies on the order of the ranking: the first match is the nation's highest-placed
            // fighter who is in the scene now.
            Position position = Ranking.FirstOrDefault(score => score.Side == nation && score.Player.Scene == Scene)?.Player.Position
                ?? StartPositionOf(nation);
            return (object[])[nation, PointsOf(nation), ReachedStages(nation).Count(), _supplies[nation - 1], position.X, position.Z];
        })]);

    private void TellBeast(Player player) => Send(player, SCAsuraBattle.SC_ASURA_BATTLE_FIGHT_BOSS_DATA,
        (int)Math.Min(DamageBy(1), int.MaxValue), (int)Math.Min(DamageBy(2), int.MaxValue),
        _beast is { MaxHP: > 0 } ? (int)Math.Ceiling(_beast.HP * 100f / _beast.MaxHP) : 0);

    /// <summary>
    /// The first four soldiers go to the supplies, the next two to the ring of the beast, and the others follow a player. If there is none,
    /// they go to the ring, too.
    /// </summary>
    private Position DestinationOf(int side, int number)
    {
        // Of the eight soldiers, 6 and 7 look for a leader. Below 4, even numbers go to the grain
        // and odd ones to the steel of their own half; 4 and 5 go to the ring.
        if (number >= 6 && PositionBesideLeader(side, number) is { } position)
            return position;
        return World.PositionOf(
            number < Carriers ? $"asura_{(side == 1 ? "south" : "north")}_{(number % 2 == 0 ? "grain" : "steel")}" : "asura_ring");
    }
}
