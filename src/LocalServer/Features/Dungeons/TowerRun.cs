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
    private static readonly TimeSpan Film = TimeSpan.FromSeconds(3);

    private TplPolishTower? floor;
    private Fighter? guardian;
    private DateTimeOffset begins;
    private DateTimeOffset ends = DateTimeOffset.MaxValue;

    /// <summary>How the last fight went. Whoever has lost his connection over it reads it when he is back.</summary>
    private (S2C_Tower_SubMsg Kind, object[] Values)? outcome;

    public bool IsFighting => guardian is not null;

    /// <summary>Everybody climbs alone.</summary>
    protected internal override void Follow(Player player, Player leader)
    {
    }

    public void Climb(TplPolishTower next)
    {
        floor = next;
        guardian = (Fighter)World.Summon(next.MonsterID, Scene, (Scene.Start with { Facing = 0 }).Ahead(ToGuardian).Towards(Scene.Start));
        (guardian as Monster)?.Grow(LevelBefore + (next.ID * LevelsEach));
        begins = Now + Film;
        ends = begins.AddSeconds(Seconds);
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
        if (Now < ends)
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
        else if (who == guardian)
            Win();
    }

    protected override void OnEnd(bool isWon)
    {
    }

    private void Tell()
    {
        player.WatchesFilm = true;
        Towers.Tell(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_READY_COUNTDOWN);
        Towers.Tell(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_COUNTDOWN, floor!.ID, (int)(ends - Now).TotalMilliseconds);
        World.After(Film, () => player.WatchesFilm = false);
    }

    private void Win()
    {
        int milliseconds = (int)Math.Max(0, (Now - begins).TotalMilliseconds);
        Rest();
        string award = Towers.Pass(player, floor!);
        outcome = (S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_SUCCESS, [floor!.ID, milliseconds, award.Length > 0 ? 1 : 0, award]);
        TellOutcome();
    }

    private void Lose()
    {
        if (guardian is not null)
            Scene.Remove(guardian);
        Rest();
        outcome = (S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_FAILUER, [floor!.ID]);
        TellOutcome();
    }

    private void TellOutcome()
    {
        if (outcome is var (kind, values))
            Towers.Tell(player, kind, [.. values, (int)(ends - Now).TotalMilliseconds]);
    }

    private void Rest()
    {
        guardian = null;
        ends = Now.AddSeconds(SecondsBetween);
    }
}
