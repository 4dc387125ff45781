using System.Globalization;
using System.Linq;

namespace Orrin.Packer.Sounds;

/// <summary>Synthesises a sound from its recipe. The same recipe gives the same sound as long as its name stays.</summary>
internal sealed class Synthesizer
{
    private const int Rate = Instruments.Rate;
    private const float MaxPeak = 0.9f;

    /// <summary>The weighted energy of a sound in its loudest part, which gives −16 LUFS. Sounds with high peaks have less.</summary>
    private const double TargetEnergy = 0.0295;
    private const float SilenceLevel = 0.002f;

    /// <summary>The delays of the echoes from the room's walls, in samples, for the left and the right ear.</summary>
    private static readonly int[][] s_wallDelays = [[1687, 1931, 2267, 2671, 3163], [1741, 2011, 2203, 2749, 3049]];

    private static readonly int[][] s_diffusionDelays = [[149, 241, 605, 1051], [163, 263, 577, 1013]];

    private readonly List<float> _left = [];
    private readonly List<float> _right = [];
    private readonly SoundRecipe _recipe;
    private readonly Random _random;
    private double _endSeconds;

    private Synthesizer(SoundRecipe recipe, int seed)
    {
        _recipe = recipe;
        _random = new(seed);
    }

    /// <summary>The channels of the sound: one, or two if it is in a room.</summary>
    /// <exception cref="FormatException">A note or instrument is unknown.</exception>
    public static float[][] Play(SoundRecipe recipe, string name)
    {
        var synthesizer = new Synthesizer(recipe, name.Aggregate(17, static (seed, letter) => unchecked(seed * 31 + letter)));
        foreach (var part in recipe.Parts)
            synthesizer.Play(part);
        return synthesizer.Finish();
    }

    /// <summary>Reads "F#4", or a number of hertz.</summary>
    internal static double PitchOf(string note)
    {
        if (double.TryParse(note, CultureInfo.InvariantCulture, out double hertz) && hertz > 0)
            return hertz;
        int key = note.Length is 2 or 3 ? "C D EF G A B".IndexOf(note[0]) : -1;
        bool isSharp = note.Length == 3 && note[1] == '#';
        if (key < 0 || note[0] == ' ' || !char.IsAsciiDigit(note[^1]) || (note.Length == 3 && !isSharp))
            throw new FormatException($"\"{note}\" is no note; write one as D4 or F#4");
        return 440 * Math.Pow(2, (key + (isSharp ? 1 : 0) - 9) / 12.0 + note[^1] - '4');
    }

    private void Play(SoundPart part)
    {
        var instrument = Instruments.Find(part.Play)
            ?? throw new FormatException($"there is no instrument \"{part.Play}\", only {string.Join(", ", Instruments.Names)}");
        string[] notes = [.. Enumerable.Repeat(part.Notes.Split([' ', '|'], StringSplitOptions.RemoveEmptyEntries), part.Times)
            .SelectMany(static notes => notes)];
        for (int i = 0; i < notes.Length; i++)
        {
            if (notes[i] is "." or "-")
                continue;
            int beats = 1 + notes.Skip(i + 1).TakeWhile(static note => note == ".").Count();
            foreach (string note in notes[i].Split('+'))
                Add(instrument(new(PitchOf(note), beats * _recipe.Beat, part.Slide, _random)), part.At + i * _recipe.Beat, part);
        }

        _endSeconds = Math.Max(_endSeconds, part.At + notes.Length * _recipe.Beat);
    }

    private void Add(float[] samples, double at, SoundPart part)
    {
        int start = (int)(at * Rate);
        while (_left.Count < start + samples.Length)
        {
            _left.Add(0);
            _right.Add(0);
        }

        float left = part.Volume * Math.Min(1, 1 - part.Side), right = part.Volume * Math.Min(1, 1 + part.Side);
        for (int i = 0; i < samples.Length; i++)
        {
            _left[start + i] += samples[i] * left;
            _right[start + i] += samples[i] * right;
        }
    }

