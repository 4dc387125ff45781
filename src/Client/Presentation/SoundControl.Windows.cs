namespace Orrin.Client.Presentation;

public static partial class SoundControl
{
    /// <summary>Plays a sound of the windows by its number in the sound table, if the player wants sounds.</summary>
    public static void PlayUIAudio(int index) => Unbuilt.Here();
}
