using Orrin.Client.MainView;
using Orrin.Client.Quests;

namespace Orrin.Client.Units;

/// <summary>Where the main window's buttons lie: names fade there.</summary>
public sealed partial class PlayerHeadPanel
{
    /// <summary>Seconds between two looks; blocks of the main window come and go.</summary>
    private const double ButtonsPause = 0.4;

    /// <summary>Wider ones are whole areas that take clicks, and nothing to see.</summary>
    private const float WidestButton = 360;

    /// <summary>What the role does by itself is said there.</summary>
    private static readonly string[] s_bands = ["AutoFindPath", "HungUpObj"];

    private readonly List<Button> _buttons = [];
    private readonly List<Rect> _taken = [];
    private double _nextButtons;

    /// <summary>On this window's canvas.</summary>
    private List<Rect> FindButtons(Canvas canvas)
    {
        if (World.Clock.RealTime < _nextButtons || canvas.Node.Area is not { } whole)
            return _taken;
        _nextButtons = World.Clock.RealTime + ButtonsPause;
        _taken.Clear();
        _buttons.Clear();
        if (UIManager.GetPanelScript<PlayerMainPanel>() is { } window && window.IsShow())
        {
            window.Node.GetComponentsBelow(_buttons);
            foreach (string band in s_bands)
                if (window.Node.FindBelow(band) is { ActiveInTree: true } shown)
                    Take(shown.Area!);
        }

        foreach (var button in _buttons)
            if (button.Node.Area is { Width: < WidestButton } area)
                Take(area);
        if (UIManager.GetPanelScript<GuidePanel>()?.Words.OrNull() is { } words)
            Take(words);
        return _taken;

        void Take(Area area)
        {
            var (low, high) = (whole.ToLocal(area.ToScreen(new(area.Rect.X, area.Rect.Y))),
                whole.ToLocal(area.ToScreen(new(area.Rect.Right, area.Rect.Top))));
            _taken.Add(Rect.FromEdges(low.X, low.Y, high.X, high.Y));
        }
    }
}
