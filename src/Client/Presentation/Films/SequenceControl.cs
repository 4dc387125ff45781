using Orrin.Client.Features.Dungeons;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>
/// Plays films, one request after the other. However a film ends, the player gets his game back, the server hears of it, and whoever waits
/// for the end is called once.
/// </summary>
public static class SequenceControl
{
    /// <summary>
    /// After this film of a scene a quest goes on, too. Servers know both by these numbers; the content here has neither.
    /// </summary>
    private const int FilmWithQuest = 100108;
    private const int QuestOfFilm = 309020;

    private static readonly Queue<SequenceParam> s_movieQueue = [];
    private static readonly object s_video = new();

    private static SequenceParam? s_request;
    private static FilmRun? s_run;
    private static readonly FilmHold s_hold = new();

    private sealed record SequenceParam(CGMode Mode, object? Param);

    /// <summary>
    /// Called once when the last film that was asked for is over and the game is the player's again, and then forgotten. The value is true
    /// when the role leaves the scene.
    /// </summary>
    public static UserDelegate onCGCompleteCallbacks { get; private set; } = new();

    /// <summary>A film plays, or is about to.</summary>
    public static bool isTotlePlaying => s_request is not null;

    /// <summary>A film plays and isn't paused.</summary>
    public static bool isPlaying => Player is { IsPlaying: true };

    /// <summary>The node of the present film.</summary>
    [LiveResult]
    public static Node? Sequence => s_run.OrNull()?.Sequence.OrNull();

    [LiveResult]
    public static SequencePlayer? Player => s_run.OrNull()?.Player.OrNull();

    /// <summary>Plays a film, or keeps the request until the present one is over.</summary>
    /// <param name="args">The first one is what the mode asks for: the film's number, a quest, a row or several.</param>
    public static void StarCG(CGMode mode, params object[] args)
    {
        var request = new SequenceParam(mode, args.FirstOrDefault());
        if (isTotlePlaying)
            s_movieQueue.Enqueue(request);
        else
            Begin(request);
    }

    /// <summary>Forgets the films that wait, also one that hasn't begun yet.</summary>
    public static void ClearCGQuery()
    {
        s_movieQueue.Clear();
        if (isTotlePlaying && Sequence == null)
            End(isLeaving: true);
    }

    /// <summary>Ends the present film and those that belong to it.</summary>
    /// <param name="resetCam">The role leaves the scene. Otherwise the player has seen enough.</param>
    public static void StopAllCG(bool resetCam)
    {
        if (resetCam)
            s_movieQueue.Clear();
        if (isTotlePlaying)
            End(isLeaving: resetCam, isCut: Sequence != null);
    }

    public static void Pause() => Player?.Pause();

    /// <summary>Goes on after a pause.</summary>
    public static void Play() => Player?.Play();

    public static void Stop() => Player?.Stop();

    /// <summary>Shows the game's one video in the middle of the film, whichever that names. The player may always end it.</summary>
    public static void PlayVideo(string name, bool bClickSkip) => ShowVideo("cg2.mp4");

    /// <summary>Shows a video in place of everything else, and lets the film go on afterwards.</summary>
    /// <param name="file">As <see cref="MediaCtrl"/> takes it.</param>
    public static void ShowVideo(string file)
    {
        Pause();
        var eye = World.Current.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>();
        eye.OrNull()?.Override(s_video, MaskRule.Nothing);
        UIManager.SetUICameraCullMask(false);
        Instance.Get<MediaCtrl>()!.StartPlayMdeia(file, null, Return, bClickSkip: true);

        void Return()
        {
            eye.OrNull()?.EndOverride(s_video);
            UIManager.SetUICameraCullMask(true);
            Play();
        }
    }

    /// <summary>A run has ended from outside, as with the program.</summary>
    internal static void Lose(FilmRun run)
    {
        if (!ReferenceEquals(s_run, run))
            return;
        s_movieQueue.Clear();
        End(isLeaving: true);
    }

    /// <summary>The films of a request, in order.</summary>
    private static IReadOnlyList<TplCG> FilmsOf(SequenceParam request) => request switch
    {
        { Mode: CGMode.TaskCG, Param: int task } => ChainOf(TemplateManager.GetTemplateData<TaskData>()?.Find(task)?.CG ?? 0),
        { Mode: CGMode.LocalCG or CGMode.SceneCG, Param: int film } => ChainOf(film),
        { Mode: CGMode.Single, Param: TplCG film } => [film],
        { Mode: CGMode.SpecialCG, Param: IReadOnlyList<TplCG> films } => films,
        _ => [],
    };

    private static List<TplCG> ChainOf(int film) => TemplateManager.GetTemplateData<CGData>()?.GetCGList(film, []) ?? [];

    /// <param name="isDark">The one before it has left the picture dark.</param>
    private static void Begin(SequenceParam request, bool isDark = false)
    {
        s_request = request;
        var run = s_run = new Node("Film") { KeepsAcrossScenes = true }.AddComponent<FilmRun>();
        run.Begin(FilmsOf(request), s_hold, isDark, () =>
        {
            if (ReferenceEquals(s_run, run))
                End(isLeaving: false);
        });
    }

    /// <param name="isCut">In the middle of a film: the game comes softly out of the dark.</param>
    private static void End(bool isLeaving, bool isCut = false)
    {
        isCut |= s_run.OrNull()?.IsDark == true;
        bool isDarkened = s_run.OrNull()?.IsDarkened == true;
        var (request, run, film) = (s_request!, s_run, s_run.OrNull()?.curCGInfo);
        (s_request, s_run) = (null, null);
        run.OrNull()?.Leave();
        Instance.Get<MediaCtrl>()!.EndPlay();
        SequenceDelegate.HideAll();
        Report(request, film, isLeaving);
        if (GameSceneManager.IsSecretScene())
            SecretPassControl.StopCG();
        if (s_movieQueue.TryDequeue(out var next))
        {
            Begin(next, isDarkened);
            return;
        }

        s_hold.GiveBack(isLeaving);
        if (isLeaving)
            FadeInOutPanel.OnCGOverNow();
        else
            UIManager.ShowLoadingPanel(false);
        if (isCut && !isLeaving)
            FadeInOutPanel.OnCGOver();
        var waiting = onCGCompleteCallbacks;
        onCGCompleteCallbacks = new();
        waiting.ExecuteCalls(isLeaving);
        if (ObjectManager.mRole?.Get<Functions>().FuncOpenQueue.Count > 0 && !isLeaving)
            UIManager.CreatePanel<FuncActivityPanel>();
    }

    /// <summary>
    /// A quest would wait for its film for ever, so that counts as seen in any case. A scene's, which was broken off, comes again.
    /// </summary>
    private static void Report(SequenceParam request, TplCG? film, bool isLeaving)
    {
        if (request is { Mode: CGMode.TaskCG, Param: int task })
            QuestLog.OnLogicCGDone(task);
        if (request.Mode != CGMode.SceneCG || isLeaving)
            return;
        if (film?.ID == FilmWithQuest)
            QuestLog.OnLogicCGDone(QuestOfFilm);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RECORD_PLAY_CG_SCENE);
    }
}
