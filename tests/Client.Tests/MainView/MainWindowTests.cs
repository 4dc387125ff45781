/*
 * Drives the main window of the game through clicks, keys and simulated time, and checks which
 * nodes and windows are shown. The constructor loads tables and texts, lets a role enter that has
 * only the Skill function unlocked, and opens the window. Each test then changes the role, the
 * data from the server or the window itself. FinishLoading and Wait let loading and animations go
 * on, so tests that leave them out look at the state in between.
 */
using System.Linq;
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Social;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.MainView;

public sealed class MainWindowTests : PanelFixture
{
    private const string Window = nameof(PlayerMainPanel);

    private readonly CRoleObject _role;

    public MainWindowTests()
    {
        TemplateManager.Init(null);
        // The language is chosen before the texts are loaded, and all loading ends before the role
        // enters.
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        FinishLoading();
        // The argument has one bit for each function; the others stay locked until a test sets
        // PropFunctionState.
        _role = SampleRole.Enter(1L << (int)FuncType.Skill);
        Open();
    }

    /// <summary>
    /// Looked up for each use, because some tests destroy the window and open another.
    /// </summary>
    private static PlayerMainPanel Panel => UIManager.GetPanelScript<PlayerMainPanel>()!;

    [Fact]
    public void TheDrawerShowsUnlockedFunctions()
    {
        Click(Window, "headbg");
        Wait(1);
        Assert.Equal((true, false), (IsShown("skill"), IsShown("forge")));

        // -1 sets all 64 bits and so unlocks every function. The open drawer has to show forge
        // without being opened again.
        _role.mDataObject!.SetPropInt64(ObjPropDefine.PropFunctionState, -1);
        Wait(1);
        Assert.True(IsShown("forge"));

        ClickAt(new(500, 600));
        Wait(1);
        Assert.False(IsShown("skill"));
    }

    /// <summary>The countdown at the end of a dungeon can't be closed.</summary>
    [Theory]
    [InlineData(nameof(SystemPrompt))]
    [InlineData(nameof(TeamRequestPanel))]
    public void EscapeClosesTheDrawerAndThenRefusesWhatOthersAsk(string question)
    {
        // This panel stays open during the test, so Escape has to pass over it to reach the drawer
        // and the question.
        UIManager.CreatePanel<SecretCountDownPanel>(static window => window.StartCountDown(1, 60));
        Click(Window, "headbg");
        Wait(11);
        if (question == nameof(SystemPrompt))
            SystemPrompt.ShowPlayerQuestion("duel", "duel", static () => { });
        else
            UIManager.CreatePanel<TeamRequestPanel>(static window => window.Ask((int)TeamPanel.RequestType.InviteTeam, "Quill"));
        Wait(1);
        // The first Escape takes the drawer and leaves the question, although the question was
        // opened later.
        PressKey(Key.Escape);
        Wait(1);
        Assert.Equal((false, true), (IsShown("skill"), UIManager.HasPanel(question)));
        // The second one removes the question at once and mustn't go on to open the settings.
        PressKey(Key.Escape);
        Assert.Equal((false, false), (UIManager.HasPanel(question), UIManager.HasPanel<PlayerSettingPanel>()));
    }

    [Fact]
    public void TheExperienceBarOnlyShowsItsValue()
    {
        var bar = NodeOf(Window)!.FindBelow("ExpSlider")!.GetComponent<Slider>()!;
        bar.Value = 0.25f;
        // A slider that took input would move to the clicked place and lose the 0.25.
        Click(Window, "ExpSlider");
        Assert.Equal(0.25f, bar.Value);
    }

