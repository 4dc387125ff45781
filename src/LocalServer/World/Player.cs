using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Teams;
using Orrin.LocalServer.Login;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.Saving;

namespace Orrin.LocalServer.World;

/// <summary>A role: a player's, online or not, or one that the server steers, such as a traveller's.</summary>
public sealed class Player : Fighter
{
    private const int DefaultNation = 1;
    private const int StartHP = 1000;

    /// <summary>In metres per second.</summary>
    public const float SpeedOnFoot = 8;

    /// <summary>A role that has moved less than this, in metres, still counts as standing.</summary>
    private const float StepDistance = 0.5f;

    private static readonly TimeSpan s_spawnProtectionTime = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan s_cutsceneStartDuration = TimeSpan.FromSeconds(3);

    // The properties that the list of roles shows at the login.
    private static readonly string[] s_summaryProperties =
    [
        ObjPropDefine.PropLevel, ObjPropDefine.PropNation, ObjPropDefine.PropCloth, ObjPropDefine.PropWeapon, ObjPropDefine.MarkerSkinID,
    ];

    private readonly SortedDictionary<int, Container> _containers = [];
    private readonly Dictionary<Type, object> _states = [];

    private Session? _session;
    private CombatStats _stats;

    /// <summary>Where the role is protected, and until when.</summary>
    private (Position Position, TimeSpan End) _spawnProtection;

    private TimeSpan _cutsceneStart;

    /// <summary>The run in which the role takes part.</summary>
    private Run? _run;

    /// <summary>The scene's properties when the client was sent there. They may change while it loads the scene.</summary>
    private KeyValuePair<string, object>[] _sceneProperties = [];

    /// <param name="traveller">The traveller whom the role belongs to; null for a player's role.</param>
    internal Player(GameWorld world, NewRole role, Traveller? traveller = null) : base(world)
    {
        Traveller = traveller;
        Set(ObjPropDefine.PropUid, $"{traveller?.Id ?? Random.Shared.NextInt64(int.MaxValue, long.MaxValue)}");
        Slot = role.Slot;
        Name = role.Name;
        Career = role.Career;
        Sex = role.Sex;
        Set(ObjPropDefine.PropType, EntityKind.Player);
        Set(ObjPropDefine.PropName, role.Name);
        Set(ObjPropDefine.PropResource, world.Tables.Get<RoleInfoData>().GetModelInfo(role.Career, role.Sex)?.Id ?? "");
        Set(ObjPropDefine.PropNation, DefaultNation);
        Set(ObjPropDefine.PropLevel, 1);
        Set(ObjPropDefine.PropHP, StartHP);
        Set(ObjPropDefine.PropMaxHP, StartHP);
        Set(ObjPropDefine.PropMoveSpeed, SpeedOnFoot);
    }

    /// <summary>Makes random choices, such as the extra attributes of new equipment.</summary>
    internal Random Random { get; set; } = Random.Shared;

    /// <summary>The role's slot in the account's list, from 0 to 3.</summary>
    public int Slot { get; }

    public string Name { get; private set; }

    /// <summary>Identifies the role for good, also after it was renamed.</summary>
    public long Uid => long.Parse(Get(ObjPropDefine.PropUid, ""), CultureInfo.InvariantCulture);

    /// <summary>The traveller whom the role belongs to; null for a player's role.</summary>
    public Traveller? Traveller { get; }

    /// <summary>Whether a player is online with this role.</summary>
    public bool IsOnline => _session is not null;

    /// <summary>Whether the role can answer requests: a player is online, or it is a traveller's.</summary>
    public bool CanAnswer => IsOnline || Traveller is not null;

    /// <summary>The login string with which the role came to the server for battles between servers; empty after a usual login.</summary>
    internal string Ticket { get; set; } = "";

    /// <summary>Whether the role is on the server for battles between servers.</summary>
    internal bool IsOnFightServer => Ticket.Length > 0;

    /// <summary>Counts the calls of <see cref="SendToClient"/>, also while no client is there.</summary>
    public int SentMessageCount { get; private set; }

    /// <summary>Whether the player has deleted the role. It can still be restored.</summary>
    public bool IsDeleted
    {
        get;
        set
        {
            field = value;
            HasChanged = true;
        }
    }

    public int Career { get; }

