/*
 * Tests windows that are divided into pages, mainly FriendPanel, whose FriendModule holds a
 * PeoplePage of its own. The constructor registers the tables, enters the sample role and adds one
 * friend, so the list of friends is never empty at the start. Tests request a page through
 * FriendPanel.Show or Pages.Open, let loading finish, and read the result through People and
 * Names. People looks everything up again on each use, because a window that was closed and
 * created again has new page objects.
 */
using System.Linq;
using Orrin.Client.Features.Friends;
using Orrin.Client.Objects;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Ui;
using Orrin.Client.Ui.Trials;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Windows;
using static Orrin.Client.Features.Friends.FriendPanel.FriendPanelTab;

namespace Orrin.Client.Tests.Ui;

/// <summary>Windows with pages. The example has pages within a page.</summary>
public sealed class PageTests : PanelFixture
{
    private const string Window = nameof(FriendPanel);

    public PageTests()
    {
        AuthoredTables.Register();
        SampleRole.Enter();
        Befriend("Mei Lan");
    }

    /// <summary>
    /// Null as long as the window, its module or the inner page doesn't exist. The number of the
    /// page tells which of the lists it shows.
    /// </summary>
    private static PeoplePage? People => UIManager.GetPanelScript<FriendPanel>()?.Pages!.Get<FriendModule>()?.Pages!.Get<PeoplePage>();

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }

    [Fact]
    public void APageCanBeRequestedWithOrWithoutItsWindow()
    {
        FriendPanel.Show(blackList);
        FinishLoading();
        Assert.Equal((int)blackList, People!.Number);
        // The window is already open and its page loaded, so the change must be visible without
        // waiting.
        FriendPanel.Show(enemy);
        Assert.Equal((int)enemy, People!.Number);

        // Sworn friends have a page of their own, so the other lists' page keeps its number. A new window starts with its first page.
        FriendPanel.Show(sworn);
        Assert.Equal((int)enemy, People!.Number);
        // Opens the page in the way an event of the game does, from the window's name and a text.
        // The text "0:6" leads to the black list.
        ObjectManager.mRole!.GoToEvent(null, Window, "", "0:6");
        Assert.Equal((int)blackList, People!.Number);
        UIManager.HidePanel<FriendPanel>();
        UIManager.CreatePanel<FriendPanel>();
        FinishLoading();
        Assert.Equal(["Mei Lan"], Names());
    }

    /// <summary>Layouts load asynchronously, and the player may open another page meanwhile.</summary>
    [Fact]
    public void APageThatLoadsLateReplacesNoOther()
    {
        FriendPanel.Show(blackList);
        // Steps only until the window exists. FinishLoading would also load the requested page and
        // remove the situation that is tested.
        while (UIManager.GetPanelScript<FriendPanel>() is null)
            World.Step(0);
        FriendPanel.Show(enemy);
        // Three lists were requested while loading was under way. Only the last one may be shown,
        // in whatever order the layouts arrive.
        FriendPanel.Show(friend);
        FinishLoading();
        Assert.Equal(["Mei Lan"], Names());

        UIManager.HidePanel<FriendPanel>();
        FriendPanel.Show();
        while (UIManager.GetPanelScript<FriendPanel>() is null)
            World.Step(0);
        // The window closes before loading has finished, and the layouts that arrive later must
        // not bring it back.
        UIManager.HidePanel<FriendPanel>();
        FinishLoading();
        Assert.False(UIManager.HasPanel(Window));
    }

    /// <summary>Some windows are only hidden, and keep their pages.</summary>
    [Fact]
    public void AKeptWindowShowsLaterChanges()
    {
        var rule = PanelTable.Find(Window)!;
        // The rule is shared by all tests, so it is changed for this one only and put back at the
        // end.
        PanelTable.Set(Window, rule with { Traits = PanelTraits.StaysHidden });
        FriendPanel.Show(enemy);
        FinishLoading();
        var page = People;
        UIManager.HidePanel<FriendPanel>();
        // The friend is added while the window is hidden. The page is the same object as before,
        // so it has to catch up when it is shown again.
        Befriend("Old Qiu");
        FriendPanel.Show();
        FinishLoading();
        Assert.Same(page, People);
        // The names are sorted because only the content of the list matters here, not its order.
        Assert.Equal(["Mei Lan", "Old Qiu"], Names().Order());

        // A page can be locked while it is shown.
        SampleServer.Set(ObjectManager.mRole!, ObjPropDefine.PropFunctionState, 0L);
        Assert.False(page!.Node.ActiveInTree);
        PanelTable.Set(Window, rule);
    }

    /// <summary>
    /// Another window has replaced this one, which is now created again. The page with which it was first opened no longer counts.
    /// </summary>
    [Fact]
    public void ReturningToAWindowShowsThePlayersLastPage()
    {
        FriendPanel.ShowGiftHistory();
        FinishLoading();
        var pages = UIManager.GetPanelScript<FriendPanel>()!.Pages!;
        // The window was opened for the gift history, but the player closes that page and goes to
        // the enemies. This later state must return, not the first request.
        pages.Get<GiftHistoryPage>()!.Hide();
        pages.Open((int)FriendPanel.SocialTab.Friend, (int)enemy);
        FinishLoading();
        UIManager.CreatePanel<TrialOtherPage>();
        FinishLoading();
        Assert.False(UIManager.HasPanel(Window));
        UIManager.HidePanel<TrialOtherPage>();
        FinishLoading();
        Assert.Equal((int)enemy, People!.Number);
        // The window was destroyed and created again, so the earlier variable refers to the pages
        // of the old one.
        pages = UIManager.GetPanelScript<FriendPanel>()!.Pages!;
        Assert.Null(pages.Get<GiftHistoryPage>());

        // Boxes over the page return, too, unless they were opened with a call.
        pages.Open((int)FriendPanel.Overlay.History);
        // This page was opened with a callback, which makes it one that doesn't return. The
        // history without a callback does.
        pages.Open<SendGiftPage>(static _ => { });
        FinishLoading();
        UIManager.CreatePanel<TrialOtherPage>();
        FinishLoading();
        UIManager.HidePanel<TrialOtherPage>();
        FinishLoading();
        pages = UIManager.GetPanelScript<FriendPanel>()!.Pages!;
        Assert.Equal(((int)enemy, true, null), (People!.Number, pages.Get<GiftHistoryPage>()?.IsOpened, pages.Get<SendGiftPage>()));
    }

    [Fact]
    public void TheNextRoleHasItsOwnLists()
    {
        FriendPanel.Show();
        FinishLoading();
        // The role changes while the window is open. Mei Lan belongs to the first role and must
        // disappear from the list.
        SampleRole.Enter();
        FriendPanel.Show();
        Befriend("Sera Wren");
        FinishLoading();
        Assert.Equal(["Sera Wren"], Names());
    }

    [Fact]
    public void EnemiesOnWhomRevengeWasTakenAreMarked()
    {
        // The length of the name serves as the ID, which works because 4 and 5 differ. The record
        // of revenge below refers to the enemy by name.
        foreach (string name in (string[])["Rook", "Quill"])
            SampleServer.AddRow(DataViewRecordNameDefine.EnemyRecordID, $"{name.Length}", name, 20, 1, 1, 1, 1000, "", 0, 1, 10, 0L, 0);
        SampleServer.AddRow(DataViewRecordNameDefine.revengePlayer, "Quill");
        FriendPanel.Show(enemy);
        FinishLoading();
        // A marked row shows itself as chosen. Exactly one of the two may be, so Rook must stay
        // unmarked.
        Node marked = Assert.Single(People!.Node.FindBelow("People")!.GetComponent<RecyclingList>()!.Cells,
            static row => row.GetComponent<Button>()!.IsChosen);
        Assert.Equal("Quill", marked.FindBelow("Name")!.GetComponent<Text>()!.Content);
    }

    [Fact]
    public void PagesCanRefuseToOpenOrLieOverOthers()
    {
        TrialFrame.Prepare();
        UIManager.CreatePanel<TrialFrame>();
        FinishLoading();
        var pages = UIManager.GetPanelScript<TrialFrame>()!.Pages!;
        // Page 2 refuses to open, and since that yields false, page 4 is tried as well.
        Assert.False(pages.Open(2) || pages.Open(4)); // there is no page 4
        Assert.True(pages.Open(3));
        FinishLoading();
        Assert.True(pages.Get<TrialPlainPage>()!.IsOpened);
        var upper = NodeOf(nameof(TrialFrame))!.Find("Over/Upper")!;
        Assert.True(upper.Active);

        // Nodes that were added meanwhile don't cover it.
        pages.Get<TrialUpperPage>()!.Hide();
        // The copy becomes a later sibling of the upper page and would cover it. Opening the page
        // again must move it behind the copy, to index 1.
        upper.Parent!.Parent!.Find("Frame/Tab")!.Copy(upper.Parent);
        Assert.True(pages.Open<TrialUpperPage>());
        Assert.Equal(1, upper.SiblingIndex);
        UIManager.HidePanel<TrialFrame>();
        Assert.False(UIManager.HasPanel<TrialFrame>());
    }

    [Fact]
    public void AWindowWithoutPagesIsNotImplemented()
    {
        Assert.True(UIManager.IsImplemented(Window));
        Assert.False(UIManager.IsImplemented(nameof(TrialEmptyFrame)));
    }

    /// <summary>
    /// Adds the friend as the server would, through a row in the record of friends. The name also
    /// serves as the ID, so names must differ within a test.
    /// </summary>
    private static void Befriend(string name) => SampleServer.AddRow(
        DataViewRecordNameDefine.FriendMemRecordId, name, name, 20, 1, 3, 2, 1000, "", 1, 0L, 1, 0, 0, 0, 0, 0, 0, 0, "", 0L, 0);

    /// <summary>
    /// Reads the names from the cells of the list, so it checks what is displayed and not the
    /// record. It needs an existing page, so call it after FinishLoading.
    /// </summary>
    private static string[] Names() =>
        [.. People!.Node.FindBelow("People")!.GetComponent<RecyclingList>()!.Cells
            .Select(static row => row.FindBelow("Name")!.GetComponent<Text>()!.Content)];
}
