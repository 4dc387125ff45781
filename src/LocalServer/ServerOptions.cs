using System.Diagnostics;
using System.IO;
using System.Threading.Tasks;

namespace Orrin.LocalServer;

/// <summary>How a local server is set up. As it stands, it suits a game on the same machine.</summary>
public sealed record ServerOptions
{
    /// <summary>The port of the list server, or 0 for a free one.</summary>
    public int Port { get; init; }

    /// <summary>The port of the game server, or 0 for a free one. Clients that lost their connection look for it where it was.</summary>
    public int GamePort { get; init; }

    /// <summary>
    /// The world begins after this, or as soon as somebody comes. Clients that start beside the server have the processor
    /// to themselves until then.
    /// </summary>
    public Task StartAfter { get; init; } = Task.CompletedTask;

    /// <summary>The folder with the authored tables: the game's, and below "Server" those that only the server reads.</summary>
    public string ContentFolder { get; init; } = Path.Combine(AppContext.BaseDirectory, "Content");

    /// <summary>The folder in which accounts and roles are kept; null forgets them with the server.</summary>
    public string? SaveFolder { get; init; }

    /// <summary>How many clients are in at a time. The others wait in the queue.</summary>
    public int Capacity { get; init; } = 100;

    /// <summary>How many may wait. Whoever comes after them is sent away.</summary>
    public int MaxQueueLength { get; init; } = 1000;

    /// <summary>Whether clients check that the server still answers. A game that stops in a debugger would lose its connection.</summary>
    public bool Heartbeat { get; init; } = !Debugger.IsAttached;

    /// <summary>Whether a film greets new roles in a scene that they don't know.</summary>
    public bool ShowsCutscenes { get; init; } = true;

    /// <summary>
    /// Whether new roles begin in the first battle, where they learn to fight. Otherwise they stand in the valley at once.
    /// </summary>
    public bool StartsInFirstBattle { get; init; } = true;

    /// <summary>
    /// Whether players command the server by chat behind a slash. They can then do anything to all others, so only the user who
    /// runs the server gets in.
    /// </summary>
    public bool AllowsChatCommands { get; init; } = true;

    /// <summary>The day and the hour at which the world's clock stands when the server starts; null for those of the machine.</summary>
    public (DayOfWeek Day, TimeOnly Hour)? StartTime { get; init; }

    /// <summary>Hears what goes wrong, on any thread.</summary>
    public Action<string> Log { get; init; } = _ => { };
}
