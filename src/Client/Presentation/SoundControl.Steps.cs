using Orrin.Engine.Sound;

namespace Orrin.Client.Presentation;

public static partial class SoundControl
{
    /// <summary>Plays the music of the scene. False when there is none of that name.</summary>
    public static bool PlayMusicBg(string id) => Unbuilt.Here(false);

    /// <summary>Lets steps sound as long as they are not stopped.</summary>
    public static bool PlayObjectFootAudio(AudioSource? source, string id) => Unbuilt.Here(false);

    public static bool StopObjectFootAudio(AudioSource? source) => Unbuilt.Here(false);
}
