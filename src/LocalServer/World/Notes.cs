using System.Collections;
using System.Linq;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Orrin.LocalServer.World;

/// <summary>
/// What features write down about a role, or about the world: each has pages of its own, which are classes with properties. All of it is
/// saved. A property that a page gets later begins as its class says, and pages that nobody knows any more stay as they are.
/// </summary>
public sealed class Notes
{
    public static readonly JsonSerializerOptions Layout =
        new() { TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { FillLists } } };

    // A page stays as it was saved until somebody reads it.
    private readonly Dictionary<string, object> _pages = [];

    /// <summary>Whether somebody has had a page in his hands since that was last taken back.</summary>
    internal bool WasOpened { get; set; }

    /// <summary>The page of that class, empty at first. Whatever changes on it is kept. Ask for it each time you write on it.</summary>
    public T Of<T>() where T : class, new()
    {
        WasOpened = true;
        return Read<T>();
    }

    /// <summary>The same, for those who only look and write nothing.</summary>
    internal T Read<T>() where T : class, new()
    {
        string name = NameOf(typeof(T));
        if (_pages.GetValueOrDefault(name) is T known)
            return known;
        T page = _pages.TryGetValue(name, out object? saved) ? ((JsonElement)saved).Deserialize<T>(Layout)! : new T();
        _pages[name] = page;
        return page;
    }

    /// <summary>The name by which a page is saved. Under another one it would begin empty for everybody.</summary>
    public static string NameOf(Type page) => page.DeclaringType is { } feature ? $"{feature.Name}.{page.Name}" : page.Name;

    internal Dictionary<string, JsonElement> Save() => _pages.ToDictionary(
        static page => page.Key, static page => page.Value is JsonElement saved ? saved
            : JsonSerializer.SerializeToElement(page.Value, page.Value.GetType(), Layout));

    internal void Restore(Dictionary<string, JsonElement> saved)
    {
        foreach ((string name, JsonElement page) in saved)
            _pages[name] = page;
    }

    /// <summary>Lists without a setter are filled; what else has none is worked out anew.</summary>
    private static void FillLists(JsonTypeInfo type)
    {
        foreach (JsonPropertyInfo property in type.Properties.Where(static property => property.Set is null).ToArray())
        {
            if (property.PropertyType != typeof(string) && property.PropertyType.IsAssignableTo(typeof(IEnumerable)))
                property.ObjectCreationHandling = JsonObjectCreationHandling.Populate;
            else
                type.Properties.Remove(property);
        }
    }
}
