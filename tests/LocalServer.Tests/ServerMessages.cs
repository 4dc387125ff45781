using System.Globalization;
using System.Linq;
using System.Reflection;

namespace Orrin.LocalServer.Tests;

/// <summary>
/// The messages with one id that a client has received. Each begins with the number of its sub-message. What follows is read into a type:
/// a tuple or a record that names the values in their order, an array of texts for all that are left, or a single value for the first.
/// </summary>
public sealed class ServerMessages
{
    private readonly List<string[]> _messages = [];

    internal ServerMessages(GameClient client, int message) => client.OnMessage(message, _messages.Add);

    public int Count(Enum subMessage) => Find(subMessage).Count();

    public bool Has(Enum subMessage) => Find(subMessage).Any();

    public T Last<T>(Enum subMessage) => Read<T>(Find(subMessage).Last());

    public IEnumerable<T> All<T>(Enum subMessage) => Find(subMessage).Select(Read<T>);

    public void Clear() => _messages.Clear();

    private IEnumerable<string[]> Find(Enum subMessage) => _messages.Where(values => values[0] == $"{subMessage:D}");

    private static T Read<T>(string[] values)
    {
        Type type = typeof(T);
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || type.IsArray)
            return (T)Parse(values, 1, type);
        ParameterInfo[] columns = type.GetConstructors().Single().GetParameters();
        return (T)Activator.CreateInstance(type, [.. columns.Select((column, index) => Parse(values, index + 1, column.ParameterType))])!;
    }

    private static object Parse(string[] values, int index, Type type)
    {
        if (type == typeof(string[]))
            return values[index..];
        Assert.True(index < values.Length, $"The message ends before value {index}: {string.Join(' ', values)}");
        return type.IsEnum ? Enum.Parse(type, values[index]) : Convert.ChangeType(values[index], type, CultureInfo.InvariantCulture);
    }
}
