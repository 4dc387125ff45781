using System.Globalization;
using System.Linq;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;
using Orrin.Engine;

namespace Orrin.Packer.Scenes;

/// <summary>An element of a scene's description. What nobody has read in the end is a mistake of its author.</summary>
internal sealed class SceneElement(XElement element, string file)
{
    private readonly HashSet<string> _read = [];

    public string Name => element.Name.LocalName;

    public IEnumerable<SceneElement> Children => element.Elements().Select(child => new SceneElement(child, file));

    /// <summary>The places in the element, such as "12 40, 30 52".</summary>
    public Vector2[] Points =>
        [.. element.Value.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(ToPoint)];

    public bool Has(string name) => element.Attribute(name) != null;

    public string Text(string name, string? standard = null)
    {
        _read.Add(name);
        return element.Attribute(name)?.Value ?? standard ?? throw Fault($"needs \"{name}\"");
    }

    public float Number(string name, float? standard = null)
    {
        string text = Text(name, standard?.ToString(CultureInfo.InvariantCulture));
        return float.TryParse(text, CultureInfo.InvariantCulture, out float number) ? number
            : throw Fault($"{name}=\"{text}\" is no number");
    }

    public Vector2 Point(string name, Vector2? standard = null) => Has(name) || standard is null ? ToPoint(Text(name)) : standard.Value;

    public Color Color(string name, Color standard)
    {
        if (!Has(name))
            return standard;
        return Engine.Color.TryParse(Text(name), out var color) ? color : throw Fault($"{name}=\"{Text(name)}\" is no colour");
    }

    /// <summary>The child of that name, with every value left to its standard when there is none.</summary>
    public SceneElement Child(string name) => new(element.Element(name) ?? new XElement(name), file);

    /// <summary>Fails when something was written that means nothing.</summary>
    public T Done<T>(T result)
    {
        if (element.Attributes().FirstOrDefault(attribute => !_read.Contains(attribute.Name.LocalName)) is { } unknown)
            throw Fault($"doesn't know \"{unknown.Name}\"; it has {string.Join(", ", _read)}");
        return result;
    }

    public PackException Fault(string message)
    {
        var place = (IXmlLineInfo)element;
        return new(file, $"{Name} {message}", place.LineNumber, place.LinePosition);
    }

    private Vector2 ToPoint(string text)
    {
        string[] parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length == 2 && float.TryParse(parts[0], CultureInfo.InvariantCulture, out float x)
            && float.TryParse(parts[1], CultureInfo.InvariantCulture, out float z))
            return new(x, z);
        throw Fault($"\"{text}\" is no place: write x and z, such as \"120 85\"");
    }
}
