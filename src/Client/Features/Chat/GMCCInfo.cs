namespace Orrin.Client.Features.Chat;

/// <summary>A notice that the server wants shown again and again.</summary>
/// <param name="BLoop">How often after the first time; below 1 until its end.</param>
/// <param name="DTime">Seconds from one time to the next.</param>
/// <param name="Type">1 broadcast, 3 tip, 4 horn.</param>
/// <param name="StartDTime">Seconds until the first time.</param>
/// <param name="EndTime">By the server's clock, in seconds.</param>
public sealed record GMCCInfo(long NoticeID, string Content, int BLoop, int DTime, int Type, int StartDTime, long EndTime);
