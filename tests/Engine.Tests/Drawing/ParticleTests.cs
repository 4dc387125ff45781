/*
 * Tests the life of a particle system by stepping the world in frames of 0.02 seconds and reading
 * the particle count and the playing state.
 */
using Orrin.Engine.Drawing.Effects;

namespace Orrin.Engine.Tests.Drawing;

public class ParticleTests : EngineFixture
{
    [Fact]
    public void ShowingTheNodeRestartsTheEffect()
    {
        var system = new Node("sparks").AddComponent<ParticleSystem>();
        (system.Emission, system.MaxCount, system.StartLifetime, system.Variation) = (100, 30, 1, 0);
        Run(0.2);
        // 100 particles a second make about 20 in 0.2 seconds. After 0.7 seconds the limit of 30
        // holds, as none has reached its lifetime yet.
        Assert.InRange(system.ParticleCount, 18, 21);
        Run(0.5);
        Assert.Equal(30, system.ParticleCount);

        system.Node.Active = false;
        Assert.Equal((0, false), (system.ParticleCount, system.IsPlaying));
        system.Node.Active = true;
        Assert.Equal((0, true), (system.Time, system.IsPlaying));
    }

    [Fact]
    public void ABurstIsEmittedOnceAndItsParticlesLiveOut()
    {
        var system = new Node("blow").AddComponent<ParticleSystem>();
        (system.Emission, system.Burst, system.Loops, system.Duration, system.StartLifetime, system.Variation) = (0, 12, false, 0.1f, 1, 0);
        Run(0.5);
        Assert.Equal((12, false, true), (system.ParticleCount, system.IsEmitting, system.IsPlaying));
        // Now 1.2 seconds have passed, more than the emission and the particles' lifetime of one
        // second.
        Run(0.7);
        Assert.False(system.IsPlaying);
        ((IEffectPart)system).Restart();
        Run(0.1);
        Assert.Equal(12, system.ParticleCount);

        // Played after its end, in a frame that is longer than the emission.
        Run(2);
        system.Play();
        World.Step(0.3);
        Assert.Equal(12, system.ParticleCount);
    }

    private void Run(double seconds)
    {
        // The small margin keeps a rounding error in the product from adding a frame.
        for (int frame = 0; frame < seconds * 50 - 0.001; frame++)
            World.Step(0.02);
    }
}
