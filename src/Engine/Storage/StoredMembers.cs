using System.Collections.Concurrent;
using System.Linq;
using System.Reflection;
using System.Runtime.CompilerServices;
using Orrin.Framework;

namespace Orrin.Engine.Storage;

/// <summary>Marks a class whose objects belong to a single owner, and are copied together with it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class StoredRecordAttribute : Attribute;

/// <summary>A field or property that is stored and copied.</summary>
public sealed class StoredMember
{
    private readonly FieldInfo? _field;
    private readonly PropertyInfo? _property;

    internal StoredMember(MemberInfo member)
    {
        _property = member as PropertyInfo;
        _field = _property == null ? (FieldInfo)member : FindBackingField(_property);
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

    /// <summary>The backing field of an automatic property, or null. Using it directly saves compiling the accessors.</summary>
    private static FieldInfo? FindBackingField(PropertyInfo property)
    {
        bool isAutomatic = property.GetAccessors()
            .All(accessor => accessor.IsDefined(typeof(CompilerGeneratedAttribute)) && (!accessor.IsVirtual || accessor.IsFinal));
        return isAutomatic
            ? property.DeclaringType!.GetField($"<{property.Name}>k__BackingField", BindingFlags.Instance | BindingFlags.NonPublic)
            : null;
    }
}

/// <summary>
/// The public fields and properties of a class that are stored and copied, inherited ones first. Members that can't be set, delegates and
/// members marked [NotStored] are left out, and so are those of <see cref="Component"/> itself.
/// </summary>
public static class StoredMembers
{
    private const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly;
    private static readonly ConcurrentDictionary<Type, StoredMember[]> s_members = [];

    public static ReadOnlySpan<StoredMember> Of(Type type) => s_members.GetOrAdd(type, static type => [.. Find(type).Values]);

    private static OrderedDictionary<string, StoredMember> Find(Type type)
    {
        var members = type.BaseType is { } baseType && baseType != typeof(object) && baseType != typeof(Component)
            ? Find(baseType)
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
