namespace Orrin.Client.Movement.Tools;

/// <summary>A window for trying camera settings. They hold until the next scene.</summary>
public sealed class CameraDebug : PanelLogic
{
    /// <summary>Rows of the table CameraConfig, and names of the input fields that show them.</summary>
    private static readonly string[] s_rows =
        ["ScaleDampening", "RotateDampening", "TiltDampening", "ScaleSpeed", "TiltSpeed", "RotateSpeed", "TiltScaleSpeed"];

    protected override void OnInit()
    {
        foreach (string row in s_rows)
        {
            var value = Need<InputField>(row);
            value.Text = TemplateManager.GetTemplateData<CameraConfigData>()?.GetTemplate(row)?.Value ?? "";
            value.Changed.Add(_ => Apply());
        }
    }

    private void Apply() =>
        Instance.Get<FirstPersonCameraControl>().OrNull()?.DebugSetCamera(Array.ConvertAll(s_rows, row => Need<InputField>(row).Text));
}

public sealed class CameraDebugStage : PanelStage
{
    protected override void Open() => TemplateManager.Init(() => UIManager.CreatePanel<CameraDebug>());
}
