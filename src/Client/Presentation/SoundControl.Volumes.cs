namespace Orrin.Client.Presentation;

/// <summary>How loud things are: what the player has set, and music that steps back while somebody speaks.</summary>
public sealed partial class SoundControl
{
    private const float DuckedVolume = 0.1f;

    /// <summary>Seconds in which music steps back or returns.</summary>
    private const float MusicGlide = 0.3f;

    private bool _isDucked;

    /// <summary>Lets the music be as loud as before somebody spoke.</summary>
    public static void RecoverBGVolume()
    {
        if (Current is not { } player)
            return;
        player._isDucked = false;
        BackMusicChange(SystemSetting.MusicVoice);
    }

    /// <summary>Sets how loud the music is, 0 to 1.</summary>
    public static void BackMusicChange(float volume) => ChangeMusic(volume, MusicGlide);

    /// <summary>Sets how loud the lasting sounds of the scene are, 0 to 1.</summary>
    public static void BackSoundChange(float volume)
    {
        var (ear, fights) = (Ear, FightNode);
        foreach (var (node, sounds) in Current?._dicAudio ?? [])
        {
            if (node == ear || node == fights)
                continue;
            foreach (var sound in sounds.Where(static sound => sound.Row.Loop && sound.Row.type != Voice))
                SetVolume(sound, SystemSetting.Sound ? volume : 0);
        }

        // Such as the steps of the role.
        foreach (var (_, sound) in Current?._lent ?? [])
            SetVolume(sound, SystemSetting.Sound ? volume : 0);
    }

    private static void ChangeMusic(float volume, float glide)
    {
        foreach (var sound in SoundsOf(Ear).Concat(SoundsOf(FightNode)).Where(static sound => sound.Row is { Loop: true, type: Music }))
        {
            if (sound.Source != null)
                sound.Source.Glide = glide;
            SetVolume(sound, SystemSetting.Music && !IsCovered(sound.Row) ? volume : 0);
        }
    }

    private static void SetVolume(PlayingSound sound, float volume)
    {
        if (sound.Source != null)
            sound.Source.Volume = sound.Row.volume * volume;
    }

    private void Listen()
    {
        SystemSetting.musicCallback.Add(this, FollowMusic);
        SystemSetting.musicVoiceCallback.Add(this, FollowMusicVoice);
        SystemSetting.soundCallback.Add(this, _ => FollowSound());
        SystemSetting.soundVoiceCallback.Add(this, _ => FollowSound());
    }

    private void FollowMusic(bool isOn)
    {
        if (!isOn)
        {
            StopMusicBack();
        }
        else if (ObjectManager.mRole is { } role)
        {
            role.PlayBGSound(true);
            FollowFight(role.fightState != 0);
        }
    }

    private void FollowMusicVoice(float volume) => BackMusicChange(MusicVolume);

    private void FollowSound() => BackSoundChange(SystemSetting.SoundVoice);

    private void Duck()
    {
        _isDucked = true;
        BackMusicChange(MusicVolume);
    }

    private float MusicVolume => _isDucked ? Math.Min(DuckedVolume, SystemSetting.MusicVoice) : SystemSetting.MusicVoice;

    private float VolumeOf(SoundTpl row) => row.volume * row.type switch
    {
        Voice => 1,
        Music when !SystemSetting.Music || IsCovered(row) => 0,
        Music => MusicVolume,
        _ => SystemSetting.Sound ? SystemSetting.SoundVoice : 0,
    };
}
