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

    public override IEnumerable<string> FindJobs(SourceTree sources) => Cast.Townsfolk.Select(one => one.Name);

    public override void Import(PackJob job)
    {
        var one = Cast.Townsfolk.First(one => one.Name == job.Name);
        var tailor = new Tailor(one.Physique);
        one.Make(tailor);
        var model = new SkinnedModel(one.Name, tailor.Skeleton, tailor.Model.Build(TextureSize));
        model.AddMaterial(job);
        model.AddMesh(job);

        if (!one.IsPartner)
        {
            Add($"{ResourceDefine.NPCPath}{one.Name}.prefab");
            return;
        }
        Add($"{ResourceDefine.RoleModelPath}{one.Name}.prefab");
        Add($"{ResourceDefine.RoleModelPath}{one.Name}_ui.prefab");

        void Add(string file)
        {
            var tree = new BoneTree(tailor.Skeleton);
            PersonPoints.Add(tree, one.Physique);
            job.AddTemplate(file, new(one.Name)
            {
                Children = { tree.Root, model.MakeRenderer("body", tree), BoneTree.MakePoints(one.Physique.PlateHeight) },
                Components = { new(typeof(Animator)) { ["Controller"] = new AssetPath($"Animation/{one.Clips}.controller") } },
            });
        }
    }
}
