/*
 * Checks how a window ties pictures, buttons, tabs and sub-pages to their data. The constructor
 * opens a TrialBox through UIManager and keeps its script in _window. The tests then hang their
 * own controls under that window's node, bind them, and let time pass with FinishLoading or Wait
 * before they look at the result. xUnit builds a new instance for each test, so every test starts
 * with a newly requested window. Board is a small page that counts its paints.
 */
using System.Linq;
using Orrin.Client.Resources;
using Orrin.Client.Ui;
using Orrin.Client.Ui.Trials;
using Orrin.Engine;
using Orrin.Engine.Pools;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Ui;

public sealed class BindingTests : PanelFixture
{
    private const string Tea = ResourceDefine.IconItemPath + "tea";
    private const string Umbrella = ResourceDefine.IconItemPath + "umbrella";

    private readonly TrialPanel _window;

    public BindingTests()
    {
        UIManager.CreatePanel(nameof(TrialBox));
        FinishLoading();
        _window = (TrialPanel)UIManager.GetPanelScript(nameof(TrialBox))!;
    }

    [Fact]
    public void ImagesShowTheLastRequestedPictureAndReleaseTheOthers()
    {
        var image = Add<Image>("picture");
        // Umbrella is fully loaded before the quick change to Tea and back. The request for Tea is
        // therefore outdated by the time loading finishes, and Umbrella must count as one use
        // although it was requested twice.
        _window.BindImage(image, Umbrella);
        FinishLoading();
        _window.BindImage(image, Tea);
        _window.BindImage(image, Umbrella);
        FinishLoading();
        Assert.Equal("umbrella", image.Material!.Name, ignoreCase: true);
        Assert.Equal((0, 1), (UsesOf(Tea), UsesOf(Umbrella)));

        _window.BindImage(image, Tea);
        // The window closes while the change to Tea is still pending. Both counts must reach 0, so
        // a picture that arrives after the closing may not keep a use.
        UIManager.HidePanel(_window);
        FinishLoading();
        Assert.Equal((0, 0), (UsesOf(Tea), UsesOf(Umbrella)));
    }

    [Fact]
    public void AMissingPictureShowsNothing()
    {
        var image = Add<Image>("picture");
        // The starting value tells a callback that received null from a callback that never ran.
        object? result = "none yet";
        _window.BindImage(image, "Textures/none", loaded => result = loaded);
        FinishLoading();
        Assert.Null(result);
        Assert.Equal(0, image.Color.A);
    }

    [Fact]
    public void AButtonCoolsDownAfterItsAction()
    {
        int count = 0;
        var button = Add<Button>("button");
        // The button is found by its name, which works because Add puts it directly under the
        // window's node.
        _window.BindButton("button", () => count++, coolTime: 0.5f);
        button.Clicked.Raise(button.Node);
        Assert.Equal((1, false), (count, button.Usable));

        // The window may enable or disable the button during the cooldown.
        button.Usable = true;
        Assert.False(button.Usable);
        // The last wish of the window during the cooldown is false. After 0.6 s the cooldown of
        // 0.5 s is over, yet the button must follow that wish and stay disabled until the window
        // enables it.
        button.Usable = false;
        Wait(0.6);
        Assert.False(button.Usable);
        button.Usable = true;
        Assert.True(button.Usable);
    }

    /// <summary>
    /// A row can disappear during the animation of its button, as in a guild's list of applicants. The button must not keep its size from
    /// the animation.
    /// </summary>
    [Fact]
    public void TheButtonOfAReusedRowHasItsNormalSize()
    {
        var pool = _window.Node.AddComponent<SpawnPool>();
        Node template = new("row", _window.Node);
        new Node("button", template).AddComponent<Button>();
        pool.Add("row", template, new());
        Node row = pool.Spawn("row")!;
        var button = row.Find("button")!.GetComponent<Button>()!;
        _window.BindButton(button, () => { });
        button.Clicked.Raise(button.Node);
        // This stops in the middle of the animation. Without the check that follows, the test
        // would also pass if the click had never changed the size.
        Wait(0.05);
        Assert.NotEqual(1, button.Node.LocalScale.X);
        pool.Despawn(row);
        // The pool must return the very same node, since the button of a new row would have its
        // normal size anyway.
        Assert.Same(row, pool.Spawn("row"));
        _window.BindButton(button, () => { });
        Assert.Equal(1, button.Node.LocalScale.X);
    }

