using System.Numerics;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.MainView;

/// <summary>
/// Explains a button of the main window while the mouse is over it. The text has the name of the button's node, such as MainTip_bag.
/// </summary>
public sealed class HoverTips : MainBlock
{
    private const string Prefix = "MainTip_";
    private const double Patience = 0.35;

    /// <summary>The seconds for which a button moves after a press.</summary>
    private const double Giving = 0.6;

    /// <summary>The distance from the button and from the edges of the screen.</summary>
    private const float Gap = 8;

    private Node _plate = null!;
    private Node? _under;

    /// <summary>The button that was pressed last. It moves away from the mouse and back, which mustn't open its tip again.</summary>
    private Node? _pressed;
    private double _since;
    private double _pressedAt;

    protected internal override void OnInit()
    {
        _plate = Need("HoverTip");
        var buttons = new List<Button>();
        Node.GetComponentsBelow(buttons);
        foreach (var button in buttons)
            if (TextManager.HasUIString(Prefix + button.Node.Name))
                button.Node.GetOrAddComponent<HoverTip>().Owner = this;
    }

    protected override void OnFrame()
    {
        // A player who presses a button knows what it is for.
        if (_under == null || !_under.ActiveInTree || World.Input.PointerPressed)
        {
            (_under, _plate.Active) = (null, false);
            return;
        }

        if (!_plate.Active && World.Clock.RealTime > _since + Patience)
            Show(_under);
    }

    internal void Enter(Node button)
    {
        if (button == _pressed && World.Clock.RealTime < _pressedAt + Giving)
            return;
        (_under, _since, _plate.Active) = (button, World.Clock.RealTime, false);
    }

    internal void Press(Node button)
    {
        (_pressed, _pressedAt) = (button, World.Clock.RealTime);
        Exit(button);
    }

    internal void Exit(Node button)
    {
        if (_under == button)
            (_under, _plate.Active) = (null, false);
    }

    private void Show(Node button)
    {
        Need<Text>("HoverTip/Text").Content = TextManager.GetUIString(Prefix + button.Name)!;
        _plate.Active = true;
        var (area, room) = (_plate.Area!, _plate.Parent!.Area!);
        var edge = button.Area!.Rect;
        var size = area.Size;
        // Above the button or, if there is no room, below it.
        var above = room.Node.ToLocalPoint(button.ToWorldPoint(new(edge.Centre.X, edge.Top, 0)));
        var below = room.Node.ToLocalPoint(button.ToWorldPoint(new(edge.Centre.X, edge.Y, 0)));
        float y = above.Y + Gap + size.Y > room.Rect.Top ? below.Y - Gap - size.Y / 2 : above.Y + Gap + size.Y / 2;
        float reach = (room.Rect.Width - size.X) / 2 - Gap;
        _plate.LocalPosition = new Vector3(Math.Clamp(above.X, room.Rect.Centre.X - reach, room.Rect.Centre.X + reach), y, 0);
    }
}

/// <summary>Tells the main window when the mouse is over its button.</summary>
public sealed class HoverTip : PointerTarget
{
    [Framework.NotStored]
    public HoverTips? Owner { get; set; }

    public override void OnPointerEnter(PointerEvent pointer) => Owner.OrNull()?.Enter(Node);

    public override void OnPointerExit(PointerEvent pointer) => Owner.OrNull()?.Exit(Node);

    /// <summary>A player who presses the button knows what it is for, and the tip would cover what opens.</summary>
    protected override void OnTouched() => Owner.OrNull()?.Press(Node);

    /// <summary>A window has covered the button, so the mouse can't be seen to leave it.</summary>
    protected override void OnDisabled() => Owner.OrNull()?.Exit(Node);
}
