using System.IO;
using System.Linq;
using System.Reflection;
using System.Text.Json.Serialization.Metadata;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Notes are saved under the names of their classes and properties. A renaming without SavedAs would lose them.</summary>
public sealed class SavedNamesTests
{
    private const string ListFile = "SavedNames.txt";

    /// <summary>The table in an assembly's metadata that lists calls of generic methods with their type arguments.</summary>
    private const int MethodSpecTable = 0x2B000000;

    [Fact]
    public void SavedNamesHaveNotChanged()
    {
        string[] known = File.ReadAllLines(Path.Combine(AppContext.BaseDirectory, ListFile));
        string[] current = [.. NoteTypes().Distinct().SelectMany(static type => NamesIn(type, Notes.NameOf(type)))
            .Order(StringComparer.Ordinal)];
        string[] lost = [.. known.Except(current)], added = [.. current.Except(known)];
        Assert.True(lost.Length == 0, $"""
            These names are in the saved data of players, but no longer in the code:
            {string.Join('\n', lost)}
            Keep the old name of what was renamed (SavedAs). Remove what is no longer needed from {ListFile}.
            """);
        Assert.True(added.Length == 0, $"""
            These names are new. Add them to {ListFile}:
            {string.Join('\n', added)}
            """);
    }

    /// <summary>The classes for which the server calls Notes, on a player or on the world.</summary>
    private static IEnumerable<Type> NoteTypes()
    {
        for (int call = MethodSpecTable + 1; ; call++)
        {
            MethodBase? method = null;
            try
            {
                method = typeof(Notes).Module.ResolveMethod(call);
            }
            catch (ArgumentOutOfRangeException)
            {
                yield break;
            }
            catch (ArgumentException)
            {
                // The type arguments are those of another generic method, so they aren't known here.
            }
            if (method is { Name: nameof(Player.Notes) } && method.GetGenericArguments() is [var type])
                yield return type;
        }
    }

    private static IEnumerable<string> NamesIn(Type type, string path)
    {
        JsonTypeInfo saved = Notes.Layout.GetTypeInfo(type);
        return saved.ElementType is { } element ? NamesIn(element, path)
            : saved.Properties.Count == 0 ? [path]
            : saved.Properties.SelectMany(property => NamesIn(property.PropertyType, $"{path}.{property.Name}"));
    }
}
