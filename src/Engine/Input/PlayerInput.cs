using System.Numerics;
using System.Runtime.InteropServices;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Input;

/// <summary>
/// The player's input. New events only arrive at the start of a frame. A short frame may have no fixed step, so a step sees the presses
/// and movements since the previous step. Touches are the same for all steps of a frame.
/// </summary>
public sealed class PlayerInput
{
    private const float PixelsPerMouseUnit = 20;

    /// <summary>Special values among the system's finger ids.</summary>
    private const long Mouse = long.MinValue, Free = long.MinValue + 1;

    private readonly World _world;
    private readonly InputView _frame = new();
    private readonly InputView _step = new();
    private readonly Queue<InputEvent> _queue = new();
    private readonly HashSet<Key> _heldKeys = [];

    /// <summary>The system's id for each finger number, or one of the special values above.</summary>
    private readonly List<long> _fingers = [];
    private readonly HashSet<int> _changedFingers = [];
    private bool _isStepping;
    private bool _hadStep;
    private int _heldButtons;
    private bool _wasEnter;
    private bool _hasScrolledList;

    internal PlayerInput(World world)
    {
        _world = world;
        world.At(FrameStage.Input, Read);
    }

    /// <summary>The source of the player's own input. Simulated events are passed to <see cref="Add"/>.</summary>
    public IInputDevice Device { get; set; } = new NoDevice();

    /// <summary>Raised when the player changes the keyboard layout, and with it the keys' labels.</summary>
    public Listeners<PlayerInput> KeyboardLayoutChanged { get; } = new();

    public ReadOnlySpan<Touch> Touches => CollectionsMarshal.AsSpan(View.Touches);

    public int TouchCount => View.Touches.Count;

    /// <summary>Where the mouse or a finger was last.</summary>
    public Vector2 PointerPosition { get; private set; }

    /// <summary>The left button or a finger went down.</summary>
    public bool PointerPressed => View.Touches.Exists(static touch => touch.Phase == TouchPhase.Began);

    public bool PointerHeld => View.Touches.Exists(static touch => touch.Phase != TouchPhase.Ended);

    /// <summary>Any key, button or finger went down.</summary>
    public bool AnyPressed => View.AnyPressed;

    /// <summary>Whether the player presses or holds anything, moves the mouse or wheel, or edits a text field.</summary>
    public bool IsBusy => AnyPressed || IsTyping || TouchCount > 0 || _heldKeys.Count > 0 || _heldButtons != 0
        || View.MouseMovement != Vector2.Zero || View.Wheel != 0 || _hasScrolledList;

    /// <summary>The latest two presses were both of Enter, even if a text field took them.</summary>
    public bool IsEnterAgain { get; private set; }

    /// <summary>Whether a text field takes the keys. The game then only sees presses of function keys.</summary>
    public bool IsTyping => _world.Pointers.Field != null;

    private InputView View => _isStepping ? _step : _frame;

    /// <summary>Adds an event as if it came from the player.</summary>
    public void Add(InputEvent input) => _queue.Enqueue(input);

    public bool IsHeld(Key key) => !IsTyping && _heldKeys.Contains(key);

    public bool WasPressed(Key key) => (!IsTyping || IsFunctionKey(key)) && View.WasPressed(key);

    /// <param name="button">0 left, 1 right, 2 middle.</param>
    public bool IsButtonHeld(int button) => (_heldButtons >> button & 1) != 0;

    public bool WasButtonPressed(int button) => (View.PressedButtons >> button & 1) != 0;

    public float Read(Axis axis) => axis switch
    {
        Axis.Horizontal => AxisValue(Key.D, Key.Right) - AxisValue(Key.A, Key.Left),
        Axis.Vertical => AxisValue(Key.W, Key.Up) - AxisValue(Key.S, Key.Down),
        Axis.MouseX => View.MouseMovement.X / PixelsPerMouseUnit,
        Axis.MouseY => View.MouseMovement.Y / PixelsPerMouseUnit,
        _ => View.Wheel,
    };

    internal void BeginStep()
    {
        _isStepping = true;
        if (_hadStep)
            _step.ClearAllButTouches();
        _hadStep = true;
    }

    internal void EndStep() => _isStepping = false;

    private static bool IsPress(in InputEvent input) =>
        input.Kind == InputKind.TouchDown || input is { Kind: InputKind.ButtonDown, Button: 0 };

