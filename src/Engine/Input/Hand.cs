using System.Numerics;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Input;

/// <summary>
/// Simulates a player's mouse and keyboard. The events arrive in order with the next frames. A press of the left button and its
/// release never arrive in the same frame.
/// </summary>
public sealed class Hand(World world)
{
    /// <summary>Where the mouse is, in pixels from the lower left.</summary>
    public Vector2 Position { get; private set; } = new(-1);

    public void MoveTo(Vector2 position)
    {
        world.Input.Add(new(InputKind.MouseMove) { Position = position, Delta = position - Position });
        Position = position;
    }

    /// <summary>Moves the mouse to the middle of a window node.</summary>
    public void MoveTo(Node node) => MoveTo(node.Area!.ToScreen(node.Area!.Rect.Centre));

    public void MoveBy(float x, float y) => MoveTo(Position + new Vector2(x, y));

    public void Press(int clicks = 1, int button = 0) =>
        world.Input.Add(new(InputKind.ButtonDown) { Position = Position, Clicks = clicks, Button = button });

    public void Release(int button = 0) => world.Input.Add(new(InputKind.ButtonUp) { Position = Position, Button = button });

    public void Click(Node node)
    {
        MoveTo(node);
        Press();
        Release();
    }

    public void TurnWheel(float wheel) => world.Input.Add(new(InputKind.Wheel) { Position = Position, Delta = new(0, wheel) });

    public void PressKey(Key key, KeyModifiers modifiers = KeyModifiers.None)
    {
        world.Input.Add(new(InputKind.KeyDown) { Key = key, Modifiers = modifiers });
        world.Input.Add(new(InputKind.KeyUp) { Key = key, Modifiers = modifiers });
    }

    /// <summary>Holds a key until <see cref="ReleaseKey"/>, or until the window loses the focus.</summary>
    public void HoldKey(Key key) => world.Input.Add(new(InputKind.KeyDown) { Key = key });

    public void ReleaseKey(Key key) => world.Input.Add(new(InputKind.KeyUp) { Key = key });

    /// <summary>Enters a text, as the keyboard or an input method would.</summary>
    public void Type(string text) => world.Input.Add(new(InputKind.Text) { Text = text });

    /// <summary>Simulates the composition of an input method; an empty text ends it.</summary>
    public void Compose(string text, int cursor = -1) =>
        world.Input.Add(new(InputKind.Composition) { Text = text, Cursor = cursor < 0 ? text.Length : cursor });
}
