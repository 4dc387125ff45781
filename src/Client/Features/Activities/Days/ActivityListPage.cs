/*
 * Serves three tabs of the activities window with one layout, taking the records whose type is the
 * page's Number. OnRole sorts them into _list, selects the first and draws the rows and the
 * details. A click on a row calls ShowActivityDes, which moves _currentSelectId and redraws the
 * rows, as they compare their own id with it. Changes from the server reach RefreshActivity, which
 * redraws the rows and, if the selected activity has changed, the details.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>The activities of one kind, with the details of the selected one. The day's points and boxes are above them.</summary>
[Page(typeof(ActivityPanel), ActivityPanel.ActivityTab.Daily, "ActivityPanel_Daily", TabName = "Tab01")]
[Page(typeof(ActivityPanel), ActivityPanel.ActivityTab.LimitTime, "ActivityPanel_Hours", TabName = "Tab02")]
[Page(typeof(ActivityPanel), ActivityPanel.ActivityTab.War, "ActivityPanel_War", TabName = "Tab03")]
public sealed class ActivityListPage : Page
{
    private const int MaxStars = 5;

    /// <summary>
    /// The order is fixed in OnRole. The counts in these items may be out of date, so rows are
    /// drawn through Current.
    /// </summary>
    private List<DailyActivityRecordItem> _list = [];
    private int _currentSelectId;

    protected override void OnInit()
    {
        // The rows need their pool before OnRole shows them.
        CreateRowPool<ActivityItem>(Need("ActivityItem"));
        Need("ActivityDegree").AddComponent<ActivityDegreeBar>().Init();
    }

    protected override void OnRole(CRoleObject role)
    {
        Need("ActivityDegree").GetComponent<ActivityDegreeBar>()!.Follow(role);
        role.Get<DailyActivities>().activityRecordData.ActivityDelegate.Add(this, RefreshActivity);
        // Running activities come first, then SubType 1, then SubType 3, then the higher Index.
        // Descending order puts true before false, so a running activity of SubType 2 stands above
        // an idle one of SubType 1, whatever their Index.
        _list = [.. role.Get<DailyActivities>().activityRecordData.GetActivityListByType(Number)
            .OrderByDescending(item => role.Get<TimedActivities>().IsOn((ActivityKind)item.id))
            .ThenByDescending(static item => item.tplActivity!.SubType == 1).ThenByDescending(static item => item.tplActivity!.SubType == 3)
            .ThenByDescending(static item => item.tplActivity!.Index)];
        Need("EmptyImg").Active = _list.Count == 0;
        Need("activityPanel").Active = _list.Count > 0;
        // The code below takes the first item, so an empty list must stop here.
        if (_list.Count == 0)
            return;
        // Set before the rows are drawn, so that the first one is highlighted. ShowActivityDes
        // then finds the same id and doesn't refresh the rows a second time.
        _currentSelectId = _list[0].id;
        ShowRowsFromStart<ActivityItem>(Need<RecyclingList>("activityContainer"), _list.Count, (item, index) =>
            item.Show(Current(_list[index]), _list[index].id == _currentSelectId, ShowActivityDes));
        ShowActivityDes(_list[0]);
    }

    /// <summary>
    /// Gives back the rows and the award cells. Closing does the same.
    /// </summary>
    protected override void OnHide()
    {
        LoopScrollManager.Clear(Need<RecyclingList>("activityContainer"));
        AwardCells.Recycle(Need("awardContainer"));
    }

    protected override void OnClose() => OnHide();

    /// <summary>The current data of a row.</summary>
    private static DailyActivityRecordItem Current(DailyActivityRecordItem item)
    {
        // Without a role the lookup is skipped, and the item comes back as it was passed in.
        ObjectManager.mRole?.Get<DailyActivities>().activityRecordData.GetActivityItemByID(item.id, ref item);
        return item;
    }

    private void RefreshActivity(DailyActivityRecordItem item)
    {
        // A record can change while the page isn't open, when its rows have been given back.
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
        // The comparison must come before the assignment, and the refresh after it, because the
        // rows read _currentSelectId to place the highlight.
        bool isNew = _currentSelectId != item.id;
        _currentSelectId = item.id;
        if (isNew)
            LoopScrollManager.RefreshData(Need<RecyclingList>("activityContainer"));
        var (title, award) = DailyActivities.TitleOf(activity);
        Need<UISprite>("Intro/Icon").spriteName = activity.Icon;
        BindText("Intro/name", title);
        BindText("form", activity.SubType == 3 ? "ActivityPanel_FormMulti" : "ActivityPanel_FormSolo");
        BindTextFormat(Need<Text>("LimitLevel"), "TimedActivitiesPanel_FuncNotOpen", activity.LimitLevel);
        BindText("limitTime", activity.OpenTime);
        BindText("Detail", activity.ActivityDesc);
        // An Index of 3 lights the first three stars, and one above 5 lights all five.
        for (int star = 1; star <= MaxStars; star++)
            Node.FindChild($"starPrefab_{star}")!.Active = star <= activity.Index;
        AwardCells.Show(Need("awardContainer"), AwardManager.ConvertToList(award));
        // A waiting award keeps the button even when the attempts are used up. With 2 of 2 done
        // and no award, the mark for completion takes its place. With a maximum of 0, which means
        // no limit, that mark stays hidden.
        bool hasAward = ActivityRedPointTipper.HasDotFor((FuncType)activity.FuncType);
        Need("gotoBtn").Active = hasAward || (item.maxTimes != 0 && item.times < item.maxTimes);
        Need("haveCompleteBg").Active = !hasAward && item.maxTimes != 0 && item.times >= item.maxTimes;
        BindButton(Need<Button>("gotoBtn"), () => ObjectManager.mRole?.Get<DailyActivities>().OnClickActivity(activity));
    }
}

/// <summary>A row of the list.</summary>
[Layout("ActivityListPage/ActivityItem")]
public sealed class ActivityItem : SubPanelLogic
{
    private const int Recommended = 1;
    private const int Scheduled = 2;
    private const int Team = 3;
    private const int Complete = 4;

    /// <summary>
    /// Made once and kept when a pooled row is initialized again, so that the row goes on with the
    /// tags it has.
    /// </summary>
    private NodeCopies? _tags;

    public void Show(DailyActivityRecordItem item, bool isChosen, Action<DailyActivityRecordItem> choose)
    {
        // Both templates are needed, one for the name and icon and the other for the tags and
        // points. Without them the row isn't opened or filled.
        if (item is not { tplActivity: { } activity, tplDailyActivity: { } daily })
            return;
        Open();
        BindText("name", DailyActivities.TitleOf(activity).Title);
        Need<UISprite>("Icon").spriteName = activity.Icon;
        // Entries are parted by semicolons, and the icon and text of an entry by a comma:
        // "a,b;c,d" gives two tags. Parts after the second are ignored.
        _tags!.Show([.. daily.Tag.Split(';').Select(static tag => tag.Split(',')).Where(tag => IsValid(tag, activity.ID))], (node, tag) =>
        {
            node.Find("Icon")!.GetComponent<UISprite>()!.spriteName = tag[0];
            BindText(node.Find("Text")!.GetComponent<Text>(), tag[1]);
        });
        bool isLimited = item.maxTimes != 0, isDone = isLimited && item.times >= item.maxTimes;
        // Completion overrides the SubType, so at most one of the four marks below is shown. An
        // activity of SubType 2 with 3 of 3 attempts done gets the mark for completion instead of
        // limitBg.
        int tagType = isDone ? Complete : activity.SubType;
        Need("recommend").Active = tagType == Recommended;
        Need("limitBg").Active = tagType == Scheduled;
        Need("teamTag").Active = tagType == Team;
        Need("haveComplete").Active = tagType == Complete;
        Need("Time").Active = isLimited;
        BindText("Time", $"{item.times}/{item.maxTimes}");
        Need("GetActive").Active = daily.ActivityValue != 0 && isLimited;
        // Points earned and points possible: a value of 5 with 2 of 4 attempts done shows 10/20.
        BindTextFormat(Need<Text>("GetActive"), "ActivityPanel_GetActive",
            $"{daily.ActivityValue * item.times}/{daily.ActivityValue * item.maxTimes}");
        bool hasAward = ActivityRedPointTipper.HasDotFor((FuncType)activity.FuncType);
        // An activity without a limit is never done, so its button stays. A finished one keeps the
        // button only while an award waits.
        Need("goBtn").Active = !isDone || hasAward;
        Need("goBtn/RedPoint").Active = hasAward;
        Need("selectEffect").Active = isChosen;
        BindButton(Need<Button>("btn"), () => choose(item), ButtonAniType.none);
        BindButton(Need<Button>("goBtn"), () => ObjectManager.mRole?.Get<DailyActivities>().OnClickActivity(activity));
    }

    // Pooled rows are initialized each time they are reused.
    protected override void OnInit() => _tags ??= new(Need("tagPrefab"), Need("tagContainer"));

    /// <summary>
    /// Split gives at least one part, so tag[0] exists. An empty Tag or a closing semicolon gives
    /// one empty part, which is dropped without a warning.
    /// </summary>
    private static bool IsValid(string[] tag, int activity)
    {
        if (tag.Length < 2 && tag[0].Length > 0)
            LogSystem.LogWarning($"The tag \"{tag[0]}\" of activity {activity} has no text");
        return tag.Length >= 2;
    }
}
