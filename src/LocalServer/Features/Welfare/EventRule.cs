using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>An event: when it is on, and its awards or goods, if it has any.</summary>
public sealed class EventRule : ITemplate<int>
{
    private const int MaxSearchDays = 400;

    /// <summary>The event's type, a <see cref="DynamicActType"/>.</summary>
    public int Id { get; set; }

    /// <summary>
    /// When the event is on: "always", "days 0,6" (of the week, 0 is Sunday), "months 12,1", "weeks 2/4" (the third of every four), or
    /// "never" (only the console starts it).
    /// </summary>
    public string When { get; set; } = "always";

    /// <summary>Starts again each day.</summary>
    public bool IsDaily { get; set; }

    /// <summary>The clients' list that contains the event.</summary>
    public BelongType Tab { get; set; } = BelongType.BELONG_TYPE_WanderFulActivity;

    [TextKey] public string Title { get; set; } = "";
    [TextKey] public string Text { get; set; } = "";

    /// <summary>The text for the player's progress, with {0} for the number.</summary>
    [TextKey] public string Progress { get; set; } = "";

    /// <summary>
    /// The ranking whose best players get the awards, by letter when the event ends; empty for most events. The
    /// <see cref="EventAward.Need"/> of an award is then the last rank that gets it.
    /// </summary>
    public string Ranks { get; set; } = "";

    public List<EventAward> Awards { get; set; } = [];

    public List<EventGood> Goods { get; set; } = [];

    public int GetKey() => Id;

    /// <summary>Whether the event takes place on that day, according to the table.</summary>
    public bool IsOn(DateOnly day) => When.Split(' ', '/') switch
    {
        ["always"] => true,
        ["never"] => false,
        ["days", var days] => TemplateUtilTools.Numbers(days).Contains((int)day.DayOfWeek),
        ["months", var months] => TemplateUtilTools.Numbers(months).Contains(day.Month),
        ["weeks", var week, var cycle] => day.DayNumber / 7 % TemplateUtilTools.IntParse(cycle) == TemplateUtilTools.IntParse(week),
        _ => throw new FormatException($"\"{When}\" is no rule for an event."),
    };

    /// <summary>The first and last day of the event's period around a day. An event that is always on has the calendar year.</summary>
    public (DateOnly First, DateOnly Last) PeriodAround(DateOnly day)
    {
        if (When == "always")
            return (new(day.Year, 1, 1), new(day.Year, 12, 31));
        (DateOnly first, DateOnly last) = (day, day);
        while (IsOn(first.AddDays(-1)) && day.DayNumber - first.DayNumber < MaxSearchDays)
            first = first.AddDays(-1);
        while (IsOn(last.AddDays(1)) && last.DayNumber - day.DayNumber < MaxSearchDays)
            last = last.AddDays(1);
        return (first, last);
    }
}

public sealed class EventAward
{
    public int Id { get; set; }
    public string Title { get; set; } = "";

    /// <summary>The count that earns the award, or the last rank, see <see cref="EventRule.Ranks"/>.</summary>
    public int Need { get; set; }
    [ItemKey] public string Items { get; set; } = "";

    /// <summary>How many all players together can get each time the event is scheduled; 0 for no limit.</summary>
    public int Total { get; set; }
}

public sealed class EventGood
{
    public int Id { get; set; }
    public string Title { get; set; } = "";
    [ItemKey] public string Items { get; set; } = "";

    /// <summary>In gold, before the discount.</summary>
    public int Price { get; set; }

    /// <summary>The part of the price that players pay: 0.8 is 20% off.</summary>
    public float Discount { get; set; } = 1;

    /// <summary>How many a player may buy each time the event is on.</summary>
    public int Limit { get; set; }

    /// <summary>In gold with the discount, rounded down as clients do.</summary>
    public int Cost => (int)(Price * Discount);
}

/// <summary>The events. Only the server reads this table.</summary>
public sealed class EventRules : TemplateDict<int, EventRule>;
