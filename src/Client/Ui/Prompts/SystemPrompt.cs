using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Engine.Platform;

namespace Orrin.Client.Ui;

/// <summary>Asks the player a question.</summary>
public sealed class SystemPrompt : QuestionPanel<SystemPrompt>
{
    private const string CountDownTimer = "SystemPromptCountDown";
    private const string ButtonTimer = "SyspromtClose";

    /// <summary>So many seconds another player waits for an answer, and what can wait longer is shown.</summary>
    internal const double Patience = 60;

    /// <summary>The title of those that have none; like that of the login it would only say that this is a message.</summary>
    private const string Untitled = "SystemPrompt_UI00031";

    /// <summary>As offers do, what other players ask lies at the right edge, and leaves the role in the player's hand.</summary>
    private static readonly System.Numerics.Vector2 s_edge = new(-12, 10);
    private const float WidthAside = 344;
    private const float ButtonAside = 124;

    private float _width;
    private float _buttonWidth;
    private bool _isAside;
    private Text _labTitle = null!;
    private Text _labContent = null!;
    private Text _labCountDown = null!;
    private Text _sureText = null!;
    private Text _cancelText = null!;
    private InputField _inputField = null!;
    private Toggle _tempBagSaveToggle = null!;
    private Button _btnCancel = null!;

