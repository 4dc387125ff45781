using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Resources;
using Orrin.Client.Role;

namespace Orrin.Client.Ui;

/// <summary>
/// The pages of a window or of another page. Finds them by <see cref="PageAttribute"/>, shows the tabs of those that the player has, and
/// loads a page when it is first opened. The owner only has to set <see cref="UIBase.Pages"/> in OnInit. After that, the pages open, get
/// new roles and close together with it.
/// </summary>
public sealed class Pages
{
    private readonly UIBase _frame;
    private readonly Node _container;
    private readonly Entry[] _entries;
    private readonly Dictionary<Type, Page> _pages = [];

    /// <summary>Pages that are loading, each with the call to make afterwards; null if the window has closed since.</summary>
    private readonly Dictionary<Type, (Entry Entry, Action<Page>? Call)?> _loading = [];

    private Entry? _chosen;

    /// <summary>The page that was open when the window closed. It opens again if the player returns to the window.</summary>
    private Entry? _lastPage;

    /// <param name="parent">The usual parent of the pages. Each page fills its parent.</param>
    /// <param name="tab">A hidden button with a "Text" and a "RedPoint", copied for each tab. Without it there are no tabs.</param>
    public Pages(UIBase frame, Node parent, Node? tab = null)
    {
        (_frame, _container) = (frame, parent);
        _entries = [.. PageAttribute.PagesOf(frame.GetType()).Select(static page => new Entry(page.Attribute, page.Page))];
        foreach (var entry in _entries)
            if (tab != null && entry.Attribute.Title.Length > 0)
                entry.Tab = AddTab(tab, entry);
    }

    /// <summary>Raised with the number of a page each time it is opened, even if it is open already.</summary>
    public Listeners<int> Opened { get; } = new();

    /// <summary>Raised with the number when a page is requested by its number and the player doesn't have it.</summary>
    public Listeners<int> UnavailableRequested { get; } = new();

    /// <summary>The pages that the player has, in order.</summary>
    public IEnumerable<PageAttribute> AvailablePages => _entries.Where(IsAvailable).Select(static entry => entry.Attribute);

    /// <summary>
    /// The paths of the open pages, for <see cref="Open(int, int[])"/>: first that of the page, then those of the boxes above it. Boxes
    /// that were opened with a call are left out, since a number couldn't restore what they show.
    /// </summary>
    internal int[][] OpenPaths => _chosen is not { } chosen ? [] :
    [
        [chosen.Attribute.Number, .. _pages.TryGetValue(chosen.Page, out var page) && page.Pages?.OpenPaths is [var inner, ..] ? inner
            : []],
        .. _entries.Where(entry => entry is { Attribute.IsBox: true, HasCall: false } && IsOpen(entry))
            .Select(static entry => (int[])[entry.Attribute.Number]),
    ];

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>A page that has been made, open or not; null if it hasn't.</summary>
    [LiveResult]
    public T? Get<T>() where T : Page => _pages.GetValueOrDefault(typeof(T)) as T;

    /// <summary>Opens a page by its number. Further numbers open pages inside it.</summary>
    /// <returns>False if the page can't be opened now.</returns>
    public bool Open(int number, params int[] inner)
    {
        var entry = Array.Find(_entries, entry => entry.Attribute.Number == number);
        if (entry is null || !IsAvailable(entry))
            UnavailableRequested.Raise(number);
        return Open(entry, inner is [var next, .. var rest] ? page => page.Pages?.Open(next, rest) : null);
    }

    public bool Open<T>(Action<T>? call = null)
        where T : Page => Open(Array.Find(_entries, static entry => entry.Page == typeof(T)), call == null ? null : page => call((T)page));

    /// <summary>Shows or hides the dot on a tab whose page has no <see cref="PageAttribute.RedDot"/>.</summary>
    public void SetDot(int number, bool isRed)
    {
        var tab = Array.Find(_entries, entry => entry.Attribute.Number == number)?.Tab;
        if (tab != null)
            tab.Node.Find("RedPoint")!.Active = isRed;
    }

    /// <summary>Updates the tabs after the player may have got or lost a page.</summary>
    public void Refresh()
    {
        foreach (var entry in _entries)
            if (entry.Tab != null)
                ShowTab(entry, entry.Tab);
        if (_chosen is { } chosen && !IsAvailable(chosen))
        {
            Choose(null);
            OpenDefault();
        }
    }

    /// <summary>
    /// Opens the last page if the player returns to the window. If no page is open then, opens the first one that isn't a box and that the
    /// player may open.
    /// </summary>
    internal void OpenDefault()
    {
        if (UIManager.IsReopening && _lastPage is { } left && left != _chosen)
            Open(left, null);
        if (_chosen is null)
            Array.Exists(_entries, entry => !entry.Attribute.IsBox && Open(entry, null));
    }

    internal IEnumerable<Button?> FindEnterButtons() =>
        _pages.Values.Where(static page => page.IsOpened).Select(static page => page.FindEnterButton());

    internal void SetRole(CRoleObject role)
    {
        role.Get<Functions>().Changed.Add(_frame, OnFunctionsChanged);
        Refresh();
        ForEachOpenPage(page => page.SetRole(role));
    }

    internal void Hide()
    {
        RememberOpenPages();
        ForEachOpenPage(static page => page.Hide());
    }

    internal void Close()
    {
        RememberOpenPages();
        foreach (var page in _pages.Values)
            if (page.IsInitialized)
                Run(page, static page => page.Close());
    }

    private bool IsOpen(Entry entry) => _pages.TryGetValue(entry.Page, out var page) && page.IsOpened;

    private static bool IsAvailable(Entry entry) => Role is not { } role || entry.Rules.IsAvailable(role);

