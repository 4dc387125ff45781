using System.Globalization;
using System.IO;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;
using Orrin.LocalServer.Login;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>The scenes, the roles and the calendar of the game. Only the server's thread may use it.</summary>
public sealed class GameWorld
{
    // The upper half of the ids of entities. Those of containers have 0 there.
    private const uint IdHighPart = 1;

    private static readonly TimeSpan s_maxClockCorrection = TimeSpan.FromDays(1);

    private readonly Dictionary<int, Scene> _scenes = [];

    /// <summary>All roles by name. Names are unique, and upper and lower case don't matter.</summary>
    private readonly Dictionary<string, Player> _roles = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Names that roles have given up since the server's start, with their latest owner.</summary>
    private readonly Dictionary<string, Player> _formerNames = new(StringComparer.OrdinalIgnoreCase);

    private readonly Dictionary<long, Player> _rolesByUid = [];

    /// <summary>The copies of scenes that were made for a <see cref="Run"/>.</summary>
    private readonly List<Scene> _sceneCopies = [];

    private readonly Dictionary<int, Roads> _roads = [];
    private readonly ServerLoop _loop;
    private readonly Clock _clock;
    private readonly ILookup<int, Inhabitant> _inhabitants;
    private uint _lastSerial;

    /// <summary>If the computer's clock was set back: all daily actions that were due before this time have already run.</summary>
    private DateTimeOffset _dailyActionsDoneUntil;

    internal GameWorld(ServerLoop loop, string content)
    {
        (_loop, _clock) = (loop, new Clock(loop, CatchUpAfterSleep));
        Tables = new TableSource(content);
        Rules = new TableSource(Path.Combine(content, "Server"));
        _inhabitants = Rules.Get<Townsfolk>().GetAll().Concat<Inhabitant>(Rules.Get<Travellers>().GetAll())
            .ToLookup(inhabitant => inhabitant.Scene);
    }

    /// <summary>The game's tables, which clients read too.</summary>
    public TableSource Tables { get; }

    /// <summary>The tables that only the server reads, for example monsters, skills and the inhabitants of the scenes.</summary>
    public TableSource Rules { get; }

    /// <summary>
    /// The calendar time, for days and appointments. For short times use <see cref="After"/>, which ignores the calendar.
    /// </summary>
    public DateTimeOffset Now => _clock.Now;

    /// <summary><see cref="Now"/> in seconds since 1970, as clients count it.</summary>
    public long UnixTime => Now.ToUnixTimeSeconds();

    /// <summary>
    /// Limits a saved time to what is possible. If the computer's clock was wrong by days when the time was saved, the player would have to
    /// wait for days.
    /// </summary>
    /// <param name="maxWait">The longest possible wait in seconds; 0 for times in the past.</param>
    internal long ClampTime(long time, long maxWait = 0) => Math.Min(time, UnixTime + maxWait);

    /// <summary>The number of the day. Every day whose number can be divided by seven begins a week.</summary>
    public int Today => DateOnly.FromDateTime(Now.DateTime).DayNumber;

    /// <summary>The number of the week. Weeks begin on Monday.</summary>
    public int Week => WeekOf(Today);

    /// <summary>The scene in which new roles begin, or arrive after the first battle.</summary>
    public Scene FirstScene =>
        Scene(Constant("NewComerScene")) ?? throw new InvalidOperationException("The scene of new roles is missing.");

    /// <summary>The roles that are being played at the moment.</summary>
    public IReadOnlyList<Player> Players => [.. AllScenes.SelectMany(scene => scene.Players)];

    /// <summary>The roles of players, online or not, and travellers. Deleted roles are left out.</summary>
    public IEnumerable<Player> Roles => _roles.Values.Where(static role => !role.IsDeleted);

    /// <inheritdoc cref="ServerOptions.ShowsCutscenes"/>
    public bool ShowsCutscenes { get; init; } = true;

