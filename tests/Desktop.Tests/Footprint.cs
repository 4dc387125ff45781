using System.Collections;
using System.Linq;
using System.Reflection;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Framework.Events;
using Orrin.Framework.Tools;

namespace Orrin.Desktop.Tests;

/// <summary>
/// How much the game's static members and singletons hold: entries of lists and maps, and callbacks. What grows with each scene or connection is
/// never given back. Loaded assets don't count: they follow what the player sees.
/// </summary>
internal sealed class Footprint
{
    private const BindingFlags Fields = BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private readonly SortedDictionary<string, int> _counts = [];

    public Footprint()
    {
        Type[] types = [.. typeof(CRoleObject).Assembly.GetTypes(), .. typeof(Instance).Assembly.GetTypes()];
        foreach (Type type in types.Where(type => !type.ContainsGenericParameters && type.Namespace != typeof(CacheObjects).Namespace))
            Add(type.FullName!, type, null);
        foreach (Type news in types.Where(type => type.IsSubclassOf(typeof(BaseEvent)) && !type.ContainsGenericParameters))
            Add(news.Name, typeof(Events<>).MakeGenericType(news), null);
    }

    /// <summary>What holds more than it did, each with both counts. One more may be on its way, such as a timer; a leak leaves one with each scene.</summary>
    public IEnumerable<string> GrownSince(Footprint earlier) =>
        from count in _counts
        let before = earlier._counts.GetValueOrDefault(count.Key)
        where count.Value > before + 1
        select $"{count.Key}: {before}, then {count.Value}";

    private void Add(string name, Type type, object? owner)
    {
        foreach (FieldInfo field in type.GetFields(Fields).Where(field => field.IsStatic == owner is null && !field.IsLiteral))
            Add($"{name}.{field.Name}", field.GetValue(owner));
    }

    private void Add(string name, object? value)
    {
        switch (value)
        {
            case Delegate callbacks:
                _counts[name] = callbacks.GetInvocationList().Length;
                break;
            case ICollection entries:
                _counts[name] = Size(entries);
                if (name.EndsWith("s_instances"))
                    AddSingletons((IDictionary)entries);
                break;
            case { } holder when holder is UserDelegate || holder.GetType().Name.StartsWith(nameof(LiveList<>)):
                Add(name, holder.GetType(), holder);
                break;
        }
    }

    /// <summary>With what lies in lists and maps within it.</summary>
    private static int Size(ICollection entries) =>
        entries.Count + (entries is IDictionary map ? map.Values : entries).OfType<ICollection>().Sum(inner => inner.Count);

    private void AddSingletons(IDictionary singletons)
    {
        foreach (DictionaryEntry singleton in singletons)
        {
            if (singleton.Value is { } one)
                Add(one.GetType().FullName!, one.GetType(), one);
        }
    }
}
