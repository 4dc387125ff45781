/*
 * Asks for an integer in a box that takes its turn in the queue of QuestionPanel. ShowIntInput
 * packs the limits and callbacks into a PromptType, and Show later fills the box from it. While
 * the player types, the field's text is copied into the question's inputParam, which the callbacks
 * parse when the base class answers.
 */
using System.Globalization;

namespace Orrin.Client.Ui;

/// <summary>Asks for a whole number.</summary>
public sealed class SystemInputPrompt : QuestionPanel<SystemInputPrompt>
{
    private const int DigitWidth = 20;

    private Text _txtTitle = null!;
    private Text _txtContent = null!;
    private InputField _input = null!;

    private sealed record Limits(int Digits, int Min, int Max);

    /// <summary>Asks for a number. The callbacks get the value of the field, or 0 if it is empty.</summary>
    /// <param name="LimiteNum">The maximum number of digits.</param>
    public static void ShowIntInput(
        string title,
        string content,
        int LimiteNum = 9,
        Action<int>? okCallback = null,
        Action<int>? cancelCallback = null,
        int minNum = int.MinValue,
        int maxNum = int.MaxValue)
    {
        // CANCEL_OK also decides what a click outside does: it calls the cancel callback.
        var question = PromptType.Take();
        (question.title, question.content, question.style) = (title, content, PromptType.Style.CANCEL_OK);
        // The limits travel with the question because it may wait behind others, while the box
        // itself is reused.
        question.okParam = new Limits(LimiteNum, minNum, maxNum);
        question.callback_ok = answer => okCallback?.Invoke(UtilTools.IntParse(answer.inputParam));
        question.callback_cancel = answer => cancelCallback?.Invoke(UtilTools.IntParse(answer.inputParam));
        Ask(question);
    }

    protected override void OnInit()
    {
        _txtTitle = Need<Text>("title");
        _txtContent = Need<Text>("content");
        _input = Need<InputField>("Root/Input");
        _input.Kind = FieldKind.Integer;
        // The minimum is applied only when editing ends. With 10 to 50, the 2 of 25 would
        // otherwise turn into 10 at once.
        _input.Ended.Add(ApplyLimits);
        _input.Changed.Add(text =>
        {
            // Between two questions there is none to store the text in.
            if (m_promptData == null)
                return;
            m_promptData.inputParam = text;
            if (m_promptData.okParam is Limits limits && UtilTools.IntParse(text) > limits.Max)
                ApplyLimits(text); // the player must see the value before confirming
        });
        BindButton(Need<Button>("sure"), Confirm);
        BindButton(Need<Button>("cancel"), Cancel);
        BindButton(Need<Button>("CloseBtn"), ClickOutside);
    }

    protected override void Show(PromptType question)
    {
        // The cast requires questions that ShowIntInput has made.
        var limits = (Limits)question.okParam!;
        _txtTitle.Content = question.title;
        _txtContent.Content = question.content;
        _input.Limit = limits.Digits;
        // The width follows the digit limit: 9 digits give 180.
        _input.Node.Area!.Width = limits.Digits * DigitWidth;
        // The field only reports changes.
        question.inputParam = _input.Text = HasRange(limits) ? limits.Min.ToString(CultureInfo.InvariantCulture) : "";
    }

    protected override Button FindEscapeButton() => Need<Button>("cancel");

    /// <summary>
    /// One bound that differs from its default is enough. Without a range, the field starts empty
    /// and nothing is corrected.
    /// </summary>
    private static bool HasRange(Limits limits) => limits.Min != int.MinValue || limits.Max != int.MaxValue;

    /// <summary>Limits the typed value to the range.</summary>
    private void ApplyLimits(string text)
    {
        if (m_promptData?.okParam is not Limits limits || !HasRange(limits))
            return;
        // With 10 to 50, 7 becomes 10 and 75 becomes 50. Math.Clamp throws if the maximum is below
        // the minimum, so the upper bound is raised to the minimum in that case.
        int value = UtilTools.IntParse(text, limits.Min), allowed = Math.Clamp(value, limits.Min, Math.Max(limits.Min, limits.Max));
        if (value != allowed)
            SystemText.ShowMsgTips(TextManager.GetUIString("SystemInputPrompt_OutLimite"), PromptType.Style.FAILED);
        _input.Text = allowed.ToString(CultureInfo.InvariantCulture);
    }
}
