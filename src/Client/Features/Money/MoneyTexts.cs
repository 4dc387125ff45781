using System.Globalization;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Money;

/// <summary>Texts in windows that tell how much money the player has.</summary>
public static class MoneyTexts
{
    /// <summary>
    /// Shows how much the player has of a currency, now and after each change. A window may ask for it whenever it opens.
    /// </summary>
    public static void ShowOwned(this Text text, CapitalType currency)
    {
        if (ObjectManager.mRole?.Get<Purse>().moneyData is not { } money)
            return;
        money.Amounts(currency).Add(text, text.ShowAmount);
        text.ShowAmount(money.GetMoneyValueByType(currency));
    }

    /// <summary>Shows a sum whole, however great it is. As a listener it counts once for each text.</summary>
    public static void ShowAmount(this Text text, long amount) =>
        (text.Shrinks, text.Content) = (true, amount.ToString("N0", CultureInfo.InvariantCulture));
}
