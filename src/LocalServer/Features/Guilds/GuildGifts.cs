using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>What members donate to their guild, and the daily wages that it pays them.</summary>
internal sealed class GuildGifts : IFeature
{
    private const int ProsperityPerDonation = 2;

    /// <summary>For this much donated capital, the bonus grows by one silver.</summary>
    private const int CapitalPerBonusSilver = 20;

    /// <summary>The currencies in the table. All other numbers mean trade silver.</summary>
    private static readonly Dictionary<int, Currency> s_currencies = new() { [0] = Currency.Copper, [1] = Currency.BindGold };

    public void Register(FeatureTable features)
    {
        On(features, CSGuildMsg.CS_GUILD_DONATE, Donate);
        On(features, CSGuildMsg.CS_GUILD_GET_JIAN_KANG_DU_GIF, GiveWages);
        On(features, CSGuildMsg.CS_GUILD_GET_WELFARE_INFO, static (player, guild, _) => Send(
            player, SCGuildMsg.SC_GUILD_WELFARE_INFO,
            guild.Level * (player.World.Tables.Get<GuildHealthDegreeData>().GetTpl()?.NeedGuildCapital ?? 0), guild.Gained));
        features.OnCommand("capital", "capital 20000     adds capital to the player's guild, and prosperity with it",
            static (player, words) =>
        {
            if (Of(player) is not { } guild)
                return "The player has no guild.";
            int amount = TemplateUtilTools.IntParse(words[0]);
            guild.Change(player.World, GuildNumType.GUILD_NUM_CAPITAL, amount);
            guild.Change(player.World, GuildNumType.GUILD_NUM_FANRONGDU, amount / 100);
            return $"{guild.Name} has {guild.Of(GuildNumType.GUILD_NUM_CAPITAL)} capital.";
        });
    }

    /// <summary>Adds a donation to the guild, and gives the member the contribution for it.</summary>
    internal static void AddDonation(Guild guild, Player giver, GuildDonateTpl donation, long time)
    {
        Purse.Gain(giver, donation.Contrib, Currency.Guild);
        if (giver.Traveller is null)
        {
            // Players have paid for it, so it may exceed the limit. The free donations of travellers may not.
            guild.AddBeyondLimit(giver.World, GuildNumType.GUILD_NUM_CAPITAL, donation.GuildDonate);
            guild.Gained += donation.GuildDonate;
        }
        else
        {
            guild.Change(giver.World, GuildNumType.GUILD_NUM_CAPITAL, donation.GuildDonate);
        }
        guild.Change(giver.World, GuildNumType.GUILD_NUM_FANRONGDU, ProsperityPerDonation);
        guild.FrozenBonus += donation.GuildDonate / CapitalPerBonusSilver;
        guild.Givers.Add(giver.Uid);
        guild.AddLogEntry(time, GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM, GuildLogNumType.GUILD_NUM_CHANGE_DONATE, giver.Name,
            GuildNumType.GUILD_NUM_CAPITAL, donation.GuildDonate);
    }

    /// <summary>The request contains only the cost, which is different for each kind of donation.</summary>
    private static void Donate(Player player, Guild guild, Request request)
    {
        int cost = request.Int();
        if (player.Get(ObjPropDefine.GuildDonateTimes, 0) > 0)
        {
            Refusals.Note(player, Refusals.EnoughToday);
            return;
        }
        if (player.World.Tables.Get<GuildDonateData>().GetAll().FirstOrDefault(row => row.Cost == cost) is not { } donation)
            return;
        Currency currency = s_currencies.GetValueOrDefault(donation.Type, Currency.TradeSilver);
        if (!Purse.Pay(player, currency, cost))
            return;
        AddDonation(guild, player, donation, player.World.UnixTime);
        player.Set(ObjPropDefine.GuildDonateTimes, 1);
        Send(player, SCGuildMsg.SC_GUILD_DONATE_RESULT, true);
    }

    /// <summary>The wages depend on the guild's health.</summary>
    private static void GiveWages(Player player, Guild guild, Request request)
    {
        int health = guild.Of(GuildNumType.GUILD_NUM_JIANKANDU);
        if (player.Get(ObjPropDefine.PropGuildWelfare, 0) > 0
            || player.World.Tables.Get<GuildHealthDegreeData>().GetTpl()?.Gifts
                .Select(GuildHealthDegreeData.ParseReward)
                .FirstOrDefault(row => row?.min <= health && health <= row.max) is not { } wages)
            return;
        string awards = string.Join(',', wages.ItemList);
        player.Set(ObjPropDefine.PropGuildWelfare, 1);
        Awards.Give(player, awards, "guild_letter_wages");
        Send(player, SCGuildMsg.SC_GUILD_JIAN_KANG_DU_GIT, awards);
    }
}
