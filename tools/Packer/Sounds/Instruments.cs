namespace Orrin.Packer.Sounds;

/// <param name="Pitch">Hertz.</param>
/// <param name="Seconds">How long it is held. Some instruments ring on, and those that are struck always ring for the same time.</param>
/// <param name="Slide">How many semitones the pitch rises. Drum, pad, wind, drops and embers ignore it.</param>
internal readonly record struct Note(double Pitch, double Seconds, float Slide, Random Random)
{
    /// <summary>The pitch after a part of the slide: 0 is its start, 1 its end.</summary>
    public double PitchAt(double part) => Slide == 0 ? Pitch : Pitch * Math.Pow(2, Slide * Math.Min(1, part) / 12);
}

/// <summary>The instruments for recipes. Each returns the samples of one note.</summary>
internal static class Instruments
{
    public const int Rate = 48000;

    private static readonly Dictionary<string, Func<Note, float[]>> s_all = new()
    {
        ["zither"] = Zither,
        ["bell"] = note => Struck(note, 3.5, (1, 0.5, 1), (2, 0.3, 0.8), (2.76, 0.22, 0.55), (5.4, 0.12, 0.3), (8.93, 0.05, 0.15)),
        ["chime"] = note => Struck(note, 1.6, (1, 0.6, 1), (2.76, 0.25, 0.4), (5.4, 0.12, 0.2)),
        ["wood"] = note => Struck(note, 0.09, (1, 0.8, 1), (2.57, 0.4, 0.5), (4.95, 0.15, 0.3)),
        ["blade"] = note => Struck(note, 0.7, (1, 0.3, 0.8), (1.51, 0.3, 1), (2.33, 0.25, 0.7), (3.87, 0.2, 0.5), (5.13, 0.15, 0.4)),
        ["drum"] = Drum,
        ["flute"] = Flute,
        ["pad"] = Pad,
        ["throat"] = Throat,
        ["air"] = note => Noise(note, 1.2, static part => Math.Pow(Math.Sin(Math.PI * part), 2)),
        ["wind"] = Wind,
        ["grit"] = Grit,
        ["drops"] = Drops,
        ["embers"] = Embers,
    };

    public static IEnumerable<string> Names => s_all.Keys;

    public static Func<Note, float[]>? Find(string name) => s_all.GetValueOrDefault(name);

    private static float[] Make(double seconds, Func<double, double> sampleAt)
    {
        float[] samples = new float[(int)(seconds * Rate)];
        for (int i = 0; i < samples.Length; i++)
            samples[i] = (float)sampleAt(i / (double)Rate);
        return samples;
    }

    /// <summary>Rises from and falls to silence, so that nothing clicks.</summary>
    private static double Envelope(double time, double length, double rise, double fall) =>
        Math.Clamp(Math.Min(time / rise, (length - time) / fall), 0, 1);

    /// <summary>A plucked string (Karplus-Strong synthesis): a burst of noise circulates, and loses its high frequencies.</summary>
    private static float[] Zither(Note note)
    {
        // High notes circulate more often, and would lose their high frequencies too soon.
        double sharpness = Math.Min(0.97, 0.72 + note.Pitch / 4000), delayOfLoss = (1 - sharpness) / sharpness;
        double length = note.Seconds + 1.8, loss = Math.Pow(0.001, 1 / (note.Pitch * 4)), soft = 0;

        // A finger plucks softer than a nail: high partials are weaker.
        double touch = 1 - Math.Exp(-Math.Tau * Math.Max(1200, note.Pitch * 5) / Rate), first = 0, burst = 0;
        double[] delayLine = new double[(int)(Rate / note.Pitch * 4)];
        int index = 0;
        return Make(length, time =>
        {
            // Vibrato, as by a finger on the string.
            double pitch = note.PitchAt(time / note.Seconds) * (1 + 0.002 * Math.Sin(time * 33) * Math.Min(1, time * 1.5));
            double delay = Rate / pitch - delayOfLoss, fraction = delay - Math.Floor(delay);
            int start = index - (int)delay + delayLine.Length;
            double delayed = delayLine[start % delayLine.Length] * (1 - fraction) + delayLine[(start - 1) % delayLine.Length] * fraction;
            soft += sharpness * (delayed - soft);
            first += touch * ((time < 1 / note.Pitch ? note.Random.NextDouble() * 2 - 1 : 0) - first);
            burst += touch * (first - burst);
            delayLine[index] = soft * loss + burst;
            double sample = delayLine[index];
            index = (index + 1) % delayLine.Length;
            return sample * 4 * Envelope(time, length, 0.002, 0.4);
        });
    }

