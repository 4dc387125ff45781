using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.World;

/// <summary>What somebody has done in a battle.</summary>
public sealed class BattleScore(Player fighter, int side)
{
    public Player Fighter => fighter;

    public int Side => side;

    /// <summary>How many players stood on his side before him.</summary>
    internal int Number { get; init; }

    public int Kills { get; internal set; }

    public int Deaths { get; internal set; }

    /// <summary>How often he has struck somebody whom another one killed.</summary>
    public int Assists { get; internal set; }

    /// <summary>Whom he has killed since he died himself.</summary>
    public int Streak { get; internal set; }

    /// <summary>What counts for his rank. Whoever makes the battle adds what else it rewards.</summary>
    public int Points { get; set; }
}

/// <summary>
/// A run in which two sides fight, players and soldiers. First they gather, each side at its own start; then every blow counts, and its
/// last seconds are counted down. At the end all are ranked. See <see cref="Features.Battles.BattleKind"/> for how one gets in.
/// </summary>
public abstract class Battle : Run
{
    private static readonly TimeSpan s_lastMoments = TimeSpan.FromSeconds(15);
    private static readonly TimeSpan s_betweenCries = TimeSpan.FromSeconds(30);

    // How all stand at the beginning: players side by side, and their soldiers in rows.
    private const int Row = 5;
    private const float Gap = 2.5f;

    /// <summary>One in so many soldiers goes for buildings, whoever defends them; the others would fight each other for ever.</summary>
    private const int Breakers = 3;

    /// <summary>Levels that make no great difference between two fighters.</summary>
    private const int Match = 5;

    private static readonly string[] s_names = ["Heron", "Tiger", "Crane"];

    /// <summary>For those who fight for a guild: it may be called after a beast itself.</summary>
    private static readonly string[] s_namesInGuilds = ["Sword", "Shield", "Spear"];
    private static readonly string[] s_forts = ["field_south", "field_north", "field_pagoda"];

    private readonly Dictionary<Player, BattleScore> _scores = [];

    /// <summary>What sides have won together.</summary>
    private readonly Dictionary<int, int> _common = [];

    private readonly TimeSpan _fights;

    /// <summary>Brings so many soldiers more to each side, to see how a crowd fares.</summary>
    internal Action<int>? Reinforce { get; private set; }

    /// <summary>How it stood when players were last told.</summary>
    private object? _told;

    /// <param name="gathers">From the beginning until blows count.</param>
    protected Battle(GameWorld world, Scene scene, TimeSpan gathers, TimeSpan fights) : base(world, scene, gathers + fights)
    {
        _fights = fights;
        scene.Rule = FightRule.Peace;
        PhaseEnds = world.Now + gathers;
        At(PhaseEnds, Begin);
    }

    /// <summary>Gathering, fighting, the last moments of it, or over.</summary>
    public BattleState Phase { get; private set; } = BattleState.BATTLE_STATE_PREPARE;

    public DateTimeOffset PhaseEnds { get; private set; }

    /// <summary>Until the fight begins, and then until it ends.</summary>
    public TimeSpan TimeLeft => (HasBegun ? Ends : PhaseEnds) is var end && end > Now ? end - Now : TimeSpan.Zero;

    /// <summary>One that everybody has been told of goes on, whoever leaves.</summary>
    protected sealed override bool IsForAll => Door is not null;

    /// <summary>Told after each change of the phase.</summary>
    internal Action? Turned { get; set; }

    /// <summary>Lets in a player who comes after another one, if he may. Null lets in everybody.</summary>
    internal Action<Player, int>? Door { get; set; }

    public bool HasBegun => Scene.Rule == FightRule.Camps;

    /// <summary>All who have fought, the best first.</summary>
    public IEnumerable<BattleScore> Ranks => _scores.Values.OrderByDescending(static one => one.Points).ThenBy(static one => one.Deaths);

