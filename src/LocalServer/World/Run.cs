using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// A copy of a scene for some players, for example a dungeon, a battle or the hall of a guild. In the end they return to where they came
/// from. A player who loses the connection returns to the run while it lasts.
/// </summary>
public abstract class Run
{
    private static readonly TimeSpan s_tickInterval = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan s_closeDelay = TimeSpan.FromSeconds(60);

    /// <summary>How long an empty run waits for players who have lost their connection.</summary>
    private static readonly TimeSpan s_emptyTimeout = TimeSpan.FromMinutes(2);

    private readonly List<Entity> _enemies = [];
    private TimeSpan _closeTime;
    private TimeSpan _sleptTime;
    private bool _hasBegun;

    /// <param name="scene">A copy for this run alone, made by <see cref="GameWorld.OpenCopy"/>.</param>
    /// <param name="duration">Null if there is no time limit.</param>
    protected Run(GameWorld world, Scene scene, TimeSpan? duration = null)
    {
        (World, Scene, EndTime) = (world, scene, duration is { } time ? world.Now + time : DateTimeOffset.MaxValue);
        scene.Run = this;
        _closeTime = ServerLoop.Now + s_emptyTimeout;
    }

    public GameWorld World { get; }

    public Scene Scene { get; }

    public DateTimeOffset EndTime { get; private set; }

    public int RemainingSeconds => (int)Math.Clamp((EndTime - Now).TotalSeconds, 0, int.MaxValue);

    /// <summary>
    /// The run's own time. Unlike the calendar, it stands still while the computer sleeps, but not with <see cref="IsForAll"/>.
    /// </summary>
    protected DateTimeOffset Now => World.Now - _sleptTime;

    /// <summary>The key under which other players find this run: see <see cref="GameWorld.FindOrOpenRun"/>.</summary>
    public object? Key { get; internal set; }

    public bool IsOver { get; private set; }

    /// <summary>How often all enemies were beaten.</summary>
    public int Stage { get; private set; }

    /// <summary>The highest level of the players who have entered.</summary>
    protected int HighestLevel { get; private set; } = 1;

    /// <summary>Whether the run goes on while it is empty, for example because it is open to all players.</summary>
    protected virtual bool IsForAll => false;

    /// <summary>Above this level, players are stronger than the monsters of the tables: see <see cref="ScaleToPlayers"/>.</summary>
    protected virtual int VeteranLevel => 50;

    /// <summary>All members: players, including those who have lost their connection, and travellers who came along.</summary>
    public IEnumerable<Player> Members => World.Roles.Where(role => role.LastScene == Scene);

    /// <summary>Lets a player enter, at the start of the scene or of the player's side.</summary>
    public void Enter(Player player)
    {
        if (player.Traveller is null && player.Level > HighestLevel)
        {
            HighestLevel = player.Level;
            foreach (Monster monster in Scene.Entities.OfType<Monster>())
                monster.ScaleTo(HighestLevel);
        }
        if (!_hasBegun)
        {
            _hasBegun = true;
            if (EndTime < DateTimeOffset.MaxValue)
                SetEndTime(EndTime);
            World.Every(s_tickInterval, Watch);
            OnStageStart(0);
        }
        player.SwitchRun(this);
        OnEnter(player);
        player.GoTo(Scene, StartPositionOf(player));
    }

