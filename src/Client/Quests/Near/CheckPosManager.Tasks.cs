using Orrin.Client.MainView;
using Orrin.Client.Quests.Talk;
using static Orrin.Data.Tables.TaskType.SubType;

namespace Orrin.Client.Quests;

public static partial class CheckPosManager
{
    private const string OfferAgainTimer = "TaskUseAgain";
    private const float LargeDistance = 8;
    private const float Patience = 3.2f;

    /// <summary>What has been done at the place of a quest, once the bar for it is full.</summary>
    /// <param name="itemId">What was gathered, used or looked for.</param>
    public delegate void TaskUseItemFunc(TaskRecordItem taskdata, string itemId);

    /// <summary>A quest has come or changed, and may be done at another place now.</summary>
    public static void CheckIsAdd(int taskId, TaskStages stage, bool bChange)
    {
        if (bChange)
            QuestLog.ForgetLastSubmitTask(taskId);
        var known = GetCheckPos(taskId);
        var wanted = FindPlace(taskId, stage);
        if (known != null && wanted != null
            && (known.Stage, known.npcID, known.targetPos) == (wanted.Stage, wanted.npcID, wanted.targetPos))
        {
            GoOn(known);
            return;
        }
        Remove(taskId);
        if (wanted != null)
            Add(wanted);
    }

    public static void Remove(int taskId)
    {
        if (GetCheckPos(taskId) is not { } gone)
            return;
        Remove(gone);
        if (gone.isEnter && gone.Stage == TaskStages.TASK_STAGE_ACTIVE)
            PlayerMainPanel.Get<GatherBlock>()?.Forget(taskId);
    }

    private static CheckPos? FindPlace(int taskId, TaskStages stage)
    {
        if (TemplateManager.GetTemplateData<TaskData>()?.Find(taskId) is not { } quest)
            return null;
        (OnPlace? act, float distance, int least) = (stage, quest.CriteriaType) switch
        {
            (TaskStages.TASK_STAGE_SUBMIT, _) => (HandIn, CheckPos.UsualDistance, 1),
            (not TaskStages.TASK_STAGE_ACTIVE, _) => (null, 0, 0),
            (_, CRITERIA_TYPE_TALK) => (OnTimerDialog, CheckPos.UsualDistance, 1),
            (_, CRITERIA_TYPE_ESCORT_EVENT_TRIGER) => (OnEscortEventDialog, CheckPos.UsualDistance, 1),
            (_, CRITERIA_TYPE_GATHER) => (OnTimerGather, CheckPos.UsualDistance, 2),
            (_, CRITERIA_TYPE_DESTORY_REPAIR_BUILDING) => (OnTimerDRBuilding, CheckPos.UsualDistance, 2),
            (_, CRITERIA_TYPE_DESTORY or CRITERIA_TYPE_RISE_FLAG) => (OnTimerDestory, LargeDistance, 1),
            (_, CRITERIA_TYPE_STEAL_INFO) => (OnTimerSpy, LargeDistance, 1),
            _ => (default(OnPlace), 0f, 0),
        };
        string link = TaskManager.LinkOf(quest, stage);
        string[] parts = link.Split(',');
        if (act == null || link.Length == 0 || parts.Length < least)
            return null;

        bool isStealing = stage == TaskStages.TASK_STAGE_ACTIVE && quest.CriteriaType == CRITERIA_TYPE_STEAL_INFO;
        string? target = parts.ElementAtOrDefault(isStealing ? UtilTools.IntParse(RowOf(taskId).curProgress) : 0);
        if (TemplateManager.GetTemplateData<TargetPositionData>()?.Find(target) is not { } place)
            return null;
        return new()
        {
            taskId = taskId,
            taskType = quest.CriteriaType,
            Stage = stage,
            targetPos = place.position,
            sceneId = $"{(int)Expression.Express(place.SceneID)}",
            distance = distance,
            npcID = place.id,
            ItemId = least == 2 ? parts[1] : isStealing ? place.id : "",
            SecondNpc = quest.CriteriaType == CRITERIA_TYPE_TALK && parts.Length == 2 ? parts[1] : "",
            WaitsForWalk = stage == TaskStages.TASK_STAGE_SUBMIT || quest.CriteriaType == CRITERIA_TYPE_TALK,
            callFunction = check => act(check, quest),
        };
    }

    private delegate void OnPlace(CheckPos check, Task quest);

    private static TaskRecordItem RowOf(int taskId) => ObjectManager.mRole?.Get<QuestLog>().taskRecordData.GetTaskById(taskId) ?? default;

    /// <summary>There is more to be gathered where the role stands.</summary>
    private static void GoOn(CheckPos check)
    {
        var row = RowOf(check.taskId);
        if (check.isEnter && check.taskType is CRITERIA_TYPE_GATHER or CRITERIA_TYPE_DESTORY_REPAIR_BUILDING && !row.isFinished
            && UtilTools.IntParse(row.curProgress) < UtilTools.IntParse(row.totalProgress))
            check.callFunction(check);
    }

    private static void OnTimerGather(CheckPos check, Task quest) =>
        OfferDeed(check, static (row, item) => QuestLog.OnLogicTaskGatherItem(row.taskNo, item));

    private static void OnTimerDRBuilding(CheckPos check, Task quest) =>
        OfferDeed(check, static (row, item) => QuestLog.OnLogicTaskGatherItem(item, row.taskNo));

    private static void OnTimerDestory(CheckPos check, Task quest) =>
        OfferDeed(check, static (row, _) => QuestLog.OnLogicDestoryTaskComplete(row.taskNo));

    private static void OnTimerSpy(CheckPos check, Task quest) =>
        OfferDeed(check, static (row, place) => QuestLog.OnLogicStealInfo(row.taskNo, place));

    /// <summary>Shows the button for what the quest wants done here, and takes it away.</summary>
    private static void OfferDeed(CheckPos check, TaskUseItemFunc done)
    {
        if (QuestLog.CheckTaskHadDone(check.taskId, showTip: false) || PlayerMainPanel.Get<GatherBlock>() is not { } block)
            return;
        if (check.isEnter)
            block.TaskUseItem(check.ItemId, done + OfferAgain, check.taskId, check.distance, check.targetPos);
        else
            block.SetTaskUseItemVisible(false);

        // When the server takes no notice, as of one who reaps where nothing has grown yet.
        void OfferAgain(TaskRecordItem row, string item) => TimerManager.AddDelayTimer(OfferAgainTimer, Patience, _ =>
        {
            if (s_list.Contains(check) && check.isEnter && PlayerMainPanel.Get<GatherBlock>() is { IsFree: true })
                OfferDeed(check, done);
        });
    }

    private static void OnTimerDialog(CheckPos check, Task quest)
    {
        if (check.isEnter && !QuestLog.CheckTaskHadDone(quest.ID, showTip: false))
            DialogControl.Talk(quest, check.npcID, check.SecondNpc);
    }

    private static void OnEscortEventDialog(CheckPos check, Task quest)
    {
        if (check.isEnter && !QuestLog.CheckTaskHadDone(quest.ID, showTip: false))
            DialogControl.StartCommonDialog(
                quest.TalkID, check.npcID, quest.Sound, () => QuestLog.OnLogicTigerEscortEvent(quest.ID, check.npcID), auto: true);
    }

    private static void HandIn(CheckPos check, Task quest)
    {
        if (check.isEnter)
            DialogControl.SpeakOfStage(quest, TaskStages.TASK_STAGE_SUBMIT, check.npcID);
    }
}