    /// <summary>The side that has won; 0 while it goes on, and when both were equal.</summary>
    public int Winner { get; private set; }

    /// <summary>Brings a player in on a side, 1 or 2, or on the weaker one.</summary>
    public void Join(Player player, int side = 0)
    {
        player.Leave(this);
        side = ScoreOf(player)?.Side ?? (side > 0 ? side : Players(1) > Players(2) ? 2 : 1);
        if (Players(side) > 0 && ScoreOf(player) is null)
            Dismiss(side, player);
        TakeSide(player, side);
        Enter(player);
    }

    /// <summary>From now on every blow counts.</summary>
    public void Begin()
    {
        if (HasBegun || IsOver)
            return;
        Scene.Rule = FightRule.Camps;
        LastUntil(Now + _fights);
        Turn(BattleState.BATTLE_STATE_START, Ends - s_lastMoments);
        At(PhaseEnds, CountDown);
    }

    /// <summary>Goes on to the next phase at once.</summary>
    public virtual void Next()
    {
        switch (Phase)
        {
            case BattleState.BATTLE_STATE_PREPARE:
                Begin();
                break;
            case BattleState.BATTLE_STATE_START:
                LastUntil(Now + s_lastMoments);
                CountDown();
                break;
            default:
                End(isWon: false);
                break;
        }
    }

    /// <summary>A side has won. When the time runs out, it is the one with more points.</summary>
    public void Win(int side)
    {
        if (IsOver)
            return;
        Winner = side;
        End(isWon: true);
    }

    public int PointsOf(int side) =>
        _common.GetValueOrDefault(side) + _scores.Values.Where(one => one.Side == side).Sum(static one => one.Points);

    /// <summary>What a beaten fighter counts, and for whoever has helped.</summary>
    protected virtual (int Kill, int Help) Worth => (10, 3);

    /// <summary>By which sides are compared when the time runs out.</summary>
    protected virtual int Score(int side) => PointsOf(side);

    /// <summary>Who has won when the time runs out; 0 for nobody.</summary>
    protected virtual int Best() => Score(1).CompareTo(Score(2)) switch { > 0 => 1, < 0 => 2, _ => 0 };

    /// <summary>
    /// Where a soldier goes who follows the one that has led his side longest: a few steps from him. Null while it has none but soldiers.
    /// </summary>
    protected Place? BesideLeader(int side, int number) =>
        _scores.Values
            .FirstOrDefault(one => one.Side == side && one.Fighter.IsPlayed && one.Fighter.Scene == Scene)?.Fighter.Place is { } place
            ? place with { X = place.X + (number % 2 == 0 ? Gap : -Gap) }
            : null;

    /// <summary>What somebody has done here; null for one who has never been here.</summary>
    protected BattleScore? ScoreOf(Player player) => _scores.GetValueOrDefault(player);

    /// <summary>Those who hold a building hear when it is struck, but not of each blow.</summary>
    protected void WarnHolders(Building building, Action<Player> warn)
    {
        DateTimeOffset cried = default;
        building.Struck = _ =>
        {
            int side = building.Get(ObjPropDefine.PropCamp, 0);
            if (side == 0 || World.Now < cried + s_betweenCries)
                return;
            cried = World.Now;
            foreach (Player player in Scene.Players.Where(one => ScoreOf(one)?.Side == side))
                warn(player);
        };
    }

    /// <summary>Tells all players how it stands, unless that is what they were told last.</summary>
    /// <param name="now">Another value as soon as there is something to tell.</param>
    protected void TellNews(object now, Action<Player> tell)
    {
        if (now.Equals(_told))
            return;
        _told = now;
        foreach (Player player in Scene.Players)
            tell(player);
    }

    /// <summary>Gives points to a whole side, such as for what it holds.</summary>
    protected void Reward(int side, int points) => _common[side] = _common.GetValueOrDefault(side) + points;

