using Orrin.Engine;

namespace Orrin.Client.Presentation;

/// <summary>Plays music and sounds.</summary>
public static partial class SoundControl
{
    public static void StopMusicBack() => Unbuilt.Here();

    public static bool Isplaying(Node player, string id) => Unbuilt.Here(false);

    public static void StopLoopSound(Node player) => Unbuilt.Here();

    /// <summary>Plays a sound of the table on a node.</summary>
    public static void PlayObjectAudio(Node player, string id, bool bCGAudio) => Unbuilt.Here();
}