    public int Sex { get; }

    public int Nation => Get(ObjPropDefine.PropNation, 0);

    /// <summary>The name of the role's guild; empty if it has none.</summary>
    public string Guild => Get(ObjPropDefine.PropGuildName, "");

    /// <summary>The power that the game shows.</summary>
    public int Power => Get(ObjPropDefine.PropBattleAbility, 0);

    /// <summary>The scene of the role, also while it is offline; null if it was never in any.</summary>
    internal Scene? LastScene { get; private set; }

    public override CombatStats Stats => _stats;

    internal override Player CreditedPlayer => (Controller as CombatController)?.Captain ?? this;

    /// <summary>The last fighter that the role itself has attacked, or the player for whom that one fights, and when.</summary>
    internal (Fighter? Target, TimeSpan Time) LastAttack { get; set; }

    public IReadOnlyCollection<Container> Containers => _containers.Values;

    internal Notes SavedNotes { get; } = new();

    /// <summary>
    /// Whether the role may have changed since it was last saved. Data that was handed out for writing counts as changed. Roles that are
    /// online are saved in any case.
    /// </summary>
    internal bool HasChanged
    {
        get => field || SavedNotes.WasOpened;
        set => field = SavedNotes.WasOpened = value;
    } = true;

    /// <summary>
    /// The keys of the rows that new roles get, by the name of the record. Tells which ones an old role still lacks after an update.
    /// </summary>
    internal Dictionary<string, string[]> InitialRows { get; private set; } = [];

    /// <summary>Where the role returns after the current <see cref="Run"/>.</summary>
    internal (Scene Scene, Position Position)? ReturnPoint { get; private set; }

    /// <summary>What the list of roles shows at the login.</summary>
    internal string Summary => string.Join(';',
    [
        $"Sex,{Sex}", $"Job,{Career}",
        .. Properties.Where(property => s_summaryProperties.Contains(property.Key)).Select(property => $"{property.Key},{property.Value}"),
    ]);

    /// <summary>Whether the client has loaded the scene. It only gets the other entities there after that.</summary>
    internal bool HasLoadedScene { get; private set; }

    /// <summary>Whether the client shows a cutscene, during which monsters don't attack the role.</summary>
    internal bool WatchesCutscene
    {
        get;
        set
        {
            field = value;
            _cutsceneStart = ServerLoop.Now;
        }
    }

    /// <summary>
    /// Called when the player uses a skill. The cutscene must be over then, except in its first seconds, when skills from the previous
    /// fight still arrive.
    /// </summary>
    internal void EndCutsceneByAction()
    {
        if (ServerLoop.Now > _cutsceneStart + s_cutsceneStartDuration)
            WatchesCutscene = false;
    }

    /// <summary>
    /// Whether monsters leave the role alone because its client still loads the scene or shows a cutscene, or because it is a traveller who
    /// doesn't fight.
    /// </summary>
    internal bool IsUntargetable => IsOnline ? !HasLoadedScene || WatchesCutscene : Controller is not CombatController;

    /// <summary>
    /// Whether monsters leave the role alone because it has just entered the scene or was revived. The player can look around for some
    /// seconds, as long as the role stands still and doesn't fight. There is no such protection in runs.
    /// </summary>
    public bool HasSpawnProtection => ServerLoop.Now < _spawnProtection.End && Scene?.Run is null
        && Position.DistanceTo(_spawnProtection.Position) < StepDistance
        && Get(ObjPropDefine.PropFightState, 0) == 0;

    internal void StartSpawnProtection() => _spawnProtection = (Position, ServerLoop.Now + s_spawnProtectionTime);

    /// <summary>Sends a custom message. Values may be numbers, texts, <see cref="WideStr"/>, object ids, bools and enumerations.</summary>
    public void Send(int message, params object[] values)
    {
        if (Traveller is null)
            SendToClient(ServerMessages.Custom(message, values));
        else
            World.Features.Travellers.Handle(this, message, values);
    }

    /// <summary>Makes a request to the server, as a client does.</summary>
    public void Request(CustomHeader message, params object[] values) =>
        World.Features.HandleRequest(this, [(int)message, .. values.Select(WireValue.Read)]);