    /// <summary>The side on which somebody belongs: 0 for the weaker one, -1 if he has no place here.</summary>
    public virtual int SideFor(Player player) => 0;

    /// <summary>Whether his guild fights here for itself, while others fight elsewhere.</summary>
    protected internal virtual bool IsOwnOf(Player player) => false;

    public sealed override Place StartOf(Player player)
    {
        BattleScore own = _scores[player];
        Place start = StartOf(own.Side);
        return start with { X = start.X + (own.Number + 1) / 2 * (own.Number % 2 == 0 ? Gap : -Gap) };
    }

    /// <summary>In its fort, and turned to the middle of the field.</summary>
    protected virtual Place StartOf(int side) => World.PlaceOf(FortOf(side)).Towards(World.PlaceOf("field_ring"));

    /// <summary>Begins the names of the places that belong to a side.</summary>
    public static string FortOf(int side) => s_forts[side - 1];

    /// <summary>The gates that are shut now: rows of the table "CampBattlePass", by which clients shut them, too.</summary>
    protected virtual IEnumerable<CampBattlePassTpl> Gates => [];

    /// <summary>Those of a kind of battle while all gather.</summary>
    protected IEnumerable<CampBattlePassTpl> GatesOf(int kind) =>
        Phase == BattleState.BATTLE_STATE_PREPARE ? World.Tables.Get<CampBattlePassData>().GetDataByType(kind) : [];

    /// <summary>Nobody gets past a gate that is shut, whatever his client says.</summary>
    internal void HoldBack(Player player)
    {
        float[] lines = [.. Gates.Select(static gate => float.Parse(gate.oriEffectPos.Split(',')[2], CultureInfo.InvariantCulture))];
        if (lines.Length == 0 || ScoreOf(player) is null)
            return;
        Place start = StartOf(player);
        if (IsBeyond(player.Destination))
            player.Stand(IsBeyond(player.Place) ? start : player.Place);

        bool IsBeyond(Place place) => Array.Exists(lines, line => (place.Z > line) != (start.Z > line));
    }

    /// <summary>Adds soldiers to a side, who are as strong as somebody of that level.</summary>
    /// <param name="order">Where each of them is to go at the moment, by his number.</param>
    /// <param name="guild">Whose name they bear.</param>
    /// <param name="members">Travellers of that guild who come themselves, in place of the first ones.</param>
    protected void Muster(int side, int count, int level, Func<int, Place> order, string guild = "", params Player[] members)
    {
        Reinforce += more => Call(count, count + more);
        Call(0, count);

        void Call(int first, int end)
        {
            for (int i = first; i < end; i++)
                Recruit(i);
        }

        void Recruit(int number)
        {
            var row = new Traveller { Name = $"{(guild.Length > 0 ? s_namesInGuilds : s_names)[side - 1]} {number + 1}",
                Job = 1 + (number % 3), Sex = 1 + (number % 2), Level = level, Nation = 1 + ((side - 1) % 2), Guild = guild };
            Place start = StartOf(side),
                post = start with { X = start.X + ((number % Row) - (Row / 2)) * Gap, Z = start.Z + (1 + (number / Row)) * Gap };
            Player fighter = (members.ElementAtOrDefault(number)?.Traveller ?? row).CreateRole(World);
            fighter.Set(ObjPropDefine.PropGuildName, guild);
            Enlist(fighter, side, post, () => order(number), breaks: number % Breakers == 0);
        }
    }

    /// <summary>
    /// Lets a role that nobody plays fight for a side: such as the double of a player, see <see cref="Player.CreateDouble"/>.
    /// </summary>
    /// <param name="post">Where he waits until it begins.</param>
    /// <param name="breaks">He strikes buildings first.</param>
    protected void Enlist(Player role, int side, Place post, Func<Place> order, bool breaks = false)
    {
        TakeSide(role, side);
        role.GoTo(Scene, post);
        Soldier.Begin(role, () => HasBegun ? order() : post, breaks);
    }

