namespace Orrin.Client.Combat;

/// <summary>What a skill has switched on, with how it is switched off: by the skill itself, or by whatever ends it early.</summary>
internal sealed class LastingCues
{
    private readonly List<(string Cue, Action Close)> _open = [];

    /// <summary>Opening what is open already closes it first.</summary>
    public void Open(string cue, Action close)
    {
        Close(cue);
        _open.Add((cue, close));
    }

    public void Close(string cue)
    {
        int place = _open.FindIndex(known => known.Cue == cue);
        if (place < 0)
            return;
        var close = _open[place].Close;
        _open.RemoveAt(place);
        close();
    }

    public void CloseAll()
    {
        while (_open.Count > 0)
            Close(_open[^1].Cue);
    }
}
