/*
 * Puts a quiz question to the player and sends the chosen answer or the refusal to the server.
 * SetAnswerInfo fills the window for one question and resets the choice; the toggles then write to
 * _answer, which Confirm sends along with the type and question stored at the start. Both Confirm
 * and Forgive let the escort move on without waiting for a reply, but only Forgive closes the
 * window itself.
 */
using Orrin.Client.Messages;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>A question with four answers. It can have a time limit.</summary>
public sealed class AnswerPanel : PanelLogic
{
    private static readonly string[] s_options = ["A", "B", "C", "D"];

    private Answer_FunctionTypes _currentType;
    private int _currentQuestion;
    /// <summary>
    /// The text key of the chosen answer, not its letter; empty until the player picks one.
    /// </summary>
    private string _answer = "";

    /// <param name="time">Seconds for the answer; 0 for no limit.</param>
    public void SetAnswerInfo(int type, int question, int time)
    {
        (_currentType, _currentQuestion, _answer) = ((Answer_FunctionTypes)type, question, "");
        if (TemplateManager.GetTemplateData<AnswerData>()?.Find(question) is not { } row)
        {
            LogSystem.LogError($"Question {question} has no row");
            HideSelf();
            return;
        }
        Need("Increase").Active = _currentType == Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT;
        BindText(Need<Text>("Question"), AnswerManager.GetAnswerString(row.question), translate: false);
        foreach (var (option, key) in s_options.Zip([row.answer_a, row.answer_b, row.answer_c, row.answer_d]))
        {
            var toggle = Need($"Toggle{option}").GetComponent<Toggle>()!;
            // An empty handler is bound during the reset, so that clearing the toggle does not run
            // the handler of the previous question.
            BindToggle(toggle, static _ => { });
            toggle.IsOn = false;
            BindText(toggle.Node.FindBelow("Words")!.GetComponent<Text>(), AnswerManager.GetAnswerString(key), translate: false);
            // Reacts only to switching on: a new choice replaces the key, and the toggle that goes
            // off does not erase it.
            BindToggle(toggle, isOn =>
            {
                if (isOn)
                    _answer = key;
            });
        }
        Need("Time").Active = time > 0;
        if (time > 0)
            CountDown.Start(Need<Text>("Time"), time, static left => $"({left})");
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("ConfirmBtn"), Confirm, coolTime: 1);
        BindButton("CancelBtn", () => SystemPrompt.ShowMsgBox("SystemPrompt_UI00031", TextManager.GetUIString("AnswerPanel_Forgive"),
            PromptType.Style.CANCEL_OK, _ => Forgive(), owner: this));
    }

    protected override Button FindEnterButton() => Need<Button>("ConfirmBtn");

    private static void ContinueEscort() => ObjectManager.mRole?.Get<Escorts>().continue_to_escort();

    /// <summary>Sends the answer. The server closes the window, unless the player can try again.</summary>
    private void Confirm()
    {
        // Without a choice nothing is sent, and the window stays open.
        if (_answer.Length == 0)
            return;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ANSWER,
            (int)Answer_S2C_SubMsg.ANSWER_C2S_SUBMSG_START, (int)_currentType, _currentQuestion, _answer);
        ContinueEscort();
    }

    private void Forgive()
    {
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, (int)Answer_S2C_SubMsg.ANSWER_C2S_SUBMSG_STOP, (int)_currentType);
        // Giving up allows no second try, so the window need not wait for the server.
        HideSelf();
        ContinueEscort();
    }
}
