/*
 * Plays talks in the dialogue window and checks when their follow-up runs, by counting its calls
 * in _ends. Most talks start through Begin; the tests then press keys, click or hide panels and
 * compare the count with whether the window is still open. One test goes through DialogControl
 * while another window is in the way, and one watches the quest card instead of a talk. The
 * constructor sets up tables and the sample role for each test, and Dispose takes the role away
 * again.
 */
using Orrin.Client.MainView.Maps;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Data.Tables;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Quests;

/// <summary>Talks as the player reads them.</summary>
public sealed class TalkTests : PanelFixture
{
    private const string Window = nameof(TaskDialoguePanel);
    private const string Short = "task_102_end";
    private const string Asking = "task_202_end";

    /// <summary>
    /// xUnit builds a new instance for each test, so this starts at zero, but it adds up over the
    /// talks within one test.
    /// </summary>
    private int _ends;

    public TalkTests()
    {
        TemplateManager.Init(null);
        FinishLoading();
        SampleRole.Enter();
    }

    private static bool IsOpen => UIManager.HasPanel<TaskDialoguePanel>();

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }

    [Fact]
    public void WhatFollowsATalkIsDoneOnceAndOnlyWhenItWasHeard()
    {
        Begin(Short);
        PressKey(Key.Space);
        FinishLoading();
        Assert.Equal((1, false), (_ends, IsOpen));

        // Leaving with Escape still counts as heard: the follow-up runs and the count goes from 1
        // to 2.
        Begin(Short);
        PressKey(Key.Escape);
        FinishLoading();
        Assert.Equal((2, false), (_ends, IsOpen));

        // The player is taken elsewhere.
        Begin(Short);
        // Hiding by force closes the talk without its follow-up, so the count has to stay at 2.
        UIManager.HideAllPanelAboveNormal(true);
        FinishLoading();
        Assert.Equal((2, false, 0), (_ends, IsOpen, UIManager.visibleCount));
    }

    [Fact]
    public void AQuestionWaitsForItsAnswer()
    {
        Begin(Asking);
        PressKey(Key.Space);
        Assert.Equal(2, NodeOf(Window)!.FindBelow("Options")!.ChildCount);
        // The answer leads to a line of its own, and the follow-up has run once when the talk is
        // over, not when the answer is picked.
        Click(Window, "Options/Option(Clone)");
        Assert.Equal("task_202_end_1_a", Read("Text_dialogue"));
        PressKey(Key.Space);
        PressKey(Key.Space);
        FinishLoading();
        Assert.Equal((1, false), (_ends, IsOpen));
    }

    [Fact]
    public void AQuestsCardLiesOverNoWindow()
    {
        TaskStagePanel.Show(102, TaskStages.TASK_STAGE_LOCK);
        FinishLoading();
        Assert.True(IsSeen());
        UIManager.CreatePanel<MapPanel>();
        FinishLoading();
        Assert.False(IsSeen());
        UIManager.HidePanel<MapPanel>();
        FinishLoading();
        Assert.True(IsSeen());

        // The card's node stays in place below the map and only its opacity tells. A node without
        // an OpacityGroup counts as seen, because the pattern rejects nothing but an opacity of
        // exactly 0.
        static bool IsSeen() => NodeOf(nameof(TaskStagePanel))!.GetComponent<OpacityGroup>() is not { Opacity: 0 };
    }

    /// <summary>The role walks on while the player looks into his bag, and arrives.</summary>
    [Fact]
    public void PeopleWaitUntilTheWindowsAreClosed()
    {
        GameSceneManager.mbSceneLoaded = true;
        UIManager.CreatePanel<KeysPanel>();
        FinishLoading();
        DialogControl.StartCommonDialog(Short, "", "", () => _ends++, auto: false);
        // The talk is asked for only once, while KeysPanel is open, so it has to be kept and not
        // dropped: it opens within a second after that panel is hidden.
        Wait(1);
        Assert.False(IsOpen);
        UIManager.HidePanel<KeysPanel>();
        Wait(1);
        Assert.True(IsOpen);
    }

    [Fact]
    public void AnUnknownTalkIsOverAtOnce()
    {
        // Even without a talk to play, callFunction runs once, so that whatever waits for the end
        // goes on.
        Begin("nonsense");
        Assert.Equal((1, false), (_ends, IsOpen));
    }

    private static string Read(string text) => NodeOf(Window)!.FindBelow(text)!.GetComponent<Engine.Windows.Text>()!.Content;

    private void Begin(string talk)
    {
        UIManager.CreatePanel<TaskDialoguePanel>(window => window.Play(new() { talkId = talk, callFunction = () => _ends++ }));
        FinishLoading();
        Wait(0.5);
    }
}
