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

/// <summary>All scenes and everybody in them. Everything here happens on the server's thread.</summary>
public sealed class GameWorld
{
    // The high half of every identity, so that none is mistaken for a view or a slot.
    private const uint IdentityGroup = 1;

    private static readonly TimeSpan s_longestCorrection = TimeSpan.FromDays(1);

    private readonly Dictionary<int, Scene> _scenes = [];

    /// <summary>By their names: no two are called alike, whatever the case of the letters.</summary>
    private readonly Dictionary<string, Player> _roles = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>The same by their lasting numbers.</summary>
    private readonly Dictionary<long, Player> _numbered = [];

    /// <summary>Copies of scenes, each for some players alone.</summary>
    private readonly List<Scene> _retreats = [];

    private readonly Dictionary<int, Roads> _roads = [];
    private readonly ServerLoop _loop;
    private readonly Clock _clock;
    private readonly ILookup<int, Inhabitant> _inhabitants;
    private uint _lastSerial;

    /// <summary>What was due until then has happened before the clock was set back.</summary>
    private DateTimeOffset _keptBefore;

    internal GameWorld(ServerLoop loop, string content)
    {
        (_loop, _clock) = (loop, new Clock(loop, Wake));
        Tables = new TableSource(content);
        Rules = new TableSource(Path.Combine(content, "Server"));
        _inhabitants = Rules.Get<Townsfolk>().GetAll().Concat<Inhabitant>(Rules.Get<Travellers>().GetAll()).ToLookup(one => one.Scene);
    }

    /// <summary>The game's tables, as their authors wrote them.</summary>
    public TableSource Tables { get; }

    /// <summary>The tables that only servers know: who lives where, monsters, what skills do.</summary>
    public TableSource Rules { get; }

    /// <summary>The hour by which players count days and appointments. What lasts for moments goes by <see cref="After"/>.</summary>
    public DateTimeOffset Now => _clock.Now;

    /// <summary>The same as clients count it: in seconds since 1970.</summary>
    public long Seconds => Now.ToUnixTimeSeconds();

    /// <summary>
    /// A saved time for which somebody waits. Where it lies further ahead than it can, the clock was wrong by days when it was noted, and
    /// he would wait until that day.
    /// </summary>
    /// <param name="longest">In seconds. For times that have passed it is nothing.</param>
    internal long Corrected(long time, long longest = 0) => Math.Min(time, Seconds + longest);

    /// <summary>The number of the day. Weeks begin with those that seven divides.</summary>
    public int Today => DateOnly.FromDateTime(Now.DateTime).DayNumber;

    /// <summary>The week as a number. It begins with Monday.</summary>
    public int Week => WeekOf(Today);

    /// <summary>Where new roles begin.</summary>
    public Scene FirstScene =>
        Scene(Constant("NewComerScene")) ?? throw new InvalidOperationException("The scene of new roles is missing.");

    /// <summary>Everybody who plays at the moment.</summary>
    public IReadOnlyList<Player> Players => [.. AllScenes.SelectMany(scene => scene.Players)];

    /// <summary>All roles: the players', whether they play or not, and travellers.</summary>
    public IEnumerable<Player> Roles => _roles.Values.Where(static role => !role.IsDeleted);

    /// <inheritdoc cref="ServerOptions.ShowsFilms"/>
    public bool ShowsFilms { get; init; } = true;

    /// <inheritdoc cref="ServerOptions.BeginsInBattle"/>
    public bool BeginsInBattle { get; init; } = true;

    /// <inheritdoc cref="ServerOptions.ObeysPlayers"/>
    public bool ObeysPlayers { get; init; } = true;

    public FeatureTable Features { get; internal set; } = null!;

    /// <summary>Where players' browsers find this server's own pages.</summary>
    internal string Web { get; set; } = "";

    /// <summary>Where battles against other servers are fought.</summary>
    internal string FightAddress { get; set; } = "";

    /// <summary>Who is expected there: by login strings that open it once, and with what happens before he comes in.</summary>
    internal Dictionary<string, (Player Role, Action Enter)> Tickets { get; } = [];

    internal Notes Pages { get; } = new();

    /// <summary>Until when the daily appointments have been kept; null in a new world.</summary>
    internal DateTimeOffset? Kept { get; set; }

    internal Descriptions Descriptions { get; } = new();

    private IEnumerable<Scene> AllScenes => _scenes.Values.Concat(_retreats);

    internal static int WeekOf(int day) => day / 7;

    /// <summary>A number among the game's constants; 0 when it is missing.</summary>
    public int Constant(string name)
        => int.TryParse(Tables.Get<GameConfigData>().GetTemplate(name)?.Value, CultureInfo.InvariantCulture, out int value) ? value : 0;

