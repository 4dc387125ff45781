using System.Globalization;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Money;

/// <summary>Texts in windows that show the player's money.</summary>
public static class MoneyTexts
{
    /// <summary>Shows the player's amount of a currency, now and after each change. A window may call this each time it opens.</summary>
    public static void ShowOwned(this Text text, CapitalType currency)
    {
        if (ObjectManager.mRole?.Get<Purse>().moneyData is not { } money)
            return;
        money.Amounts(currency).Add(text, text.ShowAmount);
        text.ShowAmount(money.GetMoneyValueByType(currency));
    }

    /// <summary>Shows all digits of an amount, in a smaller font if necessary.</summary>
    public static void ShowAmount(this Text text, long amount) =>
        (text.Shrinks, text.Content) = (true, amount.ToString("N0", CultureInfo.InvariantCulture));
}
