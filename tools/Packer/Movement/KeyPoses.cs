using System.Globalization;
using System.Linq;
using System.Numerics;
using System.Runtime.InteropServices;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>
/// A movement from a pose file: key poses at frames, each with only the parts that matter. Parts that a pose leaves out are interpolated.
/// docs/characters.md tells how to write one.
/// </summary>
public sealed class KeyPoses
{
    public const int FramesPerSecond = 30;

    /// <summary>The parts that poses move, and how many numbers each takes.</summary>
    private static readonly Dictionary<string, int> s_parts = new()
    {
        ["hips"] = 3,
        ["pelvis"] = 3,
        ["spine"] = 3,
        ["chest"] = 3,
        ["neck"] = 3,
        ["head"] = 3,
        ["shoulder"] = 2,
        ["arm"] = 3,
        ["elbow"] = 1,
        ["hand"] = 3,
        ["grip"] = 2,
        ["hold"] = 2,
        ["stow"] = 1,
        ["foot"] = 3,
        ["sole"] = 2,
        ["knee"] = 1,
        ["toe"] = 1,
        ["paw"] = 3,
        ["cannon"] = 1,
        ["tail"] = 3,
        ["tail1"] = 3,
        ["wing"] = 3,
        ["wing1"] = 3,
    };

    private static readonly string[] s_sides = [".L", ".R"];
    private static readonly string[] s_corners = [".FL", ".FR", ".BL", ".BR"];

    /// <summary>Parts that exist on both sides or at all corners. Without a suffix, a line moves all of them.</summary>
    private static readonly Dictionary<string, string[]> s_suffixes = new()
    {
        ["shoulder"] = s_sides,
        ["arm"] = s_sides,
        ["elbow"] = s_sides,
        ["hand"] = s_sides,
        ["grip"] = s_sides,
        ["hold"] = s_sides,
        ["foot"] = s_sides,
        ["sole"] = s_sides,
        ["knee"] = s_sides,
        ["toe"] = s_sides,
        ["wing"] = s_sides,
        ["wing1"] = s_sides,
        ["paw"] = s_corners,
        ["cannon"] = s_corners,
    };

    /// <summary>The numbers whose sign changes when a pose is mirrored.</summary>
    private static readonly Dictionary<string, bool[]> s_changesSign = new()
    {
        ["hips"] = [true, false, false],
        ["pelvis"] = [false, true, true],
        ["spine"] = [false, true, true],
        ["chest"] = [false, true, true],
        ["neck"] = [false, true, true],
        ["head"] = [false, true, true],
        ["tail"] = [false, true, true],
        ["tail1"] = [false, true, true],
    };

    private readonly Dictionary<string, SortedList<int, float[]>> _keys = [];
    private readonly List<(string Part, int From, int To)> _grounded = [];

    /// <summary>Parts that this file defines. Others may come from the file that it is based on.</summary>
    private readonly HashSet<string> _own = [];

    private Vector3 _wind;

    public int Frames { get; private set; }

    public bool Loops { get; private set; }

    /// <summary>The walking speed in metres a second.</summary>
    public float Speed { get; private set; }

    /// <summary>The wind on cloth and hair in metres a second: the headwind of the speed, and what the file adds.</summary>
    public Vector3 Wind => _wind - Vector3.UnitZ * Speed;

    private float GroundPerFrame => Speed * 100 / FramesPerSecond;

    public float Seconds => Frames / (float)FramesPerSecond;

    /// <param name="file">The pose file.</param>
    /// <param name="read">Gives the text of a file.</param>
    /// <param name="find">Finds the file of a movement by its name and the file that refers to it.</param>
    public static KeyPoses Read(string file, Func<string, string> read, Func<string, string, string> find)
    {
        string text = read(file);
        var poses = new KeyPoses();
        int number = 0, frame = 0;
        bool mirrors = false;
        foreach (string line in text.Split('\n'))
        {
            number++;
            string[] words = line.Split('#')[0].Split((char[])[' ', '\t', '\r'], StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0)
                continue;
            try
            {
                switch (words[0])
                {
                    case "like": poses = Read(find(words[1], file), read, find); break;
                    case "frames": poses.Frames = int.Parse(words[1], CultureInfo.InvariantCulture); break;
                    case "loop": poses.Loops = true; break;
                    case "half": mirrors = true; break;
                    case "speed": poses.Speed = Number(words[1]); break;
                    case "wind": poses._wind = new(0, Number(words[2]), -Number(words[1])); break;
                    case "ground":
                        poses._grounded.Add(($"{(words[1].Length > 1 ? "paw" : "foot")}.{words[1]}",
                            int.Parse(words[2], CultureInfo.InvariantCulture), int.Parse(words[3], CultureInfo.InvariantCulture)));
                        break;
                    case "pose": frame = int.Parse(words[1], CultureInfo.InvariantCulture); break;
                    default: poses.Add(frame, words); break;
                }
            }
            catch (Exception error) when (error is FormatException or IndexOutOfRangeException)
            {
                throw new PackException(file, error.Message, number);
            }
        }

        if (poses.Frames <= 0)
            throw new PackException(file, "it doesn't say how many \"frames\" it has", 1);
        if (mirrors)
            poses.MirrorHalf();
        poses.KeepToGround(file);
        poses._own.Clear();
        return poses;
    }

