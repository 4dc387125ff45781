/*
 * Manages a guild's silver for bonuses, from frozen income to letters with payments.
 * ReleaseFrozenBonus moves FrozenBonus into Bonus and resets the payments counted in Paid.
 * PayBonus checks an officer's request, takes the sum from Bonus and sends the silver by letter.
 * PayForTraveller lets a traveller who is master send that same request, so the same checks and
 * limits apply. It reads Bonus, so newly released income counts for it if ReleaseFrozenBonus has
 * run before.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.GuildGiveoutBonusType;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>A part of all donations becomes a bonus in silver, which the officers pay to members.</summary>
internal sealed class GuildBonuses : IFeature
{
    private const int MaxReasonLength = 60;

    public void Register(FeatureTable features)
    {
        // The post given here is the lowest one admitted. Posts are compared by number with the
        // master's the smaller, so masters pass too.
        On(features, CSGuildMsg.CS_GUILD_GET_BONUS_INFO, static (player, guild, _) => TellBonus(player, guild), GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_GIVE_OUT_BONUS, PayBonus, GuildPosition.VICE_MASTER);
    }

    /// <summary>Makes yesterday's income available.</summary>
    internal static void ReleaseFrozenBonus(GameWorld world, Guild guild)
    {
        // Members can be paid up to the daily maximum again, even if there was no income to
        // release.
        guild.Paid.Clear();
        if (guild.FrozenBonus > 0)
            guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_GIVE_OUT_BONUS, GuildLogBonusType.GUILD_LOG_BONUS_TYPE_ADD_BONUS,
                guild.Name, guild.FrozenBonus, "GuildBonus_Gifts");
        guild.Bonus += guild.FrozenBonus;
        guild.FrozenBonus = 0;
        TellOfficers(world, guild);
    }

    /// <summary>If a traveller leads the guild, and a player has donated the day before, pays a bonus to all who donated.</summary>
    internal static void PayForTraveller(GameWorld world, Guild guild)
    {
        // The array must be filled before Givers is cleared, since the filter reads that set.
        // Clearing it comes before the checks, so donations don't carry over when nothing is paid.
        Player[] givers = [.. guild.Roles(world).Where(role => guild.Givers.Contains(role.Uid))];
        guild.Givers.Clear();
        if (!Array.Exists(givers, static giver => giver.Traveller is null) || guild.Master(world) is not { Traveller: not null } master)
            return;
        // The share is for the whole membership although only givers receive it, so the sum can't
        // exceed Bonus. With 1000 silver, 30 members and 5 givers, each giver gets 33, which costs
        // 165. The master found above is a member, so the divisor isn't 0.
        int amount = Math.Min(guild.Bonus / guild.Members.Count, world.Constant("MaxGuildAllowCount"));
        // The values must stand in the order in which PayBonus reads them: reason, kind, amount,
        // then names.
        if (amount > 0)
            master.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD,
                [CSGuildMsg.CS_GUILD_GIVE_OUT_BONUS, new WideStr("Thank you for yesterday's gift."), GUILD_GIVE_OUT_BONUS_ASSIGN, amount,
                    .. givers.Select(static giver => new WideStr(giver.Name))]);
    }

    /// <summary>Several officers may be looking at the bonus.</summary>
    private static void TellOfficers(GameWorld world, Guild guild)
    {
        foreach (Player officer in guild.Roles(world).Where(role => role.IsOnline && guild.Member(role)!.IsOfficer))
            TellBonus(officer, guild);
    }

    /// <summary>
    /// Sends both sums and the number of paid members, then a name and a count for each. Members
    /// who got nothing today are left out.
    /// </summary>
    private static void TellBonus(Player player, Guild guild)
    {
        (Player Role, int Times)[] paid = [.. guild.Roles(player.World)
            .Select(role => (role, guild.Paid.GetValueOrDefault(role.Uid)))
            .Where(static entry => entry.Item2 > 0)];
        Send(player, SCGuildMsg.SC_GUILD_BONUS_INFO,
            [guild.Bonus, guild.FrozenBonus, paid.Length,
                .. paid.SelectMany(static entry => (object[])[new WideStr(entry.Role.Name), entry.Times])]);
    }

    /// <summary>
    /// Nothing is changed until the whole request has passed the checks, so a refusal leaves the
    /// bonus and the counts as they were.
    /// </summary>
    private static void PayBonus(Player player, Guild guild, Request request)
    {
        GameWorld world = player.World;
        string reason = request.Text().Trim();
        var kind = (GuildGiveoutBonusType)request.Int();
        int amount = request.Int(), maxTimes = world.Constant("MaxGuildAllowTimes");
        var names = new HashSet<string>();
        while (request.RemainingCount > 0)
            names.Add(request.Text());
        // Kinds other than ALL and ELITE go by the names in the request. Names that match no role
        // of the guild are ignored, and the set removes duplicates.
        Player[] chosen = [.. guild.Roles(world).Where(role => kind switch
        {
            GUILD_GIVE_OUT_BONUS_ALL => true,
            GUILD_GIVE_OUT_BONUS_ELITE => guild.Member(role)!.Post <= GuildPosition.ELITE,
            _ => names.Contains(role.Name),
        })];
        // Members at the daily maximum are dropped without a notice as long as others remain.
        // Keeping both arrays lets the refusals tell "nobody chosen" from "everyone chosen has had
        // enough".
        Player[] members = [.. chosen.Where(role => guild.Paid.GetValueOrDefault(role.Uid) < maxTimes)];
        // Multiplied as long because the amount isn't checked yet: 2,000,000,000 for two members
        // would overflow an int.
        long sum = (long)amount * members.Length;
        int max = world.Constant("MaxGuildAllowCount");
        (string Text, int Value)? refusal =
            reason.Length is 0 or > MaxReasonLength ? ("guild_bonus_reason", MaxReasonLength)
            : amount <= 0 || amount > max ? ("guild_bonus_sum", max)
            : chosen.Length == 0 ? ("guild_bonus_nobody", 0)
            : members.Length == 0 ? ("guild_bonus_times", maxTimes)
            : sum > guild.Bonus ? ("guild_bonus_poor", guild.Bonus)
            : null;
        // The pattern doesn't match null, so a valid request goes on below.
        if (refusal is var (text, value))
        {
            Notices.Show(player, text, value);
            return;
        }
        // The cast loses nothing, as the sum was found to be no greater than Bonus, an int.
        guild.Bonus -= (int)sum;
        foreach (Player member in members)
        {
            guild.Paid[member.Uid] = guild.Paid.GetValueOrDefault(member.Uid) + 1;
            // Commas separate the fields of the letter's text, so those in the reason become
            // spaces.
            Letters.Send(member, "guild_letter_bonus",
                $"guild_letter_bonus_text,{guild.Name},{reason.Replace(',', ' ')}", $"CapitalTradeSilver:{amount}", player.Name);
        }
        guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_GIVE_OUT_BONUS,
            GuildLogBonusType.GUILD_LOG_BONUS_TYPE_GIVE_OUT_BONUS, player.Name, sum);
        Send(player, SCGuildMsg.SC_GUILD_GIVE_OUT_BONUS);
        TellOfficers(world, guild);
    }
}
