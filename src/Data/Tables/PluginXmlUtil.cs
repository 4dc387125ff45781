using System.IO;
using Orrin.Framework.Tools.Formats;

namespace Orrin.Data.Tables;

/// <summary>The standard XML form of tables. Errors in a text reach the caller.</summary>
public static class PluginXmlUtil
{
    public static object? Deserialize(Type type, string xml) => XmlUtil.Deserialize(type, xml);

    public static object? Deserialize(Type type, Stream stream) => XmlUtil.Deserialize(type, stream);

    public static string Serializer(Type type, object obj) => XmlUtil.Serializer(type, obj);
}
