using Orrin.Framework.Objects;

namespace Orrin.Client.Records;

/// <summary>Is notified of changes of the record tables for which it is registered.</summary>
public interface IRecordListener
{
    void OnRecordNewRow(GameTable table, int nRow);

    /// <summary>Called before the row is removed.</summary>
    void OnRecordRemovRow(GameTable table, int nRow);

    void OnRecordValueChanged(GameTable table, int nRow, int nCol);

    void OnRecordClear(GameTable table);

    /// <summary>No more changes follow.</summary>
    void OnUnRegist();
}
