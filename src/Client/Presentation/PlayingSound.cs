using Orrin.Client.Resources;
using Orrin.Engine.Sound;

namespace Orrin.Client.Presentation;

/// <summary>A row of the sound table on its way to a source, and while it plays there.</summary>
internal sealed class PlayingSound(AudioSource source, SoundTpl row)
{
    private const int FirstSpatialType = 2;
    private const int Music = 0;
    private const int Voice = 4;
    private const float MusicFade = 2;
    private const double LongestClick = 2;

    private AudioClip? _clip;
    private bool _isLoading;
    private bool _hasEnded;
    private double _nextRound;

    public AudioSource Source => source;

    public SoundTpl Row => row;

    /// <summary>It has played to its end, or can't play.</summary>
    public bool IsOver => source == null || (!_isLoading && !source.IsPlaying);

    /// <summary>It plays something that a click shouldn't cut off.</summary>
    public bool IsFanfare => !IsOver && (_clip == null || _clip.Seconds > LongestClick);

    public void Load(float volume)
    {
        _isLoading = true;

        // Whoever changes it while the clip loads has the last word.
        source.Volume = volume;
        ResourceManagerEx.LoadRes(row.clip, loaded => Play((loaded[0] as AudioClip).OrNull()), LoadedWeight.Low, TYPERES.ETE_MUSIC_OGG);
    }

    /// <summary>Begins another round of a tune that has had its rest.</summary>
    public void GoOn(double now)
    {
        if (row.rest == 0 || !row.Loop || _clip == null || !IsOver)
            return;
        if (_nextRound == 0)
        {
            _nextRound = now + (row.rest * (2 + (2 * Random.Shared.NextDouble())) / 3);
        }
        else if (now >= _nextRound)
        {
            _nextRound = 0;
            source.Play();
        }
    }

    /// <summary>Stops and gives the clip back, unless the table keeps it for the next time.</summary>
    public void End()
    {
        _hasEnded = true;
        if (source != null && source.Clip == _clip)
        {
            source.Stop(row.type == Music ? MusicFade : 0);
            source.Clip = null;
        }

        if (_clip != null && !row.NeedCache)
            DestroyUtils.AssetDestroy(_clip);
        _clip = null;
    }

    /// <summary>Falls silent until the same sound is wanted there again. False when that can't be: then it has to end.</summary>
    public bool TryRest()
    {
        if (_clip == null || row.Loop || source == null)
            return false;
        source.Enabled = false;
        return true;
    }

    /// <summary>Plays once more after its rest.</summary>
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
        (source.IsSpatial, source.LeastDistance, source.GreatestDistance) =
            (row.type >= FirstSpatialType && row.type != Voice, row.minDistance, row.maxDistance);
        source.Play();
    }
}