    /// <summary>A place by its name in the table of places to which quests and links lead.</summary>
    public Place PlaceOf(string name)
        => Tables.Get<TargetPositionData>().GetTemplate(name) is { position: var place }
            ? new Place(place.X, place.Y, place.Z, 0)
            : throw new KeyNotFoundException($"There is no place {name}.");

    /// <summary>A feature's page about the world, which is saved: a class with properties.</summary>
    public T Notes<T>() where T : class, new() => Pages.Of<T>();

    /// <summary>
    /// The role of that name, whether somebody plays it or not. What changes on one that is away is there when its player comes.
    /// </summary>
    public Player? Role(string name) => _roles.GetValueOrDefault(name) is { IsDeleted: false } role ? role : null;

    /// <summary>The role with that lasting number.</summary>
    public Player? Role(long uid) => RoleOrDeleted(uid) is { IsDeleted: false } role ? role : null;

    /// <summary>The same, also if it was deleted: it can come back, and then finds what belongs to it.</summary>
    internal Player? RoleOrDeleted(long uid) => _numbered.GetValueOrDefault(uid);

    /// <summary>Gives a role another name; false when it can't have that one.</summary>
    public bool Rename(Player role, string name)
    {
        if (!new NewRole(role.Slot, name, role.Job, role.Sex).IsSound(Constant("NameLength")) || IsTaken(name))
            return false;
        _roles.Add(name, role);
        _roles.Remove(role.Name);
        role.Rename(name);
        return true;
    }

    /// <summary>The scene with that number in the scene table, peopled, or null.</summary>
    public Scene? Scene(int number)
    {
        if (_scenes.TryGetValue(number, out Scene? known))
            return known;
        SceneClientData table = Tables.Get<SceneClientData>();
        if (!table.HasTemplate(number))
            return null;

        var scene = new Scene(Descriptions, table.GetTemplate(number)!);
        _scenes.Add(number, scene);
        foreach (Inhabitant inhabitant in _inhabitants[number])
            Walker.Settle(this, scene, inhabitant);
        return scene;
    }

    /// <summary>The run of its kind with that key, such as the hall of a guild; a new one if none goes on.</summary>
    public T Find<T>(object key, Func<T> open) where T : Run
    {
        if (_retreats.Select(static scene => scene.Run).OfType<T>().FirstOrDefault(run => !run.IsOver && key.Equals(run.Key)) is { } known)
            return known;
        T run = open();
        run.Key = key;
        return run;
    }

    /// <summary>A copy of a scene for a <see cref="Run"/>; null when there is no scene of that number.</summary>
    /// <param name="isPeopled">With the townsfolk who live there.</param>
    public Scene? Open(int number, bool isPeopled = false)
    {
        SceneClientData table = Tables.Get<SceneClientData>();
        if (!table.HasTemplate(number))
            return null;
        var scene = new Scene(Descriptions, table.GetTemplate(number)!);
        _retreats.Add(scene);
        foreach (Townsman one in isPeopled ? _inhabitants[number].OfType<Townsman>() : [])
            Walker.Settle(this, scene, one);
        return scene;
    }

    /// <summary>Ends such a copy. All who belong there, also those who are away, are back where they came from.</summary>
    internal void Close(Scene retreat)
    {
        foreach (Player role in _roles.Values.Where(role => role.Home == retreat).ToArray())
            role.GoBack();
        _retreats.Remove(retreat);
        foreach (Body left in retreat.Bodies.ToArray())
            retreat.Remove(left);
    }

    /// <summary>Somebody new, who appears to the players once added to a scene.</summary>
    public Body CreateBody(BodyKind kind)
    {
        var body = new Body(Descriptions, NewId());
        body.Set(ObjPropDefine.PropType, kind);
        return body;
    }

    /// <summary>
    /// Somebody of the tables of NPCs, who stays at a place. A monster fights there, and doesn't come back once it is dead.
    /// </summary>
    /// <param name="to">He walks there and back.</param>
    public Body Summon(string config, Scene scene, Place place, Place? to = null)
    {
        float[][] path = to is { } end ? [[place.X, place.Y, place.Z, 2], [end.X, end.Y, end.Z, 2]] : [[place.X, place.Y, place.Z]];
        var one = new Townsman { Config = config, Scene = scene.Number, Path = path, Facing = place.Facing, Returns = false };
        one.Init();
        return Walker.Settle(this, scene, one);
    }

    /// <summary>Something that a side holds, see <see cref="Building.Belong"/>.</summary>
    /// <param name="changesHands">Belongs to those who bring it down, instead of being destroyed.</param>
    public Building Build(string config, Scene scene, Place place, int health, bool changesHands = false)
    {
        var building = new Building(this, config, health, changesHands);
        scene.Add(building, place);
        return building;
    }

