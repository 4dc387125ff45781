/*
 * Asks a question with a title, a text and up to two answers. ShowMsgBox packs its arguments into
 * a PromptType and hands it to Ask, while Show fills the controls that OnInit has looked up. For
 * the style CANCEL_OK, Show also starts a countdown, whose ticks end in a refusal. That timer is
 * registered under panelName, so Show and OnClose both stop it by this name.
 */
namespace Orrin.Client.Ui;

/// <summary>Asks a question. If it has a cancel button, it counts as refused when its time is over.</summary>
public sealed class CountDownPrompt : QuestionPanel<CountDownPrompt>
{
    private Text _labTitle = null!;
    private Text _labContent = null!;
    private Text _countDownText = null!;
    private Button _btnCancel = null!;

    /// <param name="countDownTime">In seconds. Only used if there is a cancel button.</param>
    /// <param name="enemyname">Not shown.</param>
    public static void ShowMsgBox(
        string? strTitle,
        string? strContent,
        int countDownTime,
        string? enemyname = null,
        PromptType.Style style = PromptType.Style.OK,
        PromptType.CallFunction? funOk = null,
        object? argsOk = null,
        PromptType.CallFunction? funCancel = null,
        object? argsCancel = null)
    {
        var question = PromptType.Take();
        question.top = false;
        (question.title, question.content, question.style) = (strTitle ?? "", strContent ?? "", style);
        (question.callback_ok, question.okParam) = (funOk, argsOk);
        (question.callback_cancel, question.cancelParam) = (funCancel, argsCancel);
        question.countDownTime = countDownTime;
        Ask(question);
    }

    protected override void OnInit()
    {
        _labTitle = Need<Text>("title");
        _labContent = Need<Text>("content");
        _countDownText = Need<Text>("CancelText");
        _btnCancel = Need<Button>("cancel");
        BindButton(Need<Button>("sure"), Confirm);
        BindButton(_btnCancel, Cancel);
        // Bound whatever the style is, so this button leads to Cancel even while the cancel button
        // is hidden.
        BindButton(Need<Button>("CloseBtn"), Cancel);
    }

    protected override void Show(PromptType question)
    {
        // A countdown left from the previous question would otherwise go on and refuse this one,
        // even if this one has no cancel button.
        TimerManager.Destroy(panelName);
        _labTitle.Content = question.title;
        _labContent.Content = question.content;
        _btnCancel.Node.Active = question.style == PromptType.Style.CANCEL_OK;
        if (_btnCancel.Node.Active)
            TimerManager.AddTimerCount(panelName, question.countDownTime, (remaining, _) => UpdateCountDown(remaining));
    }

    protected override void OnClose(bool forceClose)
    {
        // Stopped here too, so that no later tick calls Finish for a closed window.
        TimerManager.Destroy(panelName);
        base.OnClose(forceClose);
    }

    private void UpdateCountDown(int remaining)
    {
        _countDownText.Content = $"{TextManager.GetString("UI_Common_Cancel")} ({remaining})";
        // With 1 remaining the label ends in "(1)" and the question stays; with 0 it is refused.
        if (remaining < 1)
            Finish(Refuse);
    }
}
