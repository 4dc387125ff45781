/*
 * Creates the QTEPanel when the stage is told to open.
 */
namespace Orrin.Client.Presentation;

public sealed class QTEPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<QTEPanel>();
}
