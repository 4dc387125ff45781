using System.Numerics;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.MainView;

/// <summary>
/// Explains a button of the main window while the mouse is over it. The text of the button "bag" is MainTip_bag.
/// </summary>
public sealed class HoverTips : MainBlock
{
    private const string TextKeyPrefix = "MainTip_";
    private const double DelaySeconds = 0.35;

    /// <summary>For this long after a press, the button's tip doesn't open.</summary>
    private const double PressAnimationSeconds = 0.6;

    /// <summary>The distance between the tip and its button, and the minimum distance between the tip and the screen's sides.</summary>
    private const float Gap = 8;

    private Node _tip = null!;
    private Node? _hovered;

    /// <summary>Its tip mustn't open again at once.</summary>
    private Node? _lastPressed;
    private double _hoverStart;
    private double _pressTime;

    protected internal override void OnInit()
    {
        _tip = Need("HoverTip");
        var buttons = new List<Button>();
        Node.GetComponentsBelow(buttons, includeInactive: true);
        foreach (var button in buttons)
            if (TextManager.HasUIString(TextKeyPrefix + button.Node.Name))
                button.Node.GetOrAddComponent<HoverTip>().Owner = this;
    }

    protected override void OnFrame()
    {
        // Players who press a button know what it does.
        if (_hovered == null || !_hovered.ActiveInTree || World.Input.PointerPressed)
        {
            (_hovered, _tip.Active) = (null, false);
            return;
        }

        if (!_tip.Active && World.Clock.RealTime > _hoverStart + DelaySeconds)
            Show(_hovered);
    }

    internal void Enter(Node button)
    {
        if (button == _lastPressed && World.Clock.RealTime < _pressTime + PressAnimationSeconds)
            return;
        (_hovered, _hoverStart, _tip.Active) = (button, World.Clock.RealTime, false);
    }

    internal void Press(Node button)
    {
        (_lastPressed, _pressTime) = (button, World.Clock.RealTime);
        Exit(button);
    }

    internal void Exit(Node button)
    {
        if (_hovered == button)
            (_hovered, _tip.Active) = (null, false);
    }

    private void Show(Node button)
    {
        Need<Text>("HoverTip/Text").Content = TextManager.GetUIString(TextKeyPrefix + button.Name)!;
        _tip.Active = true;
        var (area, parent) = (_tip.Area!, _tip.Parent!.Area!);
        var buttonRect = button.Area!.Rect;
        var size = area.Size;
        // Above the button or, if there is no space, below it.
        var above = parent.Node.ToLocalPoint(button.ToWorldPoint(new(buttonRect.Centre.X, buttonRect.Top, 0)));
        var below = parent.Node.ToLocalPoint(button.ToWorldPoint(new(buttonRect.Centre.X, buttonRect.Y, 0)));
        float y = above.Y + Gap + size.Y > parent.Rect.Top ? below.Y - Gap - size.Y / 2 : above.Y + Gap + size.Y / 2;
        float maxOffset = (parent.Rect.Width - size.X) / 2 - Gap;
        _tip.LocalPosition = new Vector3(Math.Clamp(above.X, parent.Rect.Centre.X - maxOffset, parent.Rect.Centre.X + maxOffset), y, 0);
    }
}

/// <summary>Tells <see cref="HoverTips"/> what happens to its button.</summary>
public sealed class HoverTip : PointerTarget
{
    [Framework.NotStored]
    public HoverTips? Owner { get; set; }

    public override void OnPointerEnter(PointerEvent pointer) => Owner.OrNull()?.Enter(Node);

    public override void OnPointerExit(PointerEvent pointer) => Owner.OrNull()?.Exit(Node);

    /// <summary>Players who press the button know what it does.</summary>
    protected override void OnTouched() => Owner.OrNull()?.Press(Node);

    /// <summary>Called when the button is hidden. Then no event reports that the mouse has left it.</summary>
    protected override void OnDisabled() => Owner.OrNull()?.Exit(Node);
}
