/*
 * Checks which gifts a level offers and follows one purchase from the click to the bag. Levels are
 * set on the server, the list is read from the client's GiftOffers, and payment is confirmed
 * through the developer console.
 */
using System.Linq;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.LevelGifts;
using Orrin.Client.Ui;

namespace Orrin.Client.Tests.Role;

/// <summary>Gifts for some levels, with a role of the local server.</summary>
public sealed class LevelGiftTests : RoleFixture
{
    [Theory]
    [InlineData(9, "")]
    [InlineData(10, "gift_10")]
    [InlineData(19, "gift_10")]
    [InlineData(20, "gift_20 gift_20_bundle")] // weekly gifts come before cheaper ones
    public void ListsTheGiftsForTheLevel(int level, string gifts)
    {
        ChangePlayer(player => player.Set("Level", level));
        // Joining the ids compares content and order at once.
        Assert.Equal(gifts, string.Join(' ', Role.Get<GiftOffers>().GetLevelGiftList(-1).Select(gift => gift.GiftId)));
    }

    [Fact]
    public void ABoughtGiftIsDeliveredAndLeavesTheList()
    {
        // Level 12 lies between 10 and 19, where gift_10 is the only gift, so the panel is empty
        // once it is bought.
        ChangePlayer(player => player.Set("Level", 12));
        int owned = View<PackageDataView>().GetPackItemCountByItemId("Item2010001");
        UIManager.CreatePanel<LevelGiftPanel>();
        FinishLoading();
        Assert.False(NodeOf(nameof(LevelGiftPanel))!.FindBelow("NoGifts")!.Active);

        Click(nameof(LevelGiftPanel), "BuyGiftBtn");
        // The command is repeated until it reports a payment, since the order may not have reached
        // the server yet.
        WaitUntil(() => Execute("paid").EndsWith("is paid.", StringComparison.Ordinal));
        WaitUntil(() => Role.Get<GiftOffers>().levelGiftRecordData.GetValue("gift_10")?.buyNum == 1);
        WaitUntil(() => View<PackageDataView>().GetPackItemCountByItemId("Item2010001") == owned + 30);
        FinishLoading();

        Assert.True(NodeOf(nameof(LevelGiftPanel))!.FindBelow("NoGifts")!.Active);
    }
}
