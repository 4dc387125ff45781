using System.Numerics;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.MainView;

/// <summary>
/// Says what a button of the main window is for while the mouse rests on it. The words are texts named after the
/// button's node: MainTip_bag.
/// </summary>
public sealed class HoverTips : MainBlock
{
    private const string Prefix = "MainTip_";
    private const double Patience = 0.35;

    /// <summary>So long a button moves under a press.</summary>
    private const double Giving = 0.6;

    /// <summary>From the button, and from the edges of the screen.</summary>
    private const float Gap = 8;

    private Node _plate = null!;
    private Node? _under;

    /// <summary>A button that gives way to a press leaves the mouse, and comes back under it.</summary>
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
        // Whoever presses knows what it is for.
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
        // Above the button, or below it where there is no room.
        var above = room.Node.ToLocalPoint(button.ToWorldPoint(new(edge.Centre.X, edge.Top, 0)));
        var below = room.Node.ToLocalPoint(button.ToWorldPoint(new(edge.Centre.X, edge.Y, 0)));
        float y = above.Y + Gap + size.Y > room.Rect.Top ? below.Y - Gap - size.Y / 2 : above.Y + Gap + size.Y / 2;
        float reach = (room.Rect.Width - size.X) / 2 - Gap;
        _plate.LocalPosition = new Vector3(Math.Clamp(above.X, room.Rect.Centre.X - reach, room.Rect.Centre.X + reach), y, 0);
    }
}

/// <summary>Tells the main window that the mouse is on its button.</summary>
public sealed class HoverTip : PointerTarget
{
    [Framework.NotStored]
    public HoverTips? Owner { get; set; }

    public override void OnPointerEnter(PointerEvent pointer) => Owner.OrNull()?.Enter(Node);

    public override void OnPointerExit(PointerEvent pointer) => Owner.OrNull()?.Exit(Node);

    /// <summary>Whoever presses knows what it is for, and the tip would lie over what opens.</summary>
    protected override void OnTouched() => Owner.OrNull()?.Press(Node);

    /// <summary>A window has come over it: the mouse leaves unnoticed.</summary>
    protected override void OnDisabled() => Owner.OrNull()?.Exit(Node);
}
