/*
 * Turns each animal of the cast into a material, a mesh and a template. Import builds the model,
 * lays its bones out as nodes and gathers them with the renderer and the points under one root.
 * Harness then hangs a cart with its own skeleton on that root, which has to happen before
 * AddTemplate gets it.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Units.Mounts;
using Orrin.Engine.Animation;
using Orrin.Engine.Storage;
using Orrin.Packer.Characters;

namespace Orrin.Packer.Importers;

/// <summary>Animals, including mounts.</summary>
internal sealed class AnimalImporter : Importer
{
    private const int TextureSize = 512;

    public override IEnumerable<string> FindJobs(SourceTree sources) => Cast.Animals.Select(animal => animal.Name);

    public override void Import(PackJob job)
    {
        var animal = Cast.Animals.First(animal => animal.Name == job.Name);
        var (skeleton, builder) = animal.Make();
        var model = new SkinnedModel(animal.Name, skeleton, builder.Build(TextureSize));
        model.AddMaterial(job);
        model.AddMesh(job);

        var tree = new BoneTree(skeleton);
        // Samples each patch on a grid of 0, 0.5 and 1 in both directions; the highest Y sets the
        // height of the name plate. For i = 5 the spot is (1, 0.5), because i / 3 is an integer
        // division.
        float top = builder.Patches.Max(patch => Enumerable.Range(0, 9).Max(i => patch.Shape(i % 3 / 2f, i / 3 / 2f).Y));
        tree.Add("EBuff", Joints.Root, Vector3.Zero);
        var root = new NodeDraft(animal.Name)
        {
            Children = { tree.Root, model.MakeRenderer("body", tree), BoneTree.MakePoints(top + 0.15f) },
            Components = { new(typeof(Animator)) { ["Controller"] = new AssetPath($"Animation/{animal.Clips}.controller") } },
        };
        // The seat hangs on the root, not on a bone, so moving bones don't carry it along.
        if (animal.IsMount)
            root.Children.Add(new("RidePoint") { Position = new Vector3(0, animal.SeatHeight, animal.SeatForward) + Animal.SeatToFeet });
        if (animal.DrawsCart)
            Harness(root, job);
        job.AddTemplate($"{animal.Model}.prefab", root);
    }

    private static void Harness(NodeDraft animal, PackJob job)
    {
        var (skeleton, builder) = Cart.Make();
        // The animal's name is part of the cart's, so that carts of different animals get separate
        // files.
        var model = new SkinnedModel($"{animal.Name}_{Cart.Body}", skeleton, builder.Build(TextureSize));
        model.AddMaterial(job);
        model.AddMesh(job);
        var tree = new BoneTree(skeleton);
        foreach (var (bone, _) in Cart.Wheels)
            tree[bone].Components.Add(new(typeof(Wheel)));
        foreach (var (name, position) in Cart.AttachmentPoints)
            tree.Add(name, Cart.Body, position);
        animal.Children.AddRange([tree.Root, model.MakeRenderer("boards", tree)]);
    }
}
