using System.Globalization;
using System.Linq;
using System.Numerics;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>Three guilds fight until one is left, each Sunday.</summary>
internal sealed class MeleeBattles : IFeature
{
    private const int Scene = 704;

    public void Register(FeatureTable features)
    {
        var kind = new BattleKind(features, "melee", ActivityKind.DAILY_ACTIVITY_TYPE_MELEE, static world =>
            [new MeleeBattle(world, world.Open(Scene)!, [.. PlunderBattles.Contestants(world).Take(MeleeBattle.Guilds)])], Tell)
        {
            Hours = ActivityKind.DAILY_ACTIVITY_TYPE_MELEE,
        };
        features.OnOpens(ActivityKind.DAILY_ACTIVITY_TYPE_MELEE, world => kind.Begin(world), static _ => { });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_CHAOS_FIGHT, MeleeBattleClient.CS_GUILD_CF_ENTER, (player, _) => kind.Join(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_CHAOS_FIGHT, MeleeBattleClient.CS_GUILD_CF_EXIT,
            static (player, _) => BattleKind.Leave(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_CHAOS_FIGHT,
            static (player, request) => (player.Scene?.Run as MeleeBattle)?.Answer(player, (MeleeBattleClient)request.Int()));

        // The guild's travellers fight already.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, CallTypeDefine.CALL_TYPE_GUILD_CHAOS_FIGHT, static (player, _) =>
        {
            if (player.Scene?.Run is MeleeBattle && GuildBook.Of(player)?.Master(player.World) == player)
                Notices.Tell(player, Social.Calls.Send(player, CallTypeDefine.CALL_TYPE_GUILD_CHAOS_FIGHT,
                    player.World.Players.Where(one => one.IsPlayed && one.Guild == player.Guild && one.Scene != player.Scene))
                    ? "call_heard" : "call_nobody");
        });
    }

    /// <summary>Only guilds that fight are called; how long it goes on clients know by the hour.</summary>
    private static void Tell(Player player, BattleNews news)
    {
        if (news.IsNew && player.Guild.Length > 0)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_CHAOS_FIGHT, MeleeBattleServer.SC_GUILD_CF_CHANGE_STATE,
                GuildChaosFightState.GUILD_CHAOS_FIGHT_READY);
    }
}

/// <summary>
/// Each guild has a guard to beat; after that the forts open. The weakest drops out at the times of the table, then the lord of the ring
/// appears. All of it goes by the clock, as clients count it.
/// </summary>
internal sealed class MeleeBattle : Battle
{
    public const int Guilds = 3;

    private const string Lord = "melee_boss";
    private const string Prey = "beast_wolf";
    private const int Soldiers = 7;
    private const int OfPrey = 5;
    private const int OfGuard = 30;
    private const int OfLord = 100;
    private const int ListLength = 20;
    private const int Farewell = 20_000;

    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(2);
    private static readonly TimeSpan s_betweenHunts = TimeSpan.FromSeconds(30);
    private static readonly string[] s_guardNames = ["melee_guard_south", "melee_guard_north", "melee_guard_east"];

    private readonly Guild[] _guilds;
    private readonly MeleeBattleTimeTpl _times;
    private readonly Dictionary<string, Fighter> _guards = [];

    /// <summary>What can be hunted for the guild, by its place.</summary>
    private readonly Dictionary<string, Fighter> _prey = [];

    /// <summary>The sides that have dropped out, the weakest first.</summary>
    private readonly List<int> _beaten = [];

    private Fighter? _lord;

    public MeleeBattle(GameWorld world, Scene scene, Guild[] guilds)
        : base(world, scene, Until(world, Times(world).PrepareEndTime),
            Until(world, Times(world).EndTime) - Until(world, Times(world).PrepareEndTime))
    {
        (_guilds, _times) = (guilds, Times(world));
        scene.Set(ObjPropDefine.PropChaosFightState, (int)GuildChaosFightState.GUILD_CHAOS_FIGHT_READY);
        world.At(PhaseEnds, RaiseGuards);
        foreach (string time in _times.meliminateTimeList)
            world.At(world.Now + Until(world, time), DropOut);
        world.At(world.Now + Until(world, _times.BossRefreshTime), RaiseLord);
    }

