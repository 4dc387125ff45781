/*
 * Handles a guild's buildings, petitions, treasures and purchases of action points. A timer calls
 * FinishBuildings for each guild every second, while requests from members start, stop or speed up
 * the work. Progress isn't counted up by the timer: a building stores the time it was started
 * (Since), the seconds gained earlier (Done) and the seconds from a treasure (Gift), and DoneAt
 * works out the total for a given time. StartBuilding, StopBuilding and FinishBuildings must
 * therefore keep these values and the State consistent with each other. After a start, a stop or a
 * speed-up, the online roles of the guild get the list again through TellAll.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.GuildBuildingErr;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>
/// The buildings of a guild: prices, construction, and treasures that speed it up. Also action points, which officers can buy.
/// </summary>
internal sealed class GuildBuildings : IFeature
{
    /// <summary>
    /// Counts buildings that are growing now. A stopped building frees its place, and needs a free
    /// one to continue.
    /// </summary>
    private const int MaxInProgress = 2;
    private const int ProsperityPerLevel = 20;
    private const long SecondsPerDay = 24 * 60 * 60;

    private static readonly TimeSpan s_checkInterval = TimeSpan.FromSeconds(1);

    public void Register(FeatureTable features)
    {
        // Construction continues in real time, also while the server is off.
        features.OnStart(static world => world.Every(s_checkInterval, () =>
        {
            foreach (Guild guild in EachGuild(world))
                FinishBuildings(world, guild);
            return true;
        }));
        On(features, CSGuildMsg.CS_GUILD_GET_GUILD_BUILDING, static (player, guild, _) => TellBuildings(player, guild));
        On(features, CSGuildMsg.CS_GUILD_BUILDING_LEVEL_UP, static (player, guild, request) =>
        {
            var type = (GuildBuildingType)request.Int();
            // Both flags are read in the order in which they arrive, also for a stop, where
            // withTreasure has no effect.
            bool isStop = request.Int() == 1, withTreasure = request.Int() == 1;
            Send(player, SCGuildMsg.SS_GUILD_BUILDING_LEVEL_UP,
                isStop ? StopBuilding(player, guild, type) : StartBuilding(player, guild, type, withTreasure));
            // Sent even after a refusal, so the officer's view is brought up to date in that case
            // too.
            TellAll(player.World, guild);
        }, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_ADD_PETITION, AddPetition);
        On(features, CSGuildMsg.CS_GUILD_GET_PETITION_LIST, static (player, guild, request) =>
        {
            // A type without petitions gives an empty list, which isn't stored in the guild.
            List<string> names = guild.Petitions.GetValueOrDefault((GuildPetitionType)request.Int(), []);
            Send(player, SCGuildMsg.SC_GUILD_GET_PETTION_LIST,
                [names.Count, .. names.SelectMany(static name => (object[])[0, new WideStr(name)])]);
        });
        On(features, CSGuildMsg.CS_GUILD_GET_RARE_TREASURE_LIST, static (player, guild, _) => Send(
            player, SCGuildMsg.SC_GUILD_RARE_TREASURE_LIST,
            [guild.Treasures.Count, .. guild.Treasures.SelectMany(static pair => (object[])[pair.Key, pair.Value])]));
        On(features, CSGuildMsg.CS_GUILD_USE_RARE_TREASURE, static (player, guild, request) =>
            Send(player, SCGuildMsg.SC_GUILD_USE_GUILD_RARE_TREASURE, UseTreasure(player, guild, (GuildRareTreasureType)request.Int())),
            GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_GET_NUM_BUY_RECORD, static (player, guild, _) => Send(
            player, SCGuildMsg.SC_GUILD_NUM_BUY_RECORD,
            [guild.Bought.Count, .. guild.Bought.SelectMany(static pair => (object[])[pair.Key, pair.Value])]));
        On(features, CSGuildMsg.CS_GUILD_NUM_BUY, static (player, guild, request) =>
            Send(player, SCGuildMsg.SS_GUILD_NUM_BUY, 0, BuyActionPoints(player, guild, (GuildNumType)request.Int()), 0),
            GuildPosition.VICE_MASTER);
    }

    /// <summary>
    /// Five values for each building. The seconds include the treasure's share, which is also shown
    /// as a mere yes or no.
    /// </summary>
    internal static void TellBuildings(Player player, Guild guild) => Send(player, SCGuildMsg.SC_GUILD_BUILDING_INFO,
    [
        .. guild.Buildings.SelectMany(building => (object[])
            [building.Key, building.Value.Level, building.Value.DoneAt(player.World.UnixTime),
                building.Value.State, building.Value.Gift > 0]),
    ]);

    /// <summary>Work of the members shortens all current construction.</summary>
    public static void SpeedUp(GameWorld world, Guild guild, int seconds)
    {
        // Done may grow past what the level needs. The next check then finishes the building, and
        // the surplus is lost because the next level starts with a new object.
        foreach (GuildBuilding building in guild.Buildings.Values.Where(static building => building.IsGrowing))
            building.Done += seconds;
        TellAll(world, guild);
    }

    /// <summary>Several members may be looking at the buildings.</summary>
    private static void TellAll(GameWorld world, Guild guild)
    {
        foreach (Player role in guild.Roles(world))
            TellBuildings(role, guild);
    }

    /// <summary>
    /// The seconds to get from the given level to the next one.
    /// </summary>
    private static int SecondsNeeded(GameWorld world, GuildBuildingType type, int level) =>
        world.Tables.Get<GuildBuildExpData>().GetMaxExp(level, (int)type);

    private static void FinishBuildings(GameWorld world, Guild guild)
    {
        foreach ((GuildBuildingType type, GuildBuilding building) in guild.Buildings)
        {
            // Done for each building, growing or not, before DoneAt calculates with the start
            // time.
            building.Since = world.ClampTime(building.Since);
            int needed = SecondsNeeded(world, type, building.Level);
            if (!building.IsGrowing || building.DoneAt(world.UnixTime) < needed)
                continue;
            // The moment at which the work was really complete, which can be long ago if the
            // server was off. With 3600 seconds needed, 600 done, a gift of 1800 and a start at
            // 10,000, that is 11,200. Max keeps surplus seconds from giving a time before the
            // start, and Min keeps the log from naming a time in the future.
            long time = Math.Min(building.Since + Math.Max(0, needed - building.Done - building.Gift), world.UnixTime);
            // Takes over only the level. Progress, gift and state go back to their defaults, so
            // the next level has to be paid for and started separately.
            guild.Buildings[type] = new GuildBuilding { Level = building.Level + 1 };
            guild.AddLogEntry(time, GuildLogType.GUILD_LOG_TYPE_BUILDING,
                GuildLogBuildingType.BUILDING_LOG_TYPE_LV_UP_SUCCESS, type, building.Level + 1);
            // The petitions for this building are fulfilled. The cast relies on both enums using
            // the same numbers for the same building.
            guild.Petitions.Remove((GuildPetitionType)type);
            guild.SendToMembers(world, SCGuildMsg.SC_GUILD_BUILDING_LVUP_BROADCAST, type, building.Level + 1);
            guild.Change(world, GuildNumType.GUILD_NUM_FANRONGDU, ProsperityPerLevel);
            if (type == GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING)
                UpgradeGuild(world, guild);
            // One building at most for each call, because the loop has just replaced an entry of
            // the dictionary it walks through. Another finished building follows at the next
            // check, and its log entry still gets its own time.
            return;
        }
    }

    /// <summary>A new level of the hall is a new level of the guild, and brings a treasure.</summary>
    private static void UpgradeGuild(GameWorld world, Guild guild)
    {
        // The first treasure has no entry yet and counts from zero.
        guild.Treasures[GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN] =
            guild.Treasures.GetValueOrDefault(GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN) + 1;
        foreach (Player role in guild.Roles(world))
            SyncGuild(role);
    }

    /// <summary>The price is paid at the first start. Continuing after a stop is free.</summary>
    private static GuildBuildingErr StartBuilding(Player player, Guild guild, GuildBuildingType type, bool withTreasure)
    {
        GameWorld world = player.World;
        // Refuses both a building the guild doesn't have and one that is already growing.
        if (guild.Buildings.GetValueOrDefault(type) is not { IsGrowing: false } building)
            return BUILD_LVUP_RET_ERROR;
        if (guild.Buildings.Values.Count(static other => other.IsGrowing) >= MaxInProgress)
            return BUILD_LVUP_BUILDING_SAME_TIME_MAX_NUM;
        // Must be read before State changes below. It decides whether the guild pays, and how the
        // log names the start.
        bool isNew = building.State == GuildBuildingState.GUILD_BUILDING_STATE_CAN_LEVELUP;
        if (withTreasure && guild.Treasures.GetValueOrDefault(GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN) < 1)
            return BUILD_LVUP_RET_ERROR;
        // The last check, because it takes the capital when it succeeds. A refusal after it would
        // cost the guild its money for nothing. A stopped building skips it.
        if (isNew && PayForBuilding(world, guild, type, building.Level) is var refusal and not BUILD_LVUP_RET_SUCCESS)
            return refusal;
        building.State = GuildBuildingState.GUILD_BUILDING_STATE_LEVELUPING;
        // Time counts from here, so a pause adds nothing to the progress.
        building.Since = world.UnixTime;
        if (withTreasure)
        {
            guild.Treasures[GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN]--;
            // Half of the whole level, not of what remains, rounded down: 3601 seconds give 1800.
            // It is kept apart from Done so that a stop can take it out again.
            building.Gift = SecondsNeeded(world, type, building.Level) / 2;
            guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_USE_RARE_TREASURE,
                GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN, player.Name);
        }
        LogBuilding(player, guild,
            isNew ? GuildLogBuildingType.BUILDING_LOG_TYPE_START_BUILDING : GuildLogBuildingType.BUILDING_LOG_TYPE_CONTINUE_BUILDING,
            type);
        return BUILD_LVUP_RET_SUCCESS;
    }

    private static GuildBuildingErr PayForBuilding(GameWorld world, Guild guild, GuildBuildingType type, int level)
    {
        // Checks first and pays last, so each refusal leaves the guild's numbers unchanged.
        var rows = world.Tables.Get<GuildBuildLevelUpConfigData>();
        // The price is in the row of the current level. The row of the next level must exist as
        // well, or there is nothing to build towards.
        if (rows.GetTpl((int)type, level) is not { } row || rows.GetTpl((int)type, level + 1) is null
            || level >= world.Constant("GuildBuildMaxLevel"))
            return BUILD_LVUP_RET_NO_ENOUGH_GUILD_BUILD_LEVEL;
        if (guild.Level < row.CheckGuildJuYiTingBuildLv)
            return BUILD_LVUP_RET_NO_ENOUGH_GUILD_BUILD_JUYITING_LEVEL;
        if (guild.Of(GuildNumType.GUILD_NUM_FANRONGDU) < row.CheckGuildFanRongDu)
            return BUILD_LVUP_RET_NO_ENOUGH_GUILD_FANRONGDU;
        // The capital that must be present and the capital that is taken are separate columns.
        // Change can still refuse the deduction, and that counts as too little capital.
        if (guild.Of(GuildNumType.GUILD_NUM_CAPITAL) < row.CheckGuildCapital
            || !guild.Change(world, GuildNumType.GUILD_NUM_CAPITAL, -row.DoDecGuildCapital))
            return BUILD_LVUP_RET_NO_ENOUGH_GUILD_CAPITAL;
        guild.AddLogEntry(
            world.UnixTime, GuildLogType.GUILD_LOG_TYPE_DEC_GUILD_NUM, GuildLogNumType.GUILD_NUM_CHANGE_BUILD_LVUP, "",
            GuildNumType.GUILD_NUM_CAPITAL, row.DoDecGuildCapital);
        return BUILD_LVUP_RET_SUCCESS;
    }

    private static GuildBuildingErr StopBuilding(Player player, Guild guild, GuildBuildingType type)
    {
        if (guild.Buildings.GetValueOrDefault(type) is not { IsGrowing: true } building)
            return BUILD_LVUP_STOP_BUILDING_ERROR;
        // Keeps only time that was worked or added by SpeedUp. If DoneAt gives 2800 with a gift of
        // 1800, then 1000 remain. The gift ends with the stop, and the treasure isn't returned.
        building.Done = building.DoneAt(player.World.UnixTime) - building.Gift;
        building.Gift = 0;
        building.State = GuildBuildingState.GUILD_BUILDING_STATE_STOP;
        LogBuilding(player, guild, GuildLogBuildingType.BUILDING_LOG_TYPE_STOP_BUILDING, type);
        return BUILD_LVUP_STOP_BUILDING_SUCCESS;
    }

    /// <summary>
    /// Names the level being built, one above the current level.
    /// </summary>
    private static void LogBuilding(Player player, Guild guild, GuildLogBuildingType change, GuildBuildingType type) =>
        guild.AddLogEntry(player.World.UnixTime, GuildLogType.GUILD_LOG_TYPE_BUILDING, change, player.Name, type, guild.LevelOf(type) + 1);

    private static void AddPetition(Player player, Guild guild, Request request)
    {
        var type = (GuildPetitionType)request.Int();
        // The number comes from the client and could be anything. MAX itself is not a valid type.
        if (type is < GuildPetitionType.GUILD_PETITION_TYPE_JU_YI_TING or >= GuildPetitionType.GUILD_PETITION_TYPE_MAX)
            return;
        if (!guild.Petitions.TryGetValue(type, out List<string>? names))
            guild.Petitions.Add(type, names = []);
        // A player counts once for each type, however often the petition is sent.
        if (!names.Contains(player.Name))
            names.Add(player.Name);
    }

    /// <summary>Only flags of truce are used directly. The treasures that speed up construction are used when it starts.</summary>
    private static GuildUserRareTreasureRet UseTreasure(Player player, Guild guild, GuildRareTreasureType type)
    {
        if (type != GuildRareTreasureType.GUILD_RARE_TREASURE_STOPPING_WAR || guild.Treasures.GetValueOrDefault(type) < 1)
            return GuildUserRareTreasureRet.GUILD_USER_RARE_TREASURE_RET_ERROR;
        // A truce that is still running can't be extended, and the treasure is kept.
        if (guild.PeaceUntil > player.World.UnixTime)
            return GuildUserRareTreasureRet.GUILD_USER_RARE_TREASURE_RET_STOPPING_WAR_IS_USING;
        // Must succeed before the treasure is taken, so a refused truce costs nothing.
        if (!GuildWars.CityWars.MakePeace(player.World, guild))
            return GuildUserRareTreasureRet.GUILD_USER_RARE_TREASURE_RET_ERROR;
        guild.Treasures[type]--;
        guild.PeaceUntil = player.World.UnixTime + SecondsPerDay;
        guild.AddLogEntry(player.World.UnixTime, GuildLogType.GUILD_LOG_USE_RARE_TREASURE, type, player.Name);
        return GuildUserRareTreasureRet.GUILD_USER_RARE_TREASURE_RET_SUCCESS;
    }

    /// <summary>
    /// Only action points are for sale, a fifth of the maximum at once. The officer pays in gold. The price depends on the number of
    /// purchases that day.
    /// </summary>
    private static GuildBuyErr BuyActionPoints(Player player, Guild guild, GuildNumType number)
    {
        GameWorld world = player.World;
        int max = guild.MaxOf(world, number), times = guild.Bought.GetValueOrDefault(number);
        // Refused only once the maximum is reached. A guild that lacks a single point can still
        // buy the full fifth.
        if (number != GuildNumType.GUILD_NUM_XINGDONGLI || guild.Of(number) >= max)
            return GuildBuyErr.GUILD_NUM_BUY_LIMIT;
        int[] prices = TemplateUtilTools.FormatStringDot(world.Tables.Get<GameConfigData>().GetTemplate("GuildActionPointBuy")?.Value)
            .Select(static price => TemplateUtilTools.IntParse(price)).ToArray();
        // Beyond the end of the list, the last price stays in force: with prices 10, 20 and 30,
        // the fifth purchase costs 30. Nothing has changed yet if the gold doesn't suffice.
        if (!Purse.PayGold(player, prices[Math.Min(times, prices.Length - 1)]))
            return GuildBuyErr.GUILD_NUM_BUY_NO_MONEY;
        guild.Bought[number] = times + 1;
        // Whole points only, so a maximum of 104 gives 20.
        guild.AddBeyondLimit(world, number, max / 5);
        guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM,
            GuildLogNumType.GUILD_NUM_CHANGE_BUY_GUILD_NUM, player.Name, number, max / 5);
        return GuildBuyErr.GUILD_NUM_BUY_SUCCES;
    }
}
