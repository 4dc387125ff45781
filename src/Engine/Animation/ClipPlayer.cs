namespace Orrin.Engine.Animation;

/// <summary>Plays single clips, without states.</summary>
public sealed class ClipPlayer : Component, IAnimated
{
    private readonly Dictionary<string, AnimationClip> _named = [];
    private ClipBinding? _binding;
    private ClipCursor _cursor;

    public List<AnimationClip> Clips { get; set; } = [];

    /// <summary>Plays whenever the component becomes live.</summary>
    public AnimationClip? DefaultClip { get; set; }

    public float Speed { get; set; } = 1;

    public bool IsPlaying { get; private set; }

    /// <summary>The position within the clip, in seconds.</summary>
    public float Seconds => _cursor.Clip == null ? 0 : _cursor.Seconds;

    /// <summary>Raised when a clip that doesn't loop has ended.</summary>
    public event Action<ClipPlayer>? Ended;

    /// <summary>
    /// Adds a clip under a name, and replaces another one with that name. The name of the clip itself stays, since others may play it too.
    /// </summary>
    public void Add(AnimationClip clip, string name) => _named[name] = clip;

    /// <summary>Plays a clip from its start; false when there is none of that name.</summary>
    public bool Play(string name)
    {
        var clip = _named.GetValueOrDefault(name).OrNull() ?? Clips.Find(clip => clip.Name == name);
        if (clip == null)
            return false;
        Play(clip);
        return true;
    }

    /// <param name="from">The position to start at, in seconds. Events before it are skipped.</param>
    public void Play(AnimationClip clip, float from = 0)
    {
        _cursor = new ClipCursor(clip, clip.Length > 0 ? from / clip.Length : 0);
        IsPlaying = true;
    }

    public void Stop() => IsPlaying = false;

    void IAnimated.Animate(double seconds)
    {
        if (!IsPlaying)
            return;
        _cursor.Advance(seconds * Speed);
        Show(_cursor);
        var clip = _cursor.Clip;
        _cursor.SendEvents(Node);
        if (!ReferenceEquals(clip, _cursor.Clip) || _cursor.Loops || _cursor.Time < 1)
            return;
        IsPlaying = false;
        Ended?.Invoke(this);
    }

    protected internal override void OnEnabled()
    {
        AnimationFrame.Of(World).Add(this);
        if (DefaultClip != null)
            Play(DefaultClip);
    }

    protected internal override void OnDisabled() => AnimationFrame.Of(World).Remove(this);

    private void Show(in ClipCursor cursor)
    {
        if (cursor.Clip == null)
            return;
        _binding ??= new ClipBinding(Node);
        _binding.Add(cursor.Clip, cursor.Seconds, 1);
        _binding.Apply();
    }
}
