using Orrin.Framework.Objects;

namespace Orrin.Client.Records;

/// <summary>Hears the changes of those record tables of the role that it is registered for.</summary>
public interface IRecordListener
{
    void OnRecordNewRow(GameTable table, int nRow);

    /// <summary>The row is still there.</summary>
    void OnRecordRemovRow(GameTable table, int nRow);

    void OnRecordValueChanged(GameTable table, int nRow, int nCol);

    void OnRecordClear(GameTable table);

    /// <summary>From now on it hears no more of a table.</summary>
    void OnUnRegist();
}
