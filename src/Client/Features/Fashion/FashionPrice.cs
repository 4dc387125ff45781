using System.Globalization;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Fashion;

/// <summary>The price of a fashion or a skin: an amount of an item, or of a currency whose number is in place of the item.</summary>
public readonly record struct FashionPrice(string Item, int Count)
{
    /// <summary>The currency; copper if the price is in an item.</summary>
    public CapitalType Currency => (CapitalType)UtilTools.IntParse(Item);

    /// <summary>Reads the first of the entries "item:count,item:count"; null when there is none.</summary>
    public static FashionPrice? Parse(string? column) =>
        column?.Split(',')[0].Split(':') is [{ Length: > 0 } item, var count]
            ? new(item, int.TryParse(count, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? number : 0)
            : null;
}
