using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Login;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.Saving;

namespace Orrin.LocalServer.World;

/// <summary>A role: that of a player, online or not, or that of a traveller, whom the server steers.</summary>
public sealed class Player : Fighter
{
    private const int FirstNation = 1;
    private const int FirstHP = 1000;

    /// <summary>In metres per second.</summary>
    public const float SpeedOnFoot = 8;

    private const float AStep = 0.5f;

    private static readonly TimeSpan s_welcome = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan s_filmBegins = TimeSpan.FromSeconds(3);

    // The properties that the list of roles shows at the login.
    private static readonly string[] s_shown =
    [
        ObjPropDefine.PropLevel, ObjPropDefine.PropNation, ObjPropDefine.PropCloth, ObjPropDefine.PropWeapon, ObjPropDefine.MarkerSkinID,
    ];

    private readonly SortedDictionary<int, Container> _containers = [];
    private readonly Dictionary<Type, object> _states = [];

    private Session? _session;
    private Might _might;

    /// <summary>Where he entered the scene, and until when enemies leave him alone there.</summary>
    private (Place Place, TimeSpan End) _arrival;

    private TimeSpan _filmBegan;

    /// <summary>The run in which he takes part.</summary>
    private Run? _part;

    /// <summary>The scene's properties when his client was sent there. They may change while it loads the scene.</summary>
    private KeyValuePair<string, object>[] _entered = [];

    /// <param name="traveller">The traveller whom the role belongs to; null for a player's role.</param>
    internal Player(GameWorld world, NewRole role, Traveller? traveller = null) : base(world)
    {
        Traveller = traveller;
        Set(ObjPropDefine.PropUid, $"{traveller?.Id ?? Random.Shared.NextInt64(int.MaxValue, long.MaxValue)}");
        Slot = role.Slot;
        Name = role.Name;
        Job = role.Job;
        Sex = role.Sex;
        Set(ObjPropDefine.PropType, BodyKind.Player);
        Set(ObjPropDefine.PropName, role.Name);
        Set(ObjPropDefine.PropResource, world.Tables.Get<RoleInfoData>().GetModelInfo(role.Job, role.Sex)?.Id ?? "");
        Set(ObjPropDefine.PropNation, FirstNation);
        Set(ObjPropDefine.PropLevel, 1);
        Set(ObjPropDefine.PropHP, FirstHP);
        Set(ObjPropDefine.PropMaxHP, FirstHP);
        Set(ObjPropDefine.PropMoveSpeed, SpeedOnFoot);
    }

    /// <summary>
    /// Draws the extra attributes of new equipment. Travellers have a fixed seed, so that their equipment is always the same.
    /// </summary>
    internal Random Luck { get; set; } = Random.Shared;

    /// <summary>The role's place in the account's list, from 0 to 3.</summary>
    public int Slot { get; }

    public string Name { get; private set; }

    /// <summary>Identifies the role for good, also after it was renamed.</summary>
    public long Uid => long.Parse(Get(ObjPropDefine.PropUid, ""), CultureInfo.InvariantCulture);

    /// <summary>The traveller whom the role belongs to; null for a player's role.</summary>
    public Traveller? Traveller { get; }

    /// <summary>Whether a player is online with this role.</summary>
    public bool IsPlayed => _session is not null;

    /// <summary>Whether he can answer requests: a player is online, or the server steers the role.</summary>
    public bool IsHere => IsPlayed || Traveller is not null;

    /// <summary>The login string with which he came to the server for battles between servers; empty after a usual login.</summary>
    internal string Ticket { get; set; } = "";

    /// <summary>Whether he is on the server for battles between servers, and has to be sent back here afterwards.</summary>
    internal bool IsAway => Ticket.Length > 0;

    /// <summary>The number of messages that he was sent.</summary>
    public int Heard { get; private set; }

    /// <summary>Whether the player has deleted the role. He can still restore it.</summary>
    public bool IsDeleted
    {
        get;
        set
        {
            field = value;
            HasChanged = true;
        }
    }

