using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.Presentation;

/// <summary>
/// One request for films, from the dark before the first to the end of the last. Whatever can't be had is left out, so a run always ends.
/// Destroying it ends it in any state.
/// </summary>
internal sealed class FilmRun : Component
{
    /// <summary>So many seconds it waits for something that is on its way.</summary>
    private const double Patience = 8;
    private const double SecondsInDark = 2;

    private readonly Dictionary<string, object?> _templates = [];
    private FilmHold _hold = null!;

    /// <summary>The film that was made last. Its actors may still be on their way.</summary>
    private Node? _made;

    /// <summary>The film's node, while one plays or is about to.</summary>
    [LiveResult]
    public Node? Sequence { get; private set; }

    [LiveResult]
    public SequencePlayer? Player => Sequence.OrNull()?.GetComponent<SequencePlayer>();

    /// <summary>The picture is black, or about to be: before the first film, or at the end of the last.</summary>
    public bool IsDark => IsDarkened || Sequence.OrNull()?.GetComponentBelow<FilmCamera>().OrNull()?.Shade > 0.5f;

    /// <summary>The dark has been asked for, and no film has taken it away yet.</summary>
    public bool IsDarkened { get; private set; }

    /// <summary>The film that played last.</summary>
    public TplCG? curCGInfo { get; private set; }

    public void Begin(IReadOnlyList<TplCG> films, FilmHold hold, bool isDark, Action over)
    {
        (_hold, IsDarkened) = (hold, isDark);
        StartRoutine(Show(films, over));
    }

    /// <summary>The film is gone from the picture at once.</summary>
    public void Leave()
    {
        Sequence.OrNull()?.SetActiveSelf(false);
        Node.Destroy();
    }

    protected override void OnDestroyed()
    {
        SequenceControl.Lose(this);
        Sequence.OrNull()?.Destroy();
        _made.OrNull()?.Destroy();
        foreach (var template in _templates.Values)
            DestroyUtils.AssetDestroy(template);
    }

    private IEnumerator<Wait?> Show(IReadOnlyList<TplCG> films, Action over)
    {
        // Who has asked for it still says what comes after it.
        yield return null;
        _hold.Announce();
        foreach (string resource in films.Select(static film => film.Resource).Distinct())
            ResourceManagerEx.LoadRes(ResourceDefine.MoviesPath + resource + "/Sequence", loaded => Keep(resource, loaded[0]),
                LoadedWeight.High, TYPERES.ETE_PREFAB);
        if (!IsDarkened && films is [{ ShowFadeInOut: 1 } first, ..])
            yield return StartRoutine(Darken(first));
        foreach (var film in films)
        {
            yield return Within(() => _templates.ContainsKey(film.Resource));
            if (_templates.GetValueOrDefault(film.Resource) is Node template)
                yield return StartRoutine(Play(film, template));
            else
                LogSystem.LogErrorFormat("CG:{0} load resource failed! Resource:{1} not found", film.ID, film.Resource);
        }
        over();
    }

    private IEnumerator<Wait?> Darken(TplCG first)
    {
        bool isDark = false;
        IsDarkened = true;
        FadeInOutPanel.OnCGStart(() => isDark = true);
        yield return Within(() => isDark);
        if (first.IsWaitForLoad == 0)
            yield return Wait.Seconds(SecondsInDark);
    }

    private IEnumerator<Wait?> Play(TplCG film, Node template)
    {
        var sequence = CacheObjects.Instantiate(template, film.position, Angles.FromEuler(film.rotation))!;
        _made = sequence;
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
        yield return Within(() => actors.loadCount == 0);
        bool isFirst = curCGInfo is null;
        _hold.Take();
        if (isFirst)
            yield return StartRoutine(OpenWindow(film));

        // The one before it stays until this one can take over.
        Sequence.OrNull()?.Destroy();
        (Sequence, curCGInfo) = (sequence, film);
        FilmActors.MoveChildObj(sequence);
        if (sequence.GetComponentBelow<FilmCamera>(includeInactive: true) is { } camera)
            camera.ShowsPeople = film.ShowAll == 1;
        FilmHold.Listen(sequence);
        bool isOver = false;
        player.PlaybackFinished += () => isOver = true;
        player.PlaybackStopped += () => isOver = true;
        sequence.Active = true;
        player.Play();
        if (isFirst)
            UncoverPicture();
        yield return Wait.Until(() => isOver || sequence == null);
    }

    /// <summary>The role may have gone on to another scene since somebody wanted to show it this one.</summary>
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
        yield return Within(() => isOpen);
    }

    private void UncoverPicture()
    {
        UIManager.ShowLoadingPanel(false);
        if (IsDarkened)
            FadeInOutPanel.OnCGOver();
        IsDarkened = false;
    }

    private void Keep(string resource, object? template)
    {
        if (this == null)
            DestroyUtils.AssetDestroy(template);
        else
            _templates[resource] = template;
    }

    private static Wait Within(Func<bool> isThere)
    {
        double end = World.Current.Clock.RealTime + Patience;
        return Wait.Until(() => isThere() || World.Current.Clock.RealTime > end);
    }
}
