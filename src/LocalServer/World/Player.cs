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

/// <summary>A role of an account. It stays, with all it has, while nobody plays it.</summary>
public sealed class Player : Fighter
{
    private const int FirstNation = 1;
    private const int FirstHP = 1000;

    /// <summary>Metres a second.</summary>
    public const float SpeedOnFoot = 8;

    private const float AStep = 0.5f;

    private static readonly TimeSpan s_welcome = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan s_filmBegins = TimeSpan.FromSeconds(3);

    // What the list of roles shows of this one, by the names it uses there.
    private static readonly string[] s_shown =
    [
        ObjPropDefine.PropLevel, ObjPropDefine.PropNation, ObjPropDefine.PropCloth, ObjPropDefine.PropWeapon, ObjPropDefine.MarkerSkinID,
    ];

    private readonly SortedDictionary<int, Container> _containers = [];
    private readonly Dictionary<Type, object> _states = [];

    private Session? _session;
    private Might _might;

    /// <summary>Where he stood when he saw the scene, and how long that counts.</summary>
    private (Place Place, TimeSpan End) _arrival;

    private TimeSpan _filmBegan;

    /// <summary>In what he takes part.</summary>
    private Run? _part;

    /// <summary>What the scene was like when he was sent there. It may change while his client loads it.</summary>
    private KeyValuePair<string, object>[] _entered = [];

    /// <param name="traveller">For a role that nobody ever plays: how he is.</param>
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

    /// <summary>Draws what his things have that others of their kind don't.</summary>
    internal Random Luck { get; set; } = Random.Shared;

    /// <summary>The role's place in the account's list, from 0 to 3.</summary>
    public int Slot { get; }

    public string Name { get; private set; }

    /// <summary>Tells the role from all others for good, whatever it is called.</summary>
    public long Uid => long.Parse(Get(ObjPropDefine.PropUid, ""), CultureInfo.InvariantCulture);

    /// <summary>For one whom the server steers: how he is. Null for the players' own roles.</summary>
    public Traveller? Traveller { get; }

    /// <summary>Whether somebody sits before a screen and plays the role at the moment.</summary>
    public bool IsPlayed => _session is not null;

    /// <summary>Whether he can answer at the moment: a player sits there, or the server steers him.</summary>
    public bool IsHere => IsPlayed || Traveller is not null;

    /// <summary>The login string with which he has come, as if to another server; empty for one who has come by the usual door.</summary>
    internal string Ticket { get; set; } = "";

    /// <summary>He is there with a ticket, and has to be sent back to this server.</summary>
    internal bool IsAway => Ticket.Length > 0;

    /// <summary>How many messages he has been sent.</summary>
    public int Heard { get; private set; }

    /// <summary>The player has given it up, and can still change his mind.</summary>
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

    /// <summary>The name of his guild; empty without one.</summary>
    public string Guild => Get(ObjPropDefine.PropGuildName, "");

    /// <summary>How strong he is in all, as the game shows it.</summary>
    public int Power => Get(ObjPropDefine.PropBattleAbility, 0);

    /// <summary>The scene in which the role is, or was when it left the world; null before it has entered any.</summary>
    internal Scene? Home { get; private set; }

    public override Might Might => _might;

    internal override Player Credited => (Mind as Warrior)?.Captain ?? this;

    /// <summary>Whom he has struck by his own hand, and when. A partner counts as his player.</summary>
    internal (Fighter? At, TimeSpan Time) LastBlow { get; set; }

    public IReadOnlyCollection<Container> Containers => _containers.Values;

    internal Notes Pages { get; } = new();

    /// <summary>
    /// Whether anything may have changed since the role was saved, while nobody plays it. Whoever opens a page is taken to write on it.
    /// </summary>
    internal bool HasChanged
    {
        get => field || Pages.WasOpened;
        set => field = Pages.WasOpened = value;
    } = true;

    /// <summary>The keys of the rows with which new roles begin, by the names of their tables.</summary>
    internal Dictionary<string, string[]> Beginnings { get; private set; } = [];

    /// <summary>While he takes part in a <see cref="Run"/>: where he came from.</summary>
    internal (Scene Scene, Place Place)? WayBack { get; private set; }

    /// <summary>The role in short, for the choice between roles.</summary>
    internal string Summary => string.Join(';',
    [
        $"Sex,{Sex}", $"Job,{Job}",
        .. Properties.Where(property => s_shown.Contains(property.Key)).Select(property => $"{property.Key},{property.Value}"),
    ]);

    /// <summary>Whether the client has loaded the scene, and so hears of everybody else in it.</summary>
    internal bool SeesOthers { get; private set; }

    /// <summary>A film has the player's eyes and hands, until his client says that it is over, or he acts again, or leaves.</summary>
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
    /// He does something that nobody does in a film. The strokes with which he has just won are still on their way as it begins.
    /// </summary>
    internal void ActInFilm()
    {
        if (ServerLoop.Now > _filmBegan + s_filmBegins)
            WatchesFilm = false;
    }

    /// <summary>No enemy minds the player now, or a traveller who goes his own ways.</summary>
    internal bool IsLeftAlone => IsPlayed ? !SeesOthers || WatchesFilm : Mind is not Warrior;