    protected override (int Kill, int Help) Worth => (5, 2);

    private IEnumerable<int> Standing => Enumerable.Range(1, _guilds.Length).Except(_beaten);

    /// <summary>All sides, the best first; those that have dropped out come last.</summary>
    private int[] Order => [.. Standing.OrderByDescending(PointsOf), .. _beaten.AsEnumerable().Reverse()];

    public override int SideFor(Player player) => player.Guild.Length == 0 ? -1
        : Array.FindIndex(_guilds, guild => guild.Name == player.Guild) + 1 is > 0 and var side && !_beaten.Contains(side) ? side
        : -1;

    public void Answer(Player player, MeleeBattleClient question)
    {
        if (question == MeleeBattleClient.CS_GUILD_REQUEST_GUILD_RANK)
            Send(player, MeleeBattleServer.SC_GUILD_CF_GUILD_RANK_INFO,
                [_guilds.Length, .. Order.SelectMany((side, index) => (object[])[.. Row(side, index), _beaten.Contains(side) ? 0 : 1])]);
        else if (question == MeleeBattleClient.CS_GUILD_REQUEST_PLAYER_RANK)
            Send(player, MeleeBattleServer.SC_GUILD_CF_PLAYER_RANK_INFO, BestFighters());
    }

    /// <summary>Moves the clock on to what happens next, since all of it goes by that.</summary>
    public override void Next()
    {
        TimeSpan[] coming = [.. ((string[])[_times.PrepareEndTime, .. _times.meliminateTimeList, _times.BossRefreshTime, _times.EndTime])
            .Select(time => Until(World, time))
            .Where(static left => left > TimeSpan.Zero)];
        if (coming.Length > 0)
            World.MoveOn(World.Now + coming.Min());
        else
            base.Next();
    }

    protected override int Best() => Order.FirstOrDefault();

    /// <summary>The forts stay shut until all guards have fallen.</summary>
    protected override IEnumerable<CampBattlePassTpl> Gates => IsShut ? World.Tables.Get<CampBattlePassData>().GetDataByType(4) : [];

    private bool IsShut => Scene.Get(ObjPropDefine.PropChaosGuardState, 0) != (int)MeleeGuardState.DEAD_STATE;

    protected override void OnStage(int stage)
    {
        for (int side = 1; side <= _guilds.Length; side++)
        {
            int own = side;

            // The third has the shortest way to the ring.
            Muster(side, side == Guilds ? Soldiers - 1 : Soldiers, Level, number => OrderOf(own, number), _guilds[side - 1].Name);
        }
    }

    protected override void OnEnter(Player player) => Count(player);

    protected internal override void OnReady(Player player)
    {
        TellOwn(player);
        TellGuards(player);
        TellLord(player);
    }

    protected override void OnBeat() => TellNews(
        (Ranks.Sum(static one => one.Points), Ranks.Sum(static one => one.Deaths),
            _guards.Values.Sum(static guard => guard.HP) + (_lord?.HP ?? 0)),
        player =>
        {
            Count(player);
            OnReady(player);
        });

    protected override void OnFall(Fighter who, Fighter? by)
    {
        base.OnFall(who, by);
        BattleScore? killer = by?.Credited is { } one ? ScoreOf(one) : null;
        if (who == _lord)
        {
            // Every wound counts, and so does the last blow.
            foreach (BattleScore hunter in Ranks.Where(hunter => _lord.WoundsBy(hunter.Fighter) > 0).ToArray())
                hunter.Points += (int)(_lord.WoundsBy(hunter.Fighter) * OfLord / _lord.MaxHP);
            killer?.Points += OfLord;
            Scene.Set(ObjPropDefine.PropChaosFightBossState, 2);
        }
        if (_prey.ContainsValue(who))
            killer?.Points += OfPrey;
        if (!_guards.ContainsValue(who))
            return;
        killer?.Points += OfGuard;
        if (_guards.Values.All(static guard => guard.IsDead))
            OpenForts();
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        Scene.Set(ObjPropDefine.PropChaosGuardState, (int)MeleeGuardState.DEAD_STATE);
        Scene.Set(ObjPropDefine.PropChaosFightState, (int)GuildChaosFightState.GUILD_CHAOS_FIGHT_CLOSE);
        object[] all = [_guilds.Length, .. Order.SelectMany(Row), .. BestFighters()];
        foreach (BattleScore one in ranks.Where(one => one.Fighter.Traveller is null && !_beaten.Contains(one.Side)))
        {
            int place = Array.IndexOf(Order, one.Side) + 1;
            (string result, string score) = AwardsOf(one, place);
            if (!Pay(one, result, score))
                continue;
            TellOwn(one.Fighter);
            Send(one.Fighter, MeleeBattleServer.SC_GUILD_CF_FINAL_SETTLE, [place, result, score, .. all]);
        }
    }

