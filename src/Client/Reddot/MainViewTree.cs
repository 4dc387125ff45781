using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Shop;
using Orrin.Client.Features.Social;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Reddot;

/// <summary>The root of most red dots in the main window. It isn't shown itself.</summary>
public sealed class MainViewRedPointTipper() : RPTTreeNode(Kind.MainViewRedPointTipper);

/// <summary>The dot for the drawer with further functions.</summary>
[RedDot(typeof(MainViewRedPointTipper), 0)]
public sealed class RoleRedPointTipper() : RPTTreeNode(Kind.RoleRedPointTipper);

[RedDot(typeof(MainViewRedPointTipper), 1)]
public sealed class MailRedPointTipper() : RPTTreeNode(Kind.MailRedPointTipper, FuncType.Mail, addsPower: true)
{
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<Mails>().updateMail);

    protected override bool ShouldShow(CRoleObject role) => role.Get<Mails>().NeedsAttention;
}

[RedDot(typeof(MainViewRedPointTipper), 2)]
public sealed class BagRedPointTipper() : RPTTreeNode(Kind.BagRedPointTipper);

/// <summary>The dot on the button of <see cref="PayShoppingPanel"/>.</summary>
[RedDot(typeof(MainViewRedPointTipper), 3)]
public sealed class MallRedPointTipper() : RPTTreeNode(Kind.MallRedPointTipper);

[RedDot(typeof(MainViewRedPointTipper), 4)]
public sealed class WelfareRedPointTipper() : RPTTreeNode(Kind.WelfareRedPointTipper);

/// <summary>The dot for awards of functions that have been unlocked.</summary>
[RedDot(typeof(MainViewRedPointTipper), 5)]
public sealed class FuncActivityRedPointTipper() : RPTTreeNode(Kind.FuncActivityRedPointTipper, addsPower: true)
{
    private const int BitCount = 64;

    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Changes(ObjPropDefine.FuncActivityAwardState));

    protected override bool ShouldShow(CRoleObject role)
    {
        long pendingAwards = role.LongOf(ObjPropDefine.FuncActivityAwardState) & long.MaxValue;
        return role.Get<Functions>().GetNeedNoticeFuncActivitys().Exists(
            function => (pendingAwards >> (function.ActivityFunction % BitCount) & 1) != 0);
    }
}

/// <summary>The dot on the activities. It shows for the award boxes of activity points, and for the dots below it.</summary>
[RedDot(typeof(MainViewRedPointTipper), 6)]
public sealed class ActivityRedPointTipper() : RPTTreeNode(Kind.ActivityRedPointTipper)
{
    /// <summary>Whether the dot of an activity that leads to this function shows.</summary>
    public static bool HasDotFor(FuncType function) => function != FuncType.None
        && RedPointTiperManager.GetRedPointTipper(Kind.ActivityRedPointTipper)?.Children.Any(
            dot => dot.ShowRed && dot.Function == function) == true;

    protected override void SetListeners(CRoleObject role) =>
        UpdateOn(role.Get<DailyActivities>().activityDegreeRecordData.ActivityDegreeChange);

    protected override bool ShouldShow(CRoleObject role) => role.Get<DailyActivities>().activityDegreeRecordData.OnActivityDegreeChange();
}

/// <summary>The dot on the shops for currencies earned in the game.</summary>
[RedDot(typeof(RoleRedPointTipper), 12)]
public sealed class ShopRedPointTipper() : RPTTreeNode(Kind.ShopRedPointTipper, FuncType.Shopping)
{
    private const int ShopCount = 5;

    protected override void OnInit(CRoleObject role)
    {
        for (int index = 0; index < ShopCount; index++)
            AddChild(new ChildShopRedPointTipper(), index);
    }
}

/// <summary>The dot for new goods in a shop, until the player has opened it.</summary>
public sealed class ChildShopRedPointTipper() : RPTTreeNode(Kind.ChildShopRedPointTipper)
{
    /// <summary>The number of the shop.</summary>
    protected override int KindIndex => Index + 1;

    public void MarkSeen()
    {
        Session.Get<NewGoods>().Shops.Remove(KindIndex);
        ShowRed = false;
    }

    protected override void SetListeners(CRoleObject role) => role.Get<Shops>().ShopGoodsRefresh.Add(this, OnGoodsRefreshed);

    protected override bool ShouldShow(CRoleObject role) => Session.Get<NewGoods>().Shops.Contains(KindIndex);

    private void OnGoodsRefreshed(int shop)
    {
        if (shop != KindIndex)
            return;
        Session.Get<NewGoods>().Shops.Add(shop);
        ForceRefresh();
    }

    /// <summary>The shops with new goods, kept here because each scene gets new dots.</summary>
    private sealed class NewGoods
    {
        public HashSet<int> Shops { get; } = [];
    }
}
