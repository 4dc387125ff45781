/*
 * Holds the guild's activities and their weekly times. When a row is read from its source, its
 * Init splits the award text and has each WeekDayUnit turn its clock texts into numbers. The table
 * then answers by Type: GetActivitys arranges an activity's units by Week, keeping the first of a
 * repeated day. GetTotalActivityCount gives the highest Type and not the number of rows, so the
 * types 0, 3 and 9 give 9.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class GuildLocalActivityTpl : ITemplate<int>
{
    [Derived] public string[] awardList { get; set; } = [];
    public int Type { get; set; }
    public byte Star { get; set; }
    public int Acceleratetime { get; set; }
    public int OpenLv { get; set; }
    public int OpenPosition { get; set; }
    public int EnterPosition { get; set; }
    public List<WeekDayUnit> Units { get; set; } = [];
    [Source] public string AwardList { get; set; } = "";

    public int GetKey() => Type;

    public void Init()
    {
        awardList = TemplateUtilTools.FormatStringDot(AwardList);
        // WeekDayUnit isn't an ITemplate row itself, so the row that owns the units calls their
        // Init; without this, start, end and spe would stay at 0.
        foreach (var day in Units)
            day.Init();
    }
}

public class WeekDayUnit
{
    public int Week { get; set; }
    [Derived] public int start { get; set; }
    [Derived] public int end { get; set; }
    [Derived] public int spe { get; set; }
    [Source] public string Start { get; set; } = "";
    [Source] public string End { get; set; } = "";
    [Source] public string Spe { get; set; } = "";

    public void Init() =>
        (start, end, spe) = (TemplateUtilTools.SecondsOfDay(Start, start), TemplateUtilTools.SecondsOfDay(End, end),
            TemplateUtilTools.SecondsOfDay(Spe, spe));
}

/// <summary>The guild's activities with their times.</summary>
[Asset("GuildLocalActivity")]
public class GuildLocalActivityData : TemplateDict<int, GuildLocalActivityTpl>
{
    public GuildLocalActivityTpl? GetActivityUnit(int mode) => GetTemplate(mode);

    /// <summary>An activity's times by day of the week; null when there is no such activity.</summary>
    public Dictionary<int, WeekDayUnit>? GetActivitys(int mode) =>
        Find(mode)?.Units.DistinctBy(static day => day.Week).ToDictionary(static day => day.Week);

    /// <summary>The highest kind of activity in the table; 0 without any.</summary>
    public int GetTotalActivityCount() => data.Select(static row => row.Type).Append(0).Max();

    /// <summary>The activities that speed up building.</summary>
    public List<GuildLocalActivityTpl> GetAccelerateActivitys() => [.. data.Where(static row => row.Acceleratetime > 0)];
}
