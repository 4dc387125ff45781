/*
 * Runs a battle of up to three guilds, from the request to enter to the pay at the end. The
 * feature class wires requests to BattleKind and creates a battle from the first guilds that
 * PlunderBattles.Contestants yields. The constructor puts the course of the battle on the world's
 * clock: guards appear, their death or a timeout opens the forts, beasts follow, the weakest side
 * drops out and the lord comes. The methods that spawn or eliminate check IsOver first, since they
 * may come due after the end. Scene properties hold the state of guards and lord, and ranks are
 * worked out anew from points at each use.
 */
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

/// <summary>A battle of three guilds, each Sunday. The weakest is eliminated, and the better of the other two wins.</summary>
internal sealed class MeleeBattles : IFeature
{
    private const int Scene = 704;

    public void Register(FeatureTable features)
    {
        // Take may yield fewer than three guilds, so the battle goes by _guilds.Length, not by
        // Guilds, when it lists sides or spawns guards.
        var kind = new BattleKind(features, "melee", ActivityKind.DAILY_ACTIVITY_TYPE_MELEE, static world =>
            [new MeleeBattle(world, world.OpenCopy(Scene)!, [.. PlunderBattles.Contestants(world).Take(MeleeBattle.Guilds)])], TellStart)
        {
            Hours = ActivityKind.DAILY_ACTIVITY_TYPE_MELEE,
        };
        features.OnActivityHours(ActivityKind.DAILY_ACTIVITY_TYPE_MELEE, world => kind.Begin(world), static _ => { });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_CHAOS_FIGHT, MeleeBattleClient.CS_GUILD_CF_ENTER, (player, _) => kind.Join(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_CHAOS_FIGHT, MeleeBattleClient.CS_GUILD_CF_EXIT,
            static (player, _) => BattleKind.Leave(player));
        // A request from a player outside a melee is dropped: the cast gives null, and Answer
        // isn't called.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_CHAOS_FIGHT,
            static (player, request) => (player.Scene?.Run as MeleeBattle)?.Answer(player, (MeleeBattleClient)request.Int()));

        // Soldiers fight in place of the guild's travellers, so only players are called.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, CallTypeDefine.CALL_TYPE_GUILD_CHAOS_FIGHT, static (player, _) =>
        {
            // The caller must be the master of the guild and stand in a melee. Members already in
            // the same scene are left out, and the result of Send picks the notice.
            if (player.Scene?.Run is MeleeBattle && GuildBook.Of(player)?.Master(player.World) == player)
                Notices.Show(player, Social.Calls.Send(player, CallTypeDefine.CALL_TYPE_GUILD_CHAOS_FIGHT,
                    player.World.Players.Where(member => member.IsOnline && member.Guild == player.Guild && member.Scene != player.Scene))
                    ? "call_heard" : "call_nobody");
        });
    }

    /// <summary>Only players with a guild are told. Clients know the end from the table "MeleeBattleTime".</summary>
    private static void TellStart(Player player, BattleNews news)
    {
        if (news.IsNew && player.Guild.Length > 0)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_CHAOS_FIGHT, MeleeBattleServer.SC_GUILD_CF_CHANGE_STATE,
                GuildChaosFightState.GUILD_CHAOS_FIGHT_READY);
    }
}

/// <summary>
/// The forts open when all guards are beaten, or after some time. The weakest guild is eliminated at the times of the table, then the lord
/// of the ring appears. These times follow the clock, since clients do.
/// </summary>
internal sealed class MeleeBattle : Battle
{
    /// <summary>
    /// Sides count from 1, so this is also the number of the third side, which OnStageStart relies
    /// on.
    /// </summary>
    public const int Guilds = 3;

    private const string LordId = "melee_boss";
    private const string PreyId = "beast_wolf";
    private const int SoldiersPerSide = 7;
    private const int PointsPerPrey = 5;
    private const int PointsPerGuard = 30;
    private const int PointsForLord = 100;
    private const int RankListLength = 20;
    /// <summary>
    /// Sent to clients with the elimination and also used for the timer that removes the side, so
    /// both show the same delay.
    /// </summary>
    private const int LeaveDelayMilliseconds = 20_000;

