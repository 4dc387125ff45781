using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>
/// The awards of an event. One class stands behind the tabs of all events that belong to its window; its layout has "activityDesc",
/// "totalProgress" and a list "awardList" of <see cref="WelfareItem"/>.
/// </summary>
/// <param name="tab">To which its events belong.</param>
[Layout("WelfareListPage")]
public abstract class EventPage(BelongType tab) : Page
{
    private WelfareInfo? _info;
    private List<WelfareAward> _awards = [];

    /// <summary>Whose awards it shows: a page may have a shop, which is an event of its own.</summary>
    private protected virtual int Shown => Number;

    /// <summary>How far the player is, in words.</summary>
    private protected virtual string ProgressOf(WelfareInfo info) => info.Progress;

    protected internal override bool IsThere(CRoleObject role) => Find(role) != null;

    protected internal override string? TitleFor(CRoleObject role) => Find(role)?.Title;

    protected override void OnInit() => PoolRows<WelfareItem>(Need("WelfareItem"));

    protected override void OnRole(CRoleObject role)
    {
        var welfare = role.Get<Welfare>();
        welfare.ShowActivityAwardCallBack.Add(this, Show);
        welfare.GetActivityListCallBack.Add(this, _ => AskAgain(role));
        welfare.dynamicActivityRecordData.StateChangedCallBack.Add(this, OnState);
        welfare.buySuccessCallBack.Add(this, OnBought);
        if (Find(role) is { } info)
            Show(info);
        Welfare.OnLogicRequestWelfareState(Number);
    }

    protected override void OnHide() => LoopScrollManager.Clear(Need<RecyclingList>("awardList"));

    private protected WelfareInfo? Find(CRoleObject role) =>
        role.Get<Welfare>().welfareDic.GetValueOrDefault((int)tab)?.Find(info => info.ID == Number);

    /// <summary>An answer may come when the player has long turned to another event.</summary>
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
        StartRows<WelfareItem>(Need<RecyclingList>("awardList"), _awards.Count, (item, index) => item.Show(_info, _awards[index]));
    }

    /// <summary>With a new list, an event may have begun anew, such as one of each day at midnight.</summary>
    private void AskAgain(CRoleObject role)
    {
        if (IsOpened && Find(role) != null)
            Welfare.OnLogicRequestWelfareState(Number);
    }

    /// <summary>Who can take another award has also come further, which only the server puts into words.</summary>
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

/// <summary>The events that are nearly always there.</summary>
[Page(typeof(WonderfulActivityPanel), 1, "Event", Last = 38, Order = 5)]
public sealed class WelfareListPage() : EventPage(BelongType.BELONG_TYPE_WanderFulActivity)
{
    /// <summary>Shops have their place in the window of limited events.</summary>
    protected internal override bool IsThere(CRoleObject role) => Number is not (13 or 14 or 15) && base.IsThere(role);
}
