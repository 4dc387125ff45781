using Orrin.Data.Tables;

namespace Orrin.LocalServer.Features.Fame;

/// <summary>What a group of achievements counts.</summary>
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

/// <summary>The conditions of a title. Unset ones don't count.</summary>
public sealed class TitleRule : ITemplate<int>
{
    /// <summary>The title.</summary>
    public int Id { get; set; }

    /// <summary>An achievement that the player must have reached.</summary>
    public int Achievement { get; set; }

    /// <summary>The minimum VIP level.</summary>
    public int Vip { get; set; }

    /// <summary>The nation that the player must have chosen.</summary>
    public int Nation { get; set; }

    /// <summary>The ranking that the player must lead. Such a title lasts a day, and longer if the player leads at midnight.</summary>
    public string Leads { get; set; } = "";

    public int GetKey() => Id;
}

/// <summary>Only the server reads this table.</summary>
public sealed class TitleRules : TemplateDict<int, TitleRule>;
