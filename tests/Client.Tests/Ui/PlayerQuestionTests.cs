/*
 * Checks how the one prompt box is shared between questions of the game, asked with Ask, and those
 * of other players, asked with AskAsPlayer. The callbacks of both helpers append the question and
 * its outcome to _answers, so the list shows who got which answer and in what order. The box takes
 * some frames to load and ignores clicks that come too early, so the tests let time pass with
 * FinishLoading and Wait before they answer. The role is entered once the tables have loaded and
 * is left before the world is closed.
 */
using Orrin.Client.Features;
using Orrin.Client.Resources;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Client.Ui.Trials;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Ui;

/// <summary>Questions of other players.</summary>
public sealed class PlayerQuestionTests : PanelFixture
{
    private const string Box = nameof(SystemPrompt);

    /// <summary>
    /// Starts empty for each test, because xUnit creates a new instance of the class for each.
    /// </summary>
    private readonly List<string> _answers = [];

    public PlayerQuestionTests()
    {
        TemplateManager.Init(null);
        FinishLoading();
        SampleRole.Enter();
    }

    private static string Shown => TextOf(Box, "content");

    [Fact]
    public void WaitForTheGamesQuestionsAndReplaceNone()
    {
        AskAsPlayer("team Quill");
        FinishLoading();
        Ask("leave?");
        FinishLoading();
        // This waits behind "leave?". The same subject is asked again two lines below, while it is
        // still waiting, and must not be queued twice: the list at the end has a single "friend
        // Mei: yes" and the box is gone.
        AskAsPlayer("friend Mei");
        AskAsPlayer("friend Old Qiu");
        AskAsPlayer("friend Mei");
        // A withdrawn question disappears without an answer, so neither a yes nor a no of Old Qiu
        // is expected.
        SystemPrompt.Withdraw("friend Old Qiu");
        Wait(0.3);
        Assert.Equal("leave?", Shown);
        Assert.Empty(_answers);

        Click(Box, "sure");
        Wait(0.5);
        Assert.Equal("team Quill", Shown);
        // A click beside the box doesn't refuse a player. If it did, the click on "cancel" below
        // would hit the question of friend Mei instead.
        ClickAt(new(10, 10));
        Wait(0.3);
        Click(Box, "cancel");
        Wait(0.5);

        // Enter opens the chat, so it doesn't answer.
        PressKey(Key.Enter);
        PressKey(Key.Y);
        Assert.Equal(["leave?: ok", "team Quill: no", "friend Mei: yes"], _answers);
        Assert.False(UIManager.HasPanel(Box));
    }

    [Fact]
    public void AClickRightAfterTheQuestionAppearsIsIgnored()
    {
        AskAsPlayer("team Quill");
        FinishLoading();
        Click(Box, "sure");
        Assert.Empty(_answers);
        // After 0.3 seconds, the same click counts.
        Wait(0.3);
        Click(Box, "sure");
        Assert.Equal(["team Quill: yes"], _answers);
    }

    /// <summary>The click was meant for the question of the other player.</summary>
    [Fact]
    public void AClickRightAfterAQuestionOfTheGameTookTheirPlaceIsIgnored()
    {
        SystemPrompt.ShowPlayerQuestion("duel", "duel", static () => { }, isUrgent: true);
        // The duel has now been shown long enough to accept clicks. So the click below is only
        // ignored if the delay starts anew when "leave?" takes the box.
        Wait(0.5);
        Ask("leave?");
        FinishLoading();
        Click(Box, "sure");
        Assert.Empty(_answers);
        Wait(0.3);
        Click(Box, "sure");
        Assert.Equal(["leave?: ok"], _answers);
    }

    [Fact]
    public void ARepeatedEscapeRefusesNobody()
    {
        PressKey(Key.Escape);
        AskAsPlayer("team Quill");
        Wait(0.5);
        // The question has been there for half a second, but an Escape came right before it. This
        // one must leave it open and unanswered.
        PressKey(Key.Escape);
        Wait(1.5);
        Assert.Empty(_answers);
        Assert.Equal("team Quill", Shown);
    }

    [Fact]
    public void EscapeClosesTheWindowBelowBeforeItRefuses()
    {
        UIManager.CreatePanel<EscortPanel>();
        FinishLoading();
        Wait(11);
        AskAsPlayer("guild Nine");
        Wait(0.5);
        Assert.Equal("guild Nine", Shown);
        // Although the box is already shown, this Escape goes to EscortPanel. The next one reaches
        // the question.
        PressKey(Key.Escape);
        Wait(0.5);
        Assert.False(UIManager.HasPanel<EscortPanel>());
        Assert.Empty(_answers);
        PressKey(Key.Escape);
        Assert.Equal(["guild Nine: no"], _answers);
    }

    /// <summary>An offer may stay unanswered, and a battle can still be joined later.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OffersOfTheGameDoNotDelayQuestionsOfPlayers(bool isBattle)
    {
        // Both kinds give way to the later question of a player and return to the box once that is
        // answered.
        if (isBattle)
            SystemPrompt.ShowPlayerQuestion("news", "news", static () => { }, answerSeconds: 600);
        else
            SystemPrompt.ShowOffer("news");
        FinishLoading();
        AskAsPlayer("team Quill");
        Wait(0.5);
        Assert.Equal("team Quill", Shown);
        Click(Box, "cancel");
        Wait(0.5);
        Assert.Equal("news", Shown);
    }