    /// <summary>Gives a new role its first items, money and so on.</summary>
    internal void Initialize()
    {
        World.Features.InitializeRole(this);
        InitialRows = AllRecords
            .Where(static record => record.Count > 0)
            .ToDictionary(static record => record.Name, static record => record.Rows.Select(static row => $"{row[0]}").ToArray());
    }

    /// <summary>Only called by <see cref="GameWorld.Rename"/>, which checks that the name is free.</summary>
    internal void Rename(string name)
    {
        Name = name;
        Set(ObjPropDefine.PropName, name);
    }

    /// <summary>The container with this view number. It is made at the first call, which must give its capacity.</summary>
    public Container Container(int view, int capacity = 0)
    {
        if (_containers.TryGetValue(view, out Container? existing))
            return existing;
        if (capacity <= 0)
            throw new ArgumentException($"{Name} has no container {view}");

        var container = new Container(this, view, capacity);
        _containers.Add(view, container);
        HasChanged = true;
        SendToClient(ServerMessages.ContainerCreated(container));
        return container;
    }

    /// <summary>Data of a feature about this role. It is saved.</summary>
    public T Notes<T>() where T : class, new() => SavedNotes.Of<T>();

    /// <summary>As <see cref="Notes{T}"/>, but lost when the server stops: for short-lived data, such as the state of a fight.</summary>
    public T State<T>() where T : class, new()
    {
        if (!_states.TryGetValue(typeof(T), out object? state))
            _states.Add(typeof(T), state = new T());
        return (T)state;
    }

    /// <summary>Moves the player to a scene; without a position, to the scene's start.</summary>
    public void GoTo(Scene scene, Position? position = null)
    {
        RememberReturnPoint(scene);
        if (Scene is not null)
        {
            LeaveScene();
            _session?.Send(ServerMessages.ExitScene());
        }
        Enter(scene, position ?? scene.FindFreePosition(scene.Start));
    }

    /// <summary>Moves the player to another player. If that player is in another run, the run decides how this one joins it.</summary>
    public void GoToPlayer(Player other)
    {
        if (other.Scene is not { } scene)
            return;
        if (scene.Run is { } run && scene != Scene)
            run.JoinMember(this, other);
        else
            GoTo(scene, scene.FindFreePosition(other.Position));
    }

    /// <summary>
    /// Whether the role is in a scene, so that others can meet it. The scene of a traveller is loaded for this if necessary.
    /// </summary>
    internal bool EnsureInScene()
    {
        if (Traveller is { } row)
            World.Scene(row.Scene);
        return Scene is not null;
    }

    /// <summary>Lets a traveller return to the usual route, or to the captain of the team.</summary>
    public void ReturnToRoute()
    {
        if (Traveller is not { } row)
            return;
        if (Teams.Of(this) is { } team)
            TeammateController.TakeOver(this, () => team.Captain);
        else if (World.Scene(row.Scene) is { } home)
        {
            // Nothing steers a traveller who only stands there.
            Controller = null;
            Set(ObjPropDefine.PropActivatedRide, row.Mount);
            Walker.Spawn(World, home, row);
        }
    }

    /// <summary>Makes a copy of the role with the same looks and equipment, for a <see cref="CombatController"/> to steer.</summary>
    public Player CreateCopy()
    {
        var copy = new Player(World, new NewRole(Slot, Name, Career, Sex));
        copy.Initialize();
        SavedRole.Of(this).Restore(copy, static _ => { });
        World.Features.EnterWorld(copy);
        copy.Revive();
        return copy;
    }

    /// <summary>Sets the role's attributes, until they are next recalculated.</summary>
    public void SetStats(CombatStats stats) => _stats = stats;

    /// <summary>Sends the player back to the list of roles.</summary>
    public void ReturnToRoleList() => _session?.ChangeRole();

    /// <summary>Called when a client starts to play the role, to let it enter the world.</summary>
    internal void EnterWorld(Session session)
    {
        _session = session;
        if (World.Features.TryStartFirstBattle(this, session.Account!.Roles))
            return;
        Scene scene = LastScene ?? World.FirstScene;
        Enter(scene, scene.FindFreePosition(LastScene is null ? scene.Start : Position));
    }

