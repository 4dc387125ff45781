/*
 * Keeps the skill studies of a guild and lets its members learn what has been studied. Progress
 * isn't counted by a timer here: a study holds a start time and the seconds done before it, and
 * FinishStudies compares them with the clock. TellSkills and StartOrStopStudy call FinishStudies
 * before they read a study, so neither works with an overdue one. Starting, stopping or finishing
 * a study ends in TellAll, which sends the new list to members who are online. Learning is
 * separate: LearnSkill raises a level in the player's own record, and SkillBonuses turns that
 * record into attributes.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.GuildSkillState;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>The academy of a guild studies skills, one at a time. Members can learn them up to the studied level.</summary>
internal sealed class GuildSkills : IFeature
{
    /// <summary>The type of guild skills in the record of passive skills.</summary>
    private const int GuildSkillType = 3;
    private const int SecondsPerMinute = 60;

    public void Register(FeatureTable features)
    {
        features.AddAttributes(SkillBonuses);
        On(features, CSGuildMsg.CS_GUILD_GET_SKILL_LIST, static (player, guild, _) => TellSkills(player, guild));
        On(features, CSGuildMsg.CS_GUILD_SKILL_LEVEL_UP, LearnSkill);
        On(features, CSGuildMsg.CS_GUILD_START_OPERATE_SKILL, StartOrStopStudy, GuildPosition.VICE_MASTER);
    }

    /// <summary>Finishes studies whose time is over, also if that was while the server was off.</summary>
    internal static void FinishStudies(GameWorld world, Guild guild)
    {
        // Changes only the values of existing entries, never the set of entries, so the loop stays
        // valid even though TellAll leads back into this method.
        foreach ((int id, GuildStudy study) in guild.Studies)
        {
            study.Since = world.ClampTime(study.Since);
            int needed = MinutesNeeded(world, id, study.Level) * SecondsPerMinute;
            // Done time is in seconds, while the table gives minutes, hence the conversion above.
            if (!study.IsRunning || study.DoneAt(world.UnixTime) < needed)
                continue;
            // The moment the study was complete, not the moment this was noticed. With 3600
            // seconds needed, 600 done before and a start at 10000, that is 13000.
            long time = study.Since + needed - study.Done;
            (study.Level, study.Done, study.State) = (study.Level + 1, 0, GUILD_PUB_SKILL_STUDY_STATE_CAN_STUDY);
            // The level was raised above, so the log and the message carry the new level. The
            // state must also be reset before TellAll, because TellSkills calls FinishStudies
            // again and would otherwise find the study still running.
            guild.AddLogEntry(time, GuildLogType.GUILD_LOG_TYPE_SKILL, GuildLogSkillType.SKILL_LOG_TYPE_SKILL_LV_UP, id, study.Level);
            guild.SendToMembers(world, SCGuildMsg.SC_GUILD_SKILL_OPERATE_RET, true, id, study.Level);
            TellAll(world, guild);
        }
    }

    private static GuildSkillInfoTpl? Row(GameWorld world, int id) => world.Tables.Get<GuildSkillInfoData>().GetTpl(id);

    /// <summary>
    /// A skill without an entry gets a temporary study at its initial level, or 1 without a table
    /// row. It isn't stored, so listing skills adds nothing to guild.Studies; StartOrStopStudy
    /// stores it once the study starts.
    /// </summary>
    private static GuildStudy StudyOf(GameWorld world, Guild guild, int id) =>
        guild.Studies.GetValueOrDefault(id)
        ?? new GuildStudy { Level = world.Tables.Get<GuildSkillConfigData>().GetTpl(id)?.InitLevel ?? 1 };

    /// <summary>
    /// Takes the level already reached, not the one being studied. An unknown skill is looked up as
    /// type 0.
    /// </summary>
    private static int MinutesNeeded(GameWorld world, int id, int level) =>
        world.Tables.Get<GuildSkillStudyData>().GetExp(Row(world, id)?.SkillType ?? 0, level);

    private static void TellSkills(Player player, Guild guild)
    {
        GameWorld world = player.World;
        FinishStudies(world, guild);
        // One flat list with four values per skill: id, level, whole minutes done and state. The
        // division drops the rest, so 3599 seconds are sent as 59 minutes.
        Send(player, SCGuildMsg.SC_GUILD_SKILL_LIST, [.. world.Tables.Get<GuildSkillInfoData>().GetAll().SelectMany(row =>
        {
            GuildStudy study = StudyOf(world, guild, row.SkillID);
            return (object[])[row.SkillID, study.Level, study.DoneAt(world.UnixTime) / SecondsPerMinute, study.State];
        })]);
    }

    private static void TellAll(GameWorld world, Guild guild)
    {
        foreach (Player member in guild.Roles(world).Where(static role => role.IsOnline))
            TellSkills(member, guild);
    }

    /// <summary>
    /// The request holds the skill's id, then 1 to stop; any other number means start.
    /// </summary>
    private static void StartOrStopStudy(Player player, Guild guild, Request request)
    {
        GameWorld world = player.World;
        int id = request.Int();
        bool isStop = request.Int() == 1;
        // PayForStudy relies on this check, since it uses the row without testing for null.
        if (Row(world, id) is null)
            return;
        // A study that is already over is finished first, so a late request to stop it finds it no
        // longer running and is ignored below.
        FinishStudies(world, guild);
        GuildStudy study = StudyOf(world, guild, id);
        // Only a running study can be stopped, and only one that isn't running can be started.
        if (isStop != study.IsRunning)
            return;
        // Stopping saves the time done so far, which a later start continues from.
        if (isStop)
            (study.Done, study.State) = (study.DoneAt(world.UnixTime), GUILD_PUB_SKILL_STUDY_STATE_STOP);
        else if (PayForStudy(world, guild, id, study) is { } refusal)
        {
            Notices.Show(player, refusal);
            return;
        }
        else
        {
            // Must be read before the next statement overwrites the state. A stopped study counts
            // as continued.
            bool isNew = study.State == GUILD_PUB_SKILL_STUDY_STATE_CAN_STUDY;
            (study.Since, study.State) = (world.UnixTime, GUILD_PUB_SKILL_STUDY_STATE_STUDYING);
            // Needed for the first study of a skill, whose object came from StudyOf and isn't in
            // the guild yet.
            guild.Studies[id] = study;
            guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_TYPE_SKILL,
                isNew ? GuildLogSkillType.SKILL_LOG_TYPE_START_STUDY : GuildLogSkillType.SKILL_LOG_TYPE_CONTINUE_STUDY, player.Name, id);
        }
        if (isStop)
            guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_TYPE_SKILL, GuildLogSkillType.SKILL_LOG_TYPE_STOP_STUDY,
                player.Name, id);
        TellAll(world, guild);
    }

    /// <summary>Pays for a new study. Continuing is free.</summary>
    /// <returns>Why the study can't start, or null.</returns>
    private static string? PayForStudy(GameWorld world, Guild guild, int id, GuildStudy study)
    {
        GuildSkillInfoTpl row = Row(world, id)!;
        int academy = guild.LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN),
            cost = world.Tables.Get<GuildSkillConfigData>().GetTpl(id)?.StartStudyCost ?? 0;
        // The skill must be below its maximum, and the academy must reach both the level that
        // unlocks the skill and the level that the next step asks for. A missing table row for the
        // next step also refuses.
        if (study.Level >= row.MaxLevel || academy < row.UnLockGuildLevel
            || world.Tables.Get<GuildSkillStudyData>().GetTpl(row.SkillType, study.Level + 1) is not { } next
            || academy < next.ShuYuanLevel)
            return "guild_study_academy";
        // The requested study can't be the one found here, as the caller has checked that it isn't
        // running.
        if (guild.Studies.Values.Any(static other => other.IsRunning))
            return "guild_study_one";
        // Placed after the checks above, so a continued study has to meet them too, but before the
        // payment.
        if (study.State == GUILD_PUB_SKILL_STUDY_STATE_STOP)
            return null;
        // The last check, so a refusal for another reason costs nothing.
        if (!guild.Change(world, GuildNumType.GUILD_NUM_CAPITAL, -cost))
            return "guild_study_poor";
        guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_TYPE_DEC_GUILD_NUM, GuildLogNumType.GUILD_NUM_CHANGE_SKILL_STUDY, "",
            GuildNumType.GUILD_NUM_CAPITAL, cost);
        return null;
    }

    private static void LearnSkill(Player player, Guild guild, Request request)
    {
        GameWorld world = player.World;
        int id = request.Int();
        // The record is keyed by skill id and holds the level in column 1 and the type in column
        // 2. A skill not yet learned counts as level 0.
        Record skills = player.Record(PassivitySkillRecordName);
        int level = skills.ValueOf(id, 1, 0);
        var levels = world.Tables.Get<GuildSkillLevelData>();
        // The row of the current level holds the price of the next one: going from 3 to 4 pays row
        // 3. Row 4 must exist as well, or the skill is at its end.
        if (Row(world, id) is not { } row || guild.LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN) < row.UnLockGuildLevel
            || levels.GetGuildSkillLevelTpl(id, level) is not { } step || levels.GetGuildSkillLevelTpl(id, level + 1) is null)
            return;
        // With a studied level of 5, a member can go from 4 to 5 but not beyond.
        if (level >= StudyOf(world, guild, id).Level)
            Notices.Show(player, "guild_skill_unstudied");
        else if (!CanPay(player, step))
            Notices.Show(player, "guild_skill_poor");
        else
        {
            // CanPay has checked all three prices together, so nothing is taken when one of them
            // can't be met.
            Purse.Change(player, Currency.Guild, -step.Consume);
            Purse.Change(player, Currency.Copper, -step.Consume1);
            if (ItemCost(step) is var (item, count))
                Bag.TakeItems(player, item, count);
            skills.Put(id, level + 1, GuildSkillType);
            // Comes after the new level is in the record, because SkillBonuses reads it from
            // there.
            Attributes.Recalculate(player);
        }
    }

    /// <summary>
    /// Splits a text such as "Item1:5" into the id and the count 5. A text that isn't exactly two
    /// parts means that the step needs no item.
    /// </summary>
    private static (string Id, int Count)? ItemCost(GuildSkillLevelTpl step) =>
        step.ConsumeItem.Split(':') is [var id, var count] ? (id, TemplateUtilTools.IntParse(count)) : null;

    /// <summary>
    /// Without an item price, the pattern doesn't match null and the bag isn't looked at.
    /// </summary>
    private static bool CanPay(Player player, GuildSkillLevelTpl step) =>
        Purse.BalanceOf(player, Currency.Guild) >= step.Consume && Purse.BalanceOf(player, Currency.Copper) >= step.Consume1
            && (ItemCost(step) is not var (item, count) || Bag.CountOf(player, item) >= count);

    /// <summary>The bonuses of learned skills, also after the player has left the guild.</summary>
    private static IEnumerable<PropPackNew> SkillBonuses(Player player)
    {
        var levels = player.World.Tables.Get<PassiveSkillLvUpData>();
        // The record holds id, level and type in this order. Rows of other types are skipped, and
        // a level without a table row gives no bonus.
        foreach (object[] skill in player.Record(PassivitySkillRecordName).Rows)
            if ((int)skill[2] == GuildSkillType && levels.GetPassivitySkillGradeInfo((int)skill[0], (int)skill[1]) is { } step)
                yield return step.ToPack();
    }
}
