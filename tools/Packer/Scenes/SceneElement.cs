/*
 * Wraps an XML element so that importers can read typed attributes and get errors that name the
 * file and the line. Number, Point and Color all go through Text, which throws if a required
 * attribute is missing and remembers each name it was asked for. RejectUnknown compares the
 * attributes with those names, so it must be called after the last read.
 */
using System.Globalization;
using System.Linq;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;
using Orrin.Engine;

namespace Orrin.Packer.Scenes;

/// <summary>An element of a scene's description. It can report attributes that the program doesn't read.</summary>
internal sealed class SceneElement(XElement element, string file)
{
    /// <summary>
    /// Belongs to this wrapper alone. Child and Children make new wrappers with empty sets, so the
    /// reads and RejectUnknown must use the same object.
    /// </summary>
    private readonly HashSet<string> _read = [];

    public string Name => element.Name.LocalName;

    public IEnumerable<SceneElement> Children => element.Elements().Select(child => new SceneElement(child, file));

    /// <summary>The points in the element's text, such as "12 40, 30 52".</summary>
    public Vector2[] Points =>
        [.. element.Value.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(ToPoint)];

    /// <summary>
    /// Doesn't mark the attribute as read; only Text does.
    /// </summary>
    public bool Has(string name) => element.Attribute(name) != null;

    public string Text(string name, string? fallback = null)
    {
        // Marked even if the attribute is missing, so that the message of RejectUnknown can list
        // it.
        _read.Add(name);
        return element.Attribute(name)?.Value ?? fallback ?? throw Fault($"needs \"{name}\"");
    }

    public float Number(string name, float? fallback = null)
    {
        // The fallback takes the way through text as well, in the invariant culture, so that it
        // parses the same on any machine.
        string text = Text(name, fallback?.ToString(CultureInfo.InvariantCulture));
        return float.TryParse(text, CultureInfo.InvariantCulture, out float number) ? number
            : throw Fault($"{name}=\"{text}\" is no number");
    }

    public Vector2 Point(string name, Vector2? fallback = null) => Has(name) || fallback is null ? ToPoint(Text(name)) : fallback.Value;

    public Color Color(string name, Color fallback)
    {
        if (!Has(name))
            return fallback;
        return Engine.Color.TryParse(Text(name), out var color) ? color : throw Fault($"{name}=\"{Text(name)}\" is no colour");
    }

    /// <summary>The child with this name, or an empty element.</summary>
    public SceneElement Child(string name) => new(element.Element(name) ?? new XElement(name), file);

    /// <summary>Returns the result, or throws if the element has an attribute that was never read.</summary>
    public T RejectUnknown<T>(T result)
    {
        if (element.Attributes().FirstOrDefault(attribute => !_read.Contains(attribute.Name.LocalName)) is { } unknown)
            throw Fault($"doesn't know \"{unknown.Name}\"; it has {string.Join(", ", _read)}");
        return result;
    }

    public PackException Fault(string message)
    {
        // The position is only known if the document was loaded with line information; otherwise
        // both numbers are 0.
        var line = (IXmlLineInfo)element;
        return new(file, $"{Name} {message}", line.LineNumber, line.LinePosition);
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
