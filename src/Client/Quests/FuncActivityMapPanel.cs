namespace Orrin.Client.Quests;

/// <summary>Shows which functions are open, and which come next.</summary>
public sealed partial class FuncActivityMapPanel : PanelLogic
{
    public void RefreshFuncMap(bool moves) => Unbuilt.Here();
}
