using System.Diagnostics;
using System.Linq;
using Orrin.Client.Features.Fashion;
using Orrin.Client.Features.Shop;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine.Windows;
using Orrin.Framework.Net;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Features.Shared;
using Mounts = Orrin.Client.Features.Mounts;
using static Orrin.Client.Reddot.RedPointTiperManager;
using ServerBag = Orrin.LocalServer.Features.Shared.Bag;

namespace Orrin.Client.Tests.Fashion;

/// <summary>Fashions are bought, worn, borrowed and given back, with a role of the local server.</summary>
public sealed class WardrobeTests : RoleFixture
{
    private const string Window = nameof(FashionPanel);
    private const string Buttons = "Root/Right/DetailPart/Button/";

    /// <summary>The role stays too young for a guild: its invitation would take the place of the questions that are tested.</summary>
    public WardrobeTests() => ChangePlayer(static player => player.Set(ObjPropDefine.PropFunctionState, -1L));

    private static Wardrobe Wardrobe => Role.Get<Wardrobe>();

    private static string Cloth => Role.TextOf(ObjPropDefine.PropCloth);

    private static FashionPanel Panel => UIManager.GetPanelScript<FashionPanel>()!;

    [Theory]
    [InlineData(12, 1, true)]
    [InlineData(12, 3, false)]
    [InlineData(123, 3, true)]
    [InlineData(3, 3, true)]
    [InlineData(0, 0, false)]
    [InlineData(201, 1, true)]
    public void ALimitListsItsNumbersAsDigits(int limit, int number, bool suits) =>
        Assert.Equal(suits, Wardrobe.FashionIsSuit(limit, number));

    [Fact]
    public void ARobeIsBoughtWornAndTakenOff()
    {
        string own = Cloth;
        ChangePlayer(static player => ServerBag.Add(player, "Item9190001", 1));
        Show(FashionType.FASHION_TYPE_CLOTH, "Fashion001");
        Click(Window, Buttons + "UnLockBtn");
        WaitUntil(static () => Wardrobe.fashionUnLockRecordData.CheckFashionActive("Fashion001"));
        FinishLoading();

        Click(Window, Buttons + "EquipBtn");
        WaitUntil(static () => Cloth == "cloth2_festival");
        FinishLoading();

        Click(Window, Buttons + "FuncBtn");
        WaitUntil(() => Cloth == own);
    }

    [Fact]
    public void ABorrowedWeaponGoesHomeWhileItIsWorn()
    {
        string own = Role.TextOf(ObjPropDefine.PropWeapon);
        Lend(TimeSpan.FromHours(1));
        string lent = Wardrobe.fashionUnLockRecordData.GetAllData().Keys.Single();
        Show(FashionType.FASHION_TYPE_WEAPON, lent);
        Assert.True(Panel.Node.FindBelow("Time")!.ActiveInTree);
        Wardrobe.OnLogicEquipFashion(lent);
        WaitUntil(() => Role.TextOf(ObjPropDefine.PropWeapon) != own);

        Lend(TimeSpan.FromSeconds(0.1) - TimeSpan.FromHours(1));
        WaitUntil(() => Role.TextOf(ObjPropDefine.PropWeapon) == own && !Wardrobe.fashionUnLockRecordData.CheckFashionActive(lent));
        WaitUntil(() =>
        {
            FinishLoading();
            return !Panel.Node.FindBelow("Time")!.ActiveInTree;
        });

        // The question waits until he has nothing else before him.
        UIManager.HidePanel(Window);
        WaitUntil(() =>
        {
            FinishLoading();
            return UIManager.HasPanel<SystemPrompt>();
        }, "the question whether to buy it");

        // He has what it costs, and isn't sold more of it.
        ChangePlayer(static player => ServerBag.Add(player, "Item9190005", 2));
        Wait(0.4); // to read it
        Click(nameof(SystemPrompt), "TweenRoot/Buttons/sure");
        WaitUntil(() => Wardrobe.fashionUnLockRecordData.GetFashionItem(lent) is { activeTime: 0 });
    }

