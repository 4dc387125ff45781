/*
 * Runs the client's wardrobe against a role of the local server. A test changes the server's
 * player with ChangePlayer, acts through the panel's buttons or the requests of Wardrobe, and then
 * waits until the client's records or the role's properties show the result. Borrowed and bought
 * fashions share the records of fashionUnLockRecordData, where an activeTime of 0 marks a bought
 * one. The panel has to be opened with Show before Panel or the buttons are used, and loading has
 * to finish between steps, as the panel loads its contents after it was created.
 */
using System.Diagnostics;
using System.Linq;
using Orrin.Client.Features.Fashion;
using Orrin.Client.Features.Shop;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Reddot;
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

/// <summary>Buying, wearing and borrowing fashions, with a role of the local server.</summary>
public sealed class WardrobeTests : RoleFixture
{
    private const string Window = nameof(FashionPanel);
    private const string Buttons = "Root/Right/DetailPart/Button/";

    /// <summary>
    /// Unlocks all functions, but leaves the role's level too low for guilds. Otherwise the invitation of one would be shown instead of the
    /// tested questions.
    /// </summary>
    public WardrobeTests() => ChangePlayer(static player => player.Set(ObjPropDefine.PropFunctionState, -1L));

    private static Wardrobe Wardrobe => Role.Get<Wardrobe>();

    private static string Cloth => Role.TextOf(ObjPropDefine.PropCloth);

    /// <summary>
    /// Looked up at each use, because a panel can be hidden and created again within a test. It is
    /// only valid after Show.
    /// </summary>
    private static FashionPanel Panel => UIManager.GetPanelScript<FashionPanel>()!;

    /// <summary>
    /// The limit is read digit by digit, not as a number: 12 suits 1 and 2 but not 3, and 201 suits
    /// 1 because of its last digit. A limit of 0 doesn't even suit the number 0.
    /// </summary>
    [Theory]
    [InlineData(12, 1, true)]
    [InlineData(12, 3, false)]
    [InlineData(123, 3, true)]
    [InlineData(3, 3, true)]
    [InlineData(0, 0, false)]
    [InlineData(201, 1, true)]
    public void EachDigitOfALimitIsANumberThatSuits(int limit, int number, bool suits) =>
        Assert.Equal(suits, Wardrobe.FashionIsSuit(limit, number));

    [Fact]
    public void ARobeIsBoughtWornAndTakenOff()
    {
        // Taking the robe off has to bring back what the role wore before, so that is remembered
        // instead of a fixed name.
        string original = Cloth;
        ChangePlayer(static player => ServerBag.Add(player, "Item9190001", 1));
        Show(FashionType.FASHION_TYPE_CLOTH, "Fashion001");
        Click(Window, Buttons + "UnLockBtn");
        WaitUntil(static () => Wardrobe.fashionUnLockRecordData.CheckFashionActive("Fashion001"));
        FinishLoading();

        Click(Window, Buttons + "EquipBtn");
        WaitUntil(static () => Cloth == "cloth2_festival");
        FinishLoading();

        Click(Window, Buttons + "FuncBtn");
        WaitUntil(() => Cloth == original);
    }

