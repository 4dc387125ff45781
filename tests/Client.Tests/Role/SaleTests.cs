/*
 * Checks that the window of a timed gift sale opens while the sale runs and closes by itself once
 * the server's clock has moved an hour ahead.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Shop;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;

namespace Orrin.Client.Tests.Role;

/// <summary>Gifts that are sold for an hour, by the clock of the local server.</summary>
public sealed class SaleTests : RoleFixture
{
    [Fact]
    public void TheWindowClosesWhenTheSaleIsOver()
    {
        MakeRoleReady();
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 10));
        WaitUntil(() => Payments.saleEnd > UtilTools.GetUTCTime());
        UIManager.CreatePanel<TimeLimitGiftPanel>();
        FinishLoading();
        Assert.True(UIManager.HasPanel<TimeLimitGiftPanel>());
        ChangePlayer(static player => player.World.AdvanceTo(player.World.Now.AddHours(1)));
        // Closing takes a while to reach the client, so loading is completed on each attempt until
        // the panel is gone.
        WaitUntil(() =>
        {
            FinishLoading();
            return !UIManager.HasPanel<TimeLimitGiftPanel>();
        });
    }
}
