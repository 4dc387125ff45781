using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>
/// The activities of a kind, what the chosen one is about, and the way there. Above them the day's points with their boxes.
/// </summary>
[Page(typeof(ActivityPanel), ActivityPanel.ActivityTab.Daily, "ActivityPanel_Daily", Tab = "Tab01")]
[Page(typeof(ActivityPanel), ActivityPanel.ActivityTab.LimitTime, "ActivityPanel_Hours", Tab = "Tab02")]
[Page(typeof(ActivityPanel), ActivityPanel.ActivityTab.War, "ActivityPanel_War", Tab = "Tab03")]
public sealed class ActivityListPage : Page
{
    private const int MostStars = 5;

    private List<DailyActivityRecordItem> _list = [];
    private int _currentSelectId;

    protected override void OnInit()
    {
        PoolRows<ActivityItem>(Need("ActivityItem"));
        Need("ActivityDegree").AddComponent<ActivityDegreeBar>().Init();
    }

    protected override void OnRole(CRoleObject role)
    {
        Need("ActivityDegree").GetComponent<ActivityDegreeBar>()!.Meet(role);
        role.Get<DailyActivities>().activityRecordData.ActivityDelegate.Add(this, RefreshActivity);
        _list = [.. role.Get<DailyActivities>().activityRecordData.GetActivityListByType(Number)
            .OrderByDescending(item => role.Get<TimedActivities>().IsOn((ActivityKind)item.id))
            .ThenByDescending(static item => item.tplActivity!.SubType == 1).ThenByDescending(static item => item.tplActivity!.SubType == 3)
            .ThenByDescending(static item => item.tplActivity!.Index)];
        Need("EmptyImg").Active = _list.Count == 0;
        Need("activityPanel").Active = _list.Count > 0;
        if (_list.Count == 0)
            return;
        _currentSelectId = _list[0].id;
        StartRows<ActivityItem>(Need<RecyclingList>("activityContainer"), _list.Count, (item, index) =>
            item.Show(Now(_list[index]), _list[index].id == _currentSelectId, ShowActivityDes));
        ShowActivityDes(_list[0]);
    }

    protected override void OnHide()
    {
        LoopScrollManager.Clear(Need<RecyclingList>("activityContainer"));
        AwardCells.TakeBack(Need("awardContainer"));
    }

    protected override void OnClose() => OnHide();

    /// <summary>The row as it is by now.</summary>
    private static DailyActivityRecordItem Now(DailyActivityRecordItem item)
    {
        ObjectManager.mRole?.Get<DailyActivities>().activityRecordData.GetActivityItemByID(item.id, ref item);
        return item;
    }

    private void RefreshActivity(DailyActivityRecordItem item)
    {
        if (!IsOpened)
            return;
        LoopScrollManager.RefreshData(Need<RecyclingList>("activityContainer"));
        if (item.id == _currentSelectId)
            ShowActivityDes(item);
    }

    private void ShowActivityDes(DailyActivityRecordItem item)
    {
        if (item.tplActivity is not { } activity)
            return;
        bool isOther = _currentSelectId != item.id;
        _currentSelectId = item.id;
        if (isOther)
            LoopScrollManager.RefreshData(Need<RecyclingList>("activityContainer"));
        var (title, award) = DailyActivities.TitleOf(activity);
        Need<UISprite>("Intro/Icon").spriteName = activity.Icon;
        BindText("Intro/name", title);
        BindText("form", activity.SubType == 3 ? "ActivityPanel_FormMulti" : "ActivityPanel_FormSolo");
        BindTextFormat(Need<Text>("LimitLevel"), "TimedActivitiesPanel_FuncNotOpen", activity.LimitLevel);
        BindText("limitTime", activity.OpenTime);
        BindText("Detail", activity.ActivityDesc);
        for (int star = 1; star <= MostStars; star++)
            Node.FindChild($"starPrefab_{star}")!.Active = star <= activity.Index;
        AwardCells.Show(Need("awardContainer"), AwardManager.ConvertToList(award));
        bool waits = ActivityRedPointTipper.WaitsAt((FuncType)activity.FuncType);
        Need("gotoBtn").Active = waits || (item.maxTimes != 0 && item.times < item.maxTimes);
        Need("haveCompleteBg").Active = !waits && item.maxTimes != 0 && item.times >= item.maxTimes;
        BindButton(Need<Button>("gotoBtn"), () => ObjectManager.mRole?.Get<DailyActivities>().OnClickActivity(activity));
    }
}

/// <summary>An activity in the list.</summary>
[Layout("ActivityListPage/ActivityItem")]
public sealed class ActivityItem : SubPanelLogic
{
    private const int Recommended = 1;
    private const int Limited = 2;
    private const int Team = 3;
    private const int Complete = 4;

    private NodeCopies? _tags;

    public void Show(DailyActivityRecordItem item, bool isChosen, Action<DailyActivityRecordItem> choose)
    {
        if (item is not { tplActivity: { } activity, tplDailyActivity: { } daily })
            return;
        Open();
        BindText("name", DailyActivities.TitleOf(activity).Title);
        Need<UISprite>("Icon").spriteName = activity.Icon;
        _tags!.Show([.. daily.Tag.Split(';').Select(static tag => tag.Split(',')).Where(tag => IsTag(tag, activity.ID))], (node, tag) =>
        {
            node.Find("Icon")!.GetComponent<UISprite>()!.spriteName = tag[0];
            BindText(node.Find("Text")!.GetComponent<Text>(), tag[1]);
        });
        bool isLimited = item.maxTimes != 0, isDone = isLimited && item.times >= item.maxTimes;
        int mark = isDone ? Complete : activity.SubType;
        Need("recommend").Active = mark == Recommended;
        Need("limitBg").Active = mark == Limited;
        Need("teamTag").Active = mark == Team;
        Need("haveComplete").Active = mark == Complete;
        Need("Time").Active = isLimited;
        BindText("Time", $"{item.times}/{item.maxTimes}");
        Need("GetActive").Active = daily.ActivityValue != 0 && isLimited;
        BindTextFormat(Need<Text>("GetActive"), "ActivityPanel_GetActive",
            $"{daily.ActivityValue * item.times}/{daily.ActivityValue * item.maxTimes}");
        bool waits = ActivityRedPointTipper.WaitsAt((FuncType)activity.FuncType);
        Need("goBtn").Active = !isDone || waits;
        Need("goBtn/RedPoint").Active = waits;
        Need("selectEffect").Active = isChosen;
        BindButton(Need<Button>("btn"), () => choose(item), ButtonAniType.none);
        BindButton(Need<Button>("goBtn"), () => ObjectManager.mRole?.Get<DailyActivities>().OnClickActivity(activity));
    }

    // A row out of the pool comes here each time.
    protected override void OnInit() => _tags ??= new(Need("tagPrefab"), Need("tagContainer"));

    private static bool IsTag(string[] tag, int activity)
    {
        if (tag.Length < 2 && tag[0].Length > 0)
            LogSystem.LogWarning($"The tag \"{tag[0]}\" of activity {activity} has no text");
        return tag.Length >= 2;
    }
}
