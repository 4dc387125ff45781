/*
 * Loads the quiz texts into a static table, from which GetAnswerString reads; until Init's
 * callback has run, a lookup may only log an error and return the key.
 */
using Orrin.Client.Resources;

namespace Orrin.Client.Features;

/// <summary>The questions and answers of the quiz.</summary>
public static class AnswerManager
{
    private static readonly Dictionary<string, string> s_texts = [];

    public static void Init(Action? completeCallback)
    {
        s_texts.Clear();
        ResourceManagerEx.LoadRes(ResourceDefine.LanguagePath, "AnswerString", loaded =>
        {
            // An asset of another type leaves the table empty, but the callback still runs. A
            // repeated key keeps its last text.
            foreach (var row in loaded[0] is TextData table ? table.data : [])
                s_texts[row.Key] = row.Value;
            DestroyUtils.AssetDestroy(loaded[0]);
            completeCallback?.Invoke();
        }, LoadedWeight.Low, TYPERES.ETE_ACTION);
    }

    /// <summary>Returns the key itself if it has no text.</summary>
    public static string GetAnswerString(string key)
    {
        if (s_texts.TryGetValue(key, out string? text))
            return text;
        LogSystem.LogError($"{key} not found");
        return key;
    }
}