    private static readonly TimeSpan s_guardTimeout = TimeSpan.FromMinutes(2);
    private static readonly TimeSpan s_preyInterval = TimeSpan.FromSeconds(30);
    /// <summary>
    /// In the order of the sides: SpawnGuards takes as many as there are guilds, and DestinationOf
    /// picks by side - 1. Another order would send soldiers to another side's guard.
    /// </summary>
    private static readonly string[] s_guardNames = ["melee_guard_south", "melee_guard_north", "melee_guard_east"];

    /// <summary>
    /// Side n is the guild at index n - 1. Scores and _eliminated refer to these numbers, so the
    /// order must not change during a battle.
    /// </summary>
    private readonly Guild[] _guilds;
    private readonly MeleeBattleTimeTpl _times;
    /// <summary>
    /// Empty until SpawnGuards. Dead guards stay in it, which lets OnDeath tell when the last one
    /// has fallen.
    /// </summary>
    private readonly Dictionary<string, Fighter> _guards = [];

    /// <summary>Beasts to hunt for points, by their position as the table gives it.</summary>
    private readonly Dictionary<string, Fighter> _prey = [];

    /// <summary>The eliminated sides, the weakest first.</summary>
    private readonly List<int> _eliminated = [];

    /// <summary>
    /// Null until SpawnLord. It stays set after the lord's death, so TellLord can still send the
    /// damage ranking.
    /// </summary>
    private Fighter? _lord;

    /// <summary>
    /// The base takes two durations, the preparation and the fight, while the table gives times of
    /// day. With a preparation until 20:00 and an end at 20:30, a battle created at 19:50 gets 10
    /// minutes and 40 - 10 = 30 minutes. Created at 20:05, it gets zero and 25 minutes.
    /// </summary>
    public MeleeBattle(GameWorld world, Scene scene, Guild[] guilds)
        : base(world, scene, TimeUntil(world, Times(world).PrepareEndTime),
            TimeUntil(world, Times(world).EndTime) - TimeUntil(world, Times(world).PrepareEndTime))
    {
        (_guilds, _times) = (guilds, Times(world));
        scene.Set(ObjPropDefine.PropChaosFightState, (int)GuildChaosFightState.GUILD_CHAOS_FIGHT_READY);
        world.At(PhaseEndTime, SpawnGuards);
        // Each time in the list eliminates one guild at most. TimeUntil gives zero for a time that
        // has passed, so its action is due at once.
        foreach (string time in _times.meliminateTimeList)
            world.At(world.Now + TimeUntil(world, time), EliminateWeakest);
        world.At(world.Now + TimeUntil(world, _times.BossRefreshTime), SpawnLord);
    }

    protected override (int Kill, int Help) PointValues => (5, 2);

    /// <summary>
    /// Evaluated anew at each use, so a side is gone from here as soon as it is added to
    /// _eliminated.
    /// </summary>
    private IEnumerable<int> RemainingSides => Enumerable.Range(1, _guilds.Length).Except(_eliminated);

    /// <summary>All sides, the best first and the eliminated ones last.</summary>
    private int[] RankedSides => [.. RemainingSides.OrderByDescending(PointsOf), .. _eliminated.AsEnumerable().Reverse()];

    /// <summary>
    /// FindIndex gives -1 for a guild that isn't in this battle, and adding 1 makes that 0, which
    /// fails the test for a side. Members of an eliminated guild get -1 as well, like players
    /// without a guild.
    /// </summary>
    public override int SideFor(Player player) => player.Guild.Length == 0 ? -1
        : Array.FindIndex(_guilds, guild => guild.Name == player.Guild) + 1 is > 0 and var side && !_eliminated.Contains(side) ? side
        : -1;

    public void Answer(Player player, MeleeBattleClient request)
    {
        // The reply holds the number of guilds, then five values for each: the four of RankRow and
        // a last one that is 0 for an eliminated guild and 1 for one still fighting.
        if (request == MeleeBattleClient.CS_GUILD_REQUEST_GUILD_RANK)
            Send(player, MeleeBattleServer.SC_GUILD_CF_GUILD_RANK_INFO,
                [_guilds.Length, .. RankedSides.SelectMany(
                    (side, index) => (object[])[.. RankRow(side, index), _eliminated.Contains(side) ? 0 : 1])]);
        else if (request == MeleeBattleClient.CS_GUILD_REQUEST_PLAYER_RANK)
            Send(player, MeleeBattleServer.SC_GUILD_CF_PLAYER_RANK_INFO, RankList());
    }

