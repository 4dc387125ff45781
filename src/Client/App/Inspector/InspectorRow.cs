/*
 * Draws one entry of the inspector's outline and reports clicks on it. The list reuses rows for
 * other entries, so Show sets the texts, the color and the click action anew each time, while
 * OnInit binds the button just once to whatever action is current.
 */
using Orrin.Engine.Windows.Styles;

namespace Orrin.Client.App.Inspector;

/// <summary>A line of the inspector.</summary>
[Layout("InspectorPanel/Row")]
public sealed class InspectorRow : SubPanelLogic
{
    private const int IndentSpaces = 4;

    private Text _name = null!;
    private Text _value = null!;
    private Text _expandMark = null!;
    private Action? _pressed;

    /// <param name="toggle">Expands or collapses the line with this path.</param>
    public void Show(InspectorOutline.Entry entry, Action<string> toggle)
    {
        bool canExpand = entry.Line.Children != null;
        // Depth 2 gives 8 spaces, before the mark as well as the name.
        string indent = new(' ', entry.Depth * IndentSpaces);
        _expandMark.Content = !canExpand ? "" : indent + (entry.IsExpanded ? "−" : "+");
        _name.Content = indent + Text.Escape(entry.Line.Name);
        _name.Color = canExpand && entry.Depth == 0 ? Palette.Gold : Palette.PaperDim;
        _value.Content = Text.Escape(entry.Line.Value);
        // A line without children has no action, so clicking it does nothing.
        _pressed = canExpand ? () => toggle(entry.Path) : null;
        Open();
    }

    protected override void OnInit()
    {
        (_name, _value, _expandMark) = (Need<Text>("Name"), Need<Text>("Value"), Need<Text>("Fold"));
        BindButton(Need<Button>("Line"), () => _pressed?.Invoke(), ButtonAniType.none);
    }
}
