using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>The player's quests, and what they mark in the world. <see cref="QuestRoad"/> does their steps.</summary>
public sealed partial class QuestLog : RoleFeature
{
    public readonly TaskRecordData taskRecordData = new();
    public readonly TaskCompleteRecordData taskCompleteRecordData = new();
    public readonly TaskAcceptRecordData taskAcceptRecordData = new();
    public readonly QuestRepeatRecordData questRepeatRecordData = new();

    /// <summary>What quests want to be gathered: ids of NPCs.</summary>
    public List<string> collectItem { get; } = [];

    /// <summary>How far the role is with the quest of an NPC, by the NPC's id: the mark over its head.</summary>
    public Dictionary<string, TaskStages> npcsHeadState { get; private set; } = [];

    /// <summary>The NPC from whom a quest wants something stolen, by id; empty for nobody.</summary>
    public string stealTarget { get; private set; } = "";

    /// <summary>Tells of another <see cref="stealTarget"/>.</summary>
    public Listeners<string> OnStealTargetChange { get; } = new();

    /// <summary>Hears how many quests of a kind the player has done today: the kind, how many, and out of how many.</summary>
    public Listeners<QuestCount> taskInfoCallBack { get; } = new();

    /// <param name="Total">How many there are today.</param>
    /// <param name="Spying">What the server tells of errands for spies alone.</param>
    public readonly record struct QuestCount(TaskType.Type Type, int Done, int Total, SpyingTerms? Spying = null);

    /// <summary>The grade of the next errand, and what it costs to draw another one, at random or the best.</summary>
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
        // Their places count only in the scene that the role now stands in.
        MarkNpcs();
        ShowTaskArrow();
        CheckCGTask();
    }

    /// <summary>What was reported may never have arrived, and nobody answers any more.</summary>
    public override void OnLeave() => s_submitTaskID = 0;

    /// <summary>Points the role's arrow at its main quest, or at who has the next one, if that is in this scene.</summary>
    public void ShowTaskArrow()
    {
        if (FindArrowTarget() is { } place)
            Role.SetRoleArrowTarget(place, (int)DirectionArrowForWorld.ArrowDirType.WithoutY);
        else
            Role.HideRoleArrow();
    }

    /// <summary>Where the present step of a quest leads; empty when it leads nowhere.</summary>
    public string GetTaskUrl(int taskId) =>
        taskRecordData.HasKey(taskId) && taskRecordData.GetTaskById(taskId) is { Template: { } quest } row
            ? TaskManager.LinkOf(quest, row.taskStage)
            : "";

    /// <summary>Goes on with the quests that have made the role look like something else.</summary>
    public void GoOnDoTransformResourceTask(string resID)
    {
        foreach (var row in taskRecordData.GetAllData().Values.ToArray())
            if (row.Template?.TransformResource == resID)
                Role.Get<QuestRoad>().DoTask(row.taskNo, byServer: false);
    }

    /// <summary>Where the present step of a quest is done, if its kind has such a place.</summary>
    public static bool GetDistPos(TaskRecordItem row, out int sceneId, out Vector3 position)
    {
        (sceneId, position) = (0, default);
        return row.Template is { } quest && ResolveStr(TaskManager.LinkOf(quest, row.taskStage), out sceneId, out position);
    }

    /// <summary>The place that the first part of a link names.</summary>
    public static bool ResolveStr(string url, out int sceneId, out Vector3 position)
    {
        (sceneId, position) = (0, default);
        if (url.Length == 0 || TemplateManager.GetTemplateData<TargetPositionData>()?.Find(url.Split(',')[0]) is not { } place)
            return false;
        (sceneId, position) = ((int)Expression.Express(place.SceneID), place.position);
        return true;
    }

    private Vector3? FindArrowTarget()
    {
        if (taskRecordData.GetMainTask() is { IsMain: true } main)
        {
            DirectionArrowForWorld.showGuidePoint = main.Template!.CriteriaType == TaskType.SubType.CRITERIA_TYPE_FIND_PATH;
            if (!GetDistPos(main, out int scene, out var place) || scene != GameSceneManager.sceneID)
                return null;

            // Whoever is walked with has left the place where he waited.
            bool isConvoy =
                main is { taskStage: TaskStages.TASK_STAGE_ACTIVE, Template.CriteriaType: TaskType.SubType.CRITERIA_TYPE_CONVOY };
            return isConvoy && Role.Get<Convoys>() is { haveReceiveconvoyLocation: true } convoys ? convoys.convoyLocation : place;
        }
        return TaskAcceptData.GetAcceptData() is { } next && next.SceneId == GameSceneManager.sceneID ? next.NpcPos : null;
    }

    /// <summary>A quest may ask for a cutscene that the player has just seen, on entering.</summary>
    private void CheckCGTask()
    {
        if (taskRecordData.GetMainTask() is { Template.CriteriaType: TaskType.SubType.CRITERIA_TYPE_PLAY_CG } task)
            QuestLog.OnLogicCGDone(task.taskNo);
    }

}