    private static MeleeBattleTimeTpl Times(GameWorld world) =>
        world.Tables.Get<MeleeBattleTimeData>().GetTemplate(1) ?? throw new InvalidOperationException("The melee has no hours.");

    private static TimeSpan Until(GameWorld world, string hour) =>
        TimeOnly.Parse(hour, CultureInfo.InvariantCulture).ToTimeSpan() - world.Now.TimeOfDay is var left && left > TimeSpan.Zero
            ? left
            : TimeSpan.Zero;

    private static void Send(Player player, MeleeBattleServer what, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_CHAOS_FIGHT, [what, .. values]);

    private object[] Row(int side, int index) => [index + 1, new WideStr(_guilds[side - 1].Name), _guilds[side - 1].Nation, PointsOf(side)];

    private object[] BestFighters()
    {
        object[] best = [.. Ranks.Index().Take(ListLength).SelectMany(one => (object[])[
            one.Index + 1, new WideStr(one.Item.Fighter.Name), new WideStr(_guilds[one.Item.Side - 1].Name), one.Item.Fighter.Nation,
            one.Item.Points, one.Item.Kills, one.Item.Deaths, one.Item.Assists])];
        return [best.Length / 8, .. best];
    }

    private void RaiseGuards()
    {
        if (IsOver)
            return;
        foreach (string name in s_guardNames.Take(_guilds.Length))
        {
            var guard = (Fighter)World.Summon(name, Scene, World.PlaceOf(name));
            (guard as Monster)?.Grow(Level);
            _guards.Add(name, guard);
        }
        Scene.Set(ObjPropDefine.PropChaosFightState, (int)GuildChaosFightState.GUILD_CHAOS_FIGHT_START);
        Scene.Set(ObjPropDefine.PropChaosGuardState, (int)MeleeGuardState.BORN_STATE);
        World.At(World.Now + s_patience, OpenForts);
    }

    private void OpenForts()
    {
        if (IsOver || !IsShut)
            return;
        foreach (Fighter guard in _guards.Values.Where(static guard => !guard.IsDead))
            Scene.Remove(guard);
        Scene.Set(ObjPropDefine.PropChaosGuardState, (int)MeleeGuardState.DEAD_STATE);
        RaisePrey();
        World.Every(s_betweenHunts, RaisePrey);
    }

    /// <summary>Clients lead their players to these places. Says whether there will be more.</summary>
    private bool RaisePrey()
    {
        if (IsOver)
            return false;
        string[] places = World.Tables.Get<GameConfigData>().Find("MeleeMonPos")!.Value.Split(';');
        foreach (string place in places.Where(place => _prey.GetValueOrDefault(place) is not { IsDead: false }))
        {
            Vector3 at = TemplateUtilTools.ParseVector3(place);
            var beast = (Fighter)World.Summon(Prey, Scene, World.PlaceOf(Lord) with { X = at.X, Z = at.Z });

            // One can hunt alone.
            (beast as Monster)?.Grow(Math.Max(1, Level * 2 / 3));
            _prey[place] = beast;
        }
        return true;
    }

    private void RaiseLord()
    {
        if (IsOver)
            return;
        OpenForts();
        _lord = (Fighter)World.Summon(Lord, Scene, World.PlaceOf(Lord));
        (_lord as Monster)?.Grow(Level, health: 2);
        Scene.Set(ObjPropDefine.PropChaosFightBossState, 1);
        Scene.Set(ObjPropDefine.PropChaosFightState, (int)GuildChaosFightState.GUILD_CHAOS_FIGHT_BOSS_BORN);
    }