    /// <summary>Moves the clock to the next time in the table, if one is left.</summary>
    public override void StartNextPhase()
    {
        // Times that have passed come back as zero and are filtered out. With 10, 25 and 40
        // minutes left, the clock moves by 10, so the actions due at that time come next and none
        // of the later ones is skipped.
        TimeSpan[] remaining = [.. ((string[])[_times.PrepareEndTime, .. _times.meliminateTimeList, _times.BossRefreshTime, _times.EndTime])
            .Select(time => TimeUntil(World, time))
            .Where(static left => left > TimeSpan.Zero)];
        if (remaining.Length > 0)
            World.AdvanceTo(World.Now + remaining.Min());
        else
            base.StartNextPhase();
    }

    /// <summary>
    /// The best of the remaining sides comes first in RankedSides, whatever points an eliminated
    /// side had. Without guilds the result is 0, which is no side.
    /// </summary>
    protected override int FindLeadingSide() => RankedSides.FirstOrDefault();

    protected override IEnumerable<CampBattlePassTpl> Gates => AreFortsShut ? World.Tables.Get<CampBattlePassData>().GetDataByType(4) : [];

    /// <summary>
    /// This scene property alone decides whether the forts are shut. Gates, the soldiers'
    /// destinations and the check against opening twice depend on it.
    /// </summary>
    private bool AreFortsShut => Scene.Get(ObjPropDefine.PropChaosGuardState, 0) != (int)MeleeGuardState.DEAD_STATE;

    /// <summary>
    /// The destination is passed as a function, so each call sees the current state of guards, lord
    /// and eliminated sides.
    /// </summary>
    protected override void OnStageStart(int stage)
    {
        foreach (int side in RemainingSides)
        {
            // The third guild has the shortest way to the ring, so it gets one soldier less.
            AddSoldiers(side, side == Guilds ? SoldiersPerSide - 1 : SoldiersPerSide, HighestLevel,
                number => DestinationOf(side, number),
                _guilds[side - 1].Name);
        }
    }

    protected override void OnEnter(Player player) => SyncScore(player);

    protected internal override void OnSceneLoaded(Player player)
    {
        TellRank(player);
        TellGuards(player);
        TellLord(player);
    }

    /// <summary>
    /// The totals of points, deaths and health stand for the whole state. When one of them differs,
    /// players get their score, the ranks, the guards and the lord together.
    /// </summary>
    protected override void OnSecond() => SendIfChanged(
        (Ranking.Sum(static score => score.Points), Ranking.Sum(static score => score.Deaths),
            _guards.Values.Sum(static guard => guard.HP) + (_lord?.HP ?? 0)),
        player =>
        {
            SyncScore(player);
            OnSceneLoaded(player);
        });

    /// <summary>
    /// The blow may come from a fighter with no credited player, or from none. Then killer is null,
    /// and the additions through it do nothing.
    /// </summary>
    protected override void OnDeath(Fighter victim, Fighter? attacker)
    {
        base.OnDeath(victim, attacker);
        BattleScore? killer = attacker?.CreditedPlayer is { } credited ? ScoreOf(credited) : null;
        // With 50,000 health, a player who did 12,500 damage gets 12,500 * 100 / 50,000 = 25
        // points, and fractions are dropped. The killer gets 100 on top of this share. ToArray
        // settles who the hunters are before points change.
        if (victim == _lord)
        {
            // Points for the damage, and again for the last blow.
            foreach (BattleScore hunter in Ranking.Where(hunter => _lord.DamageFrom(hunter.Player) > 0).ToArray())
                hunter.Points += (int)(_lord.DamageFrom(hunter.Player) * PointsForLord / _lord.MaxHP);
            killer?.Points += PointsForLord;
            Scene.Set(ObjPropDefine.PropChaosFightBossState, 2);
        }
        // SpawnPrey replaces a dead beast's entry, so the dictionary holds the latest beast of
        // each position.
        if (_prey.ContainsValue(victim))
            killer?.Points += PointsPerPrey;
        if (!_guards.ContainsValue(victim))
            return;
        killer?.Points += PointsPerGuard;
        if (_guards.Values.All(static guard => guard.IsDead))
            OpenForts();
    }

