/*
 * Checks the rules by which UIManager opens, stacks, postpones, hides and closes windows. Small
 * trial windows stand for each kind, such as pages, boxes, tips and announcements, and
 * TrialPanel.Notes records the order in which their hooks ran. The trial windows can be checked
 * right after CreatePanel, while others, such as SystemPrompt, need FinishLoading first. Several
 * tests change static tables or scene numbers and must put them back, because other tests share
 * them.
 */
using System.Linq;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Client.Ui.Trials;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Engine.Windows.Layouts;
using GameScene = Orrin.Framework.Objects.GameScene;

namespace Orrin.Client.Tests.Ui;

public sealed class OpeningTests : PanelFixture
{
    [Fact]
    public void AWindowIsCreatedOpenedRefreshedAndClosed()
    {
        UIManager.CreatePanel<TrialBox>();
        // A request for a window that is already open only refreshes it. After the closing, the
        // next request makes a new one, hence the second "made".
        UIManager.CreatePanel<TrialBox>(true, "again");
        UIManager.HidePanel(UIManager.GetPanelScript<TrialBox>());
        UIManager.CreatePanel<TrialBox>();

        Assert.Equal(["made", "opened", "refreshed", "closed", "made", "opened"], Notes());
    }

    /// <summary>Opening a page hides the previous one. Closing it opens the previous one again, with its first arguments.</summary>
    [Fact]
    public void PagesReturnWhenTheOneAboveCloses()
    {
        UIManager.CreatePanel<TrialPage>(true, "first");
        UIManager.CreatePanel<TrialOtherPage>();
        Assert.False(UIManager.HasPanel<TrialPage>());
        // A page covers the whole scene, so the camera draws no layers while one is open. The mask
        // must stay 0 through the change of pages and return only with the last closing.
        Assert.Equal(0, MainCamera.Mask);

        UIManager.HidePanel(UIManager.GetPanelScript<TrialOtherPage>());
        Assert.True(UIManager.HasPanel<TrialPage>());
        // The count of 1 shows that this is a new window and not the old one opened twice. Its
        // argument "first" must have been kept with the entry on the stack.
        Assert.Equal("opened 1 times first", TextOf(nameof(TrialPage), "State"));
        Assert.Equal(0, MainCamera.Mask);

        UIManager.HidePanel(UIManager.GetPanelScript<TrialPage>());
        Assert.NotEqual(0, MainCamera.Mask);
        Assert.Null(UIManager.PeekCachePanelStack());
    }

    /// <summary>Otherwise it would open by itself when another page closes.</summary>
    [Fact]
    public void APageThatIsClosedWhileItLoadsIsForgotten()
    {
        UIManager.CreatePanel<TrialPage>();
        // HelperPanel is still loading when it is hidden below, but its request alone already
        // hides TrialPage. Hiding it by name has to take it off the stack again and bring
        // TrialPage back.
        UIManager.CreatePanel("HelperPanel");
        Assert.False(UIManager.HasPanel<TrialPage>());
        UIManager.HidePanel("HelperPanel");
        Assert.Equal((true, nameof(TrialPage)), (UIManager.HasPanel<TrialPage>(), UIManager.PeekCachePanelStackStr()));
    }

    /// <summary>The player may have changed the tab, which must stay.</summary>
    [Fact]
    public void AVisiblePageIsNotOpenedAgain()
    {
        int calls = 0;
        // The callback runs once per opening. A box leaves the page below it visible, so closing
        // the box must not open the page a second time.
        UIManager.CreatePanel<TrialPage>(_ => calls++);
        UIManager.CreatePanel<TrialBox>();
        UIManager.HidePanel<TrialBox>();
        Assert.Equal((1, nameof(TrialPage)), (calls, UIManager.PeekCachePanelStackStr()));
    }

    [Fact]
    public void BoxesStackInTheOrderOfOpening()
    {
        UIManager.CreatePanel<TrialBox>();
        UIManager.CreatePanel<TrialOtherBox>();
        // UIFlag gives the place in the stack, and a higher number lies further up. Requesting the
        // lower box again swaps the two values.
        Assert.Equal((4, 6), (UIManager.GetPanelScript<TrialBox>()!.UIFlag, UIManager.GetPanelScript<TrialOtherBox>()!.UIFlag));
        UIManager.CreatePanel<TrialBox>();
        Assert.Equal((6, 4), (UIManager.GetPanelScript<TrialBox>()!.UIFlag, UIManager.GetPanelScript<TrialOtherBox>()!.UIFlag));
    }

