/*
 * Lays out the models listed under Prefabs/Scene/ in rows, the flattest nearest to the camera.
 * Build first shows each model at the origin to measure its bounds, then sorts the list by height
 * and moves each model to its place.
 */
using System.Numerics;
using Orrin.Client.Units.Stages;
using Orrin.Engine.Drawing;
using Orrin.Engine.Stages;

namespace Orrin.Client.Scene.Stages;

/// <summary>All models that scenes are built from, in rows by their height.</summary>
public sealed class SceneryStage : Stage
{
    private const float RowWidth = 100;
    private const float Gap = 1.5f;

    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 48, -84), new(0, 0, 10), view: 42);
        (World.Current.Atmosphere.FogStart, World.Current.Atmosphere.FogEnd) = (200, 900);
        var things = new List<(Node Node, Bounds Box)>();
        foreach (string name in ModelShelf.List("Prefabs/Scene/"))
        {
            var thing = ModelShelf.Show(name, Vector3.Zero, facing: 0);
            things.Add((thing, thing.GetComponent<Renderer>()!.Bounds));
        }

        things.Sort((left, right) => left.Box.Extents.Y.CompareTo(right.Box.Extents.Y));
        float x = -RowWidth / 2, z = -20, depth = 0;
        foreach (var (thing, box) in things)
        {
            if (x + 2 * box.Extents.X > RowWidth / 2)
                (x, z, depth) = (-RowWidth / 2, z + depth + Gap, 0);
            // Taking off the box's minimum puts its edge at x wherever the model's origin lies:
            // with x = -50 and Min.X = -2, the node goes to -48.
            thing.Position = new Vector3(x, 0, z) - new Vector3(box.Min.X, 0, box.Min.Z);
            x += 2 * box.Extents.X + Gap;
            depth = MathF.Max(depth, 2 * box.Extents.Z);
        }
    }
}
