using System.Numerics;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using InputKind = Orrin.Engine.Platform.InputKind;

namespace Orrin.Engine.Windows.Pointers;

/// <summary>Dispatches input from fingers, mouse and keyboard to the windows, and keeps the selected control.</summary>
public sealed class PointerRouter
{
    /// <summary>The distance at which a press becomes a drag, in pixels at a screen scale of 1.</summary>
    private const float DragThreshold = 8;

    /// <summary>The maximum time between the taps of a double tap. For the mouse, the system counts the clicks.</summary>
    private const double DoubleTapSeconds = 0.5;

    /// <summary>The maximum distance between the taps of a double tap, in pixels at a screen scale of 1.</summary>
    private const float DoubleTapPixels = 32;

    /// <summary>A pause shorter than this still counts as typing or pressing.</summary>
    private const double BusySeconds = 1;

    private readonly World _world;
    private readonly List<Press> _presses = [];
    private readonly List<Widget> _hits = [];
    private readonly List<Node> _over = [];
    private readonly List<InputField> _fields = [];
    private List<Node> _underMouse = [];
    private Vector2 _mouse = new(-1);
    private Node? _selected;
    private double _lastKeyTime = double.NegativeInfinity;
    private double _lastPressTime = double.NegativeInfinity;
    private double _ignoreKeysUntil;

    internal PointerRouter(World world) => _world = world;

    /// <summary>
    /// The button, toggle, slider or field that was pressed last, or that code has selected. A press elsewhere clears it.
    /// </summary>
    [LiveResult]
    public Node? Selected => _selected.OrNull() is { ActiveInTree: true } node ? node : null;

    /// <summary>The field with the keyboard focus, or null.</summary>
    [LiveResult]
    public InputField? Field => Selected?.GetComponent<InputField>() is { IsEditing: true } edited ? edited : null;

    /// <summary>Whether the player is pressing, dragging or typing, or was a moment ago.</summary>
    public bool IsBusy => _presses.Exists(static press => press.IsDown)
        || _world.Clock.RealTime < Math.Max(_lastPressTime, _lastKeyTime) + BusySeconds;

    /// <summary>Selects another node, or none. A field that loses the selection ends its editing during the call.</summary>
    public void Select(Node? node)
    {
        node = node.OrNull();
        if (ReferenceEquals(node, _selected))
            return;
        var old = _selected.OrNull();
        _selected = node;
        if (old != null)
            Send(old, PointerCall.Deselect, new(-1, _world.Input.PointerPosition, node));
    }

    /// <summary>
    /// Focuses the next or previous field of the same window, in the order of the nodes. The first one follows the last. Fields that the
    /// player doesn't see are skipped.
    /// </summary>
    internal void FocusNext(InputField from, bool isBack)
    {
        _fields.Clear();
        from.Node.FindTopCanvas()?.Node.GetComponentsBelow(_fields, includeInactive: false);
        _fields.RemoveAll(field => field != from && (!field.IsLive || !field.Usable || field.IsReadOnly || !IsVisible(field.Node)));
        int index = _fields.IndexOf(from) + (isBack ? -1 : 1);
        if (_fields.Count > 1)
            _fields[(index + _fields.Count) % _fields.Count].Focus();
    }

    /// <summary>Whether a touch hits a widget.</summary>
    public bool IsOverWindow(Touch touch) => HitAt(touch.Position) != null;

    /// <summary>Handles an input event. For keys and the wheel, false leaves the event to the game.</summary>
    internal bool HandleInput(in InputEvent input, int finger)
    {
        switch (input.Kind)
        {
            case InputKind.TouchDown or InputKind.ButtonDown when finger >= 0:
                _ignoreKeysUntil = 0;
                Down(PressOf(finger), input);
                return true;
            case InputKind.MouseMove or InputKind.TouchMove:
                if (input.Kind == InputKind.MouseMove)
                    _mouse = input.Position;
                if (finger >= 0)
                    Move(PressOf(finger), input.Position);
                return true;
            case InputKind.TouchUp or InputKind.ButtonUp when finger >= 0:
                Move(PressOf(finger), input.Position);
                Up(PressOf(finger), isClick: true);
                return true;
            case InputKind.TouchCancel when finger >= 0:
                Up(PressOf(finger), isClick: false);
                return true;
            case InputKind.Wheel:
                return Scroll(input);
            case InputKind.KeyDown or InputKind.Text or InputKind.Composition:
                if (Field is not { } field)
                    return IsIgnored(input);
                _lastKeyTime = _world.Clock.RealTime;
                return field.HandleInput(input);
            default:
                return false;
        }
    }

