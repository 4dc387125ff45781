namespace Orrin.Client.Combat;

/// <summary>
/// The lasting effects that a skill has started, each with the action that ends it. They are ended by the skill itself, or when it is
/// interrupted.
/// </summary>
internal sealed class LastingCues
{
    private readonly List<(string Cue, object Owner, Action<object> Close)> _open = [];

    /// <summary>Starts an effect. If it is running already, that one is ended first.</summary>
    public void Open(string cue, Action close) => Open(cue, close, static close => ((Action)close)());

    /// <param name="close">Gets the owner as an argument. So no new delegate has to be made for each blow.</param>
    public void Open(string cue, object owner, Action<object> close)
    {
        Close(cue);
        _open.Add((cue, owner, close));
    }

    public void Close(string cue)
    {
        for (int place = 0; place < _open.Count; place++)
        {
            var (known, owner, close) = _open[place];
            if (known != cue)
                continue;
            _open.RemoveAt(place);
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
