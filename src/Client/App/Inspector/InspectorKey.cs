using Orrin.Engine.Platform;

namespace Orrin.Client.App.Inspector;

/// <summary>Opens and closes the inspector. Messages are kept from its first opening on, so that one can close it, play, and look.</summary>
public sealed class InspectorKey : Component
{
    protected override void OnFrame()
    {
        if (!World.Input.WasPressed(Key.F3))
            return;
        MessageMemory.Begin();
        if (UIManager.HasPanel<InspectorPanel>())
            UIManager.GetPanelScript<InspectorPanel>()!.HideSelf();
        else
            UIManager.CreatePanel<InspectorPanel>();
    }

    protected override void OnDestroyed() => MessageMemory.End();
}
