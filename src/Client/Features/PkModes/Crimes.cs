/*
 * Leads the player through three prompts: an offer, a count, and a final confirmation with the
 * total price. Only the last one sends anything, a custom message with the count, and no crime
 * value is changed here. Price and CrimeValue are read anew at each step, so they follow the scene
 * and the role.
 */
using Orrin.Client.Features.Shop;
using Orrin.Client.Messages;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.PkModes;

/// <summary>Lets the player pay to lower the role's crime value.</summary>
public static class Crimes
{
    private const int LowerCrimeMessage = 1;

    private const int JailPriceFactor = 2;

    /// <summary>
    /// The price of one point, doubled in jail: a configured 50 becomes 100 there.
    /// </summary>
    private static int Price => GameConfigManager.GetIntVal("DecreaseCrimeVal") * (GameSceneManager.bInJailScene() ? JailPriceFactor : 1);

    private static int CrimeValue => ObjectManager.mRole?.criminalValue ?? 0;

    /// <summary>Asks the player whether to pay for a lower crime value.</summary>
    public static void Offer()
    {
        string title = TextManager.GetUIString("DecreaseCrimeTitle")!;
        SystemPrompt.ShowMsgBox(title, TextManager.GetString("DecreaseCrime"), PromptType.Style.CANCEL_OK,
            static _ => PurchasePromptPanel.Ask(
                TextManager.GetUIString("CrimeDesc")!, Price, 1, int.MaxValue, PurchasePromptPanel.PurchaseT.Criminal, ConfirmCallBack),
            sureText: title);
    }

    private static void ConfirmCallBack(int count)
    {
        // The prompt is given int.MaxValue and not the crime value, so the count is checked here:
        // with a crime value of 5, a count of 6 is refused.
        if (CrimeValue == 0 || count > CrimeValue)
            SystemText.ShowMsgTips(
                TextManager.GetUIString(CrimeValue == 0 ? "CrimeValueNotEnough" : "InvalidCrimeValue")!, PromptType.Style.FAILED);
        else
            SystemPrompt.ShowMsgBox("", UtilTools.FormatWith(TextManager.GetUIString("DecreaseCrimeTip"), count * Price, count), funOk: _ =>
            {
                // The value may have changed while the question was open.
                if (CrimeValue > 0)
                    GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, LowerCrimeMessage, count);
            });
    }
}
