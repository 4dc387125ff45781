/*
 * Checks what the main window and the windows around it show about the role: buffs, health, death,
 * countdowns, the map and the selection. The constructor sets the game's clock, lets a role with
 * full health enter and opens the window. Tests then act as the server through SampleServer, or
 * call a part of the window that PlayerMainPanel.Get returns, and read the visible rows back with
 * ShownIn and Texts. Clock, scene and role are static state, so they are set again around each
 * test.
 */
using System.Linq;
using Orrin.Client.Combat;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Team.Offers;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.MainView;

public sealed class RoleStatusTests : PanelFixture
{
    private const string Window = nameof(PlayerMainPanel);

    private CRoleObject _role;

    public RoleStatusTests()
    {
        TemplateManager.Init(null);
        FinishLoading();
        // An earlier test may have moved the clock ahead; the offset 0 takes that back.
        UtilTools.CorrectLocalTime(DateTimeOffset.UtcNow.ToUnixTimeSeconds(), 0);
        _role = Enter();
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        EnterScene();
    }

    private static PlayerMainPanel Panel => UIManager.GetPanelScript<PlayerMainPanel>()!;

    [Fact]
    public void BuffsCountDownAndDisappear()
    {
        // 7260 seconds are two hours and one minute, shown as 2h. The 30 seconds of the other buff
        // may have lost a little before they are read, so the pattern also takes 20 to 29.
        AddBuff(1, "buff_pine", 7260);
        AddBuff(2, "buff_bleed", 30);
        Wait(0.1);
        Assert.Equal(["2h"], Texts("BufferContainer"));
        Assert.Matches("^(30|2.)s$", Assert.Single(Texts("DeBufferContainer")));
        Assert.True(IsShown("Center/BuffEffect"));

        // The buff's time is over, but the server hasn't removed it yet.
        UtilTools.CorrectLocalTime(DateTimeOffset.UtcNow.ToUnixTimeSeconds(), 31_000);
        // 31 seconds are more than the 30 of buff_bleed, so its icon and the effect have to go,
        // although buff_pine still has 7229 seconds left.
        Wait(0.1);
        Assert.Empty(Texts("DeBufferContainer"));
        Assert.False(IsShown("Center/BuffEffect"));

        Panel.OnSceneExit();
        _role = Enter();
        EnterScene();
        // buff_pine would still be running, so an empty row shows that the next role doesn't
        // inherit it.
        Assert.Empty(Texts("BufferContainer"));
    }

    [Fact]
    public void ABuffOfTheAsuraBattleIsForSaleAgainAfterItsEnd()
    {
        Panel.EnterMode(_role, MainMode.AsuraBattle);
        Click(Window, "AsuraBuff");
        AddBuff(1, "asura_blade", 900);
        // No wait comes before these checks, so the marks have to change together with the buff.
        Assert.Equal([true, false], Owned());
        // The 1 is the slot that AddBuff used.
        Instance.Get<BufferDataView>()!.on_view_removeObject(null!, 1);
        Assert.Equal([false, false], Owned());

        static bool[] Owned() => [.. ShownIn(Window, "Frame/Offers").Select(offer => offer.FindChild("Has")!.Active)];
    }

    /// <summary>
    /// Red means at most a quarter: 100 of 400 is 25 percent, 101 is just above. Health of 0
    /// doesn't count as low, not even with a maximum of 0.
    /// </summary>
    [Theory]
    [InlineData(100, 400, true)]
    [InlineData(101, 400, false)]
    [InlineData(0, 400, false)]
    [InlineData(0, 0, false)]
    public void TheScreenIsRedWhileHealthIsLow(long health, long maxHealth, bool isRed)
    {
        // The maximum comes first, so that the new health is judged against it.
        _role.mDataObject!.SetPropInt64(ObjPropDefine.PropMaxHP, maxHealth);
        _role.mDataObject!.SetPropInt64(ObjPropDefine.PropHP, health);
        Assert.Equal(isRed, IsShown("EUI_LastBlood"));
    }

    /// <summary>The free revives of the day are used up.</summary>
    [Theory]
    [InlineData("0,1,6", 20, new[] { "Choice0", "Choice1" }, "20")]
    [InlineData("1", 0, new[] { "Choice1" }, null)]
    public void TheReviveWindowShowsThePrice(string choices, long cost, string[] buttons, string? price)
    {
        // The window is filled twice, because buttons left from the first death would show up
        // among those of the second.
        for (int death = 0; death < 2; death++)
        {
            UIManager.CreatePanel<DeadPromptPanel>(prompt => prompt.ShowKilledContent(new(choices, 1, "beast_wolf", cost, Times: 8)));
            FinishLoading();
        }

        var shown = ShownIn(nameof(DeadPromptPanel), "Buttons");
        // Choice 6 gets no button here, so three choices give two buttons.
        Assert.Equal(buttons, shown.Select(button => button.Name));
        // A hidden price reads as null, so a visible price of 0 would fail the second case.
        Assert.Equal(price, shown[0].Find("YuanBao")!.Active ? shown[0].Find("YuanBao/Value")!.GetComponent<Text>()!.Content : null);
    }

