/*
 * Shows a folding list of achievement groups, with either an overview or the achievements of the
 * chosen group. OnInit builds the list from the templates, and OnRole stores the role and
 * subscribes to its records and points. A new choice and each change lead to Refresh, which reads
 * the records again and fills the part that belongs to the choice. Show then passes the picked
 * achievements to the rows, where AchieveCell works out the state, progress and award of each.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine.C2S_Achievement_Sub_Msg;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;
using State = Orrin.Data.Protocol.MessageDefine.ACHIEVEMENT_STATE_TYPE;

namespace Orrin.Client.Features.Achievements;

/// <summary>All achievements in their groups, with their awards and the player's progress.</summary>
[Page(typeof(AchievementPanel), AchievementPanel.AchieveTotalTab.AchieveTab, "Deeds_Achievements", Order = 1, NodePath = "TeamNearBy",
    RedDot = Kind.AchieveTabRedPointTipper)]
public sealed class AchievePage : Page
{
    private const int OverviewType = 0;
    private const int FeaturedCount = 2;

    private FoldingList<int>? _types;
    private NodeCopies? _mains;
    private CRoleObject? _role;

    /// <summary>
    /// Needs OnInit to have run, since that creates the list.
    /// </summary>
    public void ShowGroup(int group) => _types!.Choose(group);

    /// <summary>
    /// Chooses two achievements for the overview. Those with an award to take come first, then the latest finished ones, then those in
    /// progress.
    /// </summary>
    public static IEnumerable<AchieveList> PickFeatured(
        IEnumerable<AchieveList> achievements, Func<int, (State State, int Time)?> recordOf) =>
        achievements.Index()
            .OrderBy(achievement => recordOf(achievement.Item.ID) switch
            {
                { State: State.ACHIEVEMENT_STATE_TYPE_CANGETREWARD } => 0,
                { State: State.ACHIEVEMENT_STATE_TYPE_FINISHED } => 1,
                null => 3,
                _ => 2,
            })
            .ThenByDescending(achievement => recordOf(achievement.Item.ID) is { State: not State.ACHIEVEMENT_STATE_TYPE_UNFINISHED } done
                ? (done.Time, achievement.Index)
                : (0, -achievement.Index))
            .Take(FeaturedCount).Select(static achievement => achievement.Item);

    protected override void OnInit()
    {
        CreateRowPool<AchieveCell>(Need("achievementPrefab"));
        _mains = new(Need("Main"), Need("State1/Mains"));
        BindButton("RankBtn", static () => RankPanel.Show(RankDefine.ACHIEVEMENT_RANK));
        BindButton("RefreshBtn",
            static () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ACHIEVEMENT, MSG2_CS_ACHIEVEMENT_DST_REQ_AWARD_ALL));
        // The rows are cleared only when another group is chosen. A change in the data goes
        // through OnChanged, which refreshes them without clearing.
        _types = new(this, Need<ScrollView>("Types"), _ =>
        {
            LoopScrollManager.Clear(Need<RecyclingList>("ScrollView"));
            Refresh();
        });
        // Main types are ordered by ID, and the groups folded under each by their Index.
        _types.Show((TemplateManager.GetTemplateData<AchivementMainTypeData>()?.GetAll() ?? [])
            .OrderBy(static main => main.ID)
            .Select(static main =>
                new FoldingEntry<int>(main.ID, TextManager.GetUIString(main.nameText), [.. GroupsOf(main.ID).Select(static type =>
                    new FoldingEntry<int>(type.ID, TextManager.GetUIString(type.nameText)))])));
    }

    protected override void OnRole(CRoleObject role)
    {
        _role = role;
        role.Get<Merits>().achivementRecordData.Changed.Add(this, OnChanged);
        role.Get<Merits>().achivementTypeRecordData.Changed.Add(this, OnChanged);
        role.Changes(ObjPropDefine.AchievementDstValue).Add(this, OnChanged);
        if (_types!.Chosen == OverviewType)
            _types.ChooseSilently(OverviewType);
        Refresh();
    }

    /// <summary>
    /// Gives nothing for a main type without groups, whose entry then has no children.
    /// </summary>
    private static IEnumerable<AchivementType> GroupsOf(int main) =>
        (TemplateManager.GetTemplateData<AchivementTypeData>()?.GetAchieveDataByType(main) ?? []).OrderBy(static type => type.Index);

    /// <summary>
    /// A total of 0 can't be divided by, so it counts as full with any positive value and as empty
    /// otherwise. 30 of 120 gives 0.25.
    /// </summary>
    private static float ShareOf(int value, int total) => total == 0 ? value > 0 ? 1 : 0 : (float)value / total;

    /// <summary>
    /// Generic, so that one handler fits events with different arguments. The argument isn't
    /// needed, because Refresh reads everything again.
    /// </summary>
    private void OnChanged<T>(T changed) => Refresh();

    private void Refresh()
    {
        // A group can be chosen before a role is known. Nothing is drawn then, and OnRole
        // refreshes once it has stored the role.
        if (_role?.Get<Merits>() is not { } merits)
            return;
        int value = _role.IntOf(ObjPropDefine.AchievementDstValue, 0), total = _role.IntOf(ObjPropDefine.AchievementDstTotal, 0);
        Need<Text>("txtSliderMain").Content = $"{value:N0}/{total:N0}";
        Need<Slider>("SliderMain").Value = ShareOf(value, total);
        var groups = merits.achivementTypeRecordData.GetAllData();
        foreach (var (id, group) in groups)
            _types!.SetDot(id, group.redPointNum > 0);
        // The button asks for all awards at once, so a single group with a red point is enough to
        // make it usable.
        Need<Button>("RefreshBtn").Usable = groups.Values.Any(static group => group.redPointNum > 0);

        int chosen = _types!.Chosen;
        // Just one of the two states is active: the overview, or the view of a single group.
        Need("State1").Active = chosen == OverviewType;
        Need("State2").Active = chosen != OverviewType;
        var achievements = TemplateManager.GetTemplateData<AchieveListData>()?.GetAll() ?? [];
        if (chosen == OverviewType)
        {
            // Only main types with a record are listed, so the lookup of groups[main.ID] in the
            // row can't miss. The overview's own entry is left out.
            _mains!.Show([.. (TemplateManager.GetTemplateData<AchivementMainTypeData>()?.GetAll() ?? [])
                .Where(main => main.ID != OverviewType && groups.ContainsKey(main.ID))], (row, main) =>
                {
                    row.Find("txtPropName")!.GetComponent<Text>()!.Content = TextManager.GetUIString(main.nameText);
                    ShowBar(row.Find("txtPropValue")!.GetComponent<Text>()!,
                        row.Find("progressSlider")!.GetComponent<Slider>()!, groups[main.ID]);
                });
            // An achievement without a record is passed on as null, which PickFeatured ranks
            // behind the others.
            Show([.. PickFeatured(achievements,
                id => RecordOf(id) is { } record ? ((State)record.stateAchievement, record.timeAchievement) : null)]);
            return;
        }

        if (groups.TryGetValue(chosen, out var chosenGroup))
            ShowBar(Need<Text>("txtSliderSubType"), Need<Slider>("SliderSubType"), chosenGroup);
        // Awards to take come first, then achievements in progress, then those without a record,
        // and finished ones last, unlike in the overview. OrderBy is stable, so the order of the
        // templates holds within each rank.
        Show([.. achievements.Where(achievement => achievement.achivementType == chosen)
            .OrderBy(achievement => RecordOf(achievement.ID)?.stateAchievement switch
            {
                (int)State.ACHIEVEMENT_STATE_TYPE_CANGETREWARD => 0,
                (int)State.ACHIEVEMENT_STATE_TYPE_UNFINISHED => 1,
                null => 2,
                _ => 3,
            })]);

        AchivementRecordItem? RecordOf(int id) => merits.achivementRecordData.GetAllData().GetValueOrDefault(id);
    }

    private static void ShowBar(Text text, Slider bar, AchivementTypeRecordItem group) =>
        (text.Content, bar.Value) =
            ($"{group.achievementValue}/{group.achievementValueAll}", ShareOf(group.achievementValue, group.achievementValueAll));

    /// <summary>
    /// The rows are filled by index from the same list that gave the count, so the order chosen by
    /// the caller is the order shown.
    /// </summary>
    private void Show(List<AchieveList> achievements) =>
        ShowRows<AchieveCell>(Need<RecyclingList>("ScrollView"), achievements.Count,
            (cell, index) => cell.Show(achievements[index], _role!.Get<Merits>()));
}

/// <summary>A row with an achievement: its goal, the player's progress, and the award.</summary>
[Layout("AchievePage/achievementPrefab")]
public sealed class AchieveCell : SubPanelLogic
{
    /// <summary>
    /// Sets each part of the row on every call, because a row from the pool may have shown another
    /// achievement before.
    /// </summary>
    public void Show(AchieveList achievement, Merits merits)
    {
        Open();
        var record = merits.achivementRecordData.GetAllData().GetValueOrDefault(achievement.ID);
        // Without a record the state is the one with the value 0.
        var state = (State)(record?.stateAchievement ?? 0);
        BindText(Need<Text>("titleAchive"), achievement.nameText);
        BindText(Need<Text>("detailAchive"), achievement.contentText);
        Need<UISprite>("spriteLevel").spriteName = TemplateManager.GetTemplateData<AchieveIconConfigData>()?.Find(achievement.level)?.icon
            ?? "";

        bool isDone = state != State.ACHIEVEMENT_STATE_TYPE_UNFINISHED;
        // An achievement that shows no progress counts as a single step, 0/1 or 1/1. Otherwise the
        // recorded progress is capped at the goal, and one that is done shows the whole goal,
        // whatever its record says.
        int goal = achievement.needShowProgress == 1 ? achievement.achieveTop : 1,
            progress = isDone ? goal : achievement.needShowProgress == 1 ? Math.Min(record?.achievementGet ?? 0, goal) : 0;
        // The rate shortens only the text, not the bar. With progress 25000, goal 50000 and rate
        // 10000 the text is 2/5, as whole numbers are divided, while the bar stands at 0.5. The
        // lower bound of 1 avoids a division by zero.
        int rate = Math.Max(achievement.ShowRate, 1);
        Need<Text>("texSlider").Content = $"{progress / rate:N0}/{goal / rate:N0}";
        Need<Slider>("progressSlider").Value = (float)progress / Math.Max(goal, 1);

        var icons = TemplateManager.GetTemplateData<AchievementData>()?.GetAll().FirstOrDefault();
        Need<UISprite>("spriteState").spriteName = state == State.ACHIEVEMENT_STATE_TYPE_FINISHED
            ? icons?.spriteResultFinished ?? ""
            : icons?.spriteResult_unfinished ?? "";
        // While the award can be taken, the button is shown and this sprite is hidden; in the
        // other states it is the reverse.
        Need("spriteState").Active = state != State.ACHIEVEMENT_STATE_TYPE_CANGETREWARD;
        Need("spriteDitu").Active = state == State.ACHIEVEMENT_STATE_TYPE_FINISHED;
        Need("RewardGetButton").Active = state == State.ACHIEVEMENT_STATE_TYPE_CANGETREWARD;
        // The action holds the ID of this call's achievement, so it has to be bound again whenever
        // the row shows another one.
        BindButton(Need<Button>("RewardGetButton"),
            () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ACHIEVEMENT, MSG2_CS_ACHIEVEMENT_DST_REQ_AWARD, achievement.ID));
        AwardCells.Show(Need("gObjectReward"), AwardManager.ConvertToList(achievement.reward));
    }
}
