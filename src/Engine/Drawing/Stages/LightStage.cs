using System.Numerics;
using Orrin.Engine.Stages;

namespace Orrin.Engine.Drawing.Stages;

/// <summary>Plain shapes in the sun, with shadows and fog.</summary>
public sealed class LightStage : Stage
{
    public override void Build()
    {
        var atmosphere = World.Current.Atmosphere;
        atmosphere.Fog = FogKind.Linear;
        atmosphere.FogColor = new(0.66f, 0.74f, 0.8f);
        atmosphere.FogStart = 15;
        atmosphere.FogEnd = 90;

        var camera = new Node("camera").AddComponent<Camera>();
        camera.Background = atmosphere.FogColor;
        camera.Node.Position = new(0, 5, -12);
        camera.Node.LookAt(new(0, 1, 0));

        var sun = new Node("sun").AddComponent<Light>();
        sun.Node.EulerAngles = new(38, 40, 0);
        sun.Color = new(1, 0.92f, 0.78f);
        sun.Shadows = ShadowKind.Soft;

        Add("ground", MeshShapes.Cube, new(0, -0.5f, 30), new(200, 1, 120), new(0.45f, 0.55f, 0.36f));
        for (int i = 0; i < 12; i++)
        {
            var place = new Vector3((i % 4 - 1.5f) * 3.4f, 0.9f, i / 4 * 9);
            if (i % 2 == 0)
                Add("ball", MeshShapes.Sphere, place, new(1.8f), new(0.78f, 0.36f, 0.24f));
            else
                Add("block", MeshShapes.Cube, place, new(1.4f, 1.8f, 1.4f), new(0.85f, 0.8f, 0.68f));
        }
    }

    private static void Add(string name, Mesh mesh, Vector3 place, Vector3 size, Color color)
    {
        var renderer = new Node(name).AddComponent<MeshRenderer>();
        renderer.Node.Position = place;
        renderer.Node.LocalScale = size;
        renderer.Mesh = mesh;
        renderer.Material = new Material("Vururodidi/Diffuse") { Color = color };
    }
}
