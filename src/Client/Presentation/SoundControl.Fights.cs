namespace Orrin.Client.Presentation;

/// <summary>
/// The music of fights. The scene's goes on unheard meanwhile, so that it doesn't begin anew after each fight. Videos bring their own.
/// </summary>
public sealed partial class SoundControl
{
    private const string FightMusic = "music_battle";
    private const float FightGlide = 2;

    /// <summary>Fights have a node of their own: a change of the scene's music leaves theirs alone.</summary>
    [LiveResult]
    private static Node? FightNode => Current?.Node;

    /// <summary>Lets the music of fights begin, or give way to the scene's.</summary>
    public static void FollowFight(bool isFighting)
    {
        if (Current is not { } player || isFighting == Isplaying(player.Node, FightMusic))
            return;
        if (!isFighting)
            RemoveAudio(player.Node, FightMusic);
        else if (Isplaying(Ear, FightMusic) || SequenceControl.isTotlePlaying
            || FindRow(FightMusic) is not { } row || !player.PlayFight(row))
            return;
        ChangeMusic(player.MusicVolume, FightGlide);
    }

    private static bool IsCovered(SoundTpl row) =>
        Instance.Get<MediaCtrl>()!.IsPlaying || (row.Id != FightMusic && Isplaying(FightNode, FightMusic));

    private bool PlayFight(SoundTpl row)
    {
        _dicAudio.TryAdd(Node, []);
        return PlayAudio(row, Node);
    }
}
