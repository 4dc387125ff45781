/*
 * Checks which sounds get a voice and what the mixer writes for them. Add creates a playing
 * source, Tone a clip of constant samples, and Mix pulls buffers as an audio device would. With
 * HasOutput set, the tests advance playback by mixing; without it, sounds run out with the time of
 * World.Step. Since a tone is constantly 1, the samples in the buffer show the volume directly.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Sound;
using Orrin.Framework.Tests;

namespace Orrin.Engine.Tests.Sound;

public class SoundTests : EngineFixture
{
    /// <summary>
    /// Left and right samples alternate, so this is 480 of each, and the last two entries are the
    /// newest left and right.
    /// </summary>
    private readonly float[] _buffer = new float[960];
    private readonly Node _listener;

    public SoundTests()
    {
        _listener = new("ears");
        _listener.AddComponent<AudioListener>();
    }

    [Fact]
    public void SoundsEndOrLoopAndRestartWhenActivated()
    {
        World.Sound.HasOutput = true;
        var single = Add(Tone(0.015));
        var looping = Add(Tone(0.015));
        looping.Loops = true;
        // Add has already started the sound, so it is played again after Loops was set.
        looping.Play();
        Assert.True(single.IsPlaying);
        Mix(2);
        Assert.Equal((false, true), (single.IsPlaying, looping.IsPlaying));
        // Activating the node again restarts a sound that had come to its end.
        single.Node.Active = false;
        single.Node.Active = true;
        Assert.True(single.IsPlaying);
        looping.Node.Destroy();
        Mix(1);
        Assert.Equal(1, World.Sound.PlayingCount);
        single.Clip = null;
        Assert.False(single.IsPlaying);
    }

    /// <summary>
    /// At distance 6 the level is 0.5 × 2/6 × (10 - 6)/(10 - 2) = 0.083, and at MaxDistance it is
    /// zero. To the side the power stays that of the centre: 0.165² + 0.688² is about 0.5² + 0.5².
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0.5f, 0.5f)]
    [InlineData(2, 0, 0.165f, 0.688f)]
    [InlineData(-2, 0, 0.688f, 0.165f)]
    [InlineData(0, 6, 0.083f, 0.083f)]
    [InlineData(0, 10, 0, 0)]
    public void SpatialSoundsHaveAPositionAroundTheListener(float right, float forward, float leftEar, float rightEar)
    {
        var source = Add(Tone(1));
        (source.Volume, source.IsSpatial, source.MinDistance, source.MaxDistance) = (0.5f, true, 2, 10);
        _listener.EulerAngles = new(0, 90, 0);
        // The listener is turned by 90 degrees, so its forward is +X and its right is -Z.
        source.Node.Position = new(forward, 0, -right);
        World.Step(0.01);
        Mix(2);
        Assert.Equal(leftEar, _buffer[^2], 3);
        Assert.Equal(rightEar, _buffer[^1], 3);
    }

    [Fact]
    public void TheLastEnabledListenerIsActive()
    {
        var other = new Node("other").AddComponent<AudioListener>();
        Assert.Same(other, AudioListener.Active);
        // The listener enabled before it takes over again.
        other.Enabled = false;
        Assert.Same(_listener, AudioListener.Active!.Node);
    }

    [Fact]
    public void WithAllVoicesInUseTheQuietestIsReplacedAndLoopsWait()
    {
        // The volumes rise with the index, so sources[0] is the quietest and the first to be
        // replaced. A sound of 0.1 is below them all and gets no voice.
        var sources = Enumerable.Range(0, Mixer.MaxSounds).Select(i => Add(Tone(9), 0.5f + i * 0.001f)).ToList();
        Assert.False(Add(Tone(9), 0.1f).IsPlaying);
        Assert.True(Add(Tone(9), 0.9f).IsPlaying);
        Assert.False(sources[0].IsPlaying);
        Assert.Equal(Mixer.MaxSounds, World.Sound.PlayingCount);

        var wind = new Node("wind").AddComponent<AudioSource>();
        (wind.Loops, wind.Volume, wind.Clip) = (true, 0.1f, Tone(1));
        // No voice is free and the wind is too quiet to take one, but as a loop it keeps waiting
        // and starts in a frame after another sound stops.
        wind.Play();
        sources[5].Stop();
        World.Step(0.01);
        Assert.Equal(Mixer.MaxSounds, World.Sound.PlayingCount);
        Assert.True(wind.IsPlaying);

        Assert.True(Add(Tone(9), 0.9f).IsPlaying); // replaces the wind
        // The replaced loop went back to waiting and fills this gap, which brings the count up to
        // the maximum again.
        sources[6].Stop();
        World.Step(0.01);
        Assert.Equal(Mixer.MaxSounds, World.Sound.PlayingCount);
    }

    [Fact]
    public void NoSoundIsStoppedForOneThatHasNoVoice()
    {
        for (int i = 0; i < Mixer.MaxSounds; i++)
            Add(Tone(9), 0.5f);

        // Stopped sounds keep their voices until they have faded out.
        while (Add(Tone(9), 0.9f).IsPlaying)
            Assert.Equal(Mixer.MaxSounds, World.Sound.PlayingCount);
        Assert.Equal(Mixer.MaxSounds, World.Sound.PlayingCount);
    }

    [Fact]
    public void SoundsKeepTheirDurationWithoutOutput()
    {
        var source = Add(Tone(0.5));
        // No output is set, so only the frame time counts: still playing at 0.4 s of 0.5 s, over
        // at 0.6 s.
        World.Step(0.4);
        Assert.True(source.IsPlaying);
        World.Step(0.2);
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void LimitsLoudSoundsWithoutClipping()
    {
        for (int i = 0; i < 20; i++)
            Add(Tone(1));
        Mix(2);
        Assert.InRange(_buffer[^1], 0.9f, 1);
    }

    [Fact]
    public void SimultaneousEqualSoundsArePlayedOnce()
    {
        var blow = Tone(1);
        // Both use the same clip object at the same moment. The second is refused although
        // slightly louder, while one at 0.9 takes the place of the first. After 0.1 s the clip may
        // sound again next to it.
        var (near, other) = (Add(blow, 0.5f), Add(blow, 0.51f));
        Assert.Equal((true, false), (near.IsPlaying, other.IsPlaying));
        Assert.True(Add(blow, 0.9f).IsPlaying);
        Assert.False(near.IsPlaying);
        World.Step(0.1);
        Assert.True(Add(blow, 0.2f).IsPlaying);
        Assert.Equal(2, World.Sound.PlayingCount);
    }

    [Fact]
    public void ResamplingKeepsLengthAndPitch()
    {
        // One second of 440 Hz has 880 zero crossings, which a wrong pitch or length would change.
        var clip = new AudioClip("a", [.. Enumerable.Range(0, 22050).Select(i => MathF.Sin(i * 440 * MathF.Tau / 22050))], 1, 22050);
        Assert.Equal(1, clip.Seconds, 3);
        World.Sound.HasOutput = true;
        Add(clip);
        int crossings = 0;
        for (int i = 0; i < 100; i++)
        {
            Mix(1);
            // Compares left samples within a buffer only. A crossing between two buffers is
            // missed, so the count may be slightly under 880.
            for (int sample = 2; sample < _buffer.Length; sample += 2)
                crossings += _buffer[sample - 2] < 0 != _buffer[sample] < 0 ? 1 : 0;
        }

        Assert.InRange(crossings, 860, 882);
    }

    [Fact]
    public void MixingAndMovingSourcesAllocateNothing()
    {
        World.Sound.HasOutput = true;
        for (int i = 0; i < 30; i++)
            Add(Tone(9)).IsSpatial = true;
        // Moves the listener each frame so that the spatial levels change during the measurement.
        Assert.Equal(0, Allocations.MinPerRound(Run));

        void Run()
        {
            for (int i = 0; i < 20; i++)
            {
                _listener.Position += Vector3.UnitX;
                World.Step(0.01);
                Mix(1);
            }
        }
    }

    /// <summary>
    /// Makes a new clip on each call, which keeps tones apart from the rule for simultaneous equal
    /// sounds.
    /// </summary>
    private static AudioClip Tone(double seconds) => new("tone", [.. Enumerable.Repeat(1f, (int)(seconds * Mixer.SampleRate))]);

    [Fact]
    public void MusicFadesSlowly()
    {
        World.Sound.HasOutput = true;
        var music = Add(Tone(1));
        (music.Loops, music.FadeSeconds) = (true, 0.3f);
        Mix(1);
        float loud = _buffer.Max();
        music.Volume = 0;
        World.Step(0.01);
        Mix(1);
        // With a fade of 0.3 s, one buffer after the volume became 0 the music must still have at
        // least 70 % of its level. After 40 more it is nearly silent.
        Assert.InRange(_buffer.Max(), loud * 0.7f, loud);
        Mix(40);
        Assert.InRange(_buffer.Max(), 0, loud * 0.02f);
    }

    private static AudioSource Add(AudioClip clip, float volume = 1)
    {
        var source = new Node("source").AddComponent<AudioSource>();
        (source.Clip, source.Volume) = (clip, volume);
        source.Play();
        return source;
    }

    /// <summary>
    /// Each call overwrites the buffer, so tests see only the last one.
    /// </summary>
    private void Mix(int times)
    {
        for (int i = 0; i < times; i++)
            World.Sound.Mix(_buffer);
    }
}
