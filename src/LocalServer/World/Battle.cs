using System.Linq;
using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>What somebody has done in a battle.</summary>
public sealed class Deeds(Player fighter, int side)
{
    public Player Fighter => fighter;

    public int Side => side;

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
/// A run in which two sides fight, players and soldiers. First they gather, each side at its own start; then every blow counts. At the end all are ranked.
/// </summary>
public abstract class Battle : Run
{
    private const int PointsOfKill = 10;
    private const int PointsOfAssist = 3;

    // How soldiers stand at the beginning.
    private const int Row = 5;
    private const float Gap = 2.5f;

    private static readonly string[] names = ["Heron", "Tiger"];

    private readonly Dictionary<Player, Deeds> deeds = [];

    /// <summary>What sides have won together.</summary>
    private readonly Dictionary<int, int> common = [];

    /// <param name="gathers">From the beginning until blows count.</param>
    protected Battle(GameWorld world, Scene scene, TimeSpan gathers, TimeSpan fights) : base(world, scene, gathers + fights)
    {
        scene.Rule = FightRule.Peace;
        world.At(world.Now + gathers, Begin);
    }

    public bool HasBegun => Scene.Rule == FightRule.Camps;

    /// <summary>All who have fought, the best first.</summary>
    public IEnumerable<Deeds> Ranks => deeds.Values.OrderByDescending(static one => one.Points).ThenBy(static one => one.Deaths);

    /// <summary>The side that has won; 0 while it goes on, and when both were equal.</summary>
    public int Winner { get; private set; }

    /// <summary>Brings a player in on a side, 1 or 2, or on the weaker one.</summary>
    public void Join(Player player, int side = 0)
    {
        player.Leave(this);
        TakeSide(player, deeds.GetValueOrDefault(player)?.Side ?? (side > 0 ? side : Players(1) > Players(2) ? 2 : 1));
        Enter(player);
    }

    /// <summary>From now on every blow counts.</summary>
    public void Begin()
    {
        if (!HasBegun && !IsOver)
            Scene.Rule = FightRule.Camps;
    }

    /// <summary>A side has won. When the time runs out, it is the one with more points.</summary>
    public void Win(int side)
    {
        if (IsOver)
            return;
        Winner = side;
        End(isWon: true);
    }

    public int PointsOf(int side) => common.GetValueOrDefault(side) + deeds.Values.Where(one => one.Side == side).Sum(static one => one.Points);

    /// <summary>Gives points to a whole side, such as for what it holds.</summary>
    protected void Reward(int side, int points) => common[side] = common.GetValueOrDefault(side) + points;

    public sealed override Place StartOf(Player player) => StartOf(deeds[player].Side);

    protected abstract Place StartOf(int side);

    /// <summary>Adds soldiers to a side, who are as strong as somebody of that level.</summary>
    /// <param name="order">Where each of them is to go at the moment, by his number.</param>
    protected void Muster(int side, int count, int level, Func<int, Place> order)
    {
        for (int i = 0; i < count; i++)
        {
            int number = i;
            var row = new Traveller { Name = $"{names[side - 1]} {number + 1}", Job = 1 + (number % 3), Sex = 1 + (number % 2), Level = level };
            Enlist(row.CreateRole(World), side, () => order(number));
        }
    }

    /// <summary>Lets a role that nobody plays fight for a side: such as the double of a player, see <see cref="Player.CreateDouble"/>.</summary>
    protected void Enlist(Player role, int side, Func<Place> order)
    {
        (Place start, int number) = (StartOf(side), deeds.Values.Count(one => one.Side == side));
        TakeSide(role, side);
        role.GoTo(Scene, start with { X = start.X + ((number % Row) - (Row / 2)) * Gap, Z = start.Z + (number / Row) * Gap });
        _ = new Soldier(role, order);
    }

    protected sealed override void OnEnd(bool isWon)
    {
        if (!isWon)
            Winner = PointsOf(1).CompareTo(PointsOf(2)) switch { > 0 => 1, < 0 => 2, _ => 0 };
        Scene.Rule = FightRule.Peace;
        OnRanked([.. Ranks]);
    }

    /// <summary>It is over: the moment to tell everybody, and to give awards. Some may have lost their connection.</summary>
    protected abstract void OnRanked(IReadOnlyList<Deeds> ranks);

    /// <summary>A building has been destroyed, or belongs to another side now.</summary>
    protected virtual void OnBuildingFell(Building building, Deeds? by)
    {
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        if (who is Building building)
            OnBuildingFell(building, by?.Credited is { } taker ? deeds.GetValueOrDefault(taker) : null);
        if (who is not Player fallen || !deeds.TryGetValue(fallen, out Deeds? lost))
            return;
        lost.Deaths++;
        lost.Streak = 0;
        if (by?.Credited is not { } killer || !deeds.TryGetValue(killer, out Deeds? won))
            return;
        won.Kills++;
        won.Streak++;
        won.Points += PointsOfKill;
        foreach (Deeds helper in deeds.Values.Where(one => one != won && one.Side == won.Side && who.WoundsBy(one.Fighter) > 0))
        {
            helper.Assists++;
            helper.Points += PointsOfAssist;
        }
    }

    protected internal override void Follow(Player player, Player leader) => Join(player, deeds.GetValueOrDefault(leader)?.Side ?? 0);

    protected internal override void OnLeave(Player player) => player.Set(ObjPropDefine.PropCamp, 0);

    private int Players(int side) => deeds.Values.Count(one => one.Side == side && one.Fighter.Traveller is null);

    private void TakeSide(Player player, int side)
    {
        deeds.TryAdd(player, new Deeds(player, side));
        player.Set(ObjPropDefine.PropCamp, side);
    }
}
