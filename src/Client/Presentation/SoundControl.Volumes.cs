/*
 * Adjusts sounds that are already playing when a setting changes or a voice starts or ends, and
 * computes the starting volume of new ones in VolumeOf. Callbacks of SystemSetting lead to
 * ChangeMusic for the camera's and the fight's nodes, and to BackSoundChange for the rest. While
 * _isDucked is set, MusicVolume caps the music.
 */
namespace Orrin.Client.Presentation;

/// <summary>Volumes: the player's settings, and music that is turned down while a character speaks.</summary>
public sealed partial class SoundControl
{
    private const float DuckedVolume = 0.1f;

    private const float MusicFadeSeconds = 0.3f;

    /// <summary>
    /// Set by Duck and cleared by RecoverBGVolume, which ClearAudios calls once no voice is left.
    /// </summary>
    private bool _isDucked;

    /// <summary>Returns the music to the player's own volume.</summary>
    public static void RecoverBGVolume()
    {
        if (Current is not { } player)
            return;
        player._isDucked = false;
        BackMusicChange(SystemSetting.MusicVoice);
    }

    /// <summary>Sets the volume of the music, 0 to 1.</summary>
    public static void BackMusicChange(float volume) => ChangeMusic(volume, MusicFadeSeconds);

    /// <summary>Sets the volume of looping sounds, footsteps and the sounds of windows, 0 to 1.</summary>
    public static void BackSoundChange(float volume)
    {
        var (listener, fightNode) = (Listener, FightNode);
        foreach (var (node, sounds) in Current?._dicAudio ?? [])
        {
            // Music sits on these two nodes and is handled by ChangeMusic.
            if (node == listener || node == fightNode)
                continue;
            foreach (var sound in sounds.Where(static sound => sound.Row.Loop && sound.Row.type != VoiceType))
                SetVolume(sound, SystemSetting.Sound ? volume : 0);
        }
        foreach (var (_, sound) in Current?._bySource ?? [])
            SetVolume(sound, SystemSetting.Sound ? volume : 0);
    }

    private static void ChangeMusic(float volume, float fadeSeconds)
    {
        foreach (var sound in SoundsOf(Listener).Concat(SoundsOf(FightNode))
            .Where(static sound => sound.Row is { Loop: true, type: MusicType }))
        {
            // Set before the volume, so that the change below already fades at this speed.
            if (sound.Source != null)
                sound.Source.FadeSeconds = fadeSeconds;
            // Muted music plays on at 0, so it can return without a restart.
            SetVolume(sound, SystemSetting.Music && !IsMuted(sound.Row) ? volume : 0);
        }
    }

    private static void SetVolume(PlayingSound sound, float volume)
    {
        if (sound.Source != null)
            sound.Source.Volume = sound.Row.volume * volume;
    }

    private void SubscribeToSettings()
    {
        SystemSetting.musicCallback.Add(this, OnMusicSwitched);
        SystemSetting.musicVoiceCallback.Add(this, OnMusicVolumeChanged);
        SystemSetting.soundCallback.Add(this, _ => UpdateSoundVolume());
        SystemSetting.soundVoiceCallback.Add(this, _ => UpdateSoundVolume());
    }

    private void OnMusicSwitched(bool isOn)
    {
        if (!isOn)
        {
            StopMusicBack();
        }
        else if (ObjectManager.mRole is { } role)
        {
            // Switching off removed the music, so it has to be started anew, including that of a
            // running fight.
            role.PlayBGSound(true);
            SetFightMusic(role.fightState != 0);
        }
    }

    /// <summary>
    /// Ignores the new value in favour of MusicVolume, so that moving the slider during speech
    /// doesn't lift the cap.
    /// </summary>
    private void OnMusicVolumeChanged(float volume) => BackMusicChange(MusicVolume);

    private void UpdateSoundVolume() => BackSoundChange(SystemSetting.SoundVoice);

    private void Duck()
    {
        _isDucked = true;
        BackMusicChange(MusicVolume);
    }

    /// <summary>
    /// A cap, not a factor: a setting of 0.4 becomes 0.1, but 0.05 stays 0.05.
    /// </summary>
    private float MusicVolume => _isDucked ? Math.Min(DuckedVolume, SystemSetting.MusicVoice) : SystemSetting.MusicVoice;

    /// <summary>
    /// Voices ignore both volume settings. Loops begin at 0 while sounds are off, and
    /// BackSoundChange raises them later.
    /// </summary>
    private float VolumeOf(SoundTpl row) => row.volume * row.type switch
    {
        VoiceType => 1,
        MusicType when !SystemSetting.Music || IsMuted(row) => 0,
        MusicType => MusicVolume,
        _ => SystemSetting.Sound ? SystemSetting.SoundVoice : 0,
    };
}