    /// <summary>Questions that the player hasn't seen are refused, too.</summary>
    [Fact]
    public void AreRefusedAfterAMinute()
    {
        Ask("leave?");
        AskAsPlayer("team Quill");
        FinishLoading();
        Wait(40);
        AskAsPlayer("friend Mei");
        // Now 61 seconds have passed for team Quill, which is refused while it still waits behind
        // "leave?". Friend Mei, asked at 40 seconds, has used up only 21.
        Wait(21);
        Assert.Equal(["team Quill: no"], _answers);
        Click(Box, "sure");
        Wait(0.5);
        // About 38 of Mei's 60 seconds are left, so the number begins with a 3. The time spent
        // waiting has been counted.
        Assert.StartsWith("UI_Common_Cancel (3", TextOf(Box, "cancelText"));
        Wait(40);
        Assert.Equal(["team Quill: no", "leave?: ok", "friend Mei: no"], _answers);
        Assert.False(UIManager.HasPanel(Box));
    }

    [Fact]
    public void EachQuestionHasItsOwnMinute()
    {
        // The next question uses the first one's object.
        PoolManagerUtils.GetPools<PromptType>(PoolManagerUtils.PoolKey.Object_PromptType)!.Clear();
        AskAsPlayer("team Quill");
        Wait(30);
        Click(Box, "cancel");
        AskAsPlayer("friend Mei");
        // This ends 70 seconds after the first question but 40 after the second. If the reused
        // object kept its old deadline, friend Mei would be refused 30 seconds after asking.
        Wait(40);
        Assert.Equal(["team Quill: no"], _answers);
    }

    /// <summary>The other player gets no answer meanwhile.</summary>
    /// <param name="isShown">Otherwise the box is still loading.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ReturnAfterAllWindowsWereClosed(bool isShown)
    {
        AskAsPlayer("friend Mei");
        if (isShown)
            FinishLoading();
        UIManager.HideAllPanelAboveNormal(true);
        // Gives the box time to come back by itself and to accept clicks again.
        Wait(1);
        Assert.Empty(_answers);
        Click(Box, "sure");
        Assert.Equal(["friend Mei: yes"], _answers);
    }

    [Fact]
    public void AnExpiredQuestionCanLeadToAnother()
    {
        SystemPrompt.ShowPlayerQuestion("duel", "duel", static () => { }, () => Ask("another?"));
        // A minute until the duel expires, and two seconds for the box of the question that its
        // refusal asks.
        Wait(62);
        Assert.Equal("another?", Shown);
    }

    /// <summary>
    /// A battle can be joined for a long time. So its question is shown for a whole minute once the player has time, unless the player can
    /// no longer join.
    /// </summary>
    [Fact]
    public void LongInvitationsAreShownForAMinute()
    {
        bool canJoin = true;
        Ask("leave?");
        SystemPrompt.ShowPlayerQuestion("battle", "battle", () => { }, () => _answers.Add("battle: no"), answerSeconds: 600);
        SystemPrompt.ShowPlayerQuestion("boss", "boss", () => { }, () => _answers.Add("boss: no"), answerSeconds: 600,
            isNeeded: () => canJoin);
        FinishLoading();
        // Longer than a minute, yet neither invitation has expired, as their time to be answered
        // is 600 seconds.
        Wait(100);
        Click(Box, "sure");
        // "battle" appeared at about 100 seconds, so its minute lasts until about 160. At 150 it
        // must still be there.
        Wait(50);
        Assert.Equal("battle", Shown);
        // Concerns "boss" alone, which is still waiting. It is then dropped silently: there is no
        // "boss: no", and the box closes after "battle" has expired.
        canJoin = false;
        Wait(11);
        Assert.Equal(["leave?: ok", "battle: no"], _answers);
        Assert.False(UIManager.HasPanel(Box));
    }

    /// <summary>Boxes wait until a dialogue is over, but a question expires after a minute.</summary>
    [Fact]
    public void AnExpiredQuestionIsNotShownAfterADialogue()
    {
        // With this entry, boxes wait as long as TrialSystem is open. The table is static, so the
        // entry is removed at the end, or later tests would see it.
        PanelTable.delayPopDic[nameof(TrialSystem)] = [];
        UIManager.CreatePanel<TrialSystem>();
        AskAsPlayer("friend Mei");
        Wait(61);
        Assert.Equal(["friend Mei: no"], _answers);
        UIManager.HidePanel<TrialSystem>();
        FinishLoading();
        Assert.False(UIManager.HasPanel(Box));
        PanelTable.delayPopDic.Remove(nameof(TrialSystem));
    }

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }

    private void Ask(string content) => SystemPrompt.ShowMsgBox(
        strContent: content, style: PromptType.Style.CANCEL_OK,
        funOk: _ => _answers.Add(content + ": ok"), funCancel: _ => _answers.Add(content + ": cancel"));

    /// <summary>
    /// The subject serves as the text, too. It also identifies the question when it is repeated or
    /// withdrawn.
    /// </summary>
    private void AskAsPlayer(string subject) =>
        SystemPrompt.ShowPlayerQuestion(subject, subject, () => _answers.Add(subject + ": yes"), () => _answers.Add(subject + ": no"));
}
