using Orrin.Client.Resources;

namespace Orrin.Client.Features.Chat;

/// <summary>Words that players may not use.</summary>
public static class FilterManager
{
    private static readonly List<string> s_filterWords = [];

    /// <summary>Loads the words, then calls back.</summary>
    public static void Init(Action? completeCallback) => ResourceManagerEx.LoadRes(ResourceDefine.LanguagePath, "filter", loaded =>
    {
        s_filterWords.Clear();
        if (loaded[0] is TextData table)
            s_filterWords.AddRange(table.data.Select(static row => row.Key).Where(static word => word.Length > 0));
        DestroyUtils.AssetDestroy(loaded[0]);
        completeCallback?.Invoke();
    }, LoadedWeight.Low, TYPERES.ETE_ACTION);

    /// <summary>Whether a text holds a word that players may not use. True for null.</summary>
    public static bool IsContainFilterWords(string? strWord) =>
        strWord == null || s_filterWords.Exists(word => strWord.Contains(word, StringComparison.OrdinalIgnoreCase));

    /// <summary>Replaces each such word by asterisks; true if there was one.</summary>
    public static bool FilterWords(ref string strWord)
    {
        string written = strWord;
        foreach (string word in s_filterWords)
            strWord = strWord.Replace(word, new string('*', word.Length), StringComparison.OrdinalIgnoreCase);
        return strWord != written;
    }
}