    /// <summary>
    /// The loan ends while the role wears the weapon. The former weapon returns, the record
    /// disappears and the panel hides the remaining time. Then a question offers the weapon for
    /// sale, and accepting it creates a record without an end.
    /// </summary>
    [Fact]
    public void ABorrowedWeaponIsReturnedWhileItIsWorn()
    {
        string original = Role.TextOf(ObjPropDefine.PropWeapon);
        ExtendLoan(TimeSpan.FromHours(1));
        // The loan is the role's only record. Single would throw if there were none, or another
        // one.
        string fashionId = Wardrobe.fashionUnLockRecordData.GetAllData().Keys.Single();
        Show(FashionType.FASHION_TYPE_WEAPON, fashionId);
        Assert.True(Panel.Node.FindBelow("Time")!.ActiveInTree);
        Wardrobe.OnLogicEquipFashion(fashionId);
        WaitUntil(() => Role.TextOf(ObjPropDefine.PropWeapon) != original);

        // A negative time shortens the loan: of the hour lent above, about 0.1 seconds remain,
        // less what has passed since. The loan then ends by itself, in the same way as one that
        // was never changed.
        ExtendLoan(TimeSpan.FromSeconds(0.1) - TimeSpan.FromHours(1));
        WaitUntil(() => Role.TextOf(ObjPropDefine.PropWeapon) == original
            && !Wardrobe.fashionUnLockRecordData.CheckFashionActive(fashionId));
        // Loading is finished at each poll, because the panel can start to load again when the
        // record disappears.
        WaitUntil(() =>
        {
            FinishLoading();
            return !Panel.Node.FindBelow("Time")!.ActiveInTree;
        });

        // Above the open wardrobe, the question would only be shown after some seconds.
        UIManager.HidePanel(Window);
        WaitUntil(() =>
        {
            FinishLoading();
            return UIManager.HasPanel<SystemPrompt>();
        }, "the question whether to buy it");

        // With the material in the bag, no shop opens.
        ChangePlayer(static player => ServerBag.Add(player, "Item9190005", 2));
        Wait(0.4); // a new question ignores clicks
        Click(nameof(SystemPrompt), "TweenRoot/Buttons/sure");
        // The record exists again, now with an activeTime of 0. Checking only that the fashion is
        // active would not tell a purchase from another loan.
        WaitUntil(() => Wardrobe.fashionUnLockRecordData.GetFashionItem(fashionId) is { activeTime: 0 });
    }

    /// <summary>The player buys the weapon in the wardrobe before the question can be shown.</summary>
    [Fact]
    public void ABorrowedWeaponThatWasBoughtIsNotOfferedAgain()
    {
        // Set inside the lambda. ChangePlayer returns after the lambda has run, so the id is known
        // when the wardrobe is opened.
        string fashionId = "";
        ChangePlayer(player =>
        {
            FashionMainTpl fashion = Fashions.LentBy(player, "Item9190006")!;
            fashionId = fashion.ConfigID;
            // The loan is short, so that it ends during the test without being changed. The two
            // materials added next pay for the purchase that follows it.
            Fashions.Lend(player, fashion, TimeSpan.FromSeconds(1));
            ServerBag.Add(player, "Item9190005", 2);
        });
        Show(FashionType.FASHION_TYPE_WEAPON, fashionId);
        WaitUntil(() => !Wardrobe.fashionUnLockRecordData.CheckFashionActive(fashionId));
        Wardrobe.OnLogicUnLockFashion(fashionId);
        WaitUntil(() => Wardrobe.fashionUnLockRecordData.CheckFashionActive(fashionId));
        UIManager.HidePanel(Window);
        // That no question appears can't be waited for. Instead, two seconds pass while loading
        // goes on, which gives a pending question the chance to open. The wardrobe was hidden
        // before, as it would delay the question and the test would pass for the wrong reason.
        var stopwatch = Stopwatch.StartNew();
        WaitUntil(() =>
        {
            FinishLoading();
            return stopwatch.Elapsed.TotalSeconds > 2;
        });
        Assert.False(UIManager.HasPanel<SystemPrompt>());
    }

