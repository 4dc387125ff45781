/*
 * Runs SequenceControl's queue of cutscenes through missing resources, early stops, fades and
 * several requests in a row. Tests queue cutscenes with Play or StarCG, step frames with Until,
 * and jump ahead or stop to avoid sitting through the whole sequence. Most finish with ExpectEnd,
 * which checks that the queue is empty, the listeners were called the expected number of times,
 * and the windows and camera are back to normal. The constructor's listener does the counting, so
 * it must be added before a test starts playing.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Presentation;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Framework.Tests;

namespace Orrin.Client.Tests.Presentation;

/// <summary>Cutscenes without a scene and a role.</summary>
public sealed class CutsceneTests : PanelFixture
{
    private static readonly TplCG s_cutscene = new() { ID = 1, Resource = "Rong" };

    private readonly LogCapture _log = new();
    /// <summary>
    /// Raised by 1 by the constructor's listener. One test adds a second listener that raises it by
    /// 10, so the sum tells which were called.
    /// </summary>
    private int _endCount;

    public CutsceneTests()
    {
        AuthoredTables.Register();
        World.Bundles.WaitsForWorkers = true; // or a cutscene could time out while it is still loading
        SequenceControl.onCGCompleteCallbacks.AppendCalls(_ => _endCount++);
    }

    public override void Dispose()
    {
        _log.Dispose();
        base.Dispose();
    }

    [Fact]
    public void MissingCutscenesAreSkipped()
    {
        // Two of the four can be loaded, one missing before them and one after, so the loop below
        // expects exactly two to play.
        Play(new() { ID = 7, Resource = "Lost", ShowFadeInOut = 1 }, s_cutscene, s_cutscene, new() { ID = 8, Resource = "Gone" });
        for (int cutscene = 0; cutscene < 2; cutscene++)
        {
            Until(() => SequenceControl.isPlaying);
            Assert.Null(SequenceControl.Sequence!.FindBelow("Player_CG"));
            // Jumps close to the end and lets the cutscene finish by itself, unlike StopAllCG.
            SequenceControl.Player!.Jump(17.9f);
            Until(() => !SequenceControl.isPlaying);
        }
        ExpectEnd();
        Assert.Contains(_log.Errors, static line => line.Contains("CG:7 load resource failed! Resource:Lost not found"));
    }

    [Fact]
    public void TheScreenFadesInAgainAfterAMissingCutscene()
    {
        Play(new TplCG { ID = 7, Resource = "Lost", ShowFadeInOut = 1 });
        // The fade begins even though nothing can be loaded. ExpectEnd then checks that it is
        // taken away again.
        Until(static () => UIManager.HasPanel<FadeInOutPanel>());
        ExpectEnd();
    }

    [Fact]
    public void TheNextCutsceneEndsTheFadeOfAMissingOne()
    {
        Play(new TplCG { ID = 7, Resource = "Lost", ShowFadeInOut = 1, IsWaitForLoad = 1 });
        Play(s_cutscene);
        Until(() => SequenceControl.isPlaying);
        // Leaves time for the fade to run out while the second cutscene is still playing.
        Wait(1.5);
        Assert.False(UIManager.HasPanel<FadeInOutPanel>());
        Assert.NotEqual(0, MainCamera.Mask);
        SequenceControl.StopAllCG(resetCam: false);
        ExpectEnd();
    }

    [Fact]
    public void TheScreenStaysDarkBetweenTheEndAndTheGame()
    {
        Play(s_cutscene);
        Until(() => SequenceControl.isPlaying);
        SequenceControl.Player!.Jump(17.9f);
        // Steps single frames to stop at the very one in which the queue ends, when the fade must
        // still cover the screen.
        while (SequenceControl.isTotlePlaying)
            World.Step(1 / 60.0);
        Assert.True(UIManager.HasPanel<FadeInOutPanel>());
        ExpectEnd();
    }

    [Fact]
    public void WindowsOfACutsceneCloseWithItEvenIfAnotherFollows()
    {
        Play(s_cutscene);
        Play(s_cutscene);
        Until(() => SequenceControl.isPlaying);
        // Shortly after this point the cutscene opens its QTEPanel, which must not survive into
        // the next cutscene.
        SequenceControl.Player!.Jump(1.05f);
        Until(static () => UIManager.HasPanel<QTEPanel>());
        SequenceControl.StopAllCG(resetCam: false);
        Until(() => SequenceControl.isPlaying);
        Assert.False(UIManager.HasPanel<QTEPanel>());
        SequenceControl.StopAllCG(resetCam: false);
        ExpectEnd();
    }

    [Fact]
    public void RequestsWaitForTheCurrentOneAndListenersAreCalledOnce()
    {
        Play(s_cutscene);
        SequenceControl.StarCG(CGMode.LocalCG, 12345);
        Play(s_cutscene);
        SequenceControl.onCGCompleteCallbacks.AppendCalls(_ => _endCount += 10);
        Until(() => SequenceControl.isPlaying);
        SequenceControl.StopAllCG(resetCam: false);
        // Stopping the first cutscene doesn't end the queue, so no listener may have been called
        // yet.
        Assert.Equal(0, _endCount);
        Until(() => SequenceControl.isPlaying);
        SequenceControl.StopAllCG(resetCam: false);
        // 11 is 1 + 10: both listeners, each once. A call for each request would give more.
        ExpectEnd(endCount: 11);
    }

    [Fact]
    public void ACutsceneStoppedWhileLoadingNeverPlays()
    {
        Play(s_cutscene);
        World.Step(1 / 60.0);
        // The queue is emptied before the stop, so that no waiting cutscene can take the place of
        // the stopped one.
        SequenceControl.ClearCGQuery();
        SequenceControl.StopAllCG(resetCam: true);
        FinishLoading();
        Wait(0.5);
        // The end is still reported once, although the cutscene was stopped while loading.
        ExpectEnd();
    }

    [Fact]
    public void AStoppedCutsceneOfAQuestIsReportedAsDone()
    {
        const int quest = 109;
        // Needed so that the report to the server is recorded in Requests.
        SampleServer.Connect();
        SequenceControl.StarCG(CGMode.TaskCG, quest);
        World.Step(1 / 60.0);
        SequenceControl.StopAllCG(resetCam: true);
        Assert.Contains($"CLIENT_CUSTOMMSG_QUEST_MSG {(int)MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_CG_DONE} {quest}",
            SampleServer.Requests);
        ExpectEnd();
    }

    [Fact]
    public void AnActorHasOneNamePlate()
    {
        UIManager.CreatePanel<PlayerHeadPanel>();
        UIManager.CreatePanel<CGPanel>();
        FinishLoading();
        var window = UIManager.GetPanelScript<CGPanel>()!;
        // Five units in front of the camera, so that the name plate has a visible point to follow.
        var head = new Node("HeadPoint") { Position = MainCamera.Node.Position + (MainCamera.Node.Forward * 5) };
        window.AddHeroInfo("Rong", head);
        window.AddHeroInfo("Rong", head);
        Wait(0.2);
        Assert.Equal(1, window.Node.Find("LowerContent")!.ChildCount);
        window.HideSelf();
        FinishLoading();
    }

    private static void Play(params TplCG[] cutscenes) => SequenceControl.StarCG(CGMode.SpecialCG, new List<TplCG>(cutscenes));

    private void ExpectEnd(int endCount = 1)
    {
        Until(() => !SequenceControl.isTotlePlaying);
        // The queue ends before the last fade does, so the windows are checked only after it has
        // had time to finish.
        Wait(1.5);
        Assert.Equal((endCount, 0, null, false),
            (_endCount, UIManager.visibleCount, UIManager.GetPanelScript<CGPanel>(), UIManager.HasPanel<FadeInOutPanel>()));
        Assert.Equal(MainCamera.BaseMask, MainCamera.Mask);
    }

    private void Until(Func<bool> condition)
    {
        // The condition is checked before the first frame, so one that already holds costs no
        // time. The limit turns a cutscene that never gets there into a failed test instead of an
        // endless loop.
        for (int frame = 0; !condition(); frame++)
        {
            Assert.True(frame < 3000, "it takes too long");
            FinishLoading();
        }
    }
}
