using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Nations;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Records;
using Orrin.Client.Role;
using static Orrin.Data.Tables.TaskType.Type;

namespace Orrin.Client.Quests;

/// <summary>The tracker of quests and activities. The main quest comes first and has its own node in the layout.</summary>
public sealed class QuestTracker : MainBlock
{
    /// <summary>The prefix for the keys of activity tips.</summary>
    public const string activityTipID = "ActivityTipID";

    private const int TaskOverSound = 117;
    private const int TopTipId = 24;

    /// <summary>How far before an NPC the role stops.</summary>
    private const float StopBeforeNpc = 2.5f;

    /// <summary>The entries by the id of the quest, or by <see cref="activityTipID"/> and the id of the tip.</summary>
    public readonly Dictionary<string, FastTaskInfo> fastTaskInfos = [];

    /// <summary>How many border quests the player has done today, and the daily limit.</summary>
    private QuestLog.QuestCount _borderCount;

    /// <summary>The entries in the order of the list.</summary>
    private readonly List<FastTaskInfo> _fastTaskInfosList = [];

    private static QuestLog? Log => Role?.Get<QuestLog>();

    /// <summary>Whether an NPC has a daily quest for the player, who has none yet.</summary>
    private static bool HasDailyOffer => Log?.taskRecordData.GetTaskList(QUEST_TYPE_DAILY).Count == 0
        && TemplateManager.GetTemplateData<TaskAcceptData>()?.GetAll().Any(
            static offer => TaskManager.GetTaskTypeById(offer.TaskId) == QUEST_TYPE_DAILY
                && TaskAcceptRecordData.CanAcceptedByNpcId(offer.NpcId)) == true;

    /// <summary>Whether an activity tip already shows the daily quests.</summary>
    private bool HasDailyTip => fastTaskInfos.Values
        .Any(static entry => entry is ActivityTipEntry { Tip: { CountType: 0 } tip } && tip.Args == $"{(int)QUEST_TYPE_DAILY}");

    private static TaskRecordItem? FirstMain => Log?.taskRecordData.GetTaskList(QUEST_TYPE_MAIN) is [var main, ..] ? main : null;

    /// <summary>Updates the entry of a quest, or adds one if the quest belongs in the list.</summary>
    public void RefreshTaskInfo(TaskRecordItem task)
    {
        if (fastTaskInfos.GetValueOrDefault($"{task.taskNo}") is { } known)
        {
            known.OnRefresh(task);
        }
        else if (task.Template is { } quest && IsListed(quest, task))
        {
            Add($"{task.taskNo}", new QuestEntry(this, task, quest.Type == QUEST_TYPE_MAIN ? Need("MainTask") : CopyEntry(),
                isOwn: quest.Type != QUEST_TYPE_MAIN));
            SortTaskList();
        }
    }

    public void RemoveTaskInfo(string key)
    {
        if (!fastTaskInfos.Remove(key, out var entry))
            return;
        _fastTaskInfosList.Remove(entry);
        entry.OnDestory();
    }

    /// <summary>Updates the entries of all quests.</summary>
    public void RefreshAllInfo()
    {
        if (Log?.taskRecordData is not { } quests)
            return;
        foreach (var quest in quests.GetAllData().Values.ToArray())
            RefreshTaskInfo(quest);
        foreach (string key in fastTaskInfos.Keys.ToArray())
            if (!key.Contains(activityTipID) && !quests.HasKey(UtilTools.IntParse(key)))
                RemoveTaskInfo(key);
    }

    public void CreatActivityTip(IEnumerable<ActivityTip> list)
    {
        foreach (var tip in list)
        {
            RemoveActivityTip(tip);
            var entry = new ActivityTipEntry(this, tip, CopyEntry());
            if (!entry.IsDone)
                Add(activityTipID + tip.ID, entry);
        }
        if (HasDailyTip)
            Need("DailyTaskTip").Active = false;
        SortTaskList();
    }

    public void RemoveActivityTip(ActivityTip tip) => RemoveTaskInfo(activityTipID + tip.ID);

    /// <summary>The entry of the main quest; null without one.</summary>
    public FastTaskInfo? GetMainTaskInfo() => _fastTaskInfosList.Find(static entry => entry.GetWeight() == FastTaskInfo.MainWeight);

    /// <summary>Shows the remaining time of a quest. The main quest shows it, too, if it asks for an escort.</summary>
    public void AddCountDownInfo(string key, int seconds)
    {
        fastTaskInfos.GetValueOrDefault(key)?.AddCountDown(seconds);
        FindEscortQuest()?.AddCountDown(seconds);
        SortTaskList();
    }

