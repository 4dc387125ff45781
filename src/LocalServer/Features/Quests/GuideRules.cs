using Orrin.Data.Tables;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>
/// When a guide of the game's tables starts, and when it ends early. One of the conditions for its start is enough, unless one for its end
/// is met.
/// </summary>
public sealed class GuideRule : ITemplate<int>
{
    public int Id { get; set; }

    /// <summary>The guide starts when this function is unlocked.</summary>
    public int Function { get; set; }

    /// <summary>The guide starts when the player takes this quest.</summary>
    public int Quest { get; set; }

    /// <summary>The guide ends when the player no longer does <see cref="Quest"/>.</summary>
    public bool OnlyWithin { get; set; }

    /// <summary>The guide starts when the player has done this quest.</summary>
    public int After { get; set; }

    /// <summary>The guide ends when the player takes this quest.</summary>
    public int Until { get; set; }

    /// <summary>The guide ends above this level; 0 for none.</summary>
    public int UpTo { get; set; }

    /// <summary>A quest that teaches the first step, for guides of new roles. A role that has done it skips the step.</summary>
    public int Learnt { get; set; }

    public int GetKey() => Id;
}

/// <summary>Only the server reads this table. Guides without a condition for their start are for new roles.</summary>
public sealed class GuideRules : TemplateDict<int, GuideRule>;
