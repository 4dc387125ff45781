namespace Orrin.Client.Ui;

/// <summary>Lets a key press the button on the same node. A disabled button ignores the key, and usually a covered one too.</summary>
public sealed class ButtonKey : Component
{
    [Framework.NotStored]
    public GameKey? Key { get; set; }

    protected override void OnFrame()
    {
        if (Key is { WasPressed: true } && Node.GetComponentAbove<PanelLogic>() is { IsLive: true } window)
            window.TryClick(Node.GetComponent<Button>());
    }
}
