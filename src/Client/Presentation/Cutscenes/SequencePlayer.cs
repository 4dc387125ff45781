using Orrin.Engine.Animation;

namespace Orrin.Client.Presentation;

/// <summary>Plays a cutscene: moves the camera and the actors below its node, and executes each event at its time.</summary>
public sealed class SequencePlayer : Component
{
    private readonly List<SequenceEvent> _events = [];
    private ClipPlayer? _clipPlayer;

    public AnimationClip? Clip { get; set; }

    /// <summary>The asset folder of the scene for which the cutscene was made, such as 3011.</summary>
    public int Scene { get; set; }

    /// <summary>Raised when the cutscene has played to its end.</summary>
    public event Action? PlaybackFinished;

    public event Action? PlaybackStopped;

    /// <summary>The cutscene has started, and is neither over nor paused.</summary>
    public bool IsPlaying => _clipPlayer != null && _clipPlayer.IsPlaying && _clipPlayer.Speed > 0;

    /// <summary>The current time in seconds.</summary>
    public float Moment => _clipPlayer.OrNull()?.Seconds ?? 0;

    /// <summary>Starts, or continues after a pause.</summary>
    public void Play()
    {
        if (_clipPlayer != null)
        {
            _clipPlayer.Speed = 1;
            return;
        }

        _events.Clear();
        Node.GetComponents(_events);
        _clipPlayer = Node.GetOrAddComponent<ClipPlayer>();
        _clipPlayer.Speed = 1;
        _clipPlayer.Ended += _ => PlaybackFinished?.Invoke();
        _clipPlayer.Play(Clip!);
    }

    public void Pause()
    {
        if (_clipPlayer != null)
            _clipPlayer.Speed = 0;
    }

    /// <summary>Jumps to another second. Events in between are skipped.</summary>
    public void Jump(float second) => _clipPlayer.OrNull()?.Play(Clip!, second);

    public void Stop()
    {
        if (_clipPlayer == null || !_clipPlayer.IsPlaying)
            return;
        _clipPlayer.Stop();
        PlaybackStopped?.Invoke();
    }

    /// <summary>Called by the clip.</summary>
    public void OnSequenceEvent(ClipEvent clipEvent) => _events[clipEvent.Int].Execute();
}
