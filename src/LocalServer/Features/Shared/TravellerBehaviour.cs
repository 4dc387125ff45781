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
    private static readonly TimeSpan s_moment = TimeSpan.FromSeconds(1.5);

    private readonly SortedDictionary<string, Action<Player, Player>> _deeds = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, Func<Player, Player, bool>> _welcome = [];
    private readonly Dictionary<int, List<(int? About, Action<Player, Request> Run)>> _answers = [];

    public IReadOnlyCollection<string> Names => _deeds.Keys;

    /// <summary>
    /// Adds something that a traveller can do to a player. He does it now and then by himself, or when the console says so.
    /// </summary>
    /// <param name="isWanted">Whether the player would want this from this traveller now. Not asked for the console.</param>
    public void Add(string name, Action<Player, Player> action, Func<Player, Player, bool>? isWanted = null)
    {
        _deeds.Add(name, action);
        if (isWanted is not null)
            _welcome.Add(name, isWanted);
    }

    /// <summary>
    /// Handles a message that the server has sent to a traveller. The request begins with the value after the sub-message.
    /// </summary>
    public void On(int message, Enum subMessage, Action<Player, Request> answer) =>
        Add(message, Convert.ToInt32(subMessage, CultureInfo.InvariantCulture), answer);

    /// <summary>The same for a message without sub-messages.</summary>
    public void On(int message, Action<Player, Request> answer) => Add(message, null, answer);

    public void Run(string action, Player traveller, Player player) => _deeds[action](traveller, player);

    /// <summary>Does one of the things at random, if the player would want it.</summary>
    internal void RunRandom(Player traveller, Player player)
    {
        string action = _deeds.Keys.ElementAt(Random.Shared.Next(_deeds.Count));
        if (_welcome.GetValueOrDefault(action)?.Invoke(traveller, player) != false)
            Run(action, traveller, player);
    }

    internal void Handle(Player traveller, int message, object[] values)
    {
        if (!_answers.TryGetValue(message, out var known))
            return;
        object[] said = [.. values.Select(WireValue.Read)];
        foreach ((int? subMessage, Action<Player, Request> run) in known
            .Where(answer => answer.About is null || said.FirstOrDefault() is int value && value == answer.About))
            traveller.World.After(s_moment, () => run(traveller, new Request(said, next: subMessage is null ? 0 : 1)));
    }

    private void Add(int message, int? subMessage, Action<Player, Request> answer)
    {
        if (!_answers.TryGetValue(message, out var known))
            _answers.Add(message, known = []);
        known.Add((subMessage, answer));
    }
}

/// <summary>Lets travellers near players do something every few minutes. The console can order it, too.</summary>
internal sealed class Encounters : IFeature
{
    private const int FewestMinutes = 8;
    private const int MostMinutes = 15;

    public void Register(FeatureTable features)
    {
        features.OnCommand("ask", "ask Quill invite  lets a traveller do something; ask alone lists what",
            (player, words) => Ask(features.Travellers, player, words));
        features.OnStart(world => WaitForNext(world, features.Travellers));
    }

    private static string Ask(TravellerBehaviour habits, Player player, string[] words)
    {
        if (words is not [var name, var action] || !habits.Names.Contains(action))
            return $"Travellers can {string.Join(", ", habits.Names)}.";
        if (player.World.Role(name.Trim('"')) is not { Traveller: { } row } traveller)
            return $"No traveller is called {name}.";

        // Makes sure that the traveller is there: a scene is only filled once somebody needs it.
        player.World.Scene(row.Scene);
        habits.Run(action, traveller, player);
        return $"{traveller.Name}: {action}.";
    }

    private static void WaitForNext(GameWorld world, TravellerBehaviour habits) =>
        world.After(TimeSpan.FromMinutes(Random.Shared.Next(FewestMinutes, MostMinutes)), () =>
        {
            WaitForNext(world, habits);
            foreach (Player player in world.Players.Where(
                static player => !player.IsUntargetable && player.Scene!.Run is null && player.Get(ObjPropDefine.PropFightState, 0) == 0))
            {
                if (player.Scene!.OtherRoles(player)
                    .FirstOrDefault(static one => one.Traveller is not null && one.Controller is not CombatController) is { } traveller)
                    habits.RunRandom(traveller, player);
            }
        });
}
