using Orrin.Client.Quests;

namespace Orrin.Client.Ui;

/// <summary>
/// A box that shows one question at a time. Each question gets at most one answer. A question of the game may count as answered when it is
/// replaced: a mere message as confirmed, a choice as refused. Lasting questions aren't replaced: others wait behind them.
/// <see cref="Interruptions"/> decides when questions of other players are shown.
/// </summary>
/// <typeparam name="TBox">The window itself.</typeparam>
public abstract class QuestionPanel<TBox> : PanelLogic where TBox : QuestionPanel<TBox>
{
    private const int LastingOrder = (int)UILayer.Loading + 1;

    private static readonly List<PromptType> s_pending = [];
    private static bool s_isAnswering;

    /// <summary>Whether a question of the game has just taken the place of another player's urgent one.</summary>
    private static bool s_hasInterrupted;

    private double _answerableAt;

    static QuestionPanel()
    {
        UIManager.Cleared += s_pending.Clear;
        UIManager.PanelNotOpened += OnPanelNotOpened;
    }

    /// <summary>Whether a question is shown, or waits for this box. Those that wait in <see cref="Interruptions"/> don't count.</summary>
    public static bool IsAsking => s_pending.Count > 0 || UIManager.GetPanelScript<TBox>()?.m_promptData != null;

    /// <summary>
    /// Whether a lasting question waits for its answer. Other questions may be below the loading window, where the player can't reach them.
    /// </summary>
    public static bool IsAskingLasting =>
        s_pending.Any(static question => question.isLasting) || UIManager.GetPanelScript<TBox>()?.MustStay == true;

    internal override bool MustStay => m_promptData is { isLasting: true };

    /// <summary>The question that is shown.</summary>
    protected PromptType? m_promptData { get; private set; }

    /// <summary>
    /// Asks a question. A question of the game replaces the current one, unless that is lasting. A question that is asked while this box
    /// handles an answer waits until that is done.
    /// </summary>
    public static void Ask(PromptType question)
    {
        if (question.request == null)
        {
            s_hasInterrupted |= UIManager.GetPanelScript<TBox>()?.m_promptData is { isUrgent: true };
            Interruptions.ClearFor(typeof(TBox));
        }
        s_pending.Add(question);
        if (s_isAnswering)
            return;
        if (UIManager.GetPanelScript<TBox>() is { } box && box.IsShow())
        {
            box.ReplaceWith(question);
            return;
        }

        if (s_pending[0] is { isLasting: false } first && first != question && question.request == null)
            Answer(TakeNext(), question.isLasting ? LeaveUnanswered : AnswerByClickOutside);
        OpenBox();
    }

    /// <summary>Removes a question of another player, or an offer, that needs no answer any more.</summary>
    public static void Withdraw(string key) => Interruptions.Withdraw(key);

    /// <summary>Whether a question of the game still waits for its answer.</summary>
    public static bool IsAsked(PromptType question) =>
        s_pending.Contains(question) || ReferenceEquals(UIManager.GetPanelScript<TBox>()?.m_promptData, question);

    protected override void OnOpen(params object?[] showParams)
    {
        PlayOpenAnimation(Need("TweenRoot"));
        ShowNext();
        if (m_promptData is { request: null } && !s_hasInterrupted)
            _answerableAt = 0; // the player usually expects it
        s_hasInterrupted = false;
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (m_promptData?.isNeeded?.Invoke() == false)
            Finish(LeaveUnanswered);
    }

    protected override void OnRefresh(params object?[] showParams)
    {
        if (m_promptData is { } question)
            UpdateLayer(question);
        else
            ShowNext();
    }

    protected override void OnClose(bool forceClose)
    {
        if (m_promptData is not { } question)
            return;
        m_promptData = null;
        if (question.request is { } request && !forceClose)
            request.Suspend();
        else
            Answer(question, question.request != null ? Refuse : LeaveUnanswered);
        if (!forceClose && s_pending.Count > 0)
            OpenBox();
    }

    /// <summary>
    /// Asks a question of another player, or makes an offer, through <see cref="Interruptions"/>. It replaces an earlier one with the same
    /// key.
    /// </summary>
    protected static void AskThroughQueue(string key, PromptType question)
    {
        Withdraw(key);
        Interruptions.AskFor<TBox>(
            question.isUrgent ? Speech.Must : question.style == PromptType.Style.OK ? Speech.Notice : Speech.Question,
            key,
            question.end,
            request =>
            {
                question.request = request;
                Ask(question);
            },
            () => Retract(question),
            () =>
            {
                Answer(question, Refuse);
                if (s_pending.Count > 0)
                    OpenBox();
            },
            question.isNeeded,
            question.limitTimeToClose > 0 ? question.limitTimeToClose : null);
    }

