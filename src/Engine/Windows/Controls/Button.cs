namespace Orrin.Engine.Windows;

/// <summary>Calls its listeners when it is pressed. Any window node can become one.</summary>
public class Button : Control
{
    public Sprite? NormalSprite { get; set; }

    public Sprite? HighlightedSprite { get; set; }

    public Sprite? DisabledSprite { get; set; }

    /// <summary>Hands over the node that was pressed.</summary>
    public Listeners<Node> Clicked { get; } = new();
}
