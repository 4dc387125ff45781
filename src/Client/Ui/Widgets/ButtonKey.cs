namespace Orrin.Client.Ui;

/// <summary>Lets a key press the button on the same node. It only works when the player could click the button too.</summary>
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
