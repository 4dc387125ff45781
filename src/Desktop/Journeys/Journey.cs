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
/// Plays a new game step by step. Each step must succeed with the expected sounds, and saves a picture. After an error
/// anywhere in the game, the journey ends with the current step. The steps are in the other files of this class.
/// </summary>
public sealed partial class Journey : Component
{
    private readonly HashSet<string> _heardClips = [];
    private readonly List<AudioSource> _sources = [];
    private Autopilot _pilot = null!;
    private GameServer _server = null!;
    private string _album = "";
    private string _step = "";
    private Step[] _steps = [];

    public enum Kind
    {
        /// <summary>The login, the world and lost connections.</summary>
        Road,

        /// <summary>The first battle, and the morning after it.</summary>
        Evening,

        /// <summary>A new role that fights straw men and a boar.</summary>
        Practice,

        /// <summary>Ten minutes of auto combat. Then the role dies and revives.</summary>
        Alone,
        ShortlyAlone,

        /// <summary>From a new role to level 5, by fighting.</summary>
        Levels,

        /// <summary>The clothes, weapons and mounts in the wardrobe, and the ways out of it.</summary>
        TryOn,

        /// <summary>A new role rides over the bridge and swims beside it.</summary>
        Ride,

        /// <summary>Three ways to fight the bandits' chief.</summary>
        Duel,
    }

    /// <param name="Name">Also in the file name of its picture.</param>
    /// <param name="Sounds">The clips that must have been played by the end of the step.</param>
    private sealed record Step(string Name, Func<IEnumerator<Wait?>> Play, params string[] Sounds);

    public bool IsOver { get; private set; }

    /// <summary>The step that failed and its error; null if there is none.</summary>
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
            Kind.Alone => journey.Alone(LongFightSeconds),
            Kind.ShortlyAlone => journey.Alone(ShortFightSeconds),
            _ => journey.Road,
        };
        journey.StartRoutine(journey.RunSteps());
        return journey;
    }

    protected override void OnCreated() => Faults.Reported += Fail;

    protected override void OnDestroyed() => Faults.Reported -= Fail;

    protected override void OnLateFrame()
    {
        NotePlayingSounds(GameOrrin.mMineCamera);
        NotePlayingSounds(ObjectManager.mRole?.mVisualTrans);
    }

    private IEnumerator<Wait?> RunSteps()
    {
        int number = 0;
        foreach (var step in _steps)
        {
            _step = step.Name;
            _heardClips.Clear();
            yield return StartRoutine(step.Play());
            if (Failure == null)
                yield return StartRoutine(AwaitSounds(step.Sounds));
            yield return SavePicture($"{++number:00}-{step.Name}");
            if (Failure != null)
                break;
        }
        IsOver = true;
    }

    private IEnumerator<Wait?> AwaitSounds(string[] sounds)
    {
        foreach (string sound in sounds)
            yield return Autopilot.Until(() => _heardClips.Contains(sound), $"the sound {sound}");
    }

    private Wait SavePicture(string name) => Pictures.SaveNext(Path.Combine(_album, name + ".png"));

    private void NotePlayingSounds(Node? node)
    {
        if (node == null)
            return;
        _sources.Clear();
        node.GetComponentsBelow(_sources);
        foreach (var source in _sources)
            if (source.IsPlaying)
                _heardClips.Add(Path.GetFileName(source.Clip!.Name));
    }

    private void Fail(string fault) =>
        Failure ??= $"{_step}: {fault}{Environment.NewLine}On the screen: {string.Join(", ", UIManager.panelMap.Where(static window => window.Value.IsShow()).Select(static window => window.Key))}";
}
