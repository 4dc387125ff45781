using Orrin.Client.Features.Shop;

namespace Orrin.Client.MainView;

/// <summary>
/// Shows the three most urgent activities of the moment to the left of the map. Rewards that can be taken have a red dot and come first,
/// because there may be no other button for them. The row is hidden while the money bar shows.
/// </summary>
public sealed class NowRow : MainBlock
{
    private const int Most = 3;

    protected override void OnFrame()
    {
        var row = Need("GridLayerOut");
        int free = UIManager.GetPanelScript<MoneyTitlePanel>()?.IsShow() == true ? 0 : Most;
        Fill(row, waits: true, ref free);
        Fill(row, waits: false, ref free);
    }

    private static void Fill(Node row, bool waits, ref int free)
    {
        for (int i = row.ChildCount - 1; i >= 0; i--)
        {
            var button = row.GetChild(i);
            if (!button.Active || waits != (button.Find("redPoint").OrNull()?.Active == true))
                continue;
            bool isShown = free-- > 0;
            var veil = button.GetOrAddComponent<OpacityGroup>();
            if (veil.Touchable == isShown)
                continue;
            (veil.Opacity, veil.Touchable) = (isShown ? 1 : 0, isShown);
            button.GetOrAddComponent<Sizing>().IsIgnored = !isShown;
        }
    }
}