    /// <inheritdoc cref="ServerOptions.StartsInFirstBattle"/>
    public bool StartsInFirstBattle { get; init; } = true;

    /// <inheritdoc cref="ServerOptions.AllowsChatCommands"/>
    public bool AllowsChatCommands { get; init; } = true;

    public FeatureTable Features { get; internal set; } = null!;

    /// <summary>The address of this server's own web pages.</summary>
    internal string WebAddress { get; set; } = "";

    /// <summary>The address of the server for battles between servers.</summary>
    internal string FightAddress { get; set; } = "";

    /// <summary>
    /// The players who may sign in to the server for battles between servers, by their login strings. The action runs before the role
    /// enters.
    /// </summary>
    internal Dictionary<string, (Player Role, Action Enter)> Tickets { get; } = [];

    internal Notes SavedNotes { get; } = new();

    /// <summary>Daily actions have been run up to this time; null in a new world.</summary>
    internal DateTimeOffset? LastDailyAction { get; set; }

    internal Descriptions Descriptions { get; } = new();

    private IEnumerable<Scene> AllScenes => _scenes.Values.Concat(_sceneCopies);

    internal static int WeekOf(int day) => day / 7;

    /// <summary>A whole number of the game's constants; 0 if there is none with this name.</summary>
    public int Constant(string name)
        => int.TryParse(Tables.Get<GameConfigData>().GetTemplate(name)?.Value, CultureInfo.InvariantCulture, out int value) ? value : 0;

    /// <summary>A named position of the table "TargetPosition", which quests and links use too.</summary>
    public Position PositionOf(string name)
        => Tables.Get<TargetPositionData>().GetTemplate(name) is { position: var point }
            ? new Position(point.X, point.Y, point.Z, 0)
            : throw new KeyNotFoundException($"There is no position {name}.");

    /// <summary>Data of a feature about the world. It is saved.</summary>
    public T Notes<T>() where T : class, new() => SavedNotes.Of<T>();

    /// <summary>The role with this name, online or not. It can be changed in both cases.</summary>
    public Player? Role(string name) => _roles.GetValueOrDefault(name) is { IsDeleted: false } role ? role : null;

    /// <summary>The role that asked something under this name. Answers repeat the name, which may have changed since.</summary>
    public Player? Asker(string name) => Role(name) ?? (_formerNames.GetValueOrDefault(name) is { IsDeleted: false } role ? role : null);

    public Player? Role(long uid) => RoleOrDeleted(uid) is { IsDeleted: false } role ? role : null;

    /// <summary>As <see cref="Role(long)"/>, but also finds deleted roles, which can still be restored.</summary>
    internal Player? RoleOrDeleted(long uid) => _rolesByUid.GetValueOrDefault(uid);

    /// <summary>Renames a role. False if the name is taken or not allowed.</summary>
    public bool Rename(Player role, string name)
    {
        if (!new NewRole(role.Slot, name, role.Career, role.Sex).IsValid(Constant("NameLength"))
            || name == role.Name || IsTaken(name, role))
            return false;
        _roles.Remove(role.Name);
        _formerNames[role.Name] = role;
        _roles.Add(name, role);
        role.Rename(name);
        return true;
    }

    /// <summary>The scene with this number in the scene table, with its inhabitants; null if there is none.</summary>
    public Scene? Scene(int number)
    {
        if (_scenes.TryGetValue(number, out Scene? existing))
            return existing;
        SceneClientData table = Tables.Get<SceneClientData>();
        if (!table.HasTemplate(number))
            return null;

        var scene = new Scene(Descriptions, table.GetTemplate(number)!);
        _scenes.Add(number, scene);
        foreach (Inhabitant inhabitant in _inhabitants[number])
            Walker.Spawn(this, scene, inhabitant);
        return scene;
    }

