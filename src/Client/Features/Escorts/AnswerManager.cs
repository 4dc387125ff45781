using Orrin.Client.Resources;

namespace Orrin.Client.Features;

/// <summary>The questions and answers of the quiz.</summary>
public static class AnswerManager
{
    private static readonly Dictionary<string, string> s_answerString = [];

    /// <summary>Loads all texts.</summary>
    public static void Init(Action? completeCallback)
    {
        s_answerString.Clear();
        ResourceManagerEx.LoadRes(ResourceDefine.LanguagePath, "AnswerString", loaded =>
        {
            foreach (var row in loaded[0] is TextData table ? table.data : [])
                s_answerString[row.Key] = row.Value;
            DestroyUtils.AssetDestroy(loaded[0]);
            completeCallback?.Invoke();
        }, LoadedWeight.Low, TYPERES.ETE_ACTION);
    }

    /// <summary>Returns the key itself if it has no text.</summary>
    public static string GetAnswerString(string key)
    {
        if (s_answerString.TryGetValue(key, out string? text))
            return text;
        LogSystem.LogError($"{key} not found");
        return key;
    }
}
