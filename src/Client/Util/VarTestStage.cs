/*
 * Sets up an orthographic camera and one node that carries both the Canvas and VarTest, so the
 * widgets that VarTest creates become children of the canvas.
 */
using Orrin.Engine.Drawing;
using Orrin.Engine.Stages;

namespace Orrin.Client.Util;

/// <summary>What lists of values cost.</summary>
public sealed class VarTestStage : Stage
{
    public override void Build()
    {
        Camera camera = new Node("UICamera") { Tag = "UICamera" }.AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.Clear = CameraClear.Color;
        camera.Background = new Color(0.08f, 0.13f, 0.13f);
        new Node("window").AddComponent<Canvas>().Node.AddComponent<VarTest>();
    }
}
