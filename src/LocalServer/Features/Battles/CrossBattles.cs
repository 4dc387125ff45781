using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>
/// A battle against people of another server, each evening. It is fought on a server of its own, here a second address of this one: whoever
/// joins gets a login string that opens it once, and is sent back when he leaves.
/// </summary>
internal sealed class CrossBattles : IFeature
{
    private const int Scene = 701;

    /// <summary>Where the console has the way lead, in place of the fight server; or null.</summary>
    private string? _detour;

    public void Register(FeatureTable features)
    {
        var kind = new BattleKind(features, "cross", ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE,
            static world => [new CrossBattle(world, world.Open(Scene)!)], static (_, _) => { });
        kind.Fill(features, ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_WAR, C2S_Cross_Bat_Sub_Msg.C2S_SUB_CROSS_BATTLE_JOIN,
            (player, _) => SendAway(kind, player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_WAR, C2S_Cross_Bat_Sub_Msg.C2S_SUB_CROSS_BATTLE_LEAVE,
            static (player, _) => CallBack(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PVP_WAR,
            static (player, request) => (player.Scene?.Run as CrossBattle)?.Answer(player, (C2S_Cross_Bat_Logic_Sub_Msg)request.Int()));

        features.OnCommand("away", "away 127.0.0.1:9  leads to another fight server, such as none; away open to the right one",
            (player, words) =>
            {
                _detour = words[0] == "open" ? null : words[0];
                return $"The way leads to {_detour ?? player.World.FightAddress}.";
            });

        // Nothing keeps somebody there for whom it is over, such as while his connection was lost.
        features.OnReady(static player =>
        {
            if (player.IsAway && player.Scene?.Run is not CrossBattle)
                SendHome(player);
        });

        // Whoever comes home from there stands where he stood before.
        features.OnArriving(static player =>
        {
            if (!player.IsAway && player.State<Trip>().IsOver)
                player.GoBack();
            player.State<Trip>().IsOver = false;
        });
    }

    private void SendAway(BattleKind kind, Player player)
    {
        GameWorld world = player.World;
        if (kind.Of(player) is not { } battle)
            kind.TellNext(player);
        else if (kind.Admits(player) && Transfers.MayJoin(player, battle.Scene))
        {
            string ticket = Guid.NewGuid().ToString("N");
            world.Tickets[ticket] = new(player, () => battle.Join(player, battle.SideFor(player)));
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, S2C_Cross_Bat_Sub_Msg.SC_CROSS_BATTLE_ENTER_ROOM,
                _detour ?? world.FightAddress, ticket, 0);
            world.After(TimeSpan.FromMinutes(1), () => world.Tickets.Remove(ticket));
        }
    }

    /// <summary>Whoever has lost his connection there came back through the usual door, and simply walks out.</summary>
    private static void CallBack(Player player)
    {
        if (player.Scene?.Run is not CrossBattle)
            return;
        if (!player.IsAway)
        {
            player.GoBack();
            return;
        }
        SendHome(player);
    }

    private static void SendHome(Player player)
    {
        player.State<Trip>().IsOver = true;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, S2C_Cross_Bat_Sub_Msg.SC_CROSS_BATTLE_LEAVE_ROOM);
    }

    private sealed class Trip
    {
        public bool IsOver { get; set; }
    }
}

/// <summary>Five flags belong to whoever has struck them down last, and bring points as long as they are held.</summary>
internal sealed class CrossBattle : Battle
{
    private const int Soldiers = 10;
    private const int HealthPerLevel = 2000;
    private const int OfFlag = 20;
    private const int ListLength = 20;
    private const int HomeServer = 1;
    private const int OtherServer = 2;

    private static readonly TimeSpan s_harvest = TimeSpan.FromSeconds(5);

    private readonly Dictionary<int, Building> _flags = [];
    private readonly Dictionary<Player, int> _streaks = [];
    private DateTimeOffset _paid;

    /// <summary>Clients know of no time to gather here, so the fight begins at once.</summary>
    public CrossBattle(GameWorld world, Scene scene) : base(world, scene, TimeSpan.Zero, TimeSpan.FromMinutes(10)) =>
        scene.Set("BattleType", 3);

    protected override (int Kill, int Help) Worth => (5, 1);

    /// <summary>Those of this server fight together.</summary>
    public override int SideFor(Player player) => 1;

