namespace Orrin.Client.Features.Character;

/// <summary>What the world's level gives.</summary>
public sealed partial class WorldLevelTipPanel : PanelLogic
{
    public void ShowDetail() => Unbuilt.Here();
}