    /// <summary>The numbers of a part at a frame; zeros when no pose names it.</summary>
    public float[] At(string part, float frame)
    {
        if (!_keys.TryGetValue(part, out var keys))
            return new float[s_parts[part.Split('.')[0]]];
        float[] values = new float[keys.Values[0].Length];
        var points = new List<(float, float)>(keys.Count + 4);
        for (int i = 0; i < values.Length; i++)
        {
            points.Clear();
            if (Loops)
                for (int cycle = -1; cycle <= 1; cycle++)
                    foreach (var (at, key) in keys)
                    {
                        // The last frame of a loop is the first one of the next cycle.
                        if (at < Frames || !keys.ContainsKey(0))
                            points.Add((at + cycle * Frames, key[i]));
                    }
            else
                foreach (var (at, key) in keys)
                    points.Add((at, key[i]));
            values[i] = Curves.Interpolate(CollectionsMarshal.AsSpan(points), frame);
        }

        foreach (var (grounded, from, to) in _grounded)
            if (grounded == part && Loops && (frame - from + Frames) % Frames is var framesSince && framesSince <= to - from)
                values[2] = keys[from % Frames][2] - framesSince * GroundPerFrame;
        return values;
    }

    /// <summary>Lets each foot leave the ground where the walking speed has brought it.</summary>
    private void KeepToGround(string file)
    {
        foreach (var (part, from, to) in _grounded)
        {
            var keys = Keys(part);
            if (!keys.TryGetValue(from % Frames, out float[]? first))
                throw new PackException(file, $"\"{part}\" needs a place in the pose where it meets the ground");
            float[] last = keys.TryGetValue(to % Frames, out float[]? known) ? [.. known] : At(part, to);
            last[2] = first[2] - (to - from) * GroundPerFrame;
            keys[to % Frames] = last;
        }
    }

    private static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);

    private void Add(int frame, string[] words)
    {
        string name = words[0].Split('.')[0];
        if (!s_parts.TryGetValue(name, out int count))
            throw new FormatException($"there is no part \"{words[0]}\"; there are {string.Join(", ", s_parts.Keys)}");
        if (words.Length != count + 1)
            throw new FormatException($"\"{name}\" takes {count} numbers");
        float[] values = [.. words.Skip(1).Select(Number)];
        foreach (string part in s_suffixes.TryGetValue(words[0], out string[]? sides) ? sides.Select(side => words[0] + side) : [words[0]])
        {
            if (_own.Add(part))
                _keys.Remove(part);
            Keys(part)[frame] = values;
        }
    }

    private SortedList<int, float[]> Keys(string part) => _keys.TryGetValue(part, out var keys) ? keys : _keys[part] = [];

    private void MirrorHalf()
    {
        foreach (var (part, from, to) in _grounded.ToArray())
            _grounded.Add((Mirror(part), from + Frames / 2, to + Frames / 2));
        foreach (var (part, keys) in _keys.Where(known => _own.Contains(known.Key)).ToArray())
            foreach (var (frame, values) in keys.ToArray())
                Keys(Mirror(part)).TryAdd((frame + Frames / 2) % Frames, s_changesSign.TryGetValue(part, out bool[]? changesSign)
                    ? [.. values.Zip(changesSign, (value, negate) => negate ? -value : value)]
                    : values);
    }

    private static string Mirror(string part) => part.EndsWith('L') ? part[..^1] + "R" : part.EndsWith('R') ? part[..^1] + "L" : part;
}
