using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

/// <summary>Lets texts run across a band from right to left, one after the other.</summary>
internal sealed class ScrollingLine(Node band, Text text)
{
    private const float Speed = 50;

    /// <summary>
    /// Each text takes about 15 seconds. If more are waiting, the oldest is dropped. Otherwise news of a busy server would arrive hours
    /// late.
    /// </summary>
    private const int MostWaiting = 5;

    /// <summary>The first text is the one that is running.</summary>
    private readonly List<(string Text, bool Stays)> _texts = [];

    /// <summary>Adds a text, unless the same text is already waiting or running.</summary>
    /// <param name="stays">Whether the text must not be dropped.</param>
    public void Add(string? value, bool stays = false)
    {
        if (string.IsNullOrEmpty(value) || _texts.Exists(one => one.Text == value))
            return;
        _texts.Add((value, stays));
        if (_texts.Count == 1)
            Send();
        else if (_texts.Count > 1 + MostWaiting && _texts.FindIndex(1, static one => !one.Stays) is > 0 and var oldest)
            _texts.RemoveAt(oldest);
    }

    private void Send()
    {
        band.Active = true;
        text.Content = _texts[0].Text;
        Area area = text.Node.Area!;
        float half = band.Area!.Width / 2, length = area.Width;
        area.AnchoredPosition = new(half, 0);
        area.TweenAnchoredX(-half - length, (half + length) / Speed).WithEase(Ease.Linear).InRealTime().OnEnd(End);
    }

    private void End()
    {
        _texts.RemoveAt(0);
        if (_texts.Count > 0)
            Send();
        else
            band.Active = false;
    }
}
