using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

/// <summary>Sends texts across a band, one after the other, from its right edge out to the left.</summary>
internal sealed class ScrollingLine(Node band, Text text)
{
    private const float Speed = 50;

    /// <summary>The first one is under way.</summary>
    private readonly Queue<string> _texts = [];

    /// <summary>Adds a text, unless an equal one waits or is under way.</summary>
    public void Add(string? value)
    {
        if (string.IsNullOrEmpty(value) || _texts.Contains(value))
            return;
        _texts.Enqueue(value);
        if (_texts.Count == 1)
            Send();
    }

    private void Send()
    {
        band.Active = true;
        text.Content = _texts.Peek();
        Area area = text.Node.Area!;
        float half = band.Area!.Width / 2, length = area.Width;
        area.AnchoredPosition = new(half, 0);
        area.TweenAnchoredX(-half - length, (half + length) / Speed).WithEase(Ease.Linear).InRealTime().OnEnd(End);
    }

    private void End()
    {
        _texts.Dequeue();
        if (_texts.Count > 0)
            Send();
        else
            band.Active = false;
    }
}
