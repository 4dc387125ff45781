/*
 * OpenTab rebuilds the left side: it destroys the old entries, decides which tabs are visible,
 * copies one entry per quest from QuestsOf and passes one quest to Show, which fills the right
 * side. Changes of the quest records come in through OnQuest, where an update redraws the selected
 * quest and any other change rebuilds the open tab. _tab and _selected carry the player's choice
 * across these calls, and Goto hands _selected to QuestRoad.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Nations;
using Orrin.Client.Records;
using Orrin.Client.Role;
using static Orrin.Data.Tables.TaskType.Type;

namespace Orrin.Client.Quests;

/// <summary>The quest window: quests by kind on the left, the goal and the award of the selected one on the right.</summary>
public sealed class TaskPanel : PanelLogic
{
    private const string MainTab = "Main";

    /// <summary>The tabs. Those with several kinds show one quest of each.</summary>
    private static readonly (string Tab, TaskType.Type[] Kinds)[] s_tabs =
    [
        (MainTab, [QUEST_TYPE_MAIN]), ("Activity", [QUEST_TYPE_DAILY]), ("Branch", [QUEST_TYPE_BRANCH]), ("Camp", [QUEST_TYPE_CAMP]),
        ("Guild", [QUEST_TYPE_GUILD]), ("Guide", [QUEST_TYPE_GUIDE]),
        ("MATask", [QUEST_TYPE_APPRENTICE, QUEST_TYPE_MASTER, QUEST_TYPE_PROBATION]),
    ];

    private readonly Dictionary<int, Node> _entries = [];
    private string _tab = "";
    private int _selected;

    private static TaskRecordData? Quests => ObjectManager.mRole?.Get<QuestLog>().taskRecordData;

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("GotoBtn", Goto);
        foreach (var (tab, _) in s_tabs)
            BindButton(Need<Button>($"{tab}Btn"), () => OpenTab(tab));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<QuestLog>().taskRecordData.Changed.Add(this, OnQuest);
        OpenTab(MainTab);
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Awards"));

    protected override Button FindEnterButton() => Need<Button>("GotoBtn");

    /// <summary>Reads a progress value, which is either one number or the second of two.</summary>
    public static int GetTaskCount(string progress) => UtilTools.IntParse(progress.Split(',') is [_, var second, ..] ? second : progress);

    /// <summary>The part of a quest's description in size 18, with placeholders for the progress if the description shows it.</summary>
    public static string SetTatgetString(string text)
    {
        const string begin = "<size=18>";
        int from = text.IndexOf(begin, StringComparison.Ordinal);
        // The search starts at the opening tag, so that a closing tag further left is not taken.
        // Without an opening tag it is skipped, as IndexOf throws on a negative start.
        int to = from < 0 ? -1 : text.IndexOf("</size>", from, StringComparison.Ordinal);
        // "Hunt <size=18>wolves</size> {2}" gives "wolves ({0}/{1})", which Show then fills with
        // the progress. A missing tag gives an empty string.
        return to < 0 ? "" : text[(from + begin.Length)..to] + (text.Contains("{2}", StringComparison.Ordinal) ? " ({0}/{1})" : "");
    }

    private static List<TaskRecordItem> QuestsOf(string tab)
    {
        // The tab must be a name from s_tabs. For any other name Find returns a default tuple,
        // whose Kinds is null.
        var kinds = Array.Find(s_tabs, known => known.Tab == tab).Kinds;
        var quests = kinds.Select(static kind => Quests?.GetTaskList(kind).FindAll(IsListed) ?? []);
        // A tab of one kind lists all its quests, while MATask takes the first of each of its
        // three kinds and so has at most three entries.
        return [.. kinds.Length == 1 ? quests.First() : quests.SelectMany(static kind => kind.Take(1))];
    }

    /// <summary>
    /// Camp quests are left out while locked, and guide quests until the role's level reaches
    /// ShowLevel. The guide case needs both a template and a role.
    /// </summary>
    private static bool IsListed(TaskRecordItem quest) => quest.Type switch
    {
        QUEST_TYPE_CAMP => quest.taskStage != TaskStages.TASK_STAGE_LOCK,
        QUEST_TYPE_GUIDE => quest.Template!.ShowLevel <= ObjectManager.mRole!.mLevel,
        _ => true,
    };

    private void OnQuest(RecordChange<int, TaskRecordItem> news)
    {
        if (news.Mode == RecordMode.UPDATE && news.Key == _selected)
            Show(news.Item);
        else if (news.Mode != RecordMode.UPDATE)
            OpenTab(_tab);
    }

    private void OpenTab(string selected)
    {
        // Compared before _tab is overwritten, otherwise it would be false every time.
        bool isNew = selected != _tab;
        _tab = selected;
        foreach (var entry in _entries.Values)
            entry.Destroy();
        // AddEntry uses Dictionary.Add, which throws on a key that is already there, so the old
        // numbers must go before the tab is filled again.
        _entries.Clear();
        foreach (var (tab, _) in s_tabs)
        {
            Need(tab).Active = tab == MainTab || QuestsOf(tab).Count > 0;
            Need($"{tab}Selected").Active = Need($"{tab}/TaskNode").Active = tab == selected;
        }

        var quests = QuestsOf(selected);
        Need("NoTask").Active = quests.Count == 0;
        Need("MainDesc").Active = quests.Count > 0;
        foreach (var quest in quests)
            AddEntry(quest);
        // A rebuild of the same tab keeps the selection if it is still listed: with 12 selected,
        // the list 10, 12 shows 12 again, but the list 10, 11 shows 10. A newly opened tab starts
        // with its first quest.
        if (quests.Count > 0)
            Show(!isNew && quests.Exists(quest => quest.taskNo == _selected) ? quests.Find(quest => quest.taskNo == _selected) : quests[0]);
    }

    private void AddEntry(TaskRecordItem quest)
    {
        var entry = Need("Entry").Copy(Need($"{_tab}/TaskNode"));
        entry.Active = true;
        entry.FindChild("Text")!.GetComponent<Text>()!.Content = TaskManager.GetString(quest.Template!.Title);
        BindButton(entry.GetComponent<Button>(), () => Show(quest), ButtonAniType.none);
        _entries.Add(quest.taskNo, entry);
    }

    private void Show(TaskRecordItem quest)
    {
        // Without a template the details and the selection stay as they were.
        if (quest.Template is not { } row)
            return;
        _selected = quest.taskNo;
        foreach (var (id, entry) in _entries)
            entry.FindChild("BgSelected")!.Active = id == _selected;
        // Progress "5,3" counts as 3, and a plain "3" is also 3.
        int done = GetTaskCount(quest.curProgress), total = GetTaskCount(quest.totalProgress);
        Need<Text>("SelectedTaskTitle").Content = TaskManager.GetString(row.Title);
        Need<Text>("SelectedTaskDesc").Content = UtilTools.FormatWith(TaskManager.GetString(row.Desc), done, total);
        Need<Text>("SelectedTaskSimpleDesc").Content = UtilTools.FormatWith(
            SetTatgetString(TaskManager.Describe(row, quest.taskStage)), done, total);
        AwardCells.Show(Need("Awards"), ObjectManager.mRole?.Get<Officials>().AwardOf(row) ?? []);
        // Read after AwardCells.Show, because the number of cells decides whether the heading is
        // visible.
        Need("Reward").Active = Need("Awards").ChildCount > 0;
    }

    private void Goto()
    {
        int quest = _selected;
        HideSelf();
        ObjectManager.mRole?.Get<QuestRoad>().DoTask(quest, byServer: false);
    }
}
