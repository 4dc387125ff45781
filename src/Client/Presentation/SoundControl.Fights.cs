namespace Orrin.Client.Presentation;

/// <summary>
/// The music of fights. The scene's music continues silently, so that it doesn't restart after each fight. Videos have their own.
/// </summary>
public sealed partial class SoundControl
{
    private const string FightMusic = "music_battle";
    private const float FightFadeSeconds = 2;

    /// <summary>A node of its own, so that a change of the scene's music doesn't stop that of the fight.</summary>
    [LiveResult]
    private static Node? FightNode => Current?.Node;

    /// <summary>Starts the music of fights, or returns to the scene's.</summary>
    public static void SetFightMusic(bool isFighting)
    {
        if (Current is not { } player || isFighting == Isplaying(player.Node, FightMusic))
            return;
        if (!isFighting)
            RemoveAudio(player.Node, FightMusic);
        else if (Isplaying(Listener, FightMusic) || SequenceControl.isTotlePlaying
            || FindRow(FightMusic) is not { } row || !player.PlayAudio(row, player.Node))
            return;
        ChangeMusic(player.MusicVolume, FightFadeSeconds);
    }

    private static bool IsMuted(SoundTpl row) =>
        Instance.Get<MediaCtrl>()!.IsPlaying || (row.Id != FightMusic && Isplaying(FightNode, FightMusic));
}
