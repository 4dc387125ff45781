/*
 * Models a die as six curved sides on a single bone and wraps it in a tilted template. Import
 * calls AddSide for 1 to 6 dots, and each side takes its direction from GamblePanel.AnglesOf, so
 * that model and panel agree on where a number lies. AddSide gives the builder two functions:
 * Point for the shape and Paint for the colour of a spot.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Features.Prison;
using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Engine.Storage;
using Orrin.Packer.Characters;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Importers;

/// <summary>The warden's die: of bone, with round edges, its one and four red.</summary>
internal sealed class DieImporter : Importer
{
    /// <summary>
    /// A side is one unit wide, so the rounding covers u from 0 to 0.14 and from 0.86 to 1. The
    /// stops below have to change along with EdgeRadius.
    /// </summary>
    private const float HalfSize = 0.5f, EdgeRadius = 0.14f;
    private const float DotRadius = 0.085f, DotDistance = 0.25f;

    /// <summary>Where the mesh of a side is divided, from 0 to 1: more finely near the round edges.</summary>
    private static readonly float[] s_stops = [0, 0.035f, 0.07f, 0.105f, 0.14f, 0.5f, 0.86f, 0.895f, 0.93f, 0.965f, 1];

    public override IReadOnlyList<string> Code => ["src/Client/Features/Prison"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => [GamblePanel.DieModel];

    public override void Import(PackJob job)
    {
        var skeleton = new Skeleton();
        skeleton.Add("bone", null, Vector3.Zero);
        var builder = new ModelBuilder { OcclusionDistance = 0.1f };
        for (int dots = 1; dots <= 6; dots++)
            AddSide(builder, Skins.To(skeleton, "bone"), dots);
        var model = new SkinnedModel(job.Name, skeleton, builder.Build(512));
        model.AddMaterial(job);
        model.AddMesh(job);

        // Tilted, so that several sides are visible.
        var tree = new BoneTree(skeleton);
        var die = new NodeDraft(GamblePanel.DieNodeName) { Children = { tree.Root, model.MakeRenderer("body", tree) } };
        // The tilt has its own node, so the die's rotation can be set without losing it.
        var tilt = new NodeDraft("tilt") { Rotation = Angles.FromEuler(new(22, -24, 0)), Children = { die } };
        job.AddTemplate($"{ResourceDefine.NPCPath}{job.Name}.prefab", new NodeDraft(job.Name) { Children = { tilt } });
    }

    private static void AddSide(ModelBuilder builder, Skin skin, int dots)
    {
        // The direction of this side while the die isn't rotated. The side with one dot faces the player.
        var facing = Vector3.Transform(Vector3.UnitZ, Quaternion.Inverse(Angles.FromEuler(GamblePanel.AnglesOf(dots))));
        // A side that faces along Y can't also use Y as up, since the cross product below would be
        // zero.
        var up = MathF.Abs(facing.Y) > 0.5f ? Vector3.UnitZ : Vector3.UnitY;
        var right = Vector3.Cross(up, facing);
        Color bone = Paints.Hex(0xEFE3C8), ink = dots is 1 or 4 ? Paints.Hex(0xB8392E) : Paints.Hex(0x2A2B33);
        float size = dots == 1 ? DotRadius * 1.6f : DotRadius;
        // The size minus the distance to the nearest dot is positive inside a dot and negative
        // outside, which separates ink from bone.
        builder.Add(new(Point, 1, 1)
        {
            ColumnStops = s_stops, RowStops = s_stops, Facing = facing, Skin = skin,
            Paint = spot => Paints.Mix(bone, ink,
                Paints.Edge(size - DotPositions(dots).Min(dot => Vector2.Distance(dot * DotDistance, new(spot.U - 0.5f, spot.V - 0.5f))),
                    0.008f)),
        });

        Vector3 Point(float u, float v)
        {
            var edge = (facing * HalfSize) + (right * (u - 0.5f)) + (up * (v - 0.5f));
            // The nearest point of a smaller cube, from which the surface lies EdgeRadius away. In
            // the middle of a side, 0.5 is clamped to 0.36 and pushed out to 0.5 again; at a
            // corner each coordinate ends at about 0.44. The difference is at least 0.14 along
            // facing, so Normalize never gets a zero vector.
            var inner = Vector3.Clamp(edge, new(EdgeRadius - HalfSize), new(HalfSize - EdgeRadius));
            return inner + (Vector3.Normalize(edge - inner) * EdgeRadius);
        }
    }

    /// <summary>
    /// The groups add up: 5 gives the centre and two diagonal pairs, 6 three pairs without the
    /// centre. A number below 1 could give no dots, and Min in AddSide would throw.
    /// </summary>
    private static Vector2[] DotPositions(int number) =>
    [
        .. number % 2 == 1 ? [Vector2.Zero] : Array.Empty<Vector2>(),
        .. number > 1 ? [new(-1, 1), new(1, -1)] : Array.Empty<Vector2>(),
        .. number > 3 ? [new(1, 1), new(-1, -1)] : Array.Empty<Vector2>(),
        .. number == 6 ? [new(-1, 0), new(1, 0)] : Array.Empty<Vector2>(),
    ];
}
