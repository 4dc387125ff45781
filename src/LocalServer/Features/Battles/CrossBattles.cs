/*
 * Lets players of this server fight soldiers over flags, on a fight server that they reach with a
 * ticket. CrossBattles opens the battles through BattleKind.Fill; SendToFightServer stores a
 * ticket whose action joins the battle, and tells the client the address. On the way back SendHome
 * marks the player's Trip as over, and the next entry away from the fight server calls
 * ReturnFromRun. CrossBattle keeps the flags by id, pays points for those that are held, and sends
 * its state to clients packed into numbers.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>
/// Battles against another server, each evening. Soldiers stand in for its players. The battles take place on a server of their own, which
/// here is a second address of this one. Players enter it with a ticket, and are sent back afterwards.
/// </summary>
internal sealed class CrossBattles : IFeature
{
    private const int Scene = 701;

    /// <summary>Set by the console: replaces the address of the fight server.</summary>
    private string? _addressOverride;

    public void Register(FeatureTable features)
    {
        var kind = new BattleKind(features, "cross", ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE,
            static world => [new CrossBattle(world, world.OpenCopy(Scene)!)], static (_, _) => { });
        // The fight lasts 10 minutes at most and Fill tries every quarter of an hour, so a battle
        // opened at 20:00 is over when the next is due at 20:15.
        kind.Fill(features, ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_WAR, C2S_Cross_Bat_Sub_Msg.C2S_SUB_CROSS_BATTLE_JOIN,
            (player, _) => SendToFightServer(kind, player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_WAR, C2S_Cross_Bat_Sub_Msg.C2S_SUB_CROSS_BATTLE_LEAVE,
            static (player, _) => LeaveBattle(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PVP_WAR,
            static (player, request) => (player.Scene?.Run as CrossBattle)?.Answer(player, (C2S_Cross_Bat_Logic_Sub_Msg)request.Int()));

        features.OnCommand("away", "away 127.0.0.1:9  sends players to another address for cross battles; away open restores the right one",
            (player, words) =>
            {
                _addressOverride = words[0] == "open" ? null : words[0];
                return $"The fight server's address is {_addressOverride ?? player.World.FightAddress}.";
            });

        // The fight server is only for battles.
        features.OnSceneLoaded(static player =>
        {
            if (player.IsOnFightServer && player.Scene?.Run is not CrossBattle)
                SendHome(player);
        });

        // Players who were sent home from the fight server stand where they stood before.
        features.OnEntering(static player =>
        {
            // IsOver was set by SendHome on the fight server. It is cleared at each entry, there
            // too, so that one trip brings the player back only once.
            if (!player.IsOnFightServer && player.State<Trip>().IsOver)
                player.ReturnFromRun();
            player.State<Trip>().IsOver = false;
        });
    }

    /// <summary>
    /// Makes the checks of BattleKind.Join before the change of server, except the one for a side,
    /// since SideFor gives 1 to everyone. The ticket's action joins the battle found here directly,
    /// so it repeats none of them and cannot lead into a later battle.
    /// </summary>
    private void SendToFightServer(BattleKind kind, Player player)
    {
        GameWorld world = player.World;
        if (kind.Of(player) is not { } battle)
            kind.TellNext(player);
        else if (kind.Admits(player) && Transfers.MayJoin(player, battle.Scene))
        {
            string ticket = Guid.NewGuid().ToString("N");
            world.Tickets[ticket] = new(player, () => battle.Join(player, battle.SideFor(player)));
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, S2C_Cross_Bat_Sub_Msg.SC_CROSS_BATTLE_ENTER_ROOM,
                _addressOverride ?? world.FightAddress, ticket, 0);
            // The ticket goes after a minute, used or not, so that a client that never connects
            // leaves nothing behind.
            world.After(TimeSpan.FromMinutes(1), () => world.Tickets.Remove(ticket));
        }
    }

    /// <summary>
    /// Players whose connection to the fight server was lost, and who have logged in here again, leave the battle without changing the
    /// server.
    /// </summary>
    private static void LeaveBattle(Player player)
    {
        if (player.Scene?.Run is not CrossBattle)
            return;
        if (!player.IsOnFightServer)
        {
            player.ReturnFromRun();
            return;
        }
        SendHome(player);
    }

    private static void SendHome(Player player)
    {
        // Set before the message, and not followed by a move: OnEntering puts the player back once
        // the client has come in again away from the fight server.
        player.State<Trip>().IsOver = true;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, S2C_Cross_Bat_Sub_Msg.SC_CROSS_BATTLE_LEAVE_ROOM);
    }

    private sealed class Trip
    {
        public bool IsOver { get; set; }
    }
}

/// <summary>Five flags belong to the side that has struck them down last, and give it points as long as it holds them.</summary>
internal sealed class CrossBattle : Battle
{
    private const int SoldiersPerSide = 10;
    private const int FlagHealthPerLevel = 2000;
    private const int PointsPerCapture = 20;
    private const int RankListLength = 20;
    private const int HomeServerId = 1;
    private const int OtherServerId = 2;

    private static readonly TimeSpan s_flagPointsInterval = TimeSpan.FromSeconds(5);

    /// <summary>
    /// The key is the number from the table. TellState leaves eight bits for it, so it must stay
    /// below 256.
    /// </summary>
    private readonly Dictionary<int, Building> _flags = [];
    private readonly Dictionary<Player, int> _bestStreaks = [];
    /// <summary>
    /// Starts at the earliest date there is, so the first points are due as soon as the fight has
    /// begun.
    /// </summary>
    private DateTimeOffset _nextFlagPoints;

    /// <summary>Clients know no gathering time here, so the fight begins at once.</summary>
    public CrossBattle(GameWorld world, Scene scene) : base(world, scene, TimeSpan.Zero, TimeSpan.FromMinutes(10)) =>
        scene.Set("BattleType", 3);

    protected override (int Kill, int Help) PointValues => (5, 1);

    /// <summary>All players of this server fight on the same side.</summary>
    public override int SideFor(Player player) => 1;

    public void Answer(Player player, C2S_Cross_Bat_Logic_Sub_Msg request)
    {
        if (request == C2S_Cross_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_KILL_RANKING)
            Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_KILL_RANKING, RankList());
        else if (request == C2S_Cross_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_READY)
            TellState(player);
    }

    protected override void OnStageStart(int stage)
    {
        foreach (BattleBuilding row in World.Tables.Get<BattleBuildingData>().GetBuildsByType(6))
            BuildFlag(row);
        foreach (int side in (int[])[1, 2])
            AddSoldiers(side, SoldiersPerSide, HighestLevel, number => DestinationOf(side, number));
    }

    private void BuildFlag(BattleBuilding row)
    {
        int id = int.Parse(row.ID, CultureInfo.InvariantCulture);
        Building flag = World.AddBuilding(
            row.NpcID, Scene, World.PositionOf(row.NpcID), HighestLevel * FlagHealthPerLevel, isCapturable: true);
        WarnOwners(flag, player => Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BUILDING_ALARM, id));
        _flags.Add(id, flag);
    }

    protected internal override void OnSceneLoaded(Player player) => TellState(player);

    protected override void OnSecond()
    {
        if (HasBegun && World.Now >= _nextFlagPoints)
        {
            // Counted from now and not from the last due time, so a delay is not made up by
            // several payments in a row.
            _nextFlagPoints = World.Now + s_flagPointsInterval;
            // A flag that nobody holds has side 0 and pays nothing. Three flags of one side give
            // it three single points.
            foreach (Building flag in _flags.Values.Where(static flag => SideOf(flag) > 0))
                AddPoints(SideOf(flag), 1);
        }
        // The state is sent again if total health, total kills or the owners differ. The owners
        // are joined as text, since a sum would miss a swap: 12 and 21 both add up to 3.
        SendIfChanged(
            (_flags.Values.Sum(static flag => flag.HP), Ranking.Sum(static score => score.Kills),
                string.Concat(_flags.Values.Select(SideOf))),
            TellState);
    }

    protected override void OnBuildingLost(Building building, BattleScore? attacker)
    {
        attacker?.Points += PointsPerCapture;
        // The message has the flag's id above the lowest 16 bits, and in them the receiver's own
        // nation if the receiver's side took the flag, else 0. For flag 5 a player of nation 2
        // gets 327682 on the capturing side and 327680 on the other, or when there is no attacker.
        int id = _flags.First(flag => flag.Value == building).Key;

        // Clients take the player's nation for the player's side, though players of both nations fight together.
        foreach (Player player in Scene.Players)
            Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_CAPTURE_BUILDING,
                (id << 16) | (attacker is not null && ScoreOf(player)?.Side == attacker.Side ? player.Nation : 0));
    }

    protected override void OnDeath(Fighter victim, Fighter? attacker)
    {
        base.OnDeath(victim, attacker);
        if (attacker?.CreditedPlayer is { } killer && ScoreOf(killer) is { } score)
            _bestStreaks[killer] = Math.Max(_bestStreaks.GetValueOrDefault(killer), score.Streak);
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        // GetCrossBattleAward takes 1 with a rank, or 2 with 1 for the winners and 0 for the
        // others. Missing rows are null, and OfType removes them before the join, so they leave no
        // stray commas.
        CrossBattleAwardData table = World.Tables.Get<CrossBattleAwardData>();
        // Index comes before the filter, so travellers keep their ranks: a player behind one in
        // first place gets the award for rank 2.
        foreach ((int index, BattleScore score) in ranks.Index().Where(static entry => entry.Item.Player.Traveller is null))
        {
            Player player = score.Player;

            // There is no award for a rank without points.
            string awards = string.Join(',', ((CrossBattleAwardTpl?[])[score.Points > 0 ? table.GetCrossBattleAward(1, index + 1) : null,
                table.GetCrossBattleAward(2, score.Side == Winner ? 1 : 0)])
                .OfType<CrossBattleAwardTpl>().Select(static row => row.Awards));
            if (!BattleKind.Pay(player, this, ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE, awards))
                continue;
            Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_RESULT, [Winner, .. RankList()]);
        }
    }

    private static int SideOf(Building flag) => flag.Get(ObjPropDefine.PropCamp, 0);

    private static void Send(Player player, S2C_Cross_Bat_Logic_Sub_Msg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PVP_WAR, [message, .. values]);

    /// <summary>
    /// The count comes first, then six values for each fighter: 20 fighters make 121 values.
    /// </summary>
    private object[] RankList()
    {
        BattleScore[] listed = [.. Ranking.Take(RankListLength)];
        return [listed.Length, .. listed.SelectMany(score => (object[])[
            new WideStr(score.Player.Name), score.Side == 1 ? HomeServerId : OtherServerId, score.Side, score.Kills,
            _bestStreaks.GetValueOrDefault(score.Player), score.Points])];
    }

    private void TellState(Player player)
    {
        // Each flag is one number: health in percent from bit 24, side from bit 16, id from bit 8.
        // Flag 5, held by side 1 at full health, is 1677721600 + 65536 + 1280 = 1677788416.
        Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_BUILDING,
            [_flags.Count, .. _flags.Select(static flag =>
                (object)((flag.Value.HealthPercent << 24) | (SideOf(flag.Value) << 16) | (flag.Key << 8)))]);
        Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_DATA, 2, 1, KillsOf(1), 0, 0, 2, KillsOf(2), 0, 0);
        if (ScoreOf(player) is { } score)
            Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_PERSONAL_DATA, score.Kills,
                _bestStreaks.GetValueOrDefault(player));
        Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LEFTTIME, RemainingSeconds);
    }

    private int KillsOf(int side) => Ranking.Where(score => score.Side == side).Sum(static score => score.Kills);

    /// <summary>
    /// The first two soldiers defend flags, the last two follow a player if their side has one, and the others attack flags.
    /// </summary>
    private Position DestinationOf(int side, int number)
    {
        if (number >= 8 && PositionBesideLeader(side, number) is { } position)
            return position;
        // Comparing the two conditions picks the side's own flags for soldiers 0 and 1, and the
        // other flags, unclaimed ones included, for the rest. With four such flags, soldier 5 goes
        // to the one at index 1. While the side holds none, its defenders go to field_ring, as do
        // attackers when no flag is left to take.
        Building[] flags = [.. _flags.Values.Where(flag => (SideOf(flag) == side) == (number < 2))];
        return flags.Length == 0 ? World.PositionOf("field_ring") : flags[number % flags.Length].Position;
    }
}
