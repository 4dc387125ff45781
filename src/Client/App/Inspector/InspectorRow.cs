using Orrin.Client.Ui;
using Orrin.Engine.Windows;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Client.App.Inspector;

/// <summary>A line of the inspector.</summary>
public sealed class InspectorRow : SubPanelLogic
{
    protected override void OnOpen(params object?[] args)
    {
        if (args is not [InspectorLine line])
            return;
        var name = Need<Text>("Name");
        name.Content = Text.Escape(line.Name);
        name.Color = line.IsHeading ? Palette.Gold : Palette.PaperDim;
        Need<Text>("Value").Content = Text.Escape(line.Value);
    }
}