    /// <summary>The weakest guild is out, and goes home a moment later. Two always remain.</summary>
    private void DropOut()
    {
        if (IsOver || Standing.Count() <= 2)
            return;
        int weakest = Order[Standing.Count() - 1], place = Standing.Count();
        _beaten.Add(weakest);
        Scene.Set(ObjPropDefine.PropChaosFightState, (int)GuildChaosFightState.GUILD_CHAOS_FIGHT_FINAL);
        foreach (BattleScore one in Ranks.Where(one => one.Side == weakest && one.Fighter.Traveller is null).ToArray())
        {
            (string result, string score) = AwardsOf(one, place);
            if (Pay(one, result, score))
                Send(one.Fighter, MeleeBattleServer.SC_GUILD_CF_ELIMINATE_SETTLE, place,
                    score.Length > 0 ? $"{result},{score}" : result, Farewell);
        }
        World.After(TimeSpan.FromMilliseconds(Farewell), () => Dissolve(weakest));
    }

    private (string Result, string Score) AwardsOf(BattleScore one, int place) =>
        (BattleKind.AwardsOf(World, $"melee_{place}"),
            one.Points == 0 ? "" : BattleKind.AwardsOf(World, one.Points < 100 ? "melee_score_1" : "melee_score_2"));

    /// <summary>Whether he is still there to hear of it.</summary>
    private bool Pay(BattleScore one, string result, string score) =>
        BattleKind.Pay(one.Fighter, this, ActivityKind.DAILY_ACTIVITY_TYPE_MELEE, score.Length > 0 ? $"{result},{score}" : result);

    private void Count(Player player)
    {
        BattleScore? score = ScoreOf(player);
        player.Record(DataViewRecordNameDefine.MeleeRecordName).Put(0,
            score?.Points ?? 0, score?.Kills ?? 0, score?.Deaths ?? 0, score?.Assists ?? 0);
    }

    private void TellOwn(Player player)
    {
        if (ScoreOf(player) is { } score)
            Send(player, MeleeBattleServer.SC_GUILD_CF_SYNC_INFO, Array.IndexOf(Order, score.Side) + 1, PointsOf(score.Side),
                Ranks.Index().First(one => one.Item == score).Index + 1);
    }

    private void TellGuards(Player player)
    {
        if (_guards.Count > 0 && Scene.Get(ObjPropDefine.PropChaosGuardState, 0) == (int)MeleeGuardState.BORN_STATE)
            Send(player, MeleeBattleServer.SC_GUILD_CF_GUARD_NPC_INFO,
                [_guards.Count, .. _guards.SelectMany(static one => (object[])[one.Key, one.Value.HP, one.Value.MaxHP])]);
    }

    private void TellLord(Player player)
    {
        if (_lord is null)
            return;
        var wounds = Enumerable.Range(1, _guilds.Length)
            .Select(side => (Side: side, Damage: (int)Ranks.Where(one => one.Side == side).Sum(one => _lord.WoundsBy(one.Fighter))))
            .Where(static one => one.Damage > 0).OrderByDescending(static one => one.Damage).ToArray();
        Send(player, MeleeBattleServer.SC_GUILD_CF_BOSS_DAMAGE_RANK_INFO,
            [_lord.HP, _lord.MaxHP, wounds.Length, .. wounds.SelectMany((one, index) =>
                (object[])[index + 1, new WideStr(_guilds[one.Side - 1].Name), _guilds[one.Side - 1].Nation, one.Damage])]);
    }

    /// <summary>First at their guard, then at the next guild or with their leader, and in the end all at the lord.</summary>
    private Place OrderOf(int side, int number)
    {
        if (IsShut)
            return World.PlaceOf(s_guardNames[side - 1]);
        if (_lord is { IsDead: false })
            return _lord.Place;
        if (number >= Soldiers - 2 && BesideLeader(side, number) is { } place)
            return place;
        int[] others = [.. Standing.Where(other => other != side)];
        return number % 2 == 0 || others.Length == 0 ? World.PlaceOf("field_ring") : World.PlaceOf($"{(others[number % others.Length] switch { 1 => "field_south_tower_gate", 2 => "field_north_tower_gate", _ => "field_pagoda" })}");
    }
}