    public void Answer(Player player, C2S_Cross_Bat_Logic_Sub_Msg question)
    {
        if (question == C2S_Cross_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_KILL_RANKING)
            Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_KILL_RANKING, BestFighters());
        else if (question == C2S_Cross_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_READY)
            TellAll(player);
    }

    protected override void OnStage(int stage)
    {
        foreach (BattleBuilding row in World.Tables.Get<BattleBuildingData>().GetBuildsByType(6))
            Raise(row);
        foreach (int side in (int[])[1, 2])
            Muster(side, Soldiers, Level, number => OrderOf(side, number));
    }

    private void Raise(BattleBuilding row)
    {
        int id = int.Parse(row.ID, CultureInfo.InvariantCulture);
        Building flag = World.Build(row.NpcID, Scene, World.PlaceOf(row.NpcID), Level * HealthPerLevel, changesHands: true);
        WarnHolders(flag, player => Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BUILDING_ALARM, id));
        _flags.Add(id, flag);
    }

    protected internal override void OnReady(Player player) => TellAll(player);

    protected override void OnBeat()
    {
        if (HasBegun && World.Now >= _paid)
        {
            _paid = World.Now + s_harvest;
            foreach (Building flag in _flags.Values.Where(static flag => SideOf(flag) > 0))
                Reward(SideOf(flag), 1);
        }
        TellNews(
            (_flags.Values.Sum(static flag => flag.HP), Ranks.Sum(static one => one.Kills), string.Concat(_flags.Values.Select(SideOf))),
            TellAll);
    }

    protected override void OnBuildingFell(Building building, BattleScore? by)
    {
        by?.Points += OfFlag;
        int id = _flags.First(one => one.Value == building).Key;

        // Clients take their own nation for their own side, though both sides have people of both.
        foreach (Player player in Scene.Players)
            Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_CAPTURE_BUILDING,
                (id << 16) | (by is not null && ScoreOf(player)?.Side == by.Side ? player.Nation : 0));
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        base.OnFall(who, by);
        if (by?.Credited is { } killer && ScoreOf(killer) is { } score)
            _streaks[killer] = Math.Max(_streaks.GetValueOrDefault(killer), score.Streak);
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        CrossBattleAwardData table = World.Tables.Get<CrossBattleAwardData>();
        foreach ((int index, BattleScore one) in ranks.Index().Where(static one => one.Item.Fighter.Traveller is null))
        {
            Player player = one.Fighter;

            // A place without points is none.
            string awards = string.Join(',', ((CrossBattleAwardTpl?[])[one.Points > 0 ? table.GetCrossBattleAward(1, index + 1) : null,
                table.GetCrossBattleAward(2, one.Side == Winner ? 1 : 0)])
                .OfType<CrossBattleAwardTpl>().Select(static row => row.Awards));
            if (!BattleKind.Pay(player, this, ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE, awards))
                continue;
            Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_RESULT, [Winner, .. BestFighters()]);
        }
    }

    private static int SideOf(Building flag) => flag.Get(ObjPropDefine.PropCamp, 0);

    private static void Send(Player player, S2C_Cross_Bat_Logic_Sub_Msg what, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PVP_WAR, [what, .. values]);

    private object[] BestFighters()
    {
        BattleScore[] best = [.. Ranks.Take(ListLength)];
        return [best.Length, .. best.SelectMany(one => (object[])[
            new WideStr(one.Fighter.Name), one.Side == 1 ? HomeServer : OtherServer, one.Side, one.Kills,
            _streaks.GetValueOrDefault(one.Fighter), one.Points])];
    }

    private void TellAll(Player player)
    {
        Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_BUILDING,
            [_flags.Count, .. _flags.Select(static one =>
                (object)((one.Value.Percent << 24) | (SideOf(one.Value) << 16) | (one.Key << 8)))]);
        Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_DATA, 2, 1, KillsOf(1), 0, 0, 2, KillsOf(2), 0, 0);
        if (ScoreOf(player) is { } score)
            Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_PERSONAL_DATA, score.Kills,
                _streaks.GetValueOrDefault(player));
        Send(player, S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LEFTTIME, SecondsLeft);
    }

    private int KillsOf(int side) => Ranks.Where(one => one.Side == side).Sum(static one => one.Kills);

    /// <summary>Each goes for a flag that isn't theirs, the first two for one that is, and the last two with their leader.</summary>
    private Place OrderOf(int side, int number)
    {
        if (number >= 8 && BesideLeader(side, number) is { } place)
            return place;
        Building[] choice = [.. _flags.Values.Where(flag => (SideOf(flag) == side) == (number < 2))];
        return choice.Length == 0 ? World.PlaceOf("field_ring") : choice[number % choice.Length].Place;
    }
}
