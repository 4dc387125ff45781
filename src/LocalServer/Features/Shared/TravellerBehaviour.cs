using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// What travellers do by themselves, and how they answer. They have roles like players and make requests like clients, with
/// <see cref="Player.Request"/>. So the other features can treat them like players.
/// </summary>
public sealed class TravellerBehaviour
{
    /// <summary>Travellers answer after a short pause, as a person would.</summary>
    private static readonly TimeSpan s_answerDelay = TimeSpan.FromSeconds(1.5);

    private readonly SortedDictionary<string, Action<Player, Player>> _actions = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, Func<Player, Player, bool>> _conditions = [];
    private readonly Dictionary<int, List<(int? SubMessage, Action<Player, Request> Run)>> _handlers = [];

    public IReadOnlyCollection<string> ActionNames => _actions.Keys;

    /// <summary>Adds something that travellers do now and then when they meet players. The console can start it, too.</summary>
    /// <param name="isWanted">Whether the player would want this from this traveller now. The console doesn't check it.</param>
    public void Add(string name, Action<Player, Player> action, Func<Player, Player, bool>? isWanted = null)
    {
        _actions.Add(name, action);
        if (isWanted is not null)
            _conditions.Add(name, isWanted);
    }

    /// <summary>
    /// Handles a message that the server has sent to a traveller. The request begins with the value after the sub-message.
    /// </summary>
    public void On(int message, Enum subMessage, Action<Player, Request> handler) =>
        Add(message, Convert.ToInt32(subMessage, CultureInfo.InvariantCulture), handler);

    /// <summary>The same for a message without sub-messages.</summary>
    public void On(int message, Action<Player, Request> handler) => Add(message, null, handler);

    public void Run(string action, Player traveller, Player player) => _actions[action](traveller, player);

    /// <summary>Chooses an action at random, and runs it if the player would want it.</summary>
    internal void RunRandom(Player traveller, Player player)
    {
        string action = _actions.Keys.ElementAt(Random.Shared.Next(_actions.Count));
        if (_conditions.GetValueOrDefault(action)?.Invoke(traveller, player) != false)
            Run(action, traveller, player);
    }

    internal void Handle(Player traveller, int message, object[] values)
    {
        if (!_handlers.TryGetValue(message, out var handlers))
            return;
        object[] received = [.. values.Select(WireValue.Read)];
        foreach ((int? subMessage, Action<Player, Request> run) in handlers
            .Where(handler => handler.SubMessage is null || received.FirstOrDefault() is int value && value == handler.SubMessage))
            traveller.World.After(s_answerDelay, () => run(traveller, new Request(received, next: subMessage is null ? 0 : 1)));
    }

    private void Add(int message, int? subMessage, Action<Player, Request> handler)
    {
        if (!_handlers.TryGetValue(message, out var handlers))
            _handlers.Add(message, handlers = []);
        handlers.Add((subMessage, handler));
    }
}

/// <summary>Now and then, lets travellers in the same scene as players do something. The console can start such an action, too.</summary>
internal sealed class Encounters : IFeature
{
    private const int MinMinutes = 8;
    private const int MaxMinutes = 14;

    public void Register(FeatureTable features)
    {
        features.OnCommand("ask", "ask Quill invite  lets a traveller do something; ask alone lists the actions",
            (player, words) => Ask(features.Travellers, player, words));
        features.OnStart(world => WaitForNext(world, features.Travellers));
    }

    private static string Ask(TravellerBehaviour behaviour, Player player, string[] words)
    {
        if (words is not [var name, var action] || !behaviour.ActionNames.Contains(action))
            return $"Travellers can {string.Join(", ", behaviour.ActionNames)}.";
        if (player.World.Role(name.Trim('"')) is not { Traveller: { } row } traveller)
            return $"No traveller is called {name}.";

        // Makes sure that the traveller is there: scenes are only loaded when they are needed.
        player.World.Scene(row.Scene);
        behaviour.Run(action, traveller, player);
        return $"{traveller.Name}: {action}.";
    }

    private static void WaitForNext(GameWorld world, TravellerBehaviour behaviour) =>
        world.After(TimeSpan.FromMinutes(Random.Shared.Next(MinMinutes, MaxMinutes + 1)), () =>
        {
            WaitForNext(world, behaviour);
            foreach (Player player in world.Players.Where(
                static player => !player.IsUntargetable && player.Scene!.Run is null && player.Get(ObjPropDefine.PropFightState, 0) == 0))
            {
                if (player.Scene!.OtherRoles(player)
                    .FirstOrDefault(static role => role.Traveller is not null && role.Controller is not CombatController) is { } traveller)
                    behaviour.RunRandom(traveller, player);
            }
        });
}
