using System.Collections.Concurrent;
using System.Linq;

namespace Orrin.Engine.Storage;

/// <summary>One member of a class with the form of its values.</summary>
internal sealed record StoredSlot(StoredMember Member, StoredForm Form);

/// <summary>How objects of one class are stored.</summary>
internal sealed class StoredClass
{
    private static readonly ConcurrentDictionary<Type, StoredClass> s_known = [];

    /// <summary>
    /// A new object, to compare others with; made at the first need, since the constructors of components belong to the main thread.
    /// </summary>
    private readonly Lazy<object> _fresh;
    private readonly Lazy<StoredSlot[]> _emptyTexts;

    private StoredClass(Type type)
    {
        Type = type;
        Slots = [.. StoredMembers.Of(type).ToArray().Select(member => new StoredSlot(member, StoredForm.Of(member.Type)))];
        _fresh = new(Make);
        _emptyTexts = new(() => Array.FindAll(Slots, slot => slot.Member.Type == typeof(string) && slot.Member.Get(_fresh.Value) == null));
    }

    public Type Type { get; }

    public StoredSlot[] Slots { get; }

    public static StoredClass Of(Type type) => s_known.GetOrAdd(type, static type => new StoredClass(type));

    /// <summary>A new object, whose texts are empty rather than missing.</summary>
    public object Create()
    {
        object created = Make();
        foreach (var slot in _emptyTexts.Value)
            slot.Member.Set(created, "");
        return created;
    }

    /// <summary>Whether a new object has the value anyway.</summary>
    public bool IsDefault(StoredSlot slot, object? value) => slot.Form.AreSame(value, slot.Member.Get(_fresh.Value));

    /// <summary>The member of exactly that name, if it still has the shape that was stored, or is a number of another kind.</summary>
    public StoredSlot? Find(string name, string shape) =>
        Array.Find(Slots,
            slot => slot.Member.Name == name && (slot.Form.Shape == shape || (StoredShape.IsNumber(shape) && IsNumber(slot.Member.Type))));

    private static bool IsNumber(Type type) => Type.GetTypeCode(type) is >= TypeCode.SByte and <= TypeCode.Double;

    private object Make()
    {
        if (Type.IsAbstract || (Type.IsClass && Type.GetConstructor(Type.EmptyTypes) == null))
            throw new NotSupportedException($"{Type} has no public constructor without arguments");
        return Activator.CreateInstance(Type)!;
    }
}