    public int Job { get; }

    public int Sex { get; }

    public int Nation => Get(ObjPropDefine.PropNation, 0);

    /// <summary>The name of his guild; empty if he has none.</summary>
    public string Guild => Get(ObjPropDefine.PropGuildName, "");

    /// <summary>The battle power that the game shows.</summary>
    public int Power => Get(ObjPropDefine.PropBattleAbility, 0);

    /// <summary>The scene in which the role is, or was when it went offline; null before it has entered any.</summary>
    internal Scene? Home { get; private set; }

    public override Might Might => _might;

    internal override Player Credited => (Mind as Warrior)?.Captain ?? this;

    /// <summary>The last fighter whom he has hit himself, and when. A hit on a partner counts as one on the partner's player.</summary>
    internal (Fighter? At, TimeSpan Time) LastBlow { get; set; }

    public IReadOnlyCollection<Container> Containers => _containers.Values;

    internal Notes Pages { get; } = new();

    /// <summary>
    /// Whether the role may have changed since it was last saved, while nobody plays it. Data that was handed out for writing counts as
    /// changed.
    /// </summary>
    internal bool HasChanged
    {
        get => field || Pages.WasOpened;
        set => field = Pages.WasOpened = value;
    } = true;

    /// <summary>The rows that new roles get, as keys by table name. Tells which ones an old role still lacks after an update.</summary>
    internal Dictionary<string, string[]> Beginnings { get; private set; } = [];

    /// <summary>Where he returns to after the current <see cref="Run"/>.</summary>
    internal (Scene Scene, Place Place)? WayBack { get; private set; }

    /// <summary>What the list of roles shows at the login.</summary>
    internal string Summary => string.Join(';',
    [
        $"Sex,{Sex}", $"Job,{Job}",
        .. Properties.Where(property => s_shown.Contains(property.Key)).Select(property => $"{property.Key},{property.Value}"),
    ]);

    /// <summary>Whether his client has loaded the scene. Only then it is told about everybody else there.</summary>
    internal bool SeesOthers { get; private set; }

    /// <summary>
    /// Whether his client shows a film, during which enemies leave him alone. Ends when the client says so, and when the player acts or
    /// leaves.
    /// </summary>
    internal bool WatchesFilm
    {
        get;
        set
        {
            field = value;
            _filmBegan = ServerLoop.Now;
        }
    }

    /// <summary>
    /// Called when the player acts. That ends the film for the server, but not in its first seconds, when blows from the fight before are
    /// still arriving.
    /// </summary>
    internal void ActInFilm()
    {
        if (ServerLoop.Now > _filmBegan + s_filmBegins)
            WatchesFilm = false;
    }

    /// <summary>
    /// Whether no enemy attacks the role at the moment: the client still loads the scene or shows a film, or the role is a traveller who
    /// doesn't fight.
    /// </summary>
    internal bool IsLeftAlone => IsPlayed ? !SeesOthers || WatchesFilm : Mind is not Warrior;

    /// <summary>
    /// Whether he has just entered the scene or come back to life. Enemies don't attack him for some seconds, until he moves or fights, so
    /// that he can see where he is.
    /// </summary>
    public bool LooksAround => ServerLoop.Now < _arrival.End && Scene?.Run is null && Place.DistanceTo(_arrival.Place) < AStep
        && Get(ObjPropDefine.PropFightState, 0) == 0;

    internal void LookAround() => _arrival = (Place, ServerLoop.Now + s_welcome);

    /// <summary>Sends a custom message. Values may be numbers, texts, <see cref="WideStr"/>, object ids, bools and enumerations.</summary>
    public void Send(int message, params object[] values)
    {
        if (Traveller is null)
            TellSelf(ServerMessages.Custom(message, values));
        else
            World.Features.Habits.Hear(this, message, values);
    }

