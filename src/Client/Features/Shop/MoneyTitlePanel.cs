namespace Orrin.Client.Features.Shop;

/// <summary>The bar with the player's money.</summary>
public sealed partial class MoneyTitlePanel : PanelLogic
{
    /// <summary>Slides the bar away.</summary>
    public void MineHide()
    {
        StepAside();
        Unbuilt.Here();
    }
}