    /// <summary>Something hard that is struck: partials, each with its strength and its share of the time to ring.</summary>
    private static float[] Struck(Note note, double ring, params (double Ratio, double Strength, double Ring)[] partials)
    {
        double length = ring * 1.6, turns = 0;
        return Make(length, time =>
        {
            double sum = 0;
            turns += note.PitchAt(time / ring) / Rate;
            foreach (var (ratio, strength, share) in partials)
                if (note.Pitch * ratio < Rate * 0.45)
                    sum += strength * Math.Sin(Math.Tau * turns * ratio) * Math.Exp(-time * 4.5 / (ring * share));
            return sum * 0.7 * Envelope(time, length, 0.0008, 0.02);
        });
    }

    private static float[] Drum(Note note)
    {
        double phase = 0, skin = 0;
        return Make(0.5, time =>
        {
            phase += note.Pitch * (1 + 2.5 * Math.Exp(-time * 45)) / Rate;
            skin += 0.25 * (note.Random.NextDouble() * 2 - 1 - skin);
            return (Math.Sin(Math.Tau * phase) * Math.Exp(-time * 11) + skin * Math.Exp(-time * 60)) * Envelope(time, 0.5, 0.001, 0.05);
        });
    }

    private static float[] Flute(Note note)
    {
        double length = note.Seconds + 0.15, phase = 0, breath = 0;
        return Make(length, time =>
        {
            double trill = 1 + 0.006 * Math.Sin(time * 31) * Math.Clamp(time * 2 - 0.4, 0, 1), scoop = 1 - 0.02 * Math.Exp(-time * 25);
            phase += note.PitchAt(time / note.Seconds) * trill * scoop / Rate;
            breath += 0.35 * (note.Random.NextDouble() * 2 - 1 - breath);
            double tone = Math.Sin(Math.Tau * phase) + 0.28 * Math.Sin(2 * Math.Tau * phase) + 0.1 * Math.Sin(3 * Math.Tau * phase);
            return (tone + breath * 0.12) * 0.5 * Math.Pow(Envelope(time, length, 0.09, 0.2), 1.5);
        });
    }

    /// <summary>Soft voices that lie below a melody.</summary>
    private static float[] Pad(Note note)
    {
        double length = note.Seconds + 1.2;
        return Make(length, time =>
        {
            double sum = 0;
            for (int voice = -1; voice <= 1; voice++)
                sum += Math.Sin(Math.Tau * note.Pitch * (1 + voice * 0.0025) * time + voice)
                    + 0.2 * Math.Sin(2 * Math.Tau * note.Pitch * (1 - voice * 0.002) * time);
            return sum * 0.2 * Math.Pow(Envelope(time, length, 0.9, 1.3), 2);
        });
    }

    /// <summary>A voice without words, of people and animals: a rough tone through the shape of an open mouth.</summary>
    private static float[] Throat(Note note)
    {
        double phase = 0, tremble = 0;
        var (low, high, breath) = (new BandPass(), new BandPass(), new BandPass());
        return Make(note.Seconds, time =>
        {
            // The noise that makes the pitch tremble is filtered at 30 hertz: white noise would even itself out within one wave.
            tremble += 0.004 * ((note.Random.NextDouble() * 2) - 1 - tremble);
            double part = time / note.Seconds, pitch = note.PitchAt(part) * (1 + (0.6 * tremble));
            phase = (phase + pitch / Rate) % 1;
            double cords = 1 - 2 * phase, air = note.Random.NextDouble() * 2 - 1;
            double mouth = low.Pass(cords, 550 + pitch, 0.25) + 0.6 * high.Pass(cords, 1200 + 1.5 * pitch, 0.2)
                + 0.25 * breath.Pass(air, 2500, 0.8);
            return mouth * 1.3 * Envelope(time, note.Seconds, 0.02, note.Seconds * 0.6);
        });
    }

