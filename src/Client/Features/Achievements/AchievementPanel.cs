namespace Orrin.Client.Features.Achievements;

/// <summary>The window for achievements, titles and rank. Each page has its own class.</summary>
public sealed class AchievementPanel : FramePanel
{
    public enum AchieveTotalTab
    {
        AchieveTab = 0,
        TitleTab = 1,
        PeerageTab = 2,
    }

    public static void Show(AchieveTotalTab tab = AchieveTotalTab.AchieveTab) => Open<AchievementPanel>((int)tab);

    public static void OpenGroup(int group) =>
        UIManager.CreatePanel<AchievementPanel>(window => window.Pages!.Open<AchievePage>(page => page.ShowGroup(group)));
}
