namespace Orrin.Client.Features.Chat;

/// <summary>A notice that the server schedules, and that may repeat.</summary>
/// <param name="BLoop">Number of repetitions; below 1, it repeats until <paramref name="EndTime"/>.</param>
/// <param name="DTime">Seconds between repetitions.</param>
/// <param name="Type">1 broadcast, 3 tip, 4 horn.</param>
/// <param name="StartDTime">Seconds until it is first shown.</param>
/// <param name="EndTime">Server time in seconds.</param>
public sealed record GMCCInfo(long NoticeID, string Content, int BLoop, int DTime, int Type, int StartDTime, long EndTime);
