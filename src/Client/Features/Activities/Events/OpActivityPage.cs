/*
 * Shows the operator event that stands at this tab's place in the server's list. ShowEvent picks
 * the event and stores its id in _eventId, then either draws the known info or asks for it. The
 * callbacks set in OnRole draw the answers, and they drop what has another id or comes while the
 * page is closed. Goals are kept in _curChildActivity and drawn again when one of the two record
 * tables changes.
 */
using Orrin.Client.Role;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>An operator event with its duration, its goals, and the player's rank if it has a ranking.</summary>
[Page(typeof(LimitActivityPanel), First, "Event", LastNumber = First + 19, Order = 9)]
public sealed class OpActivityPage : Page
{
    /// <summary>The tab number of the first operator event. Lower numbers belong to other events.</summary>
    internal const int First = 201;

    private int _eventId;
    private List<OpActivityChildInfo> _curChildActivity = [];

    protected internal override bool IsAvailable(CRoleObject role) => Tab(role) is not null;

    protected internal override string? TitleFor(CRoleObject role) => Tab(role)?.tabName;

    protected override void OnInit() => CreateRowPool<OpAcitivityItem>(Need("OpAcitivityItem"));

    protected override void OnRole(CRoleObject role)
    {
        var events = role.Get<OpActivities>();
        events.opActivityTabCallBack.Add(this, _ => ShowEvent(role));
        events.opActivityInfoCallBack.Add(this, ShowOpActivityInfo);
        events.opActivityDetailInfoCallBack.Add(this, SelectOpActivityTab);
        events.opActivitySelfRankCallBack.Add(this, ShowProgressText);
        events.opActivityDoingRecordData.Changed.Add(this, _ => ShowGoals());
        events.opActivityCompleteRecordData.Changed.Add(this, _ => ShowGoals());
        // Clearing the id makes ShowEvent draw even if the same event is still at this tab, since
        // it skips an event that is already shown.
        _eventId = 0;
        ShowEvent(role);
    }

    protected override void OnHide() => LoopScrollManager.Clear(Need<RecyclingList>("awardList"));

    /// <summary>
    /// The place in the list comes from the tab number: 203 gives index 2. Past the end of the list
    /// the result is null, which also makes the tab unavailable.
    /// </summary>
    private OpActivityTab? Tab(CRoleObject role) => role.Get<OpActivities>().OpActivityTabList.ElementAtOrDefault(Number - First);

    /// <summary>The tab may belong to another event after a change of the list.</summary>
    private void ShowEvent(CRoleObject role)
    {
        if (!IsOpened || Tab(role) is not { } tab || tab.id == _eventId)
            return;
        // The id must be set before the two calls below, because both compare the info with it and
        // return if they differ.
        _eventId = tab.id;
        if (role.Get<OpActivities>().OpActivityInfoDic.GetValueOrDefault(_eventId) is { childActivity.Count: > 0 } known)
        {
            ShowOpActivityInfo(known);
            SelectOpActivityTab(known);
            return;
        }
        BindText("totalProgress", "");
        OpActivities.OnLogicQuerySingleOpActivity(_eventId);
        OpActivities.OnLogicQueryDetailOpActivity(_eventId);
    }

    private void ShowOpActivityInfo(OpActivityInfo info)
    {
        if (!IsOpened || info.id != _eventId)
            return;
        var (open, close) = (info.openTime, info.closeTime);
        if (info.closeTimeSec != 0)
            BindTextFormat(Need<Text>("activityDesc"), "LimitActivityPanel_ActivityTime", open.Year, open.Month, open.Day,
                close.Year, close.Month, close.Day);
        else
            BindTextFormat(Need<Text>("activityDesc"), "LimitActivityPanel_ActivityTime2", open.Year, open.Month, open.Day);
        // In spite of its name, this node gets the event's description, while "activityDesc" gets
        // the dates.
        Need<Text>("surplusTime").Content = info.actDesc;
    }

    private void SelectOpActivityTab(OpActivityInfo info)
    {
        if (!IsOpened || info.id != _eventId)
            return;
        _curChildActivity = [.. info.childActivity.Values];
        // Empties the rank text first, so that a rank of an earlier event does not stay. Only
        // ranking events ask for a new one.
        Need<Text>("totalProgress").Content = "";
        ShowGoals();
        if (info.type == EmActivityExType.EM_ACTIVITY_EX_RANK)
            OpActivities.OnLogicOpActSelfRank(info.id);
    }

    private void ShowGoals()
    {
        if (IsOpened)
            ShowRows<OpAcitivityItem>(Need<RecyclingList>("awardList"), _curChildActivity.Count,
                (item, index) => item.Show(_eventId, _curChildActivity[index]));
    }

    private void ShowProgressText((int Activity, int Rank) own)
    {
        if (!IsOpened || own.Activity != _eventId)
            return;
        if (own.Rank == 0)
            BindText("totalProgress", "NoRank");
        else
            BindTextFormat(Need<Text>("totalProgress"), "LimitActivityPanel_Rank", own.Rank);
    }
}
