/*
 * Follows a cutscene that QTEPanel holds up until the player's trial is over. The constructor
 * brings the cutscene to the point where it plays and opens the window. The tests press its button
 * or close it, and compare the bar, the window and SequenceControl.isPlaying. Dispose ends the
 * cutscene before the base class cleans up.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Data.Tables;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Presentation;

/// <summary>A cutscene waits until the player has tried his strength.</summary>
public sealed class TrialOfStrengthTests : PanelFixture
{
    private const string Trial = nameof(QTEPanel);

    public TrialOfStrengthTests()
    {
        AuthoredTables.Register();
        World.Bundles.WaitsForWorkers = true; // a cutscene's patience is counted in the test's time
        SequenceControl.StarCG(CGMode.Single, new TplCG { Resource = "Arrival" });
        // StarCG returns before the cutscene plays, so loading is repeated until it does. The
        // window opened next needs a running cutscene to hold up.
        while (!SequenceControl.isPlaying)
            FinishLoading();
        Open();
    }

    private static bool IsOpen => UIManager.HasPanel<QTEPanel>();

    private static float Bar => NodeOf(Trial)!.GetComponentBelow<Slider>()!.Value;

    public override void Dispose()
    {
        SequenceControl.StopAllCG(resetCam: true);
        base.Dispose();
    }

    [Fact]
    public void PressesHelpForSixSecondsAndThenTheCutsceneGoesOn()
    {
        Wait(3);
        // Waiting alone neither moves the bar nor ends the trial.
        Assert.InRange(Bar, 0.48f, 0.52f);
        PressFor(seconds: 2);
        // Two seconds of presses push the bar below the middle but don't decide the trial, so the
        // cutscene still waits.
        Assert.InRange(Bar, 0.05f, 0.45f);
        Assert.False(SequenceControl.isPlaying);

        // Whoever never tires loses all the same.
        PressFor(seconds: 8);
        Assert.Equal((false, true), (IsOpen, SequenceControl.isPlaying));
    }

    [Fact]
    public void ClosedInTheMiddleItLetsTheCutsceneGoOnAndBeginsAnewTheNextTime()
    {
        PressFor(seconds: 1);
        UIManager.HidePanel(Trial);
        Wait(0.1);
        Assert.Equal((false, true), (IsOpen, SequenceControl.isPlaying));

        Open();
        // The second call finds the window open and must change nothing.
        Open();
        Wait(1);
        Assert.Equal((true, false), (IsOpen, SequenceControl.isPlaying));
        // One second without presses leaves the bar in the middle, so nothing of the interrupted
        // trial was kept.
        Assert.InRange(Bar, 0.48f, 0.52f);

        // Nobody else would close it.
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
        // Time is counted in turns of 0.12 seconds: 1 second gives up to 9 presses, 8 seconds up
        // to 67. Checking IsOpen first matters, since the trial may close the window in between.
        for (double time = 0; time < seconds && IsOpen; time += 0.12)
        {
            Click(Trial, "Button");
            Wait(0.1);
        }
    }
}
