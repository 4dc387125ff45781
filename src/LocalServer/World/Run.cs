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

    private readonly List<Body> _foes = [];

    /// <summary>Monsters that grow with the players, with the arguments of <see cref="Grow"/>.</summary>
    private readonly List<(Monster Foe, int Level, int Health)> _growing = [];
    private TimeSpan _closes;
    private TimeSpan _waited;
    private bool _hasBegun;

    /// <param name="scene">A copy for this run alone, made by <see cref="GameWorld.Open"/>.</param>
    /// <param name="lasts">Null if there is no time limit.</param>
    protected Run(GameWorld world, Scene scene, TimeSpan? lasts = null)
    {
        (World, Scene, Ends) = (world, scene, lasts is { } time ? world.Now + time : DateTimeOffset.MaxValue);
        scene.Run = this;
        _closes = ServerLoop.Now + s_patience;
    }

    public GameWorld World { get; }

    public Scene Scene { get; }

    public DateTimeOffset Ends { get; private set; }

    public int SecondsLeft => (int)Math.Clamp((Ends - Now).TotalSeconds, 0, int.MaxValue);

    /// <summary>
    /// The time by which the run counts. Unlike the calendar, it stands still while the computer sleeps, except in runs for everybody.
    /// </summary>
    protected DateTimeOffset Now => World.Now - _waited;

    /// <summary>The key under which others find it: see <see cref="GameWorld.Find"/>.</summary>
    public object? Key { get; internal set; }

    public bool IsOver { get; private set; }

    /// <summary>How often all enemies were beaten.</summary>
    public int Stage { get; private set; }

    /// <summary>The level of the strongest player who has come.</summary>
    protected int Level { get; private set; } = 1;

    /// <summary>It belongs to everybody, and goes on until its time is over, also while nobody is there.</summary>
    protected virtual bool IsForAll => false;

    /// <summary>All who belong here: players, also those who have lost their connection, and travellers who came along.</summary>
    public IEnumerable<Player> Members => World.Roles.Where(role => role.Home == Scene);

    /// <summary>Brings somebody in, at the scene's start or wherever his side has its own.</summary>
    public void Enter(Player player)
    {
        if (player.Traveller is null && player.Level > Level)
        {
            Level = player.Level;
            foreach ((Monster foe, int level, int health) in _growing.Where(static one => one.Foe.HP == one.Foe.MaxHP))
                foe.Grow(FoesFor(level), health);
        }
        if (!_hasBegun)
        {
            _hasBegun = true;
            if (Ends < DateTimeOffset.MaxValue)
                LastUntil(Ends);
            World.Every(s_beat, Watch);
            OnStage(0);
        }
        player.Leave(this);
        OnEnter(player);
        player.GoTo(Scene, StartOf(player));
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
            Deaths.RaiseAll(Scene);

        // Nobody has ever entered, so there is nobody to wait for.
        if (!_hasBegun)
            World.Close(Scene);
    }

    /// <summary>Moves the end of the run. The previous end no longer counts.</summary>
    protected void LastUntil(DateTimeOffset time)
    {
        Ends = time;
        At(time, () =>
        {
            if (Ends == time)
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
    public virtual Place StartOf(Player player) => Scene.FindRoom(Scene.Start);

    /// <summary>Adds an enemy, who must be defeated before the next stage begins.</summary>
    /// <param name="to">It walks between the two places.</param>
    protected Body Summon(string config, Place place, Place? to = null)
    {
        Body foe = World.Summon(config, Scene, place, to);
        _foes.Add(foe);
        return foe;
    }

    /// <summary>
    /// Makes a monster a match for players of a level, and for veterans. It grows again when a stronger one joins before it is wounded.
    /// </summary>
    /// <param name="health">See <see cref="Monster.Grow"/>.</param>
    protected void Grow(Monster foe, int level, int health = 1)
    {
        _growing.Add((foe, level, health));
        foe.Grow(FoesFor(level), health);
    }

    /// <summary>The level of foes who wait for players of that one. Veterans find them grown in step with themselves.</summary>
    protected int FoesFor(int level) => level * Math.Max(Veteran, Level) / Veteran;

    /// <summary>
    /// A stage begins: the moment to summon its enemies. The first one is 0; one without enemies after it means that all is won.
    /// </summary>
    protected virtual void OnStage(int stage)
    {
    }

    /// <summary>Somebody is about to come in for the first time.</summary>
    protected virtual void OnEnter(Player player)
    {
    }

    /// <summary>A client shows the scene, for the first time or after a lost connection. Tell it the whole state of the run.</summary>
    protected internal virtual void OnReady(Player player)
    {
    }

    /// <summary>A player wants to join another one who is here.</summary>
    protected internal virtual void Follow(Player player, Player leader) => Enter(player);

    /// <summary>A player has left the run for good.</summary>
    protected internal virtual void OnLeave(Player player)
    {
    }

    /// <summary>Somebody has died here.</summary>
    protected virtual void OnFall(Fighter who, Fighter? by)
    {
    }

    /// <summary>Called every second until the run is over.</summary>
    protected virtual void OnBeat()
    {
    }

    protected abstract void OnEnd(bool isWon);

    /// <summary>
    /// Called after the computer has slept: the run ends later by that time. Runs for everybody aren't changed, since players were told
    /// when they end.
    /// </summary>
    internal void Wait(TimeSpan time)
    {
        if (!IsForAll)
            _waited += time;
    }

    internal void Fall(Fighter who, Fighter? by)
    {
        if (IsOver)
            return;
        OnFall(who, by);
        if (!_foes.Remove(who) || _foes.Count > 0)
            return;
        OnStage(++Stage);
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
            World.Close(Scene);
            return false;
        }
        if (!IsOver)
            OnBeat();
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
        features.OnReady(static player => player.Scene?.Run?.OnReady(player));

        // After a battle that is over there is nothing left to do, so the player is sent back.
        features.OnArriving(static player =>
        {
            if (!player.IsAway && player.Home?.Run is Battle { IsOver: true })
                player.GoBack();
        });

        // If the server was stopped during a run, the player never left it properly. Takes away what the run gave him, such as his side in
        // a battle or the low speed of a cart.
        features.OnArriving(static player =>
        {
            if (player.Home?.Run is not null)
                return;
            foreach (string number in s_lent)
                player.Set(number, 0);
            if (player.Traveller is null && player.Get(ObjPropDefine.PropActivatedRide, "").Length == 0)
                player.Set(ObjPropDefine.PropMoveSpeed, Player.SpeedOnFoot);
        });
    }
}
