using System.Globalization;
using System.IO;
using System.Linq;
using Orrin.Client.Combat;
using Orrin.Client.Login;
using Orrin.Client.Units.Mounts;
using Orrin.Engine.Animation;

namespace Orrin.Packer.Movement;

/// <summary>
/// The calls that a clip makes, as they are written beside it: a frame, the method, and where needed a whole number, a float and a text.
/// </summary>
public static class ClipEvents
{
    /// <summary>Of those who hear clips. Others, such as actors in films, hear some of the same.</summary>
    private static readonly HashSet<string> s_methods =
        [.. ((Type[])[typeof(ModelFrameEvent), typeof(MountBehaviour), typeof(CreateRoleFrameEvent)])
            .SelectMany(static type => type.GetMethods()).Select(static method => method.Name)];

    public static List<ClipEvent> Read(string text, string file, AnimationClip clip)
    {
        var events = new List<ClipEvent>();
        foreach (var (number, words) in Lines(text))
        {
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

    /// <summary>Refuses a call that nobody hears: the blow or the sound would never come.</summary>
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

    private static bool Try(string word, out float value) => float.TryParse(word, CultureInfo.InvariantCulture, out value);
}
