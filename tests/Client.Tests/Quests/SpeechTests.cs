using Orrin.Client.Features;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Nations;
using Orrin.Client.Features.Rivals;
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

/// <summary>Whatever speaks up by itself waits in one queue.</summary>
public sealed class SpeechTests : PanelFixture
{
    private readonly CRoleObject _role;
    private readonly List<string> _seen = [];
    private readonly HashSet<string> _there = [];

    public SpeechTests()
    {
        TemplateManager.Init(null);
        FinishLoading();
        _role = SampleRole.Enter();
        _role.Get<Interruptions>().OnReady();
    }

    [Fact]
    public void What_came_up_in_a_fight_comes_afterwards_one_at_a_time()
    {
        _role.fightState = 1;
        var offer = Ask(Speech.Offer, "spear");
        var first = Ask(Speech.Moment, "level");
        var second = Ask(Speech.Moment, "friend");
        Ask(Speech.Lesson, "old news", static () => false);
        Wait(3);
        Assert.Empty(_seen);

        _role.fightState = 0;
        Wait(1);
        Assert.Equal(["level"], _there);
        Finish(first, "level");
        Wait(1);
        Finish(second, "friend");
        Wait(5);
        Assert.Equal(["level", "friend"], _seen);

        // The player is left alone for a while, and a fight only puts the offer off.
        Wait(10);
        Assert.Equal(["spear"], _there);
        _role.fightState = 1;
        Wait(1);
        Assert.Equal((false, 0), (offer.IsOver, _there.Count));
        _role.fightState = 0;
        Wait(1);
        Assert.Equal(["spear"], _there);

        // Nobody wants it.
        Wait(25);
        Assert.Equal((true, 0), (offer.IsOver, _there.Count));
    }

