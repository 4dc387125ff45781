using Orrin.Engine.Animation;

namespace Orrin.Client.Presentation;

/// <summary>Plays a film: moves the camera and the actors below its node, and tells each event at its moment.</summary>
public sealed class SequencePlayer : Component
{
    private readonly List<SequenceEvent> _events = [];
    private ClipPlayer? _movement;

    public AnimationClip? Clip { get; set; }

    /// <summary>The scene for which it was made, by the number of its files.</summary>
    public int Scene { get; set; }

    /// <summary>It has come to its end by itself.</summary>
    public event Action? PlaybackFinished;

    public event Action? PlaybackStopped;

    /// <summary>It has begun and neither ended nor paused.</summary>
    public bool IsPlaying => _movement != null && _movement.IsPlaying && _movement.Speed > 0;

    /// <summary>The second that shows.</summary>
    public float Moment => _movement.OrNull()?.Seconds ?? 0;

    /// <summary>Begins, or goes on after a pause.</summary>
    public void Play()
    {
        if (_movement != null)
        {
            _movement.Speed = 1;
            return;
        }

        _events.Clear();
        Node.GetComponents(_events);
        _movement = Node.GetOrAddComponent<ClipPlayer>();
        _movement.Speed = 1;
        _movement.Ended += _ => PlaybackFinished?.Invoke();
        _movement.Play(Clip!);
    }

    public void Pause()
    {
        if (_movement != null)
            _movement.Speed = 0;
    }

    /// <summary>Goes on at another second. What lies between isn't told.</summary>
    public void Jump(float second) => _movement.OrNull()?.Play(Clip!, second);

    public void Stop()
    {
        if (_movement == null || !_movement.IsPlaying)
            return;
        _movement.Stop();
        PlaybackStopped?.Invoke();
    }

    /// <summary>Called by the clip.</summary>
    public void OnSequenceEvent(ClipEvent news) => _events[news.Int].Tell();
}
