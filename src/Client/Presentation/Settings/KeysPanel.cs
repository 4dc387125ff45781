using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>Lists what the keys do, and lets the player choose others.</summary>
public sealed class KeysPanel : PanelLogic
{
    private static readonly Key[] s_keys = Enum.GetValues<Key>();

    private readonly GameKey[] _shown = [.. GameKey.All.OrderBy(static one => IsFixed(one.Key))];

    /// <summary>Waits for the player to press its new key.</summary>
    private GameKey? _waiting;

    protected override void OnInit()
    {
        PoolRows<KeyItem>(Need("KeyItem"));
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
        StartRows<KeyItem>(Need<RecyclingList>("List"), _shown.Length,
            (row, index) => row.Show(_shown[index], _shown[index] == _waiting, Press));

    protected override void OnFrame()
    {
        if (_waiting is not { } chosen)
            return;
        var pressed = Array.Find(s_keys, World.Input.WasPressed);
        if (pressed != Key.None && !IsFixed(pressed))
            Give(chosen, pressed);
    }

    /// <summary>The ways out of windows stay where they are, and so does what developers press.</summary>
    private static bool IsFixed(Key key) => key is Key.Escape or Key.Enter or Key.F3;

    /// <summary>Two that want the same key change places. What does something beside the first key stays with it.</summary>
    private void Give(GameKey chosen, Key key)
    {
        if (GameKey.All.Any(one => one.Keeps(key)))
        {
            TellFailure("KeyTaken");
            return;
        }

        var owner = GameKey.All.FirstOrDefault(other => other != chosen && other.Key == key);
        owner?.Key = chosen.Key;
        chosen.Key = key;
        WaitFor(null);
    }

    /// <summary>While it waits for a key, that of the row which does.</summary>
    protected override Button? FindEscapeButton()
    {
        if (_waiting == null)
            return base.FindEscapeButton();
        List<Button> rows = [];
        Need("List").GetComponentsBelow(rows);
        return rows.Find(static row => row.IsChosen);
    }

    /// <summary>A second press leaves everything as it was.</summary>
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

/// <summary>What a key does.</summary>
[Layout("KeysPanel/KeyItem")]
public sealed class KeyItem : SubPanelLogic
{
    private GameKey? _key;
    private Action<GameKey>? _press;

    public void Show(GameKey key, bool isWaiting, Action<GameKey> press)
    {
        (_key, _press) = (key, press);
        Need<Text>("Does").Content = char.ToUpperInvariant(key.Does[0]) + key.Does[1..];
        Need<Text>("Back/Key").Content = isWaiting ? TextManager.GetUIString("KeyPress")! : key.Label;
        Node.GetComponent<Button>()!.IsChosen = isWaiting;
    }

    protected override void OnInit() => BindButton(Node.GetComponent<Button>(), () => _press?.Invoke(_key!), ButtonAniType.none);
}

public sealed class KeysPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<KeysPanel>();
}