    /// <summary>Runs the action after a while, whatever the clock says.</summary>
    public void After(TimeSpan delay, Action action) => _loop.After(delay, action);

    /// <summary>Runs the step again and again for as long as it says true. One that fails is only left out.</summary>
    public void Every(TimeSpan time, Func<bool> step) => _loop.After(time, () =>
    {
        bool goesOn = true;
        try
        {
            goesOn = step();
        }
        finally
        {
            if (goesOn)
                Every(time, step);
        }
    });

    /// <summary>Runs the action once the clock has reached that time.</summary>
    public void At(DateTimeOffset time, Action action) => _clock.At(time, action);

    /// <summary>
    /// Runs the action each day at that hour. Those that the server missed while it was off are made up for at its start, each at its time.
    /// </summary>
    /// <param name="lasts">For what goes on for a while: it isn't made up for once that is over, too.</param>
    public void EveryDay(TimeOnly hour, Action action, TimeSpan? lasts = null) => _clock.EveryDay(hour, () =>
    {
        if (new DateTimeOffset(Now.Date + hour.ToTimeSpan()) <= _keptBefore)
            return;
        Kept = Now;
        if (lasts is not { } time || !HasPassed(time))
            action();
    });

    /// <summary>
    /// When the server was started, or the machine woke up. While features begin, the clock may still show when the world was left.
    /// </summary>
    internal DateTimeOffset Present => _clock.Present;

    /// <summary>
    /// Whether something that begins now, and lasts so long, was over before the server was started, or the machine woke up: nobody could
    /// take part in it.
    /// </summary>
    internal bool HasPassed(TimeSpan time) => Now + time <= _clock.Present;

    /// <summary>When the clock will show that hour, today or tomorrow.</summary>
    public DateTimeOffset Next(TimeOnly hour) => _clock.Next(hour);

    /// <summary>
    /// Lets features make their appointments, and keeps those since the world was left, a week ago at most. The first day of a new one
    /// counts whole. Where the clock was set back a little meanwhile, nothing comes a second time; where it was wrong by
    /// days, it goes on from here.
    /// </summary>
    internal void Resume(Action begin)
    {
        DateTimeOffset now = Now, left = Kept ?? new DateTimeOffset(now.Date).AddTicks(-1);
        if (left > now + s_longestCorrection)
            Kept = left = now;
        else if (left > now)
            _keptBefore = left;
        _clock.Resume(left, begin);
    }

    /// <summary>What was due while the machine slept happens at its own hour, on each day, as after a time without a server.</summary>
    private void Wake(DateTimeOffset since)
    {
        foreach (Scene retreat in _retreats)
            retreat.Run?.Wait(Now - since);
        _clock.Resume(since, static () => { });
        TellTime();
    }

    /// <summary>Moves the clock on; whatever should have happened until then happens now, in turn.</summary>
    public void MoveOn(DateTimeOffset time)
    {
        _clock.MoveOn(time);
        TellTime();
    }

    private void TellTime()
    {
        foreach (Player player in Players)
            TellTime(player);
    }

    /// <summary>Clients have no clock of their own: they go by this one, and by the milliseconds of this machine.</summary>
    internal void TellTime(Player player)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SERVER_TIME, Seconds, SteadyClock.Milliseconds);

    /// <summary>The roads of a scene, which are the same in all its copies.</summary>
    internal Roads RoadsOf(Scene scene)
    {
        int resource = int.Parse(scene.Get(ObjPropDefine.PropResource, ""), CultureInfo.InvariantCulture);
        if (!_roads.TryGetValue(resource, out Roads? known))
            _roads.Add(resource, known = new Roads(Tables.Get<CustomMapData>().Find(resource)));
        return known;
    }

    /// <summary>Whether somebody has the name, or the game itself speaks under it.</summary>
    internal bool IsTaken(string name) => _roles.ContainsKey(name) || name.Equals("System", StringComparison.OrdinalIgnoreCase);

    /// <summary>A player's role of old goes before a traveller whom the table names like it by now.</summary>
    internal void Add(Player role)
    {
        if (_roles.TryGetValue(role.Name, out Player? former))
            Forget(former);
        _roles.Add(role.Name, role);
        _numbered[role.Uid] = role;
    }

    internal void Forget(Player role)
    {
        _roles.Remove(role.Name);
        _numbered.Remove(role.Uid);
    }

    internal ObjectID NewId()
    {
        ObjectID id = default;
        id.Set(IdentityGroup, ++_lastSerial);
        return id;
    }
}
