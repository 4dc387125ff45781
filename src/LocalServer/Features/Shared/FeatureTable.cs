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

/// <summary>Knows which feature handles which request and event, and calls it.</summary>
public sealed class FeatureTable
{
    /// <summary>A property of the role: the day of the last call of <see cref="StartDay"/>.</summary>
    private const string DayProperty = "Day";

    /// <summary>
    /// Messages that are accepted from dead players, for example to revive, leave, chat or read lists. Where a message has other uses, too,
    /// its feature has to check for death itself.
    /// </summary>
    private static readonly HashSet<CustomHeader> s_allowedForDead =
    [
        CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, CustomHeader.CLIENT_CUSTOMMSG_PICK_UP_DROP_ITEM,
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
        CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS,
    ];

    private readonly Dictionary<int, List<RequestHandler>> _handlers = [];
    private readonly Dictionary<string, List<Action<Player>>> _changeActions = [];
    private readonly List<(Action<Player, Monster> Action, bool IsForAll)> _monsterKillActions = [];
    private readonly List<Action<Player, Player>> _playerKillActions = [];
    private readonly List<Action<Player, string, int>> _itemGainActions = [];
    private readonly List<(Func<Player, IEnumerable<PropPackNew>> Packs, bool IsTemporary)> _attributeSources = [];
    private readonly List<Action<Player>> _newRoleActions = [];
    private readonly List<Action<Player>> _enteringActions = [];
    private readonly List<Action<Player>> _dayActions = [];
    private readonly List<Action<Player>> _travellerDayActions = [];
    private readonly List<Action<Player>> _weekActions = [];
    private readonly List<Action<GameWorld>> _startActions = [];
    private readonly SortedDictionary<string, Command> _commands = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, List<Action<Player>>> _paymentActions = [];
    private readonly Dictionary<string, Func<GameWorld, HttpRequest, HttpResponse>> _pages = [];
    private readonly List<Action<Player>> _sceneLoadActions = [];
    private readonly List<Action<Player>> _moveActions = [];
    private readonly List<Action<Player>> _leavingActions = [];
    private readonly HashSet<(int, int?)> _loggedUnhandled = [];
    private readonly Action<string> _log;

    internal FeatureTable(Action<string> log)
    {
        _log = log;
        // The features in this folder are registered first, since the others use them. A new role has a bag, for example, before anything
        // is put into it.
        foreach (Type type in typeof(FeatureTable).Assembly.GetTypes()
            .Where(static type => type.IsClass && type.IsAssignableTo(typeof(IFeature)))
            .OrderByDescending(static type => type.Namespace == typeof(FeatureTable).Namespace))
            ((IFeature)Activator.CreateInstance(type)!).Register(this);
    }

    /// <summary>What travellers do by themselves, and how they answer.</summary>
    public TravellerBehaviour Travellers { get; } = new();

    public Rankings Rankings { get; } = new();

    /// <summary>The kinds of battles, by the names that the console uses.</summary>
    internal Dictionary<string, BattleKind> Battles { get; } = [];

    /// <summary>
    /// Starts the first battle for a role that still has to fight it, in place of entering the world. False if the role goes into the
    /// world. The second argument has all roles of the account.
    /// </summary>
    internal Func<Player, IReadOnlyCollection<Player>, bool> TryStartFirstBattle { get; set; } = static (_, _) => false;

    /// <summary>
    /// All requests that have a handler. SubMessage is the value that follows the message's id; null if the handler takes every value.
    /// </summary>
    public IEnumerable<(CustomHeader Message, int? SubMessage)> Requests
        => _handlers.SelectMany(static entry => entry.Value.Select(handler => ((CustomHeader)entry.Key, handler.SubMessage))).Distinct();

    /// <summary>The help texts of the features' commands.</summary>
    internal string Help => string.Join('\n', _commands.Values.Select(static command => command.Help));

    private sealed record RequestHandler(int? SubMessage, Action<Player, Request> Run);

    private sealed record Command(string Help, Func<Player, string[], string> Run);

    /// <summary>
    /// Runs when the server starts. This is where to plan actions: see <see cref="GameWorld.EveryDay"/>. Meanwhile,
    /// <see cref="GameWorld.Now"/> may still show an earlier time, so that missed actions can be made up for.
    /// </summary>
    public void OnStart(Action<GameWorld> action) => _startActions.Add(action);

    /// <summary>
    /// Runs at the beginning and at the end of an activity of the table "ActivityTimeDown". If the activity is going on when the server
    /// starts, its beginning runs then.
    /// </summary>
    public void OnActivityHours(ActivityKind activity, Action<GameWorld> begin, Action<GameWorld> end) =>
        OnStart(world => ActivityHours.Watch(world, activity, begin, end));

    /// <summary>
    /// Adds a command to the console. Players can use it in the chat, too, with a slash in front, if the server allows that.
    /// </summary>
    /// <param name="help">An example of the command, followed by what it does.</param>
    /// <param name="run">Gets the words after the command's name. Returns the text to show.</param>
    public void OnCommand(string name, string help, Func<Player, string[], string> run) => _commands.Add(name, new Command(help, run));

