/*
 * Checks the questions that the game itself asks in the prompt box: how they are answered,
 * replaced, closed by the game or ended by a time limit. Ask shows a question whose callbacks
 * append its text and outcome to _answers, so a missing, wrong or doubled callback shows up in the
 * list. Most waits of 0.3 seconds get past the short time in which a new question ignores input.
 * The tests differ in whether the box has loaded before it is disturbed, since both states must
 * give the same result.
 */
using Orrin.Client.Ui;
using Orrin.Client.Ui.Trials;
using Orrin.Engine;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Ui;

public sealed class SystemPromptTests : PanelFixture
{
    private const string Box = nameof(SystemPrompt);

    private readonly List<string> _answers = [];

    [Theory]
    [InlineData(PromptType.Style.CANCEL_OK, "sure", "one: ok")]
    [InlineData(PromptType.Style.CANCEL_OK, "cancel", "one: cancel")]
    [InlineData(PromptType.Style.OK, "sure", "one: ok")]
    public void TheAnswerComesOnceAndClosesTheBox(PromptType.Style style, string button, string answer)
    {
        Ask("one", style);
        FinishLoading();
        Wait(0.3);
        Click(Box, button);
        // The question is already answered. Another click must not call a callback a second time.
        ClickAt(new(10, 10));
        Assert.Equal([answer], _answers);
        Assert.False(UIManager.HasPanel(Box));
    }

    /// <summary>The first is cancelled, whether it was already shown or not.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ASecondQuestionReplacesTheFirst(bool isShown)
    {
        Ask("one", PromptType.Style.CANCEL_OK);
        if (isShown)
            FinishLoading();
        // Calls funCancel of "one", even if its box was still loading, so its asker isn't left
        // waiting.
        Ask("two", PromptType.Style.OK);
        FinishLoading();
        Wait(0.3);
        Assert.Equal(["one: cancel"], _answers);
        Assert.Equal("two", TextOf(Box, "content"));
        Click(Box, "sure");
        Assert.Equal(["one: cancel", "two: ok"], _answers);
    }

    [Fact]
    public void AnAnswerCanAskTheNextQuestion()
    {
        // Nothing but this funOk asks "follow-up". The player never clicks on "again?", as "other"
        // takes the box, yet the callback runs, and "follow-up" is shown after "other" has been
        // answered.
        SystemPrompt.ShowMsgBox(strContent: "again?", funOk: _ => Ask("follow-up", PromptType.Style.CANCEL_OK));
        FinishLoading();
        Ask("other", PromptType.Style.CANCEL_OK);
        Wait(0.3);
        Click(Box, "sure");
        Click(Box, "sure"); // too soon after it has appeared
        // Also too soon. Otherwise the list would contain "follow-up: cancel".
        PressKey(Key.Escape);
        Assert.Equal(["other: ok"], _answers);
        Wait(0.4);
        Click(Box, "sure");
        Assert.Equal(["other: ok", "follow-up: ok"], _answers);
        Assert.False(UIManager.HasPanel(Box));
    }

    [Fact]
    public void AQuestionClosedByTheGameIsNotAnswered()
    {
        // "one" is closed while it loads and "two" while it is shown. Neither gets a call of
        // funCancel, unlike a question that another one replaces.
        Ask("one", PromptType.Style.CANCEL_OK);
        UIManager.HideAllPanelAboveNormal(true);
        Ask("two", PromptType.Style.CANCEL_OK);
        FinishLoading();
        UIManager.HideAllPanelAboveNormal(false);
        Assert.Empty(_answers);
        Assert.False(SystemPrompt.IsAsking);
    }

