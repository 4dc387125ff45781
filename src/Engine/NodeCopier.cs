/*
 * Copies a node tree in two passes. CopyTree first makes bare nodes and new components, and
 * records each source with its twin in _copies. Only then does CopyMembers fill in the stored
 * values, since a component may refer to something that comes later in the tree. CopyValue chooses
 * how a value is copied and recurses through collections and records.
 */
using System.Collections;
using Orrin.Engine.Storage;

namespace Orrin.Engine;

/// <summary>Copies node trees. Stored references to something inside the tree lead to its copy, others stay.</summary>
internal sealed class NodeCopier
{
    private readonly Dictionary<EngineObject, EngineObject> _copies = [];
    private readonly List<(Component From, Component To)> _components = [];

    public static Node Copy(Node source)
    {
        var copier = new NodeCopier();
        // Layout stays held until the finally block, even if a constructor or a setter throws.
        source.World.Layout.Hold();
        try
        {
            var copy = copier.CopyTree(source, null);
            foreach (var (from, to) in copier._components)
                copier.CopyMembers(from, to);
            return copy;
        }
        finally
        {
            source.World.Layout.Release();
        }
    }

    private Node CopyTree(Node source, Node? parent)
    {
        var copy = source.CopyBare(parent);
        _copies[source] = copy;
        foreach (var component in source.Components)
        {
            var twin = (Component)Activator.CreateInstance(component.GetType())!;
            twin.SetEnabledSilently(component.Enabled);
            copy.Attach(twin);
            _copies[component] = twin;
            _components.Add((component, twin));
        }

        foreach (var child in source.Children)
            CopyTree(child, copy);
        return copy;
    }

    private void CopyMembers(object from, object to)
    {
        foreach (var member in StoredMembers.Of(from.GetType()))
            member.Set(to, CopyValue(member.Get(from)));
    }

    /// <summary>
    /// The order matters: an array is also an IList, but CopyList needs a parameterless
    /// constructor, which arrays lack. An engine object outside the tree isn't in _copies, so it is
    /// returned itself.
    /// </summary>
    private object? CopyValue(object? value) => value switch
    {
        null or string or ValueType => value,
        EngineObject known => _copies.GetValueOrDefault(known, known),
        Array array => CopyArray(array),
        IList list => CopyList(list),
        IDictionary map => CopyMap(map),
        _ when value.GetType().IsDefined(typeof(StoredRecordAttribute), inherit: true) => CopyRecord(value),
        _ => value,
    };

    private Array CopyArray(Array array)
    {
        var copy = (Array)array.Clone();
        // Clone is shallow, which is enough for primitives.
        if (!copy.GetType().GetElementType()!.IsPrimitive)
            for (int i = 0; i < copy.Length; i++)
                copy.SetValue(CopyValue(copy.GetValue(i)), i);
        return copy;
    }

    private IList CopyList(IList list)
    {
        var copy = (IList)Activator.CreateInstance(list.GetType())!;
        foreach (object? item in list)
            copy.Add(CopyValue(item));
        return copy;
    }

    private IDictionary CopyMap(IDictionary map)
    {
        var copy = (IDictionary)Activator.CreateInstance(map.GetType())!;
        // Keys are mapped too, so a map keyed by nodes of the tree ends up keyed by their copies.
        foreach (DictionaryEntry entry in map)
            copy.Add(CopyValue(entry.Key)!, CopyValue(entry.Value));
        return copy;
    }

    /// <summary>
    /// Records aren't kept in _copies, so one reached through two members becomes two copies.
    /// </summary>
    private object CopyRecord(object record)
    {
        object copy = Activator.CreateInstance(record.GetType())!;
        CopyMembers(record, copy);
        return copy;
    }
}
