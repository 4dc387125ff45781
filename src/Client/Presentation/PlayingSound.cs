using Orrin.Client.Resources;
using Orrin.Engine.Sound;

namespace Orrin.Client.Presentation;

/// <summary>A sound of the sound table, on an audio source.</summary>
internal sealed class PlayingSound(AudioSource source, SoundTpl row)
{
    private const int FirstSpatialType = 2;
    private const int MusicType = 0;
    private const int VoiceType = 4;
    private const float MusicFadeSeconds = 2;
    private const double MaxClickSeconds = 2;

    private AudioClip? _clip;
    private bool _isLoading;
    private bool _hasEnded;
    private double _nextStart;

    public AudioSource Source => source;

    public SoundTpl Row => row;

    /// <summary>It has played to its end, or can't play.</summary>
    public bool IsOver => source == null || (!_isLoading && !source.IsPlaying);

    /// <summary>The next click mustn't cut it off: it is longer than a click, or still loading.</summary>
    public bool IsFanfare => !IsOver && (_clip == null || _clip.Seconds > MaxClickSeconds);

    public void Load(float volume)
    {
        _isLoading = true;

        // Set before the clip loads, so that later changes aren't overwritten.
        source.Volume = volume;
        ResourceManagerEx.LoadRes(row.clip, loaded => Play((loaded[0] as AudioClip).OrNull()), LoadedWeight.Low, TYPERES.ETE_MUSIC_OGG);
    }

    /// <summary>Restarts a loop that pauses between its rounds, once the pause is over.</summary>
    public void RestartAfterPause(double now)
    {
        if (row.rest == 0 || !row.Loop || _clip == null || !IsOver)
            return;
        if (_nextStart == 0)
        {
            _nextStart = now + (row.rest * (2 + (2 * Random.Shared.NextDouble())) / 3);
        }
        else if (now >= _nextStart)
        {
            _nextStart = 0;
            source.Play();
        }
    }

    /// <summary>Stops the sound and unloads its clip, unless the table says to cache that.</summary>
    public void End()
    {
        _hasEnded = true;
        if (source != null && source.Clip == _clip)
        {
            source.Stop(row.type == MusicType ? MusicFadeSeconds : 0);
            source.Clip = null;
        }

        if (_clip != null && !row.NeedCache)
            DestroyUtils.AssetDestroy(_clip);
        _clip = null;
    }

    /// <summary>Disables the source until the same sound is played there again. False if the sound can't be reused and must end.</summary>
    public bool TryRest()
    {
        if (_clip == null || row.Loop || source == null)
            return false;
        source.Enabled = false;
        return true;
    }

    /// <summary>Plays again after <see cref="TryRest"/>.</summary>
    public void PlayAgain(float volume)
    {
        source.Volume = volume;
        source.Enabled = true;
    }

    public void EndWithSource()
    {
        End();
        if (source != null)
            source.Destroy();
    }

    private void Play(AudioClip? clip)
    {
        _isLoading = false;
        _clip = clip;
        if (_hasEnded || source == null)
        {
            End();
            return;
        }

        if (clip == null)
            return;
        (source.Clip, source.Loops) = (clip, row.Loop && row.rest == 0);
        (source.IsSpatial, source.MinDistance, source.MaxDistance) =
            (row.type >= FirstSpatialType && row.type != VoiceType, row.minDistance, row.maxDistance);
        source.Play();
    }
}
