/*
 * Lets one player fight guardians in turn, alternating between a fight and a pause. A guardian in
 * _guardian marks a fight, and _endTime is the deadline of either phase, which OnSecond checks.
 * StartFloor begins a fight and has to come before the player enters, since OnSceneLoaded sends
 * whatever phase is current. Win and Lose both switch to the pause through StartPause, then store
 * and send the result.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>
/// A player's run in the tower. All fights take place in the same hall. The run ends if the player waits too long between two fights.
/// </summary>
internal sealed class TowerRun(Player player, Scene scene) : Run(player.World, scene)
{
    private const int FightSeconds = 120;
    private const int PauseSeconds = 30;
    private const float GuardianDistance = 9;
    private const int GuardianBaseLevel = 12;
    private const int LevelsPerFloor = 2;

    /// <summary>The cutscene before each fight.</summary>
    private static readonly TimeSpan s_cutsceneDuration = TimeSpan.FromSeconds(3);

    private TplPolishTower? _floor;
    private Fighter? _guardian;
    private DateTimeOffset _startTime;
    /// <summary>
    /// Until the first floor starts, no deadline can pass.
    /// </summary>
    private DateTimeOffset _endTime = DateTimeOffset.MaxValue;

    /// <summary>The result of the last fight, which is sent again to a player who has lost the connection.</summary>
    private (S2C_Tower_SubMsg Kind, object[] Values)? _outcome;

    public bool IsFighting => _guardian is not null;

    /// <summary>No other player can join.</summary>
    protected internal override void JoinMember(Player player, Player leader)
    {
    }

    public void StartFloor(TplPolishTower floor)
    {
        _floor = floor;
        // The guardian stands 9 ahead of the start and faces it. Its level grows by 2 per floor,
        // so floor 10 gives 12 + 20 = 32.
        _guardian = (Fighter)World.Spawn(floor.MonsterID, Scene,
            (Scene.Start with { Facing = 0 }).Ahead(GuardianDistance).Towards(Scene.Start));
        (_guardian as Monster)?.SetLevel(GuardianBaseLevel + (floor.ID * LevelsPerFloor));
        // The clock starts after the cutscene, so the deadline is 123 seconds from now.
        _startTime = Now + s_cutsceneDuration;
        _endTime = _startTime.AddSeconds(FightSeconds);
        // On the first floor the player isn't here yet, and OnSceneLoaded sends the fight. On
        // later floors no scene is loaded, so it must be sent here.
        if (player.Scene == Scene)
        {
            player.SetPosition(Scene.Start);
            player.Heal(player.MaxHP);
            SendFight();
        }
    }

    protected internal override void OnSceneLoaded(Player player)
    {
        if (IsFighting)
            SendFight();
        else
            SendOutcome();
    }

    protected internal override void OnLeave(Player player) => player.WatchesCutscene = false;

    protected override void OnSecond()
    {
        if (Now < _endTime)
            return;
        if (IsFighting)
            Lose();
        else
            player.ReturnFromRun();
    }

    protected override void OnDeath(Fighter victim, Fighter? killer)
    {
        // The first death decides: it clears _guardian, so if both fall, the second matches
        // neither case. A death in the pause changes nothing.
        if (victim == player && IsFighting)
            Lose();
        else if (victim == _guardian)
            Win();
    }

    protected override void OnEnd(bool isWon)
    {
    }

    private void SendFight()
    {
        player.WatchesCutscene = true;
        Towers.Send(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_READY_COUNTDOWN);
        // Sends the time left, not the full length: 123000 at the start, 83000 to a client that
        // loads the scene 40 seconds later.
        Towers.Send(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_COUNTDOWN, _floor!.ID, (int)(_endTime - Now).TotalMilliseconds);
        World.After(s_cutsceneDuration, () => player.WatchesCutscene = false);
    }

    private void Win()
    {
        // A guardian that dies during the cutscene would give a negative time, hence the 0.
        int milliseconds = (int)Math.Max(0, (Now - _startTime).TotalMilliseconds);
        // Must come before SendOutcome, which reads the new deadline.
        StartPause();
        string award = Towers.Pass(player, _floor!);
        _outcome = (S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_SUCCESS, [_floor!.ID, milliseconds, award.Length > 0 ? 1 : 0, award]);
        SendOutcome();
    }

    private void Lose()
    {
        // Removed before StartPause drops the only reference to it.
        if (_guardian is not null)
            Scene.Remove(_guardian);
        StartPause();
        _outcome = (S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_FAILUER, [_floor!.ID]);
        SendOutcome();
    }

    private void SendOutcome()
    {
        // The pause left is added at each sending and isn't stored: 30000 at first, 18000 after 12
        // seconds. Before the first result, nothing is sent.
        if (_outcome is var (kind, values))
            Towers.Send(player, kind, [.. values, (int)(_endTime - Now).TotalMilliseconds]);
    }

    private void StartPause()
    {
        _guardian = null;
        _endTime = Now.AddSeconds(PauseSeconds);
    }
}
