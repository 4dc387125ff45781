/*
 * Turns the current stage of a quest into a trigger area and runs the quest's action there.
 * CheckIsAdd is called when a quest is added or changed; it builds the area with CreateArea and
 * replaces the old one only if the stage or destination differs. The timer later calls the area's
 * callback, which opens a dialogue or shows the action button of the GatherBlock. After a click,
 * the button is offered again if the role is still there.
 */
using Orrin.Client.MainView;
using Orrin.Client.Quests.Talk;
using static Orrin.Data.Tables.TaskType.SubType;

namespace Orrin.Client.Quests;

public static partial class CheckPosManager
{
    private const string OfferAgainTimer = "TaskUseAgain";
    private const float LargeAreaRadius = 8;
    private const float RetryDelaySeconds = 3.2f;

    /// <summary>Called when a quest's action is done.</summary>
    /// <param name="itemId">The <see cref="CheckPos.ItemId"/> of the area.</param>
    public delegate void TaskUseItemFunc(TaskRecordItem taskdata, string itemId);

    /// <summary>Updates the area of a quest that was added or changed.</summary>
    public static void CheckIsAdd(int taskId, TaskStages stage, bool bChange)
    {
        if (bChange)
            QuestLog.ForgetLastSubmitTask(taskId);
        // An area with the same stage and destination is kept, since a new one would start with
        // isEnter false and the next check would enter it a second time, for example repeating a
        // dialogue.
        var current = GetCheckPos(taskId);
        var updated = CreateArea(taskId, stage);
        if (current != null && updated != null
            && (current.Stage, current.npcID, current.targetPos) == (updated.Stage, updated.npcID, updated.targetPos))
        {
            // The role is already inside, so the timer sees no change and wouldn't show the button
            // for the next item.
            ContinueGathering(current);
            return;
        }
        // Has to come before Add, which ignores an area whose quest id is already listed. If there
        // is no new area, the quest simply loses its old one.
        Remove(taskId);
        if (updated != null)
            Add(updated);
    }

    public static void Remove(int taskId)
    {
        if (GetCheckPos(taskId) is not { } removed)
            return;
        Remove(removed);
        // Only an entered area in the active stage can have its action button on screen.
        if (removed.isEnter && removed.Stage == TaskStages.TASK_STAGE_ACTIVE)
            PlayerMainPanel.Get<GatherBlock>()?.Forget(taskId);
    }

    /// <summary>
    /// Returns null if the quest, its link or the destination isn't found, or if the stage and kind
    /// have no action. The switch picks the action, the radius and the least number of link parts;
    /// the submit stage matches first, whatever the kind of the quest.
    /// </summary>
    private static CheckPos? CreateArea(int taskId, TaskStages stage)
    {
        if (TemplateManager.GetTemplateData<TaskData>()?.Find(taskId) is not { } quest)
            return null;
        (AreaAction? act, float distance, int minParts) = (stage, quest.CriteriaType) switch
        {
            (TaskStages.TASK_STAGE_SUBMIT, _) => (OnTimerSubmit, CheckPos.DefaultDistance, 1),
            (not TaskStages.TASK_STAGE_ACTIVE, _) => (null, 0, 0),
            (_, CRITERIA_TYPE_TALK) => (OnTimerDialog, CheckPos.DefaultDistance, 1),
            (_, CRITERIA_TYPE_ESCORT_EVENT_TRIGER) => (OnEscortEventDialog, CheckPos.DefaultDistance, 1),
            (_, CRITERIA_TYPE_GATHER) => (OnTimerGather, CheckPos.DefaultDistance, 2),
            (_, CRITERIA_TYPE_DESTORY_REPAIR_BUILDING) => (OnTimerDRBuilding, CheckPos.DefaultDistance, 2),
            (_, CRITERIA_TYPE_DESTORY or CRITERIA_TYPE_RISE_FLAG) => (OnTimerDestory, LargeAreaRadius, 1),
            (_, CRITERIA_TYPE_STEAL_INFO) => (OnTimerSpy, LargeAreaRadius, 1),
            _ => (default(AreaAction), 0f, 0),
        };
        // A gather link has two parts: "P4,herb" gives the destination P4 and the ItemId "herb".
        // In a talk quest the second part is the second NPC.
        string link = TaskManager.LinkOf(quest, stage);
        string[] parts = link.Split(',');
        if (act == null || link.Length == 0 || parts.Length < minParts)
            return null;

        // When stealing information, the link lists several places and the progress is the index
        // of the next one: with "A,B,C" and progress 1 the area is at B. Each step thus changes
        // npcID, which makes CheckIsAdd replace the area.
        bool isStealing = stage == TaskStages.TASK_STAGE_ACTIVE && quest.CriteriaType == CRITERIA_TYPE_STEAL_INFO;
        string? target = parts.ElementAtOrDefault(isStealing ? UtilTools.IntParse(RowOf(taskId).curProgress) : 0);
        if (TemplateManager.GetTemplateData<TargetPositionData>()?.Find(target) is not { } destination)
            return null;
        return new()
        {
            taskId = taskId,
            taskType = quest.CriteriaType,
            Stage = stage,
            targetPos = destination.position,
            sceneId = $"{(int)Expression.Express(destination.SceneID)}",
            distance = distance,
            npcID = destination.id,
            ItemId = minParts == 2 ? parts[1] : isStealing ? destination.id : "",
            SecondNpc = quest.CriteriaType == CRITERIA_TYPE_TALK && parts.Length == 2 ? parts[1] : "",
            WaitsForWalk = stage == TaskStages.TASK_STAGE_SUBMIT || quest.CriteriaType == CRITERIA_TYPE_TALK,
            callFunction = check => act(check, quest),
        };
    }