    protected sealed override void OnEnd(bool isWon)
    {
        if (!isWon)
            Winner = Best();
        Scene.Rule = FightRule.Peace;
        Turn(BattleState.BATTLE_STATE_END, Now);
        OnRanked([.. Ranks]);
    }

    /// <summary>It is over: the moment to tell everybody, and to give awards. Some may have lost their connection.</summary>
    protected abstract void OnRanked(IReadOnlyList<BattleScore> ranks);

    /// <summary>A building has been destroyed, or belongs to another side now.</summary>
    protected virtual void OnBuildingFell(Building building, BattleScore? by)
    {
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        if (who is Building building)
            OnBuildingFell(building, by?.Credited is { } taker ? _scores.GetValueOrDefault(taker) : null);
        if (who is not Player fallen || !_scores.TryGetValue(fallen, out BattleScore? lost))
            return;
        lost.Deaths++;
        lost.Streak = 0;
        if (by?.Credited is not { } killer || !_scores.TryGetValue(killer, out BattleScore? won))
            return;
        won.Kills++;
        Features.Nations.WeekTasks.Count(killer, fallen);
        won.Streak++;
        won.Points += Worth.Kill;
        foreach (BattleScore helper in _scores.Values.Where(one => one != won && one.Side == won.Side && who.WoundsBy(one.Fighter) > 0))
        {
            helper.Assists++;
            helper.Points += Worth.Help;
        }
    }

    protected internal override void Follow(Player player, Player leader)
    {
        int own = SideFor(player), side = own > 0 ? own : ScoreOf(leader)?.Side ?? 0;
        if (Door is { } door && player.Traveller is null)
            door(player, side);
        else if (own >= 0 && (player.Traveller is null || side == ScoreOf(leader)?.Side))
            Join(player, side);
    }

    protected internal override void OnLeave(Player player) => player.Set(ObjPropDefine.PropCamp, 0);

    private void CountDown()
    {
        if (Phase == BattleState.BATTLE_STATE_START && Ends - Now <= s_lastMoments)
            Turn(BattleState.BATTLE_STATE_COUNTDOWN, Ends);
    }

    private void Turn(BattleState phase, DateTimeOffset ends)
    {
        (Phase, PhaseEnds) = (phase, ends);
        Turned?.Invoke();
    }

    /// <summary>
    /// Who comes takes the place of a soldier, but not of somebody who came along with another one, nor of one so much stronger that
    /// the side would lose by it. Nobody is there twice.
    /// </summary>
    private void Dismiss(int side, Player newcomer)
    {
        BattleScore[] soldiers =
            [.. _scores.Values.Where(one => one.Side == side && one.Fighter is { Traveller: not null, Mind: Soldier })];
        if ((Array.Find(soldiers, one => one.Fighter.Name == newcomer.Name)
            ?? Array.FindLast(soldiers, one => one.Fighter.Level <= newcomer.Level + Match)) is not { } soldier)
            return;
        _scores.Remove(soldier.Fighter);
        Scene.Remove(soldier.Fighter);
    }

    /// <summary>A side fights no more: its soldiers are gone, and its players are led home.</summary>
    protected void Dissolve(int side)
    {
        foreach (Player one in _scores.Values.Where(one => one.Side == side).Select(static one => one.Fighter).ToArray())
        {
            if (one is { Traveller: not null, Mind: Soldier })
                Scene.Remove(one);
            else if (one.Home == Scene)
                one.GoBack();
        }
    }

    private int Players(int side) => _scores.Values.Count(one => one.Side == side && one.Fighter.Traveller is null);

    private void TakeSide(Player player, int side)
    {
        _scores.TryAdd(player, new BattleScore(player, side) { Number = Players(side) });
        player.Set(ObjPropDefine.PropCamp, side);
    }
}
