using Orrin.Engine.Windows.Pointers;

namespace Orrin.Engine.Windows;

/// <summary>Calls its listeners when it is pressed. Any window node can become one.</summary>
public class Button : Control
{
    private Listeners<Node>? _clicked;
    private bool _isChosen;

    /// <summary>Shown by the node's image in place of its own sprite; null leaves it.</summary>
    public Sprite? NormalSprite { get; set; }

    public Sprite? HighlightedSprite { get; set; }

    public Sprite? DisabledSprite { get; set; }

    /// <summary>The listeners that the layout brings along; they come first in <see cref="Clicked"/>.</summary>
    public List<StoredCall> Calls { get; set; } = [];

    /// <summary>Looks like the one of several that counts now: the tab of the open page.</summary>
    public bool IsChosen
    {
        get => _isChosen;
        set
        {
            _isChosen = value;
            Redraw();
        }
    }

    internal override bool IsActive => _isChosen;

    /// <summary>Hands over the node that was pressed.</summary>
    public Listeners<Node> Clicked => _clicked ??= ListenToCalls();

    public override void OnPointerClick(PointerEvent pointer)
    {
        if (Usable)
            Clicked.Raise(Node);
    }

    protected override void ShowState()
    {
        base.ShowState();
        bool hasSprites = NormalSprite != null || HighlightedSprite != null || DisabledSprite != null;
        if (!hasSprites || Node == null || Node.GetComponent<Image>() is not { } image)
            return;
        image.OverrideSprite = State switch
        {
            ControlState.Disabled => DisabledSprite,
            ControlState.Normal => NormalSprite,
            _ => HighlightedSprite,
        };
    }

    private Listeners<Node> ListenToCalls()
    {
        var listeners = new Listeners<Node>();
        foreach (var call in Calls)
            listeners.Add(_ => call.Target.OrNull()?.Send(call.Method));
        return listeners;
    }
}