    /// <summary>
    /// An area calls back with nothing but itself, so the lambda in CreateArea adds the quest.
    /// </summary>
    private delegate void AreaAction(CheckPos check, Task quest);

    /// <summary>
    /// Gives the default value if there is no role or no such row.
    /// </summary>
    private static TaskRecordItem RowOf(int taskId) => ObjectManager.mRole?.Get<QuestLog>().taskRecordData.GetTaskById(taskId) ?? default;

    private static void ContinueGathering(CheckPos check)
    {
        var row = RowOf(check.taskId);
        // With 2 of 5 gathered the callback runs again and offers the button; with 5 of 5 it
        // doesn't.
        if (check.isEnter && check.taskType is CRITERIA_TYPE_GATHER or CRITERIA_TYPE_DESTORY_REPAIR_BUILDING && !row.isFinished
            && UtilTools.IntParse(row.curProgress) < UtilTools.IntParse(row.totalProgress))
            check.callFunction(check);
    }

    private static void OnTimerGather(CheckPos check, Task quest) =>
        ShowActionButton(check, static (row, item) => QuestLog.OnLogicTaskGatherItem(row.taskNo, item));

    private static void OnTimerDRBuilding(CheckPos check, Task quest) =>
        ShowActionButton(check, static (row, item) => QuestLog.OnLogicTaskGatherItem(item, row.taskNo));

    private static void OnTimerDestory(CheckPos check, Task quest) =>
        ShowActionButton(check, static (row, _) => QuestLog.OnLogicDestoryTaskComplete(row.taskNo));

    /// <summary>
    /// CreateArea has stored the destination's id as ItemId, so the second argument is the place
    /// that was searched.
    /// </summary>
    private static void OnTimerSpy(CheckPos check, Task quest) =>
        ShowActionButton(check, static (row, destination) => QuestLog.OnLogicStealInfo(row.taskNo, destination));

    /// <summary>Shows the button for the quest's action while the role is inside.</summary>
    private static void ShowActionButton(CheckPos check, TaskUseItemFunc done)
    {
        if (QuestLog.CheckTaskHadDone(check.taskId, showTip: false) || PlayerMainPanel.Get<GatherBlock>() is not { } block)
            return;
        // The combined delegate runs in order: first the request of the quest, then OfferAgain,
        // which starts the timer.
        if (check.isEnter)
            block.TaskUseItem(check.ItemId, done + OfferAgain, check.taskId, check.distance, check.targetPos);
        else
            block.SetTaskUseItemVisible(false);

        // Shows the button again if the server hasn't reacted, for instance because a herb hasn't grown back yet.
        void OfferAgain(TaskRecordItem row, string item) => TimerManager.AddDelayTimer(OfferAgainTimer, RetryDelaySeconds, _ =>
        {
            // Much can change during the delay. The area must still be the same object in the
            // list, so one that was replaced doesn't count, the role must be inside and the block
            // must be free. Passing done without OfferAgain keeps the chain from growing with each
            // retry.
            if (s_areas.Contains(check) && check.isEnter && PlayerMainPanel.Get<GatherBlock>() is { IsFree: true })
                ShowActionButton(check, done);
        });
    }

    private static void OnTimerDialog(CheckPos check, Task quest)
    {
        // The callback also runs when the role leaves, which must not start a dialogue.
        if (check.isEnter && !QuestLog.CheckTaskHadDone(quest.ID, showTip: false))
            DialogControl.Talk(quest, check.npcID, check.SecondNpc);
    }

    private static void OnEscortEventDialog(CheckPos check, Task quest)
    {
        // The event is reported by the callback given to the dialogue, not on entering the area.
        if (check.isEnter && !QuestLog.CheckTaskHadDone(quest.ID, showTip: false))
            DialogControl.StartCommonDialog(
                quest.TalkID, check.npcID, quest.Sound, () => QuestLog.OnLogicTigerEscortEvent(quest.ID, check.npcID), auto: true);
    }

    private static void OnTimerSubmit(CheckPos check, Task quest)
    {
        if (check.isEnter)
            DialogControl.StartStageDialog(quest, TaskStages.TASK_STAGE_SUBMIT, check.npcID);
    }
}
