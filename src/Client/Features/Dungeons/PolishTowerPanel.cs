namespace Orrin.Client.Features.Dungeons;

/// <summary>The tower that is climbed floor by floor.</summary>
public sealed partial class PolishTowerPanel : PanelLogic
{
    public void ShowBaseInfo(int floor) => Unbuilt.Here();
}
