using System.IO;
using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Objects;
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Sound;
using Orrin.LocalServer;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// A player's first minutes, played step by step in a game that has just been launched. Each step must come true, be heard, and leaves a
/// picture; the first fault anywhere in the game ends the journey. The steps are in Journey.Road.cs.
/// </summary>
public sealed partial class Journey : Component
{
    private readonly HashSet<string> _heard = [];
    private readonly List<AudioSource> _sources = [];
    private Autopilot _pilot = null!;
    private GameServer _server = null!;
    private string _album = "";
    private string _step = "";
    private Step[] _steps = [];

    public enum Kind
    {
        /// <summary>From the login through the world.</summary>
        Road,

        /// <summary>The first battle, and the morning after it.</summary>
        Evening,

        /// <summary>A new role that meets straw men.</summary>
        Practice,

        /// <summary>The role plays by itself for ten minutes.</summary>
        Alone,
        ShortlyAlone,

        /// <summary>From a new role to the fifth level, by fighting.</summary>
        Levels,

        /// <summary>Everything in the wardrobe, and every way out of it.</summary>
        TryOn,

        /// <summary>A new role rides over the bridge and swims beside it.</summary>
        Ride,

        /// <summary>Three ways to meet the bandits' chief.</summary>
        Duel,
    }

    /// <param name="Name">Names its picture too.</param>
    /// <param name="Sounds">The clips that must have played by its end.</param>
    private sealed record Step(string Name, Func<IEnumerator<Wait?>> Play, params string[] Sounds);

    public bool IsOver { get; private set; }

    /// <summary>At which step it went wrong, and how; null as long as all is well.</summary>
    public string? Failure { get; private set; }

    /// <param name="album">The folder for the pictures.</param>
    public static Journey Begin(GameServer server, string album, Kind kind = Kind.Road)
    {
        var journey = new Node(nameof(Journey)) { KeepsAcrossScenes = true }.AddComponent<Journey>();
        (journey._server, journey._album, journey._pilot) = (server, Directory.CreateDirectory(album).FullName, new(journey.World));
        journey._steps = kind switch
        {
            Kind.Evening => journey.Evening,
            Kind.Practice => journey.Practice,
            Kind.Levels => journey.Levels,
            Kind.TryOn => journey.TryOn,
            Kind.Ride => journey.Ride,
            Kind.Duel => journey.Duel,
            Kind.Alone => journey.Alone(LongHunt),
            Kind.ShortlyAlone => journey.Alone(ShortHunt),
            _ => journey.Road,
        };
        journey.StartRoutine(journey.Travel());
        return journey;
    }

    protected override void OnCreated() => Faults.Reported += Fail;

    protected override void OnDestroyed() => Faults.Reported -= Fail;

    protected override void OnLateFrame()
    {
        Listen(GameOrrin.mMineCamera);
        Listen(ObjectManager.mRole?.mVisualTrans);
    }

    private IEnumerator<Wait?> Travel()
    {
        int number = 0;
        foreach (var step in _steps)
        {
            _step = step.Name;
            _heard.Clear();
            yield return StartRoutine(step.Play());
            if (Failure == null)
                yield return StartRoutine(Hear(step.Sounds));
            yield return Photograph($"{++number:00}-{step.Name}");
            if (Failure != null)
                break;
        }
        IsOver = true;
    }

    private IEnumerator<Wait?> Hear(string[] sounds)
    {
        foreach (string sound in sounds)
            yield return Autopilot.Until(() => _heard.Contains(sound), $"the sound {sound}");
    }

    private Wait Photograph(string name) => Pictures.SaveNext(Path.Combine(_album, name + ".png"));

    private void Listen(Node? node)
    {
        if (node == null)
            return;
        _sources.Clear();
        node.GetComponentsBelow(_sources);
        foreach (var source in _sources)
            if (source.IsPlaying)
                _heard.Add(Path.GetFileName(source.Clip!.Name));
    }

    private void Fail(string fault) =>
        Failure ??= $"{_step}: {fault}{Environment.NewLine}On the screen: {string.Join(", ", UIManager.panelMap.Where(static window => window.Value.IsShow()).Select(static window => window.Key))}";
}