    [Fact]
    public void EnterRevivesWhereItIsFree()
    {
        List<int> chosen = [];
        // Requests are collected in a list, so a second one for the same key press would fail the
        // test too.
        SampleServer.Answer(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, request => chosen.Add(request.Int()));
        UIManager.CreatePanel<DeadPromptPanel>(static prompt => prompt.ShowKilledContent(new("0,1", 1, "beast_wolf", Cost: 20, Times: 8)));
        FinishLoading();
        PressKey(Key.Enter);
        FinishLoading();
        Assert.Equal([(int)DeadPromptPanel.ReviveButtonType.NEAR_REVIVE], chosen);
    }

    /// <summary>The message about a player has more values than that about a monster.</summary>
    [Fact]
    public void OnlyAPlayerWhoKilledTheRoleCanBeChallenged()
    {
        // The price is the seventh value here but the fifth in the next message, so reading one in
        // the order of the other would give a wrong price.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER, "0,1", 1L, 2, WideStr.Make("Quill"), 4, 0, 20L, 8);
        FinishLoading();
        Assert.Equal(("20", true), Shown());
        // The window has already shown the player, so the button for a challenge has to be hidden
        // again.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER, "0,1", 1L, 1, "beast_wolf", 30L, 8);
        FinishLoading();
        Assert.Equal(("30", false), Shown());

        static (string Price, bool CanChallenge) Shown() =>
            (ShownIn(nameof(DeadPromptPanel), "Buttons")[0].Find("YuanBao/Value")!.GetComponent<Text>()!.Content,
                NodeOf(nameof(DeadPromptPanel))!.FindChild("Helper04")!.Active);
    }

    /// <summary>Players who use auto combat may be killed by the chief several times.</summary>
    [Theory]
    [InlineData("bandit_chief", true)]
    [InlineData("beast_wolf", false)]
    public void TheReviveWindowExplainsHowToBeatTheChief(string killer, bool isExplained)
    {
        // The constructor of this class loads no texts, so this test, which compares wording, does
        // it before the window is filled.
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        FinishLoading();
        UIManager.CreatePanel<DeadPromptPanel>(prompt => prompt.ShowKilledContent(new("0,1", 1, killer, Cost: 0)));
        FinishLoading();
        string text = TextOf(nameof(DeadPromptPanel), "Normal/Description");
        Assert.Equal(isExplained, text.Contains("with your own hands", StringComparison.Ordinal));
    }

    [Fact]
    public void AQuestMayEndAfterItsCountdown()
    {
        OfferRun run = PlayerMainPanel.Get<OfferRun>()!;
        run.StartWantedTask(0, 1);
        Wait(2.5);
        // The countdown is over by now, but only EndWantedTask ends the quest, so the display
        // stays.
        Assert.True(IsShown("FightTime"));

        // An unlocked function doesn't show the hidden preview again.
        GameSceneManager.sceneID = 11;
        Panel.UpdateFuncActivityPreBtn(TemplateManager.GetTemplateData<FuncActivityData>()!.GetAll()[0]);
        Assert.False(Preview.Active);
        // The preview is held back while the quest runs; its end has to bring it back without
        // another update.
        run.EndWantedTask();
        Assert.True(Preview.Active);
        Assert.False(IsShown("FightTime"));
    }

    [Fact]
    public void SeveralFeaturesShareOneCountdown()
    {
        WayOut exit = PlayerMainPanel.Get<WayOut>()!;
        List<string> left = [];
        // The second Begin with the same name adds 600 seconds and keeps the way to leave, which
        // the click below uses. The quest then comes on top with its own 60 seconds and no way to
        // leave, so its time is shown without the button.
        exit.Begin("dungeon", leave: () => left.Add("dungeon"));
        exit.Begin("dungeon", 600);
        exit.Begin("quest", 60);
        Assert.Equal("01:00", Time());
        Assert.False(IsShown("FightTime/QuitActivity"));
        Wait(5);
        exit.End("quest");
        // Ending the quest twice mustn't end the dungeon below it, whose time ran on meanwhile:
        // 600 - 5 = 595 seconds, or 09:55.
        exit.End("quest");
        Assert.Equal("09:55", Time());
        Wait(0.1);
        Click(Window, "FightTime/QuitActivity");
        Assert.Equal(["dungeon"], left);

        // The dungeon was never ended, so leaving the scene has to clear the countdown by itself.
        Panel.OnSceneExit();
        Assert.False(IsShown("FightTime"));

        static string Time() => TextOf(Window, "FightTime/CountDown");
    }

