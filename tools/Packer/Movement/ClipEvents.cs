using System.Globalization;
using System.IO;
using System.Linq;
using Orrin.Client.Combat;
using Orrin.Client.Login;
using Orrin.Client.Units.Mounts;
using Orrin.Engine.Animation;

namespace Orrin.Packer.Movement;

/// <summary>
/// Reads the events of a clip from the file beside it. A line has a frame, a method, and optionally an integer, a float and a text.
/// </summary>
public static class ClipEvents
{
    /// <summary>
    /// The methods of components that receive clip events. Other receivers, such as actors in cutscenes, have some of the same methods.
    /// </summary>
    private static readonly HashSet<string> s_methods =
        [.. ((Type[])[typeof(ModelFrameEvent), typeof(MountBehaviour), typeof(CreateRoleFrameEvent)])
            .SelectMany(static type => type.GetMethods()).Select(static method => method.Name)];

    public static List<ClipEvent> Read(string text, string file, AnimationClip clip)
    {
        var events = new List<ClipEvent>();
        foreach (var (number, words) in Lines(text))
        {
            if (words.Length < 2 || !TryParse(words[0], out float frame)
                || !TryParse(words.ElementAtOrDefault(2) ?? "0", out float intValue)
                || !TryParse(words.ElementAtOrDefault(3) ?? "0", out float floatValue))
                throw new PackException(file, "an event reads: frame method [whole number] [float] [text]", number);
            float time = frame / clip.PosesPerSecond;
            if (time > clip.Length)
                throw new PackException(file, $"the clip ends at frame {clip.Length * clip.PosesPerSecond:0}", number);
            events.Add(
                new() { Time = time, Method = words[1], Int = (int)intValue, Float = floatValue,
                    Text = words.ElementAtOrDefault(4)?.Trim() ?? "" });
        }

        return [.. events.OrderBy(clipEvent => clipEvent.Time)];
    }

    /// <summary>Refuses an event without a receiver: its hit or its sound would never come.</summary>
    public static void Check(string text, string file)
    {
        foreach (var (number, words) in Lines(text))
            if (words.Length > 1 && !s_methods.Contains(words[1]))
                throw new PackException(file,
                    $"the clip \"{Path.GetFileNameWithoutExtension(file)}\" calls \"{words[1]}\", which nobody hears", number);
    }

    private static IEnumerable<(int Number, string[] Words)> Lines(string text) => text.Split('\n')
        .Select(static (line, index) =>
            (index + 1, line.Split('#')[0].Split((char[])[' ', '\t', '\r'], 5, StringSplitOptions.RemoveEmptyEntries)))
        .Where(static line => line.Item2.Length > 0);

    private static bool TryParse(string word, out float value) => float.TryParse(word, CultureInfo.InvariantCulture, out value);
}