    /// <summary>Buttons with a red dot come first: returned gold and, once it can be taken, the gift for the first payment.</summary>
    [Fact]
    public void ActivitiesWithAnAwardAreShownFirst()
    {
        var row = NodeOf(Window)!.FindBelow("GridLayerOut")!;
        // Five buttons are switched on, yet both checks find three: the gift takes the second
        // place and pushes NewYearActivity out, while ChargePayBack stays first and TimedActivity
        // last.
        foreach (string button in (string[])["ChargePayBack", "firstcharge", "NewYearActivity", "PVPTimedActivity", "TimedActivity"])
            row.Find(button)!.Active = true;
        FinishLoading();
        Assert.Equal(["ChargePayBack", "NewYearActivity", "TimedActivity"], Shown());

        // The flag is set first, so that the handler called next already sees it.
        _role.mDataObject!.SetPropInt64(ObjPropDefine.PropPlayerGlobalFlag, 1);
        _role.Get<Payments>().OnPlayerTotalPayReal();
        FinishLoading();
        Assert.Equal(["ChargePayBack", "firstcharge", "TimedActivity"], Shown());

        // Reads the children in the order of the row. A button only counts if it is active and its
        // group can be touched, so Active alone doesn't prove that the player can use it.
        IEnumerable<string> Shown() => Enumerable.Range(0, row.ChildCount).Select(row.GetChild)
            .Where(static button => button.Active && button.GetComponent<OpacityGroup>()!.Touchable)
            .Select(static button => button.Name);
    }

    [Fact]
    public void SkillsAreLockedUntilTheyAreLearned()
    {
        // The list counts from 0 and the buttons from 1, so skills[1] belongs to Skill2.
        var skill = _role.currentData!.skills[1];
        Assert.Equal(skill.spriteName, Icon("Skill2"));

        // The test doesn't raise skillRemoveCallBack here, so the window is made anew to read the
        // empty data. FinishLoading lets the old window go before Open.
        Instance.Get<SkillDataView>()!.skillInfoDic.Clear();
        UIManager.DestroyPanel<PlayerMainPanel>();
        FinishLoading();
        Open();
        Assert.Equal("Skill_Lock", Icon("Skill2"));
    }

    [Fact]
    public void TheSkillBarFollowsTheSkillsUntilItIsDestroyed()
    {
        SkillDataView skills = Instance.Get<SkillDataView>()!;
        SkillDataViewObjectItem second = skills.GetSkillById(_role.currentData!.skills[1].oldSkillID)!;
        // The test raises the event without removing the skill, so the lock has to come from a
        // listener.
        skills.skillRemoveCallBack.Raise(second);
        Assert.Equal("Skill_Lock", Icon("Skill2"));

        UIManager.DestroyPanel<PlayerMainPanel>();
        FinishLoading();
        // A bar that still listened would now work on a destroyed window, and the failure would
        // turn up in Errors.
        skills.skillRemoveCallBack.Raise(second);
        Assert.Empty(Errors);
    }

    [Fact]
    public void TheWindowFollowsTheNextRole()
    {
        // Several rounds, because something left over from one role may only do harm when the next
        // one enters.
        for (int i = 0; i < 3; i++)
        {
            Panel.OnSceneExit();
            SampleRole.Enter();
            EnterScene();
        }

        Panel.SetRootState(false);
        Assert.False(IsShown("map"));
        Panel.SetRootState(true);
        Assert.True(IsShown("map"));
    }

    [Fact]
    public void FriendRequestsAreShownAgainInTheNextScene()
    {
        Panel.OnSceneExit();
        SampleRole.Enter();
        // The row exists before EnterScene, so the window has to read the requests that are
        // already there. Enter without an argument gives a role that may see them, unlike the role
        // of the constructor.
        SampleServer.AddRow(DataViewRecordNameDefine.FriendApplyRecordId, "9001", "Hua of the Teahouse", 15, 1, 3, 2, 2_733, "", 0);
        EnterScene();
        Assert.True(IsShown("FriendRequest"));
    }

    [Fact]
    public void EarlyFriendRequestsAreShownOnceFriendsAreUnlocked()
    {
        SampleServer.AddRow(DataViewRecordNameDefine.FriendApplyRecordId, "9001", "Hua of the Teahouse", 15, 1, 3, 2, 2_733, "", 0);
        Wait(0.1);
        Assert.False(IsShown("FriendRequest"));
        // No new row arrives here: unlocking alone has to bring up the request that was held back.
        _role.mDataObject!.SetPropInt64(ObjPropDefine.PropFunctionState, -1);
        Wait(0.1);
        Assert.True(IsShown("FriendRequest"));
    }