    /// <summary>The question would cover the result of the fight.</summary>
    [Fact]
    public void TheQuestionWhetherToLeaveEndsWithTheFight()
    {
        // With the last argument the exit asks first, so the click opens a SystemPrompt instead of
        // leaving at once.
        PlayerMainPanel.Get<WayOut>()!.Begin("fight", 60, static () => { }, "ArenaGiveUp");
        Wait(0.1);
        Click(Window, "FightTime/QuitActivity");
        Wait(1);
        Assert.True(UIManager.HasPanel<SystemPrompt>());
        // Nobody answers the question; this call alone has to close it.
        PlayerMainPanel.Get<ResultView>()!.SetMainCameraPosition();
        Wait(1);
        Assert.False(UIManager.HasPanel<SystemPrompt>());
    }

    [Fact]
    public void ASearchForCartsShowsThemAndHasACooldown()
    {
        UIManager.CreatePanel<MapPanel>();
        FinishLoading();
        var marks = NodeOf(nameof(MapPanel))!.FindBelow("markContainer")!;
        // The map may have marks of its own, so only the difference is checked.
        int oldMarks = marks.ChildCount;
        // The first 2 is the number of carts, and three values follow for each.
        Send(MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SCAN, 2, 1, 6f, 20f, 2, -40f, -80f);
        // The cooldown is in milliseconds: the button is still locked after 0.5 seconds and free
        // after 3.5.
        Send(MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SCAN_CD, 2000);
        Wait(0.5);
        Assert.Equal((oldMarks + 2, false), (marks.ChildCount, Search().Usable));
        Wait(3);
        Assert.True(Search().Usable);

        static Button Search() => NodeOf(nameof(MapPanel))!.FindBelow("EscortScanBtn")!.GetComponent<Button>()!;

        static void Send(params object[] values) => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_ESCORT, values);
    }

    [Fact]
    public void PhotoModeEndsWithTheScene()
    {
        PlayerMainPanel.Get<PhotoMode>()!.StartTakePhotoMode();
        FinishLoading();
        Assert.Equal((false, true), (IsShown("RootNode"), PhotoMode.bStartPhotoing));
        // Photo mode isn't closed before this, so leaving the scene has to reset the static flag
        // and bring the window back.
        Panel.OnSceneExit();
        Assert.Equal((true, false), (IsShown("RootNode"), PhotoMode.bStartPhotoing));
    }

    [Fact]
    public void TheSelectionIsClearedWhenThePlayerLeaves()
    {
        var other = SampleServer.AddPlayer("22", default);
        PlayerMainPanel.Get<SelectionBlock>()!.ShowSelectUI([other]);
        Wait(0.1);
        Assert.True(IsShown("SelectPlayer"));
        // The test doesn't clear the selection; the block has to notice that its player is gone.
        SampleServer.Remove(other);
        Wait(0.1);
        Assert.False(IsShown("SelectPlayer"));
    }

    public override void Dispose()
    {
        // The scene is a static field that a test may have set, and it would reach the tests after
        // it.
        GameSceneManager.sceneID = -1;
        SampleRole.Leave();
        base.Dispose();
    }

    private static CRoleObject Enter()
    {
        var role = SampleRole.Enter();
        // Full health keeps the red screen away until a test lowers it.
        role.mDataObject!.SetPropInt64(ObjPropDefine.PropHP, 400);
        role.mDataObject!.SetPropInt64(ObjPropDefine.PropMaxHP, 400);
        return role;
    }

    /// <summary>
    /// LifeTime is in milliseconds, so 30 seconds become 30000. The slot identifies the buff when
    /// it is removed.
    /// </summary>
    private static void AddBuff(int slot, string buff, int seconds) =>
        SampleServer.AddItem<BufferDataView>(slot, ("Config", buff), ("LifeTime", seconds * 1000), ("AddTime", 0L));

    private static string[] Texts(string row) =>
        [.. ShownIn(Window, row).Select(icon => icon.FindChild("buffRemainTime")!.GetComponent<Text>()!.Content)];

    /// <summary>
    /// Looks at direct children only, in their order, and at their own Active rather than that of
    /// their parents. The array is a snapshot, so a changed row needs a new call.
    /// </summary>
    private static Node[] ShownIn(string window, string name)
    {
        var node = NodeOf(window)!.FindChild(name)!;
        return [.. Enumerable.Range(0, node.ChildCount).Select(node.GetChild).Where(child => child.Active)];
    }

    private static Node Preview => NodeOf(Window)!.FindChild("FuncPreBtn")!;

    /// <summary>
    /// Unlike ShownIn, this also needs the parents to be active.
    /// </summary>
    private static bool IsShown(string name) => NodeOf(Window)!.FindChild(name)!.ActiveInTree;

    /// <summary>
    /// The role is handed over before Reset. After OnSceneExit a test has to call Enter first and
    /// then this.
    /// </summary>
    private void EnterScene()
    {
        Panel.OnRoleEnter();
        Panel.Reset();
        Wait(1);
    }
}
