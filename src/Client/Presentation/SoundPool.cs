namespace Orrin.Client.Presentation;

/// <summary>Finished sounds that the same node may play again soon, such as hits.</summary>
internal sealed class SoundPool
{
    private readonly Dictionary<Node, List<PlayingSound>> _resting = [];

    public void Add(Node player, PlayingSound sound)
    {
        if (!_resting.TryGetValue(player, out var finished))
            _resting[player] = finished = [];
        finished.Add(sound);
    }

    /// <summary>A finished sound of the node, or null.</summary>
    public PlayingSound? Take(Node player, SoundTpl row)
    {
        if (!_resting.TryGetValue(player, out var finished))
            return null;
        for (int i = 0; i < finished.Count; i++)
        {
            var sound = finished[i];
            if (sound.Row != row)
                continue;
            finished.RemoveAt(i);
            if (sound.Source != null)
                return sound;
            sound.End();
            break;
        }

        return null;
    }

    /// <summary>Ends the sounds of destroyed nodes.</summary>
    public void Clear()
    {
        // A dictionary allows removals while it is enumerated.
        foreach (var (player, sounds) in _resting)
        {
            if (player != null)
                continue;
            sounds.ForEach(static sound => sound.End());
            _resting.Remove(player!);
        }
    }
}
