/*
 * Opens the activities window at a tab and answers requests for tabs that are unavailable. Only
 * the weekly competition gets a tip; for other tabs nothing is shown here.
 */
namespace Orrin.Client.Features.Activities;

/// <summary>The activities window. Its pages are separate classes.</summary>
public sealed class ActivityPanel : FramePanel
{
    /// <summary>
    /// Pages register under these numbers, and Show takes them as plain integers.
    /// </summary>
    public enum ActivityTab
    {
        Daily = 0,
        LimitTime = 1,
        War = 2,
        Boss = 3,
        WeeklyScore = 4,
    }

    public static void Show(int tab = 0) => Open<ActivityPanel>(tab);

    protected override void OnInit()
    {
        base.OnInit();
        Pages!.UnavailableRequested.Add(this, static tab =>
        {
            if (tab == (int)ActivityTab.WeeklyScore)
                SystemText.ShowMsgTips(TextManager.GetUIString("ActivityPanel_ShowWarsTip1"));
        });
    }
}
