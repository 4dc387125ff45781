using Orrin.Client.Ui;

namespace Orrin.Client.Presentation;

/// <summary>Asks for the quality of the picture.</summary>
public sealed partial class QualitySelectPanel : PanelLogic
{
    protected override void OnInit() => Unbuilt.Here();
}
