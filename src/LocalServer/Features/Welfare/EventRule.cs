using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>An event that gives awards or sells goods while it is on.</summary>
public sealed class EventRule : ITemplate<int>
{
    private const int LongestSpan = 400;

    /// <summary>Its kind, a <see cref="DynamicActType"/>.</summary>
    public int Id { get; set; }

    /// <summary>
    /// Its days: "always", "days 0,6" (of the week, 0 is Sunday), "months 12,1", "weeks 2/4" (the third of four that take turns), or
    /// "never", for one that only the console begins.
    /// </summary>
    public string When { get; set; } = "always";

    /// <summary>Begins anew each day.</summary>
    public bool IsDaily { get; set; }

    /// <summary>The window that shows it.</summary>
    public BelongType Tab { get; set; } = BelongType.BELONG_TYPE_WanderFulActivity;

    // Keys of texts.
    [TextKey] public string Title { get; set; } = "";
    [TextKey] public string Text { get; set; } = "";

    /// <summary>Says how far the player is, in the place {0}.</summary>
    [TextKey] public string Progress { get; set; } = "";

    /// <summary>
    /// By which list players are ranked; empty for most. Then an award is for all places down to what it needs, and
    /// comes by letter at the end.
    /// </summary>
    public string Ranks { get; set; } = "";

    public List<EventAward> Awards { get; set; } = [];

    public List<EventGood> Goods { get; set; } = [];

    public int GetKey() => Id;

    /// <summary>Whether its rule has it on that day.</summary>
    public bool IsOn(DateOnly day) => When.Split(' ', '/') switch
    {
        ["always"] => true,
        ["never"] => false,
        ["days", var days] => TemplateUtilTools.Numbers(days).Contains((int)day.DayOfWeek),
        ["months", var months] => TemplateUtilTools.Numbers(months).Contains(day.Month),
        ["weeks", var turn, var turns] => day.DayNumber / 7 % TemplateUtilTools.IntParse(turns) == TemplateUtilTools.IntParse(turn),
        _ => throw new FormatException($"\"{When}\" is no rule for an event."),
    };

    /// <summary>The first and the last day of the time around that day. What is always on has the year.</summary>
    public (DateOnly First, DateOnly Last) Around(DateOnly day)
    {
        if (When == "always")
            return (new(day.Year, 1, 1), new(day.Year, 12, 31));
        (DateOnly first, DateOnly last) = (day, day);
        while (IsOn(first.AddDays(-1)) && day.DayNumber - first.DayNumber < LongestSpan)
            first = first.AddDays(-1);
        while (IsOn(last.AddDays(1)) && last.DayNumber - day.DayNumber < LongestSpan)
            last = last.AddDays(1);
        return (first, last);
    }
}

public sealed class EventAward
{
    public int Id { get; set; }
    public string Title { get; set; } = "";

    /// <summary>How much of what the event counts earns it.</summary>
    public int Need { get; set; }
    [ItemKey] public string Items { get; set; } = "";

    /// <summary>How many there are for all players; 0 for any number.</summary>
    public int Total { get; set; }
}

public sealed class EventGood
{
    public int Id { get; set; }
    public string Title { get; set; } = "";
    [ItemKey] public string Items { get; set; } = "";

    /// <summary>In gold, before the discount: 0.8 means that a fifth is off.</summary>
    public int Price { get; set; }
    public float Discount { get; set; } = 1;

    /// <summary>How many a player may buy.</summary>
    public int Limit { get; set; }

    /// <summary>For one, as clients work it out.</summary>
    public int Cost => (int)(Price * Discount);
}

/// <summary>The events. Only the server reads this table.</summary>
public sealed class EventRules : TemplateDict<int, EventRule>;
