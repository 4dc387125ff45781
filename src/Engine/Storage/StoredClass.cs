using System.Collections.Concurrent;
using System.Linq;

namespace Orrin.Engine.Storage;

internal sealed record StoredSlot(StoredMember Member, ValueSerializer Serializer);

/// <summary>How objects of one class are stored.</summary>
internal sealed class StoredClass
{
    private static readonly ConcurrentDictionary<Type, StoredClass> s_classes = [];

    /// <summary>
    /// A new object, for comparing others with the defaults. It is created when first needed, since components may only be created on the
    /// main thread.
    /// </summary>
    private readonly Lazy<object> _defaults;
    private readonly Lazy<StoredSlot[]> _nullTexts;

    private StoredClass(Type type)
    {
        Type = type;
        Slots = [.. StoredMembers.Of(type).ToArray().Select(member => new StoredSlot(member, ValueSerializer.Of(member.Type)))];
        _defaults = new(CreateInstance);
        _nullTexts = new(() => Array.FindAll(Slots,
            slot => slot.Member.Type == typeof(string) && slot.Member.Get(_defaults.Value) == null));
    }

    public Type Type { get; }

    public StoredSlot[] Slots { get; }

    public static StoredClass Of(Type type) => s_classes.GetOrAdd(type, static type => new StoredClass(type));

    /// <summary>Creates an object. Texts that are null by default become empty.</summary>
    public object Create()
    {
        object created = CreateInstance();
        foreach (var slot in _nullTexts.Value)
            slot.Member.Set(created, "");
        return created;
    }

    /// <summary>Whether a value is left out of the file, since a new object has it already.</summary>
    public bool IsDefault(StoredSlot slot, object? value) => slot.Serializer.IsSame(value, slot.Member.Get(_defaults.Value));

    /// <summary>The member with exactly this name, if it can hold values of the stored shape.</summary>
    public StoredSlot? Find(string name, string shape) =>
        Array.Find(Slots,
            slot => slot.Member.Name == name && (slot.Serializer.Shape == shape
                || (StoredShape.IsNumber(shape) && IsNumber(slot.Member.Type))));

    private static bool IsNumber(Type type) => Type.GetTypeCode(type) is >= TypeCode.SByte and <= TypeCode.Double;

    private object CreateInstance()
    {
        if (Type.IsAbstract || (Type.IsClass && Type.GetConstructor(Type.EmptyTypes) == null))
            throw new NotSupportedException($"{Type} has no public constructor without arguments");
        return Activator.CreateInstance(Type)!;
    }
}