    /// <summary>Leaves the run for the <see cref="ReturnPoint"/>. Works for roles that are offline, too.</summary>
    public void ReturnFromRun()
    {
        if (ReturnPoint is not { } returnPoint)
            return;
        if (Scene is null)
            SetEntryPoint(returnPoint.Scene, returnPoint.Position);
        else
            GoTo(returnPoint.Scene, returnPoint.Scene.FindFreePosition(returnPoint.Position));
    }

    /// <summary>Sets where the role enters the world the next time it is played.</summary>
    internal void SetEntryPoint(Scene scene, Position position)
    {
        RememberReturnPoint(scene);
        LastScene = scene;
        SetMovement(position, position);
        HasChanged = true;
    }

    /// <summary>Called when the client stops playing the role.</summary>
    internal void Quit()
    {
        if (Scene is not null)
            World.Features.LeaveWorld(this);
        LeaveScene();
        _session = null;
        HasChanged = true;
    }

    /// <summary>Called when the client has loaded the scene, to send what it doesn't know of it yet.</summary>
    internal void FinishLoadingScene()
    {
        if (Scene is null || HasLoadedScene)
            return;
        HasLoadedScene = true;
        StartSpawnProtection();
        foreach ((string name, _) in Scene.Properties.Except(_sceneProperties).ToArray())
            SendToClient(ServerMessages.Property(Scene, name));
        foreach (Record record in Scene.Records)
            SendToClient(ServerMessages.RecordRows(Scene, record, 0, record.Count));
        foreach (Entity entity in Scene.Entities)
        {
            if (entity != this)
                SendToClient(ServerMessages.Added(entity));
        }
    }

    /// <summary>The role moves. Its client shows this already, so only the others are told.</summary>
    internal void ReportMove(Position from, Position to)
    {
        SetMovement(from, to);
        Scene?.BroadcastExcept(this, ServerMessages.Moving(this));
    }

    /// <summary>The role has stopped. Its client shows this already, so only the others are told.</summary>
    internal void ReportStop(Position position)
    {
        SetMovement(position, position);
        Scene?.BroadcastExcept(this, ServerMessages.Location(this));
    }

    /// <summary>Sends a message to this player's client only, if the role is in the world.</summary>
    internal void SendToClient(byte[] message)
    {
        SentMessageCount++;
        if (Scene is not null)
            _session?.Send(message);
    }

    internal override void Broadcast(byte[] message)
    {
        SendToClient(message);
        Scene?.BroadcastExcept(this, message);
    }

    internal override void BroadcastRecordChange(byte[] message) => SendToClient(message);

    private protected override void OnAttacked(Fighter attacker)
    {
        Fighting.EnterCombat(this);

        // A traveller who is attacked fights back.
        if (Traveller is not null && Controller is not CombatController && !IsDead)
            RivalController.TakeOver(this, attacker);
    }

    private protected override void OnDied(Fighter? attacker) => Deaths.HandleDeath(this, attacker);

    private protected override void OnChanged(string name)
    {
        HasChanged = true;
        if (Scene is not null)
            World.Features.Changed(this, name);
    }

    /// <summary>Clients need these in this order: the role with its properties, then its records, then its containers.</summary>
    private void Enter(Scene scene, Position position)
    {
        LastScene = scene;
        _sceneProperties = [.. scene.Properties];
        _session?.Send(ServerMessages.EntryScene(scene, this));
        scene.Add(this, position);
        SendToClient(ServerMessages.Added(this));
        SendRecords();
        foreach (Container container in _containers.Values)
            container.SendAll();
    }

    /// <summary>
    /// Lets the role leave its current run before it enters the next one. Otherwise leaving could take away what the next run gives.
    /// </summary>
    internal void SwitchRun(Run? next)
    {
        (Run? previous, _run) = (_run, next);
        if (previous != next)
            previous?.OnLeave(this);
    }

    private void RememberReturnPoint(Scene next)
    {
        SwitchRun(next.Run);
        if (next.Run is null)
            ReturnPoint = null;
        else if (LastScene?.Run is null)
            ReturnPoint = LastScene is null ? (World.FirstScene, World.FirstScene.Start) : (LastScene, Position);
    }

    private void LeaveScene()
    {
        if (Scene is null)
            return;
        SetMovement(Position, Position);
        HasLoadedScene = WatchesCutscene = false;
        Scene.Remove(this);
    }
}
