using System.IO;
using System.Xml;
using System.Xml.Serialization;

namespace Orrin.Data.Tables;

/// <summary>The standard XML form of objects. Errors in a text reach the caller.</summary>
public static class PluginXmlUtil
{
    public static object? Deserialize(Type type, string xml) => Deserialize(type, XmlReader.Create(new StringReader(xml)));

    public static object? Deserialize(Type type, Stream stream) => Deserialize(type, XmlReader.Create(stream));

    public static string Serializer(Type type, object obj)
    {
        using var text = new StringWriter();
        new XmlSerializer(type).Serialize(text, obj);
        return text.ToString();
    }

    private static object? Deserialize(Type type, XmlReader reader)
    {
        using (reader)
            return new XmlSerializer(type).Deserialize(reader);
    }
}
