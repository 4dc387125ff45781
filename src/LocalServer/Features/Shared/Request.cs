using System.IO;
using System.Linq;
using Orrin.Framework.Values;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// The values of a message, read one after the other. If one is missing or has the wrong type, the message's handler ends with an error.
/// </summary>
public sealed class Request(IReadOnlyList<object> values, int next)
{
    public int RemainingCount => values.Count - next;

    public int Int() => Next<int>();

    /// <summary>A 64-bit number. Accepts a 32-bit one, too.</summary>
    public long Long() => RemainingCount > 0 && values[next] is int ? Next<int>() : Next<long>();

    public float Float() => Next<float>();

    /// <summary>A text, in either encoding.</summary>
    public string Text() => Next<string>();

    public ObjectID Id() => Next<ObjectID>();

    private T Next<T>() => RemainingCount > 0 && values[next] is T value
        ? Advance(value)
        : throw new InvalidDataException(
            $"value {next} should be {typeof(T).Name}, among {string.Join(", ", values.Select(value => value.GetType().Name))}");

    private T Advance<T>(T value)
    {
        next++;
        return value;
    }
}
