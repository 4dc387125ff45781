using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

/// <summary>Lets texts run across a band from right to left, one after the other.</summary>
internal sealed class ScrollingLine(Node band, Text text)
{
    /// <summary>In units per second, for a long text. A short one runs up to twice as fast.</summary>
    private const float Speed = 50;

    /// <summary>Without this limit, news of a busy server would arrive late.</summary>
    private const int MaxWaiting = 5;

    /// <summary>The first text is the one that is running.</summary>
    private readonly List<(string Text, bool MustShow)> _texts = [];

    /// <summary>Adds a text, unless the same text is already waiting or running.</summary>
    /// <param name="mustShow">Whether the text must not be dropped.</param>
    public void Add(string? value, bool mustShow = false)
    {
        if (string.IsNullOrEmpty(value) || _texts.Exists(entry => entry.Text == value))
            return;
        _texts.Add((value, mustShow));
        if (_texts.Count == 1)
            ShowFirst();
        else if (_texts.Count > 1 + MaxWaiting && _texts.FindIndex(1, static entry => !entry.MustShow) is > 0 and var oldest)
            _texts.RemoveAt(oldest);
    }

    private void ShowFirst()
    {
        band.Active = true;
        text.Content = _texts[0].Text;
        Area area = text.Node.Area!;
        float halfWidth = band.Area!.Width / 2, textWidth = area.Width;
        area.AnchoredPosition = new(halfWidth, 0);
        area.TweenAnchoredX(-halfWidth - textWidth, (halfWidth + textWidth) / Speed).WithEase(Ease.Linear).InRealTime().OnEnd(ShowNext);
    }

    private void ShowNext()
    {
        _texts.RemoveAt(0);
        if (_texts.Count > 0)
            ShowFirst();
        else
            band.Active = false;
    }
}
