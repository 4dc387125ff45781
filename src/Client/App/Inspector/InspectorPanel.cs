using System.IO;
using Orrin.Client.Login;
using Orrin.Engine.Platform;

namespace Orrin.Client.App.Inspector;

/// <summary>For developers: what the server has told of the role and of the world, and the last messages. F3 opens and closes it.</summary>
public sealed class InspectorPanel : PanelLogic
{
    private const string Timer = nameof(InspectorPanel);
    private const double Period = 0.5;

    private static readonly InspectorOutline[] s_outlines = [.. InspectorPages.All.Select(_ => new InspectorOutline())];
    private static int s_page;

    private RecyclingList _list = null!;
    private InputField _filter = null!;
    private List<Action> _turnTo = [];
    private Text _note = null!;
    private string? _saved;
    private InspectorLine[] _lines = [];
    private List<InspectorOutline.Entry> _entries = [];

    private bool IsHeld => InspectorPages.All[s_page].Flows && (_list.FirstIndex > 0 || _entries.Exists(entry => entry.IsUnfolded));

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("SaveBtn", Save);
        _list = Need<RecyclingList>("List");
        _filter = Need<InputField>("Filter");
        _filter.Changed.Add(_ => ShowFromTop());
        _note = Need<Text>("Note");
        PoolRows<InspectorRow>(Need("Row"));
        _turnTo = BindTab([.. InspectorPages.All.Select((page, index) => new ToggleTab
        {
            m_TabBtn = Need<Button>($"Tab{index}"),
            m_ToggleAction = () => Turn(index),
        })]);
        for (int i = 0; i < InspectorPages.All.Count; i++)
            BindText($"Tab{i}/Text", InspectorPages.All[i].Name);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        _turnTo[showParams is [int page] ? page : s_page]();
        TimerManager.AddTimerRepeat(Timer, Period, _ => Refresh());
    }

    protected override void OnClose(bool forceClose) => TimerManager.Destroy(Timer);

    /// <summary>Writes all that the server has told into a file, to search in or to send to somebody.</summary>
    private void Save()
    {
        string file = Path.Combine(Folders.UserData, "World.txt");
        Instance.Get<Game>()!.GetCore().DumpStat(file);
        _saved = $"Saved as {file}";
        ShowInPlace();
    }

    private void Turn(int page)
    {
        s_page = page;
        _lines = [.. InspectorPages.All[page].Lines()];
        _filter.Text = "";
        ShowFromTop();
    }

    private void Refresh()
    {
        if (!IsHeld)
            _lines = [.. InspectorPages.All[s_page].Lines()];
        ShowInPlace();
    }

    private void Toggle(string path)
    {
        s_outlines[s_page].Toggle(path);
        ShowInPlace();
    }

    private void ShowFromTop()
    {
        _saved = null;
        ListEntries();
        StartRows<InspectorRow>(_list, _entries.Count, (row, index) => row.Show(_entries[index], Toggle));
    }

    private void ShowInPlace()
    {
        ListEntries();
        if (_list.Count == _entries.Count)
            _list.RefreshCells();
        else
            _list.Renew(_entries.Count);
    }

    private void ListEntries()
    {
        _entries = s_outlines[s_page].List(_lines, _filter.Text);
        _note.Content = _saved != null ? _saved
            : _entries.Count == 0 ? (_filter.Text.Length > 0 ? "Nothing fits." : "Nothing yet.")
            : IsHeld ? "Stands still until you fold all messages and scroll to the top."
            : _entries.Exists(entry => entry.Line.Below != null) ? "Click a line to unfold it."
            : "";
    }
}
