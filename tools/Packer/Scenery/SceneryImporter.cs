/*
 * Turns props into packed assets. FindJobs yields a job for each prop that isn't merged and one
 * for the materials, and Import tells them apart by name. Templates refer to materials by path
 * only, so MaterialsOf and AddMaterials must build the same paths from Craft and Leaves.
 */
using System.Linq;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Storage;

namespace Orrin.Packer.Scenery;

/// <summary>Makes the templates of props, except for those that scenes merge, and the materials that all share.</summary>
internal sealed class SceneryImporter : Importer
{
    private const string MaterialsJob = "paints";
    private const string Craft = "Textures/Scene/Craft";
    public const string Leaves = "Textures/Scene/Leaves";

    public override IReadOnlyList<string> Code => ["src/Engine/Drawing"];

    /// <summary>
    /// The materials job shares the name space of the props, so a prop must not be called "paints".
    /// </summary>
    public override IEnumerable<string> FindJobs(SourceTree sources) =>
        Props.All.Where(prop => !prop.Value.IsMerged).Select(prop => prop.Key).Append(MaterialsJob);

    public override void Import(PackJob job)
    {
        if (job.Name == MaterialsJob)
            AddMaterials(job);
        else
            AddTemplate(job, Props.All[job.Name]);
    }

    /// <summary>
    /// The order must match the submeshes of Solid.Build: craft first, then leaves, with empty ones
    /// left out. A prop of leaves alone gets one submesh and one material.
    /// </summary>
    public static AssetPath[] MaterialsOf(Prop prop) =>
        [.. new[] { (prop.Solid.Craft, Craft), (prop.Solid.Leaves, Leaves) }
            .Where(part => part.Item1.Count > 0)
            .Select(part => new AssetPath(part.Item2 + ".mat"))];

    /// <summary>
    /// An upper deck takes precedence: a prop with both such a deck and blocks gets the layer
    /// without occlusion.
    /// </summary>
    private static int LayerOf(Prop prop) =>
        prop.Decks.Any(deck => deck.IsUpper) ? GameLayer.Layer_Builder_NO_Occlusion
            : prop.Blocks.Length > 0 ? GameLayer.Layer_Builder
            : GameLayer.Layer_Plant;

    private static void AddMaterials(PackJob job)
    {
        AddMaterial(job, Craft, "Vururodidi/Diffuse", CraftPicture.Paint());
        AddMaterial(job, Leaves, "Vururodidi/Transparent/Cutout/MulitLerpDiffuse", LeafPicture.Paint());
    }

    private static void AddMaterial(PackJob job, string name, string shader, byte[] picture)
    {
        job.Add(name + ".png", picture);
        job.AddObject(name + ".mat", new StoredMaterial
        {
            Shader = shader,
            Values = { ["_Cutoff"] = new(0.33f) },
            Textures = { ["_MainTex"] = job.Refer(name + ".png", new Texture(1, 1)) }
        });
    }

    private static void AddTemplate(PackJob job, Prop prop)
    {
        // The renderer holds only this path, so the mesh must be stored under the same one.
        string mesh = $"Prefabs/Scene/Meshes/{job.Name}.mesh";
        job.AddObject(mesh, prop.Mesh);
        var renderer = new ComponentDraft(typeof(MeshRenderer)) { ["Mesh"] = new AssetPath(mesh), ["Materials"] = MaterialsOf(prop) };
        if (prop.Size == StaticUnitType.Small)
            renderer["Queue"] = ShaderCatalog.Grass;
        job.AddTemplate(Props.TemplateOf(job.Name) + ".prefab", new(job.Name)
        {
            Layer = LayerOf(prop),
            Components = { renderer },
        });
    }
}
