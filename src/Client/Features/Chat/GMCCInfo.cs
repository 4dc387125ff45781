namespace Orrin.Client.Features.Chat;

/// <summary>A notice that the server schedules, and that may repeat.</summary>
/// <param name="BLoop">The highest number of repetitions; below 1, there is no such limit.</param>
/// <param name="DTime">Seconds between repetitions.</param>
/// <param name="Type">1 broadcast, 3 tip, 4 horn.</param>
/// <param name="StartDTime">Seconds until it is first shown.</param>
/// <param name="EndTime">The server time, in seconds, from which it isn't repeated.</param>
public sealed record GMCCInfo(long NoticeID, string Content, int BLoop, int DTime, int Type, int StartDTime, long EndTime);
