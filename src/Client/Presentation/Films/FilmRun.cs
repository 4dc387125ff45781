using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.Presentation;

/// <summary>
/// Plays the films of one request, from the fade before the first to the end of the last. Films and actors that can't be loaded are left
/// out, so a run always ends. Destroying it ends it in any state.
/// </summary>
internal sealed class FilmRun : Component
{
    private const double TimeoutSeconds = 8;
    private const double BlackSeconds = 2;

    private readonly Dictionary<string, object?> _templates = [];
    private FilmHold _hold = null!;

    /// <summary>The latest film. Its actors may still be loading.</summary>
    private Node? _latest;

    /// <summary>The film's node while it plays or is about to.</summary>
    [LiveResult]
    public Node? Sequence { get; private set; }

    [LiveResult]
    public SequencePlayer? Player => Sequence.OrNull()?.GetComponent<SequencePlayer>();

    /// <summary>The picture is black, or about to be: before the first film, or at the end of the last.</summary>
    public bool IsDark => IsDarkened || Sequence.OrNull()?.GetComponentBelow<FilmCamera>().OrNull()?.Shade > 0.5f;

    /// <summary>The fade to black has started, and no film has ended it yet.</summary>
    public bool IsDarkened { get; private set; }

    /// <summary>The film that played last.</summary>
    public TplCG? curCGInfo { get; private set; }

    public void Begin(IReadOnlyList<TplCG> films, FilmHold hold, bool isDark, Action onOver)
    {
        (_hold, IsDarkened) = (hold, isDark);
        StartRoutine(Show(films, onOver));
    }

    /// <summary>Removes the film from the picture at once.</summary>
    public void Remove()
    {
        Sequence.OrNull()?.SetActiveSelf(false);
        Node.Destroy();
    }

    protected override void OnDestroyed()
    {
        SequenceControl.OnRunDestroyed(this);
        Sequence.OrNull()?.Destroy();
        _latest.OrNull()?.Destroy();
        foreach (var template in _templates.Values)
            DestroyUtils.AssetDestroy(template);
    }

    private IEnumerator<Wait?> Show(IReadOnlyList<TplCG> films, Action onOver)
    {
        // The caller may still register what comes after the film.
        yield return null;
        _hold.Interrupt();
        foreach (string resource in films.Select(static film => film.Resource).Distinct())
            ResourceManagerEx.LoadRes(ResourceDefine.MoviesPath + resource + "/Sequence", loaded => StoreTemplate(resource, loaded[0]),
                LoadedWeight.High, TYPERES.ETE_PREFAB);
        if (!IsDarkened && films is [{ ShowFadeInOut: 1 } first, ..])
            yield return StartRoutine(Darken(first));
        foreach (var film in films)
        {
            yield return WaitFor(() => _templates.ContainsKey(film.Resource));
            if (_templates.GetValueOrDefault(film.Resource) is Node template)
                yield return StartRoutine(Play(film, template));
            else
                LogSystem.LogErrorFormat("CG:{0} load resource failed! Resource:{1} not found", film.ID, film.Resource);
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

    private IEnumerator<Wait?> Play(TplCG film, Node template)
    {
        var sequence = CacheObjects.Instantiate(template, film.position, Angles.FromEuler(film.rotation))!;
        _latest = sequence;
        sequence.Active = false;
        sequence.Name = "Sequence";
        if (sequence.GetComponent<SequencePlayer>() is not { Clip: not null } player || !FitsScene(player))
        {
            LogSystem.LogWarning($"CG:{film.ID} has nothing to play here");
            sequence.Destroy();
            yield break;
        }

        var actors = new FilmActors(sequence);
        actors.AssembleModels();
        yield return WaitFor(() => actors.loadCount == 0);
        bool isFirst = curCGInfo is null;
        _hold.Suspend();
        if (isFirst)
            yield return StartRoutine(OpenWindow(film));

        // The previous film stays until this one is ready.
        Sequence.OrNull()?.Destroy();
        (Sequence, curCGInfo) = (sequence, film);
        FilmActors.MoveChildObj(sequence);
        if (sequence.GetComponentBelow<FilmCamera>(includeInactive: true) is { } camera)
            camera.ShowsPeople = film.ShowAll == 1;
        FilmHold.FollowFilmCamera(sequence);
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

    private static IEnumerator<Wait?> OpenWindow(TplCG film)
    {
        bool isOpen = false;
        FadeInOutPanel.Prepare();
        UIManager.CreatePanel<CGPanel>(window =>
        {
            isOpen = true;
            window.ShowSkip(film.IsSkipCG == 1);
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
