using Orrin.Client.Combat;

namespace Orrin.Client.Movement.Keys;

/// <summary>Binds the button on its node to a key of <see cref="FInput"/>.</summary>
public sealed class KeyBinding : Component
{
    public enum UIAction
    {
        PressAndClick = 0,

        /// <summary>Registers the button without pressing the key.</summary>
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

/// <summary>Binds the button on its node to a key for skills.</summary>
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
