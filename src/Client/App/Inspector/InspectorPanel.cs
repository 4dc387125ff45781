using System.Linq;
using Orrin.Client.Ui;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;

namespace Orrin.Client.App.Inspector;

/// <summary>For developers: what the server has told of the role and of the world, and the messages of the moment. F3 opens and closes it.</summary>
public sealed class InspectorPanel : PanelLogic
{
    private const string RowPool = nameof(InspectorRow);
    private const string Timer = nameof(InspectorPanel);
    private const double Period = 0.5;

    private static int s_page;

    private RecyclingList _list = null!;
    private InputField _filter = null!;
    private List<Action> _turnTo = [];
    private InspectorLine[] _lines = [];

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        _list = Need<RecyclingList>("List");
        _filter = Need<InputField>("Filter");
        UIManager.CreateUIPrefabPool<InspectorRow>(RowPool, Need("Row"));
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
        MessageMemory.Begin();
        _turnTo[showParams is [int page] ? page : s_page]();
        TimerManager.AddTimerRepeat(Timer, Period, _ => Refresh());
    }

    protected override void OnClose(bool forceClose)
    {
        MessageMemory.End();
        TimerManager.Destroy(Timer);
        LoopScrollManager.Clear(_list);
        UIManager.DestroyPrefabPool(RowPool);
    }

    private void Turn(int page)
    {
        s_page = page;
        _lines = [];
        Refresh();
    }

    private void Refresh()
    {
        int before = _lines.Length;
        _lines = [.. InspectorPages.All[s_page].Lines().Where(Fits)];
        if (_lines.Length == before)
            LoopScrollManager.RefreshData(_list);
        else
            LoopScrollManager.Start<InspectorRow>(_list, _lines.Length, RowPool, (row, index) => row.Open(_lines[index]));
    }

    private bool Fits(InspectorLine line) => line.IsHeading || _filter.Text.Length == 0
        || line.Name.Contains(_filter.Text, StringComparison.OrdinalIgnoreCase)
        || line.Value.Contains(_filter.Text, StringComparison.OrdinalIgnoreCase);
}
