using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>The result of a payment. Clients use the same values.</summary>
internal enum Payment
{
    Done = 1,
    TooLittleMoney = 2,
    TooFewItems = 3,
}

/// <summary>Takes the whole price, or nothing if the player can't pay all of it.</summary>
internal static class Price
{
    /// <param name="items">Items from the bag as "id:count,id:count".</param>
    public static Payment Pay(Player player, Currency currency, long amount, string items = "")
    {
        Dictionary<string, int> counts = TemplateUtilTools.FormatKeyNumber(items, [','], [':']);
        if (counts.Keys.FirstOrDefault(id => Bag.CountOf(player, id) < counts[id]) is { } missing)
        {
            Refusals.NoteMissingItem(player, missing);
            return Payment.TooFewItems;
        }
        if (!Purse.Pay(player, currency, amount))
            return Payment.TooLittleMoney;
        foreach (var (id, count) in counts)
            Bag.TakeItems(player, id, count);
        return Payment.Done;
    }
}
