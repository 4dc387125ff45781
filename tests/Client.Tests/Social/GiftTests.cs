/*
 * Checks the red dot for received flowers. The tests raise the player's flower total on the server
 * and compare it, through the dot, with the amount the player has already seen. That amount has to
 * survive a replaced role, and it must not be shared between players who only have the same name.
 */
using Orrin.Client.Features.Friends;
using Orrin.Client.Reddot;
using Orrin.Client.Tests.Role;
using Orrin.Data.Protocol;
using Orrin.Engine.Platform;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Tests.Social;

public sealed class GiftTests : RoleFixture
{
    [Fact]
    public void NewGiftsHaveADotUntilThePlayerHasSeenThem()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 12));
        MakeRoleReady();
        Role.Get<Gifts>().MarkSeen();
        Assert.False(HasDot());

        ChangePlayer(static player => player.Set(ObjPropDefine.PropSumFlower, player.Get(ObjPropDefine.PropSumFlower, 0) + 3));
        Assert.True(HasDot());
        // A new role object must not treat the unseen gifts as seen, so the dot has to return
        // after the change.
        ReplaceRole();
        MakeRoleReady();
        Assert.True(HasDot());

        // Gifts that arrive while the page is open count as seen.
        FriendPanel.ShowGiftHistory();
        FinishLoading();
        Assert.False(HasDot());
        ChangePlayer(static player => player.Set(ObjPropDefine.PropSumFlower, player.Get(ObjPropDefine.PropSumFlower, 0) + 3));
        Assert.False(HasDot());
    }

    [Fact]
    public void GiftsSeenByANamesakeOnAnotherServerDoNotCount()
    {
        // The key holds only the name. If it were used, 99 seen flowers would hide the 3 that
        // arrive below, and no dot would appear.
        Preferences.Set("KeySeenFlowers" + Role.Name, 99);
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 12));
        MakeRoleReady();
        ChangePlayer(static player => player.Set(ObjPropDefine.PropSumFlower, 3));
        Assert.True(HasDot());
    }

    private static bool HasDot()
    {
        // ShowRed holds the result of the last update, so the dots are recalculated before it is
        // read.
        UpdateRedDots();
        return RedPointTiperManager.GetRedPointTipper(Kind.FriendGiftRedPointTipper)!.ShowRed;
    }
}
