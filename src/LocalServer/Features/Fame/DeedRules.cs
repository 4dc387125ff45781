using Orrin.Data.Tables;

namespace Orrin.LocalServer.Features.Fame;

/// <summary>What counts in a group of achievements.</summary>
public sealed class DeedRule : ITemplate<int>
{
    /// <summary>The group.</summary>
    public int Id { get; set; }

    /// <summary>A measure or count of <see cref="Achievements"/>.</summary>
    public string What { get; set; } = "";

    public int GetKey() => Id;
}

/// <summary>Only the server reads this table.</summary>
public sealed class DeedRules : TemplateDict<int, DeedRule>;

/// <summary>Who gets a title: whoever fulfils what is set here.</summary>
public sealed class TitleRule : ITemplate<int>
{
    /// <summary>The title.</summary>
    public int Id { get; set; }

    /// <summary>An achievement that he has reached.</summary>
    public int Achievement { get; set; }

    /// <summary>His VIP level, at least.</summary>
    public int Vip { get; set; }

    /// <summary>The nation that he has chosen.</summary>
    public int Nation { get; set; }

    /// <summary>A list that he leads. Such a title goes to its next leader after a day.</summary>
    public string Leads { get; set; } = "";

    public int GetKey() => Id;
}

/// <summary>Only the server reads this table.</summary>
public sealed class TitleRules : TemplateDict<int, TitleRule>;
