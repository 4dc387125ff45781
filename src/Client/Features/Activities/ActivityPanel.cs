namespace Orrin.Client.Features.Activities;

/// <summary>What can be done today, and what it brings. What it shows are pages of their own.</summary>
public sealed class ActivityPanel : FramePanel
{
    public static void Show(int tab = 0) => Open<ActivityPanel>(tab);
}
