using System.Collections.Concurrent;
using System.Linq;
using System.Reflection;
using System.Runtime.CompilerServices;
using Orrin.Framework;

namespace Orrin.Engine.Storage;

/// <summary>Marks a small class that belongs to whoever holds it: it is copied and stored with its holder.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class StoredRecordAttribute : Attribute;

/// <summary>One value of a class that is stored and copied.</summary>
public sealed class StoredMember
{
    private readonly FieldInfo? _field;
    private readonly PropertyInfo? _property;

    internal StoredMember(MemberInfo member)
    {
        _property = member as PropertyInfo;
        _field = _property == null ? (FieldInfo)member : PlainFieldOf(_property);
        Name = member.Name;
        Type = _property?.PropertyType ?? _field!.FieldType;
    }

    public string Name { get; }

    public Type Type { get; }

    public object? Get(object owner) => _field != null ? _field.GetValue(owner) : _property!.GetValue(owner);

    public void Set(object owner, object? value)
    {
        if (_field != null)
            _field.SetValue(owner, value);
        else
            _property!.SetValue(owner, value);
    }

    /// <summary>
    /// The field behind a property whose accessors do nothing of their own. Going through it saves the program from compiling thousands of
    /// accessors at start.
    /// </summary>
    private static FieldInfo? PlainFieldOf(PropertyInfo property)
    {
        bool isPlain = property.GetAccessors()
            .All(accessor => accessor.IsDefined(typeof(CompilerGeneratedAttribute)) && (!accessor.IsVirtual || accessor.IsFinal));
        return isPlain
            ? property.DeclaringType!.GetField($"<{property.Name}>k__BackingField", BindingFlags.Instance | BindingFlags.NonPublic)
            : null;
    }
}

/// <summary>
/// The values of a class that stored files and copies carry: public fields and read-write properties, inherited ones first, but for
/// delegates and what is marked as not stored. A member that hides an inherited one takes its place.
/// </summary>
public static class StoredMembers
{
    private const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly;
    private static readonly ConcurrentDictionary<Type, StoredMember[]> s_known = [];

    public static ReadOnlySpan<StoredMember> Of(Type type) => s_known.GetOrAdd(type, static type => [.. Find(type).Values]);

    private static OrderedDictionary<string, StoredMember> Find(Type type)
    {
        var members = type.BaseType is { } above && above != typeof(object) && above != typeof(Component)
            ? Find(above)
            : new(StringComparer.Ordinal);
        foreach (var field in type.GetFields(Declared))
            if (!field.IsInitOnly && IsStored(field, field.FieldType))
                members[field.Name] = new StoredMember(field);
        foreach (var property in type.GetProperties(Declared))
            if (property.GetMethod is { IsPublic: true } && property.SetMethod is { IsPublic: true }
                && property.GetIndexParameters().Length == 0 && IsStored(property, property.PropertyType))
                members[property.Name] = new StoredMember(property);
        return members;
    }

    private static bool IsStored(MemberInfo member, Type type) =>
        !type.IsSubclassOf(typeof(Delegate)) && !member.IsDefined(typeof(NotStoredAttribute));
}
