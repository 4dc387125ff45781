namespace Orrin.Client.Features.Dungeons;

/// <summary>The questions and answers of the quiz.</summary>
public static partial class AnswerManager
{
    /// <summary>Loads them, and calls back when they are there.</summary>
    public static void Init(Action? completeCallback)
    {
        Unbuilt.Here();
        completeCallback?.Invoke();
    }
}
