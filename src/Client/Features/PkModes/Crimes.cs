using Orrin.Client.Features.Shop;
using Orrin.Client.Messages;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.PkModes;

/// <summary>Lets a role buy itself free of what it has done.</summary>
public static class Crimes
{
    private const int LowerGuilt = 1;

    private const int DearerInJail = 2;

    private static int Price => GameConfigManager.GetIntVal("DecreaseCrimeVal") * (GameSceneManager.bInJailScene() ? DearerInJail : 1);

    private static int Guilt => ObjectManager.mRole?.criminalValue ?? 0;

    /// <summary>Somebody offers it to the player.</summary>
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
        if (Guilt == 0 || count > Guilt)
            SystemText.ShowMsgTips(
                TextManager.GetUIString(Guilt == 0 ? "CrimeValueNotEnough" : "InvalidCrimeValue")!, PromptType.Style.FAILED);
        else
            SystemPrompt.ShowMsgBox("", UtilTools.FormatWith(TextManager.GetUIString("DecreaseCrimeTip"), count * Price, count), funOk: _ =>
            {
                // It may have changed while he thought about it.
                if (Guilt > 0)
                    GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, LowerGuilt, count);
            });
    }
}