    [Fact]
    public void TheTimeOfABorrowedWeaponCanBeExtended()
    {
        ChangePlayer(static player =>
        {
            // The extension is paid for in the shop, so the role needs money before the button is
            // clicked.
            Purse.Change(player, Currency.Gold, 1_000);
            Fashions.Lend(player, Fashions.LentBy(player, "Item9190006")!, TimeSpan.FromHours(1));
        });
        string fashionId = Wardrobe.fashionUnLockRecordData.GetAllData().Keys.Single();
        Show(FashionType.FASHION_TYPE_WEAPON, fashionId);
        Click(Window, Buttons + "RenewalBtn");
        FinishLoading();
        // The shop's button isn't usable as soon as the shop is open, so the click has to wait for
        // it.
        WaitUntil(static () => NodeOf(nameof(FastShopPanel))!.FindBelow("btnBuy")!.GetComponent<Button>()!.Usable);
        FinishLoading();
        Click(nameof(FastShopPanel), "btnBuy");
        // In milliseconds, a day is 86,400,000, while the hour that was lent is only 3,600,000.
        // Without a record, the comparison with null is false and the wait goes on.
        WaitUntil(() => Wardrobe.fashionUnLockRecordData.GetFashionItem(fashionId)?.activeTime > TimeSpan.FromDays(1).TotalMilliseconds);
    }

    [Fact]
    public void AWeaponThatWasReturnedWhileThePlayerWasOfflineIsOffered()
    {
        // The loan must outlast the return to the list of roles, but end before the role is chosen
        // again. It lasts 0.4 seconds and the test waits for 0.8.
        ExtendLoan(TimeSpan.FromSeconds(0.4));
        ReadPlayer(static player =>
        {
            player.ReturnToRoleList();
            return 0;
        });
        var stopwatch = Stopwatch.StartNew();
        WaitUntil(() => stopwatch.Elapsed.TotalSeconds > 0.8);

        Requester requester = ((GameCore)Instance.Get<Game>()!.GetCore()).GetMainRequester();
        requester.OnChooseRole("Wei");
        // The client must have its role object before it reports that it is ready.
        WaitUntil(() => ObjectManager.mRole is not null);
        requester.OnReady();
        WaitUntil(() =>
        {
            FinishLoading();
            return UIManager.HasPanel<SystemPrompt>();
        }, "the question whether to buy it");
    }

    [Fact]
    public void AnItemThatLendsAFashionCannotBeUsedByItsOwner()
    {
        // Two of the lending items are needed: the first one is used up by the loan, and the
        // second one must still be there after the purchase. The other item pays for the purchase.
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
        // A refused request changes nothing that could be waited for, so the test gives the server
        // time to handle it. Of the two items, one went into the loan. A count of 0 would mean
        // that the second was used up as well.
        WaitForServer();
        WaitForServer();
        Assert.Equal(1, ReadPlayer(static player => ServerBag.CountOf(player, "Item9190006")));

        // The bag uses an entry by its unique id, so the item's id is translated first. The item
        // has to be in the bag.
        static void Use(string item) =>
            Client.Features.Character.Bag.OnLogicUseItem(Role.Get<Client.Features.Character.Bag>().GetFirstUIDByItemId(item)!, 1);
    }

    [Fact]
    public void TheServerChecksThePriceOfAFashion()
    {
        ChangePlayer(static player => ServerBag.Add(player, "Item9190004", 1));
        // Change takes a difference, so the current balance is subtracted to reach exactly 4,999:
        // a role with 300 copper gets 4,699. This is one less than the price of 5,000.
        ChangePlayer(static player => Purse.Change(player, Currency.Copper, 4_999 - Purse.BalanceOf(player, Currency.Copper)));
        // All three requests must be refused: the first lacks one copper, the second lacks its
        // item, and the third wants to wear a fashion that isn't owned.
        Wardrobe.OnLogicUnLockFashion("Fashion004");
        Wardrobe.OnLogicUnLockFashion("Fashion001");
        Wardrobe.OnLogicEquipFashion("Fashion001");

        // Requests are answered in their order. After this answer, the ones above have been handled.
        ChangePlayer(Orrin.LocalServer.Features.Mounts.GiveHorse);
        // The list is emptied before the query, so entries can only come from the awaited answer.
        // The horse given above ensures that there is a skin to list.
        Role.Get<Mounts>().mountSkinItemDatas.Clear();
        Mounts.OnLogicMountQuerySkinList(1);
        WaitUntil(static () => Role.Get<Mounts>().mountSkinItemDatas.Count > 0);
        ChangePlayer(static player => Purse.Change(player, Currency.Copper, 1));
        Assert.Empty(Wardrobe.fashionUnLockRecordData.GetAllData());

        Wardrobe.OnLogicUnLockFashion("Fashion004");
        WaitUntil(static () => Wardrobe.fashionUnLockRecordData.CheckFashionActive("Fashion004"));
        // Both parts of the price are gone: 4,999 + 1 copper and the one item.
        Assert.Equal((0, 0), ReadPlayer(static player => ((int)Purse.BalanceOf(player, Currency.Copper),
            ServerBag.CountOf(player, "Item9190004"))));
    }

