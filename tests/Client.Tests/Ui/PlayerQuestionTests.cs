using Orrin.Client.Resources;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Client.Ui.Trials;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Ui;

/// <summary>Questions that other players ask.</summary>
public sealed class PlayerQuestionTests : PanelFixture
{
    private const string Box = nameof(SystemPrompt);

    private readonly List<string> _answers = [];

    public PlayerQuestionTests()
    {
        TemplateManager.Init(null);
        FinishLoading();
        SampleRole.Enter();
    }

    private static string Shown => NodeOf(Box)!.FindBelow("content")!.GetComponent<Text>()!.Content;

    [Fact]
    public void TheyWaitForTheGamesOwnAndTakeNobodysPlace()
    {
        AskFor("team Quill");
        FinishLoading();
        Ask("leave?");
        FinishLoading();
        AskFor("friend Mei");
        AskFor("friend Old Qiu");
        AskFor("friend Mei");
        SystemPrompt.Withdraw("friend Old Qiu");
        Wait(0.3);
        Assert.Equal("leave?", Shown);
        Assert.Empty(_answers);

        Click(Box, "sure");
        Wait(0.5);
        Assert.Equal("team Quill", Shown);
        ClickAt(new(10, 10));
        Wait(0.3);
        Click(Box, "cancel");
        Wait(0.5);

        // Enter is for whoever wants to write meanwhile.
        PressKey(Key.Enter);
        PressKey(Key.Y);
        Assert.Equal(["leave?: ok", "team Quill: no", "friend Mei: yes"], _answers);
        Assert.False(UIManager.HasPanel(Box));
    }

    [Fact]
    public void APressThatWasMeantForWhatLayThereAnswersNothing()
    {
        AskFor("team Quill");
        FinishLoading();
        Click(Box, "sure");
        Assert.Empty(_answers);
        Wait(0.3);
        Click(Box, "sure");
        Assert.Equal(["team Quill: yes"], _answers);
    }

    [Fact]
    public void WhoeverClosesOneThingAfterTheOtherRefusesNobody()
    {
        PressKey(Key.Escape);
        AskFor("team Quill");
        Wait(0.5);
        PressKey(Key.Escape);
        Wait(1.5);
        Assert.Empty(_answers);
        Assert.Equal("team Quill", Shown);
    }

    /// <summary>The player may never take notice of it, and he can still join a battle later.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatTheGameOffersKeepsNobodyWaiting(bool isBattle)
    {
        if (isBattle)
            SystemPrompt.ShowPlayerQuestion("news", "news", static () => { }, answerSeconds: 600);
        else
            SystemPrompt.ShowOffer("news");
        FinishLoading();
        AskFor("team Quill");
        Wait(0.5);
        Assert.Equal("team Quill", Shown);
        Click(Box, "cancel");
        Wait(0.5);
        Assert.Equal("news", Shown);
    }

    /// <summary>Nobody waits longer than a minute, whether the player has seen his question or not.</summary>
    [Fact]
    public void TheyAreRefusedWhenTheirTimeIsOver()
    {
        Ask("leave?");
        AskFor("team Quill");
        FinishLoading();
        Wait(40);
        AskFor("friend Mei");
        Wait(21);
        Assert.Equal(["team Quill: no"], _answers);
        Click(Box, "sure");
        Wait(0.5);
        Assert.StartsWith("UI_Common_Cancel (3", NodeOf(Box)!.FindBelow("cancelText")!.GetComponent<Text>()!.Content);
        Wait(40);
        Assert.Equal(["team Quill: no", "leave?: ok", "friend Mei: no"], _answers);
        Assert.False(UIManager.HasPanel(Box));
    }

    [Fact]
    public void WhoeverComesAfterAnotherHasAMinuteOfHisOwn()
    {
        // The next question uses the first one's object.
        PoolManagerUtils.GetPools<PromptType>(PoolManagerUtils.PoolKey.Object_PromptType)!.Clear();
        AskFor("team Quill");
        Wait(30);
        Click(Box, "cancel");
        AskFor("friend Mei");
        Wait(40);
        Assert.Equal(["team Quill: no"], _answers);
    }

    /// <summary>He only hears that he has had his minute.</summary>
    /// <param name="isShown">Otherwise the box is still on its way.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhomADoorOrHisDeathInterruptsIsAskedAgain(bool isShown)
    {
        AskFor("friend Mei");
        if (isShown)
            FinishLoading();
        UIManager.HideAllPanelAboveNormal(true);
        Wait(1);
        Assert.Empty(_answers);
        Click(Box, "sure");
        Assert.Equal(["friend Mei: yes"], _answers);
    }

    /// <summary>
    /// A battle can be joined for long: whoever had no time at its beginning has a whole minute to think about it,
    /// unless he can't come any more.
    /// </summary>
    [Fact]
    public void WhatCanWaitLongerIsShownForAMinute()
    {
        bool canCome = true;
        Ask("leave?");
        SystemPrompt.ShowPlayerQuestion("battle", "battle", () => { }, () => _answers.Add("battle: no"), answerSeconds: 600);
        SystemPrompt.ShowPlayerQuestion("boss", "boss", () => { }, () => _answers.Add("boss: no"), answerSeconds: 600,
            isNeeded: () => canCome);
        FinishLoading();
        Wait(100);
        Click(Box, "sure");
        Wait(50);
        Assert.Equal("battle", Shown);
        canCome = false;
        Wait(11);
        Assert.Equal(["leave?: ok", "battle: no"], _answers);
        Assert.False(UIManager.HasPanel(Box));
    }

    /// <summary>Boxes wait until a dialogue is over, but nobody waits that long for an answer.</summary>
    [Fact]
    public void NoEmptyBoxComesAfterALongDialogue()
    {
        PanelTable.delayPopDic[nameof(TrialSystem)] = [];
        UIManager.CreatePanel<TrialSystem>();
        AskFor("friend Mei");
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

    private void AskFor(string matter) =>
        SystemPrompt.ShowPlayerQuestion(matter, matter, () => _answers.Add(matter + ": yes"), () => _answers.Add(matter + ": no"));
}
