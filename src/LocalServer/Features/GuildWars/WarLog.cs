using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.GuildLogGuildBattleType;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>What guilds read in their logs about their wars, and about what these cost and bring.</summary>
internal static class WarLog
{
    // On the wire: how a fight went, from "won outright" to "lost outright".
    private const int Won = 2;
    private const int Lost = 5;

    /// <summary>Others bid for the guild's city from now on.</summary>
    public static void Auctioned(GameWorld world, Guild? owner, int city) =>
        Write(world, owner, GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_BEGIN, city);

    public static void RaidPlanned(GameWorld world, Guild? owner, int city, Guild by) =>
        Write(world, owner, GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_BEGIN, city, by.Name);

    /// <summary>The bidding is over: both sides know who attacks.</summary>
    public static void Decided(GameWorld world, Guild attacks, Guild? owner, int city, bool isRaid)
    {
        Write(world, attacks,
            isRaid ? GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_END : GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_END1, city, attacks.Name);
        Write(world, owner, isRaid ? GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_END : GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_END2, city, attacks.Name);
    }

    public static void Begun(GameWorld world, CityWar war, bool isRaid)
    {
        Write(world, war.Attacks,
            isRaid ? GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_ACTIVITY_BEGIN1 : GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_ACTIVITY_BEGIN1, war.City);
        Write(world, war.Defends,
            isRaid ? GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_ACTIVITY_BEGIN2 : GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_ACTIVITY_BEGIN2, war.City);
    }

    public static void Fought(GameWorld world, Guild? attacks, Guild? owner, int city, bool isTaken)
    {
        Write(world, attacks, GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_ACTIVITY_END1, city, isTaken ? Won : Lost);
        Write(world, owner, GUILD_LOG_GUILD_BATTLE_TYPE_OCCUPY_ACTIVITY_END2, city, isTaken ? Lost : Won);
    }

    public static void Raided(GameWorld world, Guild attacks, Guild owner, int city, Booty loot, GuildRareTreasureType treasure)
    {
        string treasures = loot.Treasures > 0 ? $"GuildTeasureName{treasure:D}:{loot.Treasures}" : "";
        Write(world, attacks, GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_ACTIVITY_END1, city, attacks.Name, owner.Name, loot.Money, treasures);
        Write(world, owner, GUILD_LOG_GUILD_BATTLE_TYPE_PLUNDER_ACTIVITY_END2, city, attacks.Name, owner.Name, loot.Money, treasures);
        Pay(world, attacks, GuildLogNumType.GUILD_NUM_CHANGE_PLUNDER_ADD, loot.Money);
        Pay(world, owner, GuildLogNumType.GUILD_NUM_CHANGE_PLUNDER_DEC, -loot.Money);
    }

    /// <summary>A guild has got funds, or spent them.</summary>
    public static void Pay(GameWorld world, Guild guild, GuildLogNumType why, long amount)
    {
        if (amount != 0)
            guild.Note(world.Seconds, amount > 0 ? GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM : GuildLogType.GUILD_LOG_TYPE_DEC_GUILD_NUM,
                why, "", GuildNumType.GUILD_NUM_CAPITAL, Math.Abs(amount));
    }

    private static void Write(GameWorld world, Guild? guild, GuildLogGuildBattleType what, params object[] values) =>
        guild?.Note(world.Seconds, GuildLogType.GUILD_LOG_GUILD_BATTLE, [what, .. values]);
}
