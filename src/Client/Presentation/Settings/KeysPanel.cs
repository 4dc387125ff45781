using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>Lists the keys with their actions. The player can change most of them.</summary>
public sealed class KeysPanel : PanelLogic
{
    private static readonly Key[] s_keys = Enum.GetValues<Key>();

    private readonly GameKey[] _actions = [.. GameKey.All.OrderBy(static action => IsFixed(action.Key))];

    /// <summary>The action that waits for its new key.</summary>
    private GameKey? _waiting;

    protected override void OnInit()
    {
        CreateRowPool<KeyItem>(Need("KeyItem"));
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("BG"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("Usual"), () =>
        {
            foreach (var key in GameKey.All)
                key.Reset();
            WaitFor(null);
        });
        World.Input.KeyboardLayoutChanged.Add(this, _ => WaitFor(_waiting));
    }

    protected override void OnOpen(params object?[] showParams) =>
        ShowRowsFromStart<KeyItem>(Need<RecyclingList>("List"), _actions.Length,
            (row, index) => row.Show(_actions[index], _actions[index] == _waiting, Press));

    protected override void OnFrame()
    {
        if (_waiting is not { } action)
            return;
        var pressed = Array.Find(s_keys, World.Input.WasPressed);
        if (pressed != Key.None && !IsFixed(pressed))
            Assign(action, pressed);
    }

    /// <summary>The keys that close or confirm windows and those for developers can't be changed.</summary>
    private static bool IsFixed(Key key) => key is Key.Escape or Key.Enter or Key.F3;

    /// <summary>If another action has the key, the two swap theirs. The additional key of an action can't be taken.</summary>
    private void Assign(GameKey action, Key key)
    {
        if (GameKey.All.Any(other => other.IsExtraKey(key)))
        {
            ShowFailureText("KeyTaken");
            return;
        }

        var owner = GameKey.All.FirstOrDefault(other => other != action && other.Key == key);
        owner?.Key = action.Key;
        action.Key = key;
        WaitFor(null);
    }

    /// <summary>While an action waits for its key, Escape cancels the change.</summary>
    internal override bool TryClickClose()
    {
        if (_waiting == null)
            return base.TryClickClose();
        WaitFor(null);
        return true;
    }

    /// <summary>A second press of the same row cancels the change.</summary>
    private void Press(GameKey key)
    {
        if (!IsFixed(key.Key))
            WaitFor(key == _waiting ? null : key);
    }

    private void WaitFor(GameKey? key)
    {
        _waiting = key;
        LoopScrollManager.RefreshData(Need<RecyclingList>("List"));
    }
}

/// <summary>A row with an action and its key.</summary>
[Layout("KeysPanel/KeyItem")]
public sealed class KeyItem : SubPanelLogic
{
    private GameKey? _key;
    private Action<GameKey>? _press;

    public void Show(GameKey key, bool isWaiting, Action<GameKey> press)
    {
        (_key, _press) = (key, press);
        Need<Text>("Does").Content = char.ToUpperInvariant(key.Description[0]) + key.Description[1..];
        Need<Text>("Back/Key").Content = isWaiting ? TextManager.GetUIString("KeyPress")! : key.Label;
        Node.GetComponent<Button>()!.IsChosen = isWaiting;
    }

    protected override void OnInit() => BindButton(Node.GetComponent<Button>(), () => _press?.Invoke(_key!), ButtonAniType.none);
}

public sealed class KeysPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<KeysPanel>();
}
