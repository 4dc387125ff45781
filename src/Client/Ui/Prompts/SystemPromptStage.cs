namespace Orrin.Client.Ui;

/// <summary>A question with two answers, one of which runs out; each answer asks the next question.</summary>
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