    [Fact]
    public void WindowsCanCloseOrReopenThemselvesInTheirHooks()
    {
        // The box closes itself within its own opening. The call that was waiting for it must be
        // dropped, as its window is gone by the time the call could run.
        TrialPanel.Opening[nameof(TrialBox)] = box => box.HideSelf();
        UIManager.CallPanelFunc<TrialBox>((_, _) => Assert.Fail("it has closed already"));
        UIManager.CreatePanel<TrialBox>();
        Assert.False(UIManager.HasPanel(nameof(TrialBox)));
        Assert.Equal(["made", "opened", "closed"], Notes());

        // Runs within the closing of the page and opens the same page again. It removes itself
        // first, so that later closings, such as those by ClearAllPanel below, don't open the page
        // once more.
        void Reopen(string panel)
        {
            UIManager.OnPanelClose.Remove(Reopen);
            TrialPanel.Opening.Clear();
            UIManager.CreatePanel<TrialPage>();
        }

        UIManager.OnPanelClose.Add(Reopen);
        UIManager.CreatePanel<TrialPage>();
        UIManager.HidePanel(UIManager.GetPanelScript<TrialPage>());
        // The step lets the rest of the closing happen. It must not take the new window along or
        // leave it hidden.
        World.Step(0);
        Assert.True(UIManager.HasPanel<TrialPage>());
        Assert.True(NodeOf(nameof(TrialPage))!.ActiveInTree);
        UIManager.ClearAllPanel();
    }

    [Fact]
    public void AnErrorInAHookDoesNotAffectOthers()
    {
        TrialPanel.Opening[nameof(TrialBox)] = _ => throw new InvalidOperationException("the window is broken");
        string result = "";
        // The call waits for the window and must still run after the hook has thrown. The error
        // itself has to be reported exactly once.
        UIManager.CallPanelFunc<TrialBox>((panel, args) => result = $"{panel.panelName} {args[0]}", 7);
        UIManager.CreatePanel<TrialBox>();
        Assert.Equal("TrialBox 7", result);
        Assert.Contains("the window is broken", Assert.Single(Errors));
        Errors.Clear();
    }

    [Fact]
    public void PendingCallsForAWindowEndWithTheLogout()
    {
        bool isCalled = false;
        UIManager.CallPanelFunc<TrialBox>((_, _) => isCalled = true);
        // The call was registered before the logout, so it must not reach the window that is
        // created afterwards.
        UIManager.ClearAllPanel();
        UIManager.CreatePanel<TrialBox>();
        Assert.False(isCalled);
    }

    [Fact]
    public void AMissingLayoutDoesNotBlockOtherWindows()
    {
        // Registered with an empty list, this window would postpone all others while it is open.
        // If its failed loading left it marked as open, TrialBox could never appear.
        PanelTable.delayPopDic["NoSuchWindow"] = [];
        UIManager.CreatePanel<TrialPage>();
        UIManager.CreatePanel("NoSuchWindow");
        UIManager.CreatePanel<TrialBox>();
        Assert.True(UIManager.HasPanel<TrialBox>());
        PanelTable.delayPopDic.Remove("NoSuchWindow");
    }

    [Fact]
    public void ADelayWindowPostponesOthersUntilItCloses()
    {
        // The key is a window that postpones others, and the value lists those it lets through.
        // TrialTip therefore opens at once, while TrialBox waits for the closing.
        PanelTable.delayPopDic[nameof(TrialSystem)] = [nameof(TrialTip)];
        UIManager.CreatePanel<TrialSystem>();
        UIManager.CreatePanel<TrialBox>();
        UIManager.CreatePanel<TrialTip>();
        Assert.False(UIManager.HasPanel<TrialBox>());
        Assert.True(UIManager.HasPanel<TrialTip>());
        UIManager.HidePanel(UIManager.GetPanelScript<TrialSystem>());
        Assert.True(UIManager.HasPanel<TrialBox>());

        // The answer arrives before the spinner is shown.
        UIManager.CreatePanel<TrialSystem>();
        UIManager.OpenUILoadingPanel();
        UIManager.HideUILoadingPanel();
        // The request for the spinner was postponed and then withdrawn. Closing the delay window
        // must not bring it back.
        UIManager.HidePanel(UIManager.GetPanelScript<TrialSystem>());
        FinishLoading();
        Assert.False(UIManager.HasPanel<UILoadingPanel>());

        UIManager.CreatePanel<TrialSystem>();
        // Clearing also ends the postponement. Otherwise TrialBox would wait for a window that no
        // longer exists.
        UIManager.ClearAllPanel();
        UIManager.CreatePanel<TrialBox>();
        Assert.True(UIManager.HasPanel<TrialBox>());
        PanelTable.delayPopDic.Remove(nameof(TrialSystem));
    }

