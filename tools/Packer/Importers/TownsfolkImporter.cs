/*
 * Makes one job for each person in Cast.Townsfolk and finds the person again by name on import.
 * The person is made into a tailor first, since the skinned model is then built from the tailor's
 * skeleton and model. Material and mesh go to the job once, and the local Add wraps them in a
 * template: two for a partner, one for anybody else.
 */
using System.Linq;
using Orrin.Client.Resources;
using Orrin.Engine.Animation;
using Orrin.Engine.Storage;
using Orrin.Packer.Characters;

namespace Orrin.Packer.Importers;

/// <summary>People who never change their clothes.</summary>
internal sealed class TownsfolkImporter : Importer
{
    private const int TextureSize = 512;

    public override IReadOnlyList<string> Code => ["src/Client/Units"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => Cast.Townsfolk.Select(person => person.Name);

    public override void Import(PackJob job)
    {
        var person = Cast.Townsfolk.First(person => person.Name == job.Name);
        var tailor = new Tailor(person.Physique);
        person.Make(tailor);
        var model = new SkinnedModel(person.Name, tailor.Skeleton, tailor.Model.Build(TextureSize));
        model.AddMaterial(job);
        model.AddMesh(job);

        if (!person.IsPartner)
        {
            Add($"{ResourceDefine.NPCPath}{person.Name}.prefab");
            return;
        }
        Add($"{ResourceDefine.RoleModelPath}{person.Name}.prefab");
        Add($"{ResourceDefine.RoleModelPath}{person.Name}_ui.prefab");

        void Add(string file)
        {
            // A new tree for each template, because its root becomes a child of that template's
            // node, while both templates of a partner share the model.
            var tree = new BoneTree(tailor.Skeleton);
            PersonPoints.Add(tree, person.Physique);
            job.AddTemplate(file, new(person.Name)
            {
                Children = { tree.Root, model.MakeRenderer("body", tree), BoneTree.MakePoints(person.Physique.PlateHeight) },
                Components = { new(typeof(Animator)) { ["Controller"] = new AssetPath($"Animation/{person.Clips}.controller") } },
            });
        }
    }
}
