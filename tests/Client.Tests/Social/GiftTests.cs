using Orrin.Client.Features.Friends;
using Orrin.Client.Reddot;
using Orrin.Client.Tests.Role;
using Orrin.Data.Protocol;
using Orrin.Engine.Platform;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Tests.Social;

public sealed class GiftTests : ServedRole
{
    [Fact]
    public void GiftsAreNewsUntilThePlayerLooksAtThemAlsoInAnotherScene()
    {
        Serve(static player => player.Set(ObjPropDefine.PropLevel, 12));
        BecomeReady();
        Role.Get<Gifts>().MarkSeen();
        Assert.False(IsShining());

        Serve(static player => player.Set(ObjPropDefine.PropSumFlower, player.Get(ObjPropDefine.PropSumFlower, 0) + 3));
        Assert.True(IsShining());
        ReplaceRole();
        BecomeReady();
        Assert.True(IsShining());

        // Who looks at them sees also those that come meanwhile.
        FriendPanel.ShowGiftHistory();
        FinishLoading();
        Assert.False(IsShining());
        Serve(static player => player.Set(ObjPropDefine.PropSumFlower, player.Get(ObjPropDefine.PropSumFlower, 0) + 3));
        Assert.False(IsShining());
    }

    [Fact]
    public void WhatANamesakeHasSeenOnAnotherServerDoesNotCount()
    {
        Preferences.Set("KeySeenFlowers" + Role.Name, 99);
        Serve(static player => player.Set(ObjPropDefine.PropLevel, 12));
        BecomeReady();
        Serve(static player => player.Set(ObjPropDefine.PropSumFlower, 3));
        Assert.True(IsShining());
    }

    private static bool IsShining()
    {
        LookAtDots();
        return RedPointTiperManager.GetRedPointTipper(Kind.FriendGiftRedPointTipper)!.ShowRed;
    }
}
