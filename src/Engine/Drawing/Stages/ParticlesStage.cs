/*
 * Sets up two rings of stones and five particle systems: smoke, fire and sparks at the left ring,
 * a fountain at the right one and petals from above. The pictures are made first and are white
 * with a shape in their alpha, so the systems' start and end colours can tint them. Add creates a
 * system with its node and material, and Build then sets its numbers.
 */
using System.Numerics;
using Orrin.Engine.Drawing.Effects;
using Orrin.Engine.Stages;

namespace Orrin.Engine.Drawing.Stages;

/// <summary>A fire with sparks and smoke, a fountain, and falling petals.</summary>
public sealed class ParticlesStage : Stage
{
    public override void Build()
    {
        Sample.Afternoon();
        Sample.Camera(new(0, 2.6f, -9), new(0, 1.8f, 0)).FieldOfView = 38;
        Sample.Floor(new(0.22f, 0.27f, 0.17f), new(0.4f, 0.43f, 0.27f));
        var stone = new Material("Vururodidi/Diffuse") { Color = new(0.5f, 0.48f, 0.44f) };
        for (int i = 0; i < 24; i++)
        {
            // SinCos returns the sine first, so x is the sine. A step is a twelfth of a turn, so
            // 24 stones go round twice: the first twelve around x = −3, the others around x = 3.
            var (x, z) = MathF.SinCos(i * MathF.Tau / 12);
            Sample.Show(MeshShapes.Sphere, stone,
                new(x * 0.75f + (i < 12 ? -3 : 3), 0.05f, z * 0.75f), new(0.42f, 0.28f + i % 3 * 0.04f, 0.42f));
        }

        var glow = Sample.Picture((position, _) => new Color(1, 1, 1, Falloff(position, 2)));
        // Noise below 0.1 leaves holes, and the clamp is needed because the factor reaches 1.8.
        var puff = Sample.Picture((position, noise) => new Color(1, 1, 1, Math.Clamp(Falloff(position, 1) * (noise * 2 - 0.2f), 0, 1)), 4);
        // The sum reaches 0.4 at 0.4 from the centre along y but at 0.22 along x, which gives a
        // narrow petal with hard edges.
        var petal = Sample.Picture(
            (position, _) =>
                new Color(1, 1, 1, Vector2.Distance(position, new(0.5f)) + MathF.Abs(position.X - 0.5f) * 0.8f < 0.4f ? 1 : 0));

        var smoke = Add("smoke", "Effect/Particle", puff, new(-3, 1.2f, 0));
        (smoke.StartLifetime, smoke.StartSpeed, smoke.StartSize, smoke.Growth, smoke.Emission, smoke.Spin) =
            (3.5f, 0.9f, 0.7f, 3.2f, 9, 30);
        (smoke.StartColor, smoke.EndColor) = (new(0.34f, 0.32f, 0.3f, 0.5f), new(0.6f, 0.6f, 0.62f, 0));
        var fire = Add("fire", "Effect/Particle Add", puff, new(-3, 0.1f, 0));
        (fire.StartLifetime, fire.StartSpeed, fire.StartSize, fire.Growth, fire.Emission, fire.Spin, fire.Radius) =
            (0.9f, 1.7f, 0.9f, 0.3f, 45, 120, 0.35f);
        (fire.StartColor, fire.EndColor, fire.Angle) = (new(1, 0.62f, 0.2f, 0.8f), new(0.8f, 0.1f, 0.02f, 0), 8);
        var sparks = Add("sparks", "Effect/Particle Add", glow, new(-3, 0.4f, 0));
        (sparks.StartLifetime, sparks.StartSpeed, sparks.StartSize, sparks.Stretch, sparks.Emission, sparks.Gravity) =
            (1.4f, 2.6f, 0.06f, 1.1f, 16, 0.6f);
        (sparks.StartColor, sparks.EndColor, sparks.Variation) = (new(1, 0.85f, 0.5f), new(1, 0.4f, 0.1f, 0), 0.6f);

        var fountain = Add("fountain", "Effect/Particle", glow, new(3, 0, 0));
        (fountain.StartLifetime, fountain.StartSpeed, fountain.StartSize, fountain.Stretch, fountain.Emission,
            fountain.Gravity, fountain.Angle) =
            (1.25f, 6, 0.09f, 0.35f, 150, 9.8f, 9);
        (fountain.StartColor, fountain.EndColor) = (new(0.85f, 0.95f, 1, 0.85f), new(0.7f, 0.85f, 1, 0.2f));

        // Only the petals set a Shape; the other systems keep the default.
        var petals = Add("petals", "Effect/Particle", petal, new(0, 5.5f, 0));
        (petals.Shape, petals.Radius, petals.StartSpeed, petals.Gravity, petals.Drag, petals.StartLifetime) =
            (EmitterShape.Box, 4.5f, 0.3f, 0.9f, 0.5f, 8);
        (petals.StartSize, petals.Spin, petals.Emission) = (0.14f, 160, 24);
        (petals.StartColor, petals.EndColor) = (new(1, 0.76f, 0.8f), new(1, 0.7f, 0.76f, 0.6f));
    }

    /// <summary>
    /// 1 in the middle and 0 from a distance of 0.5. Without the clamp the corners would be −0.41,
    /// and a power of 2 would make them visible again. Halfway out, power 2 gives 0.25.
    /// </summary>
    private static float Falloff(Vector2 position, float power) =>
        MathF.Pow(Math.Clamp(1 - Vector2.Distance(position, new(0.5f)) * 2, 0, 1), power);

    private static ParticleSystem Add(string name, string shader, Texture picture, Vector3 position)
    {
        var system = new Node(name).AddComponent<ParticleSystem>();
        system.Node.Position = position;
        // Positive pitch points down, as for the sun, so −90 turns the node's forward axis
        // straight up.
        system.Node.EulerAngles = new(-90, 0, 0);
        system.Material = new Material(shader) { MainTexture = picture };
        return system;
    }
}
