using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>Lists what the keys do, and lets the player choose others.</summary>
public sealed class KeysPanel : PanelLogic
{
    private const string Rows = nameof(KeyItem);

    private static readonly Key[] s_keys = Enum.GetValues<Key>();

    /// <summary>Waits for the player to press its new key.</summary>
    private GameKey? _waiting;

    protected override void OnInit()
    {
        UIManager.CreateUIPrefabPool<KeyItem>(Rows, Need("KeyItem"));
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("BG"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("Usual"), () =>
        {
            foreach (var key in GameKey.All)
                key.Reset();
            WaitFor(null);
        });
    }

    protected override void OnOpen(params object?[] showParams) => WaitFor(null);

    protected override void OnClose(bool forceClose)
    {
        LoopScrollManager.Clear(Need<RecyclingList>("List"));
        UIManager.DestroyPrefabPool(Rows);
    }

    protected override void OnFrame()
    {
        if (_waiting is not { } chosen)
            return;
        var pressed = Array.Find(s_keys, World.Input.WasPressed);
        if (pressed != Key.None && !IsFixed(pressed))
            Give(chosen, pressed);
    }

    /// <summary>The way out of every window stays where it is.</summary>
    private static bool IsFixed(Key key) => key is Key.Escape or Key.Enter;

    /// <summary>Two that want the same key change places.</summary>
    private void Give(GameKey chosen, Key key)
    {
        var owner = GameKey.All.FirstOrDefault(other => other != chosen && other.Hears(key));
        if (owner != null && owner.Key != key)
        {
            TellFailure("KeyTaken");
            return;
        }

        owner?.Key = chosen.Key;
        chosen.Key = key;
        WaitFor(null);
    }

    private void WaitFor(GameKey? key)
    {
        _waiting = key;
        GameKey[] keys = [.. GameKey.All.OrderBy(static one => IsFixed(one.Key))];
        LoopScrollManager.Start<KeyItem>(Need<RecyclingList>("List"), keys.Length, Rows, (row, index) =>
            row.Show(keys[index], keys[index] == _waiting, IsFixed(keys[index].Key) ? null : () => WaitFor(keys[index] == _waiting ? null : keys[index])));
    }
}

/// <summary>What a key does.</summary>
[Layout("KeysPanel/KeyItem")]
public sealed class KeyItem : SubPanelLogic
{
    public void Show(GameKey key, bool isWaiting, Action? choose)
    {
        Need<Text>("Does").Content = char.ToUpperInvariant(key.Does[0]) + key.Does[1..];
        Need<Text>("Back/Key").Content = isWaiting ? TextManager.GetUIString("KeyPress")! : key.Label;
        var button = Node.GetComponent<Button>()!;
        (button.Usable, button.IsChosen) = (choose != null, isWaiting);
        BindButton(button, choose ?? (static () => { }), ButtonAniType.none);
    }
}

public sealed class KeysPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<KeysPanel>();
}
