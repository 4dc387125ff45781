using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.World;

/// <summary>The score of a player or a soldier in one battle.</summary>
public sealed class BattleScore(Player player, int side)
{
    public Player Player => player;

    public int Side => side;

    /// <summary>How many players had already joined this side.</summary>
    internal int IndexOnSide { get; init; }

    public int Kills { get; internal set; }

    public int Deaths { get; internal set; }

    /// <summary>Kills of others to which the player has contributed damage.</summary>
    public int Assists { get; internal set; }

    /// <summary>Kills since the player's last death.</summary>
    public int Streak { get; internal set; }

    public int Points { get; set; }
}

/// <summary>
/// A run in which sides fight each other, often with soldiers beside the players. First each side gathers at its own start. Then the fight
/// begins, and a countdown shows its last seconds. At the end all players are ranked.
/// </summary>
public abstract class Battle : Run
{
    private static readonly TimeSpan s_countdownTime = TimeSpan.FromSeconds(15);
    private static readonly TimeSpan s_warningInterval = TimeSpan.FromSeconds(30);

    // Starting positions: players stand side by side, their soldiers in rows to the north.
    private const int SoldiersPerRow = 5;
    private const float Spacing = 2.5f;

    /// <summary>Every third soldier attacks buildings first, even defended ones. Otherwise they would mostly fight each other.</summary>
    private const int BuildingAttackerInterval = 3;

    /// <summary>A newcomer may replace a soldier who is at most this many levels stronger.</summary>
    private const int MaxLevelAdvantage = 5;

    private static readonly string[] s_soldierNames = ["Heron", "Tiger", "Crane"];

    /// <summary>Names for soldiers of a guild. None is an animal, since the guild may already be named after one.</summary>
    private static readonly string[] s_guildSoldierNames = ["Sword", "Shield", "Spear"];
    private static readonly string[] s_fortNames = ["field_south", "field_north", "field_pagoda"];

    private readonly Dictionary<Player, BattleScore> _scores = [];

    /// <summary>Points that a side has as a whole, beside those of its players.</summary>
    private readonly Dictionary<int, int> _sidePoints = [];

    private readonly TimeSpan _fightTime;

    /// <summary>Adds this many soldiers to each side. The console uses it to test large battles.</summary>
    internal Action<int>? Reinforce { get; private set; }

    /// <summary>The state that was last sent to the players.</summary>
    private object? _sentState;

    /// <param name="gatheringTime">How long the sides gather before the fight begins.</param>
    protected Battle(GameWorld world, Scene scene, TimeSpan gatheringTime,
        TimeSpan fightTime) : base(world, scene, gatheringTime + fightTime)
    {
        _fightTime = fightTime;
        scene.FightRule = FightRule.Peace;
        PhaseEndTime = world.Now + gatheringTime;
        At(PhaseEndTime, BeginFight);
    }

    /// <summary>Gathering, fighting, last seconds or over.</summary>
    public BattleState Phase { get; private set; } = BattleState.BATTLE_STATE_PREPARE;

    public DateTimeOffset PhaseEndTime { get; private set; }

    /// <summary>Time until the fight begins or, once it has begun, until it ends.</summary>
    public TimeSpan RemainingTime => (HasBegun ? EndTime : PhaseEndTime) is var end && end > Now ? end - Now : TimeSpan.Zero;

    /// <summary>A battle that was announced goes on even when all players leave.</summary>
    protected sealed override bool IsForAll => AdmitFollower is not null;

    /// <summary>Called after each change of the phase.</summary>
    internal Action? PhaseChanged { get; set; }

    /// <summary>
    /// Decides whether a player who follows a member may join, and adds the player. If null, <see cref="SideFor"/> decides.
    /// </summary>
    internal Action<Player, int>? AdmitFollower { get; set; }

    /// <summary>Whether the sides are fighting: no longer once the battle is over.</summary>
    public bool HasBegun => Scene.FightRule == FightRule.Camps;

    /// <summary>The scores of all players and soldiers, best first.</summary>
    public IEnumerable<BattleScore> Ranking => _scores.Values.OrderByDescending(static score => score.Points)
        .ThenBy(static score => score.Deaths);

    /// <summary>The side that has won; 0 while the battle goes on, and for a draw.</summary>
    public int Winner { get; private set; }

