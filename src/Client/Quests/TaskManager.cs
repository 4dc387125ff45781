using Orrin.Client.Resources;

namespace Orrin.Client.Quests;

/// <summary>The texts of quests, and the links in them.</summary>
public static class TaskManager
{
    private const string TransformSuffix = "_TransformResource";

    private static readonly Dictionary<string, string> s_taskString = [];

    public static void Init(Action? completeCallback)
    {
        s_taskString.Clear();
        ResourceManagerEx.LoadRes(ResourceDefine.LanguagePath, "TaskString", loaded =>
        {
            foreach (var row in loaded[0] is TextData table ? table.data : [])
                s_taskString[row.Key] = row.Value;
            DestroyUtils.AssetDestroy(loaded[0]);
            completeCallback?.Invoke();
        }, LoadedWeight.Low, TYPERES.ETE_ACTION);
    }

    /// <summary>The text, or the key if it has none.</summary>
    public static string GetString(string key) => s_taskString.GetValueOrDefault(key, key);

    /// <summary>What the NPC says when a quest is handed in; empty for none.</summary>
    internal static string SubmitText(Task task) => s_taskString.GetValueOrDefault($"{task.Desc}_{(int)TaskStages.TASK_STAGE_SUBMIT}", "");

    public static TaskType.Type GetTaskTypeById(int id) =>
        TemplateManager.GetTemplateData<TaskData>()?.Find(id)?.Type ?? TaskType.Type.QUEST_TYPE_NONE;

    /// <summary>The goal of a quest at a stage. All quests that are handed in without an NPC share one text.</summary>
    public static string Describe(Task task, TaskStages stage) => GetString(stage switch
    {
        TaskStages.TASK_STAGE_ACTIVE => task.SimpleDesc,
        TaskStages.TASK_STAGE_FREE_SUBMIT => "task_free_submit",
        _ => $"{task.SimpleDesc}_{(int)stage}",
    });

    /// <summary>
    /// The link of a quest at a stage. It has parts with commas between them, whose meaning depends on the quest and the stage.
    /// </summary>
    public static string LinkOf(Task task, TaskStages stage) => UtilTools.GetUrlValue(Describe(task, stage));

    /// <summary>The link to the place where the role transforms for a quest.</summary>
    internal static string TransformLinkOf(Task task) => UtilTools.GetUrlValue(GetString(task.SimpleDesc + TransformSuffix));
}