    /// <summary>Handles a custom message. The request begins with the value after the message's id.</summary>
    public void On(CustomHeader message, Action<Player, Request> handler) => Add(message, new RequestHandler(null, handler));

    /// <summary>Handles a custom message whose first value is this one. The request begins with the value after it.</summary>
    public void On(CustomHeader message, Enum subMessage, Action<Player, Request> handler)
        => Add(message, new RequestHandler(Convert.ToInt32(subMessage, CultureInfo.InvariantCulture), handler));

    /// <summary>
    /// Runs for each new role, and for a saved one before its data is restored. This is where to give it what it owns from the start.
    /// </summary>
    public void OnNewRole(Action<Player> action) => _newRoleActions.Add(action);

    /// <summary>
    /// Runs when a client chooses a role, before it gets any data of it, and once for each role that the server steers. This is where to
    /// end what doesn't last while the player is offline.
    /// </summary>
    public void OnEntering(Action<Player> action) => _enteringActions.Add(action);

    /// <summary>
    /// Runs for a role when a new day has begun: at midnight, or when the player next comes online. This is where to reset daily counts.
    /// If a count can change while the player is offline, save <see cref="GameWorld.Today"/> with it instead.
    /// </summary>
    /// <param name="includesTravellers">Also runs for travellers, at midnight. For counts that limit them, too.</param>
    public void OnNewDay(Action<Player> action, bool includesTravellers = false)
    {
        _dayActions.Add(action);
        if (includesTravellers)
            _travellerDayActions.Add(action);
    }

    /// <summary>As <see cref="OnNewDay"/>, for a new week. Weeks begin on Monday. Runs before the actions for the new day.</summary>
    public void OnNewWeek(Action<Player> action) => _weekActions.Add(action);

    /// <summary>Runs each time a client has loaded a scene and shows it.</summary>
    public void OnSceneLoaded(Action<Player> action) => _sceneLoadActions.Add(action);

    /// <summary>Runs when a client stops playing a role, also when the connection was lost.</summary>
    public void OnLeaving(Action<Player> action) => _leavingActions.Add(action);

    /// <summary>Runs when a role has moved or stopped, as its client reports.</summary>
    public void OnMoved(Action<Player> action) => _moveActions.Add(action);

    /// <summary>Runs each time a property or record with this name has changed on a role in a scene, also on a traveller.</summary>
    public void OnChanged(string name, Action<Player> action)
    {
        if (!_changeActions.TryGetValue(name, out List<Action<Player>>? actions))
            _changeActions.Add(name, actions = []);
        actions.Add(action);
    }

    /// <summary>Runs when a player has paid for this product. The player may be offline.</summary>
    /// <param name="product">Its id, or a purpose of <see cref="Shops.Orders.PayWith"/>.</param>
    public void OnPaid(string product, Action<Player> action)
    {
        if (!_paymentActions.TryGetValue(product, out List<Action<Player>>? actions))
            _paymentActions.Add(product, actions = []);
        actions.Add(action);
    }

    /// <summary>Runs when a player or a traveller has killed a monster outside the first battle.</summary>
    /// <param name="includesHelpers">Also runs for the other players near by who have damaged the monster, or whose team has.</param>
    public void OnMonsterKilled(Action<Player, Monster> action, bool includesHelpers = false) =>
        _monsterKillActions.Add((action, includesHelpers));

    /// <summary>
    /// Runs when one role has killed another in the open world. The first argument is the victim. Both may be travellers.
    /// </summary>
    public void OnPlayerKilled(Action<Player, Player> action) => _playerKillActions.Add(action);

    /// <summary>Runs when <see cref="Bag"/> has put gained items into a player's bag. Gets their id and number.</summary>
    public void OnItemGained(Action<Player, string, int> action) => _itemGainActions.Add(action);

    /// <summary>
    /// Adds attributes to players. The function returns those that the player has from this feature at the moment. When the result changes,
    /// call <see cref="Attributes.Recalculate"/>.
    /// </summary>
    /// <param name="isTemporary">For temporary attributes. They don't count for the player's power.</param>
    public void AddAttributes(Func<Player, IEnumerable<PropPackNew>> packs, bool isTemporary = false) =>
        _attributeSources.Add((packs, isTemporary));

    /// <summary>Serves web pages whose address begins with this path: see <see cref="GameWorld.WebAddress"/>.</summary>
    internal void OnPage(string path, Func<GameWorld, HttpRequest, HttpResponse> handler) => _pages.Add(path, handler);

    internal HttpResponse AnswerPage(GameWorld world, HttpRequest request)
        => _pages.FirstOrDefault(page => request.Path.StartsWith(page.Key, StringComparison.Ordinal)).Value?.Invoke(world, request)
            ?? HttpResponse.NotFound;

    internal IEnumerable<PropPackNew> AttributesOf(Player player, bool isTemporary) =>
        _attributeSources.Where(source => source.IsTemporary == isTemporary).SelectMany(source => source.Packs(player));

