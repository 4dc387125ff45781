/*
 * Lists the goals of a chosen day and the chests that their stars open. StateCallBack draws the
 * days and, through GenerateItems, the goals of _curSelectDay; it runs when the goal records
 * change or a day is clicked. TotalStarsChanged draws the bar and the chests on its own when stars
 * or opened chests change. Taking an award or opening a chest calls SevenDays and changes nothing
 * here directly, so the view relies on those changes to catch up.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Activities;

/// <summary>The goals of the first seven days. They earn stars, which open chests.</summary>
[Page(typeof(SevenDayAwardPanel), SevenDayAwardPanel.SubPanelType.SevenDay, "SevenDayPanel_Title")]
public sealed class SevenDayPanel : Page
{
    /// <summary>The type of goals that count tower floors. Their numbers are one higher than the beaten floors.</summary>
    private const int FloorsType = 10;
    /// <summary>
    /// These are the values of a goal's record; other values count as in progress. They differ from
    /// GoalState, where Taken is 4.
    /// </summary>
    private const int AwardAvailable = 1, AwardTaken = 2;

    private NodeCopies _days = null!;
    private NodeCopies _sevenDayItemList = null!;
    private NodeCopies _chests = null!;
    private ModelUIFactory.UIModelInfo? _uiModel;
    private int _curSelectDay = 1;

    /// <summary>The states of a goal in display order.</summary>
    private enum GoalState
    {
        /// <summary>
        /// GenerateItems sorts by these numbers, so changing them moves the rows.
        /// </summary>
        Available = 1,
        InProgress = 2,
        NotOpen = 3,
        Taken = 4,
    }

    private static SevenDayData? Goals => TemplateManager.GetTemplateData<SevenDayData>();

    private static TplSevenDayAward[] Chests => [.. TemplateManager.GetTemplateData<SevenDayAwardData>()?.GetAll() ?? []];

    protected override void OnInit()
    {
        _days = new(Need("dayItem"), Need("dayItemContainer"));
        _sevenDayItemList = new(Need("sevenDayItem"), Need("prefabContainer"));
        _chests = new(Need("sevenDayAwardItem"), Need("sevenDayAwardContainer"));
    }

    protected override void OnRole(CRoleObject role)
    {
        var first = role.Get<SevenDays>();
        first.sevenDayRecordData.Changed.Add(this, _ => StateCallBack());
        role.Changes(ObjPropDefine.SevenDayObjStarNum).Add(this, _ => TotalStarsChanged());
        role.Changes(ObjPropDefine.SevenDayObjStarAward).Add(this, _ => TotalStarsChanged());
        var days = Goals?.GetTotalDayList() ?? [];
        // Prefers the first listed day that is open and has an award waiting. Find gives 0 if
        // there is none, and then today is used within the list: day 9 of 7 gives 7. The inner
        // limit of 1 is needed for an empty list, since Clamp throws if its maximum is below its
        // minimum.
        _curSelectDay = days.Find(day => day <= role.OnCreateDay && first.sevenDayRecordData.IsHaveAawrd(day)) is > 0 and var waiting
            ? waiting : (int)Math.Clamp(role.OnCreateDay, 1, Math.Max(1, days.Count));
        // The day must be chosen before this call, which draws its goals.
        StateCallBack();
        TotalStarsChanged();
        ShowPartnerInfo();
    }

    protected override void OnHide()
    {
        ModelUIFactory.DestroyAndClear(ref _uiModel);
        // The rows are kept for reuse, but their award cells are handed back.
        foreach (var row in _sevenDayItemList.All)
            AwardCells.Recycle(row.Find("normalItemContainer")!);
    }

    protected override void OnClose() => OnHide();

    private static GoalState StateOf(TplSevenDay goal, SevenDayRecordItem reached, CRoleObject role)
        => role.OnCreateDay < goal.IndexDay
            ? GoalState.NotOpen
            : reached.state switch { AwardAvailable => GoalState.Available, AwardTaken => GoalState.Taken, _ => GoalState.InProgress };

    private static void Go(TplSevenDay goal)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        // A FuncType of 0 needs no unlocking. Task goals must pass a second test, the role's
        // level, even if the function itself is active.
        if ((goal.FuncType != 0 && !role.Get<Functions>().CheckFuncActivity((FuncType)goal.FuncType, showTip: false))
            || (goal.FuncType == (int)FuncType.Task && role.mLevel < GameConfigManager.GetIntVal("SecretTreasureOpenLevel")))
            ShowTipText("SystemPrompt_FuncLock");
        else
            role.Get<DailyActivities>().GoParam(goal.Param);
    }

    private void StateCallBack()
    {
        if (!IsOpened || ObjectManager.mRole is not { } role)
            return;
        var record = role.Get<SevenDays>().sevenDayRecordData;
        _days.Show(Goals?.GetTotalDayList() ?? [], (node, day) =>
        {
            node.Find("Index")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
                TextManager.GetUIString("SevenDayIndex"), UtilTools.ConvertNumToChar(day));
            node.Find("redPoint")!.Active = role.OnCreateDay >= day && record.IsHaveAawrd(day);
            node.GetComponent<Button>()!.IsChosen = day == _curSelectDay;
            BindButton(node.GetComponent<Button>(), () =>
            {
                // The new day must be stored before the redraw, which marks the chosen button and
                // picks the goals by it.
                _curSelectDay = day;
                StateCallBack();
            });
        });
        GenerateItems(_curSelectDay, role);
    }

    private void GenerateItems(int day, CRoleObject role)
    {
        var record = role.Get<SevenDays>().sevenDayRecordData;
        bool isOver = role.Get<SevenDays>().IsOver;
        Need("dayMask").Active = role.OnCreateDay < day;
        BindTextFormat(Need<Text>("dayIndex"), "SevenDayIndexOpen", UtilTools.ConvertNumToChar(day));
        // The state is worked out once for each goal and used for both order and buttons. OrderBy
        // is stable, so goals with the same state keep the order of the day's list.
        var goals = (Goals?.GetDayList(day) ?? []).Select(goal => (Goal: goal, Reached: record.GetRecordItem(goal.IndexDay, goal.Type)))
            .Select(entry => (entry.Goal, entry.Reached, State: StateOf(entry.Goal, entry.Reached, role)))
            .OrderBy(static entry => entry.State).ToArray();
        _sevenDayItemList.Show(goals, (row, entry) =>
        {
            // For floors, a condition of 11 and a value of 6 are shown as 10 and 5. A value of 0
            // would become -1, hence the limit below.
            int uncounted = entry.Goal.Type == FloorsType ? 1 : 0;
            row.Find("completeAward")!.GetComponent<Text>()!.Content = $"{entry.Goal.AwardStar}";
            BindTextFormat(row.Find("condition")!.GetComponent<Text>(), entry.Goal.ConditionDes, entry.Goal.Condition - uncounted);
            row.Find("progress")!.GetComponent<Text>()!.Content = UtilTools.BuildConsumeStringRed(
                Math.Max(0, entry.Reached.curValue - uncounted), entry.Goal.Condition - uncounted);
            // After the end, goals in progress lose this button and show the "over" text instead.
            // Awards already earned keep their button, which does not depend on the end. A goal
            // without Param has nowhere to lead, so it gets no button.
            row.Find("goBtn")!.Active = entry.State == GoalState.InProgress && !isOver && entry.Goal.Param.Length > 0;
            row.Find("awardBtn")!.Active = entry.State == GoalState.Available;
            row.Find("haveAward")!.Active = entry.State == GoalState.Taken;
            row.Find("notOpen")!.Active = entry.State == GoalState.NotOpen || (entry.State == GoalState.InProgress && isOver);
            BindText(row.Find("notOpen")!.GetComponent<Text>(), isOver ? "SevenDayPanel_Over" : "SevenDayPanel_Later");
            AwardCells.Show(row.Find("normalItemContainer")!, AwardManager.ConvertToList(entry.Goal.AwardItem));
            BindButton(row.Find("goBtn")!.GetComponent<Button>(), () => Go(entry.Goal));
            BindButton(row.Find("awardBtn")!.GetComponent<Button>(), () => SevenDays.TakeAward(entry.Goal), coolTime: 0.5f);
        });
    }

    private void TotalStarsChanged()
    {
        if (!IsOpened || ObjectManager.mRole?.Get<SevenDays>() is not { } first)
            return;
        int stars = first.SevenDayObjStarNum,
            maxStars = Math.Max(1, TemplateManager.GetTemplateData<SevenDayAwardData>()?.GetMaxStars() ?? 1);
        BindText("curDegree", $"{stars}");
        Need<Slider>("Slider").Value = Math.Min(1, (float)stars / maxStars);
        _chests.Show(Chests, (node, chest) =>
        {
            // A chest's bit is its ID itself, so ID 2 is tested with 4. The shift binds tighter
            // than the &.
            bool isReached = stars >= chest.Stars, isOpened = (first.SevenDayObjStarAward & 1 << chest.ID) != 0;
            node.Area!.AnchoredPosition =
                node.Area!.AnchoredPosition with { X = (int)Need("sevenDayAwardContainer").Area!.Width * chest.Stars / maxStars };
            node.Find("degree")!.GetComponent<Text>()!.Content = $"{chest.Stars}";
            // Exactly one of the three icons is visible: ready to open, opened, or not reached. A
            // click on the first opens the chest, and on the last it only shows the contents.
            node.Find("icon")!.Active = isReached && !isOpened;
            node.Find("icon01")!.Active = isReached && isOpened;
            node.Find("icon02")!.Active = !isReached;
            BindButton(node.Find("icon")!.GetComponent<Button>(), () => SevenDays.OpenChest(chest), coolTime: 0.5f);
            BindButton(node.Find("icon02")!.GetComponent<Button>(), () =>
                TaskAwardPanel.Show(AwardManager.ConvertToList(chest.ItemList), TaskAwardPanel.AwardType.activity, addToHeadFlow: false));
        });
    }

    /// <summary>Shows a partner who is among the awards of the first seven days.</summary>
    private void ShowPartnerInfo()
    {
        // The setting names the partner's item, and that id is in turn the name of the setting
        // with the model. If the item is unknown, the name text stays as it is.
        string partner = GameConfigManager.GetStrVal("SevenDayPartner") ?? "";
        if (UtilsProp.GetItemInfo(partner, 0) is { } info)
            BindText("modelName", UtilsProp.GetColorName(info));
        FeaturedModel.Show("RenderTextureModel_sevenDayPanel", Need<RawImage>("modelImage"),
            GameConfigManager.GetStrVal(partner) ?? "", _uiModel, info => _uiModel = info);
    }
}
