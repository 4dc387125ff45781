namespace Orrin.Client.Features.Activities;

/// <summary>Gifts that are sold for a short time.</summary>
public sealed partial class TimeLimitGiftPanel : PanelLogic
{
    public void RefreshItemState(int day, int index) => Unbuilt.Here();
}
