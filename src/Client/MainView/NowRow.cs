using Orrin.Client.Features.Shop;

namespace Orrin.Client.MainView;

/// <summary>
/// What runs at this hour stands left of the map: the three most urgent, and the others in the menu. Where the player's
/// money shows, it steps aside.
/// </summary>
public sealed class NowRow : MainBlock
{
    private const int Most = 3;

    protected override void OnFrame()
    {
        var row = Need("GridLayerOut");
        int free = UIManager.GetPanelScript<MoneyTitlePanel>()?.IsShow() == true ? 0 : Most;
        for (int i = row.ChildCount - 1; i >= 0; i--)
        {
            var button = row.GetChild(i);
            if (!button.Active)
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