    /// <summary>Finds the open run of this type with this key, such as the hall of a guild, or opens a new one.</summary>
    public T FindOrOpenRun<T>(object key, Func<T> open) where T : Run
    {
        if (_sceneCopies.Select(static scene => scene.Run).OfType<T>()
            .FirstOrDefault(run => !run.IsOver && key.Equals(run.Key)) is { } existing)
            return existing;
        T run = open();
        run.Key = key;
        return run;
    }

    /// <summary>Makes a copy of a scene for a <see cref="Run"/>; null if there is no scene with this number.</summary>
    /// <param name="withTownsfolk">Whether the townsmen and monsters of the scene are in the copy, too.</param>
    public Scene? OpenCopy(int number, bool withTownsfolk = false)
    {
        SceneClientData table = Tables.Get<SceneClientData>();
        if (!table.HasTemplate(number))
            return null;
        var scene = new Scene(Descriptions, table.GetTemplate(number)!);
        _sceneCopies.Add(scene);
        foreach (Townsman inhabitant in withTownsfolk ? _inhabitants[number].OfType<Townsman>() : [])
            Walker.Spawn(this, scene, inhabitant);
        return scene;
    }

    /// <summary>Removes the copy of a scene. All roles in it return to where they came from, including those that are offline.</summary>
    internal void CloseCopy(Scene copy)
    {
        foreach (Player role in _roles.Values.Where(role => role.LastScene == copy).ToArray())
            role.ReturnFromRun();
        _sceneCopies.Remove(copy);
        foreach (Entity entity in copy.Entities.ToArray())
            copy.Remove(entity);
    }

    /// <summary>Makes a new entity. Players see it once it is added to a scene.</summary>
    public Entity CreateEntity(EntityKind kind)
    {
        var entity = new Entity(Descriptions, NewId());
        entity.Set(ObjPropDefine.PropType, kind);
        return entity;
    }

    /// <summary>
    /// Adds an NPC or monster from the tables of NPCs to a scene. A monster that was added like this doesn't come back after its death.
    /// </summary>
    /// <param name="to">If given, it walks between the two positions.</param>
    public Entity Spawn(string config, Scene scene, Position position, Position? to = null)
    {
        float[][] path = to is { } end ? [[position.X, position.Y, position.Z, 2], [end.X, end.Y, end.Z, 2]]
            : [[position.X, position.Y, position.Z]];
        var inhabitant = new Townsman { Config = config, Scene = scene.Number, Path = path, Facing = position.Facing, Returns = false };
        inhabitant.Init();
        return Walker.Spawn(this, scene, inhabitant);
    }

    /// <summary>Puts a building into a scene. <see cref="Building.SetOwner"/> gives it to a side.</summary>
    /// <param name="isCapturable">Whether a side that defeats it takes it over. Otherwise it is destroyed.</param>
    public Building AddBuilding(string config, Scene scene, Position position, int health, bool isCapturable = false)
    {
        var building = new Building(this, config, health, isCapturable);
        scene.Add(building, position);
        return building;
    }

    /// <summary>Runs the action after a delay. Moving the calendar forward doesn't change the delay.</summary>
    public void After(TimeSpan delay, Action action) => _loop.After(delay, action);

    /// <summary>Repeats a step until it returns false. A step that throws is repeated as well.</summary>
    public void Every(TimeSpan interval, Func<bool> step) => _loop.After(interval, () =>
    {
        bool continues = true;
        try
        {
            continues = step();
        }
        finally
        {
            if (continues)
                Every(interval, step);
        }
    });

    /// <summary>Runs the action when the calendar reaches this time.</summary>
    public void At(DateTimeOffset time, Action action) => _clock.At(time, action);

    /// <summary>
    /// Runs the action every day at this hour. When the server starts, it makes up for what it missed in the last week, with the calendar
    /// at the time in question.
    /// </summary>
    /// <param name="duration">For something that lasts for a while: it isn't made up for if it would be over already.</param>
    public void EveryDay(TimeOnly hour, Action action, TimeSpan? duration = null) => _clock.EveryDay(hour, () =>
    {
        if (new DateTimeOffset(Now.Date + hour.ToTimeSpan()) <= _dailyActionsDoneUntil)
            return;
        LastDailyAction = Now;
        if (duration is not { } time || !WasMissed(time))
            action();
    });

