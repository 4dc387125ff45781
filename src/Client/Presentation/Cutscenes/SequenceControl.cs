using Orrin.Client.Features.Dungeons;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>
/// Plays cutscenes, one request after the other. However the last one ends, the game is restored, and the callbacks for the end are called
/// once.
/// </summary>
public static class SequenceControl
{
    /// <summary>This cutscene of a scene also advances a quest. Servers know both by these ids; the content here has neither.</summary>
    private const int CutsceneOfQuest = 100108;
    private const int QuestAfterCutscene = 309020;

    private static readonly Queue<SequenceParam> s_movieQueue = [];
    private static readonly object s_videoOverride = new();

    private static SequenceParam? s_request;
    private static CutscenePlayback? s_playback;
    private static readonly CutsceneSuspension s_suspension = new();

    private sealed record SequenceParam(CGMode Mode, object? Param);

    /// <summary>
    /// Called once after the last requested cutscene, when the game has been restored. The value is true when the role leaves the scene.
    /// </summary>
    public static UserDelegate onCGCompleteCallbacks { get; private set; } = new();

    /// <summary>A cutscene plays, or is about to.</summary>
    public static bool isTotlePlaying => s_request is not null;

    /// <summary>A cutscene plays and isn't paused.</summary>
    public static bool isPlaying => Player is { IsPlaying: true };

    /// <summary>The node of the current cutscene.</summary>
    [LiveResult]
    public static Node? Sequence => s_playback.OrNull()?.Sequence.OrNull();

    [LiveResult]
    public static SequencePlayer? Player => s_playback.OrNull()?.Player.OrNull();

    /// <summary>Plays a cutscene, or queues the request until the current one is over.</summary>
    /// <param name="args">The first one depends on the mode: the id of a cutscene or a quest, a row, or several rows.</param>
    public static void StarCG(CGMode mode, params object[] args)
    {
        var request = new SequenceParam(mode, args.FirstOrDefault());
        if (isTotlePlaying)
            s_movieQueue.Enqueue(request);
        else
            Begin(request);
    }

    /// <summary>Clears the queue, and cancels a cutscene that hasn't started yet.</summary>
    public static void ClearCGQuery()
    {
        s_movieQueue.Clear();
        if (isTotlePlaying && Sequence == null)
            End(isLeaving: true);
    }

    /// <summary>Ends the current cutscene and the others of its request.</summary>
    /// <param name="resetCam">True if the role leaves the scene. The queue is then cleared, too.</param>
    public static void StopAllCG(bool resetCam)
    {
        if (resetCam)
            s_movieQueue.Clear();
        if (isTotlePlaying)
            End(isLeaving: resetCam, isInterrupted: Sequence != null);
    }

    public static void Pause() => Player?.Pause();

    /// <summary>Continues after a pause.</summary>
    public static void Play() => Player?.Play();

    public static void Stop() => Player?.Stop();

    /// <summary>Plays the video "cg2.mp4", whatever the name. The player may always skip it.</summary>
    public static void PlayVideo(string name, bool bClickSkip) => ShowVideo("cg2.mp4");

    /// <summary>Pauses the cutscene and shows only a video until that is over.</summary>
    /// <param name="file">As <see cref="MediaCtrl"/> takes it.</param>
    public static void ShowVideo(string file)
    {
        Pause();
        var camera = World.Current.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>();
        camera.OrNull()?.Override(s_videoOverride, MaskRule.Nothing);
        UIManager.SetUICameraCullMask(false);
        Instance.Get<MediaCtrl>()!.StartPlayMdeia(file, null, Resume, bClickSkip: true);

        void Resume()
        {
            camera.OrNull()?.EndOverride(s_videoOverride);
            UIManager.SetUICameraCullMask(true);
            Play();
        }
    }

    /// <summary>Ends a cutscene whose playback was destroyed from outside, for example because the program ends.</summary>
    internal static void OnPlaybackDestroyed(CutscenePlayback playback)
    {
        if (!ReferenceEquals(s_playback, playback))
            return;
        s_movieQueue.Clear();
        End(isLeaving: true);
    }

    /// <summary>The cutscenes of a request, in order.</summary>
    private static IReadOnlyList<TplCG> CutscenesOf(SequenceParam request) => request switch
    {
        { Mode: CGMode.TaskCG, Param: int task } => ChainOf(TemplateManager.GetTemplateData<TaskData>()?.Find(task)?.CG ?? 0),
        { Mode: CGMode.LocalCG or CGMode.SceneCG, Param: int cutscene } => ChainOf(cutscene),
        { Mode: CGMode.Single, Param: TplCG cutscene } => [cutscene],
        { Mode: CGMode.SpecialCG, Param: IReadOnlyList<TplCG> cutscenes } => cutscenes,
        _ => [],
    };

    private static List<TplCG> ChainOf(int cutscene) => TemplateManager.GetTemplateData<CGData>()?.GetCGList(cutscene, []) ?? [];

    /// <param name="isDark">The previous request has left the picture black.</param>
    private static void Begin(SequenceParam request, bool isDark = false)
    {
        s_request = request;
        var playback = s_playback = new Node("Cutscene") { KeepsAcrossScenes = true }.AddComponent<CutscenePlayback>();
        playback.Begin(CutscenesOf(request), s_suspension, isDark, () =>
        {
            if (ReferenceEquals(s_playback, playback))
                End(isLeaving: false);
        });
    }

    /// <param name="isInterrupted">The cutscene was interrupted: the game fades in from black.</param>
    private static void End(bool isLeaving, bool isInterrupted = false)
    {
        isInterrupted |= s_playback.OrNull()?.IsDark == true;
        bool isDarkened = s_playback.OrNull()?.IsDarkened == true;
        var (request, playback, cutscene) = (s_request!, s_playback, s_playback.OrNull()?.curCGInfo);
        (s_request, s_playback) = (null, null);
        playback.OrNull()?.Remove();
        Instance.Get<MediaCtrl>()!.EndPlay();
        SequenceDelegate.HideAll();
        Report(request, cutscene, isLeaving);
        if (GameSceneManager.IsSecretScene())
            SecretPassControl.StopCG();
        if (s_movieQueue.TryDequeue(out var next))
        {
            Begin(next, isDarkened);
            return;
        }

        s_suspension.Restore(isLeaving);
        if (isLeaving)
            FadeInOutPanel.OnCGOverNow();
        else
            UIManager.ShowLoadingPanel(false);
        if (isInterrupted && !isLeaving)
            FadeInOutPanel.OnCGOver();
        var callbacks = onCGCompleteCallbacks;
        onCGCompleteCallbacks = new();
        callbacks.ExecuteCalls(isLeaving);
        if (ObjectManager.mRole?.Get<Functions>().FuncOpenQueue.Count > 0 && !isLeaving)
            UIManager.CreatePanel<FuncActivityPanel>();
    }

    /// <summary>
    /// The cutscene of a quest always counts as seen, or the quest could never go on. That of a scene plays again if the role left during
    /// it.
    /// </summary>
    private static void Report(SequenceParam request, TplCG? cutscene, bool isLeaving)
    {
        if (request is { Mode: CGMode.TaskCG, Param: int task })
            QuestLog.OnLogicCGDone(task);
        if (request.Mode != CGMode.SceneCG || isLeaving)
            return;
        if (cutscene?.ID == CutsceneOfQuest)
            QuestLog.OnLogicCGDone(QuestAfterCutscene);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RECORD_PLAY_CG_SCENE);
    }
}
