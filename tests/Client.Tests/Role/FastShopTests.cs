/*
 * Drives shop windows against a local server. A test prepares the player's purse, bag or level
 * through ChangePlayer, opens a window and waits until its goods or its button are there. The
 * purchase tests share one path: Offer on a new FastShopPanel, a wait until btnBuy is usable, then
 * a click. Owned is counted in the client's bag, whereas balances are read from the server, so a
 * purchase is seen from both ends.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Features.Shop;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Features.Shared;
using ServerBag = Orrin.LocalServer.Features.Shared.Bag;

namespace Orrin.Client.Tests.Role;

/// <summary>Shops on the local server, and the window that sells missing items at once.</summary>
public sealed class FastShopTests : RoleFixture
{
    private const string Potion = "Item1010002";

    private static int Owned => View<PackageDataView>().GetPackItemCountByItemId(Potion);

    [Fact]
    public void MissingSilverIsPaidInGold()
    {
        ChangePlayer(static player =>
        {
            // Subtracting the whole balance leaves exactly 0 silver, whatever a new role starts
            // with.
            Purse.Change(player, Currency.TradeSilver, -Purse.BalanceOf(player, Currency.TradeSilver));
            Purse.Change(player, Currency.Gold, 1_000);
        });
        (int before, long gold) = (Owned, Gold());
        bool hasContinued = false;
        // The count is the total that the player wants to have, not the number to buy: with 2
        // potions owned, 5 is passed and 3 are bought.
        UIManager.CreatePanel<FastShopPanel>(shop => shop.Offer(Potion, before + 3, () => hasContinued = true));
        FinishLoading();
        WaitUntil(static () => NodeOf(nameof(FastShopPanel))!.FindBelow("btnBuy")!.GetComponent<Button>()!.Usable);
        FinishLoading();
        Click(nameof(FastShopPanel), "btnBuy");
        WaitUntil(() => hasContinued && Owned == before + 3);
        // Some gold must be spent and some must be left. Bound and unbound gold are added up, so
        // it doesn't matter which of them pays.
        Assert.InRange(Gold(), 1, gold - 1);

        long Gold() => ReadPlayer(static player => Purse.BalanceOf(player, Currency.Gold) + Purse.BalanceOf(player, Currency.BindGold));
    }

    [Fact]
    public void NoGoldIsExchangedIfTheBagIsFull()
    {
        ChangePlayer(static player =>
        {
            Purse.Change(player, Currency.TradeSilver, -Purse.BalanceOf(player, Currency.TradeSilver));
            // Add returns false as soon as nothing more fits, which ends the loop; the condition
            // does all the work.
            while (ServerBag.Add(player, "Equip1120501", 1))
            {
            }
        });
        UIManager.CreatePanel<FastShopPanel>(static shop => shop.Offer("Item2020003", 1, null));
        FinishLoading();
        WaitUntil(static () => NodeOf(nameof(FastShopPanel))!.FindBelow("btnBuy")!.GetComponent<Button>()!.Usable);
        FinishLoading();
        Click(nameof(FastShopPanel), "btnBuy");
        // Without this wait the balance could be read before the server has handled the click, and
        // the test would pass for nothing.
        WaitForServer();
        // An exchange followed by a failed delivery would leave silver in the purse.
        Assert.Equal(0, ReadPlayer(static player => Purse.BalanceOf(player, Currency.TradeSilver)));
    }

    /// <summary>Item9190005 is for two looks of the weapon. The player has one of them only for a while.</summary>
    [Theory]
    [InlineData("Item9190001", true)]
    [InlineData("Item9190002", false)]
    [InlineData("Item9190005", false)]
    [InlineData("Item2020004", false)]
    public void OnlyPermanentFashionsCountAsOwned(string item, bool isOwned)
    {
        ChangePlayer(static player =>
        {
            var owned = player.Record(DataViewRecordNameDefine.FashionUnLockRecord);
            owned.Add("Fashion001", 1, 0L, 0L, 0L);
            owned.Add($"Fashion1{player.Career}1", 0, 0L, 0L, 0L);
            // Only the fourth value differs from the row above: 60,000 instead of 0 makes this the
            // look that is owned for a while. One such look is enough for Item9190005 not to count
            // as owned.
            owned.Add($"Fashion1{player.Career}2", 0, 0L, 60_000L, 0L);
        });
        Assert.Equal(isOwned, Role.Get<Mall>().IsInWardrobe(item));
    }

    [Fact]
    public void AShopShowsItsCurrencyAgainAfterAnotherWindowHasClosed()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 60));
        UIManager.InitMoneyTitlePanel();
        ShopPanel.Show(ShopTab.CreditShop);
        FinishLoading();
        WaitUntil(static () => Role.Get<CurrencyShops>().mShopGoods.ContainsKey(MessageDefine.ShopType.SHOP_TYPE_EXPLOIT));
        FinishLoading();
        string currency = CurrencyIcon();
        // The icon must first change with each window; otherwise the comparison after hiding it
        // would pass even if nothing had been restored.
        foreach (string window in (string[])[nameof(RankPanel), nameof(WelfarePanel)])
        {
            UIManager.CreatePanel(window);
            FinishLoading();
            Assert.NotEqual(currency, CurrencyIcon());
            UIManager.HidePanel(window);
            FinishLoading();
            Assert.Equal(currency, CurrencyIcon());
        }

        static string CurrencyIcon() => NodeOf(nameof(MoneyTitlePanel))!.FindChild("Root/Coin/Icon")!.GetComponent<UISprite>()!.spriteName;
    }

    [Fact]
    public void AShopSelectsTheRequestedItemOrShowsThatItIsMissing()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 60));
        ShopPanel.Show(ShopTab.CreditShop);
        FinishLoading();
        WaitUntil(static () => Role.Get<CurrencyShops>().mShopGoods.ContainsKey(MessageDefine.ShopType.SHOP_TYPE_EXPLOIT));
        // The last good is requested because a selection that simply starts at the first one would
        // not pass then, provided the shop has several.
        string last = Role.Get<CurrencyShops>().mShopGoods[MessageDefine.ShopType.SHOP_TYPE_EXPLOIT][^1].strID;
        Node detail = NodeOf(nameof(ShopPanel))!.FindChild("Right")!;
        ShopPanel.Show(ShopTab.CreditShop, last);
        FinishLoading();
        Assert.Contains(TextManager.GetNameString(last)!, detail.FindBelow("SelectedName")!.GetComponent<Text>()!.Content,
            StringComparison.Ordinal);
        // This item is not among the shop's goods, so the window has to show its "Nothing" node
        // instead of keeping the previous selection.
        ShopPanel.Show(ShopTab.CreditShop, "Item9020001");
        FinishLoading();
        Assert.True(detail.FindBelow("Nothing")!.Active);
    }

    /// <summary>The answer arrives when the player is already in the next scene.</summary>
    [Fact]
    public void AnAnswerForThePreviousRoleDoesNotEmptyTheMall()
    {
        Role.Get<Mall>().OnQueryShops();
        WaitUntil(static () => Role.Get<Mall>().payGoodInfoDic.Count > 0);
        // This second query is still open when the role is replaced, so its answer reaches the new
        // role. The new role's own query must fill the mall all the same.
        Role.Get<Mall>().OnQueryShops();
        ReplaceRole();
        WaitForServer();
        Role.Get<Mall>().OnQueryShops();
        WaitUntil(static () => Role.Get<Mall>().payGoodInfoDic.Count > 0);
    }
}
