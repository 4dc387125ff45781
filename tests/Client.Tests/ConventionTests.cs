/*
 * Checks conventions of the client: numbers are formatted in the invariant culture, a key that the
 * player has chosen is saved and kept, and the readme's table matches the registered keys. The
 * tests of saved keys delete their preferences after the assertions.
 */
using System.IO;
using System.Linq;
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests;

public class ConventionTests
{
    [Fact]
    public void RunsOnInvariantCulture() => Assert.Equal("1.5", 1.5.ToString());

    [Fact]
    public void NewFunctionsDoNotTakeKeysThatThePlayerHasChosen()
    {
        Preferences.Set("Key.Old", (int)Key.K);
        // Both keys start at K: "Old" through its saved preference, which replaces the default J,
        // and "Added" through its default. The saved choice wins, and the other key is left
        // without one.
        GameKey old = new("Old", "was there", Key.J), added = new("Added", "came with an update", Key.K);
        GameKey.ResolveConflicts([old, added]);
        Assert.Equal((Key.K, Key.None), (old.Key, added.Key));
        Preferences.Delete("Key.Old");
    }

    [Fact]
    public void ChosenKeysAreSaved()
    {
        _ = new GameKey("Chosen", "does something", Key.J) { Key = Key.K };
        Assert.Equal(Key.K, new GameKey("Chosen", "does something", Key.J).Key);
        Preferences.Delete("Key.Chosen");
    }

    [Fact]
    public void TheReadmeListsEveryKey()
    {
        _ = new World();
        string readme = File.ReadAllText(Path.Combine(Folders.Packaged, "../../README.md"));
        // Index 1 is a row's first cell, after the leading bar. It is split again because one row
        // can list several keys: "| W, A | Move |" yields W and A.
        var listed = readme.Split('\n')
            .Where(line => line.StartsWith('|'))
            .SelectMany(line => line.Split('|')[1].Split(' ', ',')).ToHashSet();
        Assert.Empty(GameKey.All.Where(key => !listed.Contains(key.Label)).Select(key => $"| {key.Label} | {key.Description} |"));
        Assert.Empty(GameKey.All.GroupBy(key => key.Key)
            .Where(group => group.Count() > 1)
            .Select(group => $"{group.Key}: {string.Join(", ", group.Select(key => key.Name))}"));
    }
}
