using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>Two guilds, three roads with two towers of each, and a hall behind them. Who falls chooses an aura.</summary>
/// <param name="guilds">
/// Those that have signed up, and who is in their groups. Without a second one the first fights travellers of another server.
/// </param>
/// <param name="onOver">Hears that it is over.</param>
internal sealed class GreatFight(GameWorld world, Scene scene, IReadOnlyDictionary<string, Player[]> guilds, Action onOver)
    : Battle(world, scene, TimeSpan.FromSeconds(30), TimeSpan.FromMinutes(11))
{
    private const string Strangers = "Iron Crane";
    private const int Soldiers = 10;
    private const int OfTower = 20;
    private const int MostAuras = 4;
    private const int TowerPerLevel = 1600;
    private const int HallPerLevel = 4000;
    private const int FirstHall = 13;
    private const int Tenths = 10;
    private const float Reach = 2.5f;

    /// <summary>Whoever has beaten so many in a row is stopped, not just beaten.</summary>
    private const int LongStreak = 3;

    // Seconds until somebody rises at his own hall.
    private const int Rising = 8;

    private static readonly TimeSpan s_obedience = TimeSpan.FromSeconds(60);
    private static readonly TimeSpan s_betweenCalls = TimeSpan.FromSeconds(3);

    private readonly Dictionary<Building, GVGBuildingTpl> _buildings = [];
    private readonly Dictionary<int, (bool Attacks, DateTimeOffset Until)> _orders = [];
    private readonly Dictionary<Player, string[]> _offers = [];
    private readonly Dictionary<Player, DateTimeOffset> _calls = [];

    /// <summary>The lanterns with blessings, or when each is there again.</summary>
    private readonly Dictionary<GVGBuffTpl, (Body? Lantern, DateTimeOffset Back)> _blessings = [];
    private readonly List<string> _sides =
        [.. guilds.Keys.OrderByDescending(guild => world.Players.Count(one => one.Guild == guild)).Take(2)];

    private int _beats;
    private bool _isOn;

    protected override (int Kill, int Help) Worth => (5, 2);

    /// <summary>What a role has chosen so far grants him so much.</summary>
    public static IEnumerable<PropPackNew> AurasOf(Player player) =>
        player.Get(ObjPropDefine.PropGVGGloryAura, "").Split(',').Select(static id => id switch
        {
            "aura_attack_1" => new PropPackNew { AttackRate = 8 },
            "aura_attack_2" => new PropPackNew { AttackRate = 15 },
            "aura_defend_1" => new PropPackNew { DefendRate = 10 },
            "aura_defend_2" => new PropPackNew { DefendRate = 20 },
            "aura_life_1" => new PropPackNew { HPRate = 10 },
            "aura_life_2" => new PropPackNew { HPRate = 20 },
            "aura_luck_1" => new PropPackNew { CritRate = 5 },
            "aura_luck_2" => new PropPackNew { CritRate = 10 },
            _ => null,
        }).OfType<PropPackNew>();

    /// <summary>Members of the two guilds only; whoever comes first makes a side.</summary>
    public override int SideFor(Player player)
    {
        if (player.Guild.Length == 0)
            return -1;
        if (!_sides.Contains(player.Guild) && _sides.Count < 2)
            _sides.Add(player.Guild);
        return _sides.IndexOf(player.Guild) is >= 0 and var index ? index + 1 : -1;
    }

    public void Answer(Player player, Request request)
    {
        if (ScoreOf(player) is not { } score)
            return;
        switch ((C2S_GVGLogic_SubMsg)request.Int())
        {
            case C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_AURA:
                Choose(player, request.Text());
                break;
            case C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_REQ_GAME_DATA:
                TellAll(player);
                break;
            case C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_BATTLE_ORDER
                when player.Get(ObjPropDefine.PropGuildPosition, 10) <= World.Constant("GCFLockAdjustPos"):
                bool attacks = request.Text() == "GCF_Attack";
                _orders[score.Side] = (attacks, World.Now + s_obedience);
                SendSide(score.Side, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ORDER, attacks ? "GCF_Attack" : "GCF_Back");
                break;
            case C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_MAP_CLICK
                when request.Text() is var place && _buildings.Any(one => KeyOf(one.Value) == place && !one.Key.IsDead)
                    && World.Now >= _calls.GetValueOrDefault(player):
                _calls[player] = World.Now + s_betweenCalls;
                SendSide(score.Side, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_CLICK, place);
                break;
            case C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_LEAVE_ROOM:
                player.GoBack();
                break;
        }
    }

    protected override int Score(int side) => (_buildings.Count(one => one.Value.Camp == side && !one.Key.IsDead) * 1000) + PointsOf(side);

    /// <summary>Where nobody has come, the guilds' strength decides, as in wars for cities.</summary>
    protected override int Best()
    {
        if (Ranks.Any() || _sides.Count < 2)
            return base.Best();
        double[] powers = [.. _sides.Select(guild => (double)(GuildBook.Find(World, guild)?.Power(World) ?? 0))];
        return Random.Shared.NextDouble() * powers.Sum() < powers[0] ? 1 : 2;
    }

    protected override void OnStage(int stage)
    {
        foreach (GVGBuildingTpl row in World.Tables.Get<GVGBuildingData>().GetAll())
        {
            Place place = StartOf(row.Camp) with { X = row.PosX, Z = row.PosZ };
            Building building = World.Build(row.NpcID, Scene, place, Level * (row.ID >= FirstHall ? HallPerLevel : TowerPerLevel));
            building.Belong(row.Camp, 0);
            _buildings.Add(building, row);
            WarnHolders(building, player => Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_BE_ATTACTED, row.ID));
        }
        foreach (GVGBuffTpl row in World.Tables.Get<GVGBuffData>().GetAll())
            Light(row);
        foreach (int side in (int[])[1, 2])
        {
            string guild = _sides.ElementAtOrDefault(side - 1) ?? Strangers;
            Muster(side, Soldiers, Level, number => OrderOf(side, number), guild,
                [.. guilds.GetValueOrDefault(guild, []).Where(static one => one.Traveller is not null)]);
        }
    }

    protected internal override void OnReady(Player player)
    {
        TellAll(player);
        Offer(player);
    }

    protected override void OnBeat()
    {
        if (HasBegun)
            ShareBlessings();
        if (HasBegun && !_isOn)
        {
            _isOn = true;
            foreach (Player player in Scene.Players)
                TellTime(player);
        }
        if (++_beats % 2 != 0)
            return;
        object[] people = [.. Scene.Bodies.OfType<Player>().SelectMany(static one => (object[])
        [
            $"{one.Id}",
            ((one.IsDead ? 1 : 0) << 16) | one.Get(ObjPropDefine.PropCamp, 0),
            ((short)(one.Place.X * Tenths) << 16) | (ushort)(short)(one.Place.Z * Tenths),
        ])];
        foreach (Player player in Scene.Players)
            Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_PLAYER, people);
    }

    protected override void OnBuildingFell(Building building, BattleScore? by)
    {
        by?.Points += OfTower;
        if (by is not null)
        {
            TellBeaten(GVGKillPrompts.GVG_KILL_PROMPT_DESTORY, by.Fighter, _buildings[building].Camp, _buildings[building].NpcID);
            Send(by.Fighter, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ADDSCORE, OfTower);
        }
        foreach (Player player in Scene.Players)
            TellBuildings(player);
        if (_buildings[building].ID >= FirstHall)
            Win(3 - _buildings[building].Camp);
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        int streak = who is Player loser && ScoreOf(loser) is { } lost ? lost.Streak : 0;
        base.OnFall(who, by);
        if (who is not Player fallen)
            return;

        // Soldiers fall all the time.
        if (by?.Credited is { } killer && (killer.IsPlayed || fallen.IsPlayed))
        {
            TellBeaten(streak < LongStreak ? GVGKillPrompts.GVG_KILL_PROMPT_KILL : GVGKillPrompts.GVG_KILL_PROMPT_END,
                killer, fallen.Get(ObjPropDefine.PropCamp, 0), fallen.Name, isPlayer: true);
            Send(killer, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ADDSCORE, Worth.Kill);
        }
        foreach (Player player in Scene.Players)
            TellScores(player);
        if (!fallen.IsPlayed)
            return;
        Send(fallen, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_PLAYER_REVIVE_TIME, Rising);
        string[] held = Held(fallen);
        if (held.Length >= MostAuras)
            return;
        // Two of different kinds, so that there is something to choose.
        _offers[fallen] =
        [
            .. World.Tables.Get<GloryAuraConfigData>().GetAll().Where(aura => !held.Contains(aura.ID))
                .OrderBy(static _ => Random.Shared.Next()).DistinctBy(static aura => aura.Group)
                .Take(2).Select(static aura => aura.ID),
        ];
        Offer(fallen);
    }

    protected internal override void OnLeave(Player player)
    {
        player.Set(ObjPropDefine.PropGVGGloryAura, "");
        EndBlessings(player);
        Attributes.Count(player);
        base.OnLeave(player);
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        foreach (int side in (int[])[1, 2])
            if (_sides.ElementAtOrDefault(side - 1) is { } guild)
                Note(guild, side);
        foreach (Player player in Scene.Players)
            EndBlessings(player);
        foreach ((int index, BattleScore one) in ranks.Index().Where(static one => one.Item.Fighter.Traveller is null))
        {
            one.Fighter.Notes<GreatFights.Own>().Score += one.Points;
            string? forGuild = World.Tables.Get<GVGGuildRewardData>().GetGuildRankAward(one.Side == Winner ? 1 : 2)?.Award;
            string? forPlace = World.Tables.Get<GVGPersonRewardData>().GetPersonRankAward(index + 1)?.Award;
            string awards = $"{forGuild},{forPlace}".Trim(',');
            if (one.Fighter.Scene != Scene)
            {
                Letters.Send(one.Fighter, "letter_battle", awards: awards);
                continue;
            }
            Awards.Give(one.Fighter, awards, "letter_battle");
            TellScores(one.Fighter);
            Send(one.Fighter, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_PERSONAL_AWD, awards);
            Send(one.Fighter, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_STAT_SHUTDOWN, Winner);
        }
        onOver();
    }

    private static string[] Held(Player player) =>
        player.Get(ObjPropDefine.PropGVGGloryAura, "").Split(',', StringSplitOptions.RemoveEmptyEntries);

    private static void Send(Player player, S2C_GVGLogic_SubMsg what, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_GVG_LOGIC, [what, .. values]);

    private void SendSide(int side, S2C_GVGLogic_SubMsg what, params object[] values)
    {
        foreach (Player player in Scene.Players.Where(one => ScoreOf(one)?.Side == side))
            Send(player, what, values);
    }

    private static string KeyOf(GVGBuildingTpl row) => $"BUILDING-{row.ID}";

    /// <param name="name">That of a player, or the key of a building's name.</param>
    private void TellBeaten(GVGKillPrompts how, Player by, int side, string name, bool isPlayer = false)
    {
        // As on the map, 1 is a fighter and 2 a tower.
        foreach (Player player in Scene.Players)
            Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_KILL,
                how, 1, by.Get(ObjPropDefine.PropCamp, 0), new WideStr(by.Name), isPlayer ? 1 : 2, side, new WideStr(name));
    }

    private void Light(GVGBuffTpl row)
    {
        float[] place = [.. row.Pos.Split(',').Select(static value => float.Parse(value, CultureInfo.InvariantCulture))];
        Body lantern = World.Summon("war_lantern", Scene, new Place(place[0], place[1], place[2], 0));
        lantern.Set(ObjPropDefine.PropInccReward, 1f);
        _blessings[row] = (lantern, default);
    }

    /// <summary>
    /// A lantern blesses the first player who comes to it, and he shines as long as that lasts; after a while there is another one.
    /// </summary>
    private void ShareBlessings()
    {
        foreach (Player player in Scene.Players.Where(one => one.Get(ObjPropDefine.PropGVGSkillEffect, 0) is > 0 and var shine
            && !one.Buffs.Exists(buff => _blessings.Keys.Any(row => row.Type == shine && row.BufferId == buff.Rule.Id))))
            player.Set(ObjPropDefine.PropGVGSkillEffect, 0);
        foreach ((GVGBuffTpl row, (Body? lantern, DateTimeOffset back)) in _blessings.ToArray())
        {
            if (lantern is null && World.Now >= back)
                Light(row);
            else if (lantern is not null
                && Scene.Players.FirstOrDefault(one => !one.IsDead && one.Place.DistanceTo(lantern.Place) < Reach) is { } taker)
                Bless(taker, row, lantern);
            else
                continue;
            foreach (Player player in Scene.Players)
                TellBlessings(player);
        }
    }

    private void Bless(Player taker, GVGBuffTpl row, Body lantern)
    {
        Scene.Remove(lantern);
        _blessings[row] = (null, World.Now.AddSeconds(row.Interval));
        Buffs.Give(taker, row.BufferId, taker);
        taker.Set(ObjPropDefine.PropGVGSkillEffect, row.Type);
    }

    private void EndBlessings(Player player)
    {
        foreach (GVGBuffTpl row in _blessings.Keys)
            Buffs.Take(player, row.BufferId);
        player.Set(ObjPropDefine.PropGVGSkillEffect, 0);
    }

    private void Offer(Player player)
    {
        if (_offers.TryGetValue(player, out string[]? auras))
            Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_AURA, [.. auras]);
    }

    /// <summary>Only what was offered, once.</summary>
    private void Choose(Player player, string aura)
    {
        if (!_offers.Remove(player, out string[]? offered) || !offered.Contains(aura))
            return;
        player.Set(ObjPropDefine.PropGVGGloryAura, string.Join(',', Held(player).Append(aura)));
        Attributes.Count(player);
    }

    private void Note(string guild, int side)
    {
        var all = World.Notes<GreatFights.Records>().Guilds;
        if (!all.TryGetValue(guild, out GreatFights.Standing? standing))
            all[guild] = standing = new();
        standing.Score += PointsOf(side);
        if (Winner == 0)
            standing.Draws++;
        else if (Winner == side)
            standing.Wins++;
        else
            standing.Losses++;
    }

    private void TellAll(Player player)
    {
        TellTime(player);
        TellBuildings(player);
        TellBlessings(player);
        TellScores(player);
    }

    private void TellBlessings(Player player) =>
        Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_BUFF, [.. _blessings.SelectMany(one => (object[])
        [
            one.Key.BufferId, (one.Key.ID << 16) | (one.Value.Lantern is null ? 1 : 0),
            (int)Math.Max(0, (one.Value.Back - World.Now).TotalSeconds),
        ])]);

    private void TellTime(Player player) =>
        Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_COUNTDOWN, HasBegun ? 1 : 0, (int)TimeLeft.TotalSeconds);

    private void TellBuildings(Player player) =>
        Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_BUILDING, [.. _buildings.Select(static one =>
        {
            int kind = one.Value.ID >= FirstHall ? 3 : 2, isDown = one.Key.IsDead ? 1 : 0;
            return (object)((kind << 24) | (one.Value.ID << 16) | (isDown << 8) | one.Value.Camp);
        })]);

    private void TellScores(Player player)
    {
        if (ScoreOf(player) is not { } score)
            return;
        int Beaten(int side) => Ranks.Where(one => one.Side == side).Sum(static one => one.Kills);
        Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_PLAYER, score.Kills, score.Deaths);
        Send(player, S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_CAMP, score.Side, Beaten(score.Side), 0, Beaten(3 - score.Side));
    }

    /// <summary>
    /// Three on each road, who go for the next tower on it; one stays at home. An order of the guild's officers counts for a minute.
    /// </summary>
    private Place OrderOf(int side, int number)
    {
        bool isOrdered = _orders.TryGetValue(side, out var order) && World.Now < order.Until;
        if (isOrdered ? !order.Attacks : number % 10 == 9)
            return StartOf(side);
        int road = 1 + (number % 3);
        Building? next = _buildings.Where(one => one.Value.Camp != side && !one.Key.IsDead)
            .Where(one => one.Value.LineNum == road || one.Value.ID >= FirstHall)
            .OrderBy(static one => one.Value.ID >= FirstHall).ThenBy(static one => MathF.Abs(one.Value.PosZ))
            .Select(static one => one.Key).FirstOrDefault();
        return next?.Place ?? StartOf(3 - side);
    }
}
