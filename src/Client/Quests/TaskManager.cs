namespace Orrin.Client.Quests;

/// <summary>The player's tasks.</summary>
public static partial class TaskManager
{
    /// <summary>Loads their texts, and calls back when they are there.</summary>
    public static void Init(Action? completeCallback)
    {
        Unbuilt.Here();
        completeCallback?.Invoke();
    }
}
