namespace Orrin.Client.Ui;

/// <summary>
/// A box with a question, one at a time. Each question gets exactly one answer: that of the player or, when another question or the game itself
/// takes its place or its window can't open, that of a press beside the box. Only when all windows are cleared does a question end unanswered.
/// </summary>
/// <typeparam name="TBox">The window itself.</typeparam>
public abstract class QuestionPanel<TBox> : PanelLogic where TBox : QuestionPanel<TBox>
{
    private static readonly Queue<PromptType> s_waiting = [];
    private static bool s_isAnswering;

    static QuestionPanel()
    {
        UIManager.Cleared += s_waiting.Clear;
        UIManager.PanelMissed += static name =>
        {
            // Not those that the answers ask for: their box won't open either.
            for (int i = name == typeof(TBox).Name ? s_waiting.Count : 0; i > 0; i--)
                Answer(s_waiting.Dequeue(), AnswerBeside);
        };
    }

    /// <summary>What the box asks now.</summary>
    protected PromptType? m_promptData { get; private set; }

    /// <summary>Asks in place of the question before. One that comes out of an answer waits for its turn.</summary>
    public static void Ask(PromptType question)
    {
        s_waiting.Enqueue(question);
        if (s_isAnswering)
            return;
        if (UIManager.GetPanelScript<TBox>() is { } box && box.IsShow())
        {
            box.Finish(AnswerBeside);
            return;
        }

        if (s_waiting.Count > 1)
            Answer(s_waiting.Dequeue(), AnswerBeside);
        UIManager.CreatePanel<TBox>();
    }

    /// <summary>Whether a question still waits for its answer.</summary>
    public static bool IsAsked(PromptType question) =>
        s_waiting.Contains(question) || ReferenceEquals(UIManager.GetPanelScript<TBox>()?.m_promptData, question);

    protected override void OnOpen(params object?[] showParams)
    {
        Pop(Need("TweenRoot"));
        ShowNext();
    }

    protected override void OnRefresh(params object?[] showParams)
    {
        if (m_promptData == null)
            ShowNext();
    }

    protected override void OnClose(bool forceClose)
    {
        if (m_promptData is not { } question)
            return;
        m_promptData = null;
        if (forceClose)
            return;
        Answer(question, AnswerBeside);
        if (s_waiting.Count > 0)
            UIManager.CreatePanel<TBox>();
    }

    /// <summary>Shows the question and nothing of the one before.</summary>
    protected abstract void Show(PromptType question);

    protected void Sure() => Finish(static question => question.callback_ok?.Invoke(question));

    protected void Cancel() => Finish(static question => question.callback_cancel?.Invoke(question));

    /// <summary>A press beside the box confirms what needs no decision, and cancels the rest.</summary>
    protected void Beside() => Finish(AnswerBeside);

    /// <summary>Answers the question, and then shows the next one or closes the box.</summary>
    protected void Finish(Action<PromptType> answer)
    {
        if (m_promptData is { } question)
        {
            m_promptData = null;
            Answer(question, answer);
        }

        if (s_waiting.Count == 0)
            HideSelf();
        else if (IsShow())
            ShowNext();
        else
            UIManager.CreatePanel<TBox>();
    }

    private static void AnswerBeside(PromptType question)
    {
        if (question.style == PromptType.Style.OK)
            question.callback_ok?.Invoke(question);
        else if (question.style == PromptType.Style.CANCEL_OK)
            question.callback_cancel?.Invoke(question);
    }

    private static void Answer(PromptType question, Action<PromptType> answer)
    {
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

    private void ShowNext()
    {
        if (!s_waiting.TryDequeue(out var question))
            return;
        m_promptData = question;
        Show(question);
    }
}