    private static float[] Noise(Note note, double width, Func<double, double> loudness)
    {
        var band = new BandPass();
        return Make(note.Seconds, time =>
        {
            double part = time / note.Seconds;
            return band.Pass(note.Random.NextDouble() * 2 - 1, note.PitchAt(part), width) * 1.8 * loudness(part);
        });
    }

    /// <summary>Air that never rests. Its gusts are as strong at the end of the note as at the beginning, so that it can loop.</summary>
    private static float[] Wind(Note note)
    {
        var band = new BandPass();
        return Make(note.Seconds, time =>
        {
            double turn = Math.Tau * time / note.Seconds;
            double gust = 0.5 + 0.3 * Math.Sin(turn * 2 + 1) + 0.2 * Math.Sin(turn * 5);
            return band.Pass(note.Random.NextDouble() * 2 - 1, note.Pitch * (0.6 + 0.8 * gust), 0.7) * (0.35 + gust);
        });
    }

    /// <summary>Many small crackles: grass, gravel, a crowd of leaves.</summary>
    private static float[] Grit(Note note)
    {
        var band = new BandPass();
        double grain = 0;
        return Make(note.Seconds, time =>
        {
            double part = time / note.Seconds;
            grain = note.Random.NextDouble() < 0.006 ? note.Random.NextDouble() : grain * 0.985;
            return band.Pass((note.Random.NextDouble() * 2 - 1) * grain, note.PitchAt(part), 1) * 5 * Math.Exp(-part * 3) * Envelope(time,
                note.Seconds, 0.004, 0.02);
        });
    }

    /// <summary>Water: bubbles whose pitch rises.</summary>
    private static float[] Drops(Note note)
    {
        float[] samples = new float[(int)(note.Seconds * Rate)];
        int count = Math.Max(2, (int)(note.Seconds * 60));
        for (int drop = 0; drop < count; drop++)
        {
            double pitch = note.Pitch * (0.6 + note.Random.NextDouble() * 1.6), strength = note.Random.NextDouble() * 0.35;
            int start = note.Random.Next(samples.Length);
            for (int i = 0; i < Rate / 20; i++)
            {
                double time = i / (double)Rate;
                samples[(start + i) % samples.Length] +=
                    (float)(strength * Math.Sin(Math.Tau * pitch * time * (1 + 6 * time)) * Math.Exp(-time * 90) * Math.Min(1, time * 800));
            }
        }

        return samples;
    }

    /// <summary>Wood that bursts in a fire: many faint snaps and a few loud ones.</summary>
    private static float[] Embers(Note note)
    {
        float[] samples = new float[(int)(note.Seconds * Rate)];
        int count = Math.Max(1, (int)(note.Seconds * 25));
        for (int snap = 0; snap < count; snap++)
        {
            double pitch = note.Pitch * Math.Pow(4, note.Random.NextDouble() - 0.5), strength = Math.Pow(note.Random.NextDouble(), 3);
            double decay = 150 + (900 * note.Random.NextDouble());
            int start = note.Random.Next(samples.Length);
            var band = new BandPass();
            for (int i = 0; i < Rate / 20; i++)
            {
                double time = i / (double)Rate;
                samples[(start + i) % samples.Length] +=
                    (float)(strength * band.Pass((note.Random.NextDouble() * 2) - 1, pitch, 0.8) * Math.Exp(-time * decay));
            }
        }

        return samples;
    }

    private sealed class BandPass
    {
        private double _low, _band;

        public double Pass(double sample, double pitch, double width)
        {
            double speed = 2 * Math.Sin(Math.PI * Math.Min(pitch, Rate / 7.0) / Rate);
            _low += speed * _band;
            _band += speed * (sample - _low - width * _band);
            return _band * Math.Sqrt(width);
        }
    }
}