    /// <summary>Ends the run. Its members are sent back after a minute at the latest.</summary>
    public void End(bool isWon)
    {
        if (IsOver)
            return;
        IsOver = true;
        _closeTime = ServerLoop.Now + s_closeDelay;
        OnEnd(isWon);
        if (isWon || IsForAll)
            Deaths.ReviveAll(Scene);

        // No player has ever entered, so there is nothing to wait for.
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

    /// <summary>Runs the action when <see cref="Now"/> reaches this time.</summary>
    protected void At(DateTimeOffset time, Action action) => World.At(time + _sleptTime, () =>
    {
        if (Now < time)
            At(time, action);
        else
            action();
    });

    /// <summary>Where a player enters, and may revive.</summary>
    public virtual Position StartPositionOf(Player player) => Scene.FindFreePosition(Scene.Start);

    /// <summary>Adds an enemy, who must be defeated before the next stage begins.</summary>
    /// <param name="to">If given, it walks between the two positions.</param>
    protected Entity SpawnEnemy(string config, Position position, Position? to = null)
    {
        Entity enemy = World.Spawn(config, Scene, position, to);
        _enemies.Add(enemy);
        return enemy;
    }

    /// <summary>
    /// Sets the level of a monster that is meant for players of this level. Stronger players who enter before it is damaged can raise its
    /// level.
    /// </summary>
    /// <param name="healthFactor">See <see cref="Monster.SetLevel"/>.</param>
    protected void ScaleToPlayers(Monster monster, int level, int healthFactor = 1)
    {
        monster.LevelAgainst = playerLevel => MonsterLevelFor(level, playerLevel);
        monster.SetLevel(MonsterLevelFor(level), healthFactor);
    }

    /// <summary>
    /// The level of monsters that are meant for players of this level. For stronger players than the tables provide for, it rises in
    /// proportion to the highest level.
    /// </summary>
    protected int MonsterLevelFor(int level) => MonsterLevelFor(level, HighestLevel);

    private int MonsterLevelFor(int level, int playerLevel) => level * Math.Max(VeteranLevel, playerLevel) / VeteranLevel;

    /// <summary>
    /// Called when a stage starts, to add its enemies. The first stage is 0. A later stage without enemies means that the run is won.
    /// </summary>
    protected virtual void OnStageStart(int stage)
    {
    }

    /// <summary>Called before a player enters, but not when a player returns after a lost connection.</summary>
    protected virtual void OnEnter(Player player)
    {
    }

    /// <summary>
    /// Called when a client has loaded the scene, for the first time or after a lost connection, to send it the whole state of the run.
    /// </summary>
    protected internal virtual void OnSceneLoaded(Player player)
    {
    }

    /// <summary>Lets a player join a member of the run.</summary>
    protected internal virtual void JoinMember(Player player, Player member) => Enter(player);

    /// <summary>Called when a player leaves the run. A lost connection doesn't count.</summary>
    protected internal virtual void OnLeave(Player player)
    {
    }

    /// <summary>Called when a fighter has died in the scene, until the run is over.</summary>
    protected virtual void OnDeath(Fighter victim, Fighter? killer)
    {
    }

    /// <summary>Called every second until the run is over.</summary>
    protected virtual void OnSecond()
    {
    }

    protected abstract void OnEnd(bool isWon);

    /// <summary>
    /// Called after the computer has slept: the run ends later by that time. Not with <see cref="IsForAll"/>, since players may have been
    /// told when the run ends.
    /// </summary>
    internal void AddSleepTime(TimeSpan time)
    {
        if (!IsForAll)
            _sleptTime += time;
    }

    internal void HandleDeath(Fighter victim, Fighter? killer)
    {
        if (IsOver)
            return;
        OnDeath(victim, killer);
        if (!_enemies.Remove(victim) || _enemies.Count > 0)
            return;
        OnStageStart(++Stage);
        if (_enemies.Count == 0)
            End(isWon: true);
    }

    /// <summary>Closes the run when it is no longer needed. Errors in the hooks of the run can't prevent that.</summary>
    private bool Watch()
    {
        bool isKept = IsForAll && !IsOver;
        if (isKept || (Scene.Players.Count > 0 && !IsOver))
            _closeTime = ServerLoop.Now + s_emptyTimeout;
        if (ServerLoop.Now >= _closeTime || (!isKept && !Members.Any(static member => member.Traveller is null)))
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

/// <summary>Calls a run when a client has loaded its scene, and cleans up after runs that a player hasn't left properly.</summary>
internal sealed class Runs : IFeature
{
    /// <summary>Properties that are 0 for players who aren't in a run.</summary>
    private static readonly string[] s_runProperties =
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

        // If the server was stopped during a run, the player never left it properly. Removes what the run gave the player, such as a side
        // in a battle or the low speed of a battering ram.
        features.OnEntering(static player =>
        {
            if (player.LastScene?.Run is not null)
                return;
            foreach (string property in s_runProperties)
                player.Set(property, 0);
            if (player.Traveller is null && player.Get(ObjPropDefine.PropActivatedRide, "").Length == 0)
                player.Set(ObjPropDefine.PropMoveSpeed, Player.SpeedOnFoot);
        });
    }
}
