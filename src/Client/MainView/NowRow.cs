using Orrin.Client.Features.Shop;

namespace Orrin.Client.MainView;

/// <summary>
/// What runs at this hour stands left of the map: the three most urgent. What waits to be fetched has a red dot and comes first, as no
/// other way may lead there. Where the player's money shows, the row steps aside.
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
