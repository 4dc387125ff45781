using Orrin.Data.Tables;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>An event whose texts come from the server. It has goals, a ranking or both.</summary>
public sealed class OperatingRule : ITemplate<int>
{
    public int Id { get; set; }

    /// <summary>When the event is on, as in <see cref="EventRule"/>.</summary>
    public string When { get; set; } = "never";

    public string Title { get; set; } = "";
    public string Text { get; set; } = "";

    /// <summary>The event's ranking; empty for an event without one.</summary>
    public string Ranks { get; set; } = "";

    /// <summary>The awards of the best players when the event ends, from rank 1 on.</summary>
    [ItemKey] public List<string> Places { get; set; } = [];

    public List<OperatingGoal> Goals { get; set; } = [];

    internal EventRule Schedule => new() { Id = Id, When = When };

    internal EmActivityExType Kind => Ranks.Length > 0 ? EmActivityExType.EM_ACTIVITY_EX_RANK : EmActivityExType.EM_ACTIVITY_EX_REWARD;

    public int GetKey() => Id;
}

public sealed class OperatingGoal
{
    public int Id { get; set; }
    [ItemKey] public string Items { get; set; } = "";
    public List<OperatingTarget> Targets { get; set; } = [];
}

public sealed class OperatingTarget
{
    public string Text { get; set; } = "";

    /// <summary>A measure or count of <see cref="Fame.Achievements.CountOf"/>.</summary>
    public string What { get; set; } = "";
    public int Need { get; set; }

    /// <summary>Counts only what is done while the event is on.</summary>
    public bool IsNew { get; set; } = true;
}

/// <summary>Only the server reads this table.</summary>
public sealed class OperatingRules : TemplateDict<int, OperatingRule>;
