namespace Orrin.Client.Combat;

/// <summary>The lasting effects that a skill has started, each with the action that ends it.</summary>
internal sealed class LastingCues
{
    private readonly List<(string Cue, object Owner, Action<object> Close)> _open = [];

    /// <summary>Adds an effect that has started. If the same effect was running already, that one is ended first.</summary>
    public void Open(string cue, Action close) => Open(cue, close, static close => ((Action)close)());

    /// <param name="close">Gets the owner as an argument, so that no new delegate is needed each time.</param>
    public void Open(string cue, object owner, Action<object> close)
    {
        Close(cue);
        _open.Add((cue, owner, close));
    }

    public void Close(string cue)
    {
        for (int i = 0; i < _open.Count; i++)
        {
            var (openCue, owner, close) = _open[i];
            if (openCue != cue)
                continue;
            _open.RemoveAt(i);
            close(owner);
            return;
        }
    }

    public void CloseAll()
    {
        while (_open.Count > 0)
            Close(_open[^1].Cue);
    }
}
