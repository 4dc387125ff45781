/*
 * Turns the stages of a city war into log entries for the guilds involved. The methods choose an
 * entry type for the guild's side and for raid or conquest, and pass it to Write, which puts it
 * before the values. Guild.AddLogEntry then joins them with commas, so the order of the arguments
 * is the format of the entry. Changes of money go through MoneyChanged instead, under log types of
 * their own.
 */
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.GuildLogGuildBattleType;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>Writes entries about wars into the logs of guilds.</summary>
internal static class WarLog
{
    // Clients know results from 1, a clear victory, to 6, a clear defeat.
    private const int Won = 2;
    /// <summary>
    /// Won and Lost mirror each other on the scale from 1 to 6, so the two guilds of a war get
    /// opposite results.
    /// </summary>
    private const int Lost = 5;

    /// <summary>The auction for the guild's city has opened.</summary>
    public static void Auctioned(GameWorld world, Guild? owner, int city) =>
        Write(world, owner, GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_BEGIN, city);

    public static void RaidPlanned(GameWorld world, Guild? owner, int city, Guild attacker) =>
        Write(world, owner, GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_BEGIN, city, attacker.Name);

    /// <summary>The auction is over.</summary>
    public static void Decided(GameWorld world, Guild attacker, Guild? owner, int city, bool isRaid)
    {
        // Both guilds get the same type for a raid. For a conquest, END1 goes to the attacker and
        // END2 to the owner. The attacker's name is in both entries.
        Write(world, attacker,
            isRaid ? GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_END : GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_END1, city, attacker.Name);
        Write(world, owner, isRaid ? GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_END : GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_END2, city,
            attacker.Name);
    }

    public static void Begun(GameWorld world, CityWar war, bool isRaid)
    {
        Write(world, war.Attacker,
            isRaid ? GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_ACTIVITY_BEGIN1 : GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_ACTIVITY_BEGIN1, war.City);
        Write(world, war.Defender,
            isRaid ? GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_ACTIVITY_BEGIN2 : GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_ACTIVITY_BEGIN2, war.City);
    }

    /// <summary>
    /// With isTaken, the attacker's entry ends in 2 and the owner's in 5; otherwise it is the other
    /// way round.
    /// </summary>
    public static void Fought(GameWorld world, Guild? attacker, Guild? owner, int city, bool isTaken)
    {
        Write(world, attacker, GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_ACTIVITY_END1, city, isTaken ? Won : Lost);
        Write(world, owner, GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_ACTIVITY_END2, city, isTaken ? Lost : Won);
    }

    public static void Raided(GameWorld world, Guild attacker, Guild owner, int city, Booty loot, GuildRareTreasureType treasure)
    {
        // The treasure is written as its number: two pieces of a kind numbered 3 give
        // "GuildTeasureName3:2". Without treasures an empty text keeps the field in its place.
        string treasures = loot.Treasures > 0 ? $"GuildTeasureName{treasure:D}:{loot.Treasures}" : "";
        Write(world, attacker, GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_ACTIVITY_END1, city, attacker.Name, owner.Name, loot.Money, treasures);
        Write(world, owner, GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_ACTIVITY_END2, city, attacker.Name, owner.Name, loot.Money, treasures);
        MoneyChanged(world, attacker, GuildLogNumType.GUILD_NUM_CHANGE_PLUNDER_ADD, loot.Money);
        // The minus sign makes MoneyChanged choose the type for a loss; the entry itself shows the
        // positive amount.
        MoneyChanged(world, owner, GuildLogNumType.GUILD_NUM_CHANGE_PLUNDER_DEC, -loot.Money);
    }

    /// <summary>
    /// Writes the entry but leaves the guild's capital as it is, so the caller has to change that
    /// separately. An amount of 0 leaves no entry.
    /// </summary>
    public static void MoneyChanged(GameWorld world, Guild guild, GuildLogNumType reason, long amount)
    {
        if (amount != 0)
            guild.AddLogEntry(world.UnixTime,
                amount > 0 ? GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM : GuildLogType.GUILD_LOG_TYPE_DEC_GUILD_NUM,
                reason, "", GuildNumType.GUILD_NUM_CAPITAL, Math.Abs(amount));
    }

    /// <summary>
    /// A null guild is skipped, so callers can pass the owner of a city that has none.
    /// </summary>
    private static void Write(GameWorld world, Guild? guild, GuildLogGuildBattleType type, params object[] values) =>
        guild?.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_GUILD_BATTLE, [type, .. values]);
}
