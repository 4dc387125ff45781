/*
 * Sets up a sun, a camera, a floor and two rows of sixteen cubes with spheres on top, and a
 * component on the sun's node turns it in every frame.
 */
using System.Numerics;
using Orrin.Engine.Stages;

namespace Orrin.Engine.Drawing.Stages;

/// <summary>Plain shapes under a moving sun, with shadows and fog.</summary>
public sealed class LightStage : Stage
{
    public override void Build()
    {
        Sample.Afternoon().AddComponent<Wandering>();
        Sample.Camera(new(0, 4, -9), new(0, 1.4f, 0)).FieldOfView = 45;
        Sample.Floor(new(0.34f, 0.4f, 0.24f), new(0.46f, 0.52f, 0.32f));
        var lacquer = new Material("Vururodidi/Specular Light") { Color = new(0.78f, 0.3f, 0.2f) };
        var stone = new Material("Vururodidi/Diffuse") { Color = new(0.8f, 0.76f, 0.66f) };
        for (int i = 0; i < 32; i++)
        {
            // The integer division gives two neighbours the same z: 2 and 3 both stand at 6, at x
            // −3 and 3.
            var position = new Vector3(i % 2 == 0 ? -3 : 3, 0.9f, i / 2 * 6);
            Sample.Show(MeshShapes.Cube, stone, position, new(1, 1.8f, 1));
            Sample.Show(MeshShapes.Sphere, lacquer, position with { Y = 2.3f });
        }
    }

    private sealed class Wandering : Component
    {
        private const float DegreesPerSecond = 10;

        /// <summary>
        /// The angle follows from the total time, so the frame rate doesn't change the speed.
        /// </summary>
        protected internal override void OnFrame() => Node.EulerAngles = new(32, 40 + (float)World.Clock.Time * DegreesPerSecond, 0);
    }
}
