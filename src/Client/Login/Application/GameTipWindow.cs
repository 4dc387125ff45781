/*
 * Turns the login's tip calls into SystemPrompt boxes and UIManager loading panels. Text keys are
 * translated first if the style asks for it. Then the flags or the button list decide between one
 * button and two, and the pressed one is reported to the handler as its flag. Loading panels are
 * told apart by a running id, which the caller keeps to hide its own.
 */
namespace Orrin.Client.Login;

/// <summary>Shows the login's messages with the game's own windows.</summary>
public sealed class GameTipWindow : IGameTipWindow
{
    /// <summary>
    /// Must match the start of PropmtTipText.PROPMT_TIP_ERR_CODE, or errors without a text lose
    /// their number.
    /// </summary>
    private const string CodePrefix = "TipErrorCode_";
    private const string UnknownErrorKey = "TipErrorCode";

    private int _nextId;

    /// <summary>
    /// The pairs of buttons: the one that confirms, the one that cancels, and their labels. Empty labels are the default ones.
    /// </summary>
    private static readonly (EmTipFlag Confirm, EmTipFlag Cancel, string SureText, string CancelText)[] s_pairs =
    [
        (EmTipFlag.EM_TIP_FLAG_OK, EmTipFlag.EM_TIP_FLAG_CANCEL, "", ""),
        (EmTipFlag.EM_TIP_FLAG_YES, EmTipFlag.EM_TIP_FLAG_NO, "", ""),
        (EmTipFlag.EM_TIP_FLAG_RETRY, EmTipFlag.EM_TIP_FLAG_ABORT, "Login_TryAgain", "Login_GoBack"),
    ];

    public void ShowMessageTip(string title, string content, EmTipFlag nFlag, EmTipStyle style) =>
        ShowMessageBox(title, content, nFlag, null, style);

    public void ShowMessageBox(string title, string content, EmTipFlag nFlag, Action<EmTipFlag>? handler, EmTipStyle style)
    {
        Translate(ref title, ref content, style);
        // A single flag is a defined value; a combination such as OK | CANCEL (48) isn't, and goes
        // on to the pairs.
        if (Enum.IsDefined(nFlag))
        {
            SystemPrompt.ShowMsgBox(title, content, PromptType.Style.OK, _ => handler?.Invoke(nFlag), isLasting: handler != null);
            return;
        }

        // Without a match, Array.Find returns a default tuple, whose Confirm of 0 leads to the
        // exception, as for YES | CANCEL.
        var (confirm, cancel, sureText, cancelText) = Array.Find(s_pairs, pair => nFlag.HasFlag(pair.Confirm | pair.Cancel));
        if (confirm == 0)
            throw new ArgumentException("don't support tip flag", nameof(nFlag));
        SystemPrompt.ShowMsgBox(
            title, content, PromptType.Style.CANCEL_OK, _ => handler?.Invoke(confirm), funCancel: _ => handler?.Invoke(cancel),
            sureText: sureText, cancelText: cancelText, bSpaceCancel: false, isLasting: true);
    }

    /// <summary>
    /// The first button confirms, the second cancels. Their IDs are read on the press, so the list
    /// must stay unchanged until then.
    /// </summary>
    public void ShowMessageBoxEx(string title, string content, IReadOnlyList<TipBtnInfo> btns, Action<EmTipFlag>? handler, EmTipStyle style)
    {
        Translate(ref title, ref content, style);
        if (btns.Count == 1)
            SystemPrompt.ShowMsgBox(title, content, PromptType.Style.OK, _ => handler?.Invoke(btns[0].ID),
                sureText: btns[0].BtnText ?? "", isLasting: true);
        else
            SystemPrompt.ShowMsgBox(
                title, content, PromptType.Style.CANCEL_OK, _ => handler?.Invoke(btns[0].ID), funCancel: _ => handler?.Invoke(btns[1].ID),
                sureText: btns[0].BtnText ?? "", cancelText: btns[1].BtnText ?? "", bSpaceCancel: false, isLasting: true);
    }

    public int ShowLoadding(string strMsg, bool bTranslateText, EmTipStyle style)
    {
        int id = _nextId++;
        // Tuples compare by value, so HideLoadding can name the same owner with a new one.
        UIManager.OpenUILoadingPanel(bTranslateText ? TextManager.GetString(strMsg) : strMsg, owner: (this, id));
        return id;
    }

    public void HideLoadding(int nLoadingId)
    {
        // Callers hold −1 while they have no panel, and may pass it here.
        if (nLoadingId >= 0)
            UIManager.HideUILoadingPanel(owner: (this, nLoadingId));
    }

    private static void Translate(ref string title, ref string content, EmTipStyle style)
    {
        if (!style.HasFlag(EmTipStyle.EM_TIP_STYLE_TEXT))
            return;
        title = TextManager.GetString(title);
        string text = TextManager.GetString(content);
        // An unchanged result counts as a missing text: TipErrorCode_17 then gives the general
        // message followed by (17).
        if (text == content)
            text = TextManager.GetString(UnknownErrorKey)
                + (content.StartsWith(CodePrefix, StringComparison.Ordinal) ? $" ({content[CodePrefix.Length..]})" : "");
        content = text;
    }
}
