/*
 * Decides whether an NPC's quest can be offered to the player, from the rows of accepted quests,
 * the quest's own conditions and, for guild quests, the guild's daily limit. Rows are keyed by NPC
 * id, and their arrival or removal refreshes what depends on that decision.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>The NPCs whose quest the player has accepted and can't accept again yet.</summary>
public sealed class TaskAcceptRecordData()
    : RowRecordData<string, TaskAcceptRecordItem>(DataViewRecordNameDefine.TaskAcceptRecordName, cols: 2, static row => row.GetString(0))
{
    /// <summary>Whether the player can now accept the quest that an NPC has in <see cref="TaskAcceptData"/>.</summary>
    public static bool CanAcceptedByNpcId(string npcId)
    {
        // The row's presence alone blocks the offer, whatever its taskId.
        if (ObjectManager.mRole is not { } role || role.Get<QuestLog>().taskAcceptRecordData.HasKey(npcId))
            return false;
        Task? quest = TemplateManager.GetTemplateData<TaskData>()?.GetTemplate(TaskAcceptData.GetTaskIDByNpcID(npcId));
        // Comparing with true makes an NPC without a quest template count as not acceptable.
        return quest?.IsOpen(role.Get<QuestLog>().taskCompleteRecordData.CheckTaskComplete, () => CanTakeGuildQuest(role)) == true;
    }

    private static bool CanTakeGuildQuest(CRoleObject role)
    {
        DailyActivityRecordItem work = role.Get<DailyActivities>().activityRecordData.GetValue(
            (int)ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_TASK);
        // With a maxTimes of 5, times of 4 passes and 5 doesn't. A guild quest at any stage, even
        // a locked one, also rules out another.
        return role.IsJionGuild() && work.times < work.maxTimes
            && role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_GUILD).Count == 0;
    }

    protected override void OnItemAdded(string key, TaskAcceptRecordItem item)
    {
        base.OnItemAdded(key, item);
        RefreshOffers();
    }

    protected override void OnItemRemoved(string key, TaskAcceptRecordItem item)
    {
        base.OnItemRemoved(key, item);
        RefreshOffers();
    }

    private static void RefreshOffers()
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
