using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Escorts;

/// <summary>The right answer to a question, which clients don't know.</summary>
public sealed class QuizRule : ITemplate<int>
{
    /// <summary>The question: a row of the game's table of answers.</summary>
    public int Id { get; set; }

    /// <summary>The key of the right option.</summary>
    public string Right { get; set; } = "";

    public int GetKey() => Id;
}

/// <summary>The right answers. Only the server reads this table.</summary>
public sealed class QuizRules : TemplateDict<int, QuizRule>
{
    /// <summary>
    /// Whether an option is right. A question without a rule is a mini-game, which is always right: clients report it only when it is won.
    /// </summary>
    internal static bool IsRight(GameWorld world, int question, string option) =>
        world.Rules.Get<QuizRules>().Find(question) is not { } rule || rule.Right == option;
}
