namespace Orrin.Client.Movement.Keys;

/// <summary>Keys that are pressed by buttons of windows. A press lasts until the end of its frame.</summary>
public sealed class FInput : Component
{
    private readonly Dictionary<UIKeyCode, KeyBinding> _uiMap = [];
    private readonly HashSet<UIKeyCode> _onDownKeys = [];

    public static FInput? ins { get; private set; }

    public void OnKeyDown(UIKeyCode keyCode) => _onDownKeys.Add(keyCode);

    public bool GetKeyDown(UIKeyCode keyCode) => _onDownKeys.Contains(keyCode);

    /// <summary>A key has one button; a later one replaces it.</summary>
    public void OnKeyBinding(KeyBinding binder) => _uiMap[binder.keyCode] = binder;

    public void OnKeyRemove(KeyBinding binder) => _uiMap.Remove(binder.keyCode);

    protected override void OnCreated() => ins = this;

    protected override void OnLateFrame() => _onDownKeys.Clear();
}
