using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Records;
using Orrin.Client.Scene;

namespace Orrin.Client.Role;

/// <summary>What the role does about its quests.</summary>
public partial class CRoleObject
{
    private RecordCallbac<int, TaskRecordItem>[] TaskCallbacks =>
        [OnNewMainTask, OnUpdateMainTask, OnCompleteMainTask, OnRemoveMainTask, SetNewTaskArrow, SetCompleteTaskArrow];

    /// <summary>Points the role's arrow at who has its next main quest, if he is in this scene.</summary>
    public void ShowTaskArrow()
    {
        if (TaskAcceptData.GetAcceptData() is { } next && next.SceneId == GameSceneManager.sceneID)
            ObjectManager.mRole?.SetRoleArrowTarget(next.NpcPos, (int)DirectionArrowForWorld.ArrowDirType.WithoutY);
        else
            HideRoleArrow();
    }

    /// <summary>Plays the music of the main quest's step, or else the scene's.</summary>
    public void PlayBGSound(bool bStopBgSound) => OnPropMainStepUpdate("", bStopBgSound);

    private void RegistTaskEventCallback() => Array.ForEach(TaskCallbacks, taskRecordData.RegistCallback);

    private void UnRegistTaskEventCallback() => Array.ForEach(TaskCallbacks, taskRecordData.UnRegistCallback);

    private void CheckTaskArrowOnReady()
    {
        if (taskRecordData.GetMainTask() is { IsMain: true } task)
            SetNewTaskArrow(RecordMode.ADD, task.taskNo, task);
    }

    /// <summary>A quest may ask for a cutscene that the player has just seen, on entering.</summary>
    private void CheckCGTask()
    {
        if (taskRecordData.GetMainTask() is { Template.CriteriaType: TaskType.SubType.CRITERIA_TYPE_PLAY_CG } task)
            MessageHandler.OnLogicCGDone(task.taskNo);
    }

    private void OnNewMainTask(RecordMode mode, int itemKey, TaskRecordItem itemData) => Unbuilt.Here();

    private void OnUpdateMainTask(RecordMode mode, int itemKey, TaskRecordItem itemData) => Unbuilt.Here();

    private void OnCompleteMainTask(RecordMode mode, int itemKey, TaskRecordItem itemData) => Unbuilt.Here();

    private void OnRemoveMainTask(RecordMode mode, int itemKey, TaskRecordItem itemData) => Unbuilt.Here();

    private void SetNewTaskArrow(RecordMode mode, int itemKey, TaskRecordItem itemData) => Unbuilt.Here();

    private void SetCompleteTaskArrow(RecordMode mode, int itemKey, TaskRecordItem itemData) => Unbuilt.Here();
}
