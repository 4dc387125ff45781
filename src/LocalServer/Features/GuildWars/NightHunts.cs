/*
 * Adds experience and copper to kills in scenes that have a DropLimitType, which serves as the key
 * for both daily records. DropLimit holds the kills per kind, and DcDropData the running totals of
 * what they brought. A kill first advances the player's running hunts, then goes to CountKill,
 * which pays until the limit for that kind is reached. A new day clears both records together, so
 * count and totals stay in step.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>
/// Monsters in the night cities bring additional experience and copper, up to a number of kills a day. A planted flag of the player's guild
/// increases both.
/// </summary>
internal sealed class NightHunts : IFeature
{
    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player =>
        {
            player.Record(DataViewRecordNameDefine.DropLimit).Clear();
            player.Record(DataViewRecordNameDefine.DcDropData).Clear();
        });
        features.OnMonsterKilled(static (player, monster) =>
        {
            // Without a scene the value is null, and without the property it is 0. Neither
            // matches, so such kills change nothing here.
            if (monster.Scene?.Get(ObjPropDefine.DropLimitType, 0) is not (> 0 and var kind))
                return;
            // This comes before the limit is checked, so hunts still advance on kills that no
            // longer pay.
            foreach (Task hunt in Quests.Quests.Running(player).Where(static quest => quest.Type == TaskType.Type.QUEST_TYPE_RECOVER))
                Quests.Quests.Advance(player, hunt);
            CountKill(player, monster.Level, kind);
        }, includesHelpers: true);
    }

    /// <summary>Whether the player can start a hunt for the guild. Tells the player if not.</summary>
    public static bool CanStartHunt(Player player)
    {
        // The first reason that applies wins, so a player without a guild hears about that even if
        // a hunt is running.
        string? refusal = GuildBook.Of(player) is null ? "hunt_guild"
            : Quests.Quests.Running(player).Any(static quest => quest.Type == TaskType.Type.QUEST_TYPE_RECOVER) ? "hunt_runs"
            : Quests.Quests.DoneOf(player, TaskType.Type.QUEST_TYPE_RECOVER) >= Quests.Quests.MaxPerDay ? "hunt_done"
            : null;
        if (refusal is not null)
            Notices.Show(player, refusal);
        return refusal is null;
    }

    private static void CountKill(Player player, int level, int kind)
    {
        Record limit = player.Record(DataViewRecordNameDefine.DropLimit), gains = player.Record(DataViewRecordNameDefine.DcDropData);
        int kills = limit.ValueOf(kind, 1, 0), maxKills = player.World.Constant("NightCityMaxMonster");
        if (kills >= maxKills)
            return;
        int bonusPercent = GuildFlags.HasAny(player.World, player.Guild) ? player.World.Constant("NightCityFlagRate") : 0;
        // Integer division drops fractions. At level 50 this gives 50 * 50 * 2 / 5 = 1000
        // experience and 200 copper; a bonus of 20 percent would add 200 and 40.
        int exp = level * level * 2 / 5, copper = level * 4;
        (int bonusExp, int bonusCopper) = (exp * bonusPercent / 100, copper * bonusPercent / 100);
        Experience.Gain(player, exp + bonusExp);
        Purse.Gain(player, copper + bonusCopper);
        // Values 1 and 3 are totals that include the flag's bonus; 2 and 4 are the bonus shares
        // alone.
        gains.Put(kind,
            gains.ValueOf(kind, 1, 0) + exp + bonusExp,
            gains.ValueOf(kind, 2, 0) + bonusExp,
            gains.ValueOf(kind, 3, 0) + copper + bonusCopper,
            gains.ValueOf(kind, 4, 0) + bonusCopper);
        limit.Put(kind, kills + 1);
        // Equality holds for just the kill that reaches the limit, as later ones return above. The
        // activity thus counts once a day for a kind.
        if (kills + 1 == maxKills)
            DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_NIGHT_CITY);
    }
}
