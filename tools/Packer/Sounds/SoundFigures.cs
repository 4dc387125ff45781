/*
 * Synthesises the sounds of each recipe file in the project and prints one row of figures for
 * each. Print reads the files in order of their names, and Describe turns the finished channels
 * into a row. Nothing is stored, so each run computes all sounds anew.
 */
using System.IO;
using System.Linq;
using Orrin.Packer.Importers;

namespace Orrin.Packer.Sounds;

/// <summary>Prints a table of all sounds with their length, loudness and peak, for balancing their volumes.</summary>
internal static class SoundFigures
{
    public static void Print(string project, TextWriter output)
    {
        output.WriteLine($"{"sound",-32}{"seconds",8}{"loudness",10}{"peak dB",9}");
        foreach (string file in Directory.GetFiles(Path.Combine(project, SoundImporter.Folder), "*.json").Order())
        {
            string folder = Path.GetFileNameWithoutExtension(file);
            // Synthesis runs in parallel, but AsOrdered keeps the rows in the order of the
            // recipes. The key alone, without the folder, seeds the sound's randomness.
            foreach (string line in SoundImporter.Parse(File.ReadAllText(file)).AsParallel().AsOrdered()
                .Select(entry => Describe($"{folder}/{entry.Key}", Synthesizer.Play(entry.Value, entry.Key))))
                output.WriteLine(line);
        }
    }

    /// <summary>
    /// Both figures are in decibels, where full scale is 0: a peak of 0.9 gives 20 * log10(0.9),
    /// about -0.9.
    /// </summary>
    private static string Describe(string name, float[][] channels)
    {
        // LUFS are 0.7 dB below the weighted energy.
        double loudness = (10 * Math.Log10(Synthesizer.LoudnessOf(channels))) - 0.7,
            peak = 20 * Math.Log10(channels.Max(static channel => channel.Max(MathF.Abs)));
        return FormattableString.Invariant(
            $"{name,-32}{(double)channels[0].Length / Instruments.Rate,8:0.00}{loudness,10:0.0}{peak,9:0.0}");
    }
}
