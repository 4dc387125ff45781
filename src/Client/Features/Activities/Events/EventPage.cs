using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>
/// Base of the pages that list an event's awards. One class serves the tabs of many events. The layout needs "activityDesc",
/// "totalProgress" and a list "awardList" of <see cref="WelfareItem"/>.
/// </summary>
/// <param name="tab">The window of its events.</param>
[Layout("WelfareListPage")]
public abstract class EventPage(BelongType tab) : Page
{
    private WelfareInfo? _info;
    private List<WelfareAward> _awards = [];

    /// <summary>The event whose awards are shown. A page can also have a shop, which is a separate event.</summary>
    private protected virtual int Shown => Number;

    /// <summary>The player's progress as text.</summary>
    private protected virtual string ProgressOf(WelfareInfo info) => info.Progress;

    protected internal override bool IsAvailable(CRoleObject role) => Find(role) != null;

    protected internal override string? TitleFor(CRoleObject role) => Find(role)?.Title;

    protected override void OnInit() => CreateRowPool<WelfareItem>(Need("WelfareItem"));

    protected override void OnRole(CRoleObject role)
    {
        var welfare = role.Get<Welfare>();
        welfare.ShowActivityAwardCallBack.Add(this, Show);
        welfare.GetActivityListCallBack.Add(this, _ => RequestAgain(role));
        welfare.dynamicActivityRecordData.StateChangedCallBack.Add(this, OnState);
        welfare.buySuccessCallBack.Add(this, OnBought);
        if (Find(role) is { } info)
            Show(info);
        Welfare.OnLogicRequestWelfareState(Number);
    }

    protected override void OnHide() => LoopScrollManager.Clear(Need<RecyclingList>("awardList"));

    private protected WelfareInfo? Find(CRoleObject role) =>
        role.Get<Welfare>().welfareDic.GetValueOrDefault((int)tab)?.Find(info => info.ID == Number);

    /// <summary>Answers for other events are ignored, as the player may have changed the tab.</summary>
    private void Show(WelfareInfo info)
    {
        if (!IsOpened || info.ID != Shown || ObjectManager.mRole is not { } role)
            return;
        var states = role.Get<Welfare>().dynamicActivityRecordData;
        _info = info;
        _awards = [.. info.awardList
            .OrderBy(award => states.GetAwardState(info.ID, award.ID) switch { 3 => 0, 1 => 1, _ => 2 })
            .ThenBy(static award => award.ID)];
        if (info.ID == Number)
        {
            BindText("activityDesc", info.activityDesc);
            Need<Text>("totalProgress").Content = ProgressOf(info);
        }
        ShowRowsFromStart<WelfareItem>(Need<RecyclingList>("awardList"), _awards.Count, (item, index) => item.Show(_info, _awards[index]));
    }

    /// <summary>A new list may contain a restarted event, such as a daily one at midnight.</summary>
    private void RequestAgain(CRoleObject role)
    {
        if (IsOpened && Find(role) != null)
            Welfare.OnLogicRequestWelfareState(Number);
    }

    /// <summary>The progress may have changed with the award. Its text comes from the server.</summary>
    private void OnState(string award)
    {
        if (_info is not { } info || !award.StartsWith($"{info.ID}_", StringComparison.Ordinal))
            return;
        Show(info);
        if (IsOpened && info.ID == Number)
            Welfare.OnLogicRequestWelfareState(Number);
    }

    private void OnBought((int Award, int Count) news)
    {
        if (!IsOpened || _info is not { } info || !MessageDefine.IsLimitTimeShopActivity(info.ID)
            || info.awardList.Find(award => award.ID == news.Award) is not { } bought)
            return;
        bought.surplusNum = news.Count;
        Show(info);
    }
}

/// <summary>The events in the window of permanent awards.</summary>
[Page(typeof(WonderfulActivityPanel), 1, "Event", LastNumber = 38, Order = 5)]
public sealed class WelfareListPage() : EventPage(BelongType.BELONG_TYPE_WanderFulActivity)
{
    /// <summary>These numbers are shops, which belong to the window of limited-time events.</summary>
    protected internal override bool IsAvailable(CRoleObject role) => Number is not (13 or 14 or 15) && base.IsAvailable(role);
}
