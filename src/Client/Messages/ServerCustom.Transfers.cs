using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Asks the player before the role is transferred to a battle.</summary>
public static partial class ServerCustom
{
    private const string TransferTimer = "CampBattleTransferKey";

    /// <summary>Identifies the open question. If another transfer replaces it, the box reports a refusal, which mustn't be sent.</summary>
    private static object? s_transferQuestion;

    /// <summary>Asks the player whether to join a battle. When the time is over, the question closes and nothing is sent.</summary>
    private static void OnKingTransfer(int id, ValueList args, object? context)
    {
        int seconds = new MessageValues(args).Int() / 1000;
        var question = s_transferQuestion = new();
        SystemPrompt.ShowMsgBox(
            TextManager.GetUIString("CampBattleTransferTitle"), TransferText(seconds), PromptType.Style.CANCEL_OK,
            funOk: _ => AnswerTransfer(question, 1), argsOk: question, funCancel: _ => AnswerTransfer(question, 0),
            isNeeded: () => s_transferQuestion == question);
        TimerManager.AddTimerCount(TransferTimer, seconds, static (remaining, _) => UpdateTransferCountdown(remaining));
    }

    private static void UpdateTransferCountdown(int remaining)
    {
        if (remaining < 1)
            EndTransferQuestion();
        else if (s_transferQuestion is { } question && UIManager.GetPanelScript<SystemPrompt>() is { } box && box.Shows(question))
            box.UpdateLabelContent(TransferText(remaining));
    }

    private static string TransferText(int seconds) => TextManager.GetString("CampBattleTransfer", seconds);

    private static void EndTransferQuestion()
    {
        s_transferQuestion = null;
        TimerManager.Destroy(TransferTimer);
    }

    private static void AnswerTransfer(object question, int answer)
    {
        if (s_transferQuestion != question)
            return;
        EndTransferQuestion();
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CONFIRM_TRANSLATE, answer);
    }
}
