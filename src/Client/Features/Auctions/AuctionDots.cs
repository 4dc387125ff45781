/*
 * Decides when the auction house shows red dots: for a favourite on sale, for income to collect,
 * and as a reminder to visit. The three nodes hang below one auction node, which itself hangs
 * below the role's node. The first two follow changes in the player's data, while the reminder
 * depends on the clock and keeps itself going with a timer.
 */
using Orrin.Client.App;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features;

[RedDot(typeof(RoleRedPointTipper), 10)]
public sealed class AuctionRedPointTipper() : RPTTreeNode(Kind.AuctionRedPointTipper, FuncType.TradingCenter);

/// <summary>A favourite can be bought now.</summary>
[RedDot(typeof(AuctionRedPointTipper), 0)]
public sealed class AuctionBuyTabRedPointTipper() : RPTTreeNode(Kind.AuctionBuyRedPointTipper, FuncType.TradingCenter, addsPower: true)
{
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<Auctions>().FavouritesChanged);

    protected override bool ShouldShow(CRoleObject role) => role.Get<Auctions>().IsFavouriteForSale;
}

/// <summary>The player can collect income.</summary>
[RedDot(typeof(AuctionRedPointTipper), 1)]
public sealed class AuctionSellTabRedPointTipper() : RPTTreeNode(Kind.AuctionSellRedPointTipper, FuncType.TradingCenter, addsPower: true)
{
    protected override void SetListeners(CRoleObject role)
    {
        // Income has two parts, each kept in its own property, so both are watched.
        UpdateOn(role.Changes(ObjPropDefine.PropAuctionProfit));
        UpdateOn(role.Changes(ObjPropDefine.PropAuctionBingdingProfit));
    }

    protected override bool ShouldShow(CRoleObject role) => role.Get<Auctions>().Income != (0, 0);
}

/// <summary>Appears each day, and again at certain hours, until the player opens the auction house.</summary>
[RedDot(typeof(AuctionRedPointTipper), 2)]
public sealed class AuctionClickRedPointTipper() : RPTTreeNode(Kind.AuctionClickRedPointTipper, FuncType.TradingCenter)
{
    private const string Timer = "AuctionClickRedPoint";

    /// <summary>
    /// Due on a new day, or if a listed hour has begun since the last visit. With hours 12 and 20,
    /// a visit at 11:30 is due again at 12:05, but a visit at 12:10 isn't due again before 20:00.
    /// Without any hours it is never due, not even on a new day.
    /// </summary>
    public static bool IsVisitDue(DateTime lastVisit, DateTime now, IEnumerable<int> hours) =>
        hours.Any() && (lastVisit.Date != now.Date || hours.Any(hour => lastVisit.Hour < hour && hour <= now.Hour));

    /// <summary>
    /// A corrected clock can change both the day and the hour, so the check runs again.
    /// </summary>
    protected override void SetListeners(CRoleObject role) => UpdateOn(UtilTools.CorrectionTime);

    /// <summary>Also schedules the next check: at the next hour in the configuration, or at midnight.</summary>
    protected override bool ShouldShow(CRoleObject role)
    {
        DateTime now = UtilTools.GetLocalDataTime();
        int[] hours = [.. GameConfigManager.GetStrVal("AuctionTimes").Split(',', StringSplitOptions.RemoveEmptyEntries)
            .Select(static hour => UtilTools.IntParse(hour))];
        // Each check replaces the pending timer, so that repeated refreshes don't pile up timers.
        TimerManager.Destroy(Timer);
        // The added 24 stands for midnight and also keeps Min from failing on an empty list.
        int next = hours.Where(hour => hour > now.Hour).Append(24).Min();
        // The extra second puts the check just past the hour. At 13:30 with 20 as the next hour,
        // the delay is 23,400 + 1 seconds.
        TimerManager.AddDelayTimer(Timer, (now.Date.AddHours(next) - now).TotalSeconds + 1, _ => ForceRefresh());
        return IsVisitDue(Config.GetAuctionTime(), now, hours);
    }
}
