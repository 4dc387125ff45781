using Orrin.Client.Quests;

namespace Orrin.Client.Tables;

/// <summary>Look-ups in the loaded <see cref="TaskAcceptData"/>.</summary>
public static class TaskAcceptLookUps
{
    extension(TaskAcceptData)
    {
        /// <summary>The name of an NPC's button. If the NPC's row names none, an NPC with a quest has the button to accept it.</summary>
        public static string ButtonOf(NpcClientTpl npc) =>
            npc.ButtonName.Length == 0 && TemplateManager.GetTemplateData<TaskAcceptData>()?.HasTemplate(npc.ID) == true
                ? "TaskAccept"
                : npc.ButtonName;

        /// <summary>The quest that an NPC offers, or 0.</summary>
        public static int GetTaskIDByNpcID(string? npcId) =>
            TemplateManager.GetTemplateData<TaskAcceptData>()?.Find(npcId)?.TaskId ?? 0;

        /// <summary>A quest that the role can accept now, with its NPC, or null.</summary>
        public static TaskAcceptTpl? GetAcceptData() =>
            TemplateManager.GetTemplateData<TaskAcceptData>()?.GetAll()
                .FirstOrDefault(row => TaskAcceptRecordData.CanAcceptedByNpcId(row.NpcId));
    }
}
