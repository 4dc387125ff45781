/*
 * Tests how Interruptions orders everything that wants the player's attention: questions, awards,
 * moments, lessons, offers and windows. A test makes requests with Ask, Interruptions.Open or
 * SystemPrompt, changes the fight state or the open windows, and lets time pass, since requests
 * are shown and hidden as time advances. Requests made through Ask record themselves in _shown and
 * _visible instead of opening a window. The constructor enters a role and calls OnReady on its
 * queue; tests that replace the role repeat both steps.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Nations;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Shop;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Tests.Quests;

/// <summary>The queue for questions, awards, guides and the like.</summary>
public sealed class SpeechTests : PanelFixture
{
    private readonly CRoleObject _role;
    /// <summary>
    /// The history of what was shown or answered, in order. Nothing is removed, so a request that
    /// returns after a fight appears in it again.
    /// </summary>
    private readonly List<string> _shown = [];
    /// <summary>
    /// What is on screen right now, as told by the callbacks that show and hide a request.
    /// </summary>
    private readonly HashSet<string> _visible = [];

    public SpeechTests()
    {
        TemplateManager.Init(null);
        FinishLoading();
        _role = SampleRole.Enter();
        _role.Get<Interruptions>().OnReady();
    }

    [Fact]
    public void RequestsInAFightAreShownAfterwardsOneAtATime()
    {
        _role.fightState = 1;
        var offer = Ask(Speech.Offer, "spear");
        var first = Ask(Speech.Moment, "level");
        var second = Ask(Speech.Moment, "friend");
        // Its condition is false, so it must be dropped without ever being shown.
        Ask(Speech.Lesson, "old news", static () => false);
        Wait(3);
        Assert.Empty(_shown);

        _role.fightState = 0;
        Wait(1);
        Assert.Equal(["level"], _visible);
        // The second moment is shown only after the first has been ended, even though both were
        // waiting when the fight stopped.
        Finish(first, "level");
        Wait(1);
        Finish(second, "friend");
        Wait(5);
        Assert.Equal(["level", "friend"], _shown);

        // The offer follows after a pause, and a fight only delays it.
        Wait(10);
        Assert.Equal(["spear"], _visible);
        _role.fightState = 1;
        Wait(1);
        // The fight hides the offer without ending it, which is why it can return below.
        Assert.Equal((false, 0), (offer.IsOver, _visible.Count));
        _role.fightState = 0;
        Wait(1);
        Assert.Equal(["spear"], _visible);

        // The player doesn't answer it.
        Wait(25);
        // The time for an answer has run out: the request has ended by itself and its callback for
        // hiding has run.
        Assert.Equal((true, 0), (offer.IsOver, _visible.Count));
    }

    /// <summary>Features that hold a request would otherwise still wait for it after the next login.</summary>
    [Fact]
    public void PendingRequestsEndWithTheSession()
    {
        // The fight keeps the question pending, so it ends here without ever having been shown.
        _role.fightState = 1;
        var question = Ask(Speech.Window, "old friend");
        UIManager.ClearAllPanel();
        Assert.True(question.IsOver);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheQuestionAboutBlessingsOutlivesTheSceneButNotItsAnswer(bool isCollected)
    {
        SampleServer.Connect();
        // The first role gets the news during a fight and leaves before the question can appear.
        // The second role has to ask it, unless the server has meanwhile reported the blessing as
        // collected.
        Receive(_role, isCollected: false);
        SampleRole.Leave();
        var role = SampleRole.Enter();
        role.Get<Interruptions>().OnReady();
        if (isCollected)
            Receive(role, isCollected);
        role.fightState = 0;
        Wait(2);
        FinishLoading();
        Assert.Equal(!isCollected, UIManager.HasPanel<SystemPrompt>());

        static void Receive(CRoleObject role, bool isCollected)
        {
            // The fight holds the question back until the test ends it, so both messages are
            // processed before anything is shown.
            role.fightState = 1;
            const int message = CallbackDefine.SERVER_CUSTOMMSG_ACT_PRINCESS_BLESS;
            SampleServer.Send(message, PrincessBlessCustomS2C.PBS_S2C_CONFIG_INFO,
                PrincessBlessActivityState.PB_ACT_STATE_AWARD, 600, 0, 0, 1, "", "", 10);
            SampleServer.Send(message, PrincessBlessCustomS2C.PBS_S2C_BLESS_INFO, 3, 17, "", "", isCollected ? 2 : 1);
        }
    }

    [Fact]
    public void AnUnlockedFunctionIsAnnouncedAgainAfterANewScene()
    {
        _role.Get<Functions>().FuncOpenQueue.Enqueue(new() { fat = _role.Get<Functions>().GetFATByFuncType(FuncType.Skill) });
        UIManager.CreatePanel<FuncActivityPanel>();
        FinishLoading();
        Wait(0.5);
        // The banner covers the world, which serves here as the sign that it is on screen.
        Assert.True(UIManager.IsWorldCovered);
        SampleRole.Leave();
        Wait(6);
        SampleRole.Enter().Get<Interruptions>().OnReady();
        Wait(1);
        // Nothing was queued a second time: the announcement cut short by leaving has to come back
        // by itself for the new role.
        Assert.True(UIManager.IsWorldCovered);
    }

    [Fact]
    public void AWindowHiddenByAFightReturnsUntilThePlayerClosesIt()
    {
        // The request outlives its window. It creates the window again after a fight, and ends
        // only when the window is closed by other means.
        var request = Interruptions.Open<CampChoosePanel>(Speech.Window);
        FinishLoading();
        Assert.True(UIManager.HasPanel<CampChoosePanel>());
        _role.fightState = 1;
        Wait(1);
        Assert.False(UIManager.HasPanel<CampChoosePanel>());
        _role.fightState = 0;
        Wait(1);
        FinishLoading();
        Assert.True(UIManager.HasPanel<CampChoosePanel>());

        UIManager.HidePanel<CampChoosePanel>();
        Wait(1);
        Assert.True(request.IsOver);
        Assert.False(UIManager.HasPanel<CampChoosePanel>());
    }

    [Fact]
    public void AClosedChallengeCanBeReopenedEvenInAFight()
    {
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        _role.fightState = 1;
        _role.Get<Challenges>().OnReceiveChallenge(30_000, "Rook", 0);
        Wait(1);
        Assert.False(UIManager.HasPanel<EnemyChallengePanel>());
        _role.fightState = 0;
        Wait(1);
        FinishLoading();
        Assert.True(UIManager.HasPanel<EnemyChallengePanel>());

        UIManager.HidePanel<EnemyChallengePanel>();
        var window = UIManager.GetPanelScript<PlayerMainPanel>()!;
        // Sends the main window through a change of scene, after which its button for the
        // challenge must still work.
        window.OnSceneExit();
        window.OnRoleEnter();
        _role.fightState = 1;
        Wait(1.1);
        Click(nameof(PlayerMainPanel), "ChallengeBtn");
        FinishLoading();
        // The same fight would hold back a challenge that arrives by itself, but this window was
        // opened by the player's own click.
        Assert.True(UIManager.HasPanel<EnemyChallengePanel>());
        Click(nameof(EnemyChallengePanel), "RefuseBtn");
        Assert.False(UIManager.HasPanel<EnemyChallengePanel>());
    }

    /// <summary>Moments wait until the chat is closed.</summary>
    [Fact]
    public void WindowsOfOtherPlayersOpenOverTheChat()
    {
        UIManager.CreatePanel<ChatPanel>();
        FinishLoading();
        Ask(Speech.Moment, "level");
        Ask(Speech.Window, "team");
        Wait(1);
        Assert.Equal(["team"], _shown);
    }

    [Fact]
    public void TeamRequestsOpenOverTheTeamWindowAboveAnyOther()
    {
        UIManager.CreatePanel<EscortPanel>();
        FinishLoading();
        Ask(Speech.Window, "team");
        Wait(1);
        Assert.Empty(_shown);
        // EscortPanel stays open below. What counts is that the team's window is now on top, where
        // a request about teams fits.
        UIManager.CreatePanel<TeamPanel>();
        FinishLoading();
        Wait(1);
        Assert.Equal(["team"], _shown);
    }

    /// <summary>The choice of a nation waits until the open window is closed.</summary>
    [Fact]
    public void QuestionsOfPlayersSoonAppearOverAWindow()
    {
        UIManager.CreatePanel<EscortPanel>();
        FinishLoading();
        Ask(Speech.Window, "nation");
        Ask(Speech.Question, "team");
        Wait(5);
        // After 5 seconds the question still waits; after 11 it opens over the window. The nation,
        // asked earlier but as a Window, keeps waiting.
        Assert.Empty(_shown);
        Wait(6);
        Assert.Equal(["team"], _shown);
    }

    /// <summary>Otherwise a click on the window could answer the question.</summary>
    [Fact]
    public void QuestionsWaitForAPauseBetweenClicks()
    {
        UIManager.CreatePanel<TeamPanel>();
        FinishLoading();
        // The click starts the pause. Half a second later is too early for the question, one and a
        // half seconds are enough.
        ClickAt(new(10, 10));
        Ask(Speech.Question, "team");
        Wait(0.5);
        Assert.Empty(_shown);
        Wait(1);
        Assert.Equal(["team"], _shown);
    }

    /// <summary>The key that accepts a question couldn't tell them apart.</summary>
    [Fact]
    public void QuestionsOfPlayersAreShownOneAtATime()
    {
        // Both are asked at once, so the order of asking decides between them.
        var first = Ask(Speech.Question, "duel");
        Ask(Speech.Question, "team");
        Wait(1);
        Assert.Equal(["duel"], _visible);
        Finish(first, "duel");
        Wait(1);
        Assert.Equal(["team"], _visible);
    }

    /// <summary>The friend's question can wait for the duel's. The question "late" would end before anybody could read it.</summary>
    [Fact]
    public void AfterAFightTheQuestionWithTheEarliestDeadlineIsShownFirst()
    {
        _role.fightState = 1;
        foreach (var (question, seconds) in (ReadOnlySpan<(string, double)>)[("friend", 60), ("duel", 20), ("late", 9)])
            SystemPrompt.ShowPlayerQuestion(question, question, () => _shown.Add(question), () => _shown.Add($"not {question}"),
                answerSeconds: seconds);
        // The time for an answer also runs during the fight. After 7 seconds "friend" has 53 left,
        // "duel" 13 and "late" only 2, so "late" is declined unseen and "duel" overtakes "friend".
        Wait(7);
        _role.fightState = 0;
        foreach (string answered in (string[])["duel", "friend"])
        {
            Wait(1);
            FinishLoading();
            Click(nameof(SystemPrompt), "sure");
            Assert.Equal(answered, _shown[^1]);
        }
        Assert.Equal(["not late", "duel", "friend"], _shown);
    }

    /// <summary>After the duel's question, the call for aid still has enough time.</summary>
    [Fact]
    public void AQuestionKeepsItsPlaceWhileTheNextCanWait()
    {
        foreach (var (question, seconds) in (ReadOnlySpan<(string, double)>)[("duel", 20), ("aid", 60)])
            SystemPrompt.ShowPlayerQuestion(question, question, () => _shown.Add(question), answerSeconds: seconds);
        // At this point "duel" has 2 seconds left and "aid" 42, so there was no need to replace
        // the first question with the second.
        Wait(18);
        Click(nameof(SystemPrompt), "sure");
        Assert.Equal(["duel"], _shown);
    }

    /// <summary>Otherwise the twenty seconds of a duel could pass behind an invitation that the player ignores.</summary>
    [Fact]
    public void AnUnansweredQuestionMakesWayForTheNextAndReturns()
    {
        foreach (var (question, seconds) in (ReadOnlySpan<(string, double)>)[("guild", 60), ("duel", 20), ("aid", 60)])
            SystemPrompt.ShowPlayerQuestion(question, question, () => _shown.Add(question), () => _shown.Add($"not {question}"),
                answerSeconds: seconds);
        // "guild" was asked first and is on screen. After 8 seconds "duel" has 12 left; after 13
        // it has 7 and must have taken the place of "guild".
        Wait(8);
        Assert.Empty(_shown);
        Wait(5);
        // "guild" goes to the back when it makes way. It comes after "aid", although both had 60
        // seconds from the start.
        foreach (string answered in (string[])["duel", "aid", "guild"])
        {
            Wait(1);
            FinishLoading();
            Click(nameof(SystemPrompt), "sure");
            Assert.Equal(answered, _shown[^1]);
        }
    }

    /// <summary>The question whether a team is ready for a dungeon is of the same kind as awards.</summary>
    [Theory]
    [InlineData(Speech.Question)]
    [InlineData(Speech.Award)]
    public void UrgentRequestsAreShownDuringAutoCombat(Speech kind)
    {
        HangUpManager.Init();
        _role.fightState = 1;
        Ask(kind, "team");
        Wait(3);
        Assert.Empty(_shown);
        // The fight goes on, so only the switch to auto combat can let the request through.
        HangUpManager.Hangup = true;
        Wait(1);
        // Switched off before the assertion, so that its failure can't leave auto combat on for
        // later tests.
        HangUpManager.UnInit();
        Assert.Equal(["team"], _shown);
    }

    /// <summary>The pause between two monsters is too short: the moment would appear and disappear with each of them.</summary>
    [Fact]
    public void MomentsWaitForALongPauseInAutoCombat()
    {
        HangUpManager.Init();
        HangUpManager.Hangup = true;
        // Begins outside a fight, so that the first monster already causes a change of state.
        _role.mDataObject!.SetPropInt(ObjPropDefine.PropFightState, 0);
        for (int monster = 0; monster < 3; monster++)
        {
            _role.mDataObject.SetPropInt(ObjPropDefine.PropFightState, 1);
            if (monster == 0)
                Ask(Speech.Moment, "skill");
            Wait(3);
            _role.mDataObject.SetPropInt(ObjPropDefine.PropFightState, 0);
            // Each cycle is 3 seconds of fighting and 7 of peace. The moment is asked during the
            // first fight and has to sit through all three pauses.
            Wait(7);
        }
        Assert.Empty(_shown);
        // Stretches the last pause from 7 to 11 seconds, which is long enough.
        Wait(4);
        HangUpManager.UnInit();
        Assert.Equal(["skill"], _shown);
    }

    /// <summary>A fight doesn't restart the minute.</summary>
    [Theory]
    [InlineData("news")]
    [InlineData("offer")]
    [InlineData("call")]
    public void AnUnansweredBoxOnlyDelaysOthersForAMinute(string kind)
    {
        // The call has no deadline of its own, so only the limit for unanswered boxes can remove
        // it. News differs from an offer in having no callback to accept it.
        if (kind == "call")
            SystemPrompt.ShowPlayerQuestion(kind, kind, static () => { }, answerSeconds: double.PositiveInfinity);
        else
            SystemPrompt.ShowOffer(kind, kind == "offer" ? static () => { } : null);
        Wait(10);
        Ask(Speech.Moment, "level");
        Wait(25);
        _role.fightState = 1;
        Wait(1);
        _role.fightState = 0;
        Wait(20);
        // 56 seconds have passed since the box opened, including the short fight, and it still
        // holds the moment back. Ten seconds later, at 66, the box is gone and the moment is
        // shown.
        Assert.Empty(_shown);
        Wait(10);
        Assert.Equal(["level"], _shown);
        Assert.False(UIManager.HasPanel<SystemPrompt>());
    }

    [Fact]
    public void AQuestionHiddenInItsLastSecondsReturnsLongEnoughForAnAnswer()
    {
        SystemPrompt.ShowOffer("offer", static () => { });
        Wait(58);
        _role.fightState = 1;
        Wait(1);
        Assert.False(UIManager.HasPanel<SystemPrompt>());
        _role.fightState = 0;
        Wait(3);
        FinishLoading();
        // By now 62 seconds have passed since the offer was made. It would be over after its
        // minute, but having been hidden near the end, it gets a few seconds more, and is gone two
        // seconds later.
        Assert.True(UIManager.HasPanel<SystemPrompt>());
        Wait(2);
        Assert.False(UIManager.HasPanel<SystemPrompt>());
    }

    [Fact]
    public void UnansweredNewsDoNotDelayLessons()
    {
        // Without a callback this is mere news, which needs no answer. The lesson may therefore
        // appear while the box is still open.
        SystemPrompt.ShowOffer("news");
        Wait(1);
        Ask(Speech.Lesson, "bag");
        Wait(1);
        Assert.Equal(["bag"], _visible);
        Assert.True(UIManager.HasPanel<SystemPrompt>());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void UrgentQuestionsAreShownBeforeOthers(int fightState)
    {
        // In peace, the urgent question has to overtake one that was asked just before it. In a
        // fight, it has to appear at once while the other waits.
        _role.fightState = fightState;
        SystemPrompt.ShowPlayerQuestion("friend", "friend", () => _shown.Add("friend"));
        SystemPrompt.ShowPlayerQuestion("leader", "leader", () => _shown.Add("leader"), isUrgent: true);
        Wait(1);
        FinishLoading();
        Click(nameof(SystemPrompt), "sure");
        Assert.Equal(["leader"], _shown);
        // Only needed for the case with a fight: the ordinary question waits for its end.
        _role.fightState = 0;
        Wait(1);
        FinishLoading();
        Click(nameof(SystemPrompt), "sure");
        Assert.Equal(["leader", "friend"], _shown);
    }

    /// <summary>The menu may still be open below the window that was chosen there.</summary>
    [Fact]
    public void TeamRequestsOpenOverATeamWindowOpenedFromTheMenu()
    {
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        UIManager.GetPanelScript<PlayerMainPanel>()!.SetFunctionState(true);
        Ask(Speech.Window, "team");
        Wait(1);
        // The open menu blocks the request like any other window, until the team's window opens
        // above it.
        Assert.Empty(_shown);
        UIManager.CreatePanel<TeamPanel>();
        FinishLoading();
        Wait(1);
        Assert.Equal(["team"], _shown);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void AwardsAreShownOneAfterTheOther(int fightState)
    {
        List<string> shown = [];
        _role.fightState = fightState;
        // Both requests use the same window, so the second must wait until the first is closed and
        // must not fill it anew. The callback runs when the window opens and notes whose turn it
        // is.
        foreach (string award in (string[])["loot", "bounty"])
            Interruptions.Open<TaskAwardPanel>(Speech.Award, _ => shown.Add(award));
        _role.fightState = 0;
        Wait(1);
        FinishLoading();
        Assert.Equal(["loot"], shown);
        UIManager.HidePanel<TaskAwardPanel>();
        Wait(1);
        FinishLoading();
        Assert.Equal(["loot", "bounty"], shown);
    }

    /// <summary>What is left of a cart shows some seconds after its loss.</summary>
    [Fact]
    public void TheOfferAfterADeathFollowsTheAwardForALostCart()
    {
        SampleServer.Connect();
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_SYSTEM, EmMsgDeadSC.EM_MSG_SC_BUY_LIMIT_GIFT_SYNC,
            "Gift_Item03:1", 30, 100, UtilTools.GetUTCTime() + 1800L, 0);
        // The offer doesn't appear right away, which leaves time for an award that comes 3 seconds
        // later to go first.
        Wait(3);
        Interruptions.Open<EscortAwardPanel>(Speech.Award);
        Wait(3);
        FinishLoading();
        // 6 seconds after the message only the award is open; the offer follows once that is
        // closed.
        Assert.Equal((true, false), (UIManager.HasPanel<EscortAwardPanel>(), UIManager.HasPanel<DeathGiftPanel>()));
        UIManager.HidePanel<EscortAwardPanel>();
        Wait(1);
        FinishLoading();
        Assert.True(UIManager.HasPanel<DeathGiftPanel>());
    }

    [Fact]
    public void ABoxOpenedInAFightShowsNoWindowAfterIt()
    {
        SampleServer.Connect();
        _role.fightState = 1;
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GET_ITEM, 0, 2, "Item1010001", 5);
        Wait(1);
        _role.fightState = 0;
        Wait(1);
        FinishLoading();
        // The news of the items came during the fight and must not be saved up as a window for
        // later.
        Assert.False(UIManager.HasPanel<TaskAwardPanel>());
    }

    /// <summary>Features withdraw their last offer, which may not exist yet.</summary>
    [Fact]
    public void WithdrawingAnUnknownOfferDoesNotAffectOthers()
    {
        _role.fightState = 1;
        // Held back by the fight, so it is still pending when the withdrawal looks for a request
        // to remove.
        Ask(Speech.Moment, "level");
        SystemPrompt.Withdraw("");
        _role.fightState = 0;
        Wait(1);
        Assert.Equal(["level"], _shown);
    }

    [Fact]
    public void AFailingRequestDoesNotBlockOthers()
    {
        // The condition throws when the queue checks it, which must cost only this one request.
        Ask(Speech.Window, "broken", static () => throw new InvalidOperationException("broken"));
        _role.fightState = 1;
        Ask(Speech.Question, "team");
        Wait(1);
        _role.fightState = 0;
        Wait(1);
        // Exactly one error: the failing request is dropped and not tried again each time the
        // queue is checked.
        Assert.Contains("broken", Assert.Single(Errors));
        Errors.Clear();
        Assert.Contains("team", _shown);
    }

    /// <summary>Some servers set the nation before the player has chosen one.</summary>
    [Fact]
    public void TheChoiceOfANationWaitsForTheEndOfAFight()
    {
        // A nation that is already set must not suppress the choice when the server asks for it.
        _role.mDataObject!.SetPropInt(ObjPropDefine.PropNation, 1);
        _role.fightState = 1;
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SELECT_CAMP);
        Wait(1);
        Assert.False(UIManager.HasPanel<CampChoosePanel>());
        _role.fightState = 0;
        Wait(1);
        FinishLoading();
        Assert.True(UIManager.HasPanel<CampChoosePanel>());
    }

    [Fact]
    public void TheChosenNationWelcomesThePlayer()
    {
        _role.mDataObject!.SetPropInt(ObjPropDefine.PropNation, 1);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SELECT_CAMP);
        Wait(1);
        FinishLoading();
        // The change from 1 to 2 while the window is open counts as the player's choice. The
        // window shows the picture of nation 2 and closes by itself within the next seconds.
        _role.mDataObject!.SetPropInt(ObjPropDefine.PropNation, 2);
        Wait(1);
        Assert.True(NodeOf(nameof(CampChoosePanel))!.FindChild("Art2")!.Active);
        Wait(5);
        Assert.False(UIManager.HasPanel<CampChoosePanel>());
    }

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }

    /// <summary>
    /// Ends a request as the player would by dealing with it. The name is removed here as well as
    /// in the callback for hiding; removing it twice does no harm in a set.
    /// </summary>
    private void Finish(Interruptions.Request request, string name)
    {
        _visible.Remove(name);
        request.End();
    }

    /// <summary>
    /// Makes a request without a window. Showing it adds the name to both collections, but hiding
    /// it removes the name only from _visible. Without isStillTrue, the request has no condition
    /// that could make it obsolete.
    /// </summary>
    private Interruptions.Request Ask(Speech kind, string name, Func<bool>? isStillTrue = null) => Interruptions.Ask(
        kind,
        () =>
        {
            _shown.Add(name);
            _visible.Add(name);
        },
        () => _visible.Remove(name),
        isStillTrue);
}
