/*
 * Checks the quick-time event of QTEPanel together with the cutscene it interrupts. The
 * constructor starts a cutscene, waits until it plays and then opens the window, which pauses it.
 * The tests wait or click, then read the slider and SequenceControl.isPlaying. Dispose stops the
 * cutscene, as SequenceControl keeps it in static state.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Data.Tables;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Presentation;

/// <summary>A quick-time event, which pauses its cutscene.</summary>
public sealed class QuickTimeEventTests : PanelFixture
{
    private const string Window = nameof(QTEPanel);

    public QuickTimeEventTests()
    {
        AuthoredTables.Register();
        World.Bundles.WaitsForWorkers = true; // or the cutscene could time out while it is still loading
        SequenceControl.StarCG(CGMode.Single, new TplCG { Resource = "Arrival" });
        // The cutscene has to be playing before the window opens, or there would be nothing to
        // pause.
        while (!SequenceControl.isPlaying)
            FinishLoading();
        Open();
    }

    private static bool IsOpen => UIManager.HasPanel<QTEPanel>();

    private static float Bar => NodeOf(Window)!.GetComponentBelow<Slider>()!.Value;

    public override void Dispose()
    {
        SequenceControl.StopAllCG(resetCam: true);
        base.Dispose();
    }

    [Fact]
    public void ClicksLowerTheBarForSomeSecondsUntilTheCutsceneContinues()
    {
        Wait(3);
        // Without clicks the bar stays near the middle and the window stays open, even after three
        // seconds.
        Assert.InRange(Bar, 0.48f, 0.52f);
        PressFor(seconds: 2);
        Assert.InRange(Bar, 0.05f, 0.45f);
        Assert.False(SequenceControl.isPlaying);

        // The event ends even if the player never stops clicking.
        PressFor(seconds: 8);
        Assert.Equal((false, true), (IsOpen, SequenceControl.isPlaying));
    }

    [Fact]
    public void ClosingTheWindowContinuesTheCutsceneAndResetsTheBar()
    {
        PressFor(seconds: 1);
        UIManager.HidePanel(Window);
        Wait(0.1);
        Assert.Equal((false, true), (IsOpen, SequenceControl.isPlaying));

        Open();
        // Opening the window while it is open must neither restart the cutscene nor disturb the
        // bar.
        Open();
        Wait(1);
        Assert.Equal((true, false), (IsOpen, SequenceControl.isPlaying));
        // The clicks of the first round had moved the bar, so the middle value proves that it was
        // reset.
        Assert.InRange(Bar, 0.48f, 0.52f);

        // The end of the cutscene also closes the window.
        SequenceControl.StopAllCG(resetCam: false);
        Wait(0.1);
        Assert.False(IsOpen);
    }

    private void Open()
    {
        UIManager.CreatePanel<QTEPanel>();
        FinishLoading();
    }

    private void PressFor(double seconds)
    {
        // A turn counts as 0.12 seconds, so 2 seconds make at most 17 clicks (0 to 1.92). The loop
        // also ends when the window closes, because there is no button left to click.
        for (double time = 0; time < seconds && IsOpen; time += 0.12)
        {
            Click(Window, "Button");
            Wait(0.1);
        }
    }
}
