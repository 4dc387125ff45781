namespace Orrin.Client.Features.Chat;

// Notices that game masters schedule.
public static partial class ChatModule
{
    private const int Broadcast = 1;
    private const int Tip = 3;
    private const int Horn = 4;

    private static readonly Dictionary<long, GMCCInfo> s_dicGMCC = [];

    /// <summary>Schedules a notice as soon as the server's time is known. A notice that is already scheduled stays as it is.</summary>
    public static void AddGMCCInfos(GMCCInfo info)
    {
        if (!s_dicGMCC.TryAdd(info.NoticeID, info))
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
        if (s_dicGMCC.Remove(id))
            TimerManager.Destroy(GetTimerKey(id));
    }

    private static string GetTimerKey(long id) => $"Notice{id}";

    private static void OnCorrectTime(long now)
    {
        UtilTools.CorrectionTime.Remove(OnCorrectTime);
        foreach (GMCCInfo info in s_dicGMCC.Values.ToArray())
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
            case Broadcast: SystemText.AddBroadcast(info.Content, mustShow: true); break;
            case Tip: SystemText.ShowNoneSystemText(info.Content); break;
            case Horn: SystemText.AddSpeaker(new(info.Content, SystemText.SpeakerType.Gmcc)); break;
        }
    }

    private static void ClearNotices()
    {
        UtilTools.CorrectionTime.Remove(OnCorrectTime);
        foreach (long id in s_dicGMCC.Keys.ToArray())
            DelGMCCInfo(id);
    }
}
