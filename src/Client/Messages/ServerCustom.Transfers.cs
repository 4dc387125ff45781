using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Asks the player before the role is transferred to a battle.</summary>
public static partial class ServerCustom
{
    private const string TransferTimer = "CampBattleTransferKey";

    /// <summary>
    /// Whether the question about a transfer is open. When the game itself closes the box, that counts as an answer, which mustn't be sent.
    /// </summary>
    private static bool s_isAskingTransfer;

    /// <summary>Asks the player whether to join a battle. When the time is over, the question closes and nothing is sent.</summary>
    private static void OnKingTransfer(int id, ValueList args, object? context)
    {
        int seconds = new MessageValues(args).Int() / 1000;
        EndTransferQuestion();
        SystemPrompt.ShowMsgBox(
            TextManager.GetUIString("CampBattleTransferTitle"), TransferText(seconds), PromptType.Style.CANCEL_OK,
            funOk: _ => AnswerTransfer(1), funCancel: _ => AnswerTransfer(0), isNeeded: static () => s_isAskingTransfer);
        s_isAskingTransfer = true;
        TimerManager.AddTimerCount(TransferTimer, seconds, static (remaining, _) => UpdateTransferCountdown(remaining));
    }

    private static void UpdateTransferCountdown(int remaining)
    {
        if (remaining < 1)
            EndTransferQuestion();
        else if (!SystemPrompt.IsAskingLasting) // another question is in the box
            UIManager.GetPanelScript<SystemPrompt>()?.UpdateLabelContent(TransferText(remaining));
    }

    private static string TransferText(int seconds) => TextManager.GetString("CampBattleTransfer", seconds);

    private static void EndTransferQuestion()
    {
        s_isAskingTransfer = false;
        TimerManager.Destroy(TransferTimer);
    }

    private static void AnswerTransfer(int answer)
    {
        if (!s_isAskingTransfer)
            return;
        EndTransferQuestion();
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CONFIRM_TRANSLATE, answer);
    }
}