    /// <summary>Sets the action for clicks on an entry, and on the main quest if that asks for an escort.</summary>
    /// <param name="action">Null for the default action.</param>
    /// <param name="isrevert">Whether the main quest gets its default action instead.</param>
    public void ChangeTaskGuideAction(string key, Action? action, bool isrevert)
    {
        fastTaskInfos.GetValueOrDefault(key)?.ChangeBtnAction(action);
        if (FindEscortQuest() is { } main)
            main.ChangeBtnAction(isrevert ? null : action);
    }

    /// <summary>Restores the entry of the main quest if it asks for an escort.</summary>
    public void EndEscort() => FindEscortQuest()?.Revert();

    /// <summary>If the player has no main quest, shows an NPC who offers a quest.</summary>
    public void ShowMainTaskTip()
    {
        var next = TaskRecordData.HaveMainTask() ? null : TaskAcceptData.GetAcceptData();
        Need("MainTaskTips").Active = next != null;
        if (next != null)
            Need<Text>("MainTaskTips/MainText").Content = TextManager.GetUIString($"TaskAccept_{next.NpcId}");
        SortTaskList();
    }

    /// <summary>Plays the effect for a finished quest.</summary>
    public void PlayerTaskOverEff()
    {
        EffectControl.PlayUIEffect("EUI_Mission_Complete02", Need("Center"));
        SoundControl.PlayUIAudio(TaskOverSound);
    }

