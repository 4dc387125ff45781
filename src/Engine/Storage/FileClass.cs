using System.Collections.Concurrent;
using Orrin.Framework.Tools;

namespace Orrin.Engine.Storage;

/// <summary>A class as a stored file describes it, tied to the program's own class when its first object is read.</summary>
internal sealed class FileClass(string name, FileMember[] members)
{
    /// <summary>Each is told once.</summary>
    private static readonly ConcurrentDictionary<(string Class, string Member), bool> s_lost = [];

    private StoredClass? _known;

    public string Name => name;

    public FileMember[] Members => members;

    public StoredClass Bind(Type expected)
    {
        if (_known == null)
        {
            var type = StoredTypes.Find(name, expected);
            if (type == null)
                StoredObjects.Fail($"this program has no class \"{name}\"");
            var known = StoredClass.Of(type);
            foreach (ref var member in members.AsSpan())
            {
                member = member with { Known = known.Find(member.Name, member.Shape) };
                if (member.Known == null && s_lost.TryAdd((name, member.Name), true))
                    LogSystem.LogWarning($"this program has no {name}.{member.Name} as it is stored");
            }

            _known = known;
        }

        if (!expected.IsAssignableFrom(_known.Type))
            StoredObjects.Fail($"it holds a {_known.Type.Name} in place of a {expected.Name}");
        return _known;
    }
}

/// <summary>A member as a stored file describes it; without a known one its values are skipped.</summary>
internal readonly record struct FileMember(string Name, string Shape)
{
    public StoredSlot? Known { get; init; }

    /// <summary>A number that the program keeps in another kind by now.</summary>
    public bool IsConverted => Known is { } known && known.Form.Shape != Shape;
}
