using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>The player's quests, and what the role does about them.</summary>
public sealed class QuestLog : RoleFeature
{
    private const int AutoWalk = 21;

    /// <summary>The quest that was handed in last.</summary>
    public static int submitTaskID;

    public readonly TaskRecordData taskRecordData = new();
    public readonly TaskCompleteRecordData taskCompleteRecordData = new();
    public readonly TaskAcceptRecordData taskAcceptRecordData = new();
    public readonly QuestRepeatRecordData questRepeatRecordData = new();

    /// <summary>What the main task wants to be gathered: ids of NPCs.</summary>
    public List<string> collectItem { get; } = [];

    /// <summary>How far the role is with the task of an NPC, by the NPC's id: the mark over its head.</summary>
    public Dictionary<string, TaskStages> npcsHeadState { get; } = [];

    /// <summary>The NPC from whom the main task wants something stolen, by id; empty for nobody.</summary>
    public string stealTarget = "";

    /// <summary>Tells of another <see cref="stealTarget"/>.</summary>
    public Listeners<string> OnStealTargetChange { get; } = new();

    public override void OnEnter()
    {
        Mirror(taskRecordData);
        Mirror(taskCompleteRecordData);
        Mirror(taskAcceptRecordData);
        Mirror(questRepeatRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, OnTaskRecive);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, OnLocationReceive);
        taskRecordData.Changed.Add(this, OnNewMainTask);
        taskRecordData.Changed.Add(this, OnUpdateMainTask);
        taskRecordData.Changed.Add(this, OnCompleteMainTask);
        taskRecordData.Changed.Add(this, OnRemoveMainTask);
        taskRecordData.Changed.Add(this, SetNewTaskArrow);
        taskRecordData.Changed.Add(this, SetCompleteTaskArrow);
    }

    public override void OnReady()
    {
        CheckTaskArrowOnReady();
        ShowTaskArrow();
        CheckCGTask();
    }

    /// <summary>The cutscene that a quest asks for is over.</summary>
    public static void OnLogicCGDone(int taskId) => SendTask(MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_CG_DONE, taskId);

    public static void OnLogicSwitchGroup(int taskId) => SendTask(MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SWITCH_GROUP, taskId);

    public static void OnLogicSwitchScene(int taskId) => SendTask(MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SWITCH_SCENE, taskId);

    /// <summary>Asks the player whether a quest shall carry him to its scene.</summary>
    public static void OnLogicTaskTransfer(int targetScene, int taskID) => Unbuilt.HereForPress();

    /// <summary>Says whether the role walks by itself. On an escort cart it never does.</summary>
    public static void OnLogicSetAutoWalkState(int state)
    {
        if (state != 1 || ObjectManager.mRole?.linkNPC == null)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, AutoWalk, state);
    }

    /// <summary>Points the role's arrow at who has its next main quest, if he is in this scene.</summary>
    public void ShowTaskArrow()
    {
        if (TaskAcceptData.GetAcceptData() is { } next && next.SceneId == GameSceneManager.sceneID)
            Role.SetRoleArrowTarget(next.NpcPos, (int)DirectionArrowForWorld.ArrowDirType.WithoutY);
        else
            Role.HideRoleArrow();
    }

    /// <summary>Where the present step of a quest leads; empty when it leads nowhere.</summary>
    public string GetTaskUrl(int taskId) => Unbuilt.Here("");

    /// <summary>Goes on with the task that has made the role look like something else.</summary>
    public void GoOnDoTransformResourceTask(string resID) => Unbuilt.Here();

    private static void SendTask(MessageDefine.TASK_CLIENT_SECOND request, int taskId) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, request, taskId);

    private void CheckTaskArrowOnReady()
    {
        if (taskRecordData.GetMainTask() is { IsMain: true } task)
            SetNewTaskArrow(new(RecordMode.ADD, task.taskNo, task));
    }

    /// <summary>A quest may ask for a cutscene that the player has just seen, on entering.</summary>
    private void CheckCGTask()
    {
        if (taskRecordData.GetMainTask() is { Template.CriteriaType: TaskType.SubType.CRITERIA_TYPE_PLAY_CG } task)
            OnLogicCGDone(task.taskNo);
    }

    private void OnNewMainTask(RecordNews<int, TaskRecordItem> news) => Unbuilt.Here();

    private void OnUpdateMainTask(RecordNews<int, TaskRecordItem> news) => Unbuilt.Here();

    private void OnCompleteMainTask(RecordNews<int, TaskRecordItem> news) => Unbuilt.Here();

    private void OnRemoveMainTask(RecordNews<int, TaskRecordItem> news) => Unbuilt.Here();

    private void SetNewTaskArrow(RecordNews<int, TaskRecordItem> news) => Unbuilt.Here();

    private void SetCompleteTaskArrow(RecordNews<int, TaskRecordItem> news) => Unbuilt.Here();

    private void OnLocationReceive(MessageValues read) => Unbuilt.Here();

    private void OnTaskRecive(MessageValues read) => Unbuilt.Here();
}
