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

    /// <summary>Asks for a number; each answer hears what is in the field, 0 when it is empty.</summary>
    /// <param name="LimiteNum">Most digits.</param>
    public static void ShowIntInput(
        string title,
        string content,
        int LimiteNum = 9,
        Action<int>? okCallback = null,
        Action<int>? cancelCallback = null,
        int minNum = int.MinValue,
        int maxNum = int.MaxValue)
    {
        var question = PromptType.Take();
        (question.title, question.content, question.style) = (title, content, PromptType.Style.CANCEL_OK);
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
        _input.Ended.Add(Check);
        _input.Changed.Add(text =>
        {
            if (m_promptData == null)
                return;
            m_promptData.inputParam = text;
            if (m_promptData.okParam is Limits limits && UtilTools.IntParse(text) > limits.Max)
                Check(text); // he sees what he agrees to
        });
        BindButton(Need<Button>("sure"), Sure);
        BindButton(Need<Button>("cancel"), Cancel);
        BindButton(Need<Button>("CloseBtn"), Beside);
    }

    protected override void Show(PromptType question)
    {
        var limits = (Limits)question.okParam!;
        _txtTitle.Content = question.title;
        _txtContent.Content = question.content;
        _input.Limit = limits.Digits;
        _input.Node.Area!.Width = limits.Digits * DigitWidth;
        // The field tells only of changes.
        question.inputParam = _input.Text = HasRange(limits) ? limits.Min.ToString(CultureInfo.InvariantCulture) : "";
    }

    protected override Button FindEscapeButton() => Need<Button>("cancel");

    private static bool HasRange(Limits limits) => limits.Min != int.MinValue || limits.Max != int.MaxValue;

    /// <summary>Brings what was typed back into the range.</summary>
    private void Check(string text)
    {
        if (m_promptData?.okParam is not Limits limits || !HasRange(limits))
            return;
        int value = UtilTools.IntParse(text, limits.Min), allowed = Math.Clamp(value, limits.Min, Math.Max(limits.Min, limits.Max));
        if (value != allowed)
            SystemText.ShowMsgTips(TextManager.GetUIString("SystemInputPrompt_OutLimite"), PromptType.Style.FAILED);
        _input.Text = allowed.ToString(CultureInfo.InvariantCulture);
    }
}
