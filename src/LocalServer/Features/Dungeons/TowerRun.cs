using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>
/// A player in the tower. He fights floor after floor in the same hall, and is led out when he waits too long between two of them.
/// </summary>
internal sealed class TowerRun(Player player, Scene scene) : Run(player.World, scene)
{
    private const int Seconds = 120;
    private const int SecondsBetween = 30;
    private const float ToGuardian = 9;
    private const int LevelBefore = 12;
    private const int LevelsEach = 2;

    /// <summary>The film before each fight.</summary>
    private static readonly TimeSpan s_film = TimeSpan.FromSeconds(3);

    private TplPolishTower? _floor;
    private Fighter? _guardian;
    private DateTimeOffset _begins;
    private DateTimeOffset _ends = DateTimeOffset.MaxValue;

    /// <summary>How the last fight went. Whoever has lost his connection over it reads it when he is back.</summary>
    private (S2C_Tower_SubMsg Kind, object[] Values)? _outcome;

    public bool IsFighting => _guardian is not null;

    /// <summary>Everybody climbs alone.</summary>
    protected internal override void Follow(Player player, Player leader)
    {
    }

    public void Climb(TplPolishTower next)
    {
        _floor = next;
        _guardian = (Fighter)World.Summon(next.MonsterID, Scene, (Scene.Start with { Facing = 0 }).Ahead(ToGuardian).Towards(Scene.Start));
        (_guardian as Monster)?.Grow(LevelBefore + (next.ID * LevelsEach));
        _begins = Now + s_film;
        _ends = _begins.AddSeconds(Seconds);
        if (player.Scene == Scene)
        {
            player.Stand(Scene.Start);
            player.Heal(player.MaxHP);
            Tell();
        }
    }

    protected internal override void OnReady(Player player)
    {
        if (IsFighting)
            Tell();
        else
            TellOutcome();
    }

    protected internal override void OnLeave(Player player) => player.WatchesFilm = false;

    protected override void OnBeat()
    {
        if (Now < _ends)
            return;
        if (IsFighting)
            Lose();
        else
            player.GoBack();
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        if (who == player && IsFighting)
            Lose();
        else if (who == _guardian)
            Win();
    }

    protected override void OnEnd(bool isWon)
    {
    }

    private void Tell()
    {
        player.WatchesFilm = true;
        Towers.Tell(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_READY_COUNTDOWN);
        Towers.Tell(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_COUNTDOWN, _floor!.ID, (int)(_ends - Now).TotalMilliseconds);
        World.After(s_film, () => player.WatchesFilm = false);
    }

    private void Win()
    {
        int milliseconds = (int)Math.Max(0, (Now - _begins).TotalMilliseconds);
        Rest();
        string award = Towers.Pass(player, _floor!);
        _outcome = (S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_SUCCESS, [_floor!.ID, milliseconds, award.Length > 0 ? 1 : 0, award]);
        TellOutcome();
    }

    private void Lose()
    {
        if (_guardian is not null)
            Scene.Remove(_guardian);
        Rest();
        _outcome = (S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_FAILUER, [_floor!.ID]);
        TellOutcome();
    }

    private void TellOutcome()
    {
        if (_outcome is var (kind, values))
            Towers.Tell(player, kind, [.. values, (int)(_ends - Now).TotalMilliseconds]);
    }

    private void Rest()
    {
        _guardian = null;
        _ends = Now.AddSeconds(SecondsBetween);
    }
}
