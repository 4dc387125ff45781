using System.Globalization;
using System.Linq;
using Orrin.Engine.Animation;

namespace Orrin.Packer.Movement;

/// <summary>
/// The calls that a clip makes, as they are written beside it: a frame, the method, and where needed a whole number, a float and a text.
/// </summary>
public static class ClipEvents
{
    public static List<ClipEvent> Read(string text, string file, AnimationClip clip)
    {
        var events = new List<ClipEvent>();
        int number = 0;
        foreach (string line in text.Split('\n'))
        {
            number++;
            string[] words = line.Split('#')[0].Split((char[])[' ', '\t', '\r'], 5, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0)
                continue;
            if (words.Length < 2 || !Try(words[0], out float frame) || !Try(words.ElementAtOrDefault(2) ?? "0", out float whole)
                || !Try(words.ElementAtOrDefault(3) ?? "0", out float real))
                throw new PackException(file, "an event reads: frame method [whole number] [float] [text]", number);
            float time = frame / clip.PosesPerSecond;
            if (time > clip.Length)
                throw new PackException(file, $"the clip ends at frame {clip.Length * clip.PosesPerSecond:0}", number);
            events.Add(
                new() { Time = time, Method = words[1], Int = (int)whole, Float = real, Text = words.ElementAtOrDefault(4)?.Trim() ?? "" });
        }

        return [.. events.OrderBy(known => known.Time)];
    }

    private static bool Try(string word, out float value) => float.TryParse(word, CultureInfo.InvariantCulture, out value);
}
