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
    public void GiftsAreNewsUntilThePlayerLooksAtThemAlsoInAnotherScene()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 12));
        MakeRoleReady();
        Role.Get<Gifts>().MarkSeen();
        Assert.False(IsShining());

        ChangePlayer(static player => player.Set(ObjPropDefine.PropSumFlower, player.Get(ObjPropDefine.PropSumFlower, 0) + 3));
        Assert.True(IsShining());
        ReplaceRole();
        MakeRoleReady();
        Assert.True(IsShining());

        // Who looks at them sees also those that come meanwhile.
        FriendPanel.ShowGiftHistory();
        FinishLoading();
        Assert.False(IsShining());
        ChangePlayer(static player => player.Set(ObjPropDefine.PropSumFlower, player.Get(ObjPropDefine.PropSumFlower, 0) + 3));
        Assert.False(IsShining());
    }

    [Fact]
    public void WhatANamesakeHasSeenOnAnotherServerDoesNotCount()
    {
        Preferences.Set("KeySeenFlowers" + Role.Name, 99);
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 12));
        MakeRoleReady();
        ChangePlayer(static player => player.Set(ObjPropDefine.PropSumFlower, 3));
        Assert.True(IsShining());
    }

    private static bool IsShining()
    {
        UpdateRedDots();
        return RedPointTiperManager.GetRedPointTipper(Kind.FriendGiftRedPointTipper)!.ShowRed;
    }
}