    /// <summary>
    /// Called when a field disappears while it is edited. The keys that follow were still meant for it and must not control the game, until
    /// Enter, Escape, a click or a pause. A key that is only held down doesn't prolong this.
    /// </summary>
    internal void IgnoreRemainingKeys() => _ignoreKeysUntil = _lastKeyTime + BusySeconds;

    private bool IsIgnored(in InputEvent input)
    {
        if (_world.Clock.RealTime >= _ignoreKeysUntil)
            return false;
        if (input is { Kind: InputKind.KeyDown, Letter: Key.Enter or Key.PadEnter or Key.Escape })
            _ignoreKeysUntil = 0;
        else if (!input.IsRepeat)
            _ignoreKeysUntil = _world.Clock.RealTime + BusySeconds;
        return true;
    }

    /// <summary>Called after all input of a frame, because nodes may have moved under a resting pointer.</summary>
    internal void EndInput()
    {
        bool isMouseDown = false;
        foreach (var press in _presses)
        {
            if (!press.IsDown)
                continue;
            isMouseDown |= press.IsMouse;
            EndHidden(press);
            Hover(press.Over, press.Position, press);
        }

        if (isMouseDown)
            return;
        Hover(_underMouse, _mouse, null);
        _world.Input.Device.IsOverText = _underMouse.Exists(static node => node.GetComponent<InputField>() is { Usable: true });
    }

    private void Down(Press press, in InputEvent input)
    {
        if (press.IsDown)
            Up(press, isClick: false);
        (press.IsDown, press.IsMouse) = (true, input.Kind == InputKind.ButtonDown);
        press.Clicks = press.IsMouse ? Math.Max(1, input.Clicks) : CountTaps(press, input.Position);
        press.Start = press.Position = input.Position;
        press.StartTime = _world.Clock.RealTime;
        if (press.IsMouse)
        {
            _mouse = input.Position;
            (press.Over, _underMouse) = (_underMouse, press.Over);
        }

        press.Hit = HitAt(input.Position);
        press.Link = LinkAt(press);
        var hit = press.Hit.OrNull()?.Node;
        press.Target = press.Link != null ? null : FindPressed(hit);
        var panel = PanelOf(press.Link != null ? hit : press.Target);
        press.IsAccidental = press.Clicks > 1 && HasOpenedOver(panel, press.LastPanel);
        press.LastPanel = panel;
        var pointer = press.ToEvent();
        for (var node = hit; node != null; node = node.Parent)
            Send(node, PointerCall.Touched, pointer);
        Select(press.Target.OrNull()?.GetComponent<Control>() is { Usable: true, IsSelectable: true } control ? control.Node : null);
        Hover(press.Over, press.Position, press);
        if (press.Target != null)
            Send(press.Target, PointerCall.Down, pointer);
    }

    private int CountTaps(Press press, Vector2 position)
    {
        bool isNext = _world.Clock.RealTime - press.StartTime < DoubleTapSeconds
            && Vector2.Distance(press.Start, position) < DoubleTapPixels * Screen.Scale;
        return isNext ? press.Clicks + 1 : 1;
    }

    private void Move(Press press, Vector2 position)
    {
        var movement = position - press.Position;
        if (!press.IsDown || movement == Vector2.Zero)
            return;
        press.Position = position;
        if (press.Dragged == null && Vector2.Distance(press.Start, position) > DragThreshold * Screen.Scale)
            BeginDrag(press);
        if (press.Dragged != null)
            Send(press.Dragged, PointerCall.Drag, press.ToEvent(movement));
    }

    private void BeginDrag(Press press)
    {
        var pointer = press.ToEvent(press.Position - press.Start);
        press.Dragged = FindDragged(pointer);
        if (press.Dragged == null)
            return;

        // The drag belongs to another node than the press, so there is no click.
        if (press.Dragged != press.Target)
            Release(press, isClick: false);
        press.Link = null;
        Send(press.Dragged, PointerCall.BeginDrag, pointer);
    }

