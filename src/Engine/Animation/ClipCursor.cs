namespace Orrin.Engine.Animation;

/// <summary>The playback position of a clip, and how far its events have been sent.</summary>
internal struct ClipCursor(AnimationClip? clip, double start)
{
    /// <summary>An event at the very end belongs to the loop that ends, not to the next.</summary>
    private const double LastInLoop = 1 - 1e-9;

    private readonly double _length = clip != null ? Math.Max(clip.Length, 1e-3) : 1e-3;
    private double _sentUntil = Math.BitDecrement(start);

    public AnimationClip? Clip { get; } = clip;

    /// <summary>In clip lengths. It goes on after the end, also if the clip doesn't loop.</summary>
    public double Time { get; private set; } = start;

    public readonly bool Loops => Clip != null && Clip.Loop;

    public readonly float Length => (float)_length;

    /// <summary>The position within the clip, in seconds.</summary>
    public readonly float Seconds => (float)(Loops ? (Time - Math.Floor(Time)) * _length : Math.Clamp(Time, 0, 1) * _length);

    public void Advance(double seconds) => Time += seconds / _length;

    public void SkipEvents() => _sentUntil = Time;

    /// <summary>
    /// Sends each event between the last call and now exactly once, however long the frame was. Events before the start are skipped. An
    /// event may start another clip in place of this one, which ends the events of this one.
    /// </summary>
    public void SendEvents(Node node)
    {
        if (Clip == null || Clip.Events.Count == 0)
            return;
        double from = _sentUntil;
        double to = Loops ? Time : Math.Min(Time, 1);
        for (double loop = Loops ? Math.Floor(Math.Max(from, 0)) : 0; loop <= (Loops ? Math.Floor(to) : 0); loop++)
            foreach (var clipEvent in Clip.Events)
            {
                double at = loop + Math.Min(clipEvent.Time / _length, Loops ? LastInLoop : 1);
                if (at <= from || at > to)
                    continue;
                _sentUntil = at;
                node.Send(clipEvent.Method, clipEvent);
                if (_sentUntil != at)
                    return;
            }

        _sentUntil = to;
    }
}
