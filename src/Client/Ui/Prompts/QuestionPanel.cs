namespace Orrin.Client.Ui;

/// <summary>
/// A box with a question, one at a time. Each question gets at most one answer: that of the player or, when another question takes its
/// place or its window can't open, that of a press beside the box. One that the game closes ends unanswered. A lasting question gives way
/// to nothing: others wait behind it. What other players ask takes nobody's place: it waits, steps back for the game's own questions, comes
/// again when the game has closed the box, and is refused when its time is over.
/// </summary>
/// <typeparam name="TBox">The window itself.</typeparam>
public abstract class QuestionPanel<TBox> : PanelLogic where TBox : QuestionPanel<TBox>
{
    private const int AboveAll = (int)UILayer.Loading + 1;

    private static Quests.Interruptions.Turn? s_turn;

    /// <summary>By their rank.</summary>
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
        PutInLine(question);
        if (s_isAnswering)
            return;
        if (UIManager.GetPanelScript<TBox>() is { } box && box.IsShow())
        {
            box.GiveWayTo(question);
            return;
        }

        if (s_waiting[0] is { isLasting: false } first && first != question && !IsOfOthers(question))
            Answer(TakeNext(), question.isLasting ? Drop : AnswerBeside);
        OpenBox();
    }

    /// <summary>What another player has asked needs no answer any more.</summary>
    public static void Withdraw(string matter) => End(matter, Drop);

    /// <summary>Whether a question still waits for its answer.</summary>
    public static bool IsAsked(PromptType question) =>
        s_waiting.Contains(question) || ReferenceEquals(UIManager.GetPanelScript<TBox>()?.m_promptData, question);

    protected override void OnOpen(params object?[] showParams)
    {
        Pop(Need("TweenRoot"));
        ShowNext();
        if (m_promptData is { } question && !IsOfOthers(question))
            _readAt = 0; // the player waits for it, and no other was in its place
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (m_promptData?.isNeeded?.Invoke() == false)
            Finish(Drop);
        else if (m_promptData is { isUrgent: false } question && IsOfOthers(question) && !Quests.Interruptions.MayAsk(this))
            PutBack(question);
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
        if (IsOfOthers(question) && !forceClose)
        {
            PutBack(question);
            return;
        }

        m_promptData = null;
        Answer(question, IsOfOthers(question) ? Refuse : Drop);
        if (!forceClose && s_waiting.Count > 0)
            OpenBox();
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

        if (!HasQuestionsLeft())
            HideSelf();
        else if (IsShow() && !MustWait(this))
            ShowNext();
        else
            OpenBox();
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
        if (s_waiting.Any(question => question.isLasting))
            UIManager.CreateUrgentPanel(typeof(TBox).Name);
        else if (MustWait(UIManager.GetPanelScript<TBox>()))
            OpenInPeace();
        else
            UIManager.CreatePanel<TBox>();
    }

    /// <summary>Nothing is asked but what other players want to know, and the player has no time for that.</summary>
    private static bool MustWait(PanelLogic? box) =>
        s_waiting.Count > 0 && s_waiting.TrueForAll(static question => IsOfOthers(question) && !question.isUrgent)
        && !Quests.Interruptions.MayAskNow(box);

    private static void OpenInPeace()
    {
        UIManager.HidePanel<TBox>();
        if (s_turn is not { IsOver: false })
            s_turn = Quests.Interruptions.Ask(Quests.Speech.Question, OpenBox, isStillTrue: HasQuestionsLeft);
    }

    /// <summary>The box won't come: the game has dropped what was to open, or there is no such window.</summary>
    private static void OnMissed(string name, bool isDropped)
    {
        if (name != typeof(TBox).Name)
            return;
        // Not those that the answers ask for: their box won't open either.
        for (int i = s_waiting.Count; i > 0; i--)
        {
            var question = TakeNext();
            if (isDropped && (question.isLasting || IsOfOthers(question)))
                s_waiting.Add(question);
            else
                Answer(question, IsOfOthers(question) ? Refuse : isDropped ? Drop : AnswerBeside);
        }

        if (isDropped && s_waiting.Count > 0)
            OpenBox();
    }

    private static bool IsOfOthers(PromptType question) => question.matter.Length > 0;

    /// <summary>The game's own come first, then others who can't wait until the player has time.</summary>
    private static int RankOf(PromptType question) => !IsOfOthers(question) ? 0 : question.isUrgent ? 1 : 2;

    private static string ClockOf(PromptType question) => $"{typeof(TBox).Name} {question.matter}";

    /// <summary>Drops what nobody needs to know any more, and tells whether anything else waits.</summary>
    private static bool HasQuestionsLeft()
    {
        foreach (var question in s_waiting.FindAll(static question => question.isNeeded?.Invoke() == false))
        {
            s_waiting.Remove(question);
            Answer(question, Drop);
        }

        return s_waiting.Count > 0;
    }

    /// <summary>Who asks again about the same means the same question.</summary>
    private static void PutInLine(PromptType question)
    {
        InsertBehind(RankOf(question), question);
        if (IsOfOthers(question) && double.IsFinite(question.end))
            TimerManager.AddDelayTimer(ClockOf(question), question.end - World.Current.Clock.RealTime,
                _ => End(question.matter, Refuse));
    }

    /// <summary>
    /// A fight has begun, the player has opened a window, or a door or his death has closed this one: others wait for their answer until
    /// that is over.
    /// </summary>
    private void PutBack(PromptType question)
    {
        m_promptData = null;
        PutFirst(question);
        OpenBox();
    }

    /// <summary>It has been there already, and comes again before its like.</summary>
    private static void PutFirst(PromptType question) => InsertBehind(RankOf(question) - 1, question);

    private static void InsertBehind(int rank, PromptType question)
    {
        int next = s_waiting.FindIndex(other => RankOf(other) > rank);
        s_waiting.Insert(next < 0 ? s_waiting.Count : next, question);
    }

    private static PromptType TakeNext()
    {
        var question = s_waiting[0];
        s_waiting.RemoveAt(0);
        return question;
    }

    private static void End(string matter, Action<PromptType> answer)
    {
        if (s_waiting.Find(question => question.matter == matter) is { } waiting)
        {
            s_waiting.Remove(waiting);
            if (s_waiting.Count == 0 && !UIManager.HasPanel<TBox>())
                UIManager.DropRequests(typeof(TBox).Name); // it would come, after a film, with nothing to ask
            Answer(waiting, answer);
        }
        else if (UIManager.GetPanelScript<TBox>() is { } box && box.m_promptData?.matter == matter)
        {
            box.Finish(answer);
        }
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
        // It is used again: its time would run out for the next question.
        TimerManager.Destroy(ClockOf(question));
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
        if (MustStay || IsOfOthers(question))
            return;
        if (m_promptData is { } shown && IsOfOthers(shown))
        {
            PutFirst(shown);
            ShowNext();
        }
        else
        {
            Finish(question.isLasting ? Drop : AnswerBeside);
        }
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
