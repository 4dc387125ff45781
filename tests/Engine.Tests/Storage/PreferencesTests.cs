/*
 * Checks that preferences outlive a restart, are shared between running copies and recover from
 * damaged or unwritable files, and that packaged files are read only from their folder.
 * Preferences and Folders are static, so the constructor gives each test an empty folder, and
 * Restart makes the next access load the file instead of using values in memory. Tests write or
 * block files in that folder by hand, then name the faults they expect with ExpectFaults.
 */
using System.IO;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Tests.Storage;

public sealed class PreferencesTests : EngineFixture
{
    public PreferencesTests() => Folders.UserData = Directory.CreateTempSubdirectory("user").FullName;

    [Fact]
    public void AreKeptAfterARestart()
    {
        Preferences.Set("名 \"a\"", "text");
        Preferences.Set("n", int.MinValue);
        Preferences.Set("f", 0.1f);
        Preferences.Set("gone", 1);
        Preferences.Delete("gone");

        Restart();
        Assert.Equal(("text", int.MinValue, 0.1f), (Preferences.GetText("名 \"a\""), Preferences.GetInt("n"), Preferences.GetFloat("f")));
        // A deleted key gives the fallback 7. A value of another type counts as absent too: the
        // number "n" reads as an empty text and the float "f" as the fallback 3.
        Assert.Equal((false, 7, "", 3),
            (Preferences.Has("gone"), Preferences.GetInt("gone", 7), Preferences.GetText("n"), Preferences.GetInt("f", 3)));
    }

    [Fact]
    public void RunningCopiesShareOneFile()
    {
        // Loads the preferences while there is no file yet, so the text written next looks like
        // the work of another running copy.
        Preferences.Has("");
        File.WriteAllText(Path.Combine(Folders.UserData, "preferences.json"), """{ "id": "the other's" }""");
        Assert.Equal("the other's", Preferences.GetOrAdd("id", "mine"));
        Assert.Equal("mine", Preferences.GetOrAdd("new", "mine"));
    }

    [Theory]
    [InlineData("{ \"n\": ")]
    [InlineData("{ \"n\": 1, \"n\": 1 }")]
    public void AreResetWhenDamaged(string content)
    {
        Preferences.Set("n", 1);
        File.WriteAllText(Path.Combine(Folders.UserData, "preferences.json"), content);
        Restart();
        // The second case repeats "n" with the same value; reading 1 here would mean that a
        // duplicate key was accepted.
        Assert.Equal(0, Preferences.GetInt("n"));
        ExpectFaults("preferences can't be read");
        Preferences.Set("n", 2);
        Restart();
        Assert.Equal(2, Preferences.GetInt("n"));
    }

    /// <summary>As in a folder that isn't writable.</summary>
    [Fact]
    public void AreResetEvenIfTheDamagedFileCannotBeRenamed()
    {
        File.WriteAllText(Path.Combine(Folders.UserData, "preferences.json"), "{");
        // A folder that already has the target's name makes the renaming fail.
        Directory.CreateDirectory(Path.Combine(Folders.UserData, "preferences.json.damaged"));
        Assert.Equal(7, Preferences.GetInt("n", 7));
        ExpectFaults("preferences can't be read", "damaged preferences can't be renamed");
    }

    [Fact]
    public void AValueThatCouldNotBeSavedIsSavedTheNextTime()
    {
        string blocked = Path.Combine(Folders.UserData, "preferences.json.new");
        Directory.CreateDirectory(blocked);
        Assert.False(Preferences.Set("n", 1));
        // The same value again must not pass for saved merely because it is already in memory.
        Assert.False(Preferences.Set("n", 1));
        ExpectFaults("preferences can't be saved", "preferences can't be saved");
        Directory.Delete(blocked);
        Assert.True(Preferences.Set("n", 1));
        Restart();
        Assert.Equal(1, Preferences.GetInt("n"));
    }

    [Fact]
    public void OnlyReadsPackagedFilesInTheirFolder()
    {
        string root = Folders.Packaged;
        Folders.Packaged = Path.Combine(Folders.UserData, "packaged");
        Directory.CreateDirectory(Path.Combine(Folders.Packaged, "a"));
        File.WriteAllText(Path.Combine(Folders.Packaged, "a/b.txt"), "b");
        File.WriteAllText(Path.Combine(Folders.UserData, "secret"), "x");

        Assert.Equal("b"u8.ToArray(), PackagedFiles.Read("a/b.txt"));
        Assert.Equal(["b.txt"], PackagedFiles.List("a")!);
        Assert.Null(PackagedFiles.Read("../secret"));
        // Path.Combine returns a rooted second path unchanged, so an absolute path has to be
        // refused separately from "../".
        Assert.False(PackagedFiles.Exists(Path.Combine(Folders.UserData, "secret")));
        Assert.Null(PackagedFiles.List("none"));
        Folders.Packaged = root;
    }

    /// <summary>Changes the folder and back, so that the file is read again.</summary>
    private static void Restart()
    {
        string folder = Folders.UserData;
        Folders.UserData = Path.Combine(folder, "other");
        // The access in the other folder is what replaces the loaded values; without it the folder
        // would be back before anything noticed.
        Preferences.Has("");
        Folders.UserData = folder;
    }
}
