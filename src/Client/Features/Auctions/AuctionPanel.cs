/*
 * Opens the auction house on a tab, on the offers of an item or on the favourites, for callers and
 * for links. The item and favourites routes create the window and then pass the work to
 * AuctionBuyPage through its pages. Each time the window gets its role, it records the visit,
 * which puts out the reminder dot of AuctionClickRedPointTipper.
 */
using Orrin.Client.App;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Links;
using Orrin.Client.Role;

namespace Orrin.Client.Features;

/// <summary>The auction house, where players sell to each other.</summary>
public sealed class AuctionPanel : FramePanel
{
    public static readonly LinkTarget Links = new(nameof(AuctionPanel), static link =>
    {
        // An item takes precedence over the tab number. A link whose item is unknown falls back to
        // the tab, and 0 is the buy tab.
        if (link.ItemId.Length > 0 && Character.UtilsProp.GetItemInfo(link.ItemId, 0) is { } item)
            ShowItem(item);
        else
            Show((AuctionTab)link.Number);
    });

    /// <summary>
    /// Links and Show pass these values as plain numbers, so they have to stay as they are.
    /// </summary>
    public enum AuctionTab
    {
        Buy = 0,
        Sell = 1,
    }

    public static void Show(AuctionTab tab = AuctionTab.Buy) => Open<AuctionPanel>((int)tab);

    /// <summary>Lists the offers of an item's kind.</summary>
    public static void ShowItem(ItemInfo item) =>
        UIManager.CreatePanel<AuctionPanel>(window => window.Pages!.Open<AuctionBuyPage>(page => page.Search(item)));

    public static void ShowFavourites() =>
        UIManager.CreatePanel<AuctionPanel>(static window => window.Pages!.Open<AuctionBuyPage>(static page => page.ShowFavourites()));

    protected override void OnInit()
    {
        base.OnInit();
        BindButton("HelpBtn", static () => UIManager.CreatePanel<SystemTips>(true,
            TextManager.GetUIString("Func_TradingCenter"), TextManager.GetUIString("ActionPanelHelp")));
    }

    /// <summary>Clears the hints that ask the player to open this window.</summary>
    protected override void OnRole(CRoleObject role)
    {
        PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState("AuctionFav", false);
        // Saved before the dot is refreshed, because the dot compares this time with the current
        // one. In the other order it would still see the previous visit and stay lit.
        Config.SaveAuctionTime(UtilTools.GetLocalDataTime());
        if (Reddot.RedPointTiperManager.GetRedPointTipper(Reddot.RedPointTiperManager.RedPointTippperKind.AuctionClickRedPointTipper)
            is { } dot)
            dot.ForceRefresh();
    }
}
