using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>
/// What is hunted in the night cities brings experience and copper, so many times a day; more while a flag of one's guild stands.
/// </summary>
internal sealed class NightHunts : IFeature
{
    private const int HuntsADay = 5;

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player =>
        {
            player.Record(DataViewRecordNameDefine.DropLimit).Clear();
            player.Record(DataViewRecordNameDefine.DcDropData).Clear();
        });
        features.OnKill(static (player, monster) =>
        {
            if (monster.Scene?.Get(ObjPropDefine.DropLimitType, 0) is not (> 0 and var kind))
                return;
            foreach (Task hunt in Quests.Quests.Running(player).Where(static quest => quest.Type == TaskType.Type.QUEST_TYPE_RECOVER))
                Quests.Quests.Advance(player, hunt);
            Count(player, monster.Level, kind);
        }, isForAll: true);
    }

    /// <summary>Whether somebody can hunt for his guild now: one hunt at a time.</summary>
    public static bool MayBegin(Player player)
    {
        string? hindrance = GuildBook.Of(player) is null ? "hunt_guild"
            : Quests.Quests.Running(player).Any(static quest => quest.Type == TaskType.Type.QUEST_TYPE_RECOVER) ? "hunt_runs"
            : Quests.Quests.DoneOf(player, TaskType.Type.QUEST_TYPE_RECOVER) >= HuntsADay ? "hunt_done"
            : null;
        if (hindrance is not null)
            Notices.Tell(player, hindrance);
        return hindrance is null;
    }

    private static void Count(Player player, int level, int kind)
    {
        Record limit = player.Record(DataViewRecordNameDefine.DropLimit), gains = player.Record(DataViewRecordNameDefine.DcDropData);
        int killed = limit.Of(kind, 1, 0), most = player.World.Constant("NightCityMaxMonster");
        if (killed >= most)
            return;
        int more = GuildFlags.HasAny(player.World, player.Guild) ? player.World.Constant("NightCityFlagRate") : 0;
        int exp = level * level * 2 / 5, copper = level * 4;
        (int moreExp, int moreCopper) = (exp * more / 100, copper * more / 100);
        Experience.Gain(player, exp + moreExp);
        Purse.Gain(player, copper + moreCopper);
        gains.Put(kind,
            gains.Of(kind, 1, 0) + exp + moreExp,
            gains.Of(kind, 2, 0) + moreExp,
            gains.Of(kind, 3, 0) + copper + moreCopper,
            gains.Of(kind, 4, 0) + moreCopper);
        limit.Put(kind, killed + 1);
        if (killed + 1 == most)
            Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_NIGHT_CITY);
    }
}
