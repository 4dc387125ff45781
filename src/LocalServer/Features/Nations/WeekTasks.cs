/*
 * Keeps the weekly task of beating people of another nation: hands it out, counts victories and
 * reports whether it is done. Give decides from two records of the player, the running tasks and
 * the completed ones, and may thus be called at any time. A new week clears the completed entry
 * and calls Give again, while Count moves a running task on by one victory.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Nations;

/// <summary>What a nation asks of each of its people once a week: to beat some of the other one, players and travellers alike.</summary>
public sealed class WeekTasks : IFeature
{
    private const TaskType.Type Kind = TaskType.Type.QUEST_TYPE_WEEK_CAMP;
    /// <summary>
    /// Sent to the client as the goal, and also as the progress once the task is done.
    /// </summary>
    private const int EachWeek = 1;

    public void Register(FeatureTable features)
    {
        features.OnArriving(Give);
        features.OnChange(ObjPropDefine.PropLevel, Give);
        features.OnNewWeek(static player =>
        {
            Record done = player.Record(TaskCompleteRecordId);
            // Find yields the index of the row, or a negative number if the task wasn't done, and
            // then there is nothing to remove.
            if (done.Find(0, QuestOf(player.World).ID) is >= 0 and var row)
                done.RemoveAt(row);
            Give(player);
        });
        features.OnFall(static (fallen, killer) => Count(killer, fallen));
        features.OnCommand("beaten", "beaten 19         lets so many people of the other nation count for his week's task",
            static (player, words) =>
            {
                Player other = player.World.Roles.First(role => role.Nation != player.Nation);
                // Each round takes the same way as a real victory, so 19 advances the task 19
                // times as long as it is running. Zero does nothing.
                for (int i = PlayerCommands.Some(words[0]); i > 0; i--)
                    Count(player, other);
                return $"{words[0]} more.";
            });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_DETAIL_INFO_REQ,
            static (player, request) =>
            {
                if ((TaskType.Type)request.Int() == Kind)
                    player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, TASK_SERVER_SECOND.SERVER_QUEST_SUB_DETAIL_INFO, Kind,
                        IsDone(player) ? EachWeek : 0, EachWeek);
            });
    }

    /// <summary>Gives it to who belongs to a nation, unless he has it, or has done it this week.</summary>
    public static void Give(Player player)
    {
        // Travellers get no task. A player below the level gets it later, when the change of level
        // calls this again.
        Task quest = QuestOf(player.World);
        if (player.Traveller is null && Citizens.HasChosen(player) && player.Level >= player.World.Constant("WeeklyCampTaskOpenLevel")
            && !IsDone(player) && player.Record(TaskRecordId).Find(0, quest.ID) < 0)
            Quests.Quests.Give(player, quest.ID);
    }

    /// <summary>Somebody has beaten somebody, in the open or in a battle.</summary>
    public static void Count(Player killer, Player fallen)
    {
        // Both conditions are needed: the two belong to different nations, and the killer has the
        // task running.
        if (killer.Nation != fallen.Nation && Quests.Quests.Running(killer).FirstOrDefault(static quest => quest.Type == Kind) is { } quest)
            Quests.Quests.Advance(killer, quest);
    }

    private static Task QuestOf(GameWorld world) => world.Tables.Get<TaskData>().GetAll().First(static quest => quest.Type == Kind);

    /// <summary>
    /// Holds until the new week removes the entry.
    /// </summary>
    private static bool IsDone(Player player) => player.Record(TaskCompleteRecordId).Find(0, QuestOf(player.World).ID) >= 0;
}
