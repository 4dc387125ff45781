using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>The daily quests of a guild. Each finished quest speeds up the guild's construction.</summary>
public static class GuildWork
{
    /// <summary>Whether the player can take a quest now: one at a time, and a limited number a day.</summary>
    public static bool CanTakeQuest(Player player) => GuildBook.Of(player) is not null && Refusal(player) is null;

    /// <summary>Why a member of a guild can't take a quest, or null.</summary>
    public static string? Refusal(Player player)
    {
        bool hasQuest = Quests.Quests.TakenOf(player, TaskType.Type.QUEST_TYPE_GUILD) is not null;
        Record activities = player.Record(ActivityRecordName);
        const int work = (int)ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_TASK;
        bool isLeft = activities.ValueOf(work, 1, 0) < activities.ValueOf(work, 2, 0);
        return hasQuest ? "guild_work_first" : isLeft ? null : "guild_work_done";
    }

    /// <summary>Counts a finished quest, and gives the awards that only guild quests have.</summary>
    public static void Finish(Player player, Task quest)
    {
        GameWorld world = player.World;
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_TASK);
        if (GuildBook.Of(player) is not { } guild)
            return;
        if (world.Tables.Get<AwardData>().Find(quest.AwardID) is { } award)
        {
            foreach (var (currency, amount) in TemplateUtilTools.FormatKeyNumber(award.Capitals, [','], [':']))
                Purse.Gain(player, amount, Enum.Parse<Currency>(currency));
            foreach (var (number, amount) in TemplateUtilTools.FormatKeyNumber(award.CapitalGuildGongxian, [','], [':']))
                guild.Change(world, Enum.Parse<GuildNumType>(number), amount);
        }
        GuildBuildings.SpeedUp(world, guild,
            world.Tables.Get<GuildLocalActivityData>().Find((int)GuildActivityMode.Task)?.Acceleratetime ?? 0);
        guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_ACTIVITY_EVENT,
            GuildLogActivityEventType.GUILD_LOG_ACTIVITY_EVENT_TYPE_FINISH_TASK, player.Name, quest.Title);
    }
}
