/*
 * Builds a stage from an embedded layout: Build sets up the orthographic camera for the interface,
 * reads the layout named after the stage, opens it and passes the window to Fill. Faults in the
 * layout are reported, but the window is opened all the same.
 */
using System.IO;
using Orrin.Engine.Drawing;
using Orrin.Engine.Stages;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Engine.Windows.Stages;

/// <summary>Shows the window of the layout file with the stage's name.</summary>
public abstract class WindowStage : Stage
{
    public override void Build()
    {
        var cameraNode = new Node("UICamera") { Tag = "UICamera" };
        var camera = cameraNode.AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.Clear = CameraClear.Color;
        camera.Background = new(0.3f, 0.39f, 0.4f);

        var layout = WindowLayout.Read(Name + ".xml", ReadResource);
        foreach (var fault in layout.Faults)
            Faults.Report(fault.ToString());
        Fill(layout.Open(assets: World.Current.Bundles.References));
    }

    /// <summary>Adds what a layout can't define.</summary>
    protected virtual void Fill(Node window) { }

    /// <summary>
    /// Returns null if the assembly has no such resource, which leaves the response to the layout
    /// reader.
    /// </summary>
    private static string? ReadResource(string name)
    {
        using var stream = typeof(WindowStage).Assembly.GetManifestResourceStream("Stages." + name);
        return stream == null ? null : new StreamReader(stream).ReadToEnd();
    }
}
