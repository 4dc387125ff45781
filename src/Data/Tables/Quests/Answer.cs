namespace Orrin.Data.Tables;

/// <summary>The feature that asks the questions.</summary>
public enum Answer_FunctionTypes
{
    ANSWER_FUNCTION_TPYE_NONE = 0,
    ANSWER_FUNCTION_TPYE_TASK = 1,
    ANSWER_FUNCTION_TPYE_GUILD = 2,
    ANSWER_FUNCTION_TPYE_ESCORT = 3,
    ANSWER_FUNCTION_TPYE_MAX = 4,
}

/// <summary>A question of the quiz, or a small game within a quest.</summary>
public class Answer : ITemplate<int>
{
    public int answerId { get; set; }
    [KeyOf(typeof(AnswerStringData))] public string question { get; set; } = "";

    /// <summary>0 a question, 1 the umbrella, 2 the eraser, 3 the bear.</summary>
    public int gameType { get; set; }
    [KeyOf(typeof(AnswerStringData))] public string answer_a { get; set; } = "";
    [KeyOf(typeof(AnswerStringData))] public string answer_b { get; set; } = "";
    [KeyOf(typeof(AnswerStringData))] public string answer_c { get; set; } = "";
    [KeyOf(typeof(AnswerStringData))] public string answer_d { get; set; } = "";

    public int GetKey() => answerId;
}

[Asset("Answer")]
public class AnswerData : TemplateDict<int, Answer>;