    /// <summary>
    /// Adds a player to a side; 0 chooses side 1 or 2, whichever has fewer players. A player who returns keeps the former side.
    /// </summary>
    public void Join(Player player, int side = 0)
    {
        player.SwitchRun(this);
        side = ScoreOf(player)?.Side ?? (side > 0 ? side : CountPlayers(1) > CountPlayers(2) ? 2 : 1);
        if (CountPlayers(side) > 0 && ScoreOf(player) is null)
            ReplaceSoldier(side, player);
        AssignSide(player, side);
        Enter(player);
    }

    /// <summary>Starts the fight: from now on the sides can hurt each other.</summary>
    public void BeginFight()
    {
        if (HasBegun || IsOver)
            return;
        Scene.FightRule = FightRule.Camps;
        SetEndTime(Now + _fightTime);
        SetPhase(BattleState.BATTLE_STATE_START, EndTime - s_countdownTime);
        At(PhaseEndTime, StartCountdown);
    }

    /// <summary>Goes on to the next phase at once.</summary>
    public virtual void StartNextPhase()
    {
        switch (Phase)
        {
            case BattleState.BATTLE_STATE_PREPARE:
                BeginFight();
                break;
            case BattleState.BATTLE_STATE_START:
                SetEndTime(Now + s_countdownTime);
                StartCountdown();
                break;
            default:
                End(isWon: false);
                break;
        }
    }

    /// <summary>Ends the battle with a winner. If time runs out first, <see cref="FindLeadingSide"/> decides.</summary>
    public void Win(int side)
    {
        if (IsOver)
            return;
        Winner = side;
        End(isWon: true);
    }

    public int PointsOf(int side) =>
        _sidePoints.GetValueOrDefault(side) + _scores.Values.Where(score => score.Side == side).Sum(static score => score.Points);

    /// <summary>Points for a kill, and for an assist.</summary>
    protected virtual (int Kill, int Help) PointValues => (10, 3);

    /// <summary>The score of a side that is compared when time runs out.</summary>
    protected virtual int FinalScore(int side) => PointsOf(side);

    /// <summary>The side that wins when the time runs out; 0 for a draw.</summary>
    protected virtual int FindLeadingSide() => FinalScore(1).CompareTo(FinalScore(2)) switch { > 0 => 1, < 0 => 2, _ => 0 };

    /// <summary>
    /// A position beside a player of this side who is online and in the scene, for soldiers who follow; null if there is none.
    /// </summary>
    protected Position? PositionBesideLeader(int side, int number) =>
        _scores.Values
            .FirstOrDefault(score => score.Side == side && score.Player.IsOnline
                && score.Player.Scene == Scene)?.Player.Position is { } position
            ? position with { X = position.X + (number % 2 == 0 ? Spacing : -Spacing) }
            : null;

    /// <summary>The player's score in this battle; null if the player has never taken part.</summary>
    protected BattleScore? ScoreOf(Player player) => _scores.GetValueOrDefault(player);

    /// <summary>Warns the side that holds a building when it is attacked, at most twice a minute.</summary>
    protected void WarnOwners(Building building, Action<Player> warn)
    {
        DateTimeOffset lastWarning = default;
        building.Attacked = _ =>
        {
            int side = building.Get(ObjPropDefine.PropCamp, 0);
            if (side == 0 || World.Now < lastWarning + s_warningInterval)
                return;
            lastWarning = World.Now;
            foreach (Player player in Scene.Players.Where(player => ScoreOf(player)?.Side == side))
                warn(player);
        };
    }

    /// <summary>Sends the state of the battle to all players, but only if it has changed since the last time.</summary>
    /// <param name="state">Compared with the state that was sent last.</param>
    protected void SendIfChanged(object state, Action<Player> send)
    {
        if (state.Equals(_sentState))
            return;
        _sentState = state;
        foreach (Player player in Scene.Players)
            send(player);
    }

    /// <summary>Gives points to a side as a whole, for example for a building that it holds.</summary>
    protected void AddPoints(int side, int points) => _sidePoints[side] = _sidePoints.GetValueOrDefault(side) + points;

    /// <summary>The side that a player has to join: 0 for either, -1 if the player can't take part.</summary>
    public virtual int SideFor(Player player) => 0;