    /// <summary>
    /// When the server was started, or the computer last woke up. While features start, <see cref="Now"/> may still show the time of the
    /// last daily action.
    /// </summary>
    internal DateTimeOffset ResumedAt => _clock.ResumedAt;

    /// <summary>
    /// Whether something that begins now and lasts this long was already over when the server was started or the computer woke up, so that
    /// no player could have taken part in it.
    /// </summary>
    internal bool WasMissed(TimeSpan duration) => Now + duration <= _clock.ResumedAt;

    /// <summary>The next time at which the calendar shows this hour, today or tomorrow.</summary>
    public DateTimeOffset NextTimeAt(TimeOnly hour) => _clock.NextTimeAt(hour);

    /// <summary>
    /// Lets features plan their actions, then runs those that were due while the server was off, up to a week back. A new world starts at
    /// the beginning of today. If the computer's clock was set back by less than a day, no daily action runs twice. If it was set back by
    /// more, the old time was wrong, and the world continues from the new one.
    /// </summary>
    internal void CatchUp(Action planActions)
    {
        DateTimeOffset now = Now, lastAction = LastDailyAction ?? new DateTimeOffset(now.Date).AddTicks(-1);
        if (lastAction > now + s_maxClockCorrection)
            LastDailyAction = lastAction = now;
        else if (lastAction > now)
            _dailyActionsDoneUntil = lastAction;
        _clock.CatchUp(lastAction, planActions);
    }

    /// <summary>Makes up for what was due while the computer slept, as after a time without a server.</summary>
    private void CatchUpAfterSleep(DateTimeOffset since)
    {
        foreach (Scene copy in _sceneCopies)
            copy.Run?.AddSleepTime(Now - since);
        _clock.CatchUp(since, static () => { });
        SendTime();
    }

    /// <summary>Moves the calendar forward and runs everything that was due on the way, in order.</summary>
    public void AdvanceTo(DateTimeOffset time)
    {
        _clock.AdvanceTo(time);
        SendTime();
    }

    private void SendTime()
    {
        foreach (Player player in Players)
            SendTime(player);
    }

    /// <summary>Clients take both times from the server: the calendar, and the milliseconds in which cooldowns are counted.</summary>
    internal void SendTime(Player player)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SERVER_TIME, UnixTime, SteadyClock.Milliseconds);

    /// <summary>The roads of a scene. All its copies share them.</summary>
    internal Roads RoadsOf(Scene scene)
    {
        int resource = int.Parse(scene.Get(ObjPropDefine.PropResource, ""), CultureInfo.InvariantCulture);
        if (!_roads.TryGetValue(resource, out Roads? roads))
            _roads.Add(resource, roads = new Roads(Tables.Get<CustomMapData>().Find(resource)));
        return roads;
    }

    /// <summary>Whether another role than this one has the name, or the game itself uses it.</summary>
    internal bool IsTaken(string name, Player? role) =>
        (_roles.TryGetValue(name, out Player? owner) && owner != role) || name.Equals("System", StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Adds a role. A traveller with the same name is removed: an update may have given the traveller the name of an existing role.
    /// </summary>
    internal void AddRole(Player role)
    {
        if (_roles.TryGetValue(role.Name, out Player? existing))
            RemoveRole(existing);
        _roles.Add(role.Name, role);
        _rolesByUid[role.Uid] = role;
    }

    internal void RemoveRole(Player role)
    {
        _roles.Remove(role.Name);
        _rolesByUid.Remove(role.Uid);
    }

    internal ObjectID NewId()
    {
        ObjectID id = default;
        id.Set(IdHighPart, ++_lastSerial);
        return id;
    }
}
