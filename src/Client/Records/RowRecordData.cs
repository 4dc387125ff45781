using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary><see cref="RecordData{K, V}"/> with items that read their values from the row.</summary>
public abstract class RowRecordData<K, V>(string tableName, int cols, Func<ValueList, K> getKey)
    : RecordData<K, V>(tableName, cols, getKey) where K : notnull where V : IRecordItem, new()
{
    protected override bool LoadRowData(ValueList row, out V item)
    {
        item = new V { Values = new RecordItem(row) };
        return true;
    }
}
