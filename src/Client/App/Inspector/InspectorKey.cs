using Orrin.Engine.Platform;

namespace Orrin.Client.App.Inspector;

/// <summary>Opens and closes the inspector. Messages are recorded from its first opening on, also while it is closed.</summary>
public sealed class InspectorKey : Component
{
    private static readonly GameKey s_key = new("Inspector", "shows what the server says, for developers", Key.F3);

    protected override void OnFrame()
    {
        if (!s_key.WasPressed)
            return;
        MessageMemory.Begin();
        if (UIManager.HasPanel<InspectorPanel>())
            UIManager.GetPanelScript<InspectorPanel>()!.HideSelf();
        else
            UIManager.CreatePanel<InspectorPanel>();
    }

    protected override void OnDestroyed() => MessageMemory.End();
}
