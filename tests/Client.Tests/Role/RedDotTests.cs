/*
 * Checks when red dots light up and go out, and how RedPointTiperManager works through them. Most
 * tests change the player on the server, call UpdateRedDots so that marked dots are evaluated, and
 * read ShowRed. That call is needed after each change, since a dot otherwise keeps its earlier
 * result. The last test bypasses the game's own dots and counts the checks of its private Dot
 * nodes frame by frame.
 */
using System.Linq;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Shop;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Orrin.Client.Tests.Util;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Tests.Role;

/// <summary>The red dots, with a role of the local server.</summary>
public sealed class RedDotTests : RoleFixture
{
    private static bool HasMenuDot => RedPointTiperManager.GetRedPointTipper(Kind.EquipRedPointTipper)!.ShowRed;

    [Fact]
    public void DotsAreShownWhileSomethingCanBeDoneInEveryScene()
    {
        ChangePlayer(player => EquipmentOf(player).Items.First().Set("ColorLevel", 1));
        // The second round uses a new role, so dots that still listened to the first one would
        // fail here.
        for (int scene = 0; scene < 2; scene++)
        {
            ReplaceRole();
            MakeRoleReady();
            ChangePlayer(player => player.Record("capital_rec").Set(0, 2, 1_000_000L));
            UpdateRedDots();
            Assert.True(HasMenuDot);
            Assert.True(RedPointTiperManager.GetRedPointTipper(Kind.RoleRedPointTipper)!.ShowRed);

            ChangePlayer(player => player.Record("capital_rec").Set(0, 2, 0L));
            // Only the strengthening and gem dots are checked for the empty purse; the menu dot
            // sums up other children too.
            UpdateRedDots();
            Assert.All(RedPointTiperManager.GetRedPointTipper(Kind.EquipRedPointTipper)!.Children
                .Where(static dot => dot is EquipStrengthenRedPointTipper or EquipGemMountRedPointTipper),
                dot => Assert.False(dot.ShowRed));
        }
    }

    [Fact]
    public void ActivitiesWithAwardsToClaimHaveADot()
    {
        ChangePlayer(player => player.Set(ObjPropDefine.PropLevel, 30));
        MakeRoleReady();
        UpdateRedDots();
        Assert.False(ActivityRedPointTipper.HasDotFor(FuncType.Secret));

        ChangePlayer(player =>
        {
            var dungeons = player.Record(DataViewRecordNameDefine.CloneSceneRecordID);
            for (int row = 0; row < dungeons.Count; row++)
            {
                dungeons.Set(row, 2, CloneSceneRecordItem.MaxStars);
                dungeons.Set(row, 3, 1);
            }
        });
        UpdateRedDots();
        Assert.True(ActivityRedPointTipper.HasDotFor(FuncType.Secret));
        // The arena gets nothing to claim, which shows that the dot belongs to one activity and is
        // not lit for all.
        Assert.False(ActivityRedPointTipper.HasDotFor(FuncType.Arena));
    }

    [Fact]
    public void NewGoodsHaveADotUntilThePlayerHasSeenThem()
    {
        ChangePlayer(player => player.Set(ObjPropDefine.PropFunctionState, -1L));
        MakeRoleReady();
        Role.Get<Shops>().ShopGoodsRefresh.Raise(2);
        UpdateRedDots();
        Assert.True(Dot().ShowRed);

        // The news must outlast a change of the role, because only MarkSeen is meant to end it.
        ReplaceRole();
        MakeRoleReady();
        UpdateRedDots();
        Assert.True(Dot().ShowRed);
        Dot().MarkSeen();
        UpdateRedDots();
        Assert.False(Dot().ShowRed);

        static ChildShopRedPointTipper Dot() =>
            (ChildShopRedPointTipper)RedPointTiperManager.GetRedPointTipper(Kind.ChildShopRedPointTipper, 2)!;
    }

