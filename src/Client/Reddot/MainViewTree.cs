using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Shop;
using Orrin.Client.Features.Social;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Reddot;

/// <summary>The root: a place for each button around the world that has a dot. It has none itself.</summary>
public sealed class MainViewRedPointTipper() : RPTTreeNode(Kind.MainViewRedPointTipper);

/// <summary>The drawer of functions.</summary>
[RedDot(typeof(MainViewRedPointTipper), 0)]
public sealed class RoleRedPointTipper() : RPTTreeNode(Kind.RoleRedPointTipper);

[RedDot(typeof(MainViewRedPointTipper), 1)]
public sealed class MailRedPointTipper() : RPTTreeNode(Kind.MailRedPointTipper, FuncType.Mail, addsPower: true)
{
    protected override void SetListeners(CRoleObject role) => Follow(role.Get<Mails>().updateMail);

    protected override bool HasWork(CRoleObject role) => role.Get<Mails>().AnyWaits;
}

[RedDot(typeof(MainViewRedPointTipper), 2)]
public sealed class BagRedPointTipper() : RPTTreeNode(Kind.BagRedPointTipper);

/// <summary>The shop for real money.</summary>
[RedDot(typeof(MainViewRedPointTipper), 3)]
public sealed class MallRedPointTipper() : RPTTreeNode(Kind.MallRedPointTipper);

[RedDot(typeof(MainViewRedPointTipper), 4)]
public sealed class WelfareRedPointTipper() : RPTTreeNode(Kind.WelfareRedPointTipper);

/// <summary>The rewards for functions that have opened.</summary>
[RedDot(typeof(MainViewRedPointTipper), 5)]
public sealed class FuncActivityRedPointTipper() : RPTTreeNode(Kind.FuncActivityRedPointTipper, addsPower: true)
{
    private const int Bits = 64;

    protected override void SetListeners(CRoleObject role) => Follow(role.Changes(ObjPropDefine.FuncActivityAwardState));

    protected override bool HasWork(CRoleObject role)
    {
        long waiting = role.LongOf(ObjPropDefine.FuncActivityAwardState) & long.MaxValue;
        return role.Get<Functions>().GetNeedNoticeFuncActivitys().Exists(
            function => (waiting >> (function.ActivityFunction % Bits) & 1) != 0);
    }
}

/// <summary>The boxes for activity points, and below them what waits behind single activities: the list there marks these.</summary>
[RedDot(typeof(MainViewRedPointTipper), 6)]
public sealed class ActivityRedPointTipper() : RPTTreeNode(Kind.ActivityRedPointTipper)
{
    /// <summary>Whether something waits where an activity leads, also once it is done for today.</summary>
    public static bool WaitsAt(FuncType function) => function != FuncType.None
        && RedPointTiperManager.GetRedPointTipper(Kind.ActivityRedPointTipper)?.Children.Any(
            dot => dot.ShowRed && dot.Function == function) == true;

    protected override void SetListeners(CRoleObject role) =>
        Follow(role.Get<DailyActivities>().activityDegreeRecordData.ActivityDegreeChange);

    protected override bool HasWork(CRoleObject role) => role.Get<DailyActivities>().activityDegreeRecordData.OnActivityDegreeChange();
}

/// <summary>The shops for the game's own money.</summary>
[RedDot(typeof(RoleRedPointTipper), 12)]
public sealed class ShopRedPointTipper() : RPTTreeNode(Kind.ShopRedPointTipper, FuncType.Shopping)
{
    private const int ShopTypes = 5;

    protected override void OnInit(CRoleObject role)
    {
        for (int place = 0; place < ShopTypes; place++)
            AddChild(new ChildShopRedPointTipper(), place);
    }
}

/// <summary>New goods in one shop, until the player has looked at them.</summary>
public sealed class ChildShopRedPointTipper() : RPTTreeNode(Kind.ChildShopRedPointTipper)
{
    private bool _hasNews;

    /// <summary>The number of the shop.</summary>
    protected override int PowerId => Index + 1;

    /// <summary>The player looks at them.</summary>
    public void Forget() => ShowRed = _hasNews = false;

    protected override void SetListeners(CRoleObject role) => role.Get<Shops>().ShopGoodsRefresh.Add(this, Hear);

    protected override bool HasWork(CRoleObject role) => _hasNews;

    private void Hear(int shop)
    {
        if (shop != PowerId)
            return;
        _hasNews = true;
        ForceRefresh();
    }
}
