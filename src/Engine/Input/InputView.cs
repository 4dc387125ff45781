using System.Numerics;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Input;

/// <summary>What happened during some time: since the last frame, or since the last fixed step.</summary>
internal sealed class InputView
{
    private readonly HashSet<Key> _pressed = [];
    private bool _wasTyped;

    public List<Touch> Touches { get; } = [];

    public Vector2 MouseMovement { get; private set; }

    public float Wheel { get; private set; }

    /// <summary>A bit for each mouse button that went down.</summary>
    public int PressedButtons { get; private set; }

    public bool AnyPressed =>
        _wasTyped || PressedButtons != 0 || _pressed.Count > 0 || Touches.Exists(touch => touch.Phase == TouchPhase.Began);

    public bool WasPressed(Key key) => _pressed.Contains(key);

    /// <summary>Forgets what happened; fingers that are still down stay.</summary>
    public void Begin()
    {
        ForgetAllButTouches();
        Touches.RemoveAll(static touch => touch.Phase == TouchPhase.Ended);
        for (int i = 0; i < Touches.Count; i++)
            Touches[i] = Touches[i] with { Phase = TouchPhase.Still, Movement = Vector2.Zero };
    }

    /// <summary>Keys, buttons, wheel and mouse count once, even when several steps follow each other.</summary>
    public void ForgetAllButTouches()
    {
        _pressed.Clear();
        _wasTyped = false;
        PressedButtons = 0;
        MouseMovement = Vector2.Zero;
        Wheel = 0;
    }

    /// <summary>A field took a key: nobody else may act on it, but the player is there.</summary>
    public void NoteTyping() => _wasTyped = true;

    public void Add(in InputEvent input, int finger)
    {
        switch (input.Kind)
        {
            case InputKind.KeyDown when !input.IsRepeat:
                _pressed.Add(input.Key);
                break;
            case InputKind.ButtonDown:
                PressedButtons |= 1 << input.Button;
                break;
            case InputKind.MouseMove:
                MouseMovement += input.Delta;
                break;
            case InputKind.Wheel:
                Wheel += input.Delta.Y;
                break;
        }

        if (finger >= 0)
            AddTouch(input, finger);
    }

    private void AddTouch(in InputEvent input, int finger)
    {
        int place = Touches.FindIndex(touch => touch.Finger == finger);
        if (input.Kind is InputKind.TouchDown or InputKind.ButtonDown)
        {
            if (place >= 0)
                Touches.RemoveAt(place);
            Touches.Add(new(finger, input.Position, Vector2.Zero, TouchPhase.Began));
            return;
        }

        if (place < 0)
            return;
        var old = Touches[place];
        bool isOver = input.Kind is InputKind.TouchUp or InputKind.TouchCancel or InputKind.ButtonUp;
        var phase = isOver ? TouchPhase.Ended : old.Phase == TouchPhase.Began ? TouchPhase.Began : TouchPhase.Moved;
        // A mouse that is held goes on, and stays in its place.
        Vector2 way = input.Position == old.Position ? input.Delta : input.Position - old.Position;
        Touches[place] = new(finger, input.Position, old.Movement + way, phase);
    }
}
