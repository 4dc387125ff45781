/*
 * Packs the bodies of heroes and the outfits that can replace their parts. AddOutfit serves both
 * importers: it builds the pieces, adds their materials and stores their geometry as a set.
 * HeroImporter puts the pieces on one node tree and writes two templates from it, first with a
 * merged renderer and then with one renderer for each piece. PersonPoints hangs the attachment
 * points on the bones before either template is written.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using Orrin.Engine.Storage;
using Orrin.Packer.Characters;

namespace Orrin.Packer.Importers;

/// <summary>The bodies of players' roles: the model, its parts that can be exchanged, and a simple model for crowds.</summary>
internal sealed class HeroImporter : Importer
{
    private const int TextureSize = 512;

    public override IReadOnlyList<string> Code => ["src/Client/Units"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => Cast.Heroes.Select(hero => hero.Name);

    public override void Import(PackJob job)
    {
        var hero = Cast.Heroes.First(hero => hero.Name == job.Name);
        var skeleton = hero.Physique.MakeSkeleton();
        var tree = new BoneTree(skeleton);
        var root = new NodeDraft(hero.Name) { Children = { tree.Root, BoneTree.MakePoints(hero.Physique.PlateHeight) } };
        // AddOutfit adds files to the job, and the parts are used twice below. The list makes sure
        // that it runs only once for each outfit.
        var parts = hero.Parts.SelectMany(outfit => AddOutfit(job, outfit)).ToList();
        PersonPoints.Add(tree, hero.Physique);
        // Clips has to name a clip folder, since StatesImporter writes one controller for each of
        // these.
        root.Components.Add(new(typeof(Animator)) { ["Controller"] = new AssetPath($"Animation/{hero.Clips}.controller") });

        // The clothes of the simple model never change.
        var merged = SkinnedModel.Merge(job, $"{hero.Name}_low", skeleton, [.. parts.Select(static part => part.Model)]).MakeRenderer(
            "body", tree);
        root.Children.Add(merged);
        job.AddTemplate($"{ResourceDefine.ObjectPath}{hero.Name}_low.prefab", root);
        // Both templates share this root, so the merged renderer must leave after the simple
        // template is added and before the separate pieces come in.
        root.Children.Remove(merged);

        foreach (var (name, model) in parts)
        {
            // AddOutfit doesn't add meshes, because its set already carries the geometry. The
            // renderers in this template refer to a mesh file, so it is added here.
            model.AddMesh(job);
            root.Children.Add(model.MakeRenderer(name, tree));
        }

        // Collected last, so that attachment points and renderers are included. Names and nodes
        // come from the same array, so equal indexes belong together.
        var all = AllBelow(root).ToArray();
        root.Components.Add(
            new(typeof(CharacterCombineCustom)) { ["boneNames"] = all.Select(node => node.Name).ToArray(), ["bones"] = all });
        job.AddTemplate($"{ResourceDefine.ObjectPath}{hero.Name}.prefab", root);
    }

    /// <summary>Adds the pieces of an outfit and their materials. The renderers' names tell the game what each piece is.</summary>
    internal static List<(string Renderer, SkinnedModel Model)> AddOutfit(PackJob job, Outfit outfit)
    {
        string name = $"{outfit.Name}_{outfit.Kind}",
            kind = outfit.Kind switch { PartKind.Head => "head", PartKind.Body => "body", _ => "wuqi" };
        // The kind is passed as the shift of u, by which a merged body tells its textures apart.
        // Weapons get a quarter of the texture size, 128 pixels.
        var pieces = outfit.Make().Select((piece, i) =>
        {
            // The first piece has no number and the second gets 2, as in "body" and "body2".
            string suffix = i == 0 ? "" : $"{i + 1}";
            return (kind + suffix, new SkinnedModel(name + suffix, piece.Skeleton,
                piece.Model.Build(outfit.Kind == PartKind.Weapon ? TextureSize / 4 : TextureSize), (int)outfit.Kind));
        }).ToList();
        foreach (var (_, model) in pieces)
            model.AddMaterial(job);
        job.AddObject($"{ResourceDefine.FashionInfoPath}{name}.asset",
            new SkinMeshInfoSet { setName = name, infos = [.. pieces.Select(piece => piece.Item2.ToSkin(piece.Item1))] }, "fashion");
        return pieces;
    }

    /// <summary>
    /// A parent comes before its children, so the root is first.
    /// </summary>
    private static IEnumerable<NodeDraft> AllBelow(NodeDraft node) => node.Children.SelectMany(AllBelow).Prepend(node);
}

/// <summary>All clothes and weapons that players can put on.</summary>
internal sealed class WaresImporter : Importer
{
    public override IReadOnlyList<string> Code => ["src/Client/Units"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => Cast.Wares.Select(NameOf);

    public override void Import(PackJob job) => HeroImporter.AddOutfit(job, Cast.Wares.First(outfit => NameOf(outfit) == job.Name));

    /// <summary>
    /// Serves as the job's name and as the key to find the outfit again, so it has to be unique
    /// among the wares.
    /// </summary>
    private static string NameOf(Outfit outfit) => $"{outfit.Name}_{outfit.Kind}";
}

/// <summary>The points of a person to which effects and carried things are attached.</summary>
internal static class PersonPoints
{
    /// <summary>
    /// Offsets are written for a scale of 1 and multiplied by the person's own: at 0.9, the
    /// weapon's 0.4 becomes 0.36. The bones named here have to exist in the tree, or the lookup
    /// throws.
    /// </summary>
    public static void Add(BoneTree tree, Physique physique)
    {
        float scale = physique.Scale;
        // Added directly, because this point gets no AttachmentPoint component.
        tree.Add("EBuff", Joints.Root, new Vector3(0, 0.15f * scale, 0));
        Attach(AttachmentPoint.Slot.SelfBody, Joints.Chest, new(0, 0.05f, -0.18f));
        Attach(AttachmentPoint.Slot.FBXBody, Joints.Chest, new(0, 0, 0));
        Attach(AttachmentPoint.Slot.Head, Joints.Head, new(0, 0.12f, 0));
        Attach(AttachmentPoint.Slot.LeftHand, Joints.Grip("L"), Vector3.Zero);
        Attach(AttachmentPoint.Slot.RightHand, Joints.Grip("R"), Vector3.Zero);
        Attach(AttachmentPoint.Slot.Weapon, Joints.Grip("R"), new(0, 0, 0.4f));
        Attach(AttachmentPoint.Slot.Shoulders, Joints.Chest, new(0, 0.2f, -0.08f));
        Attach(AttachmentPoint.Slot.LeftShoulders, Joints.UpperArm("L"), Vector3.Zero);
        Attach(AttachmentPoint.Slot.RightShoulders, Joints.UpperArm("R"), Vector3.Zero);
        Attach(AttachmentPoint.Slot.LeftFoot, Joints.Foot("L"), new(0, -0.06f, 0.05f));
        Attach(AttachmentPoint.Slot.RightFoot, Joints.Foot("R"), new(0, -0.06f, 0.05f));
        Attach(AttachmentPoint.Slot.DummyPoint, Joints.Root, Vector3.Zero);

        // The node is named after the slot, such as "HeadSlot", and the component stores the slot
        // itself.
        void Attach(AttachmentPoint.Slot slot, string bone, Vector3 offset) =>
            tree.Add($"{slot}Slot", bone, offset * scale).Components.Add(new(typeof(AttachmentPoint)) { ["slot"] = slot });
    }
}
