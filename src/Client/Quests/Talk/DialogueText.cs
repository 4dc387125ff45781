using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Quests.Talk;

/// <summary>Prepares the sentences of dialogues for display.</summary>
public static class DialogueText
{
    private const int Male = 1;
    private const int SecondNation = 2;

    /// <summary>Reads the replacements for female roles from the constant "DialogTextReplace", as "from:to,from:to".</summary>
    public static Dictionary<string, string> ReadReplacements() =>
        GameConfigManager.GetStrVal("DialogTextReplace").Split(',').Select(static pair => pair.Split(':'))
            .Where(static pair => pair.Length == 2)
            .DistinctBy(static pair => pair[0]).ToDictionary(static pair => pair[0], static pair => pair[1]);

    /// <summary>The text of a sentence, which depends on the role's nation and sex.</summary>
    /// <param name="custemString">Replaces the sentence if it isn't empty.</param>
    public static string FormatDialogueText(
        Sentence data, CGameObject? role, IReadOnlyDictionary<string, string> replaceText, string custemString = "")
    {
        if (role == null)
            return "";
        string key = custemString.Length > 0 ? custemString
            : role.Nation == SecondNation && data.Content1.Length > 0 ? data.Content1
            : data.Content;
        string text = TextManager.GetString(key);
        if (role.sex == Male)
            text = text.Replace("@", "");
        else
            text = replaceText.Aggregate(text, static (text, pair) => pair.Key.Length == 0 ? text : text.Replace(pair.Key, pair.Value));
        return text.Replace('[', '<').Replace(']', '>');
    }
}
