using System.Globalization;
using System.IO;
using System.Linq;
using System.Reflection;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Battles;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Web;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Who answers which request, over all features.</summary>
public sealed class FeatureTable
{
    /// <summary>The day to which a role's daily counts belong.</summary>
    private const string Day = "Day";

    /// <summary>
    /// What the dead may still ask for: to get up, to leave, to talk, to be helped, and lists. Who answers one of these looks
    /// himself whether he does more.
    /// </summary>
    private static readonly HashSet<CustomHeader> OfTheDead =
    [
        CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE,
        CustomHeader.CLIENT_CUSTOMMSG_CHECKED_SELECTROLE, CustomHeader.CLIENT_CUSTOMMSG_GET_SERVERTIME, CustomHeader.CLIENT_CUSTOMMSG_CHAT,
        CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CHAT_HISTORY,
        CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CROSSCHAT_HISTORY, CustomHeader.CLIENT_CUSTOMMSG_FRIEND, CustomHeader.CLIENT_CUSTOMMSG_TEAM,
        CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER,
        CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, CustomHeader.CLIENT_CUSTOMMSG_CLEAR_CALL_HELP_CD,
        CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, CustomHeader.CLIENT_CUSTOMMSG_RECORD_PLAY_CG_SCENE,
        CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, CustomHeader.CLIENT_CUSTOMMSG_TOKEN,
        CustomHeader.CLIENT_CUSTOMMSG_SET_VISUAL_PLAYERS, CustomHeader.CLIENT_CUSTOMMSG_CONTINUE_ON_READY,
        CustomHeader.CLIENT_CUSTOMMSG_RIDE, CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE,
        CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, CustomHeader.CLIENT_CUSTOMMSG_RANKING, CustomHeader.CLIENT_CUSTOMMSG_WORLD_LEVEL,
        CustomHeader.CLIENT_CUSTOMMSG_GM, CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE,
        CustomHeader.CLIENT_CUSTOMMSG_SHOP, CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_CAPITAL, CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE,
        CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE, CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC,
        CustomHeader.CLIENT_CUSTOMMSG_GUIDE, CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, CustomHeader.CLIENT_CUSTOMMSG_GET_PLAYER_PROP_DATA,
        CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING,
    ];

    private readonly Dictionary<int, List<Answer>> answers = [];
    private readonly Dictionary<string, List<Action<Player>>> changes = [];
    private readonly List<(Action<Player, Monster> Action, bool IsForAll)> kills = [];
    private readonly List<Action<Player, Player>> falls = [];
    private readonly List<Action<Player, string, int>> gains = [];
    private readonly List<(Func<Player, IEnumerable<PropPackNew>> Packs, bool IsBrief)> grants = [];
    private readonly List<Action<Player>> newRoles = [];
    private readonly List<Action<Player>> arrivals = [];
    private readonly List<Action<Player>> days = [];
    private readonly List<Action<Player>> weeks = [];
    private readonly List<Action<GameWorld>> starts = [];
    private readonly SortedDictionary<string, Command> commands = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, List<Action<Player>>> payments = [];
    private readonly Dictionary<string, Func<GameWorld, HttpRequest, HttpAnswer>> pages = [];
    private readonly List<Action<Player>> readies = [];
    private readonly List<Action<Player>> moves = [];
    private readonly List<Action<Player>> departures = [];
    private readonly HashSet<(int, int?)> missed = [];
    private readonly Action<string> log;

    internal FeatureTable(Action<string> log)
    {
        this.log = log;
        // What all of them work with has its say first, such as the bag when a role is made or comes.
        foreach (Type type in typeof(FeatureTable).Assembly.GetTypes()
            .Where(static type => type.IsClass && type.IsAssignableTo(typeof(IFeature)))
            .OrderByDescending(static type => type.Namespace == typeof(FeatureTable).Namespace))
            ((IFeature)Activator.CreateInstance(type)!).Register(this);
    }

    /// <summary>What travellers do and answer.</summary>
    public Habits Habits { get; } = new();

    /// <summary>Who is the best at what.</summary>
    public Ranks Ranks { get; } = new();

    /// <summary>The kinds of battles, by the names that the console knows.</summary>
    internal Dictionary<string, BattleKind> Battles { get; } = [];

    /// <summary>
    /// Begins the story that a role lives through before it comes into the world; false when there is none for it. Gets
    /// all roles of its player.
    /// </summary>
    internal Func<Player, IReadOnlyCollection<Player>, bool> Prologue { get; set; } = static (_, _) => false;

    /// <summary>Every message that is answered, with its first value where that tells what is asked.</summary>
    public IEnumerable<(CustomHeader Message, int? SubMessage)> Requests
        => answers.SelectMany(static known => known.Value.Select(answer => ((CustomHeader)known.Key, answer.SubMessage))).Distinct();

