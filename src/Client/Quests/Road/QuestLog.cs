using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>The player's quests and their marks in the world. <see cref="QuestRoad"/> does their steps.</summary>
public sealed partial class QuestLog : RoleFeature
{
    public readonly TaskRecordData taskRecordData = new();
    public readonly TaskCompleteRecordData taskCompleteRecordData = new();
    public readonly TaskAcceptRecordData taskAcceptRecordData = new();
    public readonly QuestRepeatRecordData questRepeatRecordData = new();

    /// <summary>Objects with these ids glow, because current quests need them.</summary>
    public List<string> collectItem { get; } = [];

    /// <summary>The stage of each NPC's quest by the NPC's id, for the marks above their heads.</summary>
    public Dictionary<string, TaskStages> npcsHeadState { get; private set; } = [];

    /// <summary>The id of the NPC from whom a quest wants something stolen; empty for none.</summary>
    public string stealTarget { get; private set; } = "";

    /// <summary>Raised when <see cref="stealTarget"/> has changed.</summary>
    public Listeners<string> OnStealTargetChange { get; } = new();

    /// <summary>Raised with how many quests of a kind the player has done today, or this week for weekly ones.</summary>
    public Listeners<QuestCount> taskInfoCallBack { get; } = new();

    /// <param name="Total">The limit per day or week.</param>
    /// <param name="Spying">Only for spying quests.</param>
    public readonly record struct QuestCount(TaskType.Type Type, int Done, int Total, SpyingTerms? Spying = null);

    /// <summary>The stars of the next spying quest, and the price to replace it by a random one or by the best.</summary>
    public sealed record SpyingTerms(int Currency, int Price, int FastPrice, int Stars);

    public override void OnEnter()
    {
        Mirror(taskRecordData);
        Mirror(taskCompleteRecordData);
        Mirror(taskAcceptRecordData);
        Mirror(questRepeatRecordData);
        taskRecordData.Changed.Add(this, OnTask);
    }

    public override void OnReady()
    {
        // The marks and the arrow depend on the scene.
        MarkNpcs();
        ShowTaskArrow();
        CheckCGTask();
    }

    /// <summary>Stops waiting for the answer to the last reported step, which may have been lost.</summary>
    public override void OnLeave() => s_submitTaskID = 0;

    /// <summary>
    /// Points the role's arrow at the target of the main quest or, without one, at an NPC who offers a quest, if that is in this scene.
    /// </summary>
    public void ShowTaskArrow()
    {
        if (FindArrowTarget() is { } target)
            Role.SetRoleArrowTarget(target, (int)DirectionArrowForWorld.ArrowDirType.WithoutY);
        else
            Role.HideRoleArrow();
    }

    /// <summary>The link of a quest's current step; empty for none.</summary>
    public string GetTaskUrl(int taskId) =>
        taskRecordData.HasKey(taskId) && taskRecordData.GetTaskById(taskId) is { Template: { } quest } row
            ? TaskManager.LinkOf(quest, row.taskStage)
            : "";

    /// <summary>Continues the quests for which the role has transformed.</summary>
    public void GoOnDoTransformResourceTask(string resID)
    {
        foreach (var row in taskRecordData.GetAllData().Values.ToArray())
            if (row.Template?.TransformResource == resID)
                Role.Get<QuestRoad>().DoTask(row.taskNo, byServer: false);
    }

    /// <summary>Finds the position of a quest's current step. Returns false if it has none.</summary>
    public static bool GetDistPos(TaskRecordItem row, out int sceneId, out Vector3 position)
    {
        (sceneId, position) = (0, default);
        return row.Template is { } quest && ResolveStr(TaskManager.LinkOf(quest, row.taskStage), out sceneId, out position);
    }

    /// <summary>Finds the position that the first part of a link names.</summary>
    public static bool ResolveStr(string url, out int sceneId, out Vector3 position)
    {
        (sceneId, position) = (0, default);
        if (url.Length == 0 || TemplateManager.GetTemplateData<TargetPositionData>()?.Find(url.Split(',')[0]) is not { } target)
            return false;
        (sceneId, position) = ((int)Expression.Express(target.SceneID), target.position);
        return true;
    }

    private Vector3? FindArrowTarget()
    {
        if (taskRecordData.GetMainTask() is { IsMain: true } main)
        {
            DirectionArrowForWorld.showGuidePoint = main.Template!.CriteriaType == TaskType.SubType.CRITERIA_TYPE_FIND_PATH;
            if (!GetDistPos(main, out int scene, out var position) || scene != GameSceneManager.sceneID)
                return null;

            // A convoy on its way has left the position of the quest.
            bool isConvoy =
                main is { taskStage: TaskStages.TASK_STAGE_ACTIVE, Template.CriteriaType: TaskType.SubType.CRITERIA_TYPE_CONVOY };
            return isConvoy && Role.Get<Convoys>() is { haveReceiveconvoyLocation: true } convoys ? convoys.convoyLocation : position;
        }
        return TaskAcceptData.GetAcceptData() is { } next && next.SceneId == GameSceneManager.sceneID ? next.NpcPos : null;
    }

    /// <summary>A cutscene that the main quest asks for counts as seen when the role enters a scene.</summary>
    private void CheckCGTask()
    {
        if (taskRecordData.GetMainTask() is { Template.CriteriaType: TaskType.SubType.CRITERIA_TYPE_PLAY_CG } task)
            QuestLog.OnLogicCGDone(task.taskNo);
    }
}