    private void Up(Press press, bool isClick)
    {
        if (!press.IsDown)
            return;
        EndHidden(press);
        Hover(press.Over, press.Position, press);
        press.IsDown = false;
        _lastPressTime = _world.Clock.RealTime;
        Release(press, isClick);
        if (press.Dragged != null)
            Send(press.Dragged, PointerCall.EndDrag, press.ToEvent());
        if (isClick && !press.IsAccidental && press.Link != null && press.Link == LinkAt(press) && press.Hit.OrNull() is Text text)
            text.LinkClicked.Raise(press.Link);
        (press.Hit, press.Dragged, press.Link) = (null, null, null);
        if (press.IsMouse)
            (press.Over, _underMouse) = (_underMouse, press.Over);
        else
            Hover(press.Over, new(-1), null);
    }

    private void Release(Press press, bool isClick)
    {
        var target = press.Target;
        press.Target = null;
        if (target == null)
            return;
        var pointer = press.ToEvent();
        Send(target, PointerCall.Up, pointer);
        if (isClick && !press.IsAccidental && (HitAt(press.Position)?.Node.IsBelow(target) == true || IsCovered(press, target)))
            Send(target, PointerCall.Click, pointer);
    }

    /// <summary>
    /// Something may have appeared over the pressed node before the release. The click still counts, because the player meant that node.
    /// </summary>
    private bool IsCovered(Press press, Node target) =>
        Vector2.Distance(press.Start, press.Position) <= DragThreshold * Screen.Scale && _hits.Exists(hit => hit.Node.IsBelow(target));

    private void EndHidden(Press press)
    {
        if (press.Target == null || press.Target.ActiveInTree)
            return;
        var hidden = press.Target;
        press.Target = null;
        Send(hidden, PointerCall.Cancel, press.ToEvent());
    }

    private bool Scroll(in InputEvent input)
    {
        var hit = HitAt(input.Position)?.Node;
        var pointer = new PointerEvent(-1, input.Position, hit) { Wheel = input.Delta };
        for (var node = FindTarget(hit, PointerHooks.Wheel); node != null; node = FindTarget(node.Parent, PointerHooks.Wheel))
            if (Send(node, PointerCall.Wheel, pointer))
                return true;
        return false;
    }

    /// <summary>Sends enter and exit events. While a node is pressed, the pointer can only enter that node and its parents.</summary>
    private void Hover(List<Node> known, Vector2 position, Press? press)
    {
        _over.Clear();
        for (var node = HitAt(position)?.Node; node != null; node = node.Parent)
            if (HasTarget(node, PointerHooks.Hover) && (press == null || press.Target == null || press.Target.IsBelow(node)))
                _over.Add(node);
        var pointer = press?.ToEvent() ?? new PointerEvent(-1, position, null);
        for (int i = known.Count - 1; i >= 0; i--)
        {
            var exited = known[i];
            if (_over.Contains(exited))
                continue;
            known.RemoveAt(i);
            if (exited != null)
                Send(exited, PointerCall.Exit, pointer);
        }

        for (int i = 0; i < _over.Count; i++)
        {
            if (known.Contains(_over[i]))
                continue;
            known.Add(_over[i]);
            Send(_over[i], PointerCall.Enter, pointer);
        }
    }

    private Press PressOf(int finger)
    {
        while (_presses.Count <= finger)
            _presses.Add(new(_presses.Count));
        return _presses[finger];
    }

    [LiveResult]
    private Widget? HitAt(Vector2 position)
    {
        _hits.Clear();
        Canvas.FindAt(position, _hits);
        return _hits.Count > 0 ? _hits[0] : null;
    }

    private bool IsVisible(Node node) => HitAt(node.Area!.ToScreen(node.Area.Rect.Centre))?.Node.IsBelow(node) == true;

    private static string? LinkAt(Press press) =>
        press.Hit.OrNull() is Text text ? text.LinkAt(text.Node.Area!.ToLocal(press.Position)) : null;

