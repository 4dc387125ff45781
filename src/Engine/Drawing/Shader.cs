using System.Linq;
using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>A shader, found by name. Its variants are compiled at the first use.</summary>
public sealed class Shader : Asset
{
    private readonly ShaderDefinition _definition;
    private readonly ShaderText _text;
    private readonly Dictionary<string, Vector4> _defaults = [];
    private readonly Dictionary<long, DeviceResource?> _programs = [];
    private GraphicsDevice? _device;

    internal Shader(ShaderDefinition definition) : base(definition.Name)
    {
        _definition = definition;
        _text = new ShaderText(definition.File, definition.Defines);
        foreach (var property in _text.Properties)
            _defaults[property.Name] = property.Default;
        foreach (string name in ShaderSwitches.Names)
            if (_text.Mentions(name))
                RelevantSwitches |= ShaderSwitches.For(name);
    }

    /// <summary>Values for all shaders. A material's own value of the same name wins.</summary>
    public static ShaderValues Globals { get; } = new();

    internal static ShaderSwitches GlobalSwitches { get; private set; }

    internal static Shader Plain => Find("Vururodidi/Diffuse")!;

    /// <summary>False once the graphics card has refused the shader.</summary>
    public bool IsSupported { get; private set; } = true;

    /// <summary>How much detail the settings allow; a shader that needs more isn't drawn.</summary>
    public int DetailLimit { get; set; } = int.MaxValue;

    public int PassCount => _definition.Passes.Length;

    /// <summary>The render queue of materials that set none.</summary>
    public int Queue => _definition.Queue;

    internal ShaderText Text => _text;

    /// <summary>The switches that its text checks.</summary>
    internal ShaderSwitches RelevantSwitches { get; }

    internal BoundValues BoundGlobals { get; } = new();

    internal bool IsDrawn => IsSupported && DetailLimit >= _definition.Detail;

    internal bool CastsShadows => RelevantSwitches.HasAny(ShaderSwitches.DepthOnly);

    /// <summary>The shader of that name, or null.</summary>
    public static Shader? Find(string name) => ShaderCatalog.Find(name);

    /// <summary>Turns a variant on or off wherever a shader knows it.</summary>
    public static void SetGlobalSwitch(string name, bool on) => GlobalSwitches = GlobalSwitches.With(name, on);

    public static bool IsGlobalSwitchOn(string name) => GlobalSwitches.HasAny(ShaderSwitches.For(name));

    /// <summary>Whether the shader reads a value or texture of that name.</summary>
    public bool Has(string name) => Array.IndexOf(_text.Samplers, name) >= 0 || _defaults.ContainsKey(name);

    internal Vector4 DefaultOf(string name) => _defaults.GetValueOrDefault(name);

    internal DrawState State(int pass) => _definition.Passes[pass];

    /// <summary>The program for a pass with those switches; 0 when the card refuses it.</summary>
    internal int Program(GraphicsDevice device, int pass, ShaderSwitches switches)
    {
        if (_device != device)
        {
            _programs.Clear();
            _device = device;
        }

        switches &= RelevantSwitches;
        long key = (long)pass << 32 | switches.Bits;
        if (!_programs.TryGetValue(key, out var program))
            _programs[key] = program = Compile(device, pass, switches);
        return program?.Id ?? 0;
    }

    private DeviceResource? Compile(GraphicsDevice device, int pass, ShaderSwitches switches)
    {
        string header =
            "#version 330 core\n" + string.Concat(_definition.Defines.Select(name => $"#define {name}\n")) + $"#define PASS {pass}\n";
        for (int i = 0; i < ShaderSwitches.Names.Length; i++)
            if ((switches.Bits >> i & 1) != 0)
                header += $"#define {ShaderSwitches.Names[i]}\n";
        int? program = device.CreateProgram(
            header + "#define VERTEX\n" + _text.Text, header + _text.Text, _text.Samplers, out string message);
        if (program is { } id)
            return new(device, ResourceKind.Program, id);
        IsSupported = false;
        Faults.Report($"shader \"{Name}\" is not supported here: {message.Trim().ReplaceLineEndings("; ")}");
        return null;
    }
}
