/*
 * Opens the prompts and the number pad with fixed sample arguments, one window for each stage.
 * Each stage overrides Open and leaves the work to the window's own entry point or to UIManager.
 * No callbacks are passed, so answers and typed values have no effect outside the windows.
 */
namespace Orrin.Client.Ui;

/// <summary>A countdown on the cancel button.</summary>
public sealed class CountDownPromptStage : PanelStage
{
    protected override void Open() => CountDownPrompt.ShowMsgBox(
        "An escort", "Mei Lan asks you to guard her tea on the way to the capital.", 20, style: PromptType.Style.CANCEL_OK);
}

/// <summary>A number from 10 to 50. Other values are limited to the range.</summary>
public sealed class SystemInputPromptStage : PanelStage
{
    /// <summary>
    /// Nine digits fit into the field although the maximum has two, so a value such as 75 can be
    /// typed and is then cut to 50.
    /// </summary>
    protected override void Open() => SystemInputPrompt.ShowIntInput(
        "Donate silver", "How much do you give to the guild? From 10 to 50.", LimiteNum: 9, minNum: 10, maxNum: 50);
}

public sealed class NumInputPanelStage : PanelStage
{
    /// <summary>
    /// Without an action, the pad only displays the value: typing 1, 2, 3 shows 1, 12 and then 99,
    /// and confirming 0 closes it without the hint about the minimum.
    /// </summary>
    protected override void Open() => NumInputPanel.ShowInputPanel(1, 99, null);
}

public sealed class SystemHintPromptStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<SystemHintPrompt>(true, "the Bamboo Mountain");
}

public sealed class SystemTipsStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<SystemTips>(true, "Forging",
        "Strengthen what you wear with ore of its level.\\nFrom level 10 a failure takes one level away, unless you add a talisman.\\n\\n"
        + "Levels move to another piece for half of their price.");
}