    /// <summary>Makes a request to the server, as a client does. This is how travellers act.</summary>
    public void Ask(CustomHeader message, params object[] values) =>
        World.Features.Receive(this, [(int)message, .. values.Select(WireValue.Read)]);

    /// <summary>Gives a new role its first items, money and so on.</summary>
    internal void Begin()
    {
        World.Features.Begin(this);
        Beginnings = AllRecords
            .Where(static record => record.Count > 0)
            .ToDictionary(static record => record.Name, static record => record.Rows.Select(static row => $"{row[0]}").ToArray());
    }

    /// <summary>To be called by <see cref="GameWorld.Rename"/> alone, which checks that the name is free.</summary>
    internal void Rename(string name)
    {
        Name = name;
        Set(ObjPropDefine.PropName, name);
    }

    /// <summary>The container with this view number. It is made at the first call, which must give its capacity.</summary>
    public Container Container(int view, int capacity = 0)
    {
        if (_containers.TryGetValue(view, out Container? known))
            return known;
        if (capacity <= 0)
            throw new ArgumentException($"{Name} has no container {view}");

        var container = new Container(this, view, capacity);
        _containers.Add(view, container);
        HasChanged = true;
        TellSelf(ServerMessages.ContainerCreated(container));
        return container;
    }

    /// <summary>Data of a feature about this role. It is saved.</summary>
    public T Notes<T>() where T : class, new() => Pages.Of<T>();

    /// <summary>As <see cref="Notes{T}"/>, but lost when the server stops: for short-lived data, such as the state of a fight.</summary>
    public T State<T>() where T : class, new()
    {
        if (!_states.TryGetValue(typeof(T), out object? state))
            _states.Add(typeof(T), state = new T());
        return (T)state;
    }

    /// <summary>Moves the player to a scene; without a place, to the scene's start.</summary>
    public void GoTo(Scene scene, Place? place = null)
    {
        RememberWay(scene);
        if (Scene is not null)
        {
            LeaveScene();
            _session?.Send(ServerMessages.ExitScene());
        }
        Enter(scene, place ?? scene.FindRoom(scene.Start));
    }

    /// <summary>Moves the player to another one. If that one takes part in a run, the run decides how he joins it.</summary>
    public void Follow(Player other)
    {
        if (other.Scene is not { } scene)
            return;
        if (scene.Run is { } run && scene != Scene)
            run.Follow(this, other);
        else
            GoTo(scene, scene.FindRoom(other.Place));
    }

    /// <summary>Whether he is in a scene, so that others can meet him. The scene of a traveller is opened for this if need be.</summary>
    internal bool Appears()
    {
        if (Traveller is { } row)
            World.Scene(row.Scene);
        return Scene is not null;
    }

    /// <summary>Lets a traveller return to his usual way.</summary>
    internal void Wander()
    {
        if (Traveller is { } row && World.Scene(row.Scene) is { } home)
            Walker.Settle(World, home, row);
    }

    /// <summary>
    /// Makes a copy of the role with the same looks, equipment and strength, which the server steers: see <see cref="Warrior"/>.
    /// </summary>
    public Player CreateDouble()
    {
        var other = new Player(World, new NewRole(Slot, Name, Job, Sex));
        other.Begin();
        SavedRole.Of(this).Restore(other, static _ => { });
        World.Features.Arrive(other);
        other.Rise();
        return other;
    }

    /// <summary>Sets his attributes, until they are next counted.</summary>
    public void Strengthen(Might might) => _might = might;

    /// <summary>Sends the player back to the list of his roles.</summary>
    public void LeaveWorld() => _session?.ChangeRole();

    /// <summary>A client has chosen the role: it enters the world where it left.</summary>
    internal void Join(Session player)
    {
        _session = player;
        if (World.Features.Prologue(this, player.Account!.Roles))
            return;
        Scene scene = Home ?? World.FirstScene;
        Enter(scene, scene.FindRoom(Home is null ? scene.Start : Place));
    }

