using Orrin.Client.Features.Dungeons;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>The questions and small games of quests.</summary>
public sealed class Quiz : RoleFeature
{
    private const string AnswerTimeCountDown = nameof(AnswerTimeCountDown);
    private const int Timed = 3;

    /// <summary>Seconds that are left for a timed question.</summary>
    public int answerTime { get; private set; }

    public override void OnLeave() => TimerManager.Destroy(AnswerTimeCountDown);

    /// <summary>The server asks something.</summary>
    internal void OnAnswer(MessageValues read)
    {
        int kind = read.Int(), question = read.Int(), seconds = read.HasMore ? read.Int() : 0;
        if (kind == Timed)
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
        UIManager.CreatePanel<AnswerPanel>(window => window.SetAnswerInfo(kind, question, seconds));
    }
}
