/*
 * Writes each authored table to its stored form, reads it back and compares the rows of both as
 * JSON text. Columns marked NotStored are removed from that text, since they may differ after
 * loading.
 */
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Orrin.Data.Tables;
using Orrin.Engine.Storage;
using Orrin.Framework;

namespace Orrin.Client.Tests.Tables;

public class StoredTableTests
{
    private static readonly JsonSerializerOptions s_storedColumns = new()
    {
        IncludeFields = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver
        {
            Modifiers =
            {
                type =>
                {
                    // Runs backwards because RemoveAt shifts the later columns; a forward loop
                    // would skip the one after each removal.
                    for (int i = type.Properties.Count - 1; i >= 0; i--)
                    {
                        if (type.Properties[i].AttributeProvider?.IsDefined(typeof(NotStoredAttribute), true) == true)
                            type.Properties.RemoveAt(i);
                    }
                },
            },
        },
    };

    [Fact]
    public void AllTablesCanBeStoredAndLoaded()
    {
        var source = new TableSource(AuthoredTables.Content);
        Assert.All(TableSource.Assets.Keys, type =>
        {
            var table = source.Get(type);

            var loaded = StoredObjects.Read<TemplateData>(StoredObjects.Write(table), type.Name);

            // The table is read as its base type, so its exact type has to be checked as well.
            Assert.IsType(type, loaded);
            Assert.Equal(TextOf(table), TextOf(loaded));
        });
    }

    /// <summary>
    /// The serializer writes the columns of the type it is given, hence an array of the table's own
    /// row type.
    /// </summary>
    private static string TextOf(TemplateData table) =>
        JsonSerializer.Serialize(table.GetAll(), table.RowType.MakeArrayType(), s_storedColumns);
}