    private static void Run(Page page, Action<Page> step)
    {
        try
        {
            step(page);
        }
        catch (Exception error)
        {
            Faults.Report(error, $"page {page.GetType().Name}");
        }
    }

    private static void ShowTab(Entry entry, Button tab)
    {
        tab.Node.Active = IsAvailable(entry);
        if (tab.Node.Active && Role is { } role && entry.Rules.TitleFor(role) is { } title)
            tab.Node.Find("Text")!.GetComponent<Text>()!.Content = title;
    }

    private void OnFunctionsChanged(Functions functions) => Refresh();

    private void ForEachOpenPage(Action<Page> step)
    {
        foreach (var page in _pages.Values)
            if (page.IsOpened)
                Run(page, step);
    }

    private void RememberOpenPages()
    {
        (_lastPage, _chosen) = (_chosen, null);
        foreach (var entry in _entries)
            entry.WasOpen = IsOpen(entry);
        foreach (var page in _loading.Keys)
            _loading[page] = null;
    }

    private Button AddTab(Node template, Entry entry)
    {
        var tab = template.Copy(template.Parent);
        tab.Name = entry.Attribute.TabName.Length > 0 ? entry.Attribute.TabName : $"Tab{entry.Attribute.Number}";
        tab.Active = true;
        tab.Find("Text")!.GetComponent<Text>()!.Content = TextManager.GetUIString(entry.Attribute.Title) ?? "";
        if (entry.Attribute.RedDot != 0)
            tab.AddComponent<RedDotLamp>().Kind = entry.Attribute.RedDot;
        var button = tab.GetComponent<Button>()!;
        _frame.BindButton(button, () => Open(entry, null), soundIndex: UIBase.TabSound);
        return button;
    }

    private bool Open(Entry? entry, Action<Page>? call)
    {
        // When the player returns to a window, the call that first opened it is repeated. A box that the player has closed since must stay
        // closed.
        bool isClosed = UIManager.IsReopening && _lastPage != null && entry is { Attribute.IsBox: true, WasOpen: false };
        if (entry is null || isClosed || !IsAvailable(entry) || (Role is { } role && !entry.Rules.MayOpen(role)))
            return false;
        entry.HasCall = call != null;
        if (!entry.Attribute.IsBox)
            Choose(entry);
        if (_pages.TryGetValue(entry.Page, out var page))
            Show(page, entry, call);
        else
            Load(entry, call);
        return true;
    }

    private void Choose(Entry? entry)
    {
        if (_chosen is { } previous && previous != entry && _pages.TryGetValue(previous.Page, out var page))
            Run(page, static page => page.Hide());
        _chosen = entry;
        foreach (var other in _entries)
            if (other.Tab != null)
                other.Tab.IsChosen = other == entry;
    }

    private void Load(Entry entry, Action<Page>? call)
    {
        bool isLoading = _loading.ContainsKey(entry.Page);
        _loading[entry.Page] = (entry, call);
        if (!isLoading)
            ResourceManagerEx.LoadRes(ResourceDefine.UIPath, entry.Page.Name, loaded => OnLoaded(entry, loaded[0]),
                LoadedWeight.High, TYPERES.ETE_PREFAB);
    }

    /// <summary>
    /// While the page was loading, the player may have chosen another one or closed the window. Then the page stays hidden.
    /// </summary>
    private void OnLoaded(Entry entry, object? layout)
    {
        _loading.Remove(entry.Page, out var request);
        if (_frame == null || CacheObjects.Instantiate(layout).OrNull() is not { } node)
        {
            DestroyUtils.AssetDestroy(layout);
            return;
        }

        int end = entry.Attribute.NodePath.LastIndexOf('/');
        node.Name = entry.Attribute.NodePath.Length > 0 ? entry.Attribute.NodePath[(end + 1)..] : entry.Page.Name;
        node.AttachTo(end > 0 && _frame.Node.FindChild(entry.Attribute.NodePath[..end]) is { } parent ? parent : _container);
        node.Area!.Stretch();
        node.Active = false;
        var page = _pages[entry.Page] = (Page)node.AddComponent(entry.Page);
        if (request is var (requested, call) && (requested == _chosen || requested.Attribute.IsBox))
            Show(page, requested, call);
    }

    private void Show(Page page, Entry entry, Action<Page>? call)
    {
        if (!page.IsOpened)
        {
            page.Number = entry.Attribute.Number;

            // A box must be in front of pages that were made later.
            if (entry.Attribute.IsBox)
                page.Node.SiblingIndex = page.Node.Parent!.ChildCount - 1;
            page.Node.Active = true;
            if (!page.IsInitialized)
                Run(page, static page => page.Init());
            Run(page, static page => page.Open());
            if (Role is { } role)
                Run(page, page => page.SetRole(role));
        }

        if (call != null)
            Run(page, call);
        page.Pages?.OpenDefault();
        Opened.Raise(entry.Attribute.Number);
    }

    private sealed class Entry(PageAttribute attribute, Type page)
    {
        public PageAttribute Attribute => attribute;

        public Type Page => page;

        /// <summary>
        /// An object without nodes, which only answers <see cref="Page.IsAvailable"/>, <see cref="Page.TitleFor"/> and
        /// <see cref="Page.MayOpen"/>.
        /// </summary>
        public Page Rules { get; } = CreateRules(attribute, page);

        public Button? Tab { get; set; }

        /// <summary>Whether the page was open when the window closed.</summary>
        public bool WasOpen { get; set; }

        /// <summary>Whether the page was opened with a call, which sets what it shows.</summary>
        public bool HasCall { get; set; }

        private static Page CreateRules(PageAttribute attribute, Type page)
        {
            var rules = (Page)Activator.CreateInstance(page)!;
            rules.Number = attribute.Number;
            return rules;
        }
    }
}