    /// <summary>Returns to where he was before the run. Works for roles that are offline, too.</summary>
    public void GoBack()
    {
        if (WayBack is not { } way)
            return;
        if (Scene is null)
            Settle(way.Scene, way.Place);
        else
            GoTo(way.Scene, way.Scene.FindRoom(way.Place));
    }

    /// <summary>Sets where the role enters the world the next time it is played.</summary>
    internal void Settle(Scene scene, Place place)
    {
        RememberWay(scene);
        Home = scene;
        Head(place, place);
        HasChanged = true;
    }

    /// <summary>The client has stopped playing the role.</summary>
    internal void Quit()
    {
        if (Scene is not null)
            World.Features.Leave(this);
        LeaveScene();
        _session = null;
        HasChanged = true;
    }

    /// <summary>The client has loaded the scene: tells it what has changed there meanwhile, and who is there.</summary>
    internal void SeeOthers()
    {
        if (Scene is null || SeesOthers)
            return;
        SeesOthers = true;
        LookAround();
        foreach ((string name, _) in Scene.Properties.Except(_entered).ToArray())
            TellSelf(ServerMessages.Property(Scene, name));
        foreach (Record record in Scene.Records)
            TellSelf(ServerMessages.RecordRows(Scene, record, 0, record.Count));
        foreach (Body body in Scene.Bodies)
        {
            if (body != this)
                TellSelf(ServerMessages.Added(body));
        }
    }

    /// <summary>The client has begun to walk. It shows this already, so only the others are told.</summary>
    internal void ReportMove(Place from, Place to)
    {
        Head(from, to);
        Scene?.TellOthers(this, ServerMessages.Moving(this));
    }

    /// <summary>The client has stopped. It shows this already, so only the others are told.</summary>
    internal void ReportStop(Place place)
    {
        Head(place, place);
        Scene?.TellOthers(this, ServerMessages.Location(this));
    }

    /// <summary>Sends a message to this player's client only, if he is in the world.</summary>
    internal void TellSelf(byte[] message)
    {
        Heard++;
        if (Scene is not null)
            _session?.Send(message);
    }

    internal override void Tell(byte[] message)
    {
        TellSelf(message);
        Scene?.TellOthers(this, message);
    }

    internal override void TellOfRecords(byte[] message) => TellSelf(message);

    private protected override void OnStruck(Fighter by)
    {
        Fighting.Engage(this);

        // Travellers don't attack anybody, but they defend themselves.
        if (Traveller is not null && Mind is not Warrior && !IsDead)
            Rival.Begin(this, by);
    }

    private protected override void OnDied(Fighter? by) => Deaths.Fall(this, by);

    private protected override void OnChanged(string name)
    {
        HasChanged = true;
        if (Scene is not null)
            World.Features.Changed(this, name);
    }

    /// <summary>Clients need these in this order: the role with its properties, then its records, then its containers.</summary>
    private void Enter(Scene scene, Place place)
    {
        Home = scene;
        _entered = [.. scene.Properties];
        _session?.Send(ServerMessages.EntryScene(scene, this));
        scene.Add(this, place);
        TellSelf(ServerMessages.Added(this));
        TellAllRows();
        foreach (Container container in _containers.Values)
            container.TellAll();
    }

    /// <summary>Ends the current run for him before the next one begins, so that it doesn't take away what that one gives.</summary>
    internal void Leave(Run? next)
    {
        (Run? before, _part) = (_part, next);
        if (before != next)
            before?.OnLeave(this);
    }

    private void RememberWay(Scene next)
    {
        Leave(next.Run);
        if (next.Run is null)
            WayBack = null;
        else if (Home?.Run is null)
            WayBack = Home is null ? (World.FirstScene, World.FirstScene.Start) : (Home, Place);
    }

    private void LeaveScene()
    {
        if (Scene is null)
            return;
        Head(Place, Place);
        SeesOthers = WatchesFilm = false;
        Scene.Remove(this);
    }
}
