using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>Shows the cutscene of a quest. Monsters don't attack players who watch one.</summary>
internal static class QuestCutscenes
{
    public static void Show(Player player, int quest)
    {
        player.WatchesCutscene = true;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_SHOWCG, quest);
    }
}
