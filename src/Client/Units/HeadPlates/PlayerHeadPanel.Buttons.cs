using Orrin.Client.MainView;
using Orrin.Client.Quests;

namespace Orrin.Client.Units;

/// <summary>The areas of buttons, notices and the guide's text, where names are hidden.</summary>
public sealed partial class PlayerHeadPanel
{
    /// <summary>The buttons are searched again after this time, since parts of the main window come and go.</summary>
    private const double RefreshSeconds = 0.4;

    /// <summary>Wider buttons are invisible areas that only take clicks.</summary>
    private const float MaxButtonWidth = 360;

    /// <summary>Notices of automatic walks and auto combat.</summary>
    private static readonly string[] s_notices = ["AutoFindPath", "HungUpObj"];

    private readonly List<Button> _buttons = [];
    private readonly List<Rect> _blocked = [];
    private double _nextRefresh;

    /// <summary>Returns the areas on this window's canvas.</summary>
    private List<Rect> FindBlockedAreas(Canvas canvas)
    {
        if (World.Clock.RealTime < _nextRefresh || canvas.Node.Area is not { } whole)
            return _blocked;
        _nextRefresh = World.Clock.RealTime + RefreshSeconds;
        _blocked.Clear();
        _buttons.Clear();
        if (UIManager.GetPanelScript<PlayerMainPanel>() is { } window && window.IsShow())
        {
            window.Node.GetComponentsBelow(_buttons);
            foreach (string notice in s_notices)
                if (window.Node.FindBelow(notice) is { ActiveInTree: true } shown)
                    AddArea(shown.Area!);
        }

        foreach (var button in _buttons)
            if (button.Node.Area is { Width: < MaxButtonWidth } area)
                AddArea(area);
        if (UIManager.GetPanelScript<GuidePanel>()?.Words.OrNull() is { } guideText)
            AddArea(guideText);
        return _blocked;

        void AddArea(Area area)
        {
            var (low, high) = (whole.ToLocal(area.ToScreen(new(area.Rect.X, area.Rect.Y))),
                whole.ToLocal(area.ToScreen(new(area.Rect.Right, area.Rect.Top))));
            _blocked.Add(Rect.FromEdges(low.X, low.Y, high.X, high.Y));
        }
    }
}
