using Orrin.Client.Resources;

namespace Orrin.Client.Quests;

/// <summary>The texts of quests, and where the links in them lead. A key without a text shows itself.</summary>
public static class TaskManager
{
    private const string Form = "_TransformResource";

    private static readonly Dictionary<string, string> s_taskString = [];

    /// <summary>Loads the texts anew, and calls back when the answer is there.</summary>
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

    public static string GetString(string key) => s_taskString.GetValueOrDefault(key, key);

    /// <summary>What the one says who takes a quest back, or nothing.</summary>
    internal static string ThanksFor(Task task) => s_taskString.GetValueOrDefault($"{task.Desc}_{(int)TaskStages.TASK_STAGE_SUBMIT}", "");

    public static TaskType.Type GetTaskTypeById(int id) =>
        TemplateManager.GetTemplateData<TaskData>()?.Find(id)?.Type ?? TaskType.Type.QUEST_TYPE_NONE;

    /// <summary>
    /// What a quest asks for at a stage. One that nobody takes back ends by itself, and waits only while the bag is full.
    /// </summary>
    public static string Describe(Task task, TaskStages stage) => GetString(stage switch
    {
        TaskStages.TASK_STAGE_ACTIVE => task.SimpleDesc,
        TaskStages.TASK_STAGE_FREE_SUBMIT => "task_free_submit",
        _ => $"{task.SimpleDesc}_{(int)stage}",
    });

    /// <summary>Where it leads at that stage; what the parts between the commas mean depends on the quest's kind.</summary>
    public static string LinkOf(Task task, TaskStages stage) => UtilTools.GetUrlValue(Describe(task, stage));

    /// <summary>Where the role takes the form that the quest needs.</summary>
    internal static string LinkToForm(Task task) => UtilTools.GetUrlValue(GetString(task.SimpleDesc + Form));
}
