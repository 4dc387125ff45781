/*
 * Walks by reflection through the objects that the game's static fields reach and counts them by
 * name. The constructor queues the field values and works the queue off: Follow splits each value
 * by kind, Add queues what is new, and Count adds up. Afterwards only the counts remain. To find a
 * leak, take one footprint, repeat an action, take another and compare them with ChangesSince.
 * KeepLowerCounts first lowers a footprint to what a later one still holds.
 */
using System.Collections;
using System.Linq;
using System.Reflection;
using System.Runtime.CompilerServices;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Desktop.Tests;

/// <summary>
/// Counts what the game's static fields keep: the objects of each class, and for each field the entries of its lists, dictionaries and
/// events. A count that grows with each scene or connection is a leak.
/// </summary>
internal sealed class Footprint
{
    /// <summary>
    /// Reads one class level at a time, because reflection doesn't return private fields of base
    /// classes. AddObject climbs the levels itself.
    /// </summary>
    private const BindingFlags Declared = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly Assembly[] s_gameAssemblies = [typeof(CRoleObject).Assembly, typeof(Instance).Assembly];

    private static readonly string?[] s_pooledNamespaces = [typeof(CacheObjects).Namespace, typeof(ValueList).Namespace,
        typeof(MessageServerCustom).Namespace];
    private static readonly Type[] s_uncountedTypes = [typeof(EffectLoader), typeof(CharacterCombineControl), typeof(LogSystem)];

    private readonly SortedDictionary<string, int> _counts = [];
    /// <summary>
    /// Compares by reference, so equal but separate objects count separately, and cycles come to an
    /// end.
    /// </summary>
    private readonly HashSet<object> _visited = new(ReferenceEqualityComparer.Instance);
    private readonly Queue<(string Name, object Value)> _pending = [];

    public Footprint()
    {
        // Open generic types are left out, since their static fields have no value without type
        // arguments.
        Type[] types = [.. s_gameAssemblies
            .SelectMany(assembly => assembly.GetTypes())
            .Where(type => !type.ContainsGenericParameters && IsCounted(type))];
        // Types marked as generated give no starting points, but their objects are still counted
        // when something else holds them.
        foreach (Type type in types.Where(type => !type.IsDefined(typeof(CompilerGeneratedAttribute))))
            AddFields(type.Name, type, owner: null);
        // Each closed Events type has static fields of its own, so one is built for each event
        // class and listed under the event's name.
        foreach (Type eventType in types.Where(type => type.IsSubclassOf(typeof(BaseEvent))))
            AddFields(eventType.Name, typeof(Events<>).MakeGenericType(eventType), owner: null);
        while (_pending.TryDequeue(out var next))
            Follow(next.Name, next.Value);
        // Lets go of the objects, so that the footprint itself doesn't keep them alive.
        _visited.Clear();
    }

    /// <summary>Removes what was released since: each count becomes the lower of the two.</summary>
    public void KeepLowerCounts(Footprint later)
    {
        // The keys are copied, because writing to the dictionary while enumerating it would throw.
        // Counts of 5 and 3 become 3, and a name the later footprint lacks drops to 0.
        foreach (string name in _counts.Keys.ToArray())
            _counts[name] = Math.Min(_counts[name], later._counts.GetValueOrDefault(name));
    }

    /// <summary>
    /// A name found in only one footprint counts as 0 in the other, so new and vanished names are
    /// reported too.
    /// </summary>
    public IEnumerable<string> ChangesSince(Footprint earlier) =>
        from name in _counts.Keys.Union(earlier._counts.Keys)
        let counts = (Before: earlier._counts.GetValueOrDefault(name), Now: _counts.GetValueOrDefault(name))
        where counts.Before != counts.Now
        select $"{name} {(counts.Before < counts.Now ? "grows" : "shrinks")}: {counts.Before}, then {counts.Now}";

    /// <summary>Excludes what depends on the player's last actions, such as loaded assets and pools.</summary>
    private static bool IsCounted(Type type) => (s_gameAssemblies.Contains(type.Assembly) || IsListeners(type))
        && !s_pooledNamespaces.Contains(type.Namespace) && !type.Name.Contains("Pool") && !s_uncountedTypes.Contains(type);

    /// <summary>
    /// A class nested in Listeners is generic as well, and its declaring type is the open
    /// definition, so both kinds match.
    /// </summary>
    private static bool IsListeners(Type type) =>
        type.IsGenericType && (type.DeclaringType ?? type.GetGenericTypeDefinition()) == typeof(Listeners<>);

    private void AddFields(string name, Type type, object? owner)
    {
        foreach (FieldInfo field in type.GetFields(Declared | (owner == null ? BindingFlags.Static : BindingFlags.Instance)))
        {
            // Constants and primitives hold no references, and by-ref-like values can't be boxed
            // by GetValue.
            if (!field.IsLiteral && !field.FieldType.IsPrimitive && !field.FieldType.IsByRefLike)
                Add($"{name}.{field.Name}", field.GetValue(owner));
        }
    }

    private void Add(string name, object? value)
    {
        if (value is not (null or string or Enum) && !value.GetType().IsPrimitive && _visited.Add(value))
            _pending.Enqueue((name, value));
    }

    private void Follow(string name, object value)
    {
        switch (value)
        {
            case Delegate callbacks:
                // Each handler counts as an entry, even a static one, whose target is null. Only
                // the target is followed.
                foreach (Delegate callback in Delegate.EnumerateInvocationList(callbacks))
                    AddEntry(name, callback.Target);
                break;
            // Arrays of plain values, such as numbers, are skipped. This case must precede the one
            // for collections, which would match them too.
            case Array when value.GetType().GetElementType() is { IsValueType: true, IsGenericType: false }:
                break;
            case IDictionary map:
                foreach (DictionaryEntry entry in map)
                {
                    Add(name, entry.Key);
                    AddEntry(name, entry.Value);
                }
                break;
            // HashSet doesn't implement the non-generic ICollection, hence the test by name. Other
            // sequences aren't enumerated, since that could run code.
            case IEnumerable entries when value is ICollection || value.GetType().Name.StartsWith(nameof(HashSet<>)):
                foreach (object? entry in entries)
                    AddEntry(name, entry);
                break;
            case ITuple tuple:
                // The parts of a tuple are followed but not counted as entries.
                for (int i = 0; i < tuple.Length; i++)
                    Add(name, tuple[i]);
                break;
            default:
                AddObject(name, value);
                break;
        }
    }

    private void AddEntry(string name, object? entry)
    {
        // Counts before Add filters, so null, repeated and primitive entries also make a list
        // longer.
        Count(name);
        Add(name, entry);
    }

    private void AddObject(string owner, object value)
    {
        Type type = value.GetType();
        // Objects of other assemblies and of the excluded types end the path here, with nothing
        // counted.
        if (!IsCounted(type))
            return;
        Count($"{type.DeclaringType?.Name}{type.Name}");

        // Lists of listeners are named after their owner.
        bool isList = type == typeof(UserDelegate) || IsListeners(type)
            || type.Namespace == typeof(BaseEvent).Namespace && type.IsGenericType;
        // Fields are named after the class that declares them, so objects of different subclasses
        // add to the same count.
        for (Type? level = type; level != null && IsCounted(level); level = level.BaseType)
            AddFields(isList ? owner : level.Name, level, value);
    }

    private void Count(string name) => _counts[name] = _counts.GetValueOrDefault(name) + 1;
}
