using System.Globalization;
using System.IO;
using System.Linq;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.RegularExpressions;

namespace Orrin.Engine.Drawing;

/// <summary>A number or vector in a shader's block "Material", with its offset there and its default.</summary>
internal readonly record struct ShaderProperty(string Name, int Offset, int Size, Vector4 Default)
{
    /// <summary>Writes a number or a whole vector, as the size says.</summary>
    public static void Write(Span<byte> target, int size, in Vector4 value)
    {
        if (size == sizeof(float))
            MemoryMarshal.Write(target, in value.X);
        else
            MemoryMarshal.Write(target, in value);
    }
}

/// <summary>
/// A shader's text with its includes, and what it declares: the members of its block "Material" and its textures, with the defaults from
/// the comments behind them. So the values of a shader are known without a graphics card.
/// </summary>
internal sealed partial class ShaderText
{
    public ShaderText(string file, string[] defines)
    {
        Text = Include(file, []);
        string text = Relevant(Text, defines);
        Properties = ReadProperties(text, out int size);
        DefaultBlock = new byte[size];
        foreach (var property in Properties)
            ShaderProperty.Write(DefaultBlock.AsSpan(property.Offset), property.Size, property.Default);
        var samplers = SamplerLine().Matches(text).Where(line => !TextureSlots.SceneNames.Contains(line.Groups["name"].Value)).ToArray();
        Samplers = [.. samplers.Select(line => line.Groups["name"].Value)];
        SamplerDefaults = [.. samplers
            .Select(line => line.Groups["stack"].Success ? Texture.ClearArray : TextureNamed(line.Groups["default"].Value))];
    }

    public string Text { get; }

    public ShaderProperty[] Properties { get; }

    /// <summary>The content of the block "Material" by default.</summary>
    public byte[] DefaultBlock { get; }

    public int BlockSize => DefaultBlock.Length;

    /// <summary>The names of the materials' textures, in the order of their units.</summary>
    public string[] Samplers { get; }

    public Texture[] SamplerDefaults { get; }

    /// <summary>Whether the text checks a switch.</summary>
    public bool Mentions(string name) => Regex.IsMatch(Text, $@"^\s*#.*\b{name}\b", RegexOptions.Multiline);

    [GeneratedRegex(@"^#include ""(?<name>\w+)""\s*$", RegexOptions.Multiline)]
    private static partial Regex IncludeLine();

    [GeneratedRegex(@"uniform Material\s*\{(?<members>[^}]*)\}")]
    private static partial Regex MaterialBlock();

    [GeneratedRegex(@"^\s*(?<type>float|vec4|mat4)\s+(?<name>\w+);(\s*//(?<default>[-\d. ]+))?", RegexOptions.Multiline)]
    private static partial Regex MemberLine();

    [GeneratedRegex(@"^uniform sampler2D(?<stack>Array)? (?<name>_?\w+);(\s*// (?<default>\w+))?", RegexOptions.Multiline)]
    private static partial Regex SamplerLine();

    /// <summary>The text without the parts for other shaders in the same file.</summary>
    private static string Relevant(string text, string[] defines)
    {
        var result = new StringBuilder();
        var conditions = new Stack<bool?>();
        foreach (string line in text.Split('\n'))
        {
            string[] words = line.Split(' ');
            switch (words[0])
            {
                case "#ifdef":
                    conditions.Push(IsDefined(words[1]));
                    break;
                case "#ifndef":
                    conditions.Push(!IsDefined(words[1]));
                    break;
                case "#if":
                    conditions.Push(null);
                    break;
                case "#elif":
                    break;
                case "#else":
                    conditions.Push(!conditions.Pop());
                    break;
                case "#endif":
                    conditions.Pop();
                    break;
                default:
                    if (!conditions.Contains(false))
                        result.Append(line).Append('\n');
                    break;
            }
        }

        return result.ToString();

        // Names that differ between variants and stages of one shader count as both defined and undefined.
        bool? IsDefined(string name) => name == "VERTEX" || ShaderSwitches.Names.Contains(name) ? null : defines.Contains(name);
    }

    /// <summary>Reads Shaders/NAME.glsl from the assembly, each include once.</summary>
    private static string Include(string name, HashSet<string> seen)
    {
        if (!seen.Add(name))
            return "";
        using var stream = typeof(ShaderText).Assembly.GetManifestResourceStream($"Shaders.{name}.glsl")
            ?? throw new FileNotFoundException($"There is no shader file {name}.glsl.");
        using var reader = new StreamReader(stream, Encoding.UTF8);
        return IncludeLine().Replace(reader.ReadToEnd(), line => Include(line.Groups["name"].Value, seen));
    }

    private static ShaderProperty[] ReadProperties(string text, out int size)
    {
        var properties = new List<ShaderProperty>();
        int offset = 0;
        foreach (Match member in MemberLine().Matches(MaterialBlock().Match(text).Groups["members"].Value))
        {
            string name = member.Groups["name"].Value;
            int bytes = member.Groups["type"].Value == "float" ? 4 : 16;
            offset = (offset + bytes - 1) / bytes * bytes;
            int rows = member.Groups["type"].Value == "mat4" ? 4 : 1;
            for (int row = 0; row < rows; row++, offset += bytes)
                properties.Add(new(ShaderValues.RowName(name, row), offset, bytes, ReadVector(member.Groups["default"].Value)));
        }

        size = (offset + 15) / 16 * 16;
        return [.. properties];
    }

    private static Vector4 ReadVector(string text)
    {
        var value = Vector4.Zero;
        string[] numbers = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        for (int i = 0; i < Math.Min(4, numbers.Length); i++)
            value[i] = float.Parse(numbers[i], CultureInfo.InvariantCulture);
        return value;
    }

    private static Texture TextureNamed(string name) => name switch
    {
        "black" => Texture.Black,
        "grey" => Texture.Grey,
        "clear" => Texture.Clear,
        "flat" => Texture.Flat,
        _ => Texture.White,
    };
}
