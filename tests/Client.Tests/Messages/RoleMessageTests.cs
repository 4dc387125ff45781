/*
 * Plays the server for a sample role and checks which windows its messages open, which requests go
 * back and which state changes. Messages enter through SampleServer.Send or its shorthand Receive,
 * FinishLoading and Wait let the client work, and replies are read from SampleServer.Requests,
 * mostly by their last value. The two table-driven tests call DelayWindows before the message, so
 * that window requests stay in UIManager's private queue, from which DelayedWindows reads them by
 * reflection. The role is static state shared with the client, so each case enters it in the
 * constructor and leaves it in Dispose.
 */
using System.Collections;
using System.Linq;
using System.Reflection;
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Team;
using Orrin.Client.Messages;
using Orrin.Client.Objects;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Tests.Util;
using Orrin.Client.Ui;
using Orrin.Data.Tables;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.CallbackDefine;

namespace Orrin.Client.Tests.Messages;

public sealed class RoleMessageTests : PanelFixture
{
    /// <summary>
    /// xUnit makes a new instance for each case, each row of a theory included, so no case sees the
    /// role or the requests of another as its own start.
    /// </summary>
    public RoleMessageTests()
    {
        AuthoredTables.Register();
        SampleRole.Enter();
        SampleServer.Connect();
    }

    /// <summary>Messages, and the window that each requests with its values; empty for none.</summary>
    public static TheoryData<int, object[], string> Windows => new()
    {
        { SERVER_CUSTOMMSG_DEAD_MANAGER, ["a", 1L, 2, Wide("Quill"), 4, 5, 6L, 7], "DeadPromptPanel a 2 Quill 6 7 5" },
        { SERVER_CUSTOMMSG_DEAD_MANAGER, ["a", 1L, 1, "boar", 4L, 5], "DeadPromptPanel a 1 boar 4 5 0" },
        { SERVER_CUSTOMMSG_WORLD_TOWER, [4, 3, 9, 2f], "TowerSweepPanel 3 9 2" },
        { SERVER_CUSTOMMSG_WORLD_TOWER, [9], "" },
        { SERVER_CUSTOMMSG_TEAM, [22, 8, Wide("Quill")], "TeamRequestPanel 8 Quill" },
        { SERVER_CUSTOMMSG_TEAM, [22, 8, "Quill"], "TeamRequestPanel 8 Quill" },
        { SERVER_CUSTOMMSG_TEAM, [21], "MyTeamPanel" },
        { SERVER_CUSTOMMSG_TEAM_SCENE, [12, 1, 30], "" }, // the role has no team
        { SERVER_CUSTOMMSG_TEAM_SCENE, [14, 0, 0, 0], "TaskAwardPanel [] TeamSecretSweep True" },
        {
            SERVER_CUSTOMMSG_TEAM_SCENE, [14, 0, 1, "Equip1620001", 2, 2, "unknown", 1, "", "", 1, "Equip1120001", 3, "", "", 4],
            "TaskAwardPanel [Equip1620001 Equip1120001] TeamSecretSweep True"
        },
        { SERVER_CUSTOMMSG_GET_ITEM, [0, 2, "Equip3120001", 1], "TaskAwardPanel [Equip3120001] getAward True" },
        { SERVER_CUSTOMMSG_GET_ITEM, [0, 3], "" },
        { SERVER_CUSTOMMSG_ITEM_REMIND, [1, 1, "", "not in the bag", 2], "TaskAwardPanel [] getAward True" },
        { SERVER_CUSTOMMSG_EFFECT, [new ObjectID(9, 9), "Level_Up"], "" }, // there is no such object
        { SERVER_CUSTOMMSG_SCENES_BOX, [2, new ObjectID(9, 9)], "" },
        { SERVER_CUSTOMMSG_START_SCENE, [1, 5], "" },
    };

    /// <summary>Messages that are too short, have values of a wrong type, or claim more values than they have.</summary>
    public static TheoryData<int, object[]> BrokenMessages => new()
    {
        { SERVER_CUSTOMMSG_SERVER_TIME, [] },
        { SERVER_CUSTOMMSG_WORLD_LEVEL, [0] },
        { SERVER_CUSTOMMSG_WORLD_LEVEL, [0, "thirty"] },
        { SERVER_CUSTOMMSG_COMPENSATE_REWARD, [1] },
        { SERVER_CUSTOMMSG_DEAD_MANAGER, ["a", 1L, 2] },
        { SERVER_CUSTOMMSG_WORLD_TOWER, [1, int.MaxValue, 1, 1, 1] },
        { SERVER_CUSTOMMSG_TEAM_SCENE, [14, 0, int.MaxValue] },
        { SERVER_CUSTOMMSG_TEAM, [] },
        { SERVER_CUSTOMMSG_GET_ITEM, [0, int.MaxValue - 1] },
    };

