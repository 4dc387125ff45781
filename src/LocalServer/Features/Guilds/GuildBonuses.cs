using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.GuildGiveoutBonusType;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>A part of what a guild is given becomes silver, which its officers pay to whom they like.</summary>
internal sealed class GuildBonuses : IFeature
{
    private const int LongestReason = 60;

    public void Register(FeatureTable features)
    {
        On(features, CSGuildMsg.CS_GUILD_GET_BONUS_INFO, static (player, guild, _) => TellBonus(player, guild), GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_GIVE_OUT_BONUS, Pay, GuildPosition.VICE_MASTER);
    }

    /// <summary>What came in yesterday can be paid today.</summary>
    internal static void Release(GameWorld world, Guild guild)
    {
        guild.Paid.Clear();
        if (guild.FrozenBonus > 0)
            guild.Note(world.Seconds, GuildLogType.GUILD_LOG_GIVE_OUT_BONUS, GuildLogBonusType.GUILD_LOG_BONUS_TYPE_ADD_BONUS,
                guild.Name, guild.FrozenBonus, "GuildBonus_Gifts");
        guild.Bonus += guild.FrozenBonus;
        guild.FrozenBonus = 0;
        TellOfficers(world, guild);
    }

    /// <summary>Where a traveller leads players, whoever has given something on the day before has his part of what there is.</summary>
    internal static void LetPay(GameWorld world, Guild guild)
    {
        Player[] givers = [.. guild.Roles(world).Where(role => guild.Givers.Contains(role.Uid))];
        guild.Givers.Clear();
        if (!Array.Exists(givers, static giver => giver.Traveller is null) || guild.Master(world) is not { Traveller: not null } master)
            return;
        int each = Math.Min(guild.Bonus / guild.Members.Count, world.Constant("MaxGuildAllowCount"));
        if (each > 0)
            master.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD,
                [CSGuildMsg.CS_GUILD_GIVE_OUT_BONUS, new WideStr("Thank you for yesterday's gift."), GUILD_GIVE_OUT_BONUS_ASSIGN, each,
                    .. givers.Select(static giver => new WideStr(giver.Name))]);
    }

    /// <summary>Another one may be about to pay it, too.</summary>
    private static void TellOfficers(GameWorld world, Guild guild)
    {
        foreach (Player officer in guild.Roles(world).Where(role => role.IsPlayed && guild.Member(role)!.IsOfficer))
            TellBonus(officer, guild);
    }

    private static void TellBonus(Player player, Guild guild)
    {
        (Player Role, int Times)[] paid = [.. guild.Roles(player.World)
            .Select(role => (role, guild.Paid.GetValueOrDefault(role.Uid)))
            .Where(static one => one.Item2 > 0)];
        Tell(player, SCGuildMsg.SC_GUILD_BONUS_INFO,
            [guild.Bonus, guild.FrozenBonus, paid.Length,
                .. paid.SelectMany(static one => (object[])[new WideStr(one.Role.Name), one.Times])]);
    }

    private static void Pay(Player player, Guild guild, Request request)
    {
        GameWorld world = player.World;
        string reason = request.Text().Trim();
        var kind = (GuildGiveoutBonusType)request.Int();
        int each = request.Int(), mostTimes = world.Constant("MaxGuildAllowTimes");
        var names = new HashSet<string>();
        while (request.Left > 0)
            names.Add(request.Text());
        Player[] chosen = [.. guild.Roles(world).Where(role => kind switch
        {
            GUILD_GIVE_OUT_BONUS_ALL => true,
            GUILD_GIVE_OUT_BONUS_ELITE => guild.Member(role)!.Post <= GuildPosition.ELITE,
            _ => names.Contains(role.Name),
        })];
        Player[] members = [.. chosen.Where(role => guild.Paid.GetValueOrDefault(role.Uid) < mostTimes)];
        long sum = (long)each * members.Length;
        int most = world.Constant("MaxGuildAllowCount");
        (string Text, int Value)? refusal =
            reason.Length is 0 or > LongestReason ? ("guild_bonus_reason", LongestReason)
            : each <= 0 || each > most ? ("guild_bonus_sum", most)
            : chosen.Length == 0 ? ("guild_bonus_nobody", 0)
            : members.Length == 0 ? ("guild_bonus_times", mostTimes)
            : sum > guild.Bonus ? ("guild_bonus_poor", guild.Bonus)
            : null;
        if (refusal is var (text, value))
        {
            Notices.Tell(player, text, value);
            return;
        }
        guild.Bonus -= (int)sum;
        foreach (Player member in members)
        {
            guild.Paid[member.Uid] = guild.Paid.GetValueOrDefault(member.Uid) + 1;
            Letters.Send(member, "guild_letter_bonus",
                $"guild_letter_bonus_text,{guild.Name},{reason.Replace(',', ' ')}", $"CapitalTradeSilver:{each}", player.Name);
        }
        guild.Note(world.Seconds, GuildLogType.GUILD_LOG_GIVE_OUT_BONUS,
            GuildLogBonusType.GUILD_LOG_BONUS_TYPE_GIVE_OUT_BONUS, player.Name, sum);
        Tell(player, SCGuildMsg.SC_GUILD_GIVE_OUT_BONUS);
        TellOfficers(world, guild);
    }
}
