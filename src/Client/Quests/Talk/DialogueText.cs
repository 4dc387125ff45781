using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Quests.Talk;

/// <summary>The words of a talk, as they are shown.</summary>
public static class DialogueText
{
    private const int Man = 1;
    private const int SecondNation = 2;

    /// <summary>What the constant "DialogTextReplace" puts in the place of what, as "from:to,from:to".</summary>
    public static Dictionary<string, string> ReadReplacements() =>
        GameConfigManager.GetStrVal("DialogTextReplace").Split(',').Select(static pair => pair.Split(':'))
            .Where(static pair => pair.Length == 2)
            .DistinctBy(static pair => pair[0]).ToDictionary(static pair => pair[0], static pair => pair[1]);

    /// <summary>A sentence for this role: its nation and sex may change the words.</summary>
    /// <param name="custemString">Stands in place of the sentence when it isn't empty.</param>
    public static string FormatDialogueText(
        Sentence data, CGameObject? role, IReadOnlyDictionary<string, string> replaceText, string custemString = "")
    {
        if (role == null)
            return "";
        string key = custemString.Length > 0 ? custemString
            : role.Nation == SecondNation && data.Content1.Length > 0 ? data.Content1
            : data.Content;
        string text = TextManager.GetString(key);
        if (role.sex == Man)
            text = text.Replace("@", "");
        else
            text = replaceText.Aggregate(text, static (text, pair) => pair.Key.Length == 0 ? text : text.Replace(pair.Key, pair.Value));
        return text.Replace('[', '<').Replace(']', '>');
    }
}