    /// <summary>When an invited friend joins the team, another one takes the row.</summary>
    [Fact]
    public void TheCooldownOfAButtonOnlyAppliesToItsSubject()
    {
        var invited = new List<string>();
        var button = Add<Button>("button");
        Show("Sera Wren");
        button.Clicked.Raise(button.Node);
        // Binding again with the same subject keeps the cooldown, while another subject frees the
        // button at once. The second click then reaches the action and starts a cooldown for
        // Quill.
        Show("Sera Wren");
        Assert.False(button.Usable);
        Show("Quill");
        Assert.True(button.Usable);
        button.Clicked.Raise(button.Node);
        Assert.Equal((2, false), (invited.Count, button.Usable));

        void Show(string name) => _window.BindButton(button, () => invited.Add(name), coolTime: 5, subject: name);
    }

    /// <summary>After an error of the server, no button must stay disabled.</summary>
    [Fact]
    public void ClearingAllCooldownsEnablesTheButtons()
    {
        var button = Add<Button>("button");
        // Click returns whether the click counts. The first one starts the 0.3 s, and the second
        // falls within them.
        Assert.True(ButtonCoolTimerManager.Click(button, 0.3f));
        Assert.False(ButtonCoolTimerManager.Click(button, 0.3f));
        Assert.False(button.Usable);
        ButtonCoolTimerManager.ClearAllCoolTimer();
        Assert.True(button.Usable);
        Assert.True(ButtonCoolTimerManager.Click(button, 0.3f));
        Wait(0.4);
        Assert.True(button.Usable);
    }

    [Fact]
    public void ATabThatCannotOpenChangesNothing()
    {
        ToggleTab[] tabs = [MakeTab("one"), MakeTab("two"), MakeTab("three")];
        tabs[2].m_ToggleEnableAction = () => false;
        var choices = _window.BindTab(tabs);
        // BindTab returns one action per tab, in the order of the array. The third tab refuses
        // through its m_ToggleEnableAction, so the page and the button of the second must both
        // remain chosen.
        choices[1]();
        choices[2]();
        Assert.Equal([false, true, false], tabs.Select(tab => tab.m_TabPanel!.Active));
        Assert.Equal([false, true, false], tabs.Select(tab => tab.m_TabBtn!.IsChosen));
    }

    /// <summary>A change while the page was hidden is painted once it opens again.</summary>
    [Fact]
    public void SeveralChangesPaintAPageOnce()
    {
        var board = Add<Board>("board");
        board.Open();
        board.Changed.Raise(1);
        board.Changed.Raise(2);
        // Raising a change only requests a paint. Both requests are met by the single paint that
        // happens while the world runs.
        Assert.Equal(0, board.PaintCount);
        FinishLoading();
        Assert.Equal(1, board.PaintCount);

        board.Hide();
        board.Changed.Raise(3);
        FinishLoading();
        Assert.Equal(1, board.PaintCount);
        board.Open();
        FinishLoading();
        Assert.Equal(2, board.PaintCount);
    }

    /// <summary>
    /// The cache knows a picture by its lower-case path with the ending ".mat". A picture without
    /// an entry counts as 0 uses, the same as one that nobody holds.
    /// </summary>
    private static int UsesOf(string picture) => CacheObjects.GetObjectCacheInfo($"{picture}.mat".ToLowerInvariant())?.UseTimes ?? 0;

    private ToggleTab MakeTab(string name) => new() { m_TabBtn = Add<Button>(name), m_TabPanel = new Node(name + " page", _window.Node) };

    private T Add<T>(string name) where T : Component, new() => new Node(name, _window.Node).AddComponent<T>();

    private sealed class Board : SubPanelLogic
    {
        public Listeners<int> Changed { get; } = new();

        public int PaintCount { get; private set; }

        public override void Paint() => PaintCount++;

        /// <summary>
        /// Listening starts with each opening, with the board itself as the owner of the listener.
        /// </summary>
        protected override void OnOpen(params object?[] args) => Changed.Add(this, Repaint);
    }
}
