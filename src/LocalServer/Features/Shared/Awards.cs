using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Gives awards, written as a list of items and money: "Item1010001:5,CapitalCopper:100".</summary>
public static class Awards
{
    /// <summary>
    /// Gives an award that the player has earned. If the player is offline or the bags have no room for all of it, it is sent as a letter.
    /// </summary>
    /// <param name="title">The key of the letter's title, which says what the award is for.</param>
    public static void Give(Player player, string awards, string title)
    {
        if (!player.IsOnline || !TryGive(player, awards, "sys_bag_full_letter"))
            Letters.Send(player, title, awards: awards);
    }

    /// <summary>Gives the whole award, or nothing if there isn't room for all of it.</summary>
    /// <param name="notice">The text for a player without enough room; null shows none.</param>
    public static bool TryGive(Player player, string awards, string? notice = Bag.FullText)
    {
        if (!Bag.CanGive(player, awards, notice: notice))
            return false;
        Bag.Give(player, awards);
        return true;
    }

    /// <summary>The same for a row of the table "Award", which can also give experience.</summary>
    public static bool TryGive(Player player, Award award)
    {
        if (!TryGive(player, ToList(award)))
            return false;
        Experience.Gain(player, award.Exp);
        return true;
    }

    /// <summary>The money and items of a row, written as a list, without what only guild quests give.</summary>
    public static string ToList(Award award)
    {
        (string Name, int Amount)[] currencies =
        [
            ("CapitalCopper", award.CapitalCopper), ("CapitalSilver", award.CapitalSilver), ("CapitalSmelt", award.CapitalSmelt),
            ("CapitalExploit", award.CapitalHonor),
        ];
        return string.Join(',', currencies.Where(static currency => currency.Amount != 0)
            .Select(static currency => $"{currency.Name}:{currency.Amount}")
            .Append(award.ItemList).Where(static part => part.Length > 0));
    }

    /// <summary>Multiplies all amounts of a list. For 0, the result is empty.</summary>
    public static string Multiply(string awards, int times) => times < 1 ? "" :
        string.Join(',', TemplateUtilTools.FormatKeyNumber(awards, [','], [':']).Select(entry => $"{entry.Key}:{entry.Value * times}"));

    /// <summary>Splits a list into its money, by currency, and a list of its items.</summary>
    internal static (Dictionary<string, int> Money, string Items) Split(string awards)
    {
        ILookup<bool, KeyValuePair<string, int>> all = TemplateUtilTools.FormatKeyNumber(awards, [','], [':'])
            .ToLookup(static entry => Purse.CurrencyNamed(entry.Key) is not null);
        return (new(all[true]), string.Join(',', all[false].Select(static item => $"{item.Key}:{item.Value}")));
    }
}
