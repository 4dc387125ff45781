using Orrin.Data.Tables;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>When a guide of the game's tables begins: with the first thing of these that comes true.</summary>
public sealed class GuideRule : ITemplate<int>
{
    /// <summary>The guide.</summary>
    public int Id { get; set; }

    /// <summary>The number of a function that has opened.</summary>
    public int Function { get; set; }

    /// <summary>A quest that the player is doing now.</summary>
    public int Quest { get; set; }

    /// <summary>Once the aim of <see cref="Quest"/> is reached, nobody needs the guide.</summary>
    public bool OnlyWithin { get; set; }

    /// <summary>A quest that he has done.</summary>
    public int After { get; set; }

    /// <summary>Whoever does this quest, or has done it, needs the guide no more.</summary>
    public int Until { get; set; }

    /// <summary>Nor does a role above this level; 0 for any.</summary>
    public int UpTo { get; set; }

    /// <summary>Whoever has done this quest knows the first step of the guide.</summary>
    public int Learnt { get; set; }

    public int GetKey() => Id;
}

/// <summary>Only the server reads this table. Guides without any condition are for new roles.</summary>
public sealed class GuideRules : TemplateDict<int, GuideRule>;
