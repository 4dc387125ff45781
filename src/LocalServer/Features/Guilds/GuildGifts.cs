using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>What members give to their guild, and what it gives them each day.</summary>
internal sealed class GuildGifts : IFeature
{
    private const int Prosperity = 2;

    /// <summary>Of so much capital, one silver goes into the bonus.</summary>
    private const int CapitalForBonus = 20;

    /// <summary>The kinds of money in the table. Whatever is none of them counts as trade silver.</summary>
    private static readonly Dictionary<int, Currency> s_kinds = new() { [0] = Currency.Copper, [1] = Currency.BindGold };

    public void Register(FeatureTable features)
    {
        On(features, CSGuildMsg.CS_GUILD_DONATE, Donate);
        On(features, CSGuildMsg.CS_GUILD_GET_JIAN_KANG_DU_GIF, GiveWages);
        On(features, CSGuildMsg.CS_GUILD_GET_WELFARE_INFO, static (player, guild, _) => Tell(
            player, SCGuildMsg.SC_GUILD_WELFARE_INFO,
            guild.Level * (player.World.Tables.Get<GuildHealthDegreeData>().GetTpl()?.NeedGuildCapital ?? 0), guild.Gained));
        features.OnCommand("capital", "capital 20000     gives it to his guild, and prosperity with it", static (player, words) =>
        {
            if (Of(player) is not { } guild)
                return "He has no guild.";
            int amount = TemplateUtilTools.IntParse(words[0]);
            guild.Change(player.World, GuildNumType.GUILD_NUM_CAPITAL, amount);
            guild.Change(player.World, GuildNumType.GUILD_NUM_FANRONGDU, amount / 100);
            return $"{guild.Name} has {guild.Of(GuildNumType.GUILD_NUM_CAPITAL)} capital.";
        });
    }

    /// <summary>A gift has reached the guild, whoever has paid for it.</summary>
    internal static void Take(Guild guild, Player giver, GuildDonateTpl gift, long time)
    {
        Purse.Gain(giver, gift.Contrib, Currency.Guild);
        if (giver.Traveller is null)
        {
            // He has paid for it, so it counts in a full treasury, too. Travellers would fill it without end.
            guild.TakeAll(giver.World, GuildNumType.GUILD_NUM_CAPITAL, gift.GuildDonate);
            guild.Gained += gift.GuildDonate;
        }
        else
        {
            guild.Change(giver.World, GuildNumType.GUILD_NUM_CAPITAL, gift.GuildDonate);
        }
        guild.Change(giver.World, GuildNumType.GUILD_NUM_FANRONGDU, Prosperity);
        guild.FrozenBonus += gift.GuildDonate / CapitalForBonus;
        guild.Givers.Add(giver.Uid);
        guild.Note(time, GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM, GuildLogNumType.GUILD_NUM_CHANGE_DONATE, giver.Name,
            GuildNumType.GUILD_NUM_CAPITAL, gift.GuildDonate);
    }

    /// <summary>The request tells only how much, so no two kinds cost the same.</summary>
    private static void Donate(Player player, Guild guild, Request request)
    {
        int cost = request.Int();
        if (player.Get(ObjPropDefine.GuildDonateTimes, 0) > 0)
        {
            Refusals.Note(player, Refusals.EnoughToday);
            return;
        }
        if (player.World.Tables.Get<GuildDonateData>().GetAll().FirstOrDefault(row => row.Cost == cost) is not { } gift)
            return;
        Currency money = s_kinds.GetValueOrDefault(gift.Type, Currency.TradeSilver);
        if (!Purse.Pay(player, money, cost))
            return;
        Take(guild, player, gift, player.World.Seconds);
        player.Set(ObjPropDefine.GuildDonateTimes, 1);
        Tell(player, SCGuildMsg.SC_GUILD_DONATE_RESULT, true);
    }

    /// <summary>The healthier the guild, the more it gives.</summary>
    private static void GiveWages(Player player, Guild guild, Request request)
    {
        int health = guild.Of(GuildNumType.GUILD_NUM_JIANKANDU);
        if (player.Get(ObjPropDefine.PropGuildWelfare, 0) > 0
            || player.World.Tables.Get<GuildHealthDegreeData>().GetTpl()?.Gifts
                .Select(GuildHealthDegreeData.ParseReward)
                .FirstOrDefault(gift => gift?.min <= health && health <= gift.max) is not { } wages)
            return;
        string awards = string.Join(',', wages.ItemList);
        player.Set(ObjPropDefine.PropGuildWelfare, 1);
        Awards.Give(player, awards, "guild_letter_wages");
        Tell(player, SCGuildMsg.SC_GUILD_JIAN_KANG_DU_GIT, awards);
    }
}
