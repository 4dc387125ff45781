using System.Collections;
using System.Linq;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Orrin.LocalServer.World;

/// <summary>
/// Data that features save about a role or about the world: one object of each class. In older data, a property that was added later has
/// the value of a new object. Data of classes that no longer exist is kept unchanged.
/// </summary>
public sealed class Notes
{
    public static readonly JsonSerializerOptions Layout =
        new() { TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { FillLists } } };

    // Data stays in its saved form until it is first read.
    private readonly Dictionary<string, object> _pages = [];

    /// <summary>Set when data is handed out for writing.</summary>
    internal bool WasOpened { get; set; }

    /// <summary>
    /// The data of this class, new if there is none yet. Changes to it are saved. Ask for it again before each change, since this call
    /// marks it as changed.
    /// </summary>
    public T Of<T>() where T : class, new()
    {
        WasOpened = true;
        return Read<T>();
    }

    /// <summary>As <see cref="Of{T}"/>, for reading only.</summary>
    internal T Read<T>() where T : class, new()
    {
        string name = Page<T>.Name;
        if (_pages.GetValueOrDefault(name) is T existing)
            return existing;
        T page = _pages.TryGetValue(name, out object? saved) ? ((JsonElement)saved).Deserialize<T>(Layout)! : new T();
        _pages[name] = page;
        return page;
    }

    /// <summary>
    /// The name under which data is saved. A renamed class only finds its data if <see cref="SavedAsAttribute"/> has the old name.
    /// </summary>
    public static string NameOf(Type page) =>
        page.DeclaringType is { } feature ? $"{SavedNameOf(feature)}.{SavedNameOf(page)}" : SavedNameOf(page);

    internal Dictionary<string, JsonElement> Save() => _pages.ToDictionary(
        static page => page.Key, static page => page.Value is JsonElement saved ? saved
            : JsonSerializer.SerializeToElement(page.Value, page.Value.GetType(), Layout));

    internal void Restore(Dictionary<string, JsonElement> saved)
    {
        foreach ((string name, JsonElement page) in saved)
            _pages[name] = page;
    }

    private static string SavedNameOf(Type type) => type.GetCustomAttribute<SavedAsAttribute>()?.Name ?? type.Name;

    /// <summary>Lets collections without a setter be filled. Other properties without a setter aren't saved.</summary>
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

    private static class Page<T>
    {
        public static readonly string Name = NameOf(typeof(T));
    }
}