    internal void MonsterKilled(Player player, Monster monster)
    {
        Player[] attackers = [player, .. monster.DamagingPlayers.Where(role => Teams.Teams.IsNear(role, monster.Scene, monster.Position))];
        Player[] helpers = [.. attackers.Concat(attackers.SelectMany(role => Teams.Teams.Beside(role, monster.Position))).Distinct()];
        foreach ((Action<Player, Monster> action, bool includesHelpers) in _monsterKillActions)
            foreach (Player role in includesHelpers ? helpers : [player])
                RunLogged(action, role, () => action(role, monster));
    }

    internal void PlayerKilled(Player victim, Player killer)
        => _playerKillActions.ForEach(action => RunLogged(action, victim, () => action(victim, killer)));

    internal void ItemGained(Player player, string item, int count)
        => _itemGainActions.ForEach(action => RunLogged(action, player, () => action(player, item, count)));

    internal void Paid(Player player, string product) => RunAll(_paymentActions.GetValueOrDefault(product, []), player);

    internal void Changed(Player player, string name)
    {
        if (_changeActions.TryGetValue(name, out List<Action<Player>>? actions))
            RunAll(actions, player);
    }

    internal void Start(GameWorld world) => world.CatchUp(() =>
    {
        world.EveryDay(TimeOnly.MinValue, () =>
        {
            foreach (Player player in world.Players)
                StartDay(player);
            foreach (Player traveller in world.Roles.Where(static role => role.Traveller is not null).ToArray())
                RunAll(_travellerDayActions, traveller);
        });
        _startActions.ForEach(action => RunLogged(action, null, () => action(world)));
    });

    /// <summary>Runs a command. The first word is its name. Null if there is no such command.</summary>
    internal string? Execute(Player player, string[] words)
        => words is [var name, .. var rest] && _commands.TryGetValue(name, out Command? command) ? command.Run(player, rest) : null;

    internal void InitializeRole(Player role) => RunAll(_newRoleActions, role);

    internal void EnterWorld(Player role)
    {
        StartDay(role);
        RunAll(_enteringActions, role);
    }

    internal void LeaveWorld(Player role) => RunAll(_leavingActions, role);

    internal void Moved(Player player) => RunAll(_moveActions, player);

    internal void SceneLoaded(Player player)
    {
        // A client may report this twice.
        if (player.HasLoadedScene)
            return;
        player.FinishLoadingScene();
        RunAll(_sceneLoadActions, player);
    }

    /// <summary>Calls the handlers of a request. Most requests of dead players are refused.</summary>
    internal void HandleRequest(Player player, object[] values)
    {
        if (values is not [int message, ..])
            throw new InvalidDataException("it has no id");

        // The end of a cutscene is accepted from dead players, too: they may have died in it.
        int? subMessage = values.ElementAtOrDefault(1) as int?;
        bool isCutscene = (CustomHeader)message == CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG
            && subMessage == (int)MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_CG_DONE;
        if (player.IsDead && !isCutscene && !s_allowedForDead.Contains((CustomHeader)message))
        {
            if (!AutomaticRequests.Contains((CustomHeader)message, subMessage))
                Refusals.ShowDead(player);
            return;
        }
        RequestHandler[] handlers =
            [.. _handlers.GetValueOrDefault(message, []).Where(handler => handler.SubMessage is null || handler.SubMessage == subMessage)];
        Refusals.RunRequest(player, !AutomaticRequests.Contains((CustomHeader)message, subMessage), () =>
        {
            foreach (RequestHandler handler in handlers)
                RunLogged(handler.Run, player, () => handler.Run(player, new Request(values, next: handler.SubMessage is null ? 1 : 2)));
        });
        if (handlers.Length == 0 && _loggedUnhandled.Add((message, subMessage)))
            _log($"No handler for {(CustomHeader)message} {subMessage}");
    }

    private void Add(CustomHeader message, RequestHandler handler)
    {
        if (!_handlers.TryGetValue((int)message, out List<RequestHandler>? handlers))
            _handlers.Add((int)message, handlers = []);
        handlers.Add(handler);
    }

    private void StartDay(Player player)
    {
        int lastDay = player.Get(DayProperty, 0), today = player.World.Today;
        if (lastDay == today)
            return;
        player.Set(DayProperty, today);

        // A new week runs before the new day, so that what the day gives counts for the new week.
        if (lastDay != 0 && GameWorld.WeekOf(lastDay) != player.World.Week)
            RunAll(_weekActions, player);
        if (lastDay != 0)
            RunAll(_dayActions, player);
    }

    private void RunAll(IEnumerable<Action<Player>> actions, Player player)
    {
        foreach (Action<Player> action in actions)
            RunLogged(action, player, () => action(player));
    }

    private void RunLogged(Delegate feature, Player? player, Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            MethodInfo method = feature.Method;
            _log($"{method.DeclaringType?.Name}.{method.Name} fails for {player?.Name ?? "the world"}: {error}");
        }
    }
}
