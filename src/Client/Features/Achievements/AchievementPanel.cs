namespace Orrin.Client.Features.Achievements;

/// <summary>The player's achievements and titles.</summary>
public sealed partial class AchievementPanel : PanelLogic
{
    public void RefreshData() => Unbuilt.Here();
}
