using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// A copy of a scene for some players. They come in, beat stage after stage or run out of time, hear how it went, and go back to where they
/// came from. Who loses his connection comes back into it while it goes on.
/// </summary>
public abstract class Run
{
    /// <summary>Who is beyond this level has outgrown what the tables hold for him.</summary>
    private const int Veteran = 50;

    private static readonly TimeSpan s_beat = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan s_rest = TimeSpan.FromSeconds(60);

    /// <summary>How long it waits for somebody who has lost his connection, when nobody else is there.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(2);

    private readonly List<Entity> _foes = [];

    /// <summary>Monsters that grow with the players, with the arguments of <see cref="ScaleToPlayers"/>.</summary>
    private readonly List<(Monster Foe, int HighestLevel, int Health)> _growing = [];
    private TimeSpan _closes;
    private TimeSpan _waited;
    private bool _hasBegun;

    /// <param name="scene">A copy for this run alone, made by <see cref="GameWorld.OpenCopy"/>.</param>
    /// <param name="duration">Null if there is no time limit.</param>
    protected Run(GameWorld world, Scene scene, TimeSpan? duration = null)
    {
        (World, Scene, EndTime) = (world, scene, duration is { } time ? world.Now + time : DateTimeOffset.MaxValue);
        scene.Run = this;
        _closes = ServerLoop.Now + s_patience;
    }

    public GameWorld World { get; }

    public Scene Scene { get; }

    public DateTimeOffset EndTime { get; private set; }

    public int RemainingSeconds => (int)Math.Clamp((EndTime - Now).TotalSeconds, 0, int.MaxValue);

    /// <summary>
    /// The time by which the run counts. Unlike the calendar, it stands still while the computer sleeps, except in runs for everybody.
    /// </summary>
    protected DateTimeOffset Now => World.Now - _waited;

    /// <summary>The key under which others find it: see <see cref="GameWorld.FindOrOpenRun"/>.</summary>
    public object? Key { get; internal set; }

    public bool IsOver { get; private set; }

    /// <summary>How often all enemies were beaten.</summary>
    public int Stage { get; private set; }

    /// <summary>The level of the strongest player who has come.</summary>
    protected int HighestLevel { get; private set; } = 1;

    /// <summary>It belongs to everybody, and goes on until its time is over, also while nobody is there.</summary>
    protected virtual bool IsForAll => false;

    /// <summary>All who belong here: players, also those who have lost their connection, and travellers who came along.</summary>
    public IEnumerable<Player> Members => World.Roles.Where(role => role.LastScene == Scene);

    /// <summary>Brings somebody in, at the scene's start or wherever his side has its own.</summary>
    public void Enter(Player player)
    {
        if (player.Traveller is null && player.Level > HighestLevel)
        {
            HighestLevel = player.Level;
            foreach ((Monster foe, int level, int healthFactor) in _growing.Where(static one => one.Foe.HP == one.Foe.MaxHP))
                foe.SetLevel(MonsterLevelFor(level), healthFactor);
        }
        if (!_hasBegun)
        {
            _hasBegun = true;
            if (EndTime < DateTimeOffset.MaxValue)
                SetEndTime(EndTime);
            World.Every(s_beat, Watch);
            OnStageStart(0);
        }
        player.SwitchRun(this);
        OnEnter(player);
        player.GoTo(Scene, StartPositionOf(player));
    }

    /// <summary>Ends the run. Members are told how it went, and have a minute before they are sent back.</summary>
    public void End(bool isWon)
    {
        if (IsOver)
            return;
        IsOver = true;
        _closes = ServerLoop.Now + s_rest;
        OnEnd(isWon);
        if (isWon || IsForAll)
            Deaths.ReviveAll(Scene);

        // Nobody has ever entered, so there is nobody to wait for.
        if (!_hasBegun)
            World.CloseCopy(Scene);
    }

    /// <summary>Moves the end of the run. The previous end no longer counts.</summary>
    protected void SetEndTime(DateTimeOffset time)
    {
        EndTime = time;
        At(time, () =>
        {
            if (EndTime == time)
                End(isWon: false);
        });
    }

    /// <summary>Runs the action at a time of <see cref="Now"/>.</summary>
    protected void At(DateTimeOffset time, Action action) => World.At(time + _waited, () =>
    {
        if (Now < time)
            At(time, action);
        else
            action();
    });

    /// <summary>Where a player enters, and where he comes back to life.</summary>
    public virtual Position StartPositionOf(Player player) => Scene.FindFreePosition(Scene.Start);