    /// <summary>Asks a question, in place of the one that shows.</summary>
    /// <param name="strTitle">Like the labels a text or the key of one; empty ones are the usual.</param>
    /// <param name="bSpaceCancel">A press beside the box answers too.</param>
    /// <param name="limitTimeToSure">After so many seconds the box goes by itself; only
    /// <paramref name="limitTimeCallBack"/> hears of it.</param>
    /// <param name="limitTimeToClose">The same, counted on the other button.</param>
    /// <param name="countDownTime">So many seconds run below the question, and at their end it goes.</param>
    /// <param name="isLasting">About the connection or the end of the game: nothing but its own buttons takes it away.</param>
    /// <param name="owner">The window that asks: the question goes with it.</param>
    /// <param name="isNeeded">Without an owner: once this is false, the question goes.</param>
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
        int limitTimeToClose = 0,
        int countDownTime = 0,
        bool isLasting = false,
        PanelLogic? owner = null,
        Func<bool>? isNeeded = null)
    {
        var question = PromptType.Take();
        question.top = false;
        question.title = string.IsNullOrEmpty(strTitle) ? Untitled : strTitle;
        question.content = strContent ?? "";
        question.style = style;
        question.isSaveTip = question.content == TextManager.GetUIString("TempKnapsackPanel_MoveTipText01");
        (question.callback_ok, question.okParam, question.sureText) = (funOk, argsOk, sureText);
        (question.callback_cancel, question.cancelParam, question.cancelText) = (funCancel, argsCancel, cancelText);
        (question.limitTimeToSure, question.limitTimeToClose, question.limitTimeCallBack) =
            (limitTimeToSure, limitTimeToClose, limitTimeCallBack);
        (question.countDownTime, question.bSpaceCancel, question.isLasting) = (countDownTime, bSpaceCancel, isLasting);
        question.isNeeded = owner != null ? () => owner != null && owner.IsShow() : isNeeded;
        Ask(question);
    }

    /// <summary>
    /// Asks what another player wants to know, or whether the player comes along to what goes on elsewhere, as soon as he has time for it.
    /// It counts as refused once it has shown for a minute, or when nobody waits for the answer any more, whether the player has seen it or
    /// not.
    /// </summary>
    /// <param name="isUrgent">It comes also into a fight or over a window.</param>
    /// <param name="patience">So many seconds somebody waits: other players a minute, a battle as long as it can be joined.</param>
    /// <param name="isNeeded">Once this is false, the question goes. A door doesn't end it.</param>
    /// <param name="matter">What it is about and who asks, as "team Sera Wren": by this it can be withdrawn. Who asks twice is
    /// asked about once.</param>
    public static void AskFor(string matter, string content, Action accept, Action? refuse = null, string title = "", string sureText = "",
        string cancelText = "", bool isUrgent = false,
        double patience = Patience, Func<bool>? isNeeded = null)
    {
        var question = PromptType.Take();
        question.top = false;
        (question.title, question.content, question.style) = (title.Length == 0 ? Untitled : title, content, PromptType.Style.CANCEL_OK);
        (question.callback_ok, question.sureText) = (_ => accept(), sureText);
        (question.callback_cancel, question.cancelText) = (_ => refuse?.Invoke(), cancelText);
        (question.end, question.isUrgent, question.isNeeded) = (World.Current.Clock.RealTime + patience, isUrgent, isNeeded);
        AskInTurn(matter, question);
    }

    /// <summary>
    /// Says or offers something for which the player hasn't asked. It waits for peace like the questions of others,
    /// however long that takes.
    /// </summary>
    /// <param name="accept">Without it there is nothing but to take notice.</param>
    /// <param name="seconds">For how long it shows, if it isn't answered; 0 for a minute, like the others.</param>
    /// <param name="isNeeded">Once this is false, it goes, as where it only makes sense in one place.</param>
    public static void Offer(string content, Action? accept = null, string sureText = "", string cancelText = "", int seconds = 0,
        Func<bool>? isNeeded = null)
    {
        var question = PromptType.Take();
        question.top = false;
        (question.title, question.content, question.style) =
            (Untitled, content, accept == null ? PromptType.Style.OK : PromptType.Style.CANCEL_OK);
        (question.callback_ok, question.sureText, question.cancelText) = (_ => accept?.Invoke(), sureText, cancelText);
        (question.end, question.limitTimeToClose, question.isNeeded) = (double.PositiveInfinity, seconds, isNeeded);
        AskInTurn(content, question);
    }

    /// <summary>Asks a question and ends when it is answered. The start's own window asks while it exists.</summary>
    /// <param name="buttonCount">1 leaves nothing but to confirm.</param>
    /// <param name="onChoose">Hears 0 for the first button and 1 for the second, or when the question went unanswered.</param>
    public static IEnumerator<Wait?> WaitMessageBox(
        int buttonCount, string content, string confirmBtnString = "", string cancelBtnString = "", Action<int>? onChoose = null)
    {
        int choice = -1;
        if (Instance.Get<GuideUI>().OrNull() is { } launcher)
        {
            launcher.ShowMsgBox(buttonCount, content, confirmBtnString, cancelBtnString, () => choice = 0, () => choice = 1);
            while (choice < 0 && launcher != null)
                yield return null;
        }
        else
        {
            var question = PromptType.Take();
            question.top = false;
            question.title = Untitled;
            question.content = content;
            question.style = buttonCount == 1 ? PromptType.Style.OK : PromptType.Style.CANCEL_OK;
            question.bSpaceCancel = true;
            (question.sureText, question.cancelText) = (confirmBtnString, cancelBtnString);
            question.callback_ok = _ => choice = 0;
            question.callback_cancel = _ => choice = 1;
            Ask(question);
            while (choice < 0 && IsAsked(question))
                yield return null;
        }

        onChoose?.Invoke(choice < 0 ? 1 : choice);
    }

    /// <summary>Asks a question that the caller has described.</summary>
    public static void Show(PromptType prompt, string sureTxt = "", string cancelTxt = "")
    {
        if (sureTxt.Length > 0)
            prompt.sureText = sureTxt;
        if (cancelTxt.Length > 0)
            prompt.cancelText = cancelTxt;
        Ask(prompt);
    }

    /// <summary>Asks another question in the open box.</summary>
    public void UpdateContent(object? arge)
    {
        if (arge is PromptType question)
            Ask(question);
    }

    public void UpdateLabelContent(string text) => _labContent.Content = TextManager.GetString(text);

    /// <summary>Counts the time of an activity down below the question; at its end the box closes.</summary>
    public void UpdateCountDown(float leftTime)
    {
        _labCountDown.Node.Active = true;
        TimerManager.AddTimerCount(CountDownTimer, leftTime, (left, _) =>
        {
            _labCountDown.Content = UtilTools.HandleTime(left, true);
            if (left < 1)
                Finish(static _ => { });
        });
    }

    internal override bool CoversWorld => !_isAside && base.CoversWorld;

    protected override void OnInit()
    {
        (_width, _buttonWidth) = (Need("TweenRoot").Area!.Width, Need("sure").Area!.Width);
        _labTitle = Need<Text>("title");
        _labContent = Need<Text>("content");
        _labCountDown = Need<Text>("countDown");
        _sureText = Need<Text>("sureText");
        _cancelText = Need<Text>("cancelText");
        _inputField = Need<InputField>("InputField");
        _tempBagSaveToggle = Need<Toggle>("NeverNotify");
        _btnCancel = Need<Button>("cancel");
        BindButton(Need<Button>("sure"), Sure);
        BindButton(_btnCancel, Cancel);
        BindButton(Need<Button>("CloseBtn"), PressBeside);
        BindToggle(_tempBagSaveToggle, NeverRemind);
        _inputField.Submitted.Add(_ => Sure());
        _inputField.Changed.Add(text =>
        {
            if (m_promptData != null)
                m_promptData.inputParam = text;
        });
    }

    protected override void Show(PromptType question)
    {
        StopCounting();
        Place(isAside: question is { turn: not null, isUrgent: false });
        bool isNamed = question.title is not ("" or Untitled or PropmtTipText.PROPMT_TIP_UI_TITLE)
            && question.title != TextManager.GetUIString(PropmtTipText.PROPMT_TIP_UI_TITLE);
        (Need("Head").Active, Need("NoHead").Active) = (isNamed, !isNamed);
        _labTitle.Content = TextManager.GetString(question.title);
        _labContent.Content = question.content;
        _btnCancel.Node.Active = question.style != PromptType.Style.OK;
        _inputField.Node.Active = question.style == PromptType.Style.InputStr;
        _inputField.Text = question.inputParam;
        _inputField.Focus();
        _tempBagSaveToggle.Node.Active = question.isSaveTip;
        _tempBagSaveToggle.SetSilently(false);
        _sureText.Content = LabelOf(question.sureText, "CampPanel_Sure");
        _cancelText.Content = LabelOf(question.cancelText, "UI_Common_Cancel");
        if (question.turn is { } turn)
            CountOn(question.style == PromptType.Style.OK ? _sureText : _cancelText, (int)Math.Ceiling(turn.EndsAt - World.Clock.RealTime));
        else if (question.limitTimeToClose > 0)
            CountOn(_cancelText, question.limitTimeToClose);
        else if (question.limitTimeToSure > 0)
            CountOn(_sureText, question.limitTimeToSure);
        if (question.countDownTime > 0)
            UpdateCountDown(question.countDownTime);
    }

    private void Place(bool isAside)
    {
        _isAside = isAside;
        (Need("CloseBtn").Active, Need("Key").Active) = (!isAside, isAside);
        var box = Need("TweenRoot").Area!;
        box.Pivot = box.AnchorMin = box.AnchorMax = new(isAside ? 1 : 0.5f, 0.5f);
        box.AnchoredPosition = isAside ? s_edge : default;
        box.Width = isAside ? WidthAside : _width;
        Need("sure").Area!.Width = Need("cancel").Area!.Width = isAside ? ButtonAside : _buttonWidth;
        if (isAside)
            UIManager.FreeJoystick(this);
        else
            UIManager.HoldJoystick(this);
    }

    protected override bool LetsPlay => _isAside;

    protected override void OnClose(bool forceClose)
    {
        StopCounting();
        base.OnClose(forceClose);
    }

    /// <summary>Whoever plays on doesn't accept by chance.</summary>
    protected override Button? FindEnterButton() => _isAside ? null : Need<Button>("sure");

    protected override Button? FindYesButton() => _isAside ? Need<Button>("sure") : null;

    /// <summary>A press beside what another player asks means nothing; Escape refuses it.</summary>
    protected override Button? FindEscapeButton() => m_promptData is not { turn: not null } question ? base.FindEscapeButton()
        : question.style == PromptType.Style.OK ? Need<Button>("sure") : _btnCancel;

    private static string LabelOf(string text, string usual) =>
        text.Length > 0 ? TextManager.GetString(text) : TextManager.GetUIString(usual);

    private static void NeverRemind(bool isOn)
    {
        if (isOn && ObjectManager.mRole is { } role)
            Preferences.Set(role.Name + "noTip", 1);
    }

    private void PressBeside()
    {
        if (m_promptData is not { bSpaceCancel: false })
            Beside();
    }

    /// <summary>Shows the seconds left behind a button's label. What waits for its turn also loses it by itself.</summary>
    private void CountOn(Text label, int seconds)
    {
        string text = label.Content;
        TimerManager.AddTimerCount(ButtonTimer, seconds, (left, _) =>
        {
            label.Content = $"{text} ({left})";
            if (left < 1 && m_promptData is { turn: null })
                Finish(static question => question.limitTimeCallBack?.Invoke());
        });
    }

    private void StopCounting()
    {
        TimerManager.Destroy(ButtonTimer);
        TimerManager.Destroy(CountDownTimer);
        _labCountDown.Node.Active = false;
    }
}