    private static bool IsRelease(in InputEvent input) =>
        input.Kind is InputKind.TouchUp or InputKind.TouchCancel || input is { Kind: InputKind.ButtonUp, Button: 0 };

    private int AxisValue(Key key, Key alternative) => IsHeld(key) || IsHeld(alternative) ? 1 : 0;

    private void Read()
    {
        _frame.Begin();
        if (_hadStep)
            _step.Begin();
        _hadStep = false;
        _changedFingers.Clear();
        _hasScrolledList = false;
        while (Device.Events.TryDequeue(out var input))
            _queue.Enqueue(input);

        // If a finger goes down and up within a frame, its release and all later events wait for the next frame: both phases are then seen.
        while (_queue.TryPeek(out var next) && (!(IsPress(next) || IsRelease(next)) || _changedFingers.Add(FingerOf(next))))
            Process(_queue.Dequeue());
        _world.Pointers.EndInput();
    }

    /// <summary>Function keys write nothing, so they also work while typing.</summary>
    private static bool IsFunctionKey(Key key) => key is >= Key.F1 and <= Key.F12;

    private void Process(InputEvent input)
    {
        if (input.Kind == InputKind.FocusLost)
            ReleaseAll();
        else if (input.Kind is InputKind.Minimized or InputKind.Restored)
            _world.SetPaused(input.Kind == InputKind.Minimized);
        else if (input.Kind == InputKind.KeyboardLayoutChanged)
            KeyboardLayoutChanged.Raise(this);
        else if (!input.IsRepeat && input.Kind is InputKind.KeyDown or InputKind.Text or InputKind.ButtonDown or InputKind.TouchDown)
        {
            bool isEnter = input.Letter is Key.Enter or Key.PadEnter;
            (IsEnterAgain, _wasEnter) = (_wasEnter && isEnter, isEnter);
        }
        int finger = FingerOf(input);
        if (finger >= 0 || input.Kind is InputKind.MouseMove or InputKind.Wheel)
            PointerPosition = input.Position;
        bool isTaken = _world.Pointers.HandleInput(input, finger);
        _hasScrolledList |= isTaken && input.Kind == InputKind.Wheel;
        if (isTaken && input.Kind == InputKind.KeyDown && !IsFunctionKey(input.Key))
        {
            _frame.NoteTyping();
            _step.NoteTyping();
        }
        else if (!isTaken || input.Kind != InputKind.Wheel)
        {
            UpdateHeld(input);
            _frame.Add(input, finger);
            _step.Add(input, finger);
        }

        if (IsRelease(input) && finger >= 0)
            _fingers[finger] = Free;
    }

    private void UpdateHeld(in InputEvent input)
    {
        switch (input.Kind)
        {
            case InputKind.KeyDown:
                _heldKeys.Add(input.Key);
                break;
            case InputKind.KeyUp:
                _heldKeys.Remove(input.Key);
                break;
            case InputKind.ButtonDown:
                _heldButtons |= 1 << input.Button;
                break;
            case InputKind.ButtonUp:
                _heldButtons &= ~(1 << input.Button);
                break;
        }
    }

    /// <summary>
    /// Called when the window loses the focus. Other programs then get the release events, so nothing may stay pressed here.
    /// </summary>
    private void ReleaseAll()
    {
        _heldKeys.Clear();
        _heldButtons = 0;
        for (int finger = 0; finger < _fingers.Count; finger++)
            if (_fingers[finger] != Free)
                Process(new(InputKind.TouchCancel) { Finger = _fingers[finger], Position = PointerPosition });
    }

    /// <summary>The finger number of an event; −1 for none. A new finger gets the lowest free number.</summary>
    private int FingerOf(in InputEvent input)
    {
        long? id = input.Kind switch
        {
            InputKind.TouchDown or InputKind.TouchMove or InputKind.TouchUp or InputKind.TouchCancel => input.Finger,
            InputKind.ButtonDown or InputKind.ButtonUp when input.Button == 0 => Mouse,
            InputKind.MouseMove => Mouse,
            _ => null,
        };
        int index = id == null ? -1 : _fingers.IndexOf(id.Value);
        if (index >= 0 || !IsPress(input))
            return index;
        int freeIndex = _fingers.IndexOf(Free);
        if (freeIndex < 0)
        {
            freeIndex = _fingers.Count;
            _fingers.Add(Free);
        }

        _fingers[freeIndex] = id!.Value;
        return freeIndex;
    }
}
