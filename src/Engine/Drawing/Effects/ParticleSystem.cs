using System.Numerics;
using Orrin.Framework;

namespace Orrin.Engine.Drawing.Effects;

/// <summary>The shape in which particles start, around the node's z axis.</summary>
public enum EmitterShape
{
    Point,
    Sphere,

    /// <summary>From a disc, spreading by an angle.</summary>
    Cone,

    /// <summary>From the edge of a circle outwards.</summary>
    Ring,

    /// <summary>Anywhere in a box, flying along the z axis.</summary>
    Box,
}

/// <summary>
/// Emits small pictures that fly and fade: smoke, sparks, petals, snow. It runs in game time. By default it restarts whenever its
/// node is shown.
/// </summary>
public sealed partial class ParticleSystem : Renderer, IEffectPart
{
    private readonly List<Particle> _particles = [];
    private uint _random = 0x9E3779B9;
    private float _pendingParticles;
    private bool _isBurstDue;

    /// <summary>Seconds of emission in each loop.</summary>
    public float Duration { get; set; } = 5;

    public bool Loops { get; set; } = true;

    public bool PlaysOnActivation { get; set; } = true;

    /// <summary>Seconds until the emission begins.</summary>
    public float Delay { get; set; }

    /// <summary>Particles a second.</summary>
    public float Emission { get; set; } = 10;

    /// <summary>Particles emitted at once at the start of each loop, and when <see cref="Play"/> resumes the emission.</summary>
    public int Burst { get; set; }

    public int MaxCount { get; set; } = 200;

    public float StartLifetime { get; set; } = 2;

    public float StartSpeed { get; set; } = 1;

    public float StartSize { get; set; } = 0.5f;

    /// <summary>How much the particles differ in lifetime, speed and size: 0.3 means up to 30 % less or more.</summary>
    public float Variation { get; set; } = 0.3f;

    public Color StartColor { get; set; } = Color.White;

    public Color EndColor { get; set; } = new(1, 1, 1, 0);

    /// <summary>The part of its lifetime in which a particle fades in.</summary>
    public float FadeIn { get; set; } = 0.1f;

    /// <summary>The size at the end, relative to the start.</summary>
    public float Growth { get; set; } = 1;

    public EmitterShape Shape { get; set; } = EmitterShape.Cone;

    public float Radius { get; set; } = 0.2f;

    /// <summary>Half a cone's angle, in degrees.</summary>
    public float Angle { get; set; } = 20;

    /// <summary>Downward acceleration, in the unit of <see cref="StartSpeed"/> per second.</summary>
    public float Gravity { get; set; }

    /// <summary>The part of its speed that a particle loses in a second, at most 0.99.</summary>
    public float Drag { get; set; }

    /// <summary>The highest rotation speed in degrees a second, in either direction.</summary>
    public float Spin { get; set; }

    /// <summary>Stretches particles along their flight to the length size × (1 + <see cref="Stretch"/> × speed).</summary>
    public float Stretch { get; set; }

    /// <summary>Particles lie horizontally instead of facing the camera, unless they are stretched.</summary>
    public bool LiesFlat { get; set; }

    /// <summary>The maximum width of a particle, as a part of the picture's height. Orthographic cameras ignore it.</summary>
    public float LargestSize { get; set; } = 0.5f;

    /// <summary>The number of pictures side by side in the texture. Each particle shows one of them.</summary>
    public int Pictures { get; set; } = 1;

    /// <summary>Particles stay behind when the node moves.</summary>
    public bool StaysInWorld { get; set; }

    /// <summary>Seconds that it has played since the start.</summary>
    [NotStored]
    public float Time { get; set; }

    /// <summary>Stays true after the emission until the last particle is gone.</summary>
    public bool IsPlaying => IsEmitting || _particles.Count > 0;

    public bool IsEmitting { get; private set; }

    public int ParticleCount => _particles.Count;

    public override Bounds Bounds
    {
        get
        {
            if (_particles.Count == 0)
                return new(Node.Position, default);
            Vector3 min = new(float.MaxValue), max = new(float.MinValue);
            float margin = 0;
            foreach (ref readonly var particle in Particles)
            {
                min = Vector3.Min(min, particle.Position);
                max = Vector3.Max(max, particle.Position);
                margin = MathF.Max(margin, particle.Size * MathF.Max(1, Growth));
            }

            var box = Bounds.FromCorners(min, max);
            if (!StaysInWorld)
                box = box.Transform(Node.WorldMatrix);
            return box with { Extents = box.Extents + new Vector3(margin * WorldSize * (1 + Stretch * StartSpeed)) };
        }
    }

    /// <summary>Resumes the emission, or restarts it after its end.</summary>
    public void Play()
    {
        if (IsEmitting)
            return;
        if (!Loops && Time >= Delay + Duration)
            Time = 0;
        IsEmitting = true;
        _isBurstDue = true;
    }

    /// <summary>Ends the emission. Existing particles live on.</summary>
    public void Stop() => IsEmitting = false;

    /// <summary>Removes all particles.</summary>
    public void Clear()
    {
        _particles.Clear();
        _pendingParticles = 0;
    }

    public void Restart()
    {
        Stop();
        Clear();
        Time = 0;
        Play();
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        if (PlaysOnActivation)
            Restart();
    }

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        Stop();
        Clear();
    }

    protected internal override void OnFrame()
    {
        float seconds = (float)World.Clock.FrameTime;
        if (!IsPlaying || seconds <= 0)
            return;
        Move(seconds);
        Time += seconds;
        if (IsEmitting && Time >= Delay)
            Emit(seconds);
    }
}
