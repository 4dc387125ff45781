namespace Orrin.Client.Features.Chat;

/// <summary>Words that players may not use.</summary>
public static partial class FilterManager
{
    /// <summary>Loads them, and calls back when they are there.</summary>
    public static void Init(Action? completeCallback)
    {
        Unbuilt.Here();
        completeCallback?.Invoke();
    }

    /// <summary>Whether a text holds a word that players may not use.</summary>
    public static bool IsContainFilterWords(string strText) => Unbuilt.Here(false);
}