    /// <summary>Shows the question, and nothing of the previous one.</summary>
    protected abstract void Show(PromptType question);

    protected void Confirm() => AnswerByPlayer(static question => question.callback_ok?.Invoke(question));

    protected void Cancel() => AnswerByPlayer(Refuse);

    /// <summary>Confirms a message and cancels a question. If the question asks for a text, it closes without an answer.</summary>
    protected void ClickOutside() => AnswerByPlayer(AnswerByClickOutside);

    /// <summary>Answers the question, and then shows the next one or closes the box.</summary>
    protected void Finish(Action<PromptType> answer)
    {
        if (m_promptData is { } question)
        {
            m_promptData = null;
            Answer(question, answer);
        }

        ShowNextOrClose();
    }

    protected static void Refuse(PromptType question) => question.callback_cancel?.Invoke(question);

    /// <summary>Handles an answer of the player, unless it came too early to be meant for this question.</summary>
    private void AnswerByPlayer(Action<PromptType> answer)
    {
        if (World.Clock.RealTime >= _answerableAt)
            Finish(answer);
    }

    private static void OpenBox()
    {
        if (s_pending.Exists(static question => question.isLasting))
            UIManager.CreateUrgentPanel(typeof(TBox).Name);
        else
            UIManager.CreatePanel<TBox>();
    }

    /// <summary>Shows the next question that still needs an answer, or closes the box.</summary>
    private void ShowNextOrClose()
    {
        foreach (var question in s_pending.FindAll(static question => question.isNeeded?.Invoke() == false))
        {
            s_pending.Remove(question);
            Answer(question, LeaveUnanswered);
        }

        if (s_pending.Count == 0)
            HideSelf();
        else if (IsShow())
            ShowNext();
        else
            OpenBox();
    }

    /// <summary>Hides a question for <see cref="Interruptions"/>.</summary>
    private static void Retract(PromptType question)
    {
        if (s_pending.Remove(question))
        {
            if (s_pending.Count == 0 && !UIManager.HasPanel<TBox>())
                UIManager.CancelRequests(typeof(TBox).Name); // it would still open, without a question
        }
        else if (UIManager.GetPanelScript<TBox>() is { } box && box.m_promptData == question)
        {
            box.m_promptData = null;
            box.ShowNextOrClose();
        }
    }

    /// <summary>Decides what happens to the waiting questions if their box won't open.</summary>
    private static void OnPanelNotOpened(string name, bool isDropped)
    {
        if (name != typeof(TBox).Name)
            return;
        // After a drop, Interruptions shows the questions of other players again.
        foreach (var question in s_pending.FindAll(question => !isDropped || question is { isLasting: false, request: null }))
        {
            s_pending.Remove(question);
            Answer(question, isDropped ? LeaveUnanswered : question.request != null ? Refuse : AnswerByClickOutside);
        }

        if (isDropped && s_pending.Exists(static question => question.isLasting))
            OpenBox();
    }

    private static PromptType TakeNext()
    {
        var question = s_pending[0];
        s_pending.RemoveAt(0);
        return question;
    }

    private static void LeaveUnanswered(PromptType question) { }

    private static void AnswerByClickOutside(PromptType question)
    {
        if (question.style == PromptType.Style.OK)
            question.callback_ok?.Invoke(question);
        else if (question.style == PromptType.Style.CANCEL_OK)
            question.callback_cancel?.Invoke(question);
    }

    private static void Answer(PromptType question, Action<PromptType> answer)
    {
        question.request?.End();
        s_isAnswering = true;
        try
        {
            answer(question);
        }
        catch (Exception error)
        {
            Faults.Report(error, $"the answer to \"{question.content}\"");
        }
        finally
        {
            s_isAnswering = false;
            question.Dispose();
        }
    }

    private void ReplaceWith(PromptType question)
    {
        if (!MustStay && question.request == null)
            Finish(question.isLasting ? LeaveUnanswered : AnswerByClickOutside);
    }

    private void ShowNext()
    {
        if (s_pending.Count == 0)
            return;
        _answerableAt = World.Clock.RealTime + ReactionSeconds;
        var question = TakeNext();
        m_promptData = question;
        UpdateLayer(question);
        Show(question);
    }

    /// <summary>Opening the window resets its layer. Lasting questions must be above the loading window.</summary>
    private void UpdateLayer(PromptType question) => UIFlag = question.isLasting ? LastingOrder : (int)Layer;
}
