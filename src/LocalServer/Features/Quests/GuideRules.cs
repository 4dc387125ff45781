using Orrin.Data.Tables;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>When a guide of the game's tables starts, and when it ends. One condition is enough for either.</summary>
public sealed class GuideRule : ITemplate<int>
{
    /// <summary>The guide.</summary>
    public int Id { get; set; }

    /// <summary>The id of a function that has been unlocked.</summary>
    public int Function { get; set; }

    /// <summary>A quest that the player is doing now.</summary>
    public int Quest { get; set; }

    /// <summary>The guide ends when the player no longer does <see cref="Quest"/>.</summary>
    public bool OnlyWithin { get; set; }

    /// <summary>A quest that the player has done.</summary>
    public int After { get; set; }

    /// <summary>The guide ends when the player takes this quest.</summary>
    public int Until { get; set; }

    /// <summary>The guide ends above this level; 0 for none.</summary>
    public int UpTo { get; set; }

    /// <summary>The quest that teaches the first step. New roles who have done it skip that step.</summary>
    public int Learnt { get; set; }

    public int GetKey() => Id;
}

/// <summary>Only the server reads this table. Guides without a condition for their start are for new roles.</summary>
public sealed class GuideRules : TemplateDict<int, GuideRule>;