    [Fact]
    public void AMountSkinShowsTheSkinThatItRequires()
    {
        Show(FashionType.FASHION_TYPE_CLOTH, "Fashion001");
        // The mount's page is opened directly from the clothes. This skin can only be unlocked by
        // an owner of another one, which the page shows as an item in PreItem.
        Panel.OpenSubUI(FashionPanel.SubUIType.MountBuy,
            TemplateManager.GetTemplateData<MountSkinUnlockData>()!.GetUnlockSkin("MountSkin005"));
        Assert.True(Panel.Node.FindBelow("PreItem")!.GetComponentBelow<FashionItem>() != null);
    }

    [Fact]
    public void TheRedDotListsUnlockableFashions()
    {
        MakeRoleReady();
        UpdateDots();
        var dot = (FashionRedPointTipper)GetRedPointTipper(RedPointTippperKind.FashionRedPointTipper)!;
        Assert.Empty(dot.Unlockable);

        // The player can't buy any fashion yet, but can borrow one for a day.
        ChangePlayer(static player => ServerBag.Add(player, "Item9190006", 1));
        UpdateDots();
        // An item that lends a fashion counts as a way to unlock it, so the borrowed fashion is
        // listed although it can't be bought.
        Assert.Equal("Fashion112", Assert.Single(dot.Unlockable).ConfigID);
        Assert.True(dot.ShowRed);
    }

    [Fact]
    public void TheRedDotShowsThatAMountSkinCanBeUnlocked()
    {
        MakeRoleReady();
        // The copper alone must not show the dot. This way, the dot that appears below is due to
        // the item.
        ChangePlayer(static player => Purse.Change(player, Currency.Copper, 10_000));
        UpdateDots();
        RPTTreeNode dot = GetRedPointTipper(RedPointTippperKind.FashionRedPointTipper)!;
        Assert.False(dot.ShowRed);
        ChangePlayer(static player => ServerBag.Add(player, "Item8860001", 1));
        UpdateDots();
        Assert.True(dot.ShowRed);
    }

    /// <summary>The wardrobe is open at the clothes, not at the mounts.</summary>
    [Fact]
    public void ANewMountSkinShowsARedDotAtItsSlot()
    {
        // The order matters: there is no mount to change before GiveHorse, and GiveSkins must see
        // the second step to add the new skin.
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

    /// <summary>Lends the role a weapon, or adds this time to the loan.</summary>
    private void ExtendLoan(TimeSpan time) => ChangePlayer(player => Fashions.Lend(player, Fashions.LentBy(player, "Item9190006")!, time));

    /// <summary>
    /// Opens the wardrobe at a slot and selects an entry. The panel must be loaded before the entry
    /// can be selected, and the entry's details before a caller can click its buttons.
    /// </summary>
    private void Show(FashionType slot, string entry)
    {
        UIManager.CreatePanel(Window, true, (int)slot);
        FinishLoading();
        Panel.ShowEntry(entry);
        FinishLoading();
    }

    private void UpdateDots()
    {
        FinishLoading();
        UpdateRedDots();
    }
}
