using System.Collections.Concurrent;
using Orrin.Framework.Tools;

namespace Orrin.Engine.Storage;

/// <summary>A class as a stored file describes it. It is matched with the program's own class when its first object is read.</summary>
internal sealed class FileClass(string name, FileMember[] members)
{
    /// <summary>Stored members without a counterpart in the program. Each is logged only once.</summary>
    private static readonly ConcurrentDictionary<(string Class, string Member), bool> s_missingMembers = [];

    private StoredClass? _class;

    public string Name => name;

    public FileMember[] Members => members;

    public StoredClass Bind(Type expected)
    {
        if (_class == null)
        {
            var type = StoredTypes.Find(name, expected);
            if (type == null)
                StoredObjects.Fail($"this program has no class \"{name}\"");
            var storedClass = StoredClass.Of(type);
            foreach (ref var member in members.AsSpan())
            {
                member = member with { Slot = storedClass.Find(member.Name, member.Shape) };
                if (member.Slot == null && s_missingMembers.TryAdd((name, member.Name), true))
                    LogSystem.LogWarning($"this program has no {name}.{member.Name} as it is stored");
            }

            _class = storedClass;
        }

        if (!expected.IsAssignableFrom(_class.Type))
            StoredObjects.Fail($"it holds a {_class.Type.Name} in place of a {expected.Name}");
        return _class;
    }
}

/// <summary>A member as a stored file describes it. Without a <see cref="Slot"/> in the program, its values are skipped.</summary>
internal readonly record struct FileMember(string Name, string Shape)
{
    public StoredSlot? Slot { get; init; }

    /// <summary>Whether it is a number whose type in the program has changed, so that it must be converted.</summary>
    public bool IsConverted => Slot is { } slot && slot.Serializer.Shape != Shape;
}
