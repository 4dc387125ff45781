/*
 * Opens the purchase prompt in its Criminal form with sample data.
 */
using Orrin.Client.Features.Character.Stages;

namespace Orrin.Client.Features.Shop;

/// <summary>The player pays to lower the crime value.</summary>
public sealed class PurchasePromptPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        // Set before Ask, which reads it for the text; the purchase limit stays at int.MaxValue.
        ObjectManager.mRole!.criminalValue = 37;
        PurchasePromptPanel.Ask("The magistrate has a price for everything. Choose how much of it he shall forget.", 10, 1, int.MaxValue,
            PurchasePromptPanel.PurchaseT.Criminal, static _ => { });
    }
}