    /// <summary>Whether this battle is the one of the player's own guild.</summary>
    protected internal virtual bool IsForGuildOf(Player player) => false;

    public sealed override Position StartPositionOf(Player player)
    {
        BattleScore score = _scores[player];
        Position start = StartPositionOf(score.Side);
        return start with { X = start.X + (score.IndexOnSide + 1) / 2 * (score.IndexOnSide % 2 == 0 ? Spacing : -Spacing) };
    }

    /// <summary>By default in the side's fort, facing the middle of the field.</summary>
    protected virtual Position StartPositionOf(int side) => World.PositionOf(FortNameOf(side)).Towards(World.PositionOf("field_ring"));

    /// <summary>The name of a side's fort. The names of places there begin with it.</summary>
    public static string FortNameOf(int side) => s_fortNames[side - 1];

    /// <summary>The gates that are closed now, as rows of the table "CampBattlePass". Clients read the same rows.</summary>
    protected virtual IEnumerable<CampBattlePassTpl> Gates => [];

    /// <summary>The closed gates in a battle of this kind: all while the sides gather, and then none.</summary>
    protected IEnumerable<CampBattlePassTpl> GatesOf(int kind) =>
        Phase == BattleState.BATTLE_STATE_PREPARE ? World.Tables.Get<CampBattlePassData>().GetDataByType(kind) : [];

    /// <summary>Keeps a player from passing a closed gate. Clients do this too, but the server can't rely on it.</summary>
    internal void KeepBehindGates(Player player)
    {
        float[] gateLines = [.. Gates.Select(static gate => float.Parse(gate.oriEffectPos.Split(',')[2], CultureInfo.InvariantCulture))];
        if (gateLines.Length == 0 || ScoreOf(player) is null)
            return;
        Position start = StartPositionOf(player);
        if (IsBeyond(player.Destination))
            player.SetPosition(IsBeyond(player.Position) ? start : player.Position);

        bool IsBeyond(Position position) => Array.Exists(gateLines, line => (position.Z > line) != (start.Z > line));
    }

    /// <summary>Adds soldiers of the given level to a side.</summary>
    /// <param name="order">Where the soldier with this number should go. Called repeatedly.</param>
    /// <param name="guild">The guild whose name the soldiers carry.</param>
    /// <param name="members">Travellers of that guild, who replace the first soldiers.</param>
    protected void AddSoldiers(int side, int count, int level, Func<int, Position> order, string guild = "", params Player[] members)
    {
        Reinforce += additional => AddRange(count, count += additional);
        AddRange(0, count);

        void AddRange(int first, int end)
        {
            for (int i = first; i < end; i++)
                Add(i);
        }

        void Add(int number)
        {
            var row = new Traveller { Name = $"{(guild.Length > 0 ? s_guildSoldierNames : s_soldierNames)[side - 1]} {number + 1}",
                Job = 1 + (number % 3), Sex = 1 + (number % 2), Level = level, Nation = 1 + ((side - 1) % 2), Guild = guild };
            Position start = StartPositionOf(side),
                post = start with { X = start.X + ((number % SoldiersPerRow) - (SoldiersPerRow / 2)) * Spacing,
                    Z = start.Z + (1 + (number / SoldiersPerRow)) * Spacing };
            Player fighter = (members.ElementAtOrDefault(number)?.Traveller ?? row).CreateRole(World);
            fighter.Set(ObjPropDefine.PropGuildName, guild);
            AddSoldier(fighter, side, post, () => order(number), prefersBuildings: number % BuildingAttackerInterval == 0);
        }
    }

    /// <summary>Adds a role without a player to a side, for example the copy of a player: see <see cref="Player.CreateCopy"/>.</summary>
    /// <param name="post">Where the role waits until the fight begins.</param>
    /// <param name="prefersBuildings">Whether the role attacks buildings before people.</param>
    protected void AddSoldier(Player role, int side, Position post, Func<Position> order, bool prefersBuildings = false)
    {
        AssignSide(role, side);
        role.GoTo(Scene, post);
        SoldierController.TakeOver(role, () => HasBegun ? order() : post, prefersBuildings);
    }

