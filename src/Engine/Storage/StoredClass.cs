using System.Collections.Concurrent;
using System.Linq;

namespace Orrin.Engine.Storage;

/// <summary>How objects of one class are stored: its members, their forms and the values that a new object has.</summary>
internal sealed class StoredClass
{
    private static readonly ConcurrentDictionary<Type, StoredClass> s_known = [];
    private readonly StoredSlot[] _emptyTexts;

    private StoredClass(Type type)
    {
        Type = type;
        if (type.IsAbstract || (type.IsClass && type.GetConstructor(Type.EmptyTypes) == null))
            throw new NotSupportedException($"{type} has no public constructor without arguments");
        object fresh = Activator.CreateInstance(type)!;
        Slots = [.. StoredMembers.Of(type).ToArray().Select(member => new StoredSlot(member, StoredForm.Of(member.Type), member.Get(fresh)))];
        _emptyTexts = [.. Slots.Where(slot => slot is { Default: null, Member.Type: var of } && of == typeof(string))];
    }

    public Type Type { get; }

    public StoredSlot[] Slots { get; }

    public static StoredClass Of(Type type) => s_known.GetOrAdd(type, static type => new StoredClass(type));

    /// <summary>A new object, whose texts are empty rather than missing.</summary>
    public object Create()
    {
        object created = Activator.CreateInstance(Type)!;
        foreach (var slot in _emptyTexts)
            slot.Member.Set(created, "");
        return created;
    }

    /// <summary>The member of exactly that name, if it still has the shape that was stored.</summary>
    public StoredSlot? Find(string name, string shape) => Array.Find(Slots, slot => slot.Member.Name == name && slot.Form.Shape == shape);
}

internal sealed record StoredSlot(StoredMember Member, StoredForm Form, object? Default)
{
    public bool IsDefault(object? value) => Form.AreSame(value, Default);
}
