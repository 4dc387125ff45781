/*
 * Lays out the rows of BorderHelpData as narrow columns, one of which can widen to show its text.
 * OnOpen fills the entries and selects the first; a click goes to Select, which narrows the
 * expanded entry and widens the chosen one through Stretch. While _isPlaying is set, Select
 * ignores clicks, so widths don't change under a running tween.
 */
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Battles;

/// <summary>The rules of the border battle, side by side. At most one is expanded.</summary>
public sealed class BorderHelpPanel : PanelLogic
{
    private const float CollapsedWidth = 150;
    private const float ExpandedWidth = 410;
    private const double ExpandSeconds = 0.5;

    private NodeCopies? _entries;
    /// <summary>
    /// -1 while no entry is expanded.
    /// </summary>
    private int _expandedIndex = -1;
    private bool _isPlaying;

    protected override void OnInit()
    {
        _entries = new(Need("Entry"), Need("Entries"));
        BindButton("CloseBtn", HideSelf);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        var rows = TemplateManager.GetTemplateData<BorderHelpData>()?.GetAll().ToList() ?? [];
        _entries!.Show(rows, (entry, row) =>
        {
            int index = rows.IndexOf(row);
            entry.FindChild("Title")!.GetComponent<Text>()!.Content = TextManager.GetString(row.Title)!;
            entry.FindChild("Desc")!.GetComponent<Text>()!.Content = TextManager.GetString(row.Desc)!;
            BindButton(entry.GetComponent<Button>(), () => Select(index), ButtonAniType.none);
            entry.Area!.Width = CollapsedWidth;
        });
        Select(0);
    }

    private void Select(int index)
    {
        // The count check also covers an empty table, for which OnOpen still calls Select(0).
        if (_isPlaying || index >= _entries!.All.Count)
            return;
        if (_expandedIndex >= 0)
            Stretch(_expandedIndex, CollapsedWidth);
        // With entry 2 expanded, Select(2) only narrows it and leaves -1. With 0 expanded,
        // Select(2) narrows 0 to 150 and widens 2 to 410 at the same time.
        _expandedIndex = index == _expandedIndex ? -1 : index;
        if (_expandedIndex >= 0)
            Stretch(_expandedIndex, ExpandedWidth);
    }

    private void Stretch(int index, float width)
    {
        _isPlaying = true;
        var entry = _entries!.All[index];
        // Goes by the target width, so the text vanishes as soon as narrowing starts and is there
        // from the start of widening.
        entry.FindChild("Desc")!.Active = width == ExpandedWidth;
        Tween.Value(entry.Area!.Width, width, ExpandSeconds, current => entry.Area!.Width = current, entry).OnEnd(() => _isPlaying = false);
    }
}

public sealed class BorderHelpPanelStage : PanelStage
{
    protected override void Open()
    {
        Role.Stages.SampleRole.Enter();
        UIManager.CreatePanel<BorderHelpPanel>();
    }
}
