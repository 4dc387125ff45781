using Orrin.Engine.Windows.Styles;

namespace Orrin.Client.App.Inspector;

/// <summary>A line of the inspector.</summary>
[Layout("InspectorPanel/Row")]
public sealed class InspectorRow : SubPanelLogic
{
    private const int Indent = 4;

    private Text _name = null!;
    private Text _value = null!;
    private Text _fold = null!;
    private Action? _pressed;

    /// <param name="toggle">Folds or unfolds the line of a path.</param>
    public void Show(InspectorOutline.Entry entry, Action<string> toggle)
    {
        bool folds = entry.Line.Below != null;
        string indent = new(' ', entry.Depth * Indent);
        _fold.Content = !folds ? "" : indent + (entry.IsUnfolded ? "−" : "+");
        _name.Content = indent + Text.Escape(entry.Line.Name);
        _name.Color = folds && entry.Depth == 0 ? Palette.Gold : Palette.PaperDim;
        _value.Content = Text.Escape(entry.Line.Value);
        _pressed = folds ? () => toggle(entry.Path) : null;
        Open();
    }

    protected override void OnInit()
    {
        (_name, _value, _fold) = (Need<Text>("Name"), Need<Text>("Value"), Need<Text>("Fold"));
        BindButton(Need<Button>("Line"), () => _pressed?.Invoke(), ButtonAniType.none);
    }
}