    /// <summary>Such as a dialogue that opens during a cutscene and outlasts it.</summary>
    [Fact]
    public void ADelayWindowThatAnotherOneAllowedPostponesTheRest()
    {
        PanelTable.delayPopDic[nameof(TrialSystem)] = [nameof(TrialTip)];
        // The tip postpones everything in turn, so TrialBox has to wait until both windows have
        // closed.
        PanelTable.delayPopDic[nameof(TrialTip)] = [];
        UIManager.CreatePanel<TrialSystem>();
        UIManager.CreatePanel<TrialTip>();
        UIManager.CreatePanel<TrialBox>();
        UIManager.HidePanel<TrialSystem>();
        // The result is stored and checked later, together with the state after the second
        // closing. A failure then shows both values.
        bool wasPostponed = !UIManager.HasPanel<TrialBox>();
        UIManager.HidePanel<TrialTip>();
        Assert.Equal((true, true), (wasPostponed, UIManager.HasPanel<TrialBox>()));
        PanelTable.delayPopDic.Remove(nameof(TrialSystem));
        PanelTable.delayPopDic.Remove(nameof(TrialTip));
    }

    [Fact]
    public void AnnouncementsAreShownOneAtATime()
    {
        UIManager.CreatePanel<TrialNews>();
        // The second announcement waits in a queue with its arguments until the first one closes.
        UIManager.CreatePanel<TrialOtherNews>(true, "second");
        Assert.False(UIManager.HasPanel<TrialOtherNews>());
        UIManager.HidePanel(UIManager.GetPanelScript<TrialNews>());
        Assert.True(UIManager.HasPanel<TrialOtherNews>());

        // One that is closed while it waits won't open.
        UIManager.CreatePanel<TrialNews>();
        // TrialOtherNews is still shown here, so TrialNews is only waiting. Hiding it must take it
        // out of the queue.
        UIManager.HidePanel<TrialNews>();
        UIManager.HidePanel<TrialOtherNews>();
        Assert.False(UIManager.HasPanel<TrialNews>());
    }

    /// <summary>This reopens no earlier page, and cancels windows that are still loading.</summary>
    [Fact]
    public void HidesEverythingAboveTheMainWindow()
    {
        UIManager.CreatePanel<TrialMain>();
        UIManager.CreatePanel<TrialPage>();
        UIManager.CreatePanel<TrialOtherPage>();
        UIManager.CreatePanel<SystemPrompt>();
        // SystemPrompt is still loading at this point and must not appear when its layout arrives.
        // The camera has to draw again, because both pages are gone.
        UIManager.HideAllPanelAboveNormal(true);
        FinishLoading();
        Assert.Equal([nameof(TrialMain)], UIManager.panelMap.Keys);
        Assert.NotEqual(0, MainCamera.Mask);

        // Only the earlier request was cancelled. A new one must work as usual.
        UIManager.CreatePanel<SystemPrompt>();
        FinishLoading();
        Assert.True(UIManager.HasPanel<SystemPrompt>());
    }

    /// <summary>The first request only creates the window. The second one opens it.</summary>
    [Fact]
    public void ALoadingWindowCanStillBeOpened()
    {
        // The layout is still loading when the second request arrives, so that request has to
        // change what happens once loading ends.
        UIManager.CreatePanel<SystemPrompt>(false);
        UIManager.CreatePanel<SystemPrompt>();
        FinishLoading();
        Assert.True(UIManager.HasPanel<SystemPrompt>());
    }

