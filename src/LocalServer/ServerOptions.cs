using System.Diagnostics;
using System.IO;
using System.Threading.Tasks;

namespace Orrin.LocalServer;

/// <summary>The options of a local server. The defaults suit a game on the same machine.</summary>
public sealed record ServerOptions
{
    /// <summary>The port of the list server, or 0 for a free one.</summary>
    public int Port { get; init; }

    /// <summary>The port of the game server, or 0 for a free one. Clients that lost their connection try the same port again.</summary>
    public int GamePort { get; init; }

    /// <summary>
    /// The world is created after this task, or as soon as it is needed. Until then, a client that starts beside the server has the
    /// processor to itself.
    /// </summary>
    public Task StartAfter { get; init; } = Task.CompletedTask;

    /// <summary>The folder with the authored tables: the game's, and below "Server" those that only the server reads.</summary>
    public string ContentFolder { get; init; } = Path.Combine(AppContext.BaseDirectory, "Content");

    /// <summary>The folder in which accounts and roles are saved; null saves nothing.</summary>
    public string? SaveFolder { get; init; }

    /// <summary>How many clients can be signed in at a time. The others wait in the queue.</summary>
    public int Capacity { get; init; } = 100;

    /// <summary>How many clients can wait in the queue. Further ones are refused.</summary>
    public int MaxQueueLength { get; init; } = 1000;

    /// <summary>Whether a connection ends when client or server is silent for too long. So is a game that stops in a debugger.</summary>
    public bool Heartbeat { get; init; } = !Debugger.IsAttached;

    /// <summary>Whether new roles see the cutscene of a scene that they enter for the first time.</summary>
    public bool ShowsCutscenes { get; init; } = true;

    /// <summary>Whether new roles may begin in the first battle, where they learn to fight. Otherwise all start in the valley.</summary>
    public bool StartsInFirstBattle { get; init; } = true;

    /// <summary>
    /// Whether players can run console commands in the chat, behind a slash. Some of these affect all players, so other users of the
    /// computer are refused then, where the system tells who they are.
    /// </summary>
    public bool AllowsChatCommands { get; init; } = true;

    /// <summary>The day and the hour at which the world's clock starts; null for the time of the machine.</summary>
    public (DayOfWeek Day, TimeOnly Hour)? StartTime { get; init; }

    /// <summary>Called with messages about errors, on any thread.</summary>
    public Action<string> Log { get; init; } = _ => { };
}