    private float[][] Finish()
    {
        float[][] channels = _recipe.Room > 0 ? [AddEchoes(_left, 0), AddEchoes(_right, 1)] : [[.. _left]];
        foreach (float[] channel in channels)
            RemoveOffset(channel);
        channels = _recipe.Loops ? [.. channels.Select(FoldEnd)] : CutSilence(channels);
        float peak = channels.Max(static channel => channel.Length == 0 ? 0 : channel.Max(MathF.Abs));
        double loudness = LoudnessOf(channels);
        float gain = peak > 0 ? (float)Math.Min(MaxPeak / peak, Math.Sqrt(TargetEnergy / loudness)) : 0;
        foreach (float[] channel in channels)
            for (int i = 0; i < channel.Length; i++)
                channel[i] *= gain;
        return channels;
    }

    /// <summary>
    /// The energy of the loudest 0.4 seconds, weighted as in ITU-R BS.1770: low tones count less, high ones more. One channel is heard on
    /// both sides.
    /// </summary>
    internal static double LoudnessOf(float[][] channels)
    {
        const int Window = Rate * 2 / 5;
        double[] energy = new double[channels[0].Length];
        foreach (float[] channel in channels)
        {
            double[] heard = Filter(Filter([.. channel], (1.5351, -2.6917, 1.1984), (-1.6907, 0.7325)), (1, -2, 1), (-1.9900, 0.9901));
            for (int i = 0; i < energy.Length; i++)
                energy[i] += heard[i] * heard[i] * (channels.Length == 1 ? 2 : 1);
        }

        double sum = 0, max = 0;
        for (int i = 0; i < energy.Length; i++)
        {
            sum += energy[i] - (i < Window ? 0 : energy[i - Window]);
            max = Math.Max(max, sum / Window);
        }

        return max;
    }

    private static double[] Filter(double[] samples, (double Now, double Last, double Before) from, (double Last, double Before) back)
    {
        var (last, before, lastOut, beforeOut) = (0.0, 0.0, 0.0, 0.0);
        for (int i = 0; i < samples.Length; i++)
        {
            double sample = samples[i];
            samples[i] = (from.Now * sample) + (from.Last * last) + (from.Before * before)
                - (back.Last * lastOut) - (back.Before * beforeOut);
            (before, last, beforeOut, lastOut) = (last, sample, lastOut, samples[i]);
        }

        return samples;
    }

    /// <summary>Adds echoes between the walls, which lose high frequencies each time.</summary>
    private float[] AddEchoes(List<float> dry, int ear)
    {
        float[] wet = new float[dry.Count + Rate * 3 / 2];
        foreach (int delay in s_wallDelays[ear])
        {
            float[] echo = new float[wet.Length];
            float filtered = 0;
            for (int i = delay; i < wet.Length; i++)
            {
                filtered += 0.45f * (echo[i - delay] - filtered);
                echo[i] = (i - delay < dry.Count ? dry[i - delay] : 0) + filtered * 0.86f;
                wet[i] += echo[i] * _recipe.Room / s_wallDelays[ear].Length;
            }
        }

        foreach (int delay in s_diffusionDelays[ear])
            Diffuse(wet, delay);
        for (int i = 0; i < dry.Count; i++)
            wet[i] += dry[i];
        return wet;
    }

    /// <summary>An all-pass filter that turns each echo into many, so that a knock in a room doesn't rattle.</summary>
    private static void Diffuse(float[] samples, int delay)
    {
        float[] line = new float[delay];
        for (int i = 0; i < samples.Length; i++)
        {
            float old = line[i % delay], next = samples[i] + (old * 0.6f);
            line[i % delay] = next;
            samples[i] = old - (next * 0.6f);
        }
    }

    /// <summary>Removes frequencies that are too low to be heard but move the loudspeaker's membrane.</summary>
    private static void RemoveOffset(float[] samples)
    {
        float last = 0, level = 0;
        for (int i = 0; i < samples.Length; i++)
        {
            level = samples[i] - last + 0.997f * level;
            last = samples[i];
            samples[i] = level;
        }
    }

    private static float[][] CutSilence(float[][] channels)
    {
        int end = channels.Max(static channel => Array.FindLastIndex(channel, static sample => MathF.Abs(sample) > SilenceLevel)) + 1;
        return [.. channels.Select(channel => channel[..Math.Max(end, 1)])];
    }

    /// <summary>Mixes what sounds after the end into the beginning, where the next repetition plays it.</summary>
    private float[] FoldEnd(float[] samples)
    {
        float[] round = new float[(int)(_endSeconds * Rate)];
        for (int i = 0; i < samples.Length; i++)
            round[i % round.Length] += samples[i];
        return round;
    }
}
