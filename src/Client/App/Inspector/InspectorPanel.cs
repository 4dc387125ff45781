/*
 * Shows one page of InspectorPages at a time as a filtered, foldable list. A timer fetches the
 * page's lines into _lines twice a second, ListEntries turns them into the visible _entries with
 * the page's outline and the filter, and the recycling list draws those through InspectorRow. The
 * chosen page and the outlines are static, so they outlast the panel and are there again when it
 * is reopened.
 */
using System.IO;
using Orrin.Client.Login;
using Orrin.Engine.Platform;

namespace Orrin.Client.App.Inspector;

/// <summary>
/// For developers: what the server has sent about the role and the world, the latest messages, and the red dots. <see cref="InspectorKey"/>
/// opens and closes it.
/// </summary>
public sealed class InspectorPanel : PanelLogic
{
    private const string Timer = nameof(InspectorPanel);
    private const double RefreshSeconds = 0.5;

    /// <summary>
    /// One outline per page, at the same index as in InspectorPages.All.
    /// </summary>
    private static readonly InspectorOutline[] s_outlines = [.. InspectorPages.All.Select(_ => new InspectorOutline())];
    private static int s_page;

    private RecyclingList _list = null!;
    private InputField _filter = null!;
    private List<Action> _showPage = [];
    private Text _note = null!;
    private string? _savedMessage;
    private InspectorLine[] _lines = [];
    private List<InspectorOutline.Entry> _entries = [];

    /// <summary>
    /// Judged by the entries of the last listing. A paused page keeps its old lines, so new
    /// messages don't push away the one being read.
    /// </summary>
    private bool IsPaused => InspectorPages.All[s_page].IsLog && (_list.FirstIndex > 0 || _entries.Exists(entry => entry.IsExpanded));

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("SaveBtn", Save);
        _list = Need<RecyclingList>("List");
        _filter = Need<InputField>("Filter");
        _filter.Changed.Add(_ => ShowFromTop());
        _note = Need<Text>("Note");
        CreateRowPool<InspectorRow>(Need("Row"));
        // The layout must have a button Tab0, Tab1 and so on for each page, with a Text below it.
        _showPage = BindTab([.. InspectorPages.All.Select((page, index) => new ToggleTab
        {
            m_TabBtn = Need<Button>($"Tab{index}"),
            m_ToggleAction = () => ShowPage(index),
        })]);
        for (int i = 0; i < InspectorPages.All.Count; i++)
            BindText($"Tab{i}/Text", InspectorPages.All[i].Name);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // A single int among the parameters chooses the page; otherwise the last one shown
        // returns.
        _showPage[showParams is [int page] ? page : s_page]();
        TimerManager.AddTimerRepeat(Timer, RefreshSeconds, _ => Refresh());
    }

    protected override void OnClose(bool forceClose) => TimerManager.Destroy(Timer);

    /// <summary>Writes the scene and the containers, as the server has sent them, to a file.</summary>
    private void Save()
    {
        string file = Path.Combine(Folders.UserData, "World.txt");
        Instance.Get<Game>()!.GetCore().DumpStat(file);
        _savedMessage = $"Saved as {file}";
        RefreshList();
    }

    /// <summary>
    /// The page and its lines are set before the filter is emptied, because a change of the filter
    /// lists the entries from both.
    /// </summary>
    private void ShowPage(int page)
    {
        s_page = page;
        _lines = [.. InspectorPages.All[page].Lines()];
        _filter.Text = "";
        ShowFromTop();
    }

    /// <summary>
    /// Lists again even while paused, so that the note and the entries follow the current state.
    /// </summary>
    private void Refresh()
    {
        if (!IsPaused)
            _lines = [.. InspectorPages.All[s_page].Lines()];
        RefreshList();
    }

    private void Toggle(string path)
    {
        s_outlines[s_page].Toggle(path);
        RefreshList();
    }

    private void ShowFromTop()
    {
        // The note about the saved file stays through refreshes and goes when the page or the
        // filter changes.
        _savedMessage = null;
        ListEntries();
        // The callback reads the field when a row is drawn, so RefreshList can replace _entries
        // without passing a new callback.
        ShowRowsFromStart<InspectorRow>(_list, _entries.Count, (row, index) => row.Show(_entries[index], Toggle));
    }

    private void RefreshList()
    {
        ListEntries();
        if (_list.Count == _entries.Count)
            _list.RefreshCells();
        else
            _list.Renew(_entries.Count);
    }

    private void ListEntries()
    {
        // Must come before the note, since IsPaused reads the new entries. The first case that
        // applies gives the note.
        _entries = s_outlines[s_page].List(_lines, _filter.Text);
        _note.Content = _savedMessage != null ? _savedMessage
            : _entries.Count == 0 ? (_filter.Text.Length > 0 ? "Nothing fits." : "Nothing yet.")
            : IsPaused ? "Stands still until you fold all messages and scroll to the top."
            : _entries.Exists(entry => entry.Line.Children != null) ? "Click a line to unfold it."
            : "";
    }
}