    /// <summary>The question waits while he is in the wardrobe, where he can buy it, too.</summary>
    [Fact]
    public void WhoHasBoughtABorrowedWeaponIsntSoldItAgain()
    {
        string lent = "";
        ChangePlayer(player =>
        {
            FashionMainTpl star = Fashions.LentBy(player, "Item9190006")!;
            lent = star.ConfigID;
            Fashions.Lend(player, star, TimeSpan.FromSeconds(1));
            ServerBag.Add(player, "Item9190005", 2);
        });
        Show(FashionType.FASHION_TYPE_WEAPON, lent);
        WaitUntil(() => !Wardrobe.fashionUnLockRecordData.CheckFashionActive(lent));
        Wardrobe.OnLogicUnLockFashion(lent);
        WaitUntil(() => Wardrobe.fashionUnLockRecordData.CheckFashionActive(lent));
        UIManager.HidePanel(Window);
        var since = Stopwatch.StartNew();
        WaitUntil(() =>
        {
            FinishLoading();
            return since.Elapsed.TotalSeconds > 2;
        });
        Assert.False(UIManager.HasPanel<SystemPrompt>());
    }

    [Fact]
    public void WhoPaysForMoreTimeWithABorrowedWeaponHasIt()
    {
        ChangePlayer(static player =>
        {
            Purse.Change(player, Currency.Gold, 1_000);
            Fashions.Lend(player, Fashions.LentBy(player, "Item9190006")!, TimeSpan.FromHours(1));
        });
        string lent = Wardrobe.fashionUnLockRecordData.GetAllData().Keys.Single();
        Show(FashionType.FASHION_TYPE_WEAPON, lent);
        Click(Window, Buttons + "RenewalBtn");
        FinishLoading();
        WaitUntil(static () => NodeOf(nameof(FastShopPanel))!.FindBelow("btnBuy")!.GetComponent<Button>()!.Usable);
        FinishLoading();
        Click(nameof(FastShopPanel), "btnBuy");
        WaitUntil(() => Wardrobe.fashionUnLockRecordData.GetFashionItem(lent)?.activeTime > TimeSpan.FromDays(1).TotalMilliseconds);
    }

    [Fact]
    public void WhoWasAwayHearsThatABorrowedWeaponWentHome()
    {
        Lend(TimeSpan.FromSeconds(0.4));
        ReadPlayer(static player =>
        {
            player.ReturnToRoleList();
            return 0;
        });
        var since = Stopwatch.StartNew();
        WaitUntil(() => since.Elapsed.TotalSeconds > 0.8);

        Requester server = ((GameCore)Instance.Get<Game>()!.GetCore()).GetMainRequester();
        server.OnChooseRole("Wei");
        WaitUntil(() => ObjectManager.mRole is not null);
        server.OnReady();
        WaitUntil(() =>
        {
            FinishLoading();
            return UIManager.HasPanel<SystemPrompt>();
        }, "the question whether to buy it");
    }

    [Fact]
    public void WhatLendsAFashionIsOfNoUseToItsOwner()
    {
        ChangePlayer(static player =>
        {
            ServerBag.Add(player, "Item9190005", 2);
            ServerBag.Add(player, "Item9190006", 2);
        });
        Use("Item9190006");
        WaitUntil(static () => Wardrobe.fashionUnLockRecordData.CheckFashionActive("Fashion112"));
        Wardrobe.OnLogicUnLockFashion("Fashion112");
        WaitUntil(static () => Wardrobe.fashionUnLockRecordData.GetFashionItem("Fashion112") is { activeTime: 0 });
        Use("Item9190006");
        WaitForServer();
        WaitForServer();
        Assert.Equal(1, ReadPlayer(static player => ServerBag.CountOf(player, "Item9190006")));

        static void Use(string item) =>
            Client.Features.Character.Bag.OnLogicUseItem(Role.Get<Client.Features.Character.Bag>().GetFirstUIDByItemId(item)!, 1);
    }

