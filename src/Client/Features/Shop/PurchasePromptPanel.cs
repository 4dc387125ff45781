namespace Orrin.Client.Features.Shop;

/// <summary>Asks how many of something the player wants, and shows the price.</summary>
public sealed partial class PurchasePromptPanel : PanelLogic
{
    public enum PurchaseT
    {
        Normal = 0,
        Criminal = 1,
    }

    /// <param name="basePrice">For one.</param>
    /// <param name="chosen">Hears how many.</param>
    public static void Ask(string description, int basePrice, int least, int most, PurchaseT type, Action<int> chosen) => Unbuilt.HereForPress();
}
