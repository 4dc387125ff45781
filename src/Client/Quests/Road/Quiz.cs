using Orrin.Client.Features;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>The questions and minigames that the server starts.</summary>
public sealed class Quiz : RoleFeature
{
    private const string AnswerTimeCountDown = nameof(AnswerTimeCountDown);

    /// <summary>Seconds that are left for the question to the driver of a cart.</summary>
    public int answerTime { get; private set; }

    private Interruptions.Request? _question;

    public override void OnLeave()
    {
        TimerManager.Destroy(AnswerTimeCountDown);
        _question?.End();
    }

    /// <summary>Closes the question. Returns whether its window was open.</summary>
    internal bool End()
    {
        bool wasAsked = UIManager.HasPanel<AnswerPanel>();
        _question?.End();
        UIManager.HidePanel<AnswerPanel>();
        return wasAsked;
    }

    /// <summary>Called when the server asks a question or starts a minigame.</summary>
    internal void OnAnswer(MessageValues message)
    {
        int kind = message.Int(), question = message.Int(), seconds = message.HasMore ? message.Int() : 0;
        if (kind == (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT)
        {
            answerTime = seconds;
            TimerManager.AddTimerCount(AnswerTimeCountDown, seconds, (left, _) => answerTime = left);
            if (seconds < 2)
                return;
        }
        else if (TemplateManager.GetTemplateData<AnswerData>()?.Find(question) is { gameType: not 0 } game)
        {
            TaskGamePanel.Play(game);
            return;
        }

        // The time also runs while the question can't be shown.
        double end = seconds > 0 ? World.Current.Clock.RealTime + seconds : double.PositiveInfinity;
        _question?.End();
        _question = Interruptions.Open<AnswerPanel>(
            Speech.Window,
            window => window.SetAnswerInfo(kind, question, seconds > 0 ? (int)Math.Ceiling(end - World.Current.Clock.RealTime) : 0),
            () => World.Current.Clock.RealTime < end);
    }
}
