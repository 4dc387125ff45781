using Orrin.Client.MainView.Maps;

namespace Orrin.Client.MainView.Battles;

/// <summary>The part of the main window that belongs to a battle.</summary>
public abstract partial class BattleBase : SubPanelLogic
{
    public BigmapController? mBigmapController { get; protected set; }
}
