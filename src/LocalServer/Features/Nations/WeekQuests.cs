/*
 * Gives players one quest a week for beating roles of another nation, and advances it with each
 * victory. What is running or done is kept in the player's records, so GiveQuest can be called on
 * entering, on a new level and in a new week without giving the quest twice. Kills and the
 * developer command both go through Count.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Nations;

/// <summary>The weekly quest of a nation: to beat players or travellers of the other one.</summary>
public sealed class WeekQuests : IFeature
{
    /// <summary>
    /// Finds the quest in the table and among the running ones, and picks out the detail requests
    /// that are answered here.
    /// </summary>
    private const TaskType.Type Kind = TaskType.Type.QUEST_TYPE_WEEK_CAMP;
    private const int QuestsPerWeek = 1;

    public void Register(FeatureTable features)
    {
        features.OnEntering(GiveQuest);
        features.OnChanged(ObjPropDefine.PropLevel, GiveQuest);
        features.OnNewWeek(static player =>
        {
            // The entry of the last week has to go first, or GiveQuest would take the quest for
            // done and give none.
            Record done = player.Record(TaskCompleteRecordId);
            if (done.Find(0, QuestOf(player.World).ID) is >= 0 and var row)
                done.RemoveAt(row);
            GiveQuest(player);
        });
        features.OnPlayerKilled(static (fallen, killer) => Count(killer, fallen));
        features.OnCommand("beaten", "beaten 19         counts so many defeated players for the weekly quest",
            static (player, words) =>
            {
                // Needs a role of another nation in the world, as First throws without one.
                Player opponent = player.World.Roles.First(role => role.Nation != player.Nation);
                for (int i = PlayerCommands.ParseCount(words[0]); i > 0; i--)
                    Count(player, opponent);
                return $"{words[0]} more.";
            });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_DETAIL_INFO_REQ,
            static (player, request) =>
            {
                // Tells 1 of 1 when done and otherwise 0 of 1, however many victories are counted
                // so far. Other types get no answer here.
                if ((TaskType.Type)request.Int() == Kind)
                    player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, TASK_SERVER_SECOND.SERVER_QUEST_SUB_DETAIL_INFO, Kind,
                        IsDone(player) ? QuestsPerWeek : 0, QuestsPerWeek);
            });
    }

    /// <summary>Gives the quest to a player with a nation and the required level, unless it is running or was done this week.</summary>
    public static void GiveQuest(Player player)
    {
        // The first quest of this type in the table is used, and a table without one makes First
        // throw.
        Task quest = QuestOf(player.World);
        if (player.Traveller is null && Citizens.HasChosen(player) && player.Level >= player.World.Constant("WeeklyCampTaskOpenLevel")
            && !IsDone(player) && player.Record(TaskRecordId).Find(0, quest.ID) < 0)
            Quests.Quests.Give(player, quest.ID);
    }

    /// <summary>Counts a victory over a role of the other nation, in a battle or elsewhere.</summary>
    public static void Count(Player killer, Player fallen)
    {
        // A victory within the nation, or without the quest running, changes nothing.
        if (killer.Nation != fallen.Nation && Quests.Quests.Running(killer).FirstOrDefault(static quest => quest.Type == Kind) is { } quest)
            Quests.Quests.Advance(killer, quest);
    }

    private static Task QuestOf(GameWorld world) => world.Tables.Get<TaskData>().GetAll().First(static quest => quest.Type == Kind);

    private static bool IsDone(Player player) => player.Record(TaskCompleteRecordId).Find(0, QuestOf(player.World).ID) >= 0;
}
