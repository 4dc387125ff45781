using System.IO;
using Orrin.Engine.Drawing;
using Orrin.Engine.Stages;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Engine.Windows.Stages;

/// <summary>Shows a window out of a layout that lies beside the stage and has its name.</summary>
public abstract class WindowStage : Stage
{
    public override void Build()
    {
        var eye = new Node("UICamera") { Tag = "UICamera" };
        var camera = eye.AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.Clear = CameraClear.Color;
        camera.Background = new(0.3f, 0.39f, 0.4f);

        var layout = WindowLayout.Read(Name + ".xml", ReadResource);
        foreach (var fault in layout.Faults)
            Faults.Report(fault.ToString());
        Fill(layout.Open(assets: World.Current.Bundles.References));
    }

    /// <summary>Gives the window what a layout can't hold.</summary>
    protected virtual void Fill(Node window) { }

    private static string? ReadResource(string name)
    {
        using var stream = typeof(WindowStage).Assembly.GetManifestResourceStream("Stages." + name);
        return stream == null ? null : new StreamReader(stream).ReadToEnd();
    }
}
