using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Engine.Platform;

namespace Orrin.Client.App.Inspector;

/// <summary>Opens and closes the inspector.</summary>
internal sealed class InspectorKey : Component
{
    protected override void OnFrame()
    {
        if (!World.Input.WasPressed(Key.F3))
            return;
        if (UIManager.HasPanel<InspectorPanel>())
            UIManager.GetPanelScript<InspectorPanel>()!.HideSelf();
        else
            UIManager.CreatePanel<InspectorPanel>();
    }
}
