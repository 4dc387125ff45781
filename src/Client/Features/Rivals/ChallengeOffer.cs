using Orrin.Client.MainView;
using Orrin.Client.Quests;

namespace Orrin.Client.Features.Rivals;

/// <summary>
/// Another player has called the role out, and the player has put his question aside: the button that brings it back, as long as he waits,
/// also behind a door.
/// </summary>
public sealed class ChallengeOffer : MainBlock
{
    private const string Timer = "PlayerMainPanelchallengeTime";

    private string _challengeName = "";
    private long _killTime;
    private int _challengeCountDownTime;

    /// <param name="seconds">Then the role has declined.</param>
    /// <param name="killTime">When it killed the one who calls.</param>
    public void OnChallengeClose(string name, int seconds, long killTime)
    {
        (_challengeName, _killTime) = (name, killTime);
        Need("Challenge").Active = true;
        TimerManager.AddTimerCount(Timer, seconds, (left, _) => OnChallengeCountDownHandler(left));
    }

    protected internal override void OnInit() => BindButton(Need<Button>("ChallengeBtn"), () =>
    {
        End();
        Role?.Get<Challenges>().OnReceiveChallenge(_challengeCountDownTime * 1000, _challengeName, _killTime, Speech.Must);
    });

    private void OnChallengeCountDownHandler(int left)
    {
        _challengeCountDownTime = left;
        Need<Text>("ChallengeText").Content = $"{left}";
        if (left > 0)
            return;
        End();
        Role?.Get<Challenges>().ReplyChallenge(0);
    }

    private void End()
    {
        TimerManager.Destroy(Timer);
        Need("Challenge").Active = false;
    }
}
