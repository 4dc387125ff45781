using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing.Effects;

/// <summary>How particles begin, fly and reach the picture.</summary>
public sealed partial class ParticleSystem
{
    private const int MostInCall = 256;

    private Span<Particle> Particles => CollectionsMarshal.AsSpan(_particles);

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
        for (int first = 0; first < particles.Length; first += MostInCall)
        {
            int count = Math.Min(MostInCall, particles.Length - first);
            Write(particles.Slice(first, count), sequence.AddInstances(this, material, MeshShapes.Quad, count));
        }
    }

    private void Write(ReadOnlySpan<Particle> particles, Span<Vector4> vectors)
    {
        if (vectors.IsEmpty)
            return;
        ref readonly var matrix = ref Node.WorldMatrix;
        float worldSize = WorldSize;
        var camera = Camera.Drawing!;
        float largest = LargestSize * 2 * MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        for (int i = 0; i < particles.Length; i++)
        {
            ref readonly var particle = ref particles[i];
            float part = particle.Age / particle.Lifetime;
            var place = StaysInWorld ? particle.Place : Vector3.Transform(particle.Place, matrix);
            float size = particle.Size * float.Lerp(1, Growth, part) * worldSize;
            if (!camera.IsOrthographic)
                size = MathF.Min(size, largest * Vector3.Distance(place, camera.Node.Position));
            var color = Color.Lerp(StartColor, EndColor, part);
            float shown = FadeIn > 0 ? MathF.Min(1, part / FadeIn) : 1;
            vectors[i * 4] = new(place, size);
            vectors[i * 4 + 1] = Lie(particle, matrix);
            vectors[i * 4 + 2] = new(color.R, color.G, color.B, color.A * shown);
            vectors[i * 4 + 3] = new(particle.Picture / (float)Math.Max(1, Pictures), 0, 1f / Math.Max(1, Pictures), 1);
        }
    }

    /// <summary>How a particle lies: its turn, or the direction of its flight with its length.</summary>
    private Vector4 Lie(in Particle particle, in Matrix4x4 matrix)
    {
        float speed = particle.Velocity.Length();
        if (Stretch <= 0 || speed < 0.001f)
            return new(particle.Turn, LiesFlat ? 1 : 0, 0, 0);
        var along = StaysInWorld ? particle.Velocity : Vector3.TransformNormal(particle.Velocity, matrix);
        return new(Vector3.Normalize(along), 1 + speed * Stretch);
    }

    private void Move(float seconds)
    {
        float kept = MathF.Pow(1 - Math.Clamp(Drag, 0, 0.99f), seconds);
        var fall = -Vector3.UnitY * (Gravity * seconds);
        if (!StaysInWorld)
            fall = Vector3.Transform(fall, Quaternion.Conjugate(Node.Rotation));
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

            particle.Velocity += fall;
            particle.Velocity *= kept;
            particle.Place += particle.Velocity * seconds;
            particle.Turn += particle.Spin * seconds;
        }
    }

    private void Emit(float seconds)
    {
        float round = (Time - Delay) % Math.Max(0.01f, Duration);
        bool ends = Time - Delay >= Duration;
        if (ends && !Loops)
        {
            // A frame may be longer than the whole effect.
            seconds = Math.Max(0, seconds - (Time - Delay - Duration));
            Stop();
        }

        int count = _burst || (ends && Loops && round < seconds) ? Burst : 0;
        _burst = false;
        _owed += Emission * seconds;
        count += (int)_owed;
        _owed -= (int)_owed;
        for (int i = 0; i < count && _particles.Count < MaxCount; i++)
            _particles.Add(Start());
    }

    private Particle Start()
    {
        var (place, direction) = StartPlace();
        if (StaysInWorld)
        {
            place = Node.ToWorldPoint(place);
            direction = Vector3.Transform(direction, Node.Rotation);
        }

        return new()
        {
            Place = place,
            Velocity = direction * StartSpeed * Varied(),
            Lifetime = MathF.Max(0.01f, StartLifetime * Varied()),
            Size = StartSize * Varied(),
            Turn = Spin != 0 ? Random(-MathF.PI, MathF.PI) : 0,
            Spin = Random(-Spin, Spin) * MathF.PI / 180,
            Picture = Math.Min((int)Random(0, Pictures), Math.Max(0, Pictures - 1)),
        };
    }

    private (Vector3 Place, Vector3 Direction) StartPlace()
    {
        var (sin, cos) = MathF.SinCos(Random(0, MathF.Tau));
        var around = new Vector3(cos, sin, 0);
        switch (Shape)
        {
            case EmitterShape.Sphere:
                float height = Random(-1, 1);
                var outwards = around * MathF.Sqrt(1 - height * height) + Vector3.UnitZ * height;
                return (outwards * Radius * Random(0, 1), outwards);
            case EmitterShape.Cone:
                var (sinAngle, cosAngle) = MathF.SinCos(Random(0, Angle) * MathF.PI / 180);
                return (around * Radius * MathF.Sqrt(Random(0, 1)), around * sinAngle + Vector3.UnitZ * cosAngle);
            case EmitterShape.Ring:
                return (around * Radius, around);
            case EmitterShape.Box:
                return (new Vector3(Random(-1, 1), Random(-1, 1), Random(-1, 1)) * Radius, Vector3.UnitZ);
            default:
                return (Vector3.Zero, Vector3.UnitZ);
        }
    }

    private float Varied() => 1 + Random(-Variation, Variation);

    private float Random(float least, float most)
    {
        _random ^= _random << 13;
        _random ^= _random >> 17;
        _random ^= _random << 5;
        return least + (most - least) * (_random >> 8) / (1 << 24);
    }

    private struct Particle
    {
        public Vector3 Place;
        public Vector3 Velocity;
        public float Age;
        public float Lifetime;
        public float Size;
        public float Turn;
        public float Spin;
        public int Picture;
    }
}