    /// <summary>
    /// Whether the pressed panel seems to have opened since the previous press, over the panel of that press or in its place. One with a
    /// lower order was probably open before.
    /// </summary>
    private static bool HasOpenedOver((Node? Panel, int Order) now, (Node? Panel, int Order) before) =>
        now.Panel != null && now.Panel != before.Panel && now.Order >= before.Order;

    /// <summary>
    /// The panel that a node belongs to, and the order of its canvas. The panel is the node's ancestor right below the canvas, or the node
    /// itself, and probably opens and closes as a whole. Without a node, the order is so high that the next press is never accidental.
    /// </summary>
    private static (Node? Panel, int Order) PanelOf(Node? node)
    {
        if (node == null)
            return (null, int.MaxValue);
        var panel = node;
        while (node != null && node.Canvas == null)
            (panel, node) = (node, node.Parent);
        return (panel, node == null ? 0 : node.Canvas!.Order);
    }

    private static bool HasTarget(Node node, PointerHooks hooks)
    {
        foreach (var component in node.Components)
            if (component.OrNull() is PointerTarget target && target.Takes(hooks))
                return true;
        return false;
    }

    [LiveResult]
    private static Node? FindTarget(Node? from, PointerHooks hooks)
    {
        for (var node = from; node != null; node = node.Parent)
            if (HasTarget(node, hooks))
                return node;
        return null;
    }

    /// <summary>The search ends at a frame. A button around the frame is only for presses beside it.</summary>
    [LiveResult]
    private static Node? FindPressed(Node? hit)
    {
        for (var node = hit; node != null; node = node.Parent)
            if (HasTarget(node, PointerHooks.Press))
                return node;
            else if (node.GetComponent<Image>() is { Style: "frame" })
                return null;
        return null;
    }

    [LiveResult]
    private static Node? FindDragged(in PointerEvent pointer)
    {
        for (var node = FindTarget(pointer.Hit, PointerHooks.Drag); node != null; node = FindTarget(node.Parent, PointerHooks.Drag))
            foreach (var component in node.Components)
                if (component.OrNull() is PointerTarget target && target.Takes(PointerHooks.Drag) && target.TakesDrag(pointer))
                    return node;
        return null;
    }

    private enum PointerCall
    {
        Touched,
        Down,
        Up,
        Click,
        Enter,
        Exit,
        BeginDrag,
        Drag,
        EndDrag,
        Cancel,
        Deselect,
        Wheel,
    }

    /// <summary>
    /// Calls the targets of a node. Disabled ones only learn of a cancelled press or a deselection. An exception in one is logged and
    /// doesn't stop the others.
    /// </summary>
    private static bool Send(Node node, PointerCall call, in PointerEvent pointer)
    {
        bool isHandled = false;
        for (int i = 0; i < node.Components.Count; i++)
        {
            if (node.Components[i].OrNull() is not PointerTarget target
                || (!target.IsLive && call is not (PointerCall.Cancel or PointerCall.Deselect)))
                continue;
            try
            {
                isHandled |= Send(target, call, pointer);
            }
            catch (Exception error)
            {
                Faults.Report(error, $"{target.GetType().Name}, pointer {call}, on {node.Path}");
            }
        }

        return isHandled;
    }

    private static bool Send(PointerTarget target, PointerCall call, in PointerEvent pointer)
    {
        switch (call)
        {
            case PointerCall.Touched: target.OnTouched(); break;
            case PointerCall.Down: target.OnPointerDown(pointer); break;
            case PointerCall.Up: target.OnPointerUp(pointer); break;
            case PointerCall.Click: target.OnPointerClick(pointer); break;
            case PointerCall.Enter: target.OnPointerEnter(pointer); break;
            case PointerCall.Exit: target.OnPointerExit(pointer); break;
            case PointerCall.BeginDrag: target.OnBeginDrag(pointer); break;
            case PointerCall.Drag: target.OnDrag(pointer); break;
            case PointerCall.EndDrag: target.OnEndDrag(pointer); break;
            case PointerCall.Cancel: target.OnCancel(pointer); break;
            case PointerCall.Deselect: target.OnDeselect(pointer); break;
            case PointerCall.Wheel: return target.OnWheel(pointer);
        }

        return true;
    }
}
