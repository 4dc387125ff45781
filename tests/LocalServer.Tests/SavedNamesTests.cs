using System.IO;
using System.Linq;
using System.Reflection;
using System.Text.Json.Serialization.Metadata;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Data is saved under the names of its classes and properties. After a renaming, players would lose it.</summary>
public sealed class SavedNamesTests
{
    private const string List = "SavedNames.txt";

    /// <summary>The first number of the table in which an assembly lists the generic methods it calls, with their types.</summary>
    private const int GenericCalls = 0x2B000000;

    [Fact]
    public void WhatWasSavedHasTheSameNameToday()
    {
        string[] known = File.ReadAllLines(Path.Combine(AppContext.BaseDirectory, List));
        string[] today = [.. Pages().Distinct().SelectMany(static page => NamesIn(page, Notes.NameOf(page))).Order(StringComparer.Ordinal)];
        string[] lost = [.. known.Except(today)], added = [.. today.Except(known)];
        Assert.True(lost.Length == 0, $"""
            Players have saved these, and nothing goes by their names any more:
            {string.Join('\n', lost)}
            Let what was renamed keep its name. What they are meant to lose goes out of {List}.
            """);
        Assert.True(added.Length == 0, $"""
            These are saved from now on. Add them to {List}:
            {string.Join('\n', added)}
            """);
    }

    /// <summary>The classes for which the server calls Notes, on a player or on the world.</summary>
    private static IEnumerable<Type> Pages()
    {
        for (int call = GenericCalls + 1; ; call++)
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
                // The types are those of another generic method, so they aren't known here.
            }
            if (method is { Name: nameof(Player.Notes) } && method.GetGenericArguments() is [var page])
                yield return page;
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
