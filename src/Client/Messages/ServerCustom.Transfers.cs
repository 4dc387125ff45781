using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>A question before the role is taken into a battle.</summary>
public static partial class ServerCustom
{
    private const string TransferTimer = "CampBattleTransferKey";
    private const int TransferSeconds = 10;

    /// <summary>
    /// Whether the question about a transfer is open. When the game itself closes the box, that counts as an answer, which mustn't be sent.
    /// </summary>
    private static bool s_asksTransfer;

    /// <summary>Asks the player whether he wants to join a battle. Without an answer in time, he stays where he is.</summary>
    private static void OnKingTransfer(int id, ValueList args, object? context)
    {
        int seconds = new MessageValues(args).Int() / 1000;
        EndTransfer();
        SystemPrompt.ShowMsgBox(
            TextManager.GetUIString("CampBattleTransferTitle"), TransferText(TransferSeconds), PromptType.Style.CANCEL_OK,
            funOk: _ => AnswerTransfer(1), funCancel: _ => AnswerTransfer(0), isNeeded: static () => s_asksTransfer);
        s_asksTransfer = true;
        TimerManager.AddTimerCount(TransferTimer, seconds, static (left, _) => CountTransfer(left));
    }

    private static void CountTransfer(int left)
    {
        if (left < 1)
            EndTransfer();
        else if (!SystemPrompt.IsAskingLasting) // it would stand in the box now
            UIManager.GetPanelScript<SystemPrompt>()?.UpdateLabelContent(TransferText(left));
    }

    private static string TransferText(int seconds) => TextManager.GetString("CampBattleTransfer", seconds);

    private static void EndTransfer()
    {
        s_asksTransfer = false;
        TimerManager.Destroy(TransferTimer);
    }

    private static void AnswerTransfer(int answer)
    {
        if (!s_asksTransfer)
            return;
        EndTransfer();
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CONFIRM_TRANSLATE, answer);
    }
}
