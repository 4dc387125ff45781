using System.Numerics;
using System.Runtime.InteropServices;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Input;

/// <summary>
/// What players do. It changes only at the start of a frame. Inside fixed steps it tells what happened since the last one, so that short
/// frames lose nothing; all steps of a frame see the same touches.
/// </summary>
public sealed class PlayerInput
{
    private const float PixelsPerMouseUnit = 20;

    /// <summary>Stand among the system's numbers of fingers.</summary>
    private const long Mouse = long.MinValue, Free = long.MinValue + 1;

    private readonly World _world;
    private readonly InputView _frame = new();
    private readonly InputView _step = new();
    private readonly Queue<InputEvent> _waiting = new();
    private readonly HashSet<Key> _held = [];

    /// <summary>The system's number of the finger at each place; the mouse has its own.</summary>
    private readonly List<long> _fingers = [];
    private readonly HashSet<int> _changed = [];
    private bool _isStepping;
    private bool _hadStep;
    private int _heldButtons;
    private bool _wasEnter;

    internal PlayerInput(World world)
    {
        _world = world;
        world.At(FrameStage.Input, Read);
    }

    /// <summary>Where input comes from; tests and stages add to it with <see cref="Add"/>.</summary>
    public IInputDevice Device { get; set; } = new NoDevice();

    /// <summary>Tells that the player has turned to another layout of his keyboard, and keys have other names.</summary>
    public Listeners<PlayerInput> Relabelled { get; } = new();

    public ReadOnlySpan<Touch> Touches => CollectionsMarshal.AsSpan(View.Touches);

    public int TouchCount => View.Touches.Count;

    /// <summary>Where the mouse is, or the finger that moved last.</summary>
    public Vector2 PointerPosition { get; private set; }

    /// <summary>The left button or a finger went down.</summary>
    public bool PointerPressed => View.Touches.Exists(static touch => touch.Phase == TouchPhase.Began);

    public bool PointerHeld => View.Touches.Exists(static touch => touch.Phase != TouchPhase.Ended);

    /// <summary>Any key, button or finger went down.</summary>
    public bool AnyPressed => View.AnyPressed;

    /// <summary>The player is there: something is pressed or held, or the mouse moves.</summary>
    public bool IsBusy => AnyPressed || IsTyping || TouchCount > 0 || _held.Count > 0 || _heldButtons != 0
        || View.MouseMovement != Vector2.Zero || View.Wheel != 0;

    /// <summary>The latest two presses were both of Enter, also in a field.</summary>
    public bool IsEnterAgain { get; private set; }

    /// <summary>A text field takes the keys; for everybody else they are up.</summary>
    public bool IsTyping => _world.Pointers.Field != null;

    private InputView View => _isStepping ? _step : _frame;

    /// <summary>Adds something as if the player had done it.</summary>
    public void Add(InputEvent input) => _waiting.Enqueue(input);

    public bool IsHeld(Key key) => !IsTyping && _held.Contains(key);

    public bool WasPressed(Key key) => (!IsTyping || IsFunctionKey(key)) && View.WasPressed(key);

    /// <param name="button">0 left, 1 right, 2 middle.</param>
    public bool IsButtonHeld(int button) => (_heldButtons >> button & 1) != 0;

    public bool WasButtonPressed(int button) => (View.PressedButtons >> button & 1) != 0;

    public float Read(Axis axis) => axis switch
    {
        Axis.Horizontal => Pull(Key.D, Key.Right) - Pull(Key.A, Key.Left),
        Axis.Vertical => Pull(Key.W, Key.Up) - Pull(Key.S, Key.Down),
        Axis.MouseX => View.MouseMovement.X / PixelsPerMouseUnit,
        Axis.MouseY => View.MouseMovement.Y / PixelsPerMouseUnit,
        _ => View.Wheel,
    };

    internal void BeginStep()
    {
        _isStepping = true;
        if (_hadStep)
            _step.ForgetAllButTouches();
        _hadStep = true;
    }

    internal void EndStep() => _isStepping = false;

    private static bool IsPress(in InputEvent input) =>
        input.Kind == InputKind.TouchDown || input is { Kind: InputKind.ButtonDown, Button: 0 };

