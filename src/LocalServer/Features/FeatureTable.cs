using System.Globalization;
using System.IO;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Who answers which request, over all features.</summary>
public sealed class FeatureTable
{
    private readonly Dictionary<(int Message, int? SubMessage), List<Action<Player, Request>>> answers = [];
    private readonly List<Action<Player>> newRoles = [];
    private readonly List<Action<Player>> readies = [];
    private readonly HashSet<(int, int?)> missed = [];
    private readonly Action<string> log;

    internal FeatureTable(Action<string> log)
    {
        this.log = log;
        foreach (Type type in typeof(FeatureTable).Assembly.GetTypes().Where(type => type.IsClass && type.IsAssignableTo(typeof(IFeature))))
            ((IFeature)Activator.CreateInstance(type)!).Register(this);
    }

    /// <summary>Answers a custom message. The request begins with the value after the message's id.</summary>
    public void On(CustomHeader message, Action<Player, Request> answer) => Add((int)message, null, answer);

    /// <summary>Answers a custom message whose first value is the given one. The request begins with the value after it.</summary>
    public void On(CustomHeader message, Enum subMessage, Action<Player, Request> answer)
        => Add((int)message, Convert.ToInt32(subMessage, CultureInfo.InvariantCulture), answer);

    /// <summary>Runs once for each role, when it is created: the moment for what it owns from the start.</summary>
    public void OnNewRole(Action<Player> action) => newRoles.Add(action);

    /// <summary>Runs each time a client has loaded a scene and shows the role in it.</summary>
    public void OnReady(Action<Player> action) => readies.Add(action);

    internal void Begin(Player role) => RunAll(newRoles, role);

    internal void Ready(Player player)
    {
        player.SeeOthers();
        RunAll(readies, player);
    }

    /// <summary>Lets every feature answer that waits for the message with these values.</summary>
    internal void Answer(Player player, object[] values)
    {
        if (values is not [int message, ..])
            throw new InvalidDataException("it has no id");

        int? subMessage = values.Length > 1 ? values[1] as int? : null;
        bool isAnswered = Run((message, null), 1) | (subMessage is not null && Run((message, subMessage), 2));
        if (!isAnswered && missed.Add((message, subMessage)))
            log($"Nobody answers {(CustomHeader)message} {string.Join(' ', values.Skip(1))}");

        bool Run((int, int?) key, int first)
        {
            if (!answers.TryGetValue(key, out List<Action<Player, Request>>? found))
                return false;
            RunAll(found.ConvertAll<Action<Player>>(answer => player => answer(player, new Request(values, first))), player);
            return true;
        }
    }

    private void Add(int message, int? subMessage, Action<Player, Request> answer)
    {
        if (!answers.TryGetValue((message, subMessage), out List<Action<Player, Request>>? known))
            answers.Add((message, subMessage), known = []);
        known.Add(answer);
    }

    private void RunAll(IEnumerable<Action<Player>> actions, Player player)
    {
        foreach (Action<Player> action in actions)
        {
            try
            {
                action(player);
            }
            catch (Exception error)
            {
                log($"{action.Method.DeclaringType?.Name} fails for {player.Name}: {error}");
            }
        }
    }
}
