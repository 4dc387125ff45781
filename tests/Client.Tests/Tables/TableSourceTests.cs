using System.IO;
using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Tables;

public sealed class TableSourceTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory();

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void AuthoredTablesAreSound() => Assert.Empty(new TableSource(AuthoredTables.Folder).FindFaults());

    [Theory]
    [InlineData("""{ "Level": 1 }""", "row 2, Level: ")]
    [InlineData("""{ "iLimitLevel": "ten" }""", "row 2, iLimitLevel: ")]
    [InlineData("""{ "strPhoto": null }""", "row 2, strPhoto: ")]
    [InlineData("""{ "uniqueId": "7" }""", "row 2, uniqueId: ")]
    [InlineData("""{ "strID": "Item1" }""", "row 2: the key \"Item1\" is row 1's")]
    [InlineData("""{ "BtnList": "1,9" }""", "row 2, BtnList: \"9\" is no key of ItemBtn.json")]
    [InlineData("oops", "this is no list of rows")]
    public void WrongRowsAreNamed(string row, string fault)
    {
        Write("ItemBtn", """[{ "ID": 1 }]""");
        Write("ItemClient", $$"""[{ "strID": "Item1", "BtnList": "1" }, /* the wrong one */ {{row}}]""");

        Assert.StartsWith("ItemClient.json: " + fault, Assert.Single(new TableSource(_folder.FullName).FindFaults()));
    }

    [Fact]
    public void RowsDeriveColumnsWhenRead()
    {
        Write("SceneClient", """[{ "id": 1, "BornPos": "1,2.5,-3,90" }, { "id": 2, "BornPos": "1,2,3" }]""");

        var scenes = new TableSource(_folder.FullName).Get<SceneClientData>();

        Assert.Equal([new(1, 2.5f, -3), default], scenes.GetAll().Select(scene => scene.bornPos));
    }

    private void Write(string table, string text) => File.WriteAllText(Path.Combine(_folder.FullName, table + ".json"), text);
}
