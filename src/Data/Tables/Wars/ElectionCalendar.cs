using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Data.Tables;

/// <summary>
/// The times at which nations elect their officials. Applications start on Saturday, voting later that day. The votes are counted on
/// Sunday, at the hour at which the election began. Client and server both use this calendar.
/// </summary>
public sealed class ElectionCalendar(TimeOnly begins, TimeOnly votes)
{
    private const int DaysOfWeek = 7;

    public TimeOnly Begins => begins;

    public TimeOnly Votes => votes;

    /// <summary>Null without the constants.</summary>
    public static ElectionCalendar? Of(GameConfigData? constants)
    {
        return HourOf("ElectionBegins") is { } begins && HourOf("ElectionVotes") is { } votes ? new(begins, votes) : null;

        TimeOnly? HourOf(string key) => constants?.Find(key) is { } row
            ? TimeOnly.FromTimeSpan(TimeSpan.FromSeconds(TemplateUtilTools.SecondsOfDay(row.Value)))
            : null;
    }

    public ENationOfficialState PeriodOf(DateTime now)
    {
        var hour = TimeOnly.FromDateTime(now);
        return now.DayOfWeek switch
        {
            DayOfWeek.Saturday when hour >= votes => ENationOfficialState.NATION_OFFICIAL_vote,
            DayOfWeek.Saturday when hour >= begins => ENationOfficialState.NATION_OFFICIAL_apply,
            DayOfWeek.Sunday when hour < begins => ENationOfficialState.NATION_OFFICIAL_vote,
            _ => ENationOfficialState.NATION_OFFICIAL_idl,
        };
    }

    /// <summary>The number of the day on which the latest election began.</summary>
    public int LatestOf(DateTime now)
    {
        DateTime time = now - begins.ToTimeSpan();
        return DateOnly.FromDateTime(time).DayNumber - (((int)time.DayOfWeek + 1) % DaysOfWeek);
    }

    public int SecondsToCount(DateTime now)
    {
        DateTime end = now.Date.AddDays((DaysOfWeek - (int)now.DayOfWeek) % DaysOfWeek) + begins.ToTimeSpan();
        return (int)Math.Ceiling(((end > now ? end : end.AddDays(DaysOfWeek)) - now).TotalSeconds);
    }
}