    [Fact]
    public void TheServerSellsNothingForNothing()
    {
        ChangePlayer(static player => ServerBag.Add(player, "Item9190004", 1));
        ChangePlayer(static player => Purse.Change(player, Currency.Copper, 4_999 - Purse.BalanceOf(player, Currency.Copper)));
        Wardrobe.OnLogicUnLockFashion("Fashion004");
        Wardrobe.OnLogicUnLockFashion("Fashion001");
        Wardrobe.OnLogicEquipFashion("Fashion001");

        // Requests are answered in their order.
        ChangePlayer(Orrin.LocalServer.Features.Mounts.GiveHorse);
        Role.Get<Mounts>().mountSkinItemDatas.Clear();
        Mounts.OnLogicMountQuerySkinList(1);
        WaitUntil(static () => Role.Get<Mounts>().mountSkinItemDatas.Count > 0);
        ChangePlayer(static player => Purse.Change(player, Currency.Copper, 1));
        Assert.Empty(Wardrobe.fashionUnLockRecordData.GetAllData());

        Wardrobe.OnLogicUnLockFashion("Fashion004");
        WaitUntil(static () => Wardrobe.fashionUnLockRecordData.CheckFashionActive("Fashion004"));
        Assert.Equal((0, 0), ReadPlayer(static player => ((int)Purse.BalanceOf(player, Currency.Copper),
            ServerBag.CountOf(player, "Item9190004"))));
    }

    /// <summary>Its cell comes out of the wardrobe's own pool.</summary>
    [Fact]
    public void ASkinForTheMountShowsWhichOneComesBefore()
    {
        Show(FashionType.FASHION_TYPE_CLOTH, "Fashion001");
        Panel.OpenSubUI(FashionPanel.SubUIType.MountBuy,
            TemplateManager.GetTemplateData<MountSkinUnlockData>()!.GetUnlockSkin("MountSkin005"));
        Assert.True(Panel.Node.FindBelow("PreItem")!.GetComponentBelow<FashionItem>() != null);
    }

    [Fact]
    public void TheDotLeadsToWhatCanBeUnlocked()
    {
        MakeRoleReady();
        Look();
        var dot = (FashionRedPointTipper)GetRedPointTipper(RedPointTippperKind.FashionRedPointTipper)!;
        Assert.Empty(dot.Unlockable);

        // The whole price is missing, that for a day is there.
        ChangePlayer(static player => ServerBag.Add(player, "Item9190006", 1));
        Look();
        Assert.Equal("Fashion112", Assert.Single(dot.Unlockable).ConfigID);
        Assert.True(dot.ShowRed);
    }

    /// <summary>Whichever slot shows first.</summary>
    [Fact]
    public void ANewLookForTheMountShinesAtItsSlot()
    {
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropFunctionState, -1L);
            Orrin.LocalServer.Features.Mounts.GiveHorse(player);
            Orrin.LocalServer.Features.Mounts.Of(player)!.Set(ObjPropDefine.PropRideStep, 2);
            Orrin.LocalServer.Features.Mounts.GiveSkins(player);
        });
        Show(FashionType.FASHION_TYPE_CLOTH, "Fashion001");
        WaitUntil(static () => Panel.Node.FindBelow("MountBtn")!.FindBelow("RedPoint")!.ActiveInTree);
    }

    /// <summary>Lends the role a weapon for so much longer.</summary>
    private void Lend(TimeSpan time) => ChangePlayer(player => Fashions.Lend(player, Fashions.LentBy(player, "Item9190006")!, time));

    private void Show(FashionType slot, string entry)
    {
        UIManager.CreatePanel(Window, true, (int)slot);
        FinishLoading();
        Panel.ShowEntry(entry);
        FinishLoading();
    }

    private void Look()
    {
        FinishLoading();
        UpdateRedDots();
    }
}
