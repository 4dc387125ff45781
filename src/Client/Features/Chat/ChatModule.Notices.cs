/*
 * Shows scheduled notices as a broadcast, a tip or a horn message, first at once or after a delay
 * and then at an interval. AddGMCCInfos registers a notice in s_notices and starts it, or waits
 * for CorrectionTime while the server's time is unknown. An id stays registered after its last
 * showing, until DelGMCCInfo or ClearNotices removes it along with its timer.
 */
namespace Orrin.Client.Features.Chat;

// Notices that game masters schedule.
public static partial class ChatModule
{
    private const int BroadcastNotice = 1;
    private const int TipNotice = 3;
    private const int HornNotice = 4;

    private static readonly Dictionary<long, GMCCInfo> s_notices = [];

    /// <summary>Schedules a notice as soon as the server's time is known. Ignores further ones with its id until it is deleted.</summary>
    public static void AddGMCCInfos(GMCCInfo info)
    {
        if (!s_notices.TryAdd(info.NoticeID, info))
            return;
        if (UtilTools.SynTimer)
        {
            StartGmccTime(info);
            return;
        }

        // One subscription serves all pending notices.
        UtilTools.CorrectionTime.Remove(OnCorrectTime);
        UtilTools.CorrectionTime.Add(OnCorrectTime);
    }

    public static void DelGMCCInfo(long id)
    {
        if (s_notices.Remove(id))
            TimerManager.Destroy(GetTimerKey(id));
    }

    /// <summary>
    /// The delay timer and the repeat timer share this key, so one Destroy stops a notice in either
    /// stage.
    /// </summary>
    private static string GetTimerKey(long id) => $"Notice{id}";

    private static void OnCorrectTime(long now)
    {
        UtilTools.CorrectionTime.Remove(OnCorrectTime);
        foreach (GMCCInfo info in s_notices.Values.ToArray())
            StartGmccTime(info);
    }

    private static void StartGmccTime(GMCCInfo info)
    {
        if (info.StartDTime > 0)
            TimerManager.AddDelayTimer(GetTimerKey(info.NoticeID), info.StartDTime, _ => StartRepeating());
        else
            StartRepeating();

        void StartRepeating()
        {
            // Counts the showings after the first: with BLoop 2 the text appears at once and on
            // two ticks, and the third tick destroys the timer. With zero or less, EndTime or a
            // deletion ends it.
            int remaining = info.BLoop > 0 ? info.BLoop : int.MaxValue;
            AddGmccContent(info);
            TimerManager.AddTimerRepeat(GetTimerKey(info.NoticeID), Math.Max(1, info.DTime), _ =>
            {
                if (remaining-- > 0 && UtilTools.GetTotleSeconds() < info.EndTime)
                    AddGmccContent(info);
                else
                    TimerManager.Destroy(GetTimerKey(info.NoticeID));
            });
        }
    }

    private static void AddGmccContent(GMCCInfo info)
    {
        switch (info.Type)
        {
            case BroadcastNotice: SystemText.AddBroadcast(info.Content, mustShow: true); break;
            case TipNotice: SystemText.ShowNoneSystemText(info.Content); break;
            case HornNotice: SystemText.AddSpeaker(new(info.Content, SystemText.SpeakerType.Gmcc)); break;
        }
    }

    private static void ClearNotices()
    {
        UtilTools.CorrectionTime.Remove(OnCorrectTime);
        // DelGMCCInfo removes entries from s_notices, so the loop runs over a copy of the keys.
        foreach (long id in s_notices.Keys.ToArray())
            DelGMCCInfo(id);
    }
}