    [Fact]
    public void EscapeClosesTheUppermostWindow()
    {
        UIManager.CreatePanel<TrialPage>();
        UIManager.CreatePanel<TrialTip>();
        World.Step(0);
        PressKey(Key.Escape);
        Assert.False(UIManager.HasPanel<TrialTip>());

        // A box over a page, without a close button.
        Node shade = WindowLayout.Read("Box.xml", static _ => """
            <Button style="none" at="fill"><Image name="Box" style="tip" size="90" /></Button>
            """).Open(NodeOf(nameof(TrialPage)));
        // The shade has no close button. Escape has to act like a click on the button that fills
        // the page, and the page below must not notice the key.
        shade.GetComponent<Button>()!.Clicked.Add(static node => node.Active = false);
        World.Step(0);
        PressKey(Key.Escape);
        Assert.False(shade.Active);
        Assert.True(UIManager.HasPanel<TrialPage>());

        // Enter presses the only primary button of such a box, but not one of two, and none that is marked as ByHand.
        Node box = shade.Children[0];
        List<string> pressed = [];
        // Both offers stay in the box. In the first round "First" is the only primary button and
        // is pressed. In the second there are two, so Enter does nothing.
        foreach (string name in (string[])["First", "Second"])
        {
            Node offer = WindowLayout.Read("Offer.xml", _ => $"""<Button name="{name}" style="primary" size="20" />""").Open(box);
            offer.GetComponent<Button>()!.Clicked.Add(node => pressed.Add(node.Name));
            shade.Active = true;
            World.Step(0);
            PressKey(Key.Enter);
        }
        box.FindBelow("Second")!.Destroy();
        // "First" is the only primary button again, but the mark excludes it. The list therefore
        // still holds just the one press from the first round.
        box.FindBelow("First")!.AddComponent<ByHand>();
        World.Step(0);
        PressKey(Key.Enter);
        Assert.Equal(["First"], pressed);
        // Once the shade is hidden, Escape reaches the page. The next Escape comes when both trial
        // windows are closed.
        shade.Active = false;
        PressKey(Key.Escape);
        Assert.False(UIManager.HasPanel<TrialPage>());
        PressKey(Key.Escape);

        // This window has a layout of its own and must load first. Escape has to close it without
        // relying on the name of its button.
        UIManager.CreatePanel<SystemTips>(true, "title", "whose button has another name");
        FinishLoading();
        PressKey(Key.Escape);
        Assert.False(UIManager.HasPanel<SystemTips>());
    }

    [Fact]
    public void EnterPressesABoxBeforeThePageBelowIt()
    {
        UIManager.CreatePanel<WorldBossSettlementPanel>(static result => result.ShowSettlement(1, 2_000, []));
        FinishLoading();
        Node shade = WindowLayout.Read("Box.xml", static _ => """
            <Button style="shade" at="fill"><Image style="frame" size="400"><Button style="primary" size="20" /></Image></Button>
            """).Open(NodeOf(nameof(WorldBossSettlementPanel)));
        // The inner button hides the shade, which uncovers the page. The first Enter must end
        // there, and only the second one may close the settlement.
        shade.Children[0].Children[0].GetComponent<Button>()!.Clicked.Add(_ => shade.Active = false);
        World.Step(0);
        PressKey(Key.Enter);
        Assert.Equal((false, true), (shade.Active, UIManager.HasPanel<WorldBossSettlementPanel>()));
        PressKey(Key.Enter);
        Assert.False(UIManager.HasPanel<WorldBossSettlementPanel>());
    }

    /// <summary>Night cities have numbers above 500, as dungeons do.</summary>
    [Fact]
    public void TheWindowChosenInADungeonOpensInTheNightCityOutside()
    {
        var city = new GameScene();
        city.SetPropInt(ObjPropDefine.DropLimitType, 1);
        // These values are static. They are put back before the assertion, so a failed check can't
        // leave other tests in the wrong scene.
        var (scene, lastScene) = (GameSceneManager.sceneID, GameSceneManager.lastSceneId);
        // The snapshot is the window to open after leaving the dungeon. The current scene has the
        // number 1010, which must not be taken for a dungeon, since its DropLimitType marks it as
        // a night city.
        UIManager.ResetSnapShotPanel(nameof(TrialPage), [], force: true);
        (GameSceneManager.sceneID, GameSceneManager.lastSceneId, GameSceneManager.mScene) = (1010, 601, city);
        UIManager.ShowSnapshotPanel();
        (GameSceneManager.sceneID, GameSceneManager.lastSceneId, GameSceneManager.mScene) = (scene, lastScene, null);
        Assert.True(UIManager.HasPanel<TrialPage>());
    }

    [Fact]
    public void HiddenWindowsAreReused()
    {
        UIManager.CreatePanel<TrialOtherPage>();
        var page = UIManager.GetPanelScript<TrialOtherPage>();
        UIManager.HidePanel(page);
        // The window is hidden but not destroyed, so its name is still known. The next request
        // must return the same script, and the notes show "hidden" instead of "closed" and no
        // second "made".
        Assert.True(UIManager.HasPanel(nameof(TrialOtherPage)));
        UIManager.CreatePanel<TrialOtherPage>();
        Assert.Same(page, UIManager.GetPanelScript<TrialOtherPage>());
        Assert.Equal(["made", "opened", "hidden", "opened"], Notes());
    }

    /// <summary>
    /// Keeps only the second word of each note, which names the step. The other words don't matter
    /// for the order.
    /// </summary>
    private static string[] Notes() => [.. TrialPanel.Notes.Select(note => note.Split(' ')[1])];
}
