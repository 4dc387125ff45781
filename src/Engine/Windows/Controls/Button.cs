using Orrin.Engine.Windows.Pointers;

namespace Orrin.Engine.Windows;

/// <summary>Raises <see cref="Clicked"/> when it is clicked. Any window node can be a button.</summary>
public class Button : Control
{
    private Listeners<Node>? _clicked;
    private bool _isChosen;

    /// <summary>Replaces the sprite of the node's image. Null keeps it.</summary>
    public Sprite? NormalSprite { get; set; }

    public Sprite? HighlightedSprite { get; set; }

    public Sprite? DisabledSprite { get; set; }

    /// <summary>The listeners that are stored with the button. They come first in <see cref="Clicked"/>.</summary>
    public List<StoredCall> Calls { get; set; } = [];

    /// <summary>Shows the button as selected, such as the tab of the open page.</summary>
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

    /// <summary>Raised with the clicked node.</summary>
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
