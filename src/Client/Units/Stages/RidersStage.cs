/*
 * Lines up the mounts with riders who follow them. Each rider is a separate model, not a child of
 * the mount, and Seat copies the position of "RidePoint" to it in every late frame.
 */
using Orrin.Engine.Stages;

namespace Orrin.Client.Units.Stages;

/// <summary>A rider on every mount, at full speed.</summary>
public sealed class RidersStage : Stage
{
    private static readonly string[] s_riders = ["11", "21", "12", "32", "22"];

    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 3.4f, -14), new(0, 1.6f, 0), 35);
        int count = 0;
        foreach (string name in ModelShelf.List("Prefabs/Mount/"))
        {
            // The row is centred for five mounts, from -5.6 to 5.6; odd ones stand 2 nearer to the
            // camera.
            var mount = ModelShelf.Show(name, new((count - 2) * 2.8f, 0, count % 2 * -2), facing: 120);
            ModelShelf.SetMoving(mount, moves: true);
            // Raises count only after the mount was placed by it.
            string rider = s_riders[count++ % s_riders.Length];
            var seated = ModelShelf.Show("Prefabs/MainRole/" + rider, mount.Position, facing: 120);
            ModelShelf.ReplaceClip(seated, "IdleT0", "RunT1");
            seated.AddComponent<Seat>().Point = mount.FindBelow("RidePoint");
        }
    }

    /// <summary>Keeps a rider on the mount's seat.</summary>
    private sealed class Seat : Component
    {
        public Node? Point { get; set; }

        protected override void OnLateFrame()
        {
            if (Point != null)
                Node.Position = Point.Position;
        }
    }
}
