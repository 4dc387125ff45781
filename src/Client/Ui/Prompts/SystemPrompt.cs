using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Engine.Platform;

namespace Orrin.Client.Ui;

/// <summary>Asks the player a question.</summary>
public sealed class SystemPrompt : QuestionPanel<SystemPrompt>
{
    private const string CountDownTimer = "SystemPromptCountDown";
    private const string ButtonTimer = "SyspromtClose";

    /// <summary>How many seconds other players usually wait for an answer.</summary>
    internal const double AnswerSeconds = 60;

    /// <summary>The title of questions without one. It isn't shown, since it only says that this is a message.</summary>
    private const string DefaultTitle = "SystemPrompt_UI00031";

    /// <summary>
    /// Offers and the questions of other players are at the right edge, unless they are urgent, so that the player can go on playing.
    /// </summary>
    private static readonly System.Numerics.Vector2 s_sidePosition = new(-12, 10);
    private const float SideWidth = 344;
    private const float SideButtonWidth = 124;

    private float _width;
    private float _buttonWidth;
    private bool _isAtSide;
    private Text _labTitle = null!;
    private Text _labContent = null!;
    private Text _labCountDown = null!;
    private Text _sureText = null!;
    private Text _cancelText = null!;
    private InputField _inputField = null!;
    private Toggle _tempBagSaveToggle = null!;
    private Button _btnCancel = null!;

    /// <summary>Asks a question, which replaces the current one unless that is lasting.</summary>
    /// <param name="strTitle">A text or its key, like the labels; empty for the default.</param>
    /// <param name="bSpaceCancel">Whether a click outside the box closes it.</param>
    /// <param name="limitTimeToSure">
    /// After how many seconds the box closes by itself. Then only <paramref name="limitTimeCallBack"/> is called.
    /// </param>
    /// <param name="limitTimeToClose">The same, but counted on the cancel button.</param>
    /// <param name="countDownTime">The seconds of a countdown below the question. At its end, the box closes.</param>
    /// <param name="isLasting">Whether it is also shown above the loading window, and no other question replaces it.</param>
    /// <param name="owner">The window that asks. The question closes with it.</param>
    /// <param name="isNeeded">Without an owner: the question closes when this returns false.</param>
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
        question.title = string.IsNullOrEmpty(strTitle) ? DefaultTitle : strTitle;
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
    /// Asks a question that the player hasn't requested, such as one of another player, as soon as the player isn't busy. It counts as
    /// refused when its time is over, even if the player hasn't seen it. A question that isn't urgent also counts as refused after it was
    /// shown for a minute.
    /// </summary>
    /// <param name="isUrgent">Whether it is shown even if the player is busy.</param>
    /// <param name="answerSeconds">For how many seconds an answer is possible.</param>
    /// <param name="isNeeded">The question is removed when this returns false. A scene change doesn't remove it.</param>
    /// <param name="key">
    /// The subject and, if a player asks, the name, as "team Sera Wren". <see cref="QuestionPanel{TBox}.Withdraw"/> needs it, and a second
    /// question with the same key replaces the first.
    /// </param>
    public static void ShowPlayerQuestion(string key, string content, Action accept, Action? refuse = null, string title = "",
        string sureText = "",
        string cancelText = "", bool isUrgent = false,
        double answerSeconds = AnswerSeconds, Func<bool>? isNeeded = null)
    {
        var question = PromptType.Take();
        question.top = false;
        (question.title, question.content, question.style) =
            (title.Length == 0 ? DefaultTitle : title, content, PromptType.Style.CANCEL_OK);
        (question.callback_ok, question.sureText) = (_ => accept(), sureText);
        (question.callback_cancel, question.cancelText) = (_ => refuse?.Invoke(), cancelText);
        (question.end, question.isUrgent, question.isNeeded) = (World.Current.Clock.RealTime + answerSeconds, isUrgent, isNeeded);
        AskThroughQueue(key, question);
    }

    /// <summary>
    /// Shows a message or an offer that the player hasn't requested. It waits until the player isn't busy, however long that takes.
    /// </summary>
    /// <param name="accept">Null for a message without a choice.</param>
    /// <param name="seconds">For how long it is shown without an answer; 0 for a minute.</param>
    /// <param name="isNeeded">It is removed when this returns false, for instance if it only makes sense in one scene.</param>
    public static void ShowOffer(string content, Action? accept = null, string sureText = "", string cancelText = "", int seconds = 0,
        Func<bool>? isNeeded = null)
    {
        var question = PromptType.Take();
        question.top = false;
        (question.title, question.content, question.style) =
            (DefaultTitle, content, accept == null ? PromptType.Style.OK : PromptType.Style.CANCEL_OK);
        (question.callback_ok, question.sureText, question.cancelText) = (_ => accept?.Invoke(), sureText, cancelText);
        (question.end, question.limitTimeToClose, question.isNeeded) = (double.PositiveInfinity, seconds, isNeeded);
        AskThroughQueue(content, question);
    }