    internal void SortTaskList()
    {
        _fastTaskInfosList.Sort(TaskComparison);
        for (int i = 0; i < _fastTaskInfosList.Count; i++)
            _fastTaskInfosList[i].MoveTo(i);
    }

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("MainTaskTips"), GoTakeMainTask);
        BindButton(Need<Button>("DailyTaskTip"), static () => QuestLog.OnLogicAcceptTask(QUEST_TYPE_DAILY));
        BindButton(Need<Button>("BorderTaskTip"), static () => UIManager.CreatePanel<CampPanel>());
    }

    protected internal override void OnReady(CRoleObject role)
    {
        var log = role.Get<QuestLog>();
        log.taskRecordData.Changed.Add(this, OnTask);
        log.taskInfoCallBack.Add(this, OnCount);
        log.taskCompleteRecordData.Changed.Add(this, Repaint);
        log.taskAcceptRecordData.Changed.Add(this, Repaint);
        role.Get<DailyActivities>().activityRecordData.Changed.Add(this, Repaint);
        role.Changes(ObjPropDefine.PropGuildName).Add(this, Repaint);
        role.Changes(ObjPropDefine.PropLevel).Add(this, _ => RefreshAllInfo());

        // Entries of the last scene still listen to the role object of that scene.
        foreach (string key in fastTaskInfos.Keys.Where(static key => !key.Contains(activityTipID)).ToArray())
            RemoveTaskInfo(key);
        RefreshAllInfo();
        Paint();
        if (role.mLevel >= GameConfigManager.GetIntVal("BorderTaskMinLevel"))
            QuestLog.OnLogicRequestDetialInfo(QUEST_TYPE_CAMP);
    }

    private static bool IsListed(Task quest, TaskRecordItem row) => quest.Type switch
    {
        QUEST_TYPE_WEEK_CAMP or QUEST_TYPE_OFFER or QUEST_TYPE_EVENT or QUEST_TYPE_DARK_CITY or QUEST_TYPE_CAMP_BATTLE => false,
        QUEST_TYPE_GUIDE or QUEST_TYPE_GUILD => quest.ShowLevel == 0 || Role?.mLevel >= quest.ShowLevel,
        QUEST_TYPE_CAMP => row.taskStage != TaskStages.TASK_STAGE_LOCK,
        QUEST_TYPE_ESCORT => FirstMain?.Template?.CriteriaType != TaskType.SubType.CRITERIA_TYPE_FINISH_ESCORT,
        _ => true,
    };

    private static int TaskComparison(FastTaskInfo a, FastTaskInfo b)
    {
        int Rank(FastTaskInfo entry) => entry.GetWeight() == FastTaskInfo.MainWeight ? 3
            : entry is ActivityTipEntry { Tip.ID: TopTipId } ? 2
            : entry.IsFinished ? 1
            : 0;

        return Rank(a) != Rank(b) ? Rank(b).CompareTo(Rank(a))
            : a.GetWeight() != b.GetWeight() ? b.GetWeight().CompareTo(a.GetWeight())
            : a.Serial.CompareTo(b.Serial);
    }

    private Node CopyEntry()
    {
        var entry = Need("TaskPrefab").Copy(Need("OtherTaskGroup"));
        entry.Active = true;
        return entry;
    }

    private void Add(string key, FastTaskInfo entry)
    {
        fastTaskInfos.Add(key, entry);
        _fastTaskInfosList.Add(entry);
    }

    /// <summary>The entry of the main quest, if it asks for an escort.</summary>
    private FastTaskInfo? FindEscortQuest() => FirstMain is { Template.CriteriaType: TaskType.SubType.CRITERIA_TYPE_FINISH_ESCORT } main
        ? fastTaskInfos.GetValueOrDefault($"{main.taskNo}")
        : null;

    private void OnTask(RecordChange<int, TaskRecordItem> change)
    {
        if (change.Mode == RecordMode.REMOVE)
        {
            RemoveTaskInfo($"{change.Key}");
            if (change.Item.isFinished)
                PlayerTaskOverEff();
        }
        else
        {
            RefreshTaskInfo(change.Item);
            if (change.Mode == RecordMode.ADD && fastTaskInfos.GetValueOrDefault($"{change.Key}") is QuestEntry entry)
                entry.PlayUpdateEffect();
        }
        ShowMainTaskTip();
        if (change.Mode != RecordMode.UPDATE && TaskManager.GetTaskTypeById(change.Key) == QUEST_TYPE_CAMP)
            OnBorderQuest(wasRemoved: change.Mode == RecordMode.REMOVE);
    }

    /// <summary>
    /// Updates the hints about main and daily quests. The daily one is only shown when the server has answered that none was done today.
    /// </summary>
    public override void Paint()
    {
        if (Role is null)
            return;
        ShowMainTaskTip();
        Need("DailyTaskTip").Active = false;
        if (HasDailyOffer)
            QuestLog.OnLogicRequestDetialInfo(QUEST_TYPE_DAILY);
    }

    /// <summary>After a border quest, offers the next one, or congratulates the player on having done them all.</summary>
    private void OnBorderQuest(bool wasRemoved)
    {
        if (wasRemoved && _borderCount.Done != 0 && _borderCount.Done < _borderCount.Total)
            Interruptions.Open<CampPanel>(Speech.Window);
        else if (wasRemoved && _borderCount.Done != 0 && _borderCount.Done == _borderCount.Total
            && Log?.taskRecordData.GetDoingTaskCount(QUEST_TYPE_CAMP) == 0)
            SystemPrompt.ShowOffer(TextManager.GetString("BorderTaskCompleteText"),
                static () => UIManager.CreatePanel<ActivityPanel>(), sureText: TextManager.GetUIString("BorderTaskCompleteText_Sure")!);
        QuestLog.OnLogicRequestDetialInfo(QUEST_TYPE_CAMP);
    }

    /// <summary>Updates the hints about border quests and daily quests.</summary>
    private void OnCount(QuestLog.QuestCount count)
    {
        if (count.Type == QUEST_TYPE_CAMP)
        {
            _borderCount = count;
            bool isFree = count.Done != count.Total && Log?.taskRecordData.GetTaskList(QUEST_TYPE_CAMP).Count == 0;
            Need("BorderTaskTip").Active = isFree && Role?.mLevel >= GameConfigManager.GetIntVal("BorderTaskMinLevel");
            Need<Text>("BorderTaskTip/MainText").Content =
                UtilTools.FormatWith(TaskManager.GetString("TaskSimpleDesc_BorderUnAccept"), $"{count.Done}/{count.Total}");
        }
        else if (count is { Type: QUEST_TYPE_DAILY, Done: 0 } && HasDailyOffer && !HasDailyTip)
        {
            Need("DailyTaskTip").Active = true;
            Need<Text>("DailyTaskTip/MainText").Content = TaskManager.GetString("TaskSimpleDesc_DailyUnAccept");
        }
    }

    private void GoTakeMainTask()
    {
        if (TaskRecordData.HaveMainTask())
            ShowTipText("TaskAccept_HaveMainTask");
        else if (TaskAcceptData.GetAcceptData() is { } next)
            FindRoadTool.FindPath($"{next.SceneId}", next.NpcPos, 5, () => Ask(next.NpcId), null, StopBeforeNpc, bTransfer: true);
        else
            ShowTipText("TaskAccept_NoTask");

        static void Ask(string npc)
        {
            if (TaskAcceptRecordData.CanAcceptedByNpcId(npc))
                NpcButtons.AskForQuest(npc);
        }
    }
}
