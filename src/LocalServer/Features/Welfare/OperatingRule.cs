using Orrin.Data.Tables;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>An event that the server describes itself, in words of its own: aims, and perhaps a list of the best.</summary>
public sealed class OperatingRule : ITemplate<int>
{
    public int Id { get; set; }

    /// <summary>Its days, as an <see cref="EventRule"/> has them.</summary>
    public string When { get; set; } = "never";

    public string Title { get; set; } = "";
    public string Text { get; set; } = "";

    /// <summary>By which list players are ranked; empty for an event without ranks.</summary>
    public string Ranks { get; set; } = "";

    /// <summary>What the best get when it ends, from the first place on.</summary>
    [ItemKey] public List<string> Places { get; set; } = [];

    public List<OperatingGoal> Goals { get; set; } = [];

    internal EventRule Days => new() { Id = Id, When = When };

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

    /// <summary>As <see cref="Fame.Achievements.CountOf"/> knows it.</summary>
    public string What { get; set; } = "";
    public int Need { get; set; }

    /// <summary>Counts only what is done while the event is on.</summary>
    public bool IsNew { get; set; } = true;
}

/// <summary>Only the server reads this table.</summary>
public sealed class OperatingRules : TemplateDict<int, OperatingRule>;
