namespace Orrin.Engine.Sound;

/// <summary>Converts sounds to the mixer's sample rate. A sound can be passed in several blocks, one after the other.</summary>
internal sealed class Resampler(int channels, int rate)
{
    private readonly double _step = rate / (double)Mixer.SampleRate;
    private readonly float[] _lastSamples = new float[channels];

    /// <summary>
    /// The position of the next output sample among the input samples. The last sample of the previous block has position 0.
    /// </summary>
    private double _position = 1;

    public static float[] Convert(float[] samples, int channels, int rate)
    {
        if (rate == Mixer.SampleRate)
            return samples;
        var resampler = new Resampler(channels, rate);
        float[] result = new float[resampler.OutputCountOf(samples.Length)];
        resampler.Resample(samples, result);
        return result;
    }

    public int OutputCountOf(int samples) =>
        _step == 1 ? samples : Math.Max(0, (int)Math.Ceiling((samples / channels - _position) / _step)) * channels;

    public void Resample(ReadOnlySpan<float> input, Span<float> output)
    {
        if (_step == 1)
        {
            input.CopyTo(output);
            return;
        }

        int frames = input.Length / channels;
        for (int i = 0; i < output.Length; i += channels)
        {
            int index = (int)_position;
            float fraction = (float)(_position - index);
            for (int channel = 0; channel < channels; channel++)
            {
                float previous = index == 0 ? _lastSamples[channel] : input[(index - 1) * channels + channel];
                float next = input[Math.Min(index, frames - 1) * channels + channel];
                output[i + channel] = previous + (next - previous) * fraction;
            }

            _position += _step;
        }

        _position -= frames;
        if (frames > 0)
            input[^channels..].CopyTo(_lastSamples);
    }
}
