using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Duels;

/// <summary>
/// A fight of two in the ring. When the clients are ready, or after some time, a countdown begins, then the fight. It ends when one is
/// beaten, leaves, stays offline, or when the time runs out. Nobody dies, and players return to where they were.
/// </summary>
internal abstract class RingFight : Battle, IDuel
{
    /// <summary>The countdown begins after this time, even without both clients.</summary>
    private static readonly TimeSpan s_maxWait = TimeSpan.FromSeconds(40);
    private static readonly TimeSpan s_resultTime = TimeSpan.FromSeconds(20);
    private const int MaxSecondsOffline = 15;

    private readonly HashSet<Player> _ready = [];
    private readonly Dictionary<Player, int> _secondsOffline = [];
    private readonly TimeSpan _countdown;
    private TimeSpan? _fightBegins;

    protected RingFight(GameWorld world, Scene scene, TimeSpan countdown, TimeSpan fightTime) : base(world, scene, s_maxWait * 2, fightTime)
    {
        _countdown = countdown;
        world.After(s_maxWait, StartCountdown);
    }

    /// <summary>Seconds until the fight begins, or until it ends.</summary>
    private int RemainingPhaseSeconds =>
        (int)Math.Max(0, (HasBegun ? RemainingTime : (_fightBegins ?? ServerLoop.Now) - ServerLoop.Now).TotalSeconds + 0.5);

    /// <summary>The fighters who aren't doubles.</summary>
    protected IEnumerable<Player> Players => Members.Where(static member => member.Traveller is null);

    public void Lose(Fighter loser) => Win(3 - loser.Get(ObjPropDefine.PropCamp, 0));

    protected sealed override Position StartPositionOf(int side)
    {
        (Position left, Position right) = (World.PositionOf("ring_left"), World.PositionOf("ring_right"));
        return side == 1 ? left.Towards(right) : right.Towards(left);
    }

    /// <summary>Adds a double of a role, which the server controls. The role itself isn't affected.</summary>
    protected void EnlistDouble(Player role, int side)
    {
        Player copy = role.CreateCopy();
        copy.Duel = this;
        AddSoldier(copy, side, StartPositionOf(side), () => Players.FirstOrDefault()?.Position ?? StartPositionOf(side));
    }

    protected override void OnEnter(Player player)
    {
        player.Duel = this;
        player.Heal(player.MaxHP);
    }

    /// <summary>Nobody can follow a fighter.</summary>
    protected internal sealed override void JoinMember(Player player, Player leader)
    {
    }

    protected internal override void OnSceneLoaded(Player player)
    {
        _ready.Add(player);
        if (IsOver)
            SendEnd(player);
        else if (HasBegun)
            SendFightStart(player, RemainingPhaseSeconds);
        else if (_fightBegins is not null)
            SendCountdown(player, RemainingPhaseSeconds);
        else if (Players.All(_ready.Contains))
            StartCountdown();
    }

    protected internal override void OnLeave(Player player)
    {
        int side = player.Get(ObjPropDefine.PropCamp, 0);
        base.OnLeave(player);
        player.Duel = null;
        Buffs.RemoveForeign(player);
        player.Heal(player.MaxHP);
        Win(3 - side);
    }

    protected override void OnSecond()
    {
        foreach (Player player in Players.ToArray())
        {
            _secondsOffline[player] = player.Scene == Scene ? 0 : _secondsOffline.GetValueOrDefault(player) + 1;
            if (_secondsOffline[player] > MaxSecondsOffline)
                Lose(player);
        }
    }

    protected sealed override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        OnDecided();
        foreach (Player player in Players.ToArray())
            SendEnd(player);
        World.After(s_resultTime, () =>
        {
            foreach (Player player in Players.ToArray())
                player.ReturnFromRun();
        });
    }

    /// <summary>Applies the result, see <see cref="Battle.Winner"/>, before the players see it.</summary>
    protected abstract void OnDecided();

    protected abstract void SendCountdown(Player player, int seconds);

    protected abstract void SendFightStart(Player player, int seconds);

    protected abstract void SendEnd(Player player);

    private void StartCountdown()
    {
        if (_fightBegins is not null || IsOver)
            return;
        _fightBegins = ServerLoop.Now + _countdown;
        foreach (Player player in Players)
            SendCountdown(player, RemainingPhaseSeconds);
        World.After(_countdown, StartFight);
    }

    private void StartFight()
    {
        if (IsOver)
            return;
        BeginFight();
        foreach (Player player in Players)
            SendFightStart(player, RemainingPhaseSeconds);
    }
}
