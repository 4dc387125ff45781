using System.Numerics;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Input;

/// <summary>The input of a period: since the last frame, or since the last fixed step.</summary>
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

    /// <summary>Begins a new period. Touches that are still down stay.</summary>
    public void Begin()
    {
        ClearAllButTouches();
        Touches.RemoveAll(static touch => touch.Phase == TouchPhase.Ended);
        for (int i = 0; i < Touches.Count; i++)
            Touches[i] = Touches[i] with { Phase = TouchPhase.Still, Movement = Vector2.Zero };
    }

    /// <summary>Forgets presses, wheel and mouse movement: if a frame has several fixed steps, only the first one sees them.</summary>
    public void ClearAllButTouches()
    {
        _pressed.Clear();
        _wasTyped = false;
        PressedButtons = 0;
        MouseMovement = Vector2.Zero;
        Wheel = 0;
    }

    /// <summary>A key was meant for a text field. It has no other effect, but shows that the player is active.</summary>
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
        int index = Touches.FindIndex(touch => touch.Finger == finger);
        if (input.Kind is InputKind.TouchDown or InputKind.ButtonDown)
        {
            if (index >= 0)
                Touches.RemoveAt(index);
            Touches.Add(new(finger, input.Position, Vector2.Zero, TouchPhase.Began));
            return;
        }

        if (index < 0)
            return;
        var old = Touches[index];
        bool isOver = input.Kind is InputKind.TouchUp or InputKind.TouchCancel or InputKind.ButtonUp;
        var phase = isOver ? TouchPhase.Ended : old.Phase == TouchPhase.Began ? TouchPhase.Began : TouchPhase.Moved;
        // A captured mouse moves without changing its position.
        Vector2 movement = input.Position == old.Position ? input.Delta : input.Position - old.Position;
        Touches[index] = new(finger, input.Position, old.Movement + movement, phase);
    }
}
