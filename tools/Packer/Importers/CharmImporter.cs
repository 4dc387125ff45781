/*
 * Makes a template for each charm, with its material and mesh. Import lets the charm shape itself
 * in a CharmMaker, builds the skinned model from the result and puts the bones into a BoneTree.
 * Movement comes from Hovering components on two of the bones, not from an Animator with clips.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Resources;
using Orrin.Engine.Storage;
using Orrin.Packer.Characters;

namespace Orrin.Packer.Importers;

/// <summary>The marks that float beside roles, except for the animals.</summary>
internal sealed class CharmImporter : Importer
{
    private const int TextureSize = 512;
    private const float RimBrightness = 0.7f;

    public override IEnumerable<string> FindJobs(SourceTree sources) => Charm.All.Select(charm => charm.Name);

    public override void Import(PackJob job)
    {
        Charm charm = Charm.All.First(charm => charm.Name == job.Name);
        var maker = new CharmMaker();
        // Has to run before the skeleton and the model are read from maker, since the charm is
        // shaped here.
        charm.Make(maker);
        var model = new SkinnedModel(charm.Name, maker.Skeleton, maker.Model.Build(TextureSize));
        // The rim takes the glow's hue at 0.7 of its strength: a channel of 0.5 becomes 0.35.
        model.AddMaterial(job, values: new()
        {
            ["_Color"] = new(new Vector3(charm.Brightness), 1),
            ["_RimColor"] = new(charm.Glow.R * RimBrightness, charm.Glow.G * RimBrightness, charm.Glow.B * RimBrightness, 1),
            ["_RimPower"] = new(2),
            ["_SpecColor"] = new(new Vector3(charm.Specular), 1),
        });
        model.AddMesh(job);

        var tree = new BoneTree(maker.Skeleton);
        tree[CharmMaker.Body].Components.Add(
            new(typeof(Hovering)) { [nameof(Hovering.Rise)] = 0.07f, [nameof(Hovering.Sway)] = 3f, [nameof(Hovering.Turn)] = 24f });
        tree[CharmMaker.Tassel].Components.Add(new(typeof(Hovering)) { [nameof(Hovering.Sway)] = 11f, [nameof(Hovering.Seconds)] = 2.3f });
        job.AddTemplate($"{ResourceDefine.MarkResPath}{charm.Name}.prefab",
            new NodeDraft(charm.Name) { Children = { tree.Root, model.MakeRenderer("body", tree) } });
    }
}