    private static bool IsRelease(in InputEvent input) =>
        input.Kind is InputKind.TouchUp or InputKind.TouchCancel || input is { Kind: InputKind.ButtonUp, Button: 0 };

    private int Pull(Key key, Key other) => IsHeld(key) || IsHeld(other) ? 1 : 0;

    private void Read()
    {
        _frame.Begin();
        if (_hadStep)
            _step.Begin();
        _hadStep = false;
        _changed.Clear();
        while (Device.Events.TryDequeue(out var input))
            _waiting.Enqueue(input);

        // A finger that comes and goes within a frame is seen in both phases: the rest waits for the next frame, in order.
        while (_waiting.TryPeek(out var next) && (!(IsPress(next) || IsRelease(next)) || _changed.Add(FingerOf(next))))
            Take(_waiting.Dequeue());
        _world.Pointers.EndInput();
    }

    /// <summary>They write nothing, so they work in a field too.</summary>
    private static bool IsFunctionKey(Key key) => key is >= Key.F1 and <= Key.F12;

    private void Take(InputEvent input)
    {
        if (input.Kind == InputKind.FocusLost)
            LetGo();
        else if (input.Kind is InputKind.Minimized or InputKind.Restored)
            _world.SetPaused(input.Kind == InputKind.Minimized);
        else if (input.Kind == InputKind.Relabelled)
            Relabelled.Raise(this);
        else if (!input.IsRepeat && input.Kind is InputKind.KeyDown or InputKind.Text or InputKind.ButtonDown or InputKind.TouchDown)
        {
            bool isEnter = input.Letter is Key.Enter or Key.PadEnter;
            (IsEnterAgain, _wasEnter) = (_wasEnter && isEnter, isEnter);
        }
        int finger = FingerOf(input);
        if (finger >= 0 || input.Kind is InputKind.MouseMove or InputKind.Wheel)
            PointerPosition = input.Position;
        bool isTaken = _world.Pointers.Take(input, finger);
        if (isTaken && input.Kind == InputKind.KeyDown && !IsFunctionKey(input.Key))
        {
            _frame.NoteTyping();
            _step.NoteTyping();
        }
        else if (!isTaken || input.Kind != InputKind.Wheel)
        {
            Hold(input);
            _frame.Add(input, finger);
            _step.Add(input, finger);
        }

        if (IsRelease(input) && finger >= 0)
            _fingers[finger] = Free;
    }

    private void Hold(in InputEvent input)
    {
        switch (input.Kind)
        {
            case InputKind.KeyDown:
                _held.Add(input.Key);
                break;
            case InputKind.KeyUp:
                _held.Remove(input.Key);
                break;
            case InputKind.ButtonDown:
                _heldButtons |= 1 << input.Button;
                break;
            case InputKind.ButtonUp:
                _heldButtons &= ~(1 << input.Button);
                break;
        }
    }

    /// <summary>Another program gets the rest: nothing may stay pressed for ever.</summary>
    private void LetGo()
    {
        _held.Clear();
        _heldButtons = 0;
        for (int finger = 0; finger < _fingers.Count; finger++)
            if (_fingers[finger] != Free)
                Take(new(InputKind.TouchCancel) { Finger = _fingers[finger], Position = PointerPosition });
    }

    /// <summary>The touch that an event belongs to; −1 for none. A new finger gets the lowest free number.</summary>
    private int FingerOf(in InputEvent input)
    {
        long? id = input.Kind switch
        {
            InputKind.TouchDown or InputKind.TouchMove or InputKind.TouchUp or InputKind.TouchCancel => input.Finger,
            InputKind.ButtonDown or InputKind.ButtonUp when input.Button == 0 => Mouse,
            InputKind.MouseMove => Mouse,
            _ => null,
        };
        int known = id == null ? -1 : _fingers.IndexOf(id.Value);
        if (known >= 0 || !IsPress(input))
            return known;
        int free = _fingers.IndexOf(Free);
        if (free < 0)
        {
            free = _fingers.Count;
            _fingers.Add(Free);
        }

        _fingers[free] = id!.Value;
        return free;
    }
}
