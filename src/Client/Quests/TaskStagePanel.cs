namespace Orrin.Client.Quests;

/// <summary>Shows what a quest is about and brings, and lets the player take it or hand it in.</summary>
public sealed partial class TaskStagePanel : PanelLogic
{
    /// <param name="stage">Locked to take it, submit to hand it in.</param>
    /// <param name="npcId">With whom the role speaks; they turn to each other.</param>
    public static void Show(int taskId, TaskStages stage, string npcId = "")
    {
        Unbuilt.Here();
        if (stage == TaskStages.TASK_STAGE_LOCK)
            QuestLog.OnLogicActiveTask(taskId);
        else
            QuestLog.OnLogicSubmitTask(taskId);
    }

    /// <summary>Invites to call an escort cart.</summary>
    public static void ShowEscort(string npcId) => Unbuilt.HereForPress();
}
