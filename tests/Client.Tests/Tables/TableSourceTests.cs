/*
 * Tests how TableSource reads tables from files and which faults it reports. The first test checks
 * the game's own content; the others write small files into a temporary folder and read them from
 * there. The test framework makes a new instance for each case, so each has its own folder, which
 * Dispose deletes with its contents.
 */
using System.IO;
using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.Client.Tests.Tables;

public sealed class TableSourceTests : IDisposable
{
    private readonly DirectoryInfo _content = Directory.CreateTempSubdirectory();

    public TableSourceTests() => _content.CreateSubdirectory("Tables");

    public void Dispose() => _content.Delete(recursive: true);

    [Fact]
    public void AuthoredTablesHaveNoErrors() => Assert.Empty(new TableSource(AuthoredTables.Content).FindFaults());

    [Theory]
    [InlineData("""{ "Level": 1 }""", "(4): Level: there is no such column")]
    [InlineData("""{ "iLimitLevel": "ten" }""", "(4): iLimitLevel: a whole number is needed")]
    [InlineData("""{ "strPhoto": null }""", "(4): strPhoto: a text in quotes is needed")]
    [InlineData("""{ "uniqueId": "7" }""", "(4): uniqueId: there is no such column")]
    [InlineData("""{ "strID": "Item1" }""", "(4): the key \"Item1\" is taken")]
    [InlineData("""{ "BtnList": "1,9" }""", "(4): BtnList: \"9\" is no row of ItemBtn")]
    [InlineData("{ \"strID\": \"Item2\",\n \"Level\": 1 }", "(5): Level: there is no such column")]
    [InlineData("oops", "(4): this is no list of rows. ")]
    public void ReportsInvalidRowsWithTheirLine(string row, string fault)
    {
        // Without this row the valid first item would have a fault too, and Single would fail.
        Write("Tables/ItemBtn.json", """[{ "ID": 1 }]""");
        Write("Tables/ItemClient.json", $$"""
            [
              { "strID": "Item1",
                "BtnList": "1" }, /* the next one is wrong */
              {{row}}
            ]
            """);

        // Faults of other files are ignored, since the folder has just two tables.
        var found = Assert.Single(new TableSource(_content.FullName).FindFaults(), found => found.File == "Tables/ItemClient.json");
        // Only the start is compared, so details can follow the message.
        Assert.StartsWith("Tables/ItemClient.json" + fault, found.ToString());
    }

    [Theory]
    [InlineData("beast_boar", 0)]
    [InlineData("beast_bore", 1)]
    public void TheServersTablesMustNameExistingRows(string config, int faults)
    {
        Write("Tables/Townsfolk.json", $$"""[{ "Id": 1, "Config": "{{config}}", "Path": [[0, 0, 0]] }]""");
        // Config is looked up in the second source, the authored tables, so "beast_boar" must
        // remain there. Only Townsfolk is checked, as the folder has no other table.
        Assert.Equal(faults, new TableSource(_content.FullName, new(AuthoredTables.Content)).FindFaults([typeof(Townsfolk)]).Count);
    }

    [Fact]
    public void RowsDeriveColumnsWhenRead()
    {
        // A BornPos needs its fourth number: with three, the position stays at its default. The
        // comment and the trailing comma must be accepted as well.
        Write("Tables/SceneClient.json", """[{ /* the gate */ "id": 1, "BornPos": "1,2.5,-3,90", }, { "id": 2, "BornPos": "1,2,3" }]""");

        var scenes = new TableSource(_content.FullName).Get<SceneClientData>();

        Assert.Equal([new(1, 2.5f, -3), default], scenes.GetAll().Select(scene => scene.bornPos));
    }

    [Fact]
    public void TextFilesHaveKeysAndValues()
    {
        // A line is split at its first "=", apart from one at the start: "=e=f" gives "e" and "f",
        // "g=1=2" gives "g" and "1=2". "[n]" becomes a line break. Empty lines and "d", which has
        // no value, are dropped.
        Write("Texts/UiString.txt", "a=b[n]c\r\n\r\nd\n=e=f");
        // A file with a further name part adds to the same table.
        Write("Texts/UiString.Guild.txt", "g=1=2");
        Write("Texts/filter.txt", "x\ny");
        var source = new TableSource(_content.FullName);

        Assert.Equal([("a", "b\nc"), ("e", "f"), ("g", "1=2")], source.Get<UiStringData>().GetAll().Select(text => (text.Key, text.Value)));
        // In the filter each line is both key and value.
        Assert.Equal([("x", "x"), ("y", "y")], source.Get<FilterData>().GetAll().Select(text => (text.Key, text.Value)));
    }

    /// <summary>
    /// Creates the missing folders first, because WriteAllText doesn't.
    /// </summary>
    private void Write(string file, string text)
    {
        string path = Path.Combine(_content.FullName, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
