using System.Text.Json;
using Orrin.Data.Tables;
using Orrin.Engine.Storage;

namespace Orrin.Client.Tests.Tables;

public class StoredTableTests
{
    [Fact]
    public void EveryTableSurvivesStoring()
    {
        var source = new TableSource(AuthoredTables.Content);
        foreach (var type in TableSource.Assets.Keys)
        {
            var table = source.Get(type);

            var loaded = StoredObjects.Read<TemplateData>(StoredObjects.Write(table), type.Name);
            loaded.Init();

            Assert.IsType(type, loaded);
            Assert.Equal(TextOf(table), TextOf(loaded));
        }
    }

    private static string TextOf(TemplateData table) => JsonSerializer.Serialize(table.GetAll(), table.RowType.MakeArrayType());
}
