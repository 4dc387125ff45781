using System.Reflection;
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
        _field = member as FieldInfo;
        _property = member as PropertyInfo;
        Name = member.Name;
        Type = _field?.FieldType ?? _property!.PropertyType;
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
}

/// <summary>
/// The values of a class that stored files and copies carry: public fields and read-write properties, inherited ones first, but for
/// delegates and what is marked as not stored.
/// </summary>
public static class StoredMembers
{
    private const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly;
    private static readonly Dictionary<Type, StoredMember[]> s_known = [];

    public static ReadOnlySpan<StoredMember> Of(Type type)
    {
        if (!s_known.TryGetValue(type, out var members))
            s_known[type] = members = Find(type).ToArray();
        return members;
    }

    private static List<StoredMember> Find(Type type)
    {
        var members = type.BaseType is { } above && above != typeof(object) && above != typeof(Component) ? Find(above) : [];
        foreach (var field in type.GetFields(Declared))
            if (!field.IsInitOnly && IsStored(field, field.FieldType))
                members.Add(new StoredMember(field));
        foreach (var property in type.GetProperties(Declared))
            if (property.GetMethod is { IsPublic: true } && property.SetMethod is { IsPublic: true }
                && property.GetIndexParameters().Length == 0 && IsStored(property, property.PropertyType))
                members.Add(new StoredMember(property));
        return members;
    }

    private static bool IsStored(MemberInfo member, Type type) =>
        !type.IsSubclassOf(typeof(Delegate)) && !member.IsDefined(typeof(NotStoredAttribute));
}
