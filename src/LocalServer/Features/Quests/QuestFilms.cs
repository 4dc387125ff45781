using Orrin.Data.Protocol;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>Shows the film at the end of a quest. Nobody strikes a player who watches one.</summary>
internal static class QuestFilms
{
    /// <summary>A client that never tells of the end can be struck again after that.</summary>
    private static readonly TimeSpan LongestFilm = TimeSpan.FromSeconds(90);

    public static void Show(Player player, int quest)
    {
        player.FilmEnds = ServerLoop.Now + LongestFilm;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_SHOWCG, quest);
    }
}
