using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

/// <summary>Sends texts across a band, one after the other, from its right edge out to the left.</summary>
internal sealed class ScrollingLine(Node band, Text text)
{
    private const float Speed = 50;

    /// <summary>Each takes a quarter of a minute. Of more the oldest give way, or a busy server's news would come hours late.</summary>
    private const int MostWaiting = 5;

    /// <summary>The first one is under way.</summary>
    private readonly List<(string Text, bool Stays)> _texts = [];

    /// <summary>Adds a text, unless an equal one waits or is under way.</summary>
    /// <param name="stays">It gives way to none.</param>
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
