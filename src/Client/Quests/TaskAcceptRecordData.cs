using Orrin.Client.Records;

namespace Orrin.Client.Quests;

/// <summary>The NPCs whose main quest the player has taken.</summary>
public sealed class TaskAcceptRecordData()
    : RowRecordData<string, TaskAcceptRecordItem>(DataViewRecordNameDefine.TaskAcceptRecordName, cols: 2, static row => row.GetString(0))
{
    /// <summary>Quests that follow this one are open from the start.</summary>
    private const int FirstQuest = 1;

    /// <summary>Whether an NPC can give the player a main quest now.</summary>
    public static bool CanAcceptedByNpcId(string npcId)
    {
        if (ObjectManager.mRole is not { } role || role.Get<QuestLog>().taskAcceptRecordData.HasKey(npcId))
            return false;
        Task? quest = TemplateManager.GetTemplateData<TaskData>()?.GetTemplate(TaskAcceptData.GetTaskIDByNpcID(npcId));
        return quest != null && (quest.PreQuestList == FirstQuest || role.Get<QuestLog>().taskCompleteRecordData.CheckTaskComplete(quest.PreQuestList));
    }

    protected override void OnItemAdded(string key, TaskAcceptRecordItem item)
    {
        base.OnItemAdded(key, item);
        ShowOffers();
    }

    protected override void OnItemRemoved(string key, TaskAcceptRecordItem item)
    {
        base.OnItemRemoved(key, item);
        ShowOffers();
    }

    private static void ShowOffers()
    {
        ObjectManager.RefreshName();
        CheckPosManager.OnCheckRefresh();
    }
}

public struct TaskAcceptRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly string npcId => Values.Text(0);
    public readonly string taskId => Values.Text(1);
}