    protected sealed override void OnEnd(bool isWon)
    {
        if (!isWon)
            Winner = FindLeadingSide();
        Scene.FightRule = FightRule.Peace;
        SetPhase(BattleState.BATTLE_STATE_END, Now);
        OnRanked([.. Ranking]);
    }

    /// <summary>
    /// Called when the battle is over, to send the result to the players and give them their awards. Some of them may be disconnected.
    /// </summary>
    protected abstract void OnRanked(IReadOnlyList<BattleScore> ranks);

    /// <summary>Called when a building was destroyed, or captured by another side.</summary>
    protected virtual void OnBuildingLost(Building building, BattleScore? attacker)
    {
    }

    protected override void OnDeath(Fighter victim, Fighter? attacker)
    {
        if (victim is Building building)
            OnBuildingLost(building, attacker?.CreditedPlayer is { } taker ? _scores.GetValueOrDefault(taker) : null);
        if (victim is not Player victimPlayer || !_scores.TryGetValue(victimPlayer, out BattleScore? victimScore))
            return;
        victimScore.Deaths++;
        victimScore.Streak = 0;
        if (attacker?.CreditedPlayer is not { } killer || !_scores.TryGetValue(killer, out BattleScore? killerScore))
            return;
        killerScore.Kills++;
        Features.Nations.WeekQuests.Count(killer, victimPlayer);
        killerScore.Streak++;
        killerScore.Points += PointValues.Kill;
        foreach (BattleScore helper in _scores.Values.Where(score =>
            score != killerScore && score.Side == killerScore.Side && victim.DamageFrom(score.Player) > 0))
        {
            helper.Assists++;
            helper.Points += PointValues.Help;
        }
    }

    protected internal override void JoinMember(Player player, Player leader)
    {
        int ownSide = SideFor(player), side = ownSide > 0 ? ownSide : ScoreOf(leader)?.Side ?? 0;
        if (AdmitFollower is { } admit && player.Traveller is null)
            admit(player, side);
        else if (ownSide >= 0 && (player.Traveller is null || side == ScoreOf(leader)?.Side))
            Join(player, side);
    }

    protected internal override void OnLeave(Player player) => player.Set(ObjPropDefine.PropCamp, 0);

    private void StartCountdown()
    {
        if (Phase == BattleState.BATTLE_STATE_START && EndTime - Now <= s_countdownTime)
            SetPhase(BattleState.BATTLE_STATE_COUNTDOWN, EndTime);
    }

    private void SetPhase(BattleState phase, DateTimeOffset ends)
    {
        (Phase, PhaseEndTime) = (phase, ends);
        PhaseChanged?.Invoke();
    }

    /// <summary>
    /// Makes room for a new player by removing a soldier of the same side. If the player is a traveller who already fights as a soldier,
    /// that soldier is removed. Otherwise the soldier must not be much stronger than the player, so that the side doesn't get much weaker.
    /// Travellers who came with a player stay.
    /// </summary>
    private void ReplaceSoldier(int side, Player newcomer)
    {
        BattleScore[] soldiers =
            [.. _scores.Values.Where(score => score.Side == side
                && score.Player is { Traveller: not null, Controller: SoldierController })];
        if ((Array.Find(soldiers, score => score.Player.Name == newcomer.Name)
            ?? Array.FindLast(soldiers, score => score.Player.Level <= newcomer.Level + MaxLevelAdvantage)) is not { } soldier)
            return;
        AddPoints(side, soldier.Points);
        _scores.Remove(soldier.Player);
        Scene.Remove(soldier.Player);
    }

    /// <summary>Takes a side out of the battle: its soldiers disappear, and its players return to where they came from.</summary>
    protected void RemoveSide(int side)
    {
        foreach (Player player in _scores.Values.Where(score => score.Side == side).Select(static score => score.Player).ToArray())
        {
            if (player is { Traveller: not null, Controller: SoldierController })
                Scene.Remove(player);
            else if (player.LastScene == Scene)
                player.ReturnFromRun();
        }
    }

    private int CountPlayers(int side) => _scores.Values.Count(score => score.Side == side && score.Player.Traveller is null);

    private void AssignSide(Player player, int side)
    {
        _scores.TryAdd(player, new BattleScore(player, side) { IndexOnSide = CountPlayers(side) });
        player.Set(ObjPropDefine.PropCamp, side);
    }
}
