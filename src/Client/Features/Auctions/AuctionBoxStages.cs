/*
 * Stages the two dialogs of the auction house by opening a tab and clicking its last entry, as a
 * player would. The purchase stage first searches for one item so that offers are listed; the sale
 * stage picks the sell tab instead. Both use PressLast.
 */
namespace Orrin.Client.Features;

public sealed class AuctionPurchaseStage : AuctionPanelStage
{
    protected override void Open()
    {
        base.Open();
        AuctionPanel.ShowItem(Character.UtilsProp.GetItemInfo("Jewel20202", 0)!);
        PressLast<AuctionRow>();
    }

    /// <summary>Clicks the last component of a type, which opens its window.</summary>
    internal static void PressLast<TPart>() where TPart : Component
    {
        // The rows have to exist before they are looked for. If the panel or the part is missing,
        // the lists stay empty and nothing is clicked.
        FinishLoading();
        var (parts, buttons) = (new List<TPart>(), new List<Button>());
        UIManager.GetPanelScript<AuctionPanel>().OrNull()?.Node.GetComponentsBelow(parts);
        parts.LastOrDefault().OrNull()?.Node.GetComponentsBelow(buttons);
        foreach (var button in buttons)
            button.Clicked.Raise(button.Node);
    }
}

/// <summary>The window that puts an item up for sale.</summary>
public sealed class AuctionOfferStage : AuctionPanelStage
{
    protected override AuctionPanel.AuctionTab Tab => AuctionPanel.AuctionTab.Sell;

    protected override void Open()
    {
        base.Open();
        AuctionPurchaseStage.PressLast<ThingCell>();
    }
}
