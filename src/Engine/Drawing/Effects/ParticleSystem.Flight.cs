/*
 * Creates, moves and removes the particles of a system and writes them as instances of a quad.
 * OnFrame calls Move first and then, while emission runs, Emit, so new particles are first drawn
 * where they started, at age 0. Collect later passes the list in groups to Write, which computes
 * size, colour and orientation from each particle's age and speed. Positions and velocities are in
 * world space if StaysInWorld is set, otherwise in the node's space, and the methods here must
 * agree on that.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing.Effects;

/// <summary>Emission, movement and drawing of the particles.</summary>
public sealed partial class ParticleSystem
{
    private const int MaxParticlesPerCall = 256;

    /// <summary>
    /// A view of the list's own storage, so changes through it reach the list. Adding a particle
    /// may move that storage and removing one shortens the list, so fetch it anew after either.
    /// </summary>
    private Span<Particle> Particles => CollectionsMarshal.AsSpan(_particles);

    /// <summary>
    /// The average scale, as a particle has a single size: (1, 2, 3) gives 2. Mirrored axes count
    /// as positive.
    /// </summary>
    private float WorldSize
    {
        get
        {
            var scale = Vector3.Abs(Node.WorldScale);
            return (scale.X + scale.Y + scale.Z) / 3;
        }
    }

    internal override void Collect(DrawSequence sequence)
    {
        if (Material.OrNull() is not { } material)
            return;
        var particles = Particles;
        // Splits the particles into calls of at most 256: 600 become 256, 256 and 88.
        for (int first = 0; first < particles.Length; first += MaxParticlesPerCall)
        {
            int count = Math.Min(MaxParticlesPerCall, particles.Length - first);
            Write(particles.Slice(first, count), sequence.AddInstances(this, material, MeshShapes.Quad, count));
        }
    }

    /// <summary>
    /// Fills four vectors for each particle: position with size, orientation, colour, and the part
    /// of the texture. Camera.Drawing must be set by now.
    /// </summary>
    private void Write(ReadOnlySpan<Particle> particles, Span<Vector4> vectors)
    {
        // There may be no room for the instances; the group is then left out.
        if (vectors.IsEmpty)
            return;
        ref readonly var matrix = ref Node.WorldMatrix;
        float worldSize = WorldSize;
        var camera = Camera.Drawing!;
        // The picture's height at distance 1 is 2 × tan(half the field of view); dividing by 360
        // halves the angle while converting it from degrees. With 60° and LargestSize 0.5 the
        // limit is about 0.58 at distance 1 and 5.8 at distance 10.
        float maxSize = LargestSize * 2 * MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        for (int i = 0; i < particles.Length; i++)
        {
            ref readonly var particle = ref particles[i];
            // Runs from 0 to below 1: Move has removed particles that reached their lifetime, and
            // CreateParticle keeps lifetimes above 0.
            float progress = particle.Age / particle.Lifetime;
            var position = StaysInWorld ? particle.Position : Vector3.Transform(particle.Position, matrix);
            float size = particle.Size * float.Lerp(1, Growth, progress) * worldSize;
            if (!camera.IsOrthographic)
                size = MathF.Min(size, maxSize * Vector3.Distance(position, camera.Node.Position));
            var color = Color.Lerp(StartColor, EndColor, progress);
            // With FadeIn 0.1, a particle at progress 0.05 has half its opacity. Zero is handled
            // apart to avoid a division by it.
            float opacity = FadeIn > 0 ? MathF.Min(1, progress / FadeIn) : 1;
            vectors[i * 4] = new(position, size);
            vectors[i * 4 + 1] = OrientationOf(particle, matrix);
            vectors[i * 4 + 2] = new(color.R, color.G, color.B, color.A * opacity);
            // Start and width of the particle's picture in the texture: picture 2 of 4 gives 0.5
            // and 0.25.
            vectors[i * 4 + 3] = new(particle.Picture / (float)Math.Max(1, Pictures), 0, 1f / Math.Max(1, Pictures), 1);
        }
    }

    /// <summary>
    /// The last component tells two layouts apart. At 0 the first two hold the rotation and whether
    /// the particle lies flat; from 1 up it is the stretch and the others are the direction of
    /// flight. Speed 4 with Stretch 0.5 gives 3.
    /// </summary>
    private Vector4 OrientationOf(in Particle particle, in Matrix4x4 matrix)
    {
        float speed = particle.Velocity.Length();
        // A particle that hardly moves has no usable direction, and normalizing a zero vector
        // would give NaN.
        if (Stretch <= 0 || speed < 0.001f)
            return new(particle.Rotation, LiesFlat ? 1 : 0, 0, 0);
        var direction = StaysInWorld ? particle.Velocity : Vector3.TransformNormal(particle.Velocity, matrix);
        return new(Vector3.Normalize(direction), 1 + speed * Stretch);
    }

    private void Move(float seconds)
    {
        // The power makes the loss independent of the frame rate: with Drag 0.5, two steps of half
        // a second keep 0.71 each, together 0.5.
        float damping = MathF.Pow(1 - Math.Clamp(Drag, 0, 0.99f), seconds);
        var gravity = -Vector3.UnitY * (Gravity * seconds);
        // Velocities are in the node's space here, so the world's downward direction is turned
        // back by the node's rotation.
        if (!StaysInWorld)
            gravity = Vector3.Transform(gravity, Quaternion.Conjugate(Node.Rotation));
        // Runs backwards because a dead particle is replaced by the last one, which has then
        // already been moved in this frame. If number 1 of 5 dies, number 4 takes its place and
        // the loop goes on with 0. The order of the list changes.
        for (int i = _particles.Count - 1; i >= 0; i--)
        {
            ref var particle = ref Particles[i];
            particle.Age += seconds;
            if (particle.Age >= particle.Lifetime)
            {
                particle = Particles[^1];
                _particles.RemoveAt(_particles.Count - 1);
                continue;
            }

            particle.Velocity += gravity;
            particle.Velocity *= damping;
            particle.Position += particle.Velocity * seconds;
            particle.Rotation += particle.Spin * seconds;
        }
    }

    private void Emit(float seconds)
    {
        float loopTime = (Time - Delay) % Math.Max(0.01f, Duration);
        bool isOver = Time - Delay >= Duration;
        if (isOver && !Loops)
        {
            // Emits for the part of the frame before the end: a frame may be longer than the whole effect.
            seconds = Math.Max(0, seconds - (Time - Delay - Duration));
            Stop();
        }

        // The first burst comes from Play through _isBurstDue, later ones from the frame in which
        // a loop begins. With Duration 5 and frames of 0.02 s, time 5.01 lies 0.01 into the new
        // loop and fires; 5.03 doesn't.
        int count = _isBurstDue || (isOver && Loops && loopTime < seconds) ? Burst : 0;
        _isBurstDue = false;
        // Carries fractions over to later frames: 10 a second at 60 frames a second add about 0.17
        // each time, so a particle appears about every sixth frame.
        _pendingParticles += Emission * seconds;
        count += (int)_pendingParticles;
        _pendingParticles -= (int)_pendingParticles;
        // Particles beyond MaxCount are dropped, not made up for later.
        for (int i = 0; i < count && _particles.Count < MaxCount; i++)
            _particles.Add(CreateParticle());
    }

    private Particle CreateParticle()
    {
        var (position, direction) = StartPosition();
        // Particles that stay in the world get their world position and direction once, here; the
        // others follow the node as they are drawn.
        if (StaysInWorld)
        {
            position = Node.ToWorldPoint(position);
            direction = Vector3.Transform(direction, Node.Rotation);
        }

        return new()
        {
            Position = position,
            Velocity = direction * StartSpeed * RandomFactor(),
            Lifetime = MathF.Max(0.01f, StartLifetime * RandomFactor()),
            Size = StartSize * RandomFactor(),
            Rotation = Spin != 0 ? Random(-MathF.PI, MathF.PI) : 0,
            Spin = Random(-Spin, Spin) * MathF.PI / 180,
            Picture = Math.Min((int)Random(0, Pictures), Math.Max(0, Pictures - 1)),
        };
    }

    /// <summary>
    /// Picks a start and a direction of length 1 in the node's space, except that a box or point
    /// always fires along z.
    /// </summary>
    private (Vector3 Position, Vector3 Direction) StartPosition()
    {
        var (sin, cos) = MathF.SinCos(Random(0, MathF.Tau));
        var onCircle = new Vector3(cos, sin, 0);
        switch (Shape)
        {
            case EmitterShape.Sphere:
                // An even height with a matching circle spreads directions evenly over the sphere:
                // height 0.6 leaves a circle of radius 0.8.
                float height = Random(-1, 1);
                var outwards = onCircle * MathF.Sqrt(1 - height * height) + Vector3.UnitZ * height;
                return (outwards * Radius * Random(0, 1), outwards);
            case EmitterShape.Cone:
                var (sinAngle, cosAngle) = MathF.SinCos(Random(0, Angle) * MathF.PI / 180);
                // The root spreads the starts evenly over the disc: a quarter of them fall within
                // half the radius. The tilt goes the same way as the offset, so the flights spread
                // apart.
                return (onCircle * Radius * MathF.Sqrt(Random(0, 1)), onCircle * sinAngle + Vector3.UnitZ * cosAngle);
            case EmitterShape.Ring:
                return (onCircle * Radius, onCircle);
            case EmitterShape.Box:
                return (new Vector3(Random(-1, 1), Random(-1, 1), Random(-1, 1)) * Radius, Vector3.UnitZ);
            default:
                return (Vector3.Zero, Vector3.UnitZ);
        }
    }

    private float RandomFactor() => 1 + Random(-Variation, Variation);

    /// <summary>
    /// An xorshift generator, which never reaches 0 from another value but would stay there. Its
    /// upper 24 bits fit a float exactly and are scaled to the range. Restart doesn't reset the
    /// sequence, so a replay looks different.
    /// </summary>
    private float Random(float min, float max)
    {
        _random ^= _random << 13;
        _random ^= _random >> 17;
        _random ^= _random << 5;
        return min + (max - min) * (_random >> 8) / (1 << 24);
    }

    /// <summary>
    /// Rotation is in radians and Spin in radians a second, unlike the system's property in
    /// degrees. Size is the start size, before growth and the node's scale.
    /// </summary>
    private struct Particle
    {
        public Vector3 Position;
        public Vector3 Velocity;
        public float Age;
        public float Lifetime;
        public float Size;
        public float Rotation;
        public float Spin;
        public int Picture;
    }
}
