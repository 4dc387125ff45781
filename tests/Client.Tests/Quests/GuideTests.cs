using System.Numerics;
using System.Threading;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Quests;

/// <summary>Guides of the local server, over the game's windows.</summary>
public sealed class GuideTests : ServedRole
{
    private const int Bag = 3;

    private static GuideRecordData Rows => Role.Get<Guide>().guideRecordData;

    [Theory]
    [InlineData(1136, 640)]
    [InlineData(2560, 1080)]
    public void The_frame_lies_around_the_button_at_every_size(int width, int height)
    {
        Screen.Resize(width, height);
        Begin(Bag);

        var (from, to) = CornersOf(nameof(GuidePanel), "ClickTarget");
        var (left, right) = CornersOf(nameof(PlayerMainPanel), "RightTopPanel/Tools/bag");
        Assert.InRange(Vector2.Distance(from + to, left + right), 0, 1);
        Assert.InRange((to.X - from.X) / (right.X - left.X), 1, 1.4f);
    }

    [Fact]
    public void What_the_player_has_done_leads_on_and_the_next_guide_waits_for_the_end()
    {
        Begin(Bag);
        Serve(static player => player.Record(DataViewRecordNameDefine.GuideRecordId).Add(4, 0));

        Press(nameof(PlayerMainPanel), "RightTopPanel/Tools/bag");
        Until(static () => Rows.GetValue(Bag).guideStep == 2);
        WaitFor("StepOverButton");
        Press(nameof(GuidePanel), "StepOverButton");
        Until(static () => !Rows.HasKey(Bag) && Rows.GetValue(4).guideStep == 1);
    }

    [Fact]
    public void A_guide_can_be_left()
    {
        Begin(Bag);
        Press(nameof(GuidePanel), "LeaveButton");
        Until(static () => Rows.GetAllData().Count == 0);
        Settle();
        Assert.False(UIManager.HasPanel<GuidePanel>());
    }

    private void Begin(int guide)
    {
        BecomeReady();
        Serve(player =>
        {
            player.Record(DataViewRecordNameDefine.GuideRecordId).Clear();
            player.Record(DataViewRecordNameDefine.GuideRecordId).Add(guide, 1);
        });
        WaitFor("ClickTarget");
    }

    /// <summary>Guides take their time in real seconds.</summary>
    private void WaitFor(string node)
    {
        for (int i = 0; i < 4000 && NodeOf(nameof(GuidePanel))?.FindChild(node)?.ActiveInTree != true; i++)
        {
            Wait(0.01);
            Thread.Sleep(2);
        }
    }

    private static (Vector2 From, Vector2 To) CornersOf(string panel, string node)
    {
        Area area = NodeOf(panel)!.FindChild(node)!.Area!;
        var rect = area.Rect;
        return (area.ToScreen(new(rect.X, rect.Y)), area.ToScreen(new(rect.Right, rect.Top)));
    }
}
