namespace Orrin.Client.Quests;

/// <summary>Somebody has a word on a quest, beside what the player does.</summary>
public sealed partial class TaskTipPanel : PanelLogic
{
    /// <param name="closed">Runs when the last sentence has been shown; may be null.</param>
    /// <param name="auto">The sentences go on by themselves.</param>
    /// <param name="delay">Seconds until it comes.</param>
    public static void ShowTaskTip(string talkId, Action? closed, bool auto, float delay) => Unbuilt.Here();
}
