namespace Orrin.Engine.Sound;

/// <summary>Brings sounds of any rate to the mixer's. Pieces of one sound may come one after the other.</summary>
internal sealed class Resampler(int channels, int rate)
{
    private readonly double _step = rate / (double)Mixer.Rate;
    private readonly float[] _last = new float[channels];

    /// <summary>Of the next sample, counted from the last one of the piece before.</summary>
    private double _place = 1;

    public static float[] Convert(float[] samples, int channels, int rate)
    {
        if (rate == Mixer.Rate)
            return samples;
        var resampler = new Resampler(channels, rate);
        float[] result = new float[resampler.CountOf(samples.Length)];
        resampler.Read(samples, result);
        return result;
    }

    /// <summary>How many samples come out of so many.</summary>
    public int CountOf(int samples) =>
        _step == 1 ? samples : Math.Max(0, (int)Math.Ceiling((samples / channels + 1 - _place) / _step)) * channels;

    public void Read(ReadOnlySpan<float> from, Span<float> to)
    {
        if (_step == 1)
        {
            from.CopyTo(to);
            return;
        }

        int frames = from.Length / channels;
        for (int i = 0; i < to.Length; i += channels)
        {
            int whole = (int)_place;
            float part = (float)(_place - whole);
            for (int channel = 0; channel < channels; channel++)
            {
                float left = whole == 0 ? _last[channel] : from[(whole - 1) * channels + channel];
                float right = from[Math.Min(whole, frames - 1) * channels + channel];
                to[i + channel] = left + (right - left) * part;
            }

            _place += _step;
        }

        _place -= frames;
        if (frames > 0)
            from[^channels..].CopyTo(_last);
    }
}
