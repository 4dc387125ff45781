using Orrin.Client.Quests;

namespace Orrin.Client.Ui;

/// <summary>
/// A box with a question, one at a time. Each question gets at most one answer: that of the player or, when another question takes its
/// place or its window can't open, that of a press beside the box. One that the game closes ends unanswered. A lasting question gives way
/// to nothing: others wait behind it. What other players ask takes nobody's place: it comes when <see cref="Interruptions"/> lets it.
/// </summary>
/// <typeparam name="TBox">The window itself.</typeparam>
public abstract class QuestionPanel<TBox> : PanelLogic where TBox : QuestionPanel<TBox>
{
    private const int AboveAll = (int)UILayer.Loading + 1;

    private static readonly List<PromptType> s_waiting = [];
    private static bool s_isAnswering;

    private double _readAt;

    static QuestionPanel()
    {
        UIManager.Cleared += s_waiting.Clear;
        UIManager.PanelMissed += OnMissed;
    }

    /// <summary>Whether the player is asked anything now, or will be.</summary>
    public static bool IsAsking => s_waiting.Count > 0 || UIManager.GetPanelScript<TBox>()?.m_promptData != null;

    /// <summary>
    /// Whether a lasting question waits for its answer. The others may lie out of the player's reach, below the loading window.
    /// </summary>
    public static bool IsAskingLasting =>
        s_waiting.Any(static question => question.isLasting) || UIManager.GetPanelScript<TBox>()?.MustStay == true;

    internal override bool MustStay => m_promptData is { isLasting: true };

    /// <summary>What the box asks now.</summary>
    protected PromptType? m_promptData { get; private set; }

    /// <summary>Asks in place of the question before. One that comes out of an answer waits for its turn.</summary>
    public static void Ask(PromptType question)
    {
        if (question.turn == null)
            Interruptions.ClearFor(typeof(TBox));
        s_waiting.Add(question);
        if (s_isAnswering)
            return;
        if (UIManager.GetPanelScript<TBox>() is { } box && box.IsShow())
        {
            box.GiveWayTo(question);
            return;
        }

        if (s_waiting[0] is { isLasting: false } first && first != question && question.turn == null)
            Answer(TakeNext(), question.isLasting ? Drop : AnswerBeside);
        OpenBox();
    }

    /// <summary>What another player has asked needs no answer any more.</summary>
    public static void Withdraw(string matter) => Interruptions.Withdraw(matter);

    /// <summary>Whether a question still waits for its answer.</summary>
    public static bool IsAsked(PromptType question) =>
        s_waiting.Contains(question) || ReferenceEquals(UIManager.GetPanelScript<TBox>()?.m_promptData, question);

    protected override void OnOpen(params object?[] showParams)
    {
        Pop(Need("TweenRoot"));
        ShowNext();
        if (m_promptData is { turn: null })
            _readAt = 0; // the player waits for it, and no other was in its place
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (m_promptData?.isNeeded?.Invoke() == false)
            Finish(Drop);
    }

    protected override void OnRefresh(params object?[] showParams)
    {
        if (m_promptData is { } question)
            Rise(question);
        else
            ShowNext();
    }

    protected override void OnClose(bool forceClose)
    {
        if (m_promptData is not { } question)
            return;
        m_promptData = null;
        if (question.turn is { } turn && !forceClose)
            turn.GiveWay();
        else
            Answer(question, question.turn != null ? Refuse : Drop);
        if (!forceClose && s_waiting.Count > 0)
            OpenBox();
    }

    /// <summary>Asks what isn't the game's own question. Who asks again means the same one.</summary>
    protected static void AskInTurn(string matter, PromptType question)
    {
        Withdraw(matter);
        Interruptions.AskFor<TBox>(
            question.isUrgent ? Speech.Must : question.style == PromptType.Style.OK ? Speech.Notice : Speech.Question,
            matter,
            question.end,
            turn =>
            {
                question.turn = turn;
                Ask(question);
            },
            () => TakeBack(question),
            () => Answer(question, Refuse),
            question.isNeeded,
            question.limitTimeToClose > 0 ? question.limitTimeToClose : null);
    }