    /// <summary>What the console and the chat know of all commands.</summary>
    internal string Help => string.Join('\n', commands.Values.Select(static command => command.Help));

    private sealed record Answer(int? SubMessage, Action<Player, Request> Run);

    private sealed record Command(string Help, Func<Player, string[], string> Run);

    /// <summary>
    /// Runs once, when the server starts: the moment to make appointments, see <see cref="GameWorld.EveryDay"/>. The clock still stands
    /// where the world was left.
    /// </summary>
    public void OnStart(Action<GameWorld> action) => starts.Add(action);

    /// <summary>
    /// Runs whenever an activity of the table "ActivityTimeDown" begins and ends. Where one goes on already, it begins with the server.
    /// </summary>
    public void OnOpens(ActivityKind activity, Action<GameWorld> begin, Action<GameWorld> end) =>
        OnStart(world => Hours.Follow(world, activity, begin, end));

    /// <summary>Lets the console do something to a player, and the player himself by a line of chat behind a slash.</summary>
    /// <param name="help">How it is written, with an example, then what it does.</param>
    /// <param name="run">Gets the words after the name, and tells what came of it.</param>
    public void OnCommand(string name, string help, Func<Player, string[], string> run) => commands.Add(name, new Command(help, run));

    /// <summary>Answers a custom message. The request begins with the value after the message's id.</summary>
    public void On(CustomHeader message, Action<Player, Request> answer) => Add(message, new Answer(null, answer));

    /// <summary>Answers a custom message whose first value is the given one. The request begins with the value after it.</summary>
    public void On(CustomHeader message, Enum subMessage, Action<Player, Request> answer)
        => Add(message, new Answer(Convert.ToInt32(subMessage, CultureInfo.InvariantCulture), answer));

    /// <summary>Runs once for each role, when it is created: the moment for what it owns from the start.</summary>
    public void OnNewRole(Action<Player> action) => newRoles.Add(action);

    /// <summary>
    /// Runs each time a client begins to play a role, before it sees anything of it: the moment to end what doesn't
    /// last while nobody plays.
    /// </summary>
    public void OnArriving(Action<Player> action) => arrivals.Add(action);

    /// <summary>
    /// Runs when another day has begun since a role was played, also while it is: the moment to forget what is counted by the day. Whoever
    /// is away hears of it only when he comes, so what happens to him meanwhile is counted with <see cref="GameWorld.Today"/>.
    /// </summary>
    public void OnNewDay(Action<Player> action) => days.Add(action);

    /// <summary>The same for another week, which begins with Monday.</summary>
    public void OnNewWeek(Action<Player> action) => weeks.Add(action);

    /// <summary>Runs each time a client has loaded a scene and shows the role in it.</summary>
    public void OnReady(Action<Player> action) => readies.Add(action);

    /// <summary>Runs when a client stops playing a role, whether it said so or just vanished.</summary>
    public void OnLeaving(Action<Player> action) => departures.Add(action);

    /// <summary>Runs each time a client has told where its role is.</summary>
    public void OnMoved(Action<Player> action) => moves.Add(action);

    /// <summary>Runs each time a property or a record of that name has changed on a role that is played, whoever changed it.</summary>
    public void OnChange(string name, Action<Player> action)
    {
        if (!changes.TryGetValue(name, out List<Action<Player>>? known))
            changes.Add(name, known = []);
        known.Add(action);
    }

    /// <summary>Runs when a player has paid for a product that is more than a list of things. He may be away.</summary>
    public void OnPaid(string product, Action<Player> action)
    {
        if (!payments.TryGetValue(product, out List<Action<Player>>? known))
            payments.Add(product, known = []);
        known.Add(action);
    }

    /// <summary>Runs when a player has killed a monster.</summary>
    /// <param name="isForAll">Also for all other players near by who had a hand in it, and those of their teams.</param>
    public void OnKill(Action<Player, Monster> action, bool isForAll = false) => kills.Add((action, isForAll));

    /// <summary>Runs when a role has been killed by another in the open world: who fell, and by whom. Either may be a traveller.</summary>
    public void OnFall(Action<Player, Player> action) => falls.Add(action);

    /// <summary>Runs when something has come into a player's bag: its id, and how many.</summary>
    public void OnGain(Action<Player, string, int> action) => gains.Add(action);

    /// <summary>
    /// Says which packs of attributes a player has through this feature. After a change of these, call <see cref="Attributes.Count"/>.
    /// </summary>
    /// <param name="isBrief">They come and go, and so don't make the player's power.</param>
    public void OnCount(Func<Player, IEnumerable<PropPackNew>> packs, bool isBrief = false) => grants.Add((packs, isBrief));

    /// <summary>Shows something to a player's browser, at all addresses that begin so: see <see cref="GameWorld.Web"/>.</summary>
    internal void OnPage(string path, Func<GameWorld, HttpRequest, HttpAnswer> answer) => pages.Add(path, answer);

