namespace Orrin.Client.Ui;

/// <summary>A question with two answers and a countdown on one of them. Each answer asks the next question.</summary>
public sealed class SystemPromptStage : PanelStage
{
    protected override void Open() => Ask(1);

    private static void Ask(int number) => SystemPrompt.ShowMsgBox(
        "Leave the valley?",
        "The ferry crosses the river at dusk. If you go now, the escort loses its cargo and half of the reward.",
        number % 2 == 1 ? PromptType.Style.CANCEL_OK : PromptType.Style.InputStr,
        funOk: _ => Ask(number + 1),
        funCancel: _ => Ask(number + 1),
        limitTimeToClose: 30);
}

/// <summary>Questions of two players. The second one waits while the first one is shown.</summary>
public sealed class PlayerQuestionStage : PanelStage
{
    protected override void Open()
    {
        foreach (string player in (string[])["Mei Lan", "Old Qiu"])
            SystemPrompt.ShowPlayerQuestion($"friend {player}", $"{player} would like to be your friend.", static () => { },
                static () => { });
    }
}
