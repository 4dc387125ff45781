/*
 * Plays NPC dialogues and the windows around them for a sample role, and checks when they open,
 * end and report back. The constructor loads the tables and lets the role enter, and Dispose takes
 * the role out before the fixture is torn down. Begin opens a dialogue whose callback raises
 * _endCount, so comparing (_endCount, IsOpen) tells both whether the end was reported exactly once
 * and whether the window is gone.
 */
using Orrin.Client.Features;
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

/// <summary>Dialogues with NPCs.</summary>
public sealed class DialogueTests : PanelFixture
{
    private const string Window = nameof(TaskDialoguePanel);
    private const string ShortDialogue = "task_102_end";
    private const string DialogueWithQuestion = "task_202_end";

    /// <summary>
    /// Starts at zero for each test, because xUnit creates a new instance per test. Within a test
    /// it is never reset, so later assertions expect the running total.
    /// </summary>
    private int _endCount;

    public DialogueTests()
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

    /// <summary>After a wrong answer, the player can try again.</summary>
    [Fact]
    public void AQuestionStaysOpenUntilTheServerEndsIt()
    {
        UIManager.CreatePanel<AnswerPanel>(static window => window.SetAnswerInfo(1, 101, 0));
        FinishLoading();
        Click(nameof(AnswerPanel), "ToggleB");
        Click(nameof(AnswerPanel), "ConfirmBtn");
        // Nothing in this test answers for the server, so the window has only the player's click
        // to react to and must not close on it.
        Wait(10);
        Assert.True(UIManager.HasPanel<AnswerPanel>());
    }

    [Fact]
    public void CallsBackOnceIfThePlayerHasEndedTheDialogue()
    {
        Begin(ShortDialogue);
        PressKey(Key.Space);
        FinishLoading();
        Assert.Equal((1, false), (_endCount, IsOpen));

        Begin(ShortDialogue);
        PressKey(Key.Escape);
        FinishLoading();
        Assert.Equal((2, false), (_endCount, IsOpen));

        // The game closes all windows, as for a change of scene.
        Begin(ShortDialogue);
        UIManager.HideAllPanelAboveNormal(true);
        FinishLoading();
        // The count stays at 2: a dialogue that the game closes is not reported as ended, unlike
        // those the player ended by key.
        Assert.Equal((2, false, 0), (_endCount, IsOpen, UIManager.visibleCount));
    }

    [Fact]
    public void AQuestionWaitsForItsAnswer()
    {
        Begin(DialogueWithQuestion);
        PressKey(Key.Space);
        Assert.Equal(2, NodeOf(Window)!.FindBelow("Options")!.ChildCount);
        Click(Window, "Options/Option(Clone)");
        Assert.Equal("task_202_end_1_a", TextOf("Text_dialogue"));
        PressKey(Key.Space);
        PressKey(Key.Space);
        FinishLoading();
        // The answer has to be clicked first. Only then do two more presses of the space bar carry
        // the dialogue to its end.
        Assert.Equal((1, false), (_endCount, IsOpen));
    }

    [Fact]
    public void WindowsHideTheQuestCard()
    {
        TaskStagePanel.Show(102, TaskStages.TASK_STAGE_LOCK);
        FinishLoading();
        Assert.True(IsVisible());
        UIManager.CreatePanel<MapPanel>();
        FinishLoading();
        Assert.False(IsVisible());
        UIManager.HidePanel<MapPanel>();
        FinishLoading();
        Assert.True(IsVisible());

        // The card keeps its node while hidden and only its opacity drops to 0. A card without an
        // OpacityGroup counts as visible, since null does not match the pattern.
        static bool IsVisible() => NodeOf(nameof(TaskStagePanel))!.GetComponent<OpacityGroup>() is not { Opacity: 0 };
    }

    /// <summary>An automatic walk can arrive while the player looks into the bag.</summary>
    [Fact]
    public void DialoguesWaitUntilTheWindowsAreClosed()
    {
        GameSceneManager.mbSceneLoaded = true;
        UIManager.CreatePanel<KeysPanel>();
        FinishLoading();
        // Begin would create the window directly and so bypass the waiting that is tested here.
        DialogControl.StartCommonDialog(ShortDialogue, "", "", () => _endCount++, auto: false);
        Wait(1);
        Assert.False(IsOpen);
        UIManager.HidePanel<KeysPanel>();
        Wait(1);
        Assert.True(IsOpen);
    }

    [Fact]
    public void AnUnknownDialogueEndsAtOnce()
    {
        Begin("nonsense");
        Assert.Equal((1, false), (_endCount, IsOpen));
    }

    private static string TextOf(string node) => NodeOf(Window)!.FindBelow(node)!.GetComponent<Engine.Windows.Text>()!.Content;

    /// <summary>
    /// Opens the window with a callback that counts ends, then gives it half a second before the
    /// caller presses keys.
    /// </summary>
    private void Begin(string dialogue)
    {
        UIManager.CreatePanel<TaskDialoguePanel>(window => window.Play(new() { talkId = dialogue, callFunction = () => _endCount++ }));
        FinishLoading();
        Wait(0.5);
    }
}