    /// <summary>Adds an enemy, who must be defeated before the next stage begins.</summary>
    /// <param name="to">It walks between the two places.</param>
    protected Entity SpawnEnemy(string config, Position position, Position? to = null)
    {
        Entity foe = World.Spawn(config, Scene, position, to);
        _foes.Add(foe);
        return foe;
    }

    /// <summary>
    /// Makes a monster a match for players of a level, and for veterans. It grows again when a stronger one joins before it is wounded.
    /// </summary>
    /// <param name="healthFactor">See <see cref="Monster.SetLevel"/>.</param>
    protected void ScaleToPlayers(Monster foe, int level, int healthFactor = 1)
    {
        _growing.Add((foe, level, healthFactor));
        foe.SetLevel(MonsterLevelFor(level), healthFactor);
    }

    /// <summary>The level of foes who wait for players of that one. Veterans find them grown in step with themselves.</summary>
    protected int MonsterLevelFor(int level) => level * Math.Max(Veteran, HighestLevel) / Veteran;

    /// <summary>
    /// A stage begins: the moment to summon its enemies. The first one is 0; one without enemies after it means that all is won.
    /// </summary>
    protected virtual void OnStageStart(int stage)
    {
    }

    /// <summary>Somebody is about to come in for the first time.</summary>
    protected virtual void OnEnter(Player player)
    {
    }

    /// <summary>A client shows the scene, for the first time or after a lost connection. Tell it the whole state of the run.</summary>
    protected internal virtual void OnSceneLoaded(Player player)
    {
    }

    /// <summary>A player wants to join another one who is here.</summary>
    protected internal virtual void JoinMember(Player player, Player member) => Enter(player);

    /// <summary>A player has left the run for good.</summary>
    protected internal virtual void OnLeave(Player player)
    {
    }

    /// <summary>Somebody has died here.</summary>
    protected virtual void OnDeath(Fighter victim, Fighter? killer)
    {
    }

    /// <summary>Called every second until the run is over.</summary>
    protected virtual void OnSecond()
    {
    }

    protected abstract void OnEnd(bool isWon);

    /// <summary>
    /// Called after the computer has slept: the run ends later by that time. Runs for everybody aren't changed, since players were told
    /// when they end.
    /// </summary>
    internal void AddSleepTime(TimeSpan time)
    {
        if (!IsForAll)
            _waited += time;
    }

    internal void HandleDeath(Fighter victim, Fighter? killer)
    {
        if (IsOver)
            return;
        OnDeath(victim, killer);
        if (!_foes.Remove(victim) || _foes.Count > 0)
            return;
        OnStageStart(++Stage);
        if (_foes.Count == 0)
            End(isWon: true);
    }

    /// <summary>
    /// Closes the run when its time is over or it has been empty for too long. Errors in the hooks of the run can't prevent that.
    /// </summary>
    private bool Watch()
    {
        bool isKept = IsForAll && !IsOver;
        if (isKept || (Scene.Players.Count > 0 && !IsOver))
            _closes = ServerLoop.Now + s_patience;
        if (ServerLoop.Now >= _closes || (!isKept && !Members.Any(static one => one.Traveller is null)))
        {
            End(isWon: false);
            World.CloseCopy(Scene);
            return false;
        }
        if (!IsOver)
            OnSecond();
        return true;
    }
}

/// <summary>Tells runs when the client of a player is ready.</summary>
internal sealed class Runs : IFeature
{
    /// <summary>Properties that only have a value during a run.</summary>
    private static readonly string[] s_lent =
    [
        ObjPropDefine.PropCamp, ObjPropDefine.PropFrontierTransState, ObjPropDefine.UseVehicleSource, ObjPropDefine.AsuraCollectScore,
        ObjPropDefine.PropGVGSkillEffect,
    ];

    public void Register(FeatureTable features)
    {
        features.OnSceneLoaded(static player => player.Scene?.Run?.OnSceneLoaded(player));

        // After a battle that is over there is nothing left to do, so the player is sent back.
        features.OnEntering(static player =>
        {
            if (!player.IsOnFightServer && player.LastScene?.Run is Battle { IsOver: true })
                player.ReturnFromRun();
        });

        // If the server was stopped during a run, the player never left it properly. Takes away what the run gave him, such as his side in
        // a battle or the low speed of a cart.
        features.OnEntering(static player =>
        {
            if (player.LastScene?.Run is not null)
                return;
            foreach (string number in s_lent)
                player.Set(number, 0);
            if (player.Traveller is null && player.Get(ObjPropDefine.PropActivatedRide, "").Length == 0)
                player.Set(ObjPropDefine.PropMoveSpeed, Player.SpeedOnFoot);
        });
    }
}
