/*
 * Wraps XmlSerializer, which works by the type passed in, for XML held in strings or streams.
 */
using System.IO;
using System.Xml.Serialization;

namespace Orrin.Framework.Tools.Formats;

/// <summary>Converts objects to XML and back.</summary>
public static class XmlUtil
{
    public static object? Deserialize(Type type, string xml)
    {
        using var reader = new StringReader(xml);
        return new XmlSerializer(type).Deserialize(reader);
    }

    /// <summary>
    /// The stream is read from its current position and isn't disposed here.
    /// </summary>
    public static object? Deserialize(Type type, Stream stream) => new XmlSerializer(type).Deserialize(stream);

    public static string Serializer(Type type, object obj)
    {
        using var stream = new MemoryStream();
        new XmlSerializer(type).Serialize(stream, obj);
        // Writing leaves the position at the end, where the reader would find nothing.
        stream.Position = 0;
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}
