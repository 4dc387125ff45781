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

/// <summary>What the player lacks for something, sold there and then by the local server.</summary>
public sealed class FastShopTests : RoleFixture
{
    private const string Potion = "Item1010002";

    private static int Owned => View<PackageDataView>().GetPackItemCountByItemId(Potion);

    [Fact]
    public void MissingSilverComesOutOfGoldAndThePurchaseGoesOn()
    {
        ChangePlayer(static player =>
        {
            Purse.Change(player, Currency.TradeSilver, -Purse.BalanceOf(player, Currency.TradeSilver));
            Purse.Change(player, Currency.Gold, 1_000);
        });
        (int before, long gold) = (Owned, Gold());
        bool goesOn = false;
        UIManager.CreatePanel<FastShopPanel>(shop => shop.Offer(Potion, before + 3, () => goesOn = true));
        FinishLoading();
        WaitUntil(static () => NodeOf(nameof(FastShopPanel))!.FindBelow("btnBuy")!.GetComponent<Button>()!.Usable);
        FinishLoading();
        Click(nameof(FastShopPanel), "btnBuy");
        WaitUntil(() => goesOn && Owned == before + 3);
        Assert.InRange(Gold(), 1, gold - 1);

        long Gold() => ReadPlayer(static player => Purse.BalanceOf(player, Currency.Gold) + Purse.BalanceOf(player, Currency.BindGold));
    }

    [Fact]
    public void NoGoldGoesForSilverWhenTheBagIsFull()
    {
        ChangePlayer(static player =>
        {
            Purse.Change(player, Currency.TradeSilver, -Purse.BalanceOf(player, Currency.TradeSilver));
            while (ServerBag.Add(player, "Equip1120501", 1))
            {
            }
        });
        UIManager.CreatePanel<FastShopPanel>(static shop => shop.Offer("Item2020003", 1, null));
        FinishLoading();
        WaitUntil(static () => NodeOf(nameof(FastShopPanel))!.FindBelow("btnBuy")!.GetComponent<Button>()!.Usable);
        FinishLoading();
        Click(nameof(FastShopPanel), "btnBuy");
        WaitForServer();
        Assert.Equal(0, ReadPlayer(static player => Purse.BalanceOf(player, Currency.TradeSilver)));
    }

    /// <summary>The steel is for two looks of his weapon, and one of them is only borrowed.</summary>
    [Theory]
    [InlineData("Item9190001", true)]
    [InlineData("Item9190002", false)]
    [InlineData("Item9190005", false)]
    [InlineData("Item2020004", false)]
    public void WhatIsInTheWardrobeForGoodIsNotForSaleAgain(string good, bool isThere)
    {
        ChangePlayer(static player =>
        {
            var owned = player.Record(DataViewRecordNameDefine.FashionUnLockRecord);
            owned.Add("Fashion001", 1, 0L, 0L, 0L);
            owned.Add($"Fashion1{player.Job}1", 0, 0L, 0L, 0L);
            owned.Add($"Fashion1{player.Job}2", 0, 0L, 60_000L, 0L);
        });
        Assert.Equal(isThere, Role.Get<Mall>().IsInWardrobe(good));
    }

    [Fact]
    public void AShopShowsItsOwnMoneyAgainOnceAnotherWindowHasClosed()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 60));
        UIManager.InitMoneyTitlePanel();
        ShopPanel.Show(ShopTab.CreditShop);
        FinishLoading();
        WaitUntil(static () => Role.Get<CurrencyShops>().mShopGoods.ContainsKey(MessageDefine.ShopType.SHOP_TYPE_EXPLOIT));
        FinishLoading();
        string own = Money();
        foreach (string other in (string[])[nameof(RankPanel), nameof(WelfarePanel)])
        {
            UIManager.CreatePanel(other);
            FinishLoading();
            Assert.NotEqual(own, Money());
            UIManager.HidePanel(other);
            FinishLoading();
            Assert.Equal(own, Money());
        }

        static string Money() => NodeOf(nameof(MoneyTitlePanel))!.FindChild("Root/Coin/Icon")!.GetComponent<UISprite>()!.spriteName;
    }

    [Fact]
    public void WhoIsSentToAShopForSomethingFindsItChosenOrThatItIsntThere()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 60));
        ShopPanel.Show(ShopTab.CreditShop);
        FinishLoading();
        WaitUntil(static () => Role.Get<CurrencyShops>().mShopGoods.ContainsKey(MessageDefine.ShopType.SHOP_TYPE_EXPLOIT));
        string last = Role.Get<CurrencyShops>().mShopGoods[MessageDefine.ShopType.SHOP_TYPE_EXPLOIT][^1].strID;
        Node detail = NodeOf(nameof(ShopPanel))!.FindChild("Right")!;
        ShopPanel.Show(ShopTab.CreditShop, last);
        FinishLoading();
        Assert.Contains(TextManager.GetNameString(last)!, detail.FindBelow("SelectedName")!.GetComponent<Text>()!.Content,
            StringComparison.Ordinal);
        ShopPanel.Show(ShopTab.CreditShop, "Item9020001");
        FinishLoading();
        Assert.True(detail.FindBelow("Nothing")!.Active);
    }

    /// <summary>The answer comes when the player is in the next scene already.</summary>
    [Fact]
    public void AnAnswerForTheRoleBeforeLeavesTheMallItsGoods()
    {
        Role.Get<Mall>().OnQueryShops();
        WaitUntil(static () => Role.Get<Mall>().payGoodInfoDic.Count > 0);
        Role.Get<Mall>().OnQueryShops();
        ReplaceRole();
        WaitForServer();
        Role.Get<Mall>().OnQueryShops();
        WaitUntil(static () => Role.Get<Mall>().payGoodInfoDic.Count > 0);
    }
}