    [Fact]
    public void ClosingAClosedDrawerAlsoCallsItsListeners()
    {
        int calls = 0;
        Panel.onHideFucPanel.Add(_ => calls++);
        // The drawer is closed already, yet this call is the 1 that calls ends with. The third
        // call comes during the opening slide and is ignored, so the drawer ends up open and the
        // listener isn't called again.
        Panel.SetFunctionState(false);
        Panel.SetFunctionState(true);
        Panel.SetFunctionState(false); // while it slides
        Wait(1);
        Assert.Equal((1, true), (calls, IsShown("skill")));
        // Each dot has to sit three levels below Mid, so that it is hidden together with the menu.
        Assert.All(Panel.funcRedPoints, dot => Assert.Equal("Mid", dot.Parent!.Parent!.Parent!.Name));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ThePortraitShowsARedDotForAGiftInTheMenu(bool isThere)
    {
        NodeOf(Window)!.FindBelow("FuncPreBtn")!.Active = isThere;
        // Dots 0 to 6 are all set and only 5 is on, so no other dot can light the portrait. Dot 5
        // itself counts only while FuncPreBtn is active.
        for (int dot = 0; dot <= 6; dot++)
            Panel.UpdateMainViewRedPoints(dot, dot == 5);
        Assert.Equal(isThere, NodeOf(Window)!.FindBelow("headbg")!.Find("RedPoint")!.Active);
    }

    /// <summary>The role may arrive at a quest while the menu is open.</summary>
    [Fact]
    public void TheMenuClosesWhenAQuestIsShown()
    {
        Panel.SetFunctionState(true);
        Wait(1);
        // Without this check the last one would also pass if the menu had never opened.
        Assert.True(IsShown("FunctionPanel/Mid"));
        TaskStagePanel.Show(102, TaskStages.TASK_STAGE_LOCK);
        Wait(1);
        Assert.False(IsShown("FunctionPanel/Mid"));
    }

    /// <summary>The player may still be pressing the keys of the dialogue before it.</summary>
    [Theory]
    [InlineData(Key.Enter)]
    [InlineData(Key.Escape)]
    public void AQuestCardHandlesKeysWhileItAppears(Key key)
    {
        TaskStagePanel.Show(102, TaskStages.TASK_STAGE_LOCK);
        // There is no Wait after this, so the key arrives while the card is still appearing.
        FinishLoading();
        PressKey(key);
        Wait(1);
        // Enter would open the chat and Escape the settings if the card let the key through.
        Assert.False(UIManager.HasPanel<ChatPanel>() || UIManager.HasPanel<PlayerSettingPanel>());
        PressKey(key);
        Wait(1);
        Assert.False(UIManager.HasPanel<TaskStagePanel>());
    }

    [Fact]
    public void TheHelpOfABattleKeepsKeysFromOtherWindows()
    {
        PlayerMainPanel.Get<BattleBoard>()!.ShowHelp();
        FinishLoading();
        PressKey(Key.Enter);
        Wait(1);
        Assert.False(UIManager.HasPanel<ChatPanel>());

        PressKey(Key.Escape);
        // Nothing is waited for in between: Escape has to give the keys back at once.
        PressKey(Key.Enter);
        Wait(1);
        Assert.True(UIManager.HasPanel<ChatPanel>());
    }

    [Fact]
    public void LeapsNeedTheirButton()
    {
        Assert.True(Panel.CanLeap);
        Panel.ShowCarrierControl(true);
        Assert.Equal((false, true), (Panel.CanLeap, IsShown("CarrierDown")));
        // The usual buttons return first, so that the last check is about the permission of the
        // role.
        Panel.ShowCarrierControl(false);
        _role.CanUseQinggong(false);
        Assert.False(Panel.CanLeap);
    }

    [Fact]
    public void GesturesThatAreHiddenWhileTheyLoadDoNotShow()
    {
        Panel.ShowInteractivePanel(true);
        // Hidden again before loading has ended. The loaded panel has to be dropped, and that
        // mustn't keep the next call from opening it.
        Panel.ShowInteractivePanel(false);
        FinishLoading();
        Assert.Null(Panel.Node.GetComponentBelow<InteractiveActionPanel>());
        Panel.ShowInteractivePanel(true);
        FinishLoading();
        Assert.True(Panel.Node.GetComponentBelow<InteractiveActionPanel>()!.IsOpened);
    }

    [Fact]
    public void LeapsArePossibleInPhotoMode()
    {
        var (panel, position) = (Panel.SkillQingGong.Parent!, Panel.SkillQingGong.Position);
        PlayerMainPanel.Get<PhotoMode>()!.StartTakePhotoMode();
        FinishLoading();
        // The leap button may have another parent during photo mode, so only its position is
        // compared here; afterwards the parent has to be the first one again.
        Assert.Equal((false, true, position), (IsShown("skill01"), Panel.CanLeap, Panel.SkillQingGong.Position));
        PlayerMainPanel.Get<PhotoMode>()!.CloseTakePhotoPanel();
        FinishLoading();
        Assert.Equal((panel, true, position), (Panel.SkillQingGong.Parent!, Panel.CanLeap, Panel.SkillQingGong.Position));
    }

    [Fact]
    public void AHeldButtonIsReleasedWhereverTheMouseIs()
    {
        var (hand, attack) = (new Hand(World), NodeOf(Window)!.FindChild("pg")!);
        hand.MoveTo(attack);
        hand.Press();
        Wait(0.3);
        Assert.Equal(1.1f, attack.LocalScale.X, 0.01f);
        // The mouse leaves the button before the release. The release still has to reach it, or it
        // would stay at 1.1 times its size.
        hand.MoveBy(-500, 200);
        hand.Release();
        Wait(0.3);
        Assert.Equal(1, attack.LocalScale.X, 0.01f);
    }

    [Theory]
    [InlineData("bag")]
    [InlineData("ride")]
    public void ButtonsAreExplainedUnderTheMouse(string name)
    {
        var button = NodeOf(Window)!.FindChild(name)!;
        // The button may be hidden for this role, and the mouse can only find a visible one.
        button.Active = true;
        FinishLoading();
        new Hand(World).MoveTo(button);
        Wait(0.5);
        // A hidden tip counts as an empty text, so it passes only if there is no text to explain
        // the button.
        Assert.Equal(TextManager.GetUIString($"MainTip_{name}"), IsShown("HoverTip") ? TextOf(Window, "HoverTip/Text") : "");
    }

    [Fact]
    public void AnnouncementsWaitForTheEndOfAFightAndLeaveSkillsUsable()
    {
        int presses = 0;
        NodeOf(Window)!.FindChild("skill01")!.GetComponent<Button>()!.Clicked.Add(_ => presses++);
        // The fight begins and the queue is filled before the panel is created, so the panel at
        // once finds an announcement that it has to hold back.
        _role.fightState = 1;
        _role.Get<Functions>().FuncOpenQueue.Enqueue(new() { fat = _role.Get<Functions>().GetFATByFuncType(FuncType.Skill) });
        UIManager.CreatePanel<FuncActivityPanel>();
        FinishLoading();
        Wait(0.5);
        Assert.False(UIManager.IsWorldCovered);

        _role.fightState = 0;
        Wait(0.5);
        Assert.True(UIManager.IsWorldCovered);
        // The key of the first skill has to get through although the announcement now covers the
        // world.
        new Hand(World).PressKey(Key.D1);
        Wait(0.1);
        Assert.Equal(1, presses);
    }

    public override void Dispose()
    {
        // The role was added on top of what the base class set up, so it goes first.
        SampleRole.Leave();
        base.Dispose();
    }

    private void Open()
    {
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        EnterScene();
    }

    /// <summary>
    /// Hands over the role before Reset and then lets the window settle. Tests call this again for
    /// each further role, after OnSceneExit and SampleRole.Enter.
    /// </summary>
    private void EnterScene()
    {
        Panel.OnRoleEnter();
        Panel.Reset();
        Wait(1);
    }

    private static string? Icon(string name) => NodeOf(Window)!.FindChild(name)!.GetComponent<UISprite>()!.spriteName;

    /// <summary>
    /// A node under a hidden parent counts as hidden. A wrong name throws instead of giving false,
    /// so a check for false can't pass through a typing error.
    /// </summary>
    private static bool IsShown(string name) => NodeOf(Window)!.FindChild(name)!.ActiveInTree;
}
