using Orrin.Client.Quests;

namespace Orrin.Client.Tables;

/// <summary>Look-ups of <see cref="TaskAcceptData"/> that need the role.</summary>
public static class TaskAcceptLookUps
{
    extension(TaskAcceptData)
    {
        /// <summary>The button that somebody offers: one who has a task for the player needs none of his own.</summary>
        public static string ButtonOf(NpcClientTpl npc) =>
            npc.ButtonName.Length == 0 && TemplateManager.GetTemplateData<TaskAcceptData>()?.HasTemplate(npc.ID) == true
                ? "TaskAccept"
                : npc.ButtonName;

        /// <summary>The main task that is taken at an NPC, or 0.</summary>
        public static int GetTaskIDByNpcID(string? npcId) =>
            TemplateManager.GetTemplateData<TaskAcceptData>()?.Find(npcId)?.TaskId ?? 0;

        /// <summary>Where the role can take a main task now, or null.</summary>
        public static TaskAcceptTpl? GetAcceptData() =>
            TemplateManager.GetTemplateData<TaskAcceptData>()?.GetAll()
                .FirstOrDefault(row => TaskAcceptRecordData.CanAcceptedByNpcId(row.NpcId));
    }
}