    /// <summary>The last value of each request.</summary>
    private static string[] Sent => [.. SampleServer.Requests.Select(request => request.Split(' ')[^1])];

    /// <summary>
    /// Runs after a failed assertion too, so the role doesn't stay behind for the next case. It
    /// leaves before the base fixture is taken down.
    /// </summary>
    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }

    /// <summary>
    /// The expected text is the whole queue as DelayedWindows writes it, so a second, unwanted
    /// window would fail the test as well. The team rows show that a name may come as WideStr or as
    /// a plain string: both give "TeamRequestPanel 8 Quill".
    /// </summary>
    [Theory]
    [MemberData(nameof(Windows))]
    public void OpensItsWindow(int message, object[] values, string window)
    {
        // Must precede the message: a window requested earlier would open and not wait in the
        // queue.
        DelayWindows();
        Receive(message, values);
        Assert.Equal(window, DelayedWindows());
    }

    /// <summary>
    /// Each row must log exactly one error that names the message, open no window and leave the
    /// values of the two valid messages below untouched.
    /// </summary>
    [Theory]
    [MemberData(nameof(BrokenMessages))]
    public void ABrokenMessageIsLoggedOnceAndChangesNothing(int message, object[] values)
    {
        // Known values, against which a half-applied message would show. The tower message claims
        // 2 entries of three values each: 5, 50, 0 and 6, 60, 0, which become floors 5 and 6 with
        // 50 and 60. The broken row for the same message claims int.MaxValue entries but has the
        // values of one.
        Receive(SERVER_CUSTOMMSG_WORLD_LEVEL, 0, 30);
        Receive(SERVER_CUSTOMMSG_WORLD_TOWER, 1, 2, 5, 50, 0, 6, 60, 0);

        DelayWindows();
        Receive(message, values);
        Assert.Contains($"Custom message {message}", Assert.Single(Errors));
        Errors.Clear();
        // If the role were gone, the level would be null here and the comparison would fail,
        // rather than the test break off with an exception.
        Assert.Equal(("", 30), (DelayedWindows(), ObjectManager.mRole?.Get<WorldLevel>().worldLevel));
        Assert.Equal(new() { [5] = 50, [6] = 60 }, ObjectManager.mRole?.Get<Tower>().TowerPass);
    }

    /// <summary>
    /// A WORLD_LEVEL message without values serves as a probe: whoever handles it logs one error.
    /// No error means that nobody listens, and two would mean that the first role's handler is
    /// still registered beside the second's.
    /// </summary>
    [Fact]
    public void EachRoleHandlesMessagesOnceAndEndsTheTimersOfTheLastOne()
    {
        // Waits for somebody who doesn't arrive, so the timer is still running when the role
        // leaves.
        Receive(SERVER_CUSTOMMSG_START_SCENE, 2, "never comes");
        Assert.True(TimerManager.IsHaveTimer("CheckNpc"));
        SampleRole.Leave();
        Receive(SERVER_CUSTOMMSG_WORLD_LEVEL);
        Assert.Empty(Errors);

        SampleRole.Enter();
        Assert.False(TimerManager.IsHaveTimer("CheckNpc"));
        Receive(SERVER_CUSTOMMSG_WORLD_LEVEL);
        Assert.Single(Errors);
        Errors.Clear();
    }

    /// <summary>
    /// A click on "sure" sends 1 and on "cancel" sends 0. Without a click the prompt closes by
    /// itself when its time is up, and nothing may be sent.
    /// </summary>
    [Theory]
    [InlineData("sure", new[] { "1" })]
    [InlineData("cancel", new[] { "0" })]
    [InlineData(null, new string[0])]
    public void ATransferCountsDownAndIsOnlyAnsweredByThePlayer(string? button, string[] sent)
    {
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        FinishLoading();
        Receive(SERVER_CUSTOMMSG_TRANSLATE_CONFIRM, 9000);
        FinishLoading();
        // Replaces the countdown of 9000 ms. After 1.5 seconds about 2.5 of the 3.999 remain, so
        // the text ends with "(2)"; the first countdown would still be above 7. The later wait of
        // 3 seconds goes past the end.
        Receive(SERVER_CUSTOMMSG_TRANSLATE_CONFIRM, 3999);
        FinishLoading();
        Wait(1.5);
        Assert.EndsWith("(2)", TextOf(nameof(SystemPrompt), "content"));
        if (button != null)
            Click(nameof(SystemPrompt), button);
        Wait(3);
        Assert.False(UIManager.HasPanel<SystemPrompt>());
        Assert.Equal(sent, Sent);
    }

    /// <summary>
    /// The questions share one SystemPrompt, so a countdown that outlives its own question would
    /// write into the next one. Only some 3 of the 9 seconds are waited, which leaves a forgotten
    /// countdown time to do this damage.
    /// </summary>
    [Fact]
    public void ATransferThatWasReplacedChangesNoOtherQuestion()
    {
        Receive(SERVER_CUSTOMMSG_TRANSLATE_CONFIRM, 9000);
        FinishLoading();
        SystemPrompt.ShowMsgBox(strContent: "lasting", isLasting: true);
        Wait(1);
        Click(nameof(SystemPrompt), "sure");
        SystemPrompt.ShowMsgBox(strContent: "next");
        FinishLoading();
        Wait(2);
        Assert.Equal("next", TextOf(nameof(SystemPrompt), "content"));
    }

    /// <summary>
    /// The first two calls have a number and a name and send 1 and 0. "8x" isn't a number, and
    /// RefuseEnter looks at cancelParam and not at okParam, so the next two send nothing. With the
    /// parameter in its proper place both cave answers go out, which makes 4.
    /// </summary>
    [Fact]
    public void TeamAnswersNeedAValidRequest()
    {
        Teams.ConfirmAddTeam(new() { okParam = new[] { "8", "Quill" } });
        Teams.CancelAddTeam(new() { okParam = new[] { "8", "Quill" } });
        Teams.ConfirmAddTeam(new() { okParam = new[] { "8x", "Quill" } });
        Teams.RefuseEnter(new() { okParam = "cave" });
        Assert.Equal(["1", "0"], Sent);
        Teams.ConfirmEnter(new() { okParam = "cave" });
        Teams.RefuseEnter(new() { cancelParam = "cave" });
        Assert.Equal(4, Sent.Length);
    }

    /// <summary>
    /// Quill asks twice before any answer, and the repetition must neither be refused automatically
    /// nor need a second answer. Lan's invitation has the same number 2, so the name alone tells
    /// the two apart.
    /// </summary>
    [Fact]
    public void ARepeatedInvitationCanBeAccepted()
    {
        for (int i = 0; i < 2; i++)
        {
            SampleServer.Send(SERVER_CUSTOMMSG_TEAM, 22, 2, Wide("Quill"));
            FinishLoading();
        }

        Assert.Empty(Sent);
        SampleServer.Send(SERVER_CUSTOMMSG_TEAM, 22, 2, Wide("Lan"));
        WaitForWindow();
        Click(nameof(TeamRequestPanel), "confirmBtn");
        Assert.Equal(["1"], Sent);

        // Lan's invitation is shown next.
        WaitForWindow();
        PressKey(Key.Escape);
        Assert.Equal(["1", "0"], Sent);
        Wait(1);

        // An answer counts for its own invitation: when Quill asks once more, the player is asked
        // again and can refuse.
        SampleServer.Send(SERVER_CUSTOMMSG_TEAM, 22, 2, Wide("Quill"));
        WaitForWindow();
        PressKey(Key.Escape);
        Assert.Equal(["1", "0", "0"], Sent);
    }

    [Fact]
    public void JoiningATeamRefusesOtherInvitationsButNotLaterOnes()
    {
        foreach (string name in (string[])["Quill", "Lan"])
            Invite(name);
        WaitForWindow();
        Click(nameof(TeamRequestPanel), "confirmBtn");
        // Stands for the team's acceptance, which the test sets itself. Lan's waiting invitation
        // is then refused without a click, hence the 0 after the 1.
        ObjectManager.mRole!.teamID = 5;
        Wait(0.3);
        Assert.Equal(["1", "0"], Sent);
        // Out of the team again, the role must be asked anew; the refusal of waiting invitations
        // may not linger.
        ObjectManager.mRole!.teamID = 0;
        Invite("Quill");
        Assert.True(UIManager.HasPanel<TeamRequestPanel>());

        void Invite(string name)
        {
            SampleServer.Send(SERVER_CUSTOMMSG_TEAM, 22, 2, Wide(name));
            FinishLoading();
        }
    }

    [Fact]
    public void AnInvitationIsShownAgainAfterAChangeOfScene()
    {
        SampleServer.Send(SERVER_CUSTOMMSG_TEAM, 22, 2, Wide("Quill"));
        // Hides the window as a change of scene does. The invitation is still unanswered, so it
        // must come back by itself.
        UIManager.HideAllPanelAboveNormal(true);
        Wait(1);
        FinishLoading();
        Assert.True(UIManager.HasPanel<TeamRequestPanel>());
    }

    /// <summary>The question would be wrong in another scene.</summary>
    [Fact]
    public void TheQuestionWhetherToTravelToACartEndsInItsScene()
    {
        int before = GameSceneManager.sceneID;
        ObjectManager.mRole!.Get<Escorts>().EscortID = 1;
        SampleServer.Send(SERVER_CUSTOMMSG_ESCORT, (int)MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SHOW_TRANSMIT);
        FinishLoading();
        // Noted before the scene changes, so that the test can't pass merely because the question
        // never opened.
        bool wasAsked = UIManager.HasPanel<SystemPrompt>();
        UIManager.HideAllPanelAboveNormal(true);
        GameSceneManager.sceneID = before + 1;
        Wait(0.3);
        // Even back in the first scene the question must not return. This also restores the static
        // field before the assertion, so that a failure doesn't pass a wrong scene on to other
        // tests.
        GameSceneManager.sceneID = before;
        Assert.Equal((true, false), (wasAsked, UIManager.HasPanel<SystemPrompt>()));
    }

    [Fact]
    public void APrisonersPleaEndsWithTheEscort()
    {
        var role = ObjectManager.mRole!;
        (role.Get<Escorts>().EscortID, role.fightState) = (1, 1);
        SampleServer.Send(SERVER_CUSTOMMSG_ESCORT, (int)MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_EVENT_START,
            (int)Orrin.Data.Protocol.EscortActivity.ESCORT_EVENT_TYPE_RELEASE, 60_000, 0);
        Wait(1);
        // The escort ends while fightState is still 1. When the fight ends afterwards, there is no
        // escort left to ask about, and a plea that was held back must not appear.
        role.Get<Escorts>().EscortID = 0;
        Wait(1);
        role.fightState = 0;
        Wait(20);
        FinishLoading();
        Assert.False(CountDownPrompt.IsAsking);
    }

    /// <summary>The server asks again when the cart is attacked, or when the player gets off.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void ThePrisonersPleaIsAnsweredOnceAlthoughTheServerAsksAgain(double secondsBetween)
    {
        // With 0 the second request follows at once, before the window could load; with 1 it
        // arrives a second later.
        for (int i = 0; i < 2; i++)
        {
            SampleServer.Send(SERVER_CUSTOMMSG_ESCORT, (int)MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_EVENT_START, 2, 40_000, 0);
            Wait(secondsBetween);
        }
        WaitForWindow();
        Click(nameof(CountDownPrompt), "sure");
        Wait(2);
        // Compares the last five characters of each request. The expected list has one element, so
        // a second answer would fail here even if its text were the same.
        Assert.Equal(["3 0 2"], SampleServer.Requests.Select(static request => request[^5..]));
        Assert.False(UIManager.HasPanel<CountDownPrompt>());
    }

    [Fact]
    public void ACutsceneOfMasterAndApprenticeKnowsTheirRelation()
    {
        SampleServer.Send(SERVER_CUSTOMMSG_MASTER_APRTC, 12, "2", Wide("Quill"), 2);
        var mentoring = ObjectManager.mRole!.Get<Mentoring>();
        Assert.Equal(("Quill", CGMARelation.MASTER_ID, true),
            (mentoring.maDialogName, mentoring.maRelation, SequenceControl.isTotlePlaying));
        // The playing state is static, so the cutscene is stopped here and doesn't run on into the
        // next test.
        SequenceControl.StopAllCG(resetCam: true);
    }

    [Fact]
    public void ATransferIsNotAnsweredWhenTheRoleLeaves()
    {
        Receive(SERVER_CUSTOMMSG_TRANSLATE_CONFIRM, 9000);
        FinishLoading();
        // With the callbacks gone, hiding the prompt must not count as "cancel", which would send
        // a 0 to the server.
        ServerCustom.UnRegistRoleCallBack();
        UIManager.HideAllPanelAboveNormal(true);
        Wait(1);
        Assert.Empty(Sent);
    }

    [Fact]
    public void ANewGloryLevelShowsTheAddedAttributes()
    {
        // Level 2 less level 1 gives health 250 - 100 = 150 and defence 8 - 0 = 8. Attack is 5 in
        // both, so it must be missing from the text.
        using var levels = new TestTable<GloryLevelPropData>(
            new GloryLevelPropTpl { ID = "1", HPAdd = 100, AttackAdd = 5 },
            new GloryLevelPropTpl { ID = "2", HPAdd = 250, AttackAdd = 5, DefendAdd = 8 });
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        UIManager.CreatePanel<SystemText>();
        FinishLoading();
        var role = ObjectManager.mRole!;
        // The effect message finds its object by ID, so the role has to be listed here; for an
        // unknown ID nothing is shown. The message names the new level "2" before the old "1".
        ObjectManager.mObjects[role.mstrIdent] = role;
        Receive(SERVER_CUSTOMMSG_EFFECT, SampleServer.IdOf(role), "Glory_Level_Up", "2", "1");
        Wait(0.4);
        Assert.Equal("Health +150  Defence +8",
            NodeOf(nameof(SystemText))!.Find("systemTipLocation")!.GetComponentBelow<Text>()!.Content);
    }

    private static WideStr Wide(string text) => WideStr.Make(text);

    /// <summary>Waits until the window accepts an answer. At first it ignores clicks.</summary>
    private void WaitForWindow()
    {
        // Loading comes first, because the time in which clicks are ignored begins when the window
        // is there.
        FinishLoading();
        Wait(0.4);
    }

    /// <summary>Delays windows as a dialogue does, so that their requests can be read with the values.</summary>
    private static void DelayWindows() => ManagerField("s_curDelayPanel").SetValue(null, "TaskDialoguePanel");

    /// <summary>
    /// The fields are private and found by name. If one is renamed in UIManager, this still
    /// compiles, but gives null and the tests fail with a NullReferenceException.
    /// </summary>
    private static FieldInfo ManagerField(string name) => typeof(UIManager).GetField(name, BindingFlags.NonPublic | BindingFlags.Static)!;

    /// <summary>
    /// Writes each waiting request as the panel's name and its parameters, separated by blanks, and
    /// leaves the queue as it is. Describe goes into delegates and records, so values that a
    /// callback has captured appear too; fields named "&lt;&gt;9..." hold cached delegates and are
    /// skipped. Item lists become their IDs in brackets, as in "TaskAwardPanel [Equip3120001]
    /// getAward True". Empty descriptions are dropped among captured values, but as a direct
    /// parameter one would leave an extra blank.
    /// </summary>
    private static string DelayedWindows()
    {
        var requests = ((IEnumerable)ManagerField("s_waitForShowQue").GetValue(null)!).Cast<object>();
        return string.Join("; ", requests.Select(request =>
            string.Join(' ', Get<object?[]>(request, "Params").Select(Describe).Prepend(Get<string>(request, "Panel")))));

        // Reads by name because the queue's elements are handled as plain objects. A missing
        // property or another type throws.
        static T Get<T>(object request, string property) => (T)request.GetType().GetProperty(property)!.GetValue(request)!;

        // A delegate is described by its captured values.
        static string Describe(object? value) => value switch
        {
            Interruptions.Request => "",
            List<PackDataViewBaseItem> items => $"[{string.Join(' ', items.Select(item => item.itemInfo!.strID))}]",
            Delegate { Target: { } closure } => string.Join(' ', closure.GetType().GetFields()
                .Where(field => !field.Name.StartsWith("<>9", StringComparison.Ordinal))
                .Select(field => Describe(field.GetValue(closure)))
                .Where(text => text.Length > 0)),
            { } record when record.GetType().GetMethod("<Clone>$") != null =>
                string.Join(' ', record.GetType().GetProperties().Select(property => Describe(property.GetValue(record)))),
            _ => $"{value}",
        };
    }

    /// <summary>
    /// An object[] from a theory is taken as the list of values, not as one value. Without values
    /// the message is empty.
    /// </summary>
    private static void Receive(int id, params object[] values) => SampleServer.Send(id, values);
}
