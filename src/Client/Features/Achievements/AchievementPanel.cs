namespace Orrin.Client.Features.Achievements;

/// <summary>What the player has done, and what he is called for it. What it shows are pages of their own.</summary>
public sealed class AchievementPanel : FramePanel
{
    public enum AchieveTotalTab
    {
        AchieveTab = 0,
        TitleTab = 1,
        PeerageTab = 2,
    }

    public static void Show(AchieveTotalTab tab = AchieveTotalTab.AchieveTab) => Open<AchievementPanel>((int)tab);

    /// <summary>Shows the achievements of a group.</summary>
    public static void OpenDeed(int group) =>
        UIManager.CreatePanel<AchievementPanel>(window => window.Pages!.Open<AchievePage>(page => page.ShowGroup(group)));
}
