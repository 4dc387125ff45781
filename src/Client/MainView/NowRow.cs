using Orrin.Client.Features.Shop;

namespace Orrin.Client.MainView;

/// <summary>
/// Shows up to three current activities to the left of the map. Those with an award to take have a red dot and are preferred, because
/// there may be no other button for them. The row is hidden while the money bar is visible.
/// </summary>
public sealed class NowRow : MainBlock
{
    private const int MaxButtons = 3;

    protected override void OnFrame()
    {
        var row = Need("GridLayerOut");
        int freePlaces = UIManager.GetPanelScript<MoneyTitlePanel>()?.IsShow() == true ? 0 : MaxButtons;
        Fill(row, hasAward: true, ref freePlaces);
        Fill(row, hasAward: false, ref freePlaces);
    }

    private static void Fill(Node row, bool hasAward, ref int freePlaces)
    {
        for (int i = row.ChildCount - 1; i >= 0; i--)
        {
            var button = row.GetChild(i);
            if (!button.Active || hasAward != (button.Find("redPoint").OrNull()?.Active == true))
                continue;
            bool isShown = freePlaces-- > 0;
            var opacity = button.GetOrAddComponent<OpacityGroup>();
            if (opacity.Touchable == isShown)
                continue;
            (opacity.Opacity, opacity.Touchable) = (isShown ? 1 : 0, isShown);
            button.GetOrAddComponent<Sizing>().IsIgnored = !isShown;
        }
    }
}
