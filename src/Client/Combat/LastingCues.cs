namespace Orrin.Client.Combat;

/// <summary>What a skill has switched on, with how it is switched off: by the skill itself, or by whatever ends it early.</summary>
internal sealed class LastingCues
{
    private readonly List<(string Cue, object Owner, Action<object> Close)> _open = [];

    /// <summary>Opening what is open already closes it first.</summary>
    public void Open(string cue, Action close) => Open(cue, close, static close => ((Action)close)());

    /// <param name="close">Is handed the owner, so that cues of every blow need no memory of their own.</param>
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
