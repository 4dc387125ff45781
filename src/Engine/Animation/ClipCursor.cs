namespace Orrin.Engine.Animation;

/// <summary>A running clip: where it is, and which events it has passed.</summary>
internal struct ClipCursor(AnimationClip? clip, double start)
{
    /// <summary>An event at the very end belongs to the round that ends, not to the next.</summary>
    private const double LastInRound = 1 - 1e-9;

    private readonly double _length = clip != null ? Math.Max(clip.Length, 1e-3) : 1e-3;
    private double _told = Math.BitDecrement(start);

    public AnimationClip? Clip { get; } = clip;

    /// <summary>In clip lengths; the whole part counts the rounds.</summary>
    public double Time { get; private set; } = start;

    public readonly bool Loops => Clip != null && Clip.Loop;

    public readonly float Length => (float)_length;

    /// <summary>The moment of the clip that shows now, in seconds.</summary>
    public readonly float Moment => (float)(Loops ? (Time - Math.Floor(Time)) * _length : Math.Clamp(Time, 0, 1) * _length);

    public void Advance(double seconds) => Time += seconds / _length;

    /// <summary>
    /// Calls each event that lies between the last call and now exactly once, however long the frame was. What lies before the start is
    /// passed over.
    /// </summary>
    public void TellEvents(Node node)
    {
        if (Clip == null || Clip.Events.Count == 0)
            return;
        double from = _told;
        double to = Loops ? Time : Math.Min(Time, 1);
        _told = to;
        for (double round = Loops ? Math.Floor(Math.Max(from, 0)) : 0; round <= (Loops ? Math.Floor(to) : 0); round++)
            foreach (var clipEvent in Clip.Events)
            {
                double at = round + Math.Min(clipEvent.Time / _length, Loops ? LastInRound : 1);
                if (at > from && at <= to)
                    node.Send(clipEvent.Method, clipEvent);
            }
    }
}
