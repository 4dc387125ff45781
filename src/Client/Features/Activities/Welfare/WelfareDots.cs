/*
 * Defines the red dots for awards and events as a tree, in which the RedDot attribute names each
 * node's parent. SetListeners registers the sources whose changes update a dot, and ShouldShow
 * then works out its state afresh from the role's features. Classes with neither method have no
 * condition of their own here. A new condition in ShouldShow needs its source in SetListeners too,
 * or the dot can stay out of date until another source fires.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Activities;

/// <summary>Permanent awards.</summary>
[RedDot(typeof(WelfareRedPointTipper), 0)]
public sealed class WonderfulActivityRedPointTipper() : RPTTreeNode;

/// <summary>Events and the daily sign-in.</summary>
[RedDot(typeof(WonderfulActivityRedPointTipper), 0)]
public sealed class DynamicWonderfulActivityRedPointTipper() : RPTTreeNode
{
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<ServerRedPointManager>().RedPointChangeCallBack);

    /// <summary>
    /// The pattern with var always matches and only names the manager; either of the two server
    /// flags is enough.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) => role.Get<ServerRedPointManager>() is var server
        && (server.GetRedPoint(ServerRedPointType.NEW_NOTIFY_Wonderful) || server.GetRedPoint(ServerRedPointType.NEW_NOTIFY_MONTHSIGN));
}

/// <summary>Free spins of the prize wheel.</summary>
[RedDot(typeof(WonderfulActivityRedPointTipper), 2)]
public sealed class RouletteRedPointTipper() : RPTTreeNode(Kind.RouletteRedPointTipper)
{
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<Roulette>().rouletteFreeCallback);

    /// <summary>
    /// Free spins alone don't light the dot: the function must be open to the player as well.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Roulette>().rouletteFreeNum > 0 && role.Get<Functions>().CheckFuncActivity(FuncType.Task, false);
}

/// <summary>Available payouts of the growth fund.</summary>
[RedDot(typeof(WonderfulActivityRedPointTipper), 3)]
public sealed class FundationRedPointTipper() : RPTTreeNode(Kind.FundationRedPiontTipper)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Changes(ObjPropDefine.PlayerFundFlag));
        UpdateOn(role.Changes(ObjPropDefine.PropLevel));
    }

    /// <summary>
    /// One available row is enough, so claiming one payout leaves the dot on while another is
    /// available.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Fund>().Items.Any(row => role.Get<Fund>().StateOf(row) == FundState.Available);
}

/// <summary>The daily gifts. None of them is free, so this dot never shows.</summary>
[RedDot(typeof(WonderfulActivityRedPointTipper), 4)]
public sealed class DailyGiftRedPointTipper() : RPTTreeNode(Kind.DailyGiftRedPointTipper);

/// <summary>Limited-time events.</summary>
[RedDot(typeof(WelfareRedPointTipper), 1)]
public sealed class LimitActivityRedPointTipper() : RPTTreeNode;

/// <summary>
/// Joins the server's flag for limited events with awards that the client finds itself in the
/// OpActivities tabs.
/// </summary>
[RedDot(typeof(LimitActivityRedPointTipper), 0)]
public sealed class DynamicLimitActivityRedPoint() : RPTTreeNode
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<ServerRedPointManager>().RedPointChangeCallBack);
        UpdateOn(role.Get<OpActivities>().opActivityCompleteRecordData.Changed);
    }

    /// <summary>
    /// The tabs are searched only if the server's flag is off.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<ServerRedPointManager>().GetRedPoint(ServerRedPointType.NEW_NOTIFY_Limit)
        || role.Get<OpActivities>().OpActivityTabList.Exists(tab => role.Get<OpActivities>().HasAward(tab.id));
}

/// <summary>Free wishes.</summary>
[RedDot(typeof(LimitActivityRedPointTipper), 1)]
public sealed class WishRedPointTipper() : RPTTreeNode(Kind.WishRedPointTipper)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Wishes>().getWishInfoCallback);
        UpdateOn(role.Get<Wishes>().wishCallback);
        UpdateOn(role.Get<Wishes>().wishStateChangeCallback);
        // Comes after the listeners, so that they are in place when the wish data arrives.
        Wishes.GetWishInfo();
    }

    /// <summary>
    /// A role exactly at the configured VIP level qualifies.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Wishes>().wishLastNum > 0 && role.VipLevel >= GameConfigManager.GetIntVal("WishVipLevel");
}

/// <summary>The awards and goals of the first seven days.</summary>
[RedDot(typeof(WelfareRedPointTipper), 2)]
public sealed class SvenDayRedPointTipper() : RPTTreeNode(Kind.SevenDayRedPointTipper)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Welfare>().dynamicActivityRecordData.StateChangedCallBack);
        // Welfare raises this once it has replaced its whole list of events.
        UpdateOn(role.Get<Welfare>().GetActivityListCallBack);
        UpdateOn(role.Changes(ObjPropDefine.RoleCreateTime));
        UpdateOn(role.Changes(ObjPropDefine.SevenDayObjStarNum));
        UpdateOn(role.Changes(ObjPropDefine.SevenDayObjStarAward));
        UpdateOn(role.Get<SevenDays>().sevenDayRecordData.StateChangedCallBack);
    }

    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Welfare>().dynamicActivityRecordData.GetBtnState(1) == 1 || role.Get<SevenDays>().sevenDayRecordData.SevenDayRedPoint();
}

/// <summary>The gifts for VIP levels, and the daily one.</summary>
[RedDot(typeof(MallRedPointTipper), 0)]
public sealed class VipItemRedPointTipper() : RPTTreeNode
{
    protected override void SetListeners(CRoleObject role)
    {
        foreach (string property in (string[])[ObjPropDefine.PropVipPickedFlag,
            ObjPropDefine.PropVipLevel, ObjPropDefine.PropPickedVipItem])
            UpdateOn(role.Changes(property));
    }

    /// <summary>
    /// Bit n of vipPickItem stands for the gift of VIP level n, and a clear bit means it is still
    /// to be taken. At VIP level 3 a value of 6 has bits 1 and 2 set, so level 3 lights the dot; 14
    /// has all three set. At level 0 the range is empty and only the daily gift counts. With
    /// OpenCharge false the dot stays off.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) => role.Get<Purse>().OpenCharge
        && (Enumerable.Range(1, role.VipLevel).Any(level => ((int)role.Get<Payments>().vipPickItem >> level & 1) == 0)
            || role.Get<Payments>().vipDayPickItem);
}

/// <summary>Available awards of the weekly competition.</summary>
[RedDot(typeof(ActivityRedPointTipper), 0)]
public sealed class WeeklyScoreRedPointTipper() : RPTTreeNode(Kind.WeeklyScoreRedPointTipper)
{
    protected override void SetListeners(CRoleObject role)
    {
        // Listens to the records themselves, because the weelyScoreRewardChange of WeeklyScore
        // stays silent while the competition is closed. The switch is observed separately, since
        // opening or closing changes the result without any change of record.
        UpdateOn(role.Get<WeeklyScore>().weelyScoreRewardRecordData.Changed);
        UpdateOn(role.Changes(ObjPropDefine.PropWeeklyScoreSwitch));
    }

    /// <summary>
    /// Awards still in the records don't light the dot while the competition is closed.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<WeeklyScore>() is { weeklyScoreSwitch: true } score && score.WeeklyScoreHasRedPoint();
}
