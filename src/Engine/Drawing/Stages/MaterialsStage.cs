using Orrin.Engine.Stages;

namespace Orrin.Engine.Drawing.Stages;

/// <summary>A ball in every shader of the scene.</summary>
public sealed class MaterialsStage : Stage
{
    private const int Columns = 8;

    public override void Build()
    {
        Sample.Afternoon();
        Sample.Camera(new(0, 7.5f, -13.5f), new(0, 1.8f, 0));
        var ground = new Material("Vururodidi/Texture") { MainTexture = Sample.Ground(new(0.3f, 0.36f, 0.2f), new(0.5f, 0.52f, 0.3f)) };
        ground.SetTextureScale("_MainTex", new(30));
        Sample.Show(MeshShapes.Cube, ground, new(0, -0.5f, 60), new(300, 1, 200)).CastsShadows = false;

        var picture = Sample.Ground(new(0.45f, 0.25f, 0.2f), new(0.95f, 0.8f, 0.6f), 4);
        int count = 0;
        foreach (string name in ShaderCatalog.Names)
        {
            if (name.StartsWith("Interface/", StringComparison.Ordinal) || name.StartsWith("Effect/", StringComparison.Ordinal) || name.Contains("Skybox"))
                continue;
            var material = new Material(name) { MainTexture = picture };
            Prepare(material);
            int row = count / Columns;
            Sample.Show(MeshShapes.Sphere, material, new((count % Columns - (Columns - 1) / 2f) * 2.3f, 0.95f + row * 0.4f, row * 3.4f), new(1.8f)).Node.Name = name;
            count++;
        }
    }

    private static void Prepare(Material material)
    {
        if (material.Shader.Name.Contains("Transparent/Diffuse"))
            material.Color = new(1, 1, 1, 0.5f);
        material.Set("_Alpha", 0.6f);
        material.Set("_Amount", 0.45f);
        material.Set("_Lerp", 1f);
        material.Set("_NoiseTex", Sample.Ground(Color.Black, Color.White));
        material.Set("_Splat0", Sample.Ground(new(0.2f, 0.3f, 0.1f), new(0.5f, 0.6f, 0.3f)));
        material.Set("_Metallic", material.Shader.Name.EndsWith("Metallic", StringComparison.Ordinal) ? 1 : 0);
    }
}