    /// <summary>Otherwise the player would stay in a world without a connection, and without a message.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ALastingQuestionStaysUntilItIsAnswered(bool isShown)
    {
        Ask("ordinary", PromptType.Style.CANCEL_OK);
        FinishLoading();
        PanelTable.delayPopDic[nameof(TrialSystem)] = [];
        UIManager.CreatePanel<TrialSystem>();
        SystemPrompt.ShowMsgBox(
            strContent: "lost", style: PromptType.Style.CANCEL_OK, funOk: _ => _answers.Add("again"), funCancel: _ => _answers.Add("leave"),
            bSpaceCancel: false, isLasting: true);
        if (isShown)
            FinishLoading();
        // From here on, a later question, the closing of all windows, the loading screen and a
        // second request for the same window try to displace "lost".
        Ask("later", PromptType.Style.CANCEL_OK);
        UIManager.HideAllPanelAboveNormal(true);
        UIManager.ShowLoadingPanel(true);
        FinishLoading();
        UIManager.CreatePanel<SystemPrompt>();
        Wait(0.3);
        // With bSpaceCancel false, neither Escape nor a click beside the box may choose "leave".
        PressKey(Key.Escape);
        ClickAt(new(10, 10));
        Assert.Empty(_answers);
        PressKey(Key.Enter);
        // Nothing else is in the list, so "ordinary" and "later" were neither answered nor
        // cancelled.
        Assert.Equal(["again"], _answers);
        PanelTable.delayPopDic.Remove(nameof(TrialSystem));
    }

    /// <summary>Players who press Enter twice would otherwise answer a question that they haven't read.</summary>
    [Fact]
    public void AQuickSecondEnterDoesNotAnswerTheNextQuestion()
    {
        PressKey(Key.Enter);
        Wait(0.5); // the server's answer takes time
        Ask("pay?", PromptType.Style.CANCEL_OK);
        FinishLoading();
        // Comes as soon as the box has loaded and is ignored. The one 0.3 seconds later counts.
        PressKey(Key.Enter);
        Assert.Empty(_answers);
        Wait(0.3);
        PressKey(Key.Enter);
        Assert.Equal(["pay?: ok"], _answers);
    }

    [Fact]
    public void ClosesWhenItsTimeIsOver()
    {
        SystemPrompt.ShowMsgBox(
            strContent: "hurry", funOk: _ => _answers.Add("ok"), limitTimeToClose: 2, cancelText: "No",
            limitTimeCallBack: () => _answers.Add("late"));
        FinishLoading();
        Wait(0.1);
        // Less than two seconds are left, so the number is rounded up.
        Assert.Equal("No (2)", TextOf(Box, "cancelText"));
        Wait(2.5);
        // The end of the time calls limitTimeCallBack and not funOk.
        Assert.Equal(["late"], _answers);
        Assert.False(UIManager.HasPanel(Box));
    }

    [Fact]
    public void EscapeCancelsAndWaitingRoutinesEndWhenWindowsAreCleared()
    {
        Ask("one", PromptType.Style.CANCEL_OK);
        FinishLoading();
        Wait(0.3);
        PressKey(Key.Escape);
        Assert.Equal(["one: cancel"], _answers);
        // An Escape shortly before a player's question keeps the next Escape from refusing it, as
        // PlayerQuestionTests shows. So some time passes first.
        Wait(1);

        SystemPrompt.ShowPlayerQuestion("team Sera Wren", "Come along?", () => _answers.Add("come"), () => _answers.Add("stay"));
        FinishLoading();
        Wait(0.3);
        PressKey(Key.Escape);
        Assert.Equal("stay", _answers[^1]);

        // The first round clears the windows when the box is shown, the second while it is still
        // loading.
        for (int i = 0; i < 2; i++)
        {
            // No choice yet. The routine must end with 1 in both rounds instead of waiting for a
            // box that no longer exists.
            int choice = -1;
            MainCamera.StartRoutine(SystemPrompt.WaitMessageBox(2, "retry?", onChoose: chosen => choice = chosen));
            if (i == 0)
                FinishLoading();
            UIManager.ClearAllPanel();
            // Lets the routine run once more without any time passing.
            World.Step(0);
            Assert.Equal(1, choice);
        }
    }

    private void Ask(string content, PromptType.Style style) => SystemPrompt.ShowMsgBox(
        strContent: content, style: style, funOk: _ => _answers.Add(content + ": ok"), funCancel: _ => _answers.Add(content + ": cancel"));
}