    protected override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        // Set directly and not through OpenForts, which would also spawn beasts.
        Scene.Set(ObjPropDefine.PropChaosGuardState, (int)MeleeGuardState.DEAD_STATE);
        Scene.Set(ObjPropDefine.PropChaosFightState, (int)GuildChaosFightState.GUILD_CHAOS_FIGHT_CLOSE);
        // Built once, since this part of the message is the same for each receiver.
        object[] all = [_guilds.Length, .. RankedSides.SelectMany(RankRow), .. RankList()];
        // Members of eliminated sides were paid in EliminateWeakest and must not be paid again
        // here. Scores of travellers get no awards.
        foreach (BattleScore score in ranks.Where(score => score.Player.Traveller is null && !_eliminated.Contains(score.Side)))
        {
            int rank = Array.IndexOf(RankedSides, score.Side) + 1;
            (string result, string scoreAward) = AwardsOf(score, rank);
            // Without a payment, the player gets no settlement either.
            if (!Pay(score, result, scoreAward))
                continue;
            TellRank(score.Player);
            Send(score.Player, MeleeBattleServer.SC_GUILD_CF_FINAL_SETTLE, [rank, result, scoreAward, .. all]);
        }
    }

    /// <summary>
    /// Without template 1 no battle can be created, as the constructor needs its times before
    /// anything else.
    /// </summary>
    private static MeleeBattleTimeTpl Times(GameWorld world) =>
        world.Tables.Get<MeleeBattleTimeData>().GetTemplate(1) ?? throw new InvalidOperationException("The melee has no hours.");

    /// <summary>
    /// Compares times of day, without regard to the date. At 20:00, "20:15" gives 15 minutes; at
    /// 20:30 it gives zero and not the time until the next day.
    /// </summary>
    private static TimeSpan TimeUntil(GameWorld world, string hour) =>
        TimeOnly.Parse(hour, CultureInfo.InvariantCulture).ToTimeSpan() - world.Now.TimeOfDay is var left && left > TimeSpan.Zero
            ? left
            : TimeSpan.Zero;

    private static void Send(Player player, MeleeBattleServer message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_CHAOS_FIGHT, [message, .. values]);

    private object[] RankRow(int side, int index) =>
        [index + 1, new WideStr(_guilds[side - 1].Name), _guilds[side - 1].Nation, PointsOf(side)];

    private object[] RankList()
    {
        object[] listed = [.. Ranking.Index().Take(RankListLength).SelectMany(entry => (object[])[
            entry.Index + 1, new WideStr(entry.Item.Player.Name), new WideStr(_guilds[entry.Item.Side - 1].Name),
            entry.Item.Player.Nation,
            entry.Item.Points, entry.Item.Kills, entry.Item.Deaths, entry.Item.Assists])];
        // A player takes eight values, so 5 players give 40 / 8 = 5. Another value in a row needs
        // another divisor here.
        return [listed.Length / 8, .. listed];
    }

    /// <summary>
    /// Must run once for a battle: Add throws if a guard's name is already there. The timeout needs
    /// no cancelling, since OpenForts does nothing when the forts are open.
    /// </summary>
    private void SpawnGuards()
    {
        if (IsOver)
            return;
        foreach (string name in s_guardNames.Take(_guilds.Length))
            _guards.Add(name, SpawnMonster(name, World.PositionOf(name)));
        Scene.Set(ObjPropDefine.PropChaosFightState, (int)GuildChaosFightState.GUILD_CHAOS_FIGHT_START);
        Scene.Set(ObjPropDefine.PropChaosGuardState, (int)MeleeGuardState.BORN_STATE);
        World.At(World.Now + s_guardTimeout, OpenForts);
    }

    /// <summary>
    /// Called by the death of the last guard, by the timeout and by SpawnLord, in whichever order
    /// they come. The check of AreFortsShut lets the first call through and stops the others, which
    /// would start another round of SpawnPrey.
    /// </summary>
    private void OpenForts()
    {
        if (IsOver || !AreFortsShut)
            return;
        foreach (Fighter guard in _guards.Values.Where(static guard => !guard.IsDead))
            Scene.Remove(guard);
        Scene.Set(ObjPropDefine.PropChaosGuardState, (int)MeleeGuardState.DEAD_STATE);
        SpawnPrey();
        World.Every(s_preyInterval, SpawnPrey);
    }

    /// <summary>Spawns the beasts that are missing. Clients know their positions.</summary>
    /// <returns>Whether to call it again.</returns>
    private bool SpawnPrey()
    {
        if (IsOver)
            return false;
        string[] positions = World.Tables.Get<GameConfigData>().Find("MeleeMonPos")!.Value.Split(';');
        // The filter runs for one position at a time, after the spawn before it. A position
        // without an entry gives null and passes, and one with a living beast is skipped.
        foreach (string text in positions.Where(text => _prey.GetValueOrDefault(text) is not { IsDead: false }))
        {
            // The table's X and Z are used, while the rest of the position, such as the height,
            // comes from the lord's place.
            Vector3 position = TemplateUtilTools.ParseVector3(text);

            // Weak enough for a single player.
            _prey[text] = SpawnMonster(PreyId, World.PositionOf(LordId) with { X = position.X, Z = position.Z }, levelPercent: 67);
        }
        return true;
    }

    /// <summary>
    /// Opens the forts first, so no gate keeps the guilds from the ring if the guards still stand
    /// at this time.
    /// </summary>
    private void SpawnLord()
    {
        if (IsOver)
            return;
        OpenForts();
        _lord = SpawnMonster(LordId, World.PositionOf(LordId), healthFactor: 2);
        Scene.Set(ObjPropDefine.PropChaosFightBossState, 1);
        Scene.Set(ObjPropDefine.PropChaosFightState, (int)GuildChaosFightState.GUILD_CHAOS_FIGHT_BOSS_BORN);
    }

    /// <summary>
    /// Spawns a monster for the players' highest level. A stronger player who joins before it is damaged raises the monster's level.
    /// </summary>
    private Monster SpawnMonster(string id, Position position, int levelPercent = 100, int healthFactor = 1)
    {
        var monster = (Monster)World.Spawn(id, Scene, position);
        // Kept on the monster, so a later change of level uses the same percentage. For level 80
        // at 67 percent, 5360 / 100 gives 53; level 1 would give 0 and is raised to 1.
        monster.LevelAgainst = level => Math.Max(1, level * levelPercent / 100);
        monster.SetLevel(monster.LevelAgainst(HighestLevel), healthFactor);
        return monster;
    }

    /// <summary>Eliminates the weakest guild, if more than two are left. Its fighters leave a moment later.</summary>
    private void EliminateWeakest()
    {
        if (IsOver || RemainingSides.Count() <= 2)
            return;
        // Must come before the side is added to _eliminated. With three sides left, index 2 is the
        // weakest and the rank is 3. The sort keeps the order of equal sides, so of two with the
        // same points the higher number goes.
        int weakest = RankedSides[RemainingSides.Count() - 1], rank = RemainingSides.Count();
        _eliminated.Add(weakest);
        Scene.Set(ObjPropDefine.PropChaosFightState, (int)GuildChaosFightState.GUILD_CHAOS_FIGHT_FINAL);
        // These players are paid now, with their points so far, while they are still in the scene.
        foreach (BattleScore score in Ranking.Where(score => score.Side == weakest && score.Player.Traveller is null).ToArray())
        {
            (string result, string scoreAward) = AwardsOf(score, rank);
            if (Pay(score, result, scoreAward))
                Send(score.Player, MeleeBattleServer.SC_GUILD_CF_ELIMINATE_SETTLE, rank,
                    scoreAward.Length > 0 ? $"{result},{scoreAward}" : result, LeaveDelayMilliseconds);
        }
        World.After(TimeSpan.FromMilliseconds(LeaveDelayMilliseconds), () => RemoveSide(weakest));
    }

    /// <summary>
    /// The rank picks the first award, such as "melee_3". The second depends on points: none for 0,
    /// "melee_score_1" for 1 to 99 and "melee_score_2" from 100.
    /// </summary>
    private (string Result, string Score) AwardsOf(BattleScore score, int rank) =>
        (BattleKind.AwardsOf(World, $"melee_{rank}"),
            score.Points == 0 ? "" : BattleKind.AwardsOf(World, score.Points < 100 ? "melee_score_1" : "melee_score_2"));

    /// <inheritdoc cref="BattleKind.Pay"/>
    private bool Pay(BattleScore score, string result, string scoreAward) =>
        BattleKind.Pay(score.Player, this, ActivityKind.DAILY_ACTIVITY_TYPE_MELEE,
            scoreAward.Length > 0 ? $"{result},{scoreAward}" : result);

    /// <summary>
    /// A player without a score gets a row of zeros.
    /// </summary>
    private void SyncScore(Player player)
    {
        BattleScore? score = ScoreOf(player);
        player.Record(DataViewRecordNameDefine.MeleeRecordName).Put(0,
            score?.Points ?? 0, score?.Kills ?? 0, score?.Deaths ?? 0, score?.Assists ?? 0);
    }

    private void TellRank(Player player)
    {
        if (ScoreOf(player) is { } score)
            Send(player, MeleeBattleServer.SC_GUILD_CF_SYNC_INFO, Array.IndexOf(RankedSides, score.Side) + 1, PointsOf(score.Side),
                Ranking.Index().First(entry => entry.Item == score).Index + 1);
    }

    /// <summary>
    /// Nothing is sent before the guards appear or once the forts are open.
    /// </summary>
    private void TellGuards(Player player)
    {
        if (_guards.Count > 0 && Scene.Get(ObjPropDefine.PropChaosGuardState, 0) == (int)MeleeGuardState.BORN_STATE)
            Send(player, MeleeBattleServer.SC_GUILD_CF_GUARD_NPC_INFO,
                [_guards.Count, .. _guards.SelectMany(static guard => (object[])[guard.Key, guard.Value.HP, guard.Value.MaxHP])]);
    }

    private void TellLord(Player player)
    {
        if (_lord is null)
            return;
        // Adds up the damage of each side's players, with eliminated sides included. Sides without
        // damage are left out, so the number of rows may be smaller than the number of guilds.
        var damages = Enumerable.Range(1, _guilds.Length)
            .Select(side => (Side: side, Damage: (int)Ranking.Where(own => own.Side == side).Sum(own => _lord.DamageFrom(own.Player))))
            .Where(static row => row.Damage > 0).OrderByDescending(static row => row.Damage).ToArray();
        Send(player, MeleeBattleServer.SC_GUILD_CF_BOSS_DAMAGE_RANK_INFO,
            [_lord.HP, _lord.MaxHP, damages.Length, .. damages.SelectMany((row, index) =>
                (object[])[index + 1, new WideStr(_guilds[row.Side - 1].Name), _guilds[row.Side - 1].Nation, row.Damage])]);
    }

    /// <summary>
    /// Soldiers go to their guard first, then to the ring, to another guild's fort or to a player of their guild. While the lord is alive,
    /// all go to him.
    /// </summary>
    private Position DestinationOf(int side, int number)
    {
        if (AreFortsShut)
            return World.PositionOf(s_guardNames[side - 1]);
        if (_lord is { IsDead: false })
            return _lord.Position;
        if (number >= SoldiersPerSide - 2 && PositionBesideLeader(side, number) is { } post)
            return post;
        // The whole division matters: for side 1 with others 2 and 3, soldier 1 gets index 0 and
        // goes to side 2, and soldier 3 gets index 1 and goes to side 3. The switch applies to the
        // side number alone, not to "field_ring".
        int[] others = [.. RemainingSides.Where(other => other != side)];

        // Only those with odd numbers go to other forts.
        return World.PositionOf(number % 2 == 0 || others.Length == 0 ? "field_ring" : others[number / 2 % others.Length] switch
        {
            1 => "field_south_tower_gate",
            2 => "field_north_tower_gate",
            _ => "field_pagoda",
        });
    }
}