    /// <summary>Shows the question and nothing of the one before.</summary>
    protected abstract void Show(PromptType question);

    protected void Sure() => Reply(static question => question.callback_ok?.Invoke(question));

    protected void Cancel() => Reply(Refuse);

    /// <summary>A press beside the box confirms what needs no decision, and cancels the rest.</summary>
    protected void Beside() => Reply(AnswerBeside);

    /// <summary>Answers the question, and then shows the next one or closes the box.</summary>
    protected void Finish(Action<PromptType> answer)
    {
        if (m_promptData is { } question)
        {
            m_promptData = null;
            Answer(question, answer);
        }

        GoOn();
    }

    protected static void Refuse(PromptType question) => question.callback_cancel?.Invoke(question);

    /// <summary>The player answers.</summary>
    private void Reply(Action<PromptType> answer)
    {
        if (World.Clock.RealTime >= _readAt)
            Finish(answer);
    }

    private static void OpenBox()
    {
        if (s_waiting.Exists(static question => question.isLasting))
            UIManager.CreateUrgentPanel(typeof(TBox).Name);
        else
            UIManager.CreatePanel<TBox>();
    }

    /// <summary>Shows the next question, if anybody still needs the answer, or closes the box.</summary>
    private void GoOn()
    {
        foreach (var question in s_waiting.FindAll(static question => question.isNeeded?.Invoke() == false))
        {
            s_waiting.Remove(question);
            Answer(question, Drop);
        }

        if (s_waiting.Count == 0)
            HideSelf();
        else if (IsShow())
            ShowNext();
        else
            OpenBox();
    }

    /// <summary>The player has no time for it now, or nobody needs the answer any more.</summary>
    private static void TakeBack(PromptType question)
    {
        if (s_waiting.Remove(question))
        {
            if (s_waiting.Count == 0 && !UIManager.HasPanel<TBox>())
                UIManager.DropRequests(typeof(TBox).Name); // it would come, after a film, with nothing to ask
        }
        else if (UIManager.GetPanelScript<TBox>() is { } box && box.m_promptData == question)
        {
            box.m_promptData = null;
            box.GoOn();
        }
    }

    /// <summary>The box won't come: the game has dropped what was to open, or there is no such window.</summary>
    private static void OnMissed(string name, bool isDropped)
    {
        if (name != typeof(TBox).Name)
            return;
        // What others ask comes again if it was dropped: Interruptions hears of that, too.
        foreach (var question in s_waiting.FindAll(question => !isDropped || question is { isLasting: false, turn: null }))
        {
            s_waiting.Remove(question);
            Answer(question, isDropped ? Drop : question.turn != null ? Refuse : AnswerBeside);
        }

        if (isDropped && s_waiting.Exists(static question => question.isLasting))
            OpenBox();
    }

    private static PromptType TakeNext()
    {
        var question = s_waiting[0];
        s_waiting.RemoveAt(0);
        return question;
    }

    /// <summary>Nobody needs the answer, or can hear it.</summary>
    private static void Drop(PromptType question) { }

    private static void AnswerBeside(PromptType question)
    {
        if (question.style == PromptType.Style.OK)
            question.callback_ok?.Invoke(question);
        else if (question.style == PromptType.Style.CANCEL_OK)
            question.callback_cancel?.Invoke(question);
    }

    private static void Answer(PromptType question, Action<PromptType> answer)
    {
        question.turn?.End();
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

    private void GiveWayTo(PromptType question)
    {
        if (!MustStay && question.turn == null)
            Finish(question.isLasting ? Drop : AnswerBeside);
    }

    private void ShowNext()
    {
        if (s_waiting.Count == 0)
            return;
        _readAt = World.Clock.RealTime + Glance;
        var question = TakeNext();
        m_promptData = question;
        Rise(question);
        Show(question);
    }

    /// <summary>Each opening puts the window back into its layer, where the loading window would cover it.</summary>
    private void Rise(PromptType question) => UIFlag = question.isLasting ? AboveAll : (int)Layer;
}