    [Fact]
    public void AShopThatOpensLeavesTheDotsOfTheOthers()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropFunctionState, -1L));
        MakeRoleReady();
        // Both shops get new goods, but only one is opened. The other dot must stay lit.
        foreach (var shop in (MessageDefine.ShopType[])[MessageDefine.ShopType.SHOP_TYPE_Coin, MessageDefine.ShopType.SHOP_TYPE_CHIVALRY])
            Role.Get<Shops>().ShopGoodsRefresh.Raise((int)shop);
        ShopPanel.Show(ShopTab.ChivalryShop);
        FinishLoading();
        WaitUntil(static () => Role.Get<CurrencyShops>().mShopGoods.ContainsKey(MessageDefine.ShopType.SHOP_TYPE_CHIVALRY));
        UpdateRedDots();
        Assert.True(HasDot(MessageDefine.ShopType.SHOP_TYPE_Coin));
        Assert.False(HasDot(MessageDefine.ShopType.SHOP_TYPE_CHIVALRY));

        static bool HasDot(MessageDefine.ShopType shop) =>
            RedPointTiperManager.GetRedPointTipper(Kind.ChildShopRedPointTipper, (int)shop)!.ShowRed;
    }

    [Fact]
    public void OnlyListedTitlesHaveADot()
    {
        const int OtherNationsTitle = 10, CommonTitle = 1, New = 1;
        ChangePlayer(player => player.Set(ObjPropDefine.PropLevel, 10));
        MakeRoleReady();
        // The order matters: the titles stay in the record, so a lit common title would hide
        // whether the other nation's title has a dot.
        Assert.False(HasDot(OtherNationsTitle));
        Assert.True(HasDot(CommonTitle));

        bool HasDot(int title)
        {
            ChangePlayer(player => player.Record(DataViewRecordNameDefine.TitleRecordName).Put(title, New, 0L, 0L));
            UpdateRedDots();
            return RedPointTiperManager.GetRedPointTipper(Kind.TitleRedPointTipper)!.ShowRed;
        }
    }

    [Fact]
    public void TheDotForTodaysAwardGoesOutWhenTheMonthCardEnds()
    {
        using var device = new TestDevice();
        device.SetLocalTime("2024-03-07 12:00");
        MakeRoleReady();
        // The card ends 5 seconds from now, and the 6 seconds below pass that point on the
        // device's clock as well as in the game.
        long end = UtilTools.GetUTCTime() + 5;
        ChangePlayer(player => player.Set(ObjPropDefine.MonthCardEndDate, end));
        UpdateRedDots();
        Assert.True(HasDot());
        device.Advance(6);
        Wait(6);
        UpdateRedDots();
        Assert.False(HasDot());

        static bool HasDot() => RedPointTiperManager.GetRedPointTipper(Kind.CardRedPointTipper)!.ShowRed;
    }

    [Fact]
    public void ChecksAFewDotsPerFrameInOrderDespiteErrors()
    {
        // Dots that are already waiting are handled first, so that the frames counted below go to
        // the test's own dots alone.
        RedPointTiperManager.Initialize();
        UpdateRedDots();
        List<int> checks = [];
        Dot[] dots = [.. Enumerable.Range(0, 10).Select(number => new Dot(() =>
        {
            // The number is recorded before the error is thrown, so the failed check counts as
            // well.
            checks.Add(number);
            if (number == 2)
                throw new InvalidOperationException("Broken on purpose");
        }))];
        // Each dot is marked twice but must be checked once, in the order of the first marks.
        foreach (Dot dot in dots.Concat(dots))
            dot.ForceRefresh();

        // The first update checks nothing yet. With 3 dots per frame the counts would be 0, 3, 6,
        // 9, 10 and then stay at 10.
        Assert.Equal(Enumerable.Range(0, 11).Select(frame => Math.Min(10, frame * SystemSetting.redPointNumPerFrame)),
            Enumerable.Range(0, 11).Select(_ =>
            {
                RedPointTiperManager.MineUpdate();
                return checks.Count;
            }));
        Assert.Equal(Enumerable.Range(0, 10), checks);
        // A dot whose check has failed can still be marked again.
        dots[2].ForceRefresh();
        Assert.True(dots[2].NeedsUpdate);
    }

    private sealed class Dot(Action check) : RPTTreeNode
    {
        protected override bool ShouldShow(CRoleObject role)
        {
            check();
            return true;
        }
    }
}
