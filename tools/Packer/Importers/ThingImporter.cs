using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Engine.Storage;
using Orrin.Packer.Characters;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Importers;

/// <summary>The sack in which a person is carried away, and the purse that lies on the ground as loot.</summary>
internal sealed class ThingImporter : Importer
{
    private const string Sack = "sack";

    /// <summary>The model of loot on the ground: a small purse, made like the sack but round.</summary>
    private const string Drop = "EModel_ItemDrops_04";

    public override IEnumerable<string> FindJobs(SourceTree sources) => [Sack, Drop];

    public override void Import(PackJob job)
    {
        var skeleton = new Skeleton();
        skeleton.Add(Sack, null, Vector3.Zero);
        var builder = new ModelBuilder();
        MakeSack(builder, Skins.To(skeleton, Sack));
        var model = new SkinnedModel(job.Name, skeleton, builder.Build(256));
        model.AddMaterial(job);
        model.AddMesh(job);
        var tree = new BoneTree(skeleton);
        if (job.Name == Sack)
            job.AddTemplate($"{ResourceDefine.OtherPath}{Sack}.prefab",
                new NodeDraft(Sack) { Children = { tree.Root, model.MakeRenderer("body", tree) } });
        else
            AddPurse(job, tree, model);
    }

    private static void AddPurse(PackJob job, BoneTree tree, SkinnedModel model)
    {
        var purse = new NodeDraft("purse")
        {
            Position = new(0, 0.17f, 0),
            Rotation = Angles.FromEuler(new(0, 0, 90)), // it stands
            Scale = new(0.34f, 0.68f, 0.68f), // short and round
            Children = { tree.Root, model.MakeRenderer("body", tree) },
        };
        var nameNode = new NodeDraft("HeadPoint") { Position = new(0, -0.5f, 0) }; // names hang 1.2 above it
        job.AddTemplate($"{ResourceDefine.EffectsModelPath}{Drop}.prefab", new NodeDraft(Drop) { Children = { purse, nameNode } });
    }

    /// <summary>A sack with a person in it, which lies across the carrier's back and is tied up at one end.</summary>
    private static void MakeSack(ModelBuilder model, Skin skin)
    {
        var linen = Paints.Cloth(Paints.Hex(0x9C8664), 0.14f).Fade(Paints.Hex(0x6F5D45), 0.55f, 1, 0.5f);
        Ring At(float x, float y, float z, float radius) => new(new Vector3(x, y, z - 0.08f), radius, radius * 0.92f, radius * 0.92f);
        var body = new Loft(Vector3.UnitY,
            [At(-0.52f, -0.02f, 0, 0), At(-0.49f, -0.02f, 0, 0.13f), At(-0.3f, 0.02f, -0.03f, 0.215f), At(-0.04f, 0.05f, -0.05f, 0.2f),
                At(0.2f, 0.06f, -0.04f, 0.185f), At(0.37f, 0.08f, 0, 0.1f), At(0.42f, 0.09f, 0.02f, 0.045f),
                At(0.5f, 0.11f, 0.04f, 0.085f), At(0.505f, 0.11f, 0.04f, 0)])
        {
            Relief = (u, v) =>
                0.014f * MathF.Sin(u * 25 + v * 9) * Curves.Smooth(0.55f, 0.85f, v) + 0.018f * Curves.Noise(new(u * 6, v * 7, 1)),
        };
        model.Add(new(body.Point, 14, 9) { RowStops = body.Rows(), Paint = linen, Skin = skin });
        var rope = new Loft(Vector3.UnitY,
            [new(new(0.405f, 0.085f, -0.065f), 0.05f), new(new(0.42f, 0.09f, -0.06f), 0.062f), new(new(0.435f, 0.095f, -0.055f), 0.05f)]);
        model.Add(new(rope.Point, 8, 2) { Paint = Paints.Plain(Paints.Hex(0x5A4632)), Skin = skin, Detail = 0.5f });
    }
}
