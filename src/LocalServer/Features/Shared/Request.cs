using System.IO;
using System.Linq;
using Orrin.Framework.Values;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// The values that came with a client's request, read one after the other. One that is missing or of another type ends the
/// request; the log then says so.
/// </summary>
public sealed class Request(IReadOnlyList<object> values, int next)
{
    /// <summary>How many values are still to be read.</summary>
    public int Left => values.Count - next;

    public int Int() => Next<int>();

    /// <summary>A number that may have come as a short one.</summary>
    public long Long() => Left > 0 && values[next] is int ? Next<int>() : Next<long>();

    public float Float() => Next<float>();

    /// <summary>A text of either kind.</summary>
    public string Text() => Next<string>();

    public ObjectID Id() => Next<ObjectID>();

    private T Next<T>() => Left > 0 && values[next] is T value
        ? Advance(value)
        : throw new InvalidDataException(
            $"value {next} should be {typeof(T).Name}, among {string.Join(", ", values.Select(value => value.GetType().Name))}");

    private T Advance<T>(T value)
    {
        next++;
        return value;
    }
}
