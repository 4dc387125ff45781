using System.Numerics;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using InputKind = Orrin.Engine.Platform.InputKind;

namespace Orrin.Engine.Windows.Pointers;

/// <summary>Brings what fingers, mouse and keyboard do to the windows, and knows which control was pressed last.</summary>
public sealed class PointerRouter
{
    /// <summary>Pixels that a finger may tremble without dragging.</summary>
    private const float Tremble = 8;

    /// <summary>Seconds and pixels between two taps of a finger that belong together. The system counts those of the mouse.</summary>
    private const double BetweenTaps = 0.5;
    private const float BesideTap = 32;

    /// <summary>Seconds that somebody who writes may take for the next letter.</summary>
    private const double BetweenLetters = 1;

    private readonly World _world;
    private readonly List<Press> _presses = [];
    private readonly List<Widget> _hits = [];
    private readonly List<Node> _over = [];
    private readonly List<InputField> _fields = [];
    private List<Node> _underMouse = [];
    private Vector2 _mouse = new(-1);
    private Node? _selected;
    private double _lastLetter = double.NegativeInfinity;
    private double _lastPress = double.NegativeInfinity;
    private double _strayUntil;

    internal PointerRouter(World world) => _world = world;

    /// <summary>The button, toggle, slider or field pressed last; pressing anything else selects nothing.</summary>
    [LiveResult]
    public Node? Selected => _selected.OrNull() is { ActiveInTree: true } node ? node : null;

    /// <summary>The field that takes text now, or null.</summary>
    [LiveResult]
    public InputField? Field => Selected?.GetComponent<InputField>() is { IsEditing: true } edited ? edited : null;

    /// <summary>Somebody presses, drags or writes, or did a moment ago, and may go on at the same place.</summary>
    public bool IsBusy => _presses.Exists(static press => press.IsDown)
        || _world.Clock.RealTime < Math.Max(_lastPress, _lastLetter) + BetweenLetters;

    /// <summary>Takes the selection from one node to another, or to none. A field that loses it ends its editing inside the call.</summary>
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
    /// Goes on to the next field of the same window, in the order of the nodes; after the last comes the first. What lies below a box, or
    /// outside a list, is left out: the player wouldn't see what he writes there.
    /// </summary>
    internal void FocusNext(InputField from, bool isBack)
    {
        _fields.Clear();
        from.Node.FindTopCanvas()?.Node.GetComponentsBelow(_fields, includeInactive: false);
        _fields.RemoveAll(field => field != from && (!field.IsLive || !field.Usable || field.IsReadOnly || !IsInSight(field.Node)));
        int place = _fields.IndexOf(from) + (isBack ? -1 : 1);
        if (_fields.Count > 1)
            _fields[(place + _fields.Count) % _fields.Count].Focus();
    }

    /// <summary>Whether a window lies under a finger that is down.</summary>
    public bool IsOverWindow(Touch touch) => HitAt(touch.Position) != null;

    /// <summary>Takes an event in; true when a window used it up.</summary>
    internal bool Take(in InputEvent input, int finger)
    {
        switch (input.Kind)
        {
            case InputKind.TouchDown or InputKind.ButtonDown when finger >= 0:
                _strayUntil = 0;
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
                return Turn(input);
            case InputKind.KeyDown or InputKind.Text or InputKind.Composition:
                if (Field is not { } field)
                    return IsStray(input);
                _lastLetter = _world.Clock.RealTime;
                return field.Take(input);
            default:
                return false;
        }
    }

    /// <summary>
    /// A field has gone while somebody had it open. If he was writing, the rest of his words was meant for it, up to his Enter or a pause,
    /// and is no order to the game. A key that he only holds is one.
    /// </summary>
    internal void LoseField() => _strayUntil = _lastLetter + BetweenLetters;

    private bool IsStray(in InputEvent input)
    {
        if (_world.Clock.RealTime >= _strayUntil)
            return false;
        if (input is { Kind: InputKind.KeyDown, Letter: Key.Enter or Key.PadEnter or Key.Escape })
            _strayUntil = 0;
        else if (!input.IsRepeat)
            _strayUntil = _world.Clock.RealTime + BetweenLetters;
        return true;
    }

    /// <summary>Everything that came in this frame is known: whatever moved below a resting pointer takes notice too.</summary>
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
        press.Began = _world.Clock.RealTime;
        if (press.IsMouse)
        {
            _mouse = input.Position;
            (press.Over, _underMouse) = (_underMouse, press.Over);
        }

