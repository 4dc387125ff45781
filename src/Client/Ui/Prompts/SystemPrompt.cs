using Orrin.Engine;

namespace Orrin.Client.Ui;

/// <summary>Asks the player a question.</summary>
public sealed class SystemPrompt : PanelLogic
{
    /// <summary>Asks a question; the player answers it once, whatever becomes of the box.</summary>
    public static void ShowMsgBox(
        string? strTitle = null,
        string? strContent = null,
        PromptType.Style style = PromptType.Style.OK,
        PromptType.CallFunction? funOk = null,
        object? argsOk = null,
        PromptType.CallFunction? funCancel = null,
        object? argsCancel = null,
        string sureText = "",
        string cancelText = "",
        bool bSpaceCancel = true,
        int limitTimeToSure = 0,
        Action? limitTimeCallBack = null,
        int limitTimeToClose = 0) => Unbuilt.Here();

    /// <summary>Asks a question and ends when it is answered; the start's own window asks while it exists.</summary>
    /// <param name="onChoose">Hears the button's number.</param>
    public static IEnumerator<Wait?> WaitMessageBox(
        int buttonCount, string content, string confirmBtnString = "", string cancelBtnString = "", Action<int>? onChoose = null)
    {
        yield return null;
        Unbuilt.Here();
        onChoose?.Invoke(0);
    }
}
