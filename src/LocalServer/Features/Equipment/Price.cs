using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>What came of paying. The numbers are those that clients read.</summary>
internal enum Payment
{
    Done = 1,
    TooLittleMoney = 2,
    TooFewThings = 3,
}

/// <summary>Takes what something costs: all of it, or nothing.</summary>
internal static class Price
{
    /// <param name="items">Things out of the bag as "id:count,id:count".</param>
    public static Payment Pay(Player player, Currency currency, long amount, string items = "")
    {
        Dictionary<string, int> things = TemplateUtilTools.FormatKeyNumber(items, [','], [':']);
        if (things.Keys.FirstOrDefault(id => Bag.CountOf(player, id) < things[id]) is { } missing)
        {
            Refusals.NoteLack(player, missing);
            return Payment.TooFewThings;
        }
        if (!Purse.Pay(player, currency, amount))
            return Payment.TooLittleMoney;
        foreach (var (id, count) in things)
            Bag.TakeKind(player, id, count);
        return Payment.Done;
    }
}