    /// <summary>
    /// Who has just come into a scene, or risen in it, sees first where he is, and no enemy begins with him: until he takes a step or
    /// fights, and not for long.
    /// </summary>
    public bool LooksAround => ServerLoop.Now < _arrival.End && Scene?.Run is null && Place.DistanceTo(_arrival.Place) < AStep
        && Get(ObjPropDefine.PropFightState, 0) == 0;

    internal void LookAround() => _arrival = (Place, ServerLoop.Now + s_welcome);

    /// <summary>Sends a custom message. Numbers, texts, <see cref="WideStr"/>, identities, bools and enumerations may go in.</summary>
    public void Send(int message, params object[] values)
    {
        if (Traveller is null)
            TellSelf(ServerMessages.Custom(message, values));
        else
            World.Features.Habits.Hear(this, message, values);
    }

    /// <summary>Asks the server for something, as the client of a player does.</summary>
    public void Ask(CustomHeader message, params object[] values) =>
        World.Features.Receive(this, [(int)message, .. values.Select(WireValue.Read)]);

    /// <summary>Gives a new role what it owns from the start.</summary>
    internal void Begin()
    {
        World.Features.Begin(this);
        Beginnings = AllRecords
            .Where(static record => record.Count > 0)
            .ToDictionary(static record => record.Name, static record => record.Rows.Select(static row => $"{row[0]}").ToArray());
    }

    /// <summary>Only the world knows whether a name is free: see <see cref="GameWorld.Rename"/>.</summary>
    internal void Rename(string name)
    {
        Name = name;
        Set(ObjPropDefine.PropName, name);
    }

    /// <summary>The container that the client shows as that view. The first call makes it and so must tell its capacity.</summary>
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

    /// <summary>A feature's page about this role, which is saved with it: a class with properties.</summary>
    public T Notes<T>() where T : class, new() => Pages.Of<T>();

    /// <summary>The same for what may be forgotten with the server, such as what goes on in a fight.</summary>
    public T State<T>() where T : class, new()
    {
        if (!_states.TryGetValue(typeof(T), out object? state))
            _states.Add(typeof(T), state = new T());
        return (T)state;
    }

    /// <summary>Brings the player into a scene, at its start unless a place is given.</summary>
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

    /// <summary>Goes to somebody, wherever he is. Where he takes part in something, the player joins him.</summary>
    public void Follow(Player other)
    {
        if (other.Scene is not { } scene)
            return;
        if (scene.Run is { } run && scene != Scene)
            run.Follow(this, other);
        else
            GoTo(scene, scene.FindRoom(other.Place));
    }

    /// <summary>Whether others can meet him now. A traveller may live in a scene that nobody has seen yet: then he appears there.</summary>
    internal bool Appears()
    {
        if (Traveller is { } row)
            World.Scene(row.Scene);
        return Scene is not null;
    }

    /// <summary>A traveller goes his own ways again.</summary>
    internal void Wander()
    {
        if (Traveller is { } row && World.Scene(row.Scene) is { } home)
            Walker.Settle(World, home, row);
    }

    /// <summary>
    /// Another one who looks like him, has what he has and is as strong, for the server to steer: see <see cref="Warrior"/>.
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

    /// <summary>He fights like this from now on, until his attributes are counted again.</summary>
    public void Strengthen(Might might) => _might = might;

    /// <summary>Sends the player back to the choice of a role.</summary>
    public void LeaveWorld() => _session?.ChangeRole();

    /// <summary>A client begins to play the role, where it was left.</summary>
    internal void Join(Session player)
    {
        _session = player;
        if (World.Features.Prologue(this, player.Account!.Roles))
            return;
        Scene scene = Home ?? World.FirstScene;
        Enter(scene, scene.FindRoom(Home is null ? scene.Start : Place));
    }

    /// <summary>Back to where he was before a run; also while he is away.</summary>
    public void GoBack()
    {
        if (WayBack is not { } way)
            return;
        if (Scene is null)
            Settle(way.Scene, way.Place);
        else
            GoTo(way.Scene, way.Scene.FindRoom(way.Place));
    }

    /// <summary>Lets the role enter the world there when it is played.</summary>
    internal void Settle(Scene scene, Place place)
    {
        RememberWay(scene);
        Home = scene;
        Head(place, place);
        HasChanged = true;
    }

    /// <summary>The client stops playing the role.</summary>
    internal void Quit()
    {
        if (Scene is not null)
            World.Features.Leave(this);
        LeaveScene();
        _session = null;
        HasChanged = true;
    }

    /// <summary>The client has loaded the scene and now hears of all who are there.</summary>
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

    /// <summary>The client has set out, and already shows it.</summary>
    internal void ReportMove(Place from, Place to)
    {
        Head(from, to);
        Scene?.TellOthers(this, ServerMessages.Moving(this));
    }

    /// <summary>The client has stopped, and already shows it.</summary>
    internal void ReportStop(Place place)
    {
        Head(place, place);
        Scene?.TellOthers(this, ServerMessages.Location(this));
    }

    /// <summary>Sends to this player's client alone, if it is in the world.</summary>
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

        // Travellers go their ways in peace, but they aren't defenceless.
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

    /// <summary>Clients build on this order: the role with its properties, then its records, then what it carries.</summary>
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

    /// <summary>What he takes part in ends for him before the next run gives him anything.</summary>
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