    /// <summary>Asks a question, and ends with the answer. While the launcher exists, its own window asks.</summary>
    /// <param name="buttonCount">1 for a message that can only be confirmed.</param>
    /// <param name="onChoose">Called with 0 for the first button, and with 1 for the second one or without an answer.</param>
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
            question.title = DefaultTitle;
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

    /// <summary>Whether this question is shown.</summary>
    /// <param name="okParam">The argument for its confirmation.</param>
    internal bool Shows(object okParam) => m_promptData?.okParam == okParam;

    public void UpdateLabelContent(string text) => _labContent.Content = TextManager.GetString(text);

    /// <summary>Shows a countdown below the question. At its end, the box closes.</summary>
    public void UpdateCountDown(float leftTime)
    {
        _labCountDown.Node.Active = true;
        TimerManager.AddTimerCount(CountDownTimer, leftTime, (remaining, _) =>
        {
            _labCountDown.Content = UtilTools.HandleTime(remaining, true);
            if (remaining < 1)
                Finish(static _ => { });
        });
    }

    internal override bool CoversWorld => !_isAtSide && base.CoversWorld;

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
        BindButton(Need<Button>("sure"), Confirm);
        BindButton(_btnCancel, Cancel);
        BindButton(Need<Button>("CloseBtn"), OnClickOutside);
        BindToggle(_tempBagSaveToggle, NeverRemind);
        _inputField.Submitted.Add(_ => Confirm());
        _inputField.Changed.Add(text =>
        {
            if (m_promptData != null)
                m_promptData.inputParam = text;
        });
    }

    protected override void Show(PromptType question)
    {
        StopCountdowns();
        UpdatePosition(isAtSide: question is { request: not null, isUrgent: false });
        bool isNamed = question.title is not ("" or DefaultTitle or PropmtTipText.PROPMT_TIP_UI_TITLE)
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
        _sureText.Content = GetLabel(question.sureText, "CampPanel_Sure");
        _cancelText.Content = GetLabel(question.cancelText, "UI_Common_Cancel");
        if (question.request is { } request)
            StartButtonCountdown(question.style == PromptType.Style.OK ? _sureText : _cancelText,
                (int)Math.Ceiling(request.EndsAt - World.Clock.RealTime));
        else if (question.limitTimeToClose > 0)
            StartButtonCountdown(_cancelText, question.limitTimeToClose);
        else if (question.limitTimeToSure > 0)
            StartButtonCountdown(_sureText, question.limitTimeToSure);
        if (question.countDownTime > 0)
            UpdateCountDown(question.countDownTime);
    }

    private void UpdatePosition(bool isAtSide)
    {
        _isAtSide = isAtSide;
        (Need("CloseBtn").Active, Need("Key").Active) = (!isAtSide, isAtSide);
        var box = Need("TweenRoot").Area!;
        box.Pivot = box.AnchorMin = box.AnchorMax = new(isAtSide ? 1 : 0.5f, 0.5f);
        box.AnchoredPosition = isAtSide ? s_sidePosition : default;
        box.Width = isAtSide ? SideWidth : _width;
        Need("sure").Area!.Width = Need("cancel").Area!.Width = isAtSide ? SideButtonWidth : _buttonWidth;
        if (isAtSide)
            UIManager.FreeJoystick(this);
        else
            UIManager.HoldJoystick(this);
    }

    internal override bool AllowsPlaying => _isAtSide;

    protected override void OnClose(bool forceClose)
    {
        StopCountdowns();
        base.OnClose(forceClose);
    }

    /// <summary>Enter doesn't answer a question at the side, so that the player doesn't accept by accident.</summary>
    protected override Button? FindEnterButton() => _isAtSide ? null : Need<Button>("sure");

    protected override Button? FindYesButton() => _isAtSide ? Need<Button>("sure") : null;

    protected override Button? FindEscapeButton() => m_promptData is not { request: not null } question ? base.FindEscapeButton()
        : question.style == PromptType.Style.OK ? Need<Button>("sure") : _btnCancel;

    private static string GetLabel(string text, string defaultKey) =>
        text.Length > 0 ? TextManager.GetString(text) : TextManager.GetUIString(defaultKey);

    private static void NeverRemind(bool isOn)
    {
        if (isOn && ObjectManager.mRole is { } role)
            Preferences.Set(role.Name + "noTip", 1);
    }

    private void OnClickOutside()
    {
        if (m_promptData is not { bSpaceCancel: false })
            ClickOutside();
    }

    /// <summary>
    /// Shows the remaining seconds after a button's label. At the end, this closes the game's own questions, and
    /// <see cref="Quests.Interruptions"/> closes the others.
    /// </summary>
    private void StartButtonCountdown(Text label, int seconds)
    {
        string text = label.Content;
        TimerManager.AddTimerCount(ButtonTimer, seconds, (remaining, _) =>
        {
            label.Content = $"{text} ({remaining})";
            if (remaining < 1 && m_promptData is { request: null })
                Finish(static question => question.limitTimeCallBack?.Invoke());
        });
    }

    private void StopCountdowns()
    {
        TimerManager.Destroy(ButtonTimer);
        TimerManager.Destroy(CountDownTimer);
        _labCountDown.Node.Active = false;
    }
}
