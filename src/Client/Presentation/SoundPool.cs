namespace Orrin.Client.Presentation;

/// <summary>Sounds that are silent now and may come again from the same node soon, like blows.</summary>
internal sealed class SoundPool
{
    private readonly Dictionary<Node, List<PlayingSound>> _resting = [];

    public void Keep(Node player, PlayingSound sound)
    {
        if (!_resting.TryGetValue(player, out var silent))
            _resting[player] = silent = [];
        silent.Add(sound);
    }

    /// <summary>A silent sound of the node, or null.</summary>
    public PlayingSound? Take(Node player, SoundTpl row)
    {
        if (!_resting.TryGetValue(player, out var silent))
            return null;
        for (int i = 0; i < silent.Count; i++)
        {
            var sound = silent[i];
            if (sound.Row != row)
                continue;
            silent.RemoveAt(i);
            if (sound.Source != null)
                return sound;
            sound.End();
            break;
        }

        return null;
    }

    /// <summary>Ends the sounds of nodes that are gone.</summary>
    public void Clear()
    {
        // Entries may go while a dictionary is walked through.
        foreach (var (player, sounds) in _resting)
        {
            if (player != null)
                continue;
            sounds.ForEach(static sound => sound.End());
            _resting.Remove(player!);
        }
    }
}
