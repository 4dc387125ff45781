using Orrin.Client.MainView;
using Orrin.Client.Quests;

namespace Orrin.Client.Features.Rivals;

/// <summary>
/// The button that reopens a challenge which the player has closed without an answer. If it isn't clicked, it stays until the challenge
/// expires, also after a scene change.
/// </summary>
public sealed class ChallengeOffer : MainBlock
{
    private const string Timer = "PlayerMainPanelchallengeTime";

    private string _challengeName = "";
    private long _killTime;
    private int _challengeCountDownTime;

    /// <param name="seconds">Seconds until the challenge counts as refused.</param>
    /// <param name="killTime">When the two enemies last had a quarrel; 0 if they aren't enemies.</param>
    public void OnChallengeClose(string name, int seconds, long killTime)
    {
        (_challengeName, _killTime) = (name, killTime);
        Need("Challenge").Active = true;
        TimerManager.AddTimerCount(Timer, seconds, (secondsLeft, _) => OnChallengeCountDownHandler(secondsLeft));
    }

    protected internal override void OnInit() => BindButton(Need<Button>("ChallengeBtn"), () =>
    {
        HideButton();
        Role?.Get<Challenges>().OnReceiveChallenge(_challengeCountDownTime * 1000, _challengeName, _killTime, Speech.Must);
    });

    private void OnChallengeCountDownHandler(int secondsLeft)
    {
        _challengeCountDownTime = secondsLeft;
        Need<Text>("ChallengeText").Content = $"{secondsLeft}";
        if (secondsLeft > 0)
            return;
        HideButton();
        Role?.Get<Challenges>().ReplyChallenge(0);
    }

    private void HideButton()
    {
        TimerManager.Destroy(Timer);
        Need("Challenge").Active = false;
    }
}
