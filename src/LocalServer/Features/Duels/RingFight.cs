using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Duels;

/// <summary>
/// Two fight in the ring. Once their clients show it, a count-down begins, then the fight. It ends when one has no strength left, leaves,
/// stays away, or runs out of time; nobody dies. A moment later all are back where they came from.
/// </summary>
internal abstract class RingFight : Battle, IBout
{
    /// <summary>Who hasn't come by then is late.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(40);
    private static readonly TimeSpan s_applause = TimeSpan.FromSeconds(20);
    private const int MostAbsence = 15;

    private readonly HashSet<Player> _ready = [];
    private readonly Dictionary<Player, int> _absence = [];
    private readonly TimeSpan _counts;
    private TimeSpan? _next;

    /// <param name="counts">How long the count-down takes.</param>
    protected RingFight(GameWorld world, Scene scene, TimeSpan counts, TimeSpan lasts) : base(world, scene, s_patience * 2, lasts)
    {
        _counts = counts;
        world.After(s_patience, Call);
    }

    /// <summary>Seconds until the fight begins, or until it ends.</summary>
    private int Left => (int)Math.Max(0, (HasBegun ? TimeLeft : (_next ?? ServerLoop.Now) - ServerLoop.Now).TotalSeconds + 0.5);

    /// <summary>Those with a client.</summary>
    protected IEnumerable<Player> Players => Members.Where(static one => one.Traveller is null);

    public void Lose(Fighter loser) => Win(3 - loser.Get(ObjPropDefine.PropCamp, 0));

    protected sealed override Place StartOf(int side)
    {
        (Place left, Place right) = (World.PlaceOf("ring_left"), World.PlaceOf("ring_right"));
        return side == 1 ? left.Towards(right) : right.Towards(left);
    }

    /// <summary>Lets the double of somebody fight: the server steers it, and he himself loses nothing by it.</summary>
    protected void EnlistDouble(Player somebody, int side)
    {
        Player other = somebody.CreateDouble();
        other.Bout = this;
        Enlist(other, side, StartOf(side), () => Players.FirstOrDefault()?.Place ?? StartOf(side));
    }

    protected override void OnEnter(Player player)
    {
        player.Bout = this;
        player.Heal(player.MaxHP);
    }

    /// <summary>Nobody comes to help, neither friends nor the travellers of a team.</summary>
    protected internal sealed override void Follow(Player player, Player leader)
    {
    }

    protected internal override void OnReady(Player player)
    {
        _ready.Add(player);
        if (IsOver)
            TellEnd(player);
        else if (HasBegun)
            TellFight(player, Left);
        else if (_next is not null)
            TellCount(player, Left);
        else if (Players.All(_ready.Contains))
            Call();
    }

    protected internal override void OnLeave(Player player)
    {
        int side = player.Get(ObjPropDefine.PropCamp, 0);
        base.OnLeave(player);
        player.Bout = null;
        Buffs.EndCurses(player);
        player.Heal(player.MaxHP);
        Win(3 - side);
    }

    protected override void OnBeat()
    {
        foreach (Player player in Players.ToArray())
        {
            _absence[player] = player.Scene == Scene ? 0 : _absence.GetValueOrDefault(player) + 1;
            if (_absence[player] > MostAbsence)
                Lose(player);
        }
    }

    protected sealed override void OnRanked(IReadOnlyList<BattleScore> ranks)
    {
        OnDecided();
        foreach (Player player in Players.ToArray())
            TellEnd(player);
        World.After(s_applause, () =>
        {
            foreach (Player player in Players.ToArray())
                player.GoBack();
        });
    }

    /// <summary>Somebody has won, or nobody: see <see cref="Battle.Winner"/>. Counts what comes of it, before both are told.</summary>
    protected abstract void OnDecided();

    protected abstract void TellCount(Player player, int seconds);

    protected abstract void TellFight(Player player, int seconds);

    protected abstract void TellEnd(Player player);

    private void Call()
    {
        if (_next is not null || IsOver)
            return;
        _next = ServerLoop.Now + _counts;
        foreach (Player player in Players)
            TellCount(player, Left);
        World.After(_counts, Fight);
    }

    private void Fight()
    {
        if (IsOver)
            return;
        Begin();
        foreach (Player player in Players)
            TellFight(player, Left);
    }
}