    internal HttpAnswer Show(GameWorld world, HttpRequest request)
        => pages.FirstOrDefault(page => request.Path.StartsWith(page.Key, StringComparison.Ordinal)).Value?.Invoke(world, request)
            ?? HttpAnswer.NotFound;

    internal IEnumerable<PropPackNew> Count(Player player, bool isBrief) =>
        grants.Where(grant => grant.IsBrief == isBrief).SelectMany(grant => grant.Packs(player));

    internal void Killed(Player player, Monster monster)
    {
        Player[] hunters = [player, .. monster.WoundedBy.Where(one => Teams.Teams.IsNear(one, monster.Scene, monster.Place))];
        Player[] all = [.. hunters.Concat(hunters.SelectMany(one => Teams.Teams.Beside(one, monster.Place))).Distinct()];
        foreach ((Action<Player, Monster> action, bool isForAll) in kills)
            foreach (Player one in isForAll ? all : [player])
                Guarded(action, one, () => action(one, monster));
    }

    internal void Fell(Player fallen, Player killer)
        => falls.ForEach(action => Guarded(action, fallen, () => action(fallen, killer)));

    internal void Gained(Player player, string item, int count)
        => gains.ForEach(action => Guarded(action, player, () => action(player, item, count)));

    internal void Paid(Player player, string product) => RunAll(payments.GetValueOrDefault(product, []), player);

    internal void Changed(Player player, string name)
    {
        if (changes.TryGetValue(name, out List<Action<Player>>? interested))
            RunAll(interested, player);
    }

    internal void Start(GameWorld world) => world.Resume(() =>
    {
        world.EveryDay(TimeOnly.MinValue, () =>
        {
            foreach (Player player in world.Players)
                BeginDay(player);
        });
        starts.ForEach(action => Guarded(action, null, () => action(world)));
    });

    /// <summary>Does what a line says whose first word is a command; null when it is none.</summary>
    internal string? Execute(Player player, string[] words)
        => words is [var name, .. var rest] && commands.TryGetValue(name, out Command? command) ? command.Run(player, rest) : null;

    internal void Begin(Player role) => RunAll(newRoles, role);

    internal void Arrive(Player role)
    {
        BeginDay(role);
        RunAll(arrivals, role);
    }

    internal void Leave(Player role) => RunAll(departures, role);

    internal void Moved(Player player) => RunAll(moves, player);

    internal void Ready(Player player)
    {
        // Who says it twice has come only once.
        if (player.SeesOthers)
            return;
        player.SeeOthers();
        RunAll(readies, player);
    }

    /// <summary>Lets every feature answer that waits for the message with these values.</summary>
    internal void Receive(Player player, object[] values)
    {
        if (values is not [int message, ..])
            throw new InvalidDataException("it has no id");

        // A film may end with its hero.
        int? subMessage = values.ElementAtOrDefault(1) as int?;
        bool isFilm = (CustomHeader)message == CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG
            && subMessage == (int)MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_CG_DONE;
        if (player.IsDead && !isFilm && !OfTheDead.Contains((CustomHeader)message))
        {
            if (!Unasked.Contains((CustomHeader)message, subMessage))
                Refusals.TellDead(player);
            return;
        }
        Answer[] fitting =
            [.. answers.GetValueOrDefault(message, []).Where(answer => answer.SubMessage is null || answer.SubMessage == subMessage)];
        Refusals.Watch(player, !Unasked.Contains((CustomHeader)message, subMessage), () =>
        {
            foreach (Answer answer in fitting)
                Guarded(answer.Run, player, () => answer.Run(player, new Request(values, next: answer.SubMessage is null ? 1 : 2)));
        });
        if (fitting.Length == 0 && missed.Add((message, subMessage)))
            log($"Nobody answers {(CustomHeader)message} {subMessage}");
    }

    private void Add(CustomHeader message, Answer answer)
    {
        if (!answers.TryGetValue((int)message, out List<Answer>? known))
            answers.Add((int)message, known = []);
        known.Add(answer);
    }

    private void BeginDay(Player player)
    {
        int last = player.Get(Day, 0), today = player.World.Today;
        if (last == today)
            return;
        player.Set(Day, today);
        if (last != 0)
            RunAll(days, player);
        if (last != 0 && GameWorld.WeekOf(last) != player.World.Week)
            RunAll(weeks, player);
    }

    private void RunAll(IEnumerable<Action<Player>> actions, Player player)
    {
        foreach (Action<Player> action in actions)
            Guarded(action, player, () => action(player));
    }

    private void Guarded(Delegate feature, Player? player, Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            MethodInfo method = feature.Method;
            log($"{method.DeclaringType?.Name}.{method.Name} fails for {player?.Name ?? "everybody"}: {error}");
        }
    }
}
