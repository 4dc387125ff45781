using Orrin.Client.Combat;

namespace Orrin.Client.Movement.Keys;

/// <summary>Lets the button on its node stand for a key of <see cref="FInput"/>.</summary>
public sealed class KeyBinding : Component
{
    public enum UIAction
    {
        PressAndClick = 0,

        /// <summary>Is known by its key, but never presses it.</summary>
        Select = 1,
    }

    public UIKeyCode keyCode { get; set; }

    public UIAction action { get; set; }

    protected override void OnFirstFrame()
    {
        FInput.ins.OrNull()?.OnKeyBinding(this);
        if (action == UIAction.PressAndClick)
            Node.GetComponent<Button>()?.Clicked.Add(_ => FInput.ins.OrNull()?.OnKeyDown(keyCode));
    }
}

/// <summary>Lets the button on its node stand for a key of the skills.</summary>
public sealed class CustomKeyBinding : Component
{
    public enum Action
    {
        PressAndClick = 0,
        Select = 1,
    }

    public CustomKeyCode keyCode { get; set; } = CustomKeyCode.None;

    public Action action { get; set; }

    protected override void OnFirstFrame()
    {
        var keys = Instance.Get<VirtualKeyControl>()!;
        keys.OnKeyBinding(keyCode, Node);
        if (action == Action.PressAndClick)
            Node.GetComponent<Button>()?.Clicked.Add(_ => keys.OnKeyDown(keyCode));
    }
}