    /// <summary>Questions and moments hold theirs beyond the log-out, and ask for no other one before it is over.</summary>
    [Fact]
    public void Nobody_keeps_a_turn_from_the_last_account()
    {
        _role.fightState = 1;
        var question = Ask(Speech.Window, "old friend");
        UIManager.ClearAllPanel();
        Assert.True(question.IsOver);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_question_about_blessings_outlives_the_scene_but_not_its_answer(bool isCollected)
    {
        SampleServer.Connect();
        Hear(_role, isCollected: false);
        SampleRole.Leave();
        var role = SampleRole.Enter();
        role.Get<Interruptions>().OnReady();
        if (isCollected)
            Hear(role, isCollected);
        role.fightState = 0;
        Wait(2);
        FinishLoading();
        Assert.Equal(!isCollected, UIManager.HasPanel<SystemPrompt>());

        static void Hear(CRoleObject role, bool isCollected)
        {
            role.fightState = 1;
            const int message = CallbackDefine.SERVER_CUSTOMMSG_ACT_PRINCESS_BLESS;
            SampleServer.Send(message, PrincessBlessCustomS2C.PBS_S2C_CONFIG_INFO,
                PrincessBlessActivityState.PB_ACT_STATE_AWARD, 600, 0, 0, 1, "", "", 10);
            SampleServer.Send(message, PrincessBlessCustomS2C.PBS_S2C_BLESS_INFO, 3, 17, "", "", isCollected ? 2 : 1);
        }
    }

    [Fact]
    public void A_window_gives_way_to_a_fight_and_comes_back_until_the_player_closes_it()
    {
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
    public void A_challenge_that_was_put_aside_comes_back_as_soon_as_the_player_wants_it()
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
        window.OnSceneExit();
        window.OnRoleEnter();
        _role.fightState = 1;
        Wait(1.1);
        Click(nameof(PlayerMainPanel), "ChallengeBtn");
        FinishLoading();
        Assert.True(UIManager.HasPanel<EnemyChallengePanel>());
        Click(nameof(EnemyChallengePanel), "RefuseBtn");
        Assert.False(UIManager.HasPanel<EnemyChallengePanel>());
    }

    /// <summary>What he has reached only comes when he has closed it.</summary>
    [Fact]
    public void Whoever_looks_for_company_in_the_chat_is_asked_there()
    {
        UIManager.CreatePanel<ChatPanel>();
        FinishLoading();
        Ask(Speech.Moment, "level");
        Ask(Speech.Window, "team");
        Wait(1);
        Assert.Equal(["team"], _seen);
    }

    [Fact]
    public void Whoever_looks_for_a_team_is_asked_there_wherever_he_has_come_from()
    {
        UIManager.CreatePanel<EscortPanel>();
        FinishLoading();
        Ask(Speech.Window, "team");
        Wait(1);
        Assert.Empty(_seen);
        UIManager.CreatePanel<TeamPanel>();
        FinishLoading();
        Wait(1);
        Assert.Equal(["team"], _seen);
    }

    /// <summary>He who asks doesn't wait for long. What the game itself shows does.</summary>
    [Fact]
    public void Whoever_stays_in_a_window_is_asked_there()
    {
        UIManager.CreatePanel<EscortPanel>();
        FinishLoading();
        Ask(Speech.Window, "nation");
        Ask(Speech.Question, "team");
        Wait(5);
        Assert.Empty(_seen);
        Wait(6);
        Assert.Equal(["team"], _seen);
    }

    /// <summary>He would press on the question, and mean what lay there.</summary>
    [Fact]
    public void Whoever_works_in_a_window_is_asked_when_his_hand_rests()
    {
        UIManager.CreatePanel<TeamPanel>();
        FinishLoading();
        ClickAt(new(10, 10));
        Ask(Speech.Question, "team");
        Wait(0.5);
        Assert.Empty(_seen);
        Wait(1);
        Assert.Equal(["team"], _seen);
    }

    /// <summary>The same key accepts them all.</summary>
    [Fact]
    public void Others_ask_one_after_the_other()
    {
        var first = Ask(Speech.Question, "duel");
        Ask(Speech.Question, "team");
        Wait(1);
        Assert.Equal(["duel"], _there);
        Finish(first, "duel");
        Wait(1);
        Assert.Equal(["team"], _there);
    }

    /// <summary>The friend's question still has time after the duel's. The last one would be gone before it could be read.</summary>
    [Fact]
    public void After_a_fight_the_question_with_the_earliest_deadline_comes_first()
    {
        _role.fightState = 1;
        foreach (var (question, seconds) in (ReadOnlySpan<(string, double)>)[("friend", 60), ("duel", 20), ("late", 9)])
            SystemPrompt.ShowPlayerQuestion(question, question, () => _seen.Add(question), () => _seen.Add($"not {question}"),
                answerSeconds: seconds);
        Wait(7);
        _role.fightState = 0;
        foreach (string answered in (string[])["duel", "friend"])
        {
            Wait(1);
            FinishLoading();
            Click(nameof(SystemPrompt), "sure");
            Assert.Equal(answered, _seen[^1]);
        }
        Assert.Equal(["not late", "duel", "friend"], _seen);
    }

    /// <summary>Otherwise a duel's twenty seconds pass behind an invitation that nobody cares about.</summary>
    [Fact]
    public void A_question_without_an_answer_lets_the_next_one_in_and_comes_back()
    {
        foreach (var (question, seconds) in (ReadOnlySpan<(string, double)>)[("guild", 60), ("duel", 20), ("aid", 60)])
            SystemPrompt.ShowPlayerQuestion(question, question, () => _seen.Add(question), () => _seen.Add($"not {question}"),
                answerSeconds: seconds);
        Wait(8);
        Assert.Empty(_seen);
        Wait(5);
        foreach (string answered in (string[])["duel", "aid", "guild"])
        {
            Wait(1);
            FinishLoading();
            Click(nameof(SystemPrompt), "sure");
            Assert.Equal(answered, _seen[^1]);
        }
    }

    /// <summary>An award stands for all who can't wait long, such as a team at the gate of a zone.</summary>
    [Theory]
    [InlineData(Speech.Question)]
    [InlineData(Speech.Award)]
    public void Whoever_lets_his_role_fight_on_is_asked_meanwhile(Speech kind)
    {
        HangUpManager.Init();
        _role.fightState = 1;
        Ask(kind, "team");
        Wait(3);
        Assert.Empty(_seen);
        HangUpManager.Hangup = true;
        Wait(1);
        HangUpManager.UnInit();
        Assert.Equal(["team"], _seen);
    }

    /// <summary>A pause between two foes is too short for it: it would come and go with each of them.</summary>
    [Fact]
    public void What_he_has_reached_waits_until_his_role_has_hunted_enough()
    {
        HangUpManager.Init();
        HangUpManager.Hangup = true;
        _role.mDataObject!.SetPropInt(ObjPropDefine.PropFightState, 0);
        for (int foe = 0; foe < 3; foe++)
        {
            _role.mDataObject.SetPropInt(ObjPropDefine.PropFightState, 1);
            if (foe == 0)
                Ask(Speech.Moment, "skill");
            Wait(3);
            _role.mDataObject.SetPropInt(ObjPropDefine.PropFightState, 0);
            Wait(7);
        }
        Assert.Empty(_seen);
        Wait(4);
        HangUpManager.UnInit();
        Assert.Equal(["skill"], _seen);
    }

    /// <summary>A fight gives the box no new minute.</summary>
    [Theory]
    [InlineData("news")]
    [InlineData("offer")]
    [InlineData("call")]
    public void A_box_that_nobody_answers_doesnt_keep_the_rest_waiting_for_ever(string kind)
    {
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
        Assert.Empty(_seen);
        Wait(10);
        Assert.Equal(["level"], _seen);
        Assert.False(UIManager.HasPanel<SystemPrompt>());
    }

    [Fact]
    public void Whoever_leaves_news_lying_there_is_taught_all_the_same()
    {
        SystemPrompt.ShowOffer("news");
        Wait(1);
        Ask(Speech.Lesson, "bag");
        Wait(1);
        Assert.Equal(["bag"], _there);
        Assert.True(UIManager.HasPanel<SystemPrompt>());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void The_leaders_call_doesnt_wait_behind_a_friend(int fightState)
    {
        _role.fightState = fightState;
        SystemPrompt.ShowPlayerQuestion("friend", "friend", () => _seen.Add("friend"));
        SystemPrompt.ShowPlayerQuestion("leader", "leader", () => _seen.Add("leader"), isUrgent: true);
        Wait(1);
        FinishLoading();
        Click(nameof(SystemPrompt), "sure");
        Assert.Equal(["leader"], _seen);
        _role.fightState = 0;
        Wait(1);
        FinishLoading();
        Click(nameof(SystemPrompt), "sure");
        Assert.Equal(["leader", "friend"], _seen);
    }

    /// <summary>The menu stays open below the window that was chosen there.</summary>
    [Fact]
    public void Whoever_has_come_to_his_team_through_the_menu_is_asked_there()
    {
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        UIManager.GetPanelScript<PlayerMainPanel>()!.SetFunctionState(true);
        Ask(Speech.Window, "team");
        Wait(1);
        Assert.Empty(_seen);
        UIManager.CreatePanel<TeamPanel>();
        FinishLoading();
        Wait(1);
        Assert.Equal(["team"], _seen);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Awards_follow_one_another(int fightState)
    {
        List<string> seen = [];
        _role.fightState = fightState;
        foreach (string award in (string[])["loot", "bounty"])
            Interruptions.Open<TaskAwardPanel>(Speech.Award, _ => seen.Add(award));
        _role.fightState = 0;
        Wait(1);
        FinishLoading();
        Assert.Equal(["loot"], seen);
        UIManager.HidePanel<TaskAwardPanel>();
        Wait(1);
        FinishLoading();
        Assert.Equal(["loot", "bounty"], seen);
    }

    /// <summary>Features withdraw what they have offered last, which may be nothing yet.</summary>
    [Fact]
    public void Whoever_withdraws_nothing_takes_nothing_away()
    {
        _role.fightState = 1;
        Ask(Speech.Moment, "level");
        SystemPrompt.Withdraw("");
        _role.fightState = 0;
        Wait(1);
        Assert.Equal(["level"], _seen);
    }

    [Fact]
    public void An_error_keeps_nobody_else_waiting()
    {
        Ask(Speech.Window, "broken", static () => throw new InvalidOperationException("broken"));
        _role.fightState = 1;
        Ask(Speech.Question, "team");
        Wait(1);
        _role.fightState = 0;
        Wait(1);
        Assert.Contains("broken", Assert.Single(Errors));
        Errors.Clear();
        Assert.Contains("team", _seen);
    }

    /// <summary>Some servers count newcomers to a nation before they have chosen.</summary>
    [Fact]
    public void Where_one_belongs_is_asked_after_the_fight()
    {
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
    public void Whoever_joins_the_other_nation_is_welcomed_there()
    {
        _role.mDataObject!.SetPropInt(ObjPropDefine.PropNation, 1);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SELECT_CAMP);
        Wait(1);
        FinishLoading();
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

    private void Finish(Interruptions.Request request, string what)
    {
        _there.Remove(what);
        request.End();
    }

    private Interruptions.Request Ask(Speech kind, string what, Func<bool>? isStillTrue = null) => Interruptions.Ask(
        kind,
        () =>
        {
            _seen.Add(what);
            _there.Add(what);
        },
        () => _there.Remove(what),
        isStillTrue);
}
