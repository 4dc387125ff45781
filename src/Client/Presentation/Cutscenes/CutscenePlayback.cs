using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.Presentation;

/// <summary>
/// Plays the cutscenes of one request, from the fade before the first to the end of the last. It only waits some seconds for a cutscene or
/// its actors to load. Destroying it ends it in any state.
/// </summary>
internal sealed class CutscenePlayback : Component
{
    private const double TimeoutSeconds = 8;
    private const double BlackSeconds = 2;

    private readonly Dictionary<string, object?> _templates = [];
    private CutsceneSuspension _suspension = null!;

    /// <summary>The node of the cutscene that was created last. It may not have started yet.</summary>
    private Node? _latest;

    /// <summary>The node of the cutscene that started last.</summary>
    [LiveResult]
    public Node? Sequence { get; private set; }

    [LiveResult]
    public SequencePlayer? Player => Sequence.OrNull()?.GetComponent<SequencePlayer>();

    /// <summary>
    /// The picture is dark or about to be, because of the fade before the first cutscene or the shade of the current one.
    /// </summary>
    public bool IsDark => IsDarkened || Sequence.OrNull()?.GetComponentBelow<CutsceneCamera>().OrNull()?.Shade > 0.5f;

    /// <summary>The fade to black has started, and no cutscene has ended it yet.</summary>
    public bool IsDarkened { get; private set; }

    /// <summary>The cutscene that started last.</summary>
    public TplCG? curCGInfo { get; private set; }

    public void Begin(IReadOnlyList<TplCG> cutscenes, CutsceneSuspension suspension, bool isDark, Action onOver)
    {
        (_suspension, IsDarkened) = (suspension, isDark);
        StartRoutine(Show(cutscenes, onOver));
    }

    /// <summary>Removes the cutscene from the picture at once.</summary>
    public void Remove()
    {
        Sequence.OrNull()?.SetActiveSelf(false);
        Node.Destroy();
    }

    protected override void OnDestroyed()
    {
        SequenceControl.OnPlaybackDestroyed(this);
        Sequence.OrNull()?.Destroy();
        _latest.OrNull()?.Destroy();
        foreach (var template in _templates.Values)
            DestroyUtils.AssetDestroy(template);
    }

    private IEnumerator<Wait?> Show(IReadOnlyList<TplCG> cutscenes, Action onOver)
    {
        // The caller may still register what comes after the cutscene.
        yield return null;
        _suspension.Interrupt();
        foreach (string resource in cutscenes.Select(static cutscene => cutscene.Resource).Distinct())
            ResourceManagerEx.LoadRes(ResourceDefine.MoviesPath + resource + "/Sequence", loaded => StoreTemplate(resource, loaded[0]),
                LoadedWeight.High, TYPERES.ETE_PREFAB);
        if (!IsDarkened && cutscenes is [{ ShowFadeInOut: 1 } first, ..])
            yield return StartRoutine(Darken(first));
        foreach (var cutscene in cutscenes)
        {
            yield return WaitFor(() => _templates.ContainsKey(cutscene.Resource));
            if (_templates.GetValueOrDefault(cutscene.Resource) is Node template)
                yield return StartRoutine(Play(cutscene, template));
            else
                LogSystem.LogErrorFormat("CG:{0} load resource failed! Resource:{1} not found", cutscene.ID, cutscene.Resource);
        }
        onOver();
    }

    private IEnumerator<Wait?> Darken(TplCG first)
    {
        bool isDark = false;
        IsDarkened = true;
        FadeInOutPanel.OnCGStart(() => isDark = true);
        yield return WaitFor(() => isDark);
        if (first.IsWaitForLoad == 0)
            yield return Wait.Seconds(BlackSeconds);
    }

    private IEnumerator<Wait?> Play(TplCG cutscene, Node template)
    {
        var sequence = CacheObjects.Instantiate(template, cutscene.position, Angles.FromEuler(cutscene.rotation))!;
        _latest = sequence;
        sequence.Active = false;
        sequence.Name = "Sequence";
        if (sequence.GetComponent<SequencePlayer>() is not { Clip: not null } player || !FitsScene(player))
        {
            LogSystem.LogWarning($"CG:{cutscene.ID} has nothing to play here");
            sequence.Destroy();
            yield break;
        }

        var actors = new CutsceneActors(sequence);
        actors.AssembleModels();
        yield return WaitFor(() => actors.loadCount == 0);
        bool isFirst = curCGInfo is null;
        _suspension.Suspend();
        if (isFirst)
            yield return StartRoutine(OpenWindow(cutscene));

        // The previous cutscene stays until this one is ready.
        Sequence.OrNull()?.Destroy();
        (Sequence, curCGInfo) = (sequence, cutscene);
        CutsceneActors.MoveChildObj(sequence);
        if (sequence.GetComponentBelow<CutsceneCamera>(includeInactive: true) is { } camera)
            camera.ShowsPeople = cutscene.ShowAll == 1;
        CutsceneSuspension.FollowCutsceneCamera(sequence);
        bool isOver = false;
        player.PlaybackFinished += () => isOver = true;
        player.PlaybackStopped += () => isOver = true;
        sequence.Active = true;
        player.Play();
        if (isFirst)
            ShowPicture();
        yield return Wait.Until(() => isOver || sequence == null);
    }

    /// <summary>The role may have entered another scene since the request.</summary>
    private static bool FitsScene(SequencePlayer player) =>
        player.Scene == 0 || GameSceneManager.mstrSceneID.Length == 0 || GameSceneManager.mstrSceneID == $"{player.Scene}";

    private static IEnumerator<Wait?> OpenWindow(TplCG cutscene)
    {
        bool isOpen = false;
        FadeInOutPanel.Prepare();
        UIManager.CreatePanel<CGPanel>(window =>
        {
            isOpen = true;
            window.ShowSkip(cutscene.IsSkipCG == 1);
        });
        yield return WaitFor(() => isOpen);
    }

    private void ShowPicture()
    {
        UIManager.ShowLoadingPanel(false);
        if (IsDarkened)
            FadeInOutPanel.OnCGOver();
        IsDarkened = false;
    }

    private void StoreTemplate(string resource, object? template)
    {
        if (this == null)
            DestroyUtils.AssetDestroy(template);
        else
            _templates[resource] = template;
    }

    private static Wait WaitFor(Func<bool> condition)
    {
        double end = World.Current.Clock.RealTime + TimeoutSeconds;
        return Wait.Until(() => condition() || World.Current.Clock.RealTime > end);
    }
}
