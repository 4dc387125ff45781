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

/// <summary>The custom messages that belong to no feature, as the role hears them.</summary>
public sealed class RoleMessageTests : PanelFixture
{
    public RoleMessageTests()
    {
        AuthoredTables.Register();
        SampleRole.Enter();
        SampleServer.Connect();
    }

    /// <summary>A message, and the window that it asks for with its values.</summary>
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
        { SERVER_CUSTOMMSG_EFFECT, [new ObjectID(9, 9), "Level_Up"], "" }, // long gone
        { SERVER_CUSTOMMSG_SCENES_BOX, [2, new ObjectID(9, 9)], "" },
        { SERVER_CUSTOMMSG_START_SCENE, [1, 5], "" },
    };

    /// <summary>Too short, of a wrong kind, or promising more than there is.</summary>
    public static TheoryData<int, object[]> Broken => new()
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

    /// <summary>The value with which each request ends.</summary>
    private static string[] Sent => [.. SampleServer.Requests.Select(request => request.Split(' ')[^1])];

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }

    [Theory]
    [MemberData(nameof(Windows))]
    public void OpensItsWindow(int message, object[] values, string window)
    {
        HoldWindowsBack();
        Hear(message, values);
        Assert.Equal(window, AskedWindows());
    }

    [Theory]
    [MemberData(nameof(Broken))]
    public void ABrokenMessageIsLoggedOnceAndChangesNothing(int message, object[] values)
    {
        Hear(SERVER_CUSTOMMSG_WORLD_LEVEL, 0, 30);
        Hear(SERVER_CUSTOMMSG_WORLD_TOWER, 1, 2, 5, 50, 0, 6, 60, 0);

        HoldWindowsBack();
        Hear(message, values);
        Assert.Contains($"Custom message {message}", Assert.Single(Errors));
        Errors.Clear();
        Assert.Equal(("", 30), (AskedWindows(), ObjectManager.mRole?.Get<WorldLevel>().worldLevel));
        Assert.Equal(new() { [5] = 50, [6] = 60 }, ObjectManager.mRole?.Get<Tower>().TowerPass);
    }

    [Fact]
    public void EachRoleHearsOnceAndNothingOfTheOneBefore()
    {
        Hear(SERVER_CUSTOMMSG_START_SCENE, 2, "never comes");
        Assert.True(TimerManager.IsHaveTimer("CheckNpc"));
        SampleRole.Leave();
        Hear(SERVER_CUSTOMMSG_WORLD_LEVEL);
        Assert.Empty(Errors);

        SampleRole.Enter();
        Assert.False(TimerManager.IsHaveTimer("CheckNpc"));
        Hear(SERVER_CUSTOMMSG_WORLD_LEVEL);
        Assert.Single(Errors);
        Errors.Clear();
    }

    [Theory]
    [InlineData("sure", new[] { "1" })]
    [InlineData("cancel", new[] { "0" })]
    [InlineData(null, new string[0])]
    public void ATransferCountsDownAndOnlyThePlayerAnswers(string? button, string[] sent)
    {
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        FinishLoading();
        Hear(SERVER_CUSTOMMSG_TRANSLATE_CONFIRM, 9000);
        Hear(SERVER_CUSTOMMSG_TRANSLATE_CONFIRM, 3999);
        FinishLoading();
        Wait(1.5);
        Assert.EndsWith("(2)", NodeOf(nameof(SystemPrompt))!.FindBelow("content")!.GetComponent<Text>()!.Content);
        if (button != null)
            Click(nameof(SystemPrompt), button);
        Wait(3);
        Assert.False(UIManager.HasPanel<SystemPrompt>());
        Assert.Equal(sent, Sent);
    }

    [Fact]
    public void AnswersToTeamsNeedWhatTheyAnswer()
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

    [Fact]
    public void WhoIsInvitedTwiceCanStillAgree()
    {
        for (int i = 0; i < 2; i++)
        {
            SampleServer.Send(SERVER_CUSTOMMSG_TEAM, 22, 2, Wide("Quill"));
            FinishLoading();
        }

        Assert.Empty(Sent);
        SampleServer.Send(SERVER_CUSTOMMSG_TEAM, 22, 2, Wide("Lan"));
        Read();
        Click(nameof(TeamRequestPanel), "confirmBtn");
        Assert.Equal(["1"], Sent);

        // Nobody has answered Quill yet.
        Read();
        PressKey(Key.Escape);
        Assert.Equal(["1", "0"], Sent);
        Wait(1);

        SampleServer.Send(SERVER_CUSTOMMSG_TEAM, 22, 2, Wide("Quill"));
        Read();
        PressKey(Key.Escape);
        Assert.Equal(["1", "0", "0"], Sent);
    }

    [Fact]
    public void WhoHasJoinedATeamRefusesTheOthersAndCanBeInvitedAgain()
    {
        foreach (string name in (string[])["Quill", "Lan"])
            Invite(name);
        Read();
        Click(nameof(TeamRequestPanel), "confirmBtn");
        ObjectManager.mRole!.teamID = 5;
        Wait(0.3);
        Assert.Equal(["1", "0"], Sent);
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
    public void WhoIsInvitedAtADoorIsAskedBehindIt()
    {
        SampleServer.Send(SERVER_CUSTOMMSG_TEAM, 22, 2, Wide("Quill"));
        UIManager.HideAllPanelAboveNormal(true);
        Wait(1);
        FinishLoading();
        Assert.True(UIManager.HasPanel<TeamRequestPanel>());
    }

    /// <summary>Questions come again behind a door, where this one would be wrong.</summary>
    [Fact]
    public void WhoGoesToHisCartHimselfIsNotAskedThereWhetherToTravelToIt()
    {
        int before = GameSceneManager.sceneID;
        ObjectManager.mRole!.Get<Escorts>().EscortID = 1;
        SampleServer.Send(SERVER_CUSTOMMSG_ESCORT, (int)MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SHOW_TRANSMIT);
        FinishLoading();
        bool wasAsked = UIManager.HasPanel<SystemPrompt>();
        UIManager.HideAllPanelAboveNormal(true);
        GameSceneManager.sceneID = before + 1;
        Wait(0.3);
        GameSceneManager.sceneID = before;
        Assert.Equal((true, false), (wasAsked, UIManager.HasPanel<SystemPrompt>()));
    }

    [Fact]
    public void ACutsceneOfMasterAndApprenticeKnowsWhoIsWho()
    {
        SampleServer.Send(SERVER_CUSTOMMSG_MASTER_APRTC, 12, "2", Wide("Quill"), 2);
        var mentoring = ObjectManager.mRole!.Get<Mentoring>();
        Assert.Equal(("Quill", CGMARelation.MASTER_ID, true),
            (mentoring.maDialogName, mentoring.maRelation, SequenceControl.isTotlePlaying));
        SequenceControl.StopAllCG(resetCam: true);
    }

    [Fact]
    public void ATransferEndsUnansweredWithItsRole()
    {
        Hear(SERVER_CUSTOMMSG_TRANSLATE_CONFIRM, 9000);
        FinishLoading();
        ServerCustom.UnRegistRoleCallBack();
        UIManager.HideAllPanelAboveNormal(true);
        Wait(1);
        Assert.Empty(Sent);
    }

    [Fact]
    public void ANewLevelOfGloryTellsWhatItBringsBeyondTheLastOne()
    {
        using var levels = new TestTable<GloryLevelPropData>(
            new GloryLevelPropTpl { ID = "1", HPAdd = 100, AttackAdd = 5 },
            new GloryLevelPropTpl { ID = "2", HPAdd = 250, AttackAdd = 5, DefendAdd = 8 });
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        UIManager.CreatePanel<SystemText>();
        FinishLoading();
        var role = ObjectManager.mRole!;
        ObjectManager.mObjects[role.mstrIdent] = role;
        Hear(SERVER_CUSTOMMSG_EFFECT, SampleServer.IdOf(role), "Glory_Level_Up", "2", "1");
        Wait(0.4);
        Assert.Equal("Health +150  Defence +8",
            NodeOf(nameof(SystemText))!.Find("systemTipLocation")!.GetComponentBelow<Text>()!.Content);
    }

    private static WideStr Wide(string text) => WideStr.Make(text);

    /// <summary>What has only just come takes no answer yet.</summary>
    private void Read()
    {
        FinishLoading();
        Wait(0.4);
    }

    /// <summary>Most windows belong to features. Behind one that makes all others wait, they show what they were asked for with.</summary>
    private static void HoldWindowsBack() => ManagerField("s_curDelayPanel").SetValue(null, "TaskDialoguePanel");

    private static FieldInfo ManagerField(string name) => typeof(UIManager).GetField(name, BindingFlags.NonPublic | BindingFlags.Static)!;

    private static string AskedWindows()
    {
        var requests = ((IEnumerable)ManagerField("s_waitForShowQue").GetValue(null)!).Cast<object>();
        return string.Join("; ", requests.Select(request =>
            string.Join(' ', Get<object?[]>(request, "Params").Select(Describe).Prepend(Get<string>(request, "Panel")))));

        static T Get<T>(object request, string property) => (T)request.GetType().GetProperty(property)!.GetValue(request)!;

        // A call to the window shows the values that it was made with.
        static string Describe(object? value) => value switch
        {
            Interruptions.Request => "",
            List<PackDataViewBaseItem> items => $"[{string.Join(' ', items.Select(item => item.itemInfo!.strID))}]",
            Delegate { Target: { } made } => string.Join(' ', made.GetType().GetFields()
                .Where(field => !field.Name.StartsWith("<>9", StringComparison.Ordinal))
                .Select(field => Describe(field.GetValue(made)))
                .Where(text => text.Length > 0)),
            { } record when record.GetType().GetMethod("<Clone>$") != null =>
                string.Join(' ', record.GetType().GetProperties().Select(part => Describe(part.GetValue(record)))),
            _ => $"{value}",
        };
    }

    private static void Hear(int id, params object[] values) => SampleServer.Send(id, values);
}
