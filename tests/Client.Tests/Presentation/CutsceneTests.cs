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

/// <summary>Cutscenes without a scene and a role: nothing that they lack keeps the player waiting.</summary>
public sealed class CutsceneTests : PanelFixture
{
    private static readonly TplCG s_cutscene = new() { ID = 1, Resource = "Rong" };

    private readonly LogCapture _log = new();
    private int _ends;

    public CutsceneTests()
    {
        AuthoredTables.Register();
        World.Bundles.WaitsForWorkers = true; // a cutscene's patience is counted in the test's time
        SequenceControl.onCGCompleteCallbacks.AppendCalls(_ => _ends++);
    }

    public override void Dispose()
    {
        _log.Dispose();
        base.Dispose();
    }

    [Fact]
    public void What_is_missing_is_left_out()
    {
        Play(new() { ID = 7, Resource = "Lost", ShowFadeInOut = 1 }, s_cutscene, s_cutscene, new() { ID = 8, Resource = "Gone" });
        for (int cutscene = 0; cutscene < 2; cutscene++)
        {
            Until(() => SequenceControl.isPlaying);
            Assert.Null(SequenceControl.Sequence!.FindBelow("Player_CG"));
            SequenceControl.Player!.Jump(17.9f);
            Until(() => !SequenceControl.isPlaying);
        }
        ExpectEnd();
        Assert.Contains(_log.Errors, static line => line.Contains("CG:7 load resource failed! Resource:Lost not found"));
    }

    [Fact]
    public void It_grows_light_again_where_there_is_no_cutscene()
    {
        Play(new TplCG { ID = 7, Resource = "Lost", ShowFadeInOut = 1 });
        Until(static () => UIManager.HasPanel<FadeInOutPanel>());
        ExpectEnd();
    }

    [Fact]
    public void The_next_cutscene_takes_the_dark_of_one_that_never_came()
    {
        Play(new TplCG { ID = 7, Resource = "Lost", ShowFadeInOut = 1, IsWaitForLoad = 1 });
        Play(s_cutscene);
        Until(() => SequenceControl.isPlaying);
        Wait(1.5);
        Assert.False(UIManager.HasPanel<FadeInOutPanel>());
        Assert.NotEqual(0, MainCamera.Mask);
        SequenceControl.StopAllCG(resetCam: false);
        ExpectEnd();
    }

    [Fact]
    public void Nothing_flashes_between_the_dark_end_and_the_game()
    {
        Play(s_cutscene);
        Until(() => SequenceControl.isPlaying);
        SequenceControl.Player!.Jump(17.9f);
        while (SequenceControl.isTotlePlaying)
            World.Step(1 / 60.0);
        Assert.True(UIManager.HasPanel<FadeInOutPanel>());
        ExpectEnd();
    }

    [Fact]
    public void What_a_cutscene_has_opened_ends_with_it_also_when_another_follows()
    {
        Play(s_cutscene);
        Play(s_cutscene);
        Until(() => SequenceControl.isPlaying);
        SequenceControl.Player!.Jump(1.05f);
        Until(static () => UIManager.HasPanel<QTEPanel>());
        SequenceControl.StopAllCG(resetCam: false);
        Until(() => SequenceControl.isPlaying);
        Assert.False(UIManager.HasPanel<QTEPanel>());
        SequenceControl.StopAllCG(resetCam: false);
        ExpectEnd();
    }

    [Fact]
    public void The_next_request_waits_and_all_are_told_once()
    {
        Play(s_cutscene);
        SequenceControl.StarCG(CGMode.LocalCG, 12345);
        Play(s_cutscene);
        SequenceControl.onCGCompleteCallbacks.AppendCalls(_ => _ends += 10);
        Until(() => SequenceControl.isPlaying);
        SequenceControl.StopAllCG(resetCam: false);
        Assert.Equal(0, _ends);
        Until(() => SequenceControl.isPlaying);
        SequenceControl.StopAllCG(resetCam: false);
        ExpectEnd(ends: 11);
    }

    [Fact]
    public void A_scene_left_while_it_loads_never_sees_it()
    {
        Play(s_cutscene);
        World.Step(1 / 60.0);
        SequenceControl.ClearCGQuery();
        SequenceControl.StopAllCG(resetCam: true);
        FinishLoading();
        Wait(0.5);
        ExpectEnd();
    }

    [Fact]
    public void A_quest_need_not_wait_for_a_cutscene_whose_scene_was_left()
    {
        const int quest = 109;
        SampleServer.Connect();
        SequenceControl.StarCG(CGMode.TaskCG, quest);
        World.Step(1 / 60.0);
        SequenceControl.StopAllCG(resetCam: true);
        Assert.Contains($"CLIENT_CUSTOMMSG_QUEST_MSG {(int)MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_CG_DONE} {quest}",
            SampleServer.Requests);
        ExpectEnd();
    }

    [Fact]
    public void An_actor_has_one_name_over_his_head()
    {
        UIManager.CreatePanel<PlayerHeadPanel>();
        UIManager.CreatePanel<CGPanel>();
        FinishLoading();
        var window = UIManager.GetPanelScript<CGPanel>()!;
        var head = new Node("HeadPoint") { Position = MainCamera.Node.Position + (MainCamera.Node.Forward * 5) };
        window.AddHeroInfo("Rong", head);
        window.AddHeroInfo("Rong", head);
        Wait(0.2);
        Assert.Equal(1, window.Node.Find("LowerContent")!.ChildCount);
        window.HideSelf();
        FinishLoading();
    }

    private static void Play(params TplCG[] cutscenes) => SequenceControl.StarCG(CGMode.SpecialCG, new List<TplCG>(cutscenes));

    private void ExpectEnd(int ends = 1)
    {
        Until(() => !SequenceControl.isTotlePlaying);
        Wait(1.5);
        Assert.Equal((ends, 0, null, false),
            (_ends, UIManager.visibleCount, UIManager.GetPanelScript<CGPanel>(), UIManager.HasPanel<FadeInOutPanel>()));
        Assert.Equal(MainCamera.BaseMask, MainCamera.Mask);
    }

    private void Until(Func<bool> isSo)
    {
        for (int frame = 0; !isSo(); frame++)
        {
            Assert.True(frame < 3000, "it takes too long");
            FinishLoading();
        }
    }
}
