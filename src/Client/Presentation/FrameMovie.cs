using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Shows its materials one after the other on the image of its node, from the moment the node appears.</summary>
public class FrameMovie : Component
{
    private readonly Dictionary<int, List<Action>> _dMovieEvents = [];
    private int _curFrame;
    private double _fDelta;

    public List<Material> m_materials { get; set; } = [];

    /// <summary>Seconds per frame.</summary>
    public float fSep { get; set; } = 0.05f;

    public bool IsLoop { get; set; } = true;

    /// <summary>Hides the node at the end of a movie that doesn't loop.</summary>
    public bool hide { get; set; } = true;

    /// <summary>Called after the last frame of a movie that doesn't loop.</summary>
    public Action? action { get; set; }

    public int FrameCount => m_materials.Count;

    /// <summary>Shows a frame. If the movie runs, it continues from there.</summary>
    public void Play(int iFrame)
    {
        if (FrameCount == 0)
            return;
        _curFrame = iFrame < FrameCount ? iFrame : IsLoop ? 0 : FrameCount - 1;
        if (Node.GetComponent<Image>() is { } image)
        {
            image.Material = m_materials[_curFrame];
            image.SetNaturalSize();
        }

        foreach (var call in _dMovieEvents.GetValueOrDefault(_curFrame)?.ToArray() ?? [])
            call();
        if (iFrame >= FrameCount && !IsLoop)
            End();
    }

    /// <summary>Ends the movie for good and drops its materials.</summary>
    public void Finish()
    {
        Node.Active = false;
        m_materials = [];
        if (Node.GetComponent<Image>() is { } image)
            image.Material = null;
    }

    /// <summary>Calls an action whenever the frame is shown.</summary>
    public void RegistMovieEvent(int frame, Action callback)
    {
        if (!_dMovieEvents.TryGetValue(frame, out var calls))
            _dMovieEvents[frame] = calls = [];
        calls.Add(callback);
    }

    public void UnregistMovieEvent(int frame, Action callback) => _dMovieEvents.GetValueOrDefault(frame)?.Remove(callback);

    protected override void OnEnabled() => Play(_curFrame);

    protected override void OnFrame()
    {
        _fDelta += World.Clock.FrameTime;
        if (_fDelta <= fSep)
            return;
        _fDelta = 0;
        Play(_curFrame + 1);
    }

    private void End()
    {
        Enabled = false;
        if (hide)
            Node.Active = false;
        action?.Invoke();
    }
}
