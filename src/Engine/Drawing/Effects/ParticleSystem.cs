using System.Numerics;
using Orrin.Framework;

namespace Orrin.Engine.Drawing.Effects;

/// <summary>Where particles begin, around the node and along its +z.</summary>
public enum EmitterShape
{
    Point,
    Sphere,

    /// <summary>From a disc, spreading by an angle.</summary>
    Cone,

    /// <summary>From the edge of a circle outwards.</summary>
    Ring,

    /// <summary>Anywhere in a box, flying along +z.</summary>
    Box,
}

/// <summary>
/// Many small pictures that fly and fade: smoke, sparks, petals, snow. It begins anew whenever its node is shown, and goes by game time.
/// </summary>
public sealed partial class ParticleSystem : Renderer, IEffectPart
{
    private readonly List<Particle> _particles = [];
    private uint _random = 0x9E3779B9;
    private float _owed;
    private bool _burst;

    /// <summary>Seconds in which it gives off particles.</summary>
    public float Duration { get; set; } = 5;

    public bool Loops { get; set; } = true;

    public bool PlaysOnActivation { get; set; } = true;

    /// <summary>Seconds from the start until the first particle.</summary>
    public float Delay { get; set; }

    /// <summary>Particles a second.</summary>
    public float Emission { get; set; } = 10;

    /// <summary>Particles at once at the start of each round.</summary>
    public int Burst { get; set; }

    public int MaxCount { get; set; } = 200;

    public float StartLifetime { get; set; } = 2;

    public float StartSpeed { get; set; } = 1;

    public float StartSize { get; set; } = 0.5f;

    /// <summary>How much the particles differ in lifetime, speed and size: 0.3 means up to 30 % less or more.</summary>
    public float Variation { get; set; } = 0.3f;

    public Color StartColor { get; set; } = Color.White;

    public Color EndColor { get; set; } = new(1, 1, 1, 0);

    /// <summary>Part of the lifetime in which a particle appears.</summary>
    public float FadeIn { get; set; } = 0.1f;

    /// <summary>Size at the end, in start sizes.</summary>
    public float Growth { get; set; } = 1;

    public EmitterShape Shape { get; set; } = EmitterShape.Cone;

    public float Radius { get; set; } = 0.2f;

    /// <summary>Spread of a cone in degrees.</summary>
    public float Angle { get; set; } = 20;

    /// <summary>Metres a second that the fall gains each second.</summary>
    public float Gravity { get; set; }

    /// <summary>Part of the speed that air takes in a second.</summary>
    public float Drag { get; set; }

    /// <summary>Degrees a second, to either side.</summary>
    public float Spin { get; set; }

    /// <summary>Length along the flight for each metre a second; 0 leaves the pictures square to the view.</summary>
    public float Stretch { get; set; }

    /// <summary>The pictures lie on the ground instead of facing the camera.</summary>
    public bool LiesFlat { get; set; }

    /// <summary>No particle gets larger than this part of the screen's height.</summary>
    public float LargestSize { get; set; } = 0.5f;

    /// <summary>Pictures side by side in the texture; each particle keeps one.</summary>
    public int Pictures { get; set; } = 1;

    /// <summary>Particles stay behind when the node moves.</summary>
    public bool StaysInWorld { get; set; }

    /// <summary>Seconds since the start.</summary>
    [NotStored]
    public float Time { get; set; }

    /// <summary>Gives off particles now, or still shows some.</summary>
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
                min = Vector3.Min(min, particle.Place);
                max = Vector3.Max(max, particle.Place);
                margin = MathF.Max(margin, particle.Size * MathF.Max(1, Growth));
            }

            var box = Bounds.FromCorners(min, max);
            if (!StaysInWorld)
                box = box.Transform(Node.WorldMatrix);
            return box with { Extents = box.Extents + new Vector3(margin * WorldSize * (1 + Stretch * StartSpeed)) };
        }
    }

    /// <summary>Goes on where it was stopped; after its end it begins anew.</summary>
    public void Play()
    {
        if (IsEmitting)
            return;
        if (!Loops && Time >= Delay + Duration)
            Time = 0;
        IsEmitting = true;
        _burst = true;
    }

    /// <summary>Gives off no more particles; those on their way fly on.</summary>
    public void Stop() => IsEmitting = false;

    /// <summary>Takes all particles away.</summary>
    public void Clear()
    {
        _particles.Clear();
        _owed = 0;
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