        press.Hit = HitAt(input.Position);
        press.Link = LinkAt(press);
        var hit = press.Hit.OrNull()?.Node;
        press.Target = press.Link != null ? null : FindPressed(hit);
        var place = SheetOf(press.Target);
        press.IsStray = press.Clicks > 1 && HasComeUp(place, press.Last);
        press.Last = place;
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
        bool isNext = _world.Clock.RealTime - press.Began < BetweenTaps
            && Vector2.Distance(press.Start, position) < BesideTap * Screen.Scale;
        return isNext ? press.Clicks + 1 : 1;
    }

    private void Move(Press press, Vector2 position)
    {
        var movement = position - press.Position;
        if (!press.IsDown || movement == Vector2.Zero)
            return;
        press.Position = position;
        if (press.Dragged == null && Vector2.Distance(press.Start, position) > Tremble * Screen.Scale)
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

        // Whoever lies around what was pressed takes the finger over: no click any more.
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
        _lastPress = _world.Clock.RealTime;
        Release(press, isClick);
        if (press.Dragged != null)
            Send(press.Dragged, PointerCall.EndDrag, press.ToEvent());
        if (isClick && press.Link != null && press.Link == LinkAt(press) && press.Hit.OrNull() is Text text)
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
        if (isClick && !press.IsStray && (HitAt(press.Position)?.Node.IsBelow(target) == true || IsCovered(press, target)))
            Send(target, PointerCall.Click, pointer);
    }

    /// <summary>Something has come up over what was pressed, between the press and its release. The player meant what he saw.</summary>
    private bool IsCovered(Press press, Node target) =>
        Vector2.Distance(press.Start, press.Position) <= Tremble * Screen.Scale && _hits.Exists(hit => hit.Node.IsBelow(target));

    private void EndHidden(Press press)
    {
        if (press.Target == null || press.Target.ActiveInTree)
            return;
        var hidden = press.Target;
        press.Target = null;
        Send(hidden, PointerCall.Cancel, press.ToEvent());
    }

    private bool Turn(in InputEvent input)
    {
        var hit = HitAt(input.Position)?.Node;
        var pointer = new PointerEvent(-1, input.Position, hit) { Wheel = input.Delta };
        for (var node = FindTaker(hit, PointerHooks.Wheel); node != null; node = FindTaker(node.Parent, PointerHooks.Wheel))
            if (Send(node, PointerCall.Wheel, pointer))
                return true;
        return false;
    }

    /// <summary>Tells the nodes that the pointer left or came to. While it is down, only what it pressed takes notice.</summary>
    private void Hover(List<Node> known, Vector2 position, Press? press)
    {
        _over.Clear();
        for (var node = HitAt(position)?.Node; node != null; node = node.Parent)
            if (HasTaker(node, PointerHooks.Hover) && (press == null || press.Target == null || press.Target.IsBelow(node)))
                _over.Add(node);
        var pointer = press?.ToEvent() ?? new PointerEvent(-1, position, null);
        for (int i = known.Count - 1; i >= 0; i--)
        {
            var left = known[i];
            if (_over.Contains(left))
                continue;
            known.RemoveAt(i);
            if (left != null)
                Send(left, PointerCall.Exit, pointer);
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

    private bool IsInSight(Node node) => HitAt(node.Area!.ToScreen(node.Area.Rect.Centre))?.Node.IsBelow(node) == true;

    private static string? LinkAt(Press press) =>
        press.Hit.OrNull() is Text text ? text.LinkAt(text.Node.Area!.ToLocal(press.Position)) : null;

    /// <summary>
    /// Whether what is pressed now lies over what was pressed before, or where that was. What lay below it was there already.
    /// </summary>
    private static bool HasComeUp((Node? Sheet, int Order) now, (Node? Sheet, int Order) before) =>
        now.Sheet != null && now.Sheet != before.Sheet && now.Order >= before.Order;

    /// <summary>
    /// The window in which a node lies, or the part of it that comes and goes as a window of its own would, and how far up it
    /// lies. Nothing lies over all.
    /// </summary>
    private static (Node? Sheet, int Order) SheetOf(Node? node)
    {
        if (node == null)
            return (null, int.MaxValue);
        var sheet = node;
        while (node != null && node.Canvas == null)
            (sheet, node) = (node, node.Parent);
        return (sheet, node == null ? 0 : node.Canvas!.Order);
    }

    private static bool HasTaker(Node node, PointerHooks hooks)
    {
        foreach (var component in node.Components)
            if (component.OrNull() is PointerTarget target && target.Takes(hooks))
                return true;
        return false;
    }

    [LiveResult]
    private static Node? FindTaker(Node? from, PointerHooks hooks)
    {
        for (var node = from; node != null; node = node.Parent)
            if (HasTaker(node, hooks))
                return node;
        return null;
    }

    /// <summary>What lies below the body of a window is pressed beside it only: a button there closes the window.</summary>
    [LiveResult]
    private static Node? FindPressed(Node? hit)
    {
        for (var node = hit; node != null; node = node.Parent)
            if (HasTaker(node, PointerHooks.Press))
                return node;
            else if (node.GetComponent<Image>() is { Style: "frame" })
                return null;
        return null;
    }

    [LiveResult]
    private static Node? FindDragged(in PointerEvent pointer)
    {
        for (var node = FindTaker(pointer.Hit, PointerHooks.Drag); node != null; node = FindTaker(node.Parent, PointerHooks.Drag))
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

    /// <summary>Calls all targets of a node; an error in one is logged and stops nobody else.</summary>
    private static bool Send(Node node, PointerCall call, in PointerEvent pointer)
    {
        bool isTaken = false;
        for (int i = 0; i < node.Components.Count; i++)
        {
            if (node.Components[i].OrNull() is not PointerTarget target
                || (!target.IsLive && call is not (PointerCall.Cancel or PointerCall.Deselect)))
                continue;
            try
            {
                isTaken |= Send(target, call, pointer);
            }
            catch (Exception error)
            {
                Faults.Report(error, $"{target.GetType().Name}, pointer {call}, on {node.Path}");
            }
        }

        return isTaken;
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
